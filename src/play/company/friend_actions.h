// What can be done with a friend in the list of them, and how they are put into groups. Each file adds what it knows,
// and touches no list:
//
//     const FriendAction MOVE{FriendAction::GROUP, "กลุ่ม", false, [](GameHost& game, const Value& record) {
//                                 game.part<FriendGroups>().ask_where(record);
//                             }};
#pragma once

#include "core/game_host.h"
#include "engine/base/listed.h"
#include "engine/base/value.h"
#include "engine/ui/containers.h"

#include <string_view>

namespace velkor {

class FriendAction : public Listed<FriendAction> {
public:
    // From left to right.
    enum Place { WHISPER, INVITE, GROUP_CHAT, GROUP, REMOVE };
    using Act = void (*)(GameHost&, const Value& record);
    FriendAction(Place p, std::string_view l, bool online, Act a) : place(p), label(l), needs_online(online), act(a) {}

    const Place place;
    const std::string_view label;
    const bool needs_online;
    const Act act;
};

// A bar above the friends that decides which of them show.
class FriendFilter : public Listed<FriendFilter> {
public:
    using Build = void (*)(GameHost&, Column& to);
    using Shows = bool (*)(GameHost&, const Value& record);
    FriendFilter(Build b, Shows s) : build(b), shows(s) {}

    const Build build;
    const Shows shows;
};

}  // namespace velkor
