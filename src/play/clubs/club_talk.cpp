#include "play/clubs/club_talk.h"

#include "hud/chat.h"

namespace velkor {

void club_line(GameHost& game, std::string text) { game.chat.add(std::move(text), "club"); }

void say_answers(GameHost& game, Life& life, const std::string& kind, Answers answers) {
    game.replies.x43.on(life, kind, [&game, answers](const Value& m) { say(game.notices, answers, integer(m, "fb")); });
}

}  // namespace velkor
