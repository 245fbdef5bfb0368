/*
 * Helpers for club windows: they send commands of one family, write chat lines and dates, and put
 * replies into words.
 */
#include "cards_clubs/club/club_talk.h"

#include "app_core/net.h"
#include "engine/base/calendar.h"
#include "engine/base/text.h"
#include "hud/chat.h"

namespace velkor {

void s3(std::string_view op, const Record& fields) {
    Record command{{"c", "x43"}, {"op", op}};
    for (const auto& [key, value] : fields) {
        // "c" and "op" are already set, so fields of those names can't replace them.
        if (!command.contains(key)) {
            command[key] = value;
        }
    }
    net().send(std::move(command));
}

void club_line(GameHost& game, std::string text) { game.chat.add(std::move(text), "club"); }

std::string t3(int64_t unix_seconds) {
    constexpr int THAILAND = 7 * 60;
    if (unix_seconds <= 0) {
        return "";
    }
    // 1700000000 is 22:13 UTC on 14 November; 420 minutes later reads "15/11 05:13".
    Date date = date_at(double(unix_seconds), THAILAND);
    return format("%d/%d %02d:%02d", date.day, date.month, date.hour, date.minute);
}

void say_answers(GameHost& game, Life& life, const std::string& kind, std::span<const Answer> answers) {
    game.replies.x43.on(life, kind, [&game, answers](const Value& m) { say(game.notices, answers, integer(m, "fb")); });
}

}  // namespace velkor
