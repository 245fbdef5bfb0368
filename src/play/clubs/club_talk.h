// How the club's pieces speak to the player, in the club's part of the chat.
//
//     club_line(game, "[คลับ] พันธมิตรถูกยุบแล้ว");
#pragma once

#include "core/answers.h"
#include "core/game_host.h"
#include "engine/base/event.h"
#include "engine/base/value.h"
#include "play/clubs/club.h"
#include "service/replies.h"

#include <algorithm>
#include <string>
#include <string_view>

namespace velkor {

void club_line(GameHost& game, std::string text);

// A count or a rank: from 0 to a thousand million.
template <class M>
int64_t count_in(const M& m, std::string_view key) {
    return std::clamp<int64_t>(integer(m, key), 0, 1'000'000'000);
}

// Says what the "fb" of this kind of answer means.
void say_answers(GameHost& game, Life& life, const std::string& kind, Answers answers);

// Hears a kind, and lets everybody who shows the club know that something has changed.
template <class T>
void on_club(GameHost& game, Life& life, const std::string& kind, T* who, void (T::*handler)(const Value&)) {
    game.replies.x43.on(life, kind, [&game, who, handler](const Value& m) {
        (who->*handler)(m);
        game.part<Club>().changed();
    });
}

}  // namespace velkor
