// Competitions for which one registers, as their tabs show them.
//
//     Column& card = add_event_card(body, match_badge(match.runs(), matches.find(id)), "ชิงธง");
//     add_match_cards(body, game, "สมัคร", {"FLAG", "CTF", "ธง"});
#pragma once

#include "play/events/event_card.h"
#include "play/events/match/matches.h"

namespace velkor {

// How it stands: it runs, or what the server said last. Null when the server said nothing.
Badge match_badge(bool runs, const Match* match);

// With the buttons to take part.
void add_match_cards(Control& to, GameHost& game, std::string title, std::initializer_list<std::string_view> words);

}  // namespace velkor
