#include "play/clubs/club_talk.h"

#include "hud/chat.h"
#include "service/net.h"
#include "service/thai_clock.h"

namespace velkor {

void s3(std::string_view op, const Record& fields) {
    Record command{{"c", "x43"}, {"op", op}};
    for (const auto& [key, value] : fields) {
        if (!command.contains(key)) {
            command[key] = value;
        }
    }
    net().send(std::move(command));
}

void club_line(GameHost& game, std::string text) { game.chat.add(std::move(text), "club"); }

std::string t3(int64_t unix_seconds) { return thai_date_text(unix_seconds); }

void say_answers(GameHost& game, Life& life, const std::string& kind, Answers answers) {
    game.replies.x43.on(life, kind, [&game, answers](const Value& m) { say(game.notices, answers, integer(m, "fb")); });
}

}  // namespace velkor
