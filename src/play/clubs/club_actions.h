// What the club's window offers. Each file adds what it knows, and touches no list:
//
//     const ClubAction MANAGE{ClubAction::MANAGE, "⚙ จัดการคลับ / สงคราม / พันธมิตร",
//                             [](GameHost& game) { game.part<ClubDialog>().open(); }};
//     const MemberAction EQUIPMENT{MemberAction::EQUIPMENT, "อุปกรณ์",
//                                  [](GameHost& game, const Value& member) { ... text(member, "name") ... }};
#pragma once

#include "core/game_host.h"
#include "engine/base/listed.h"
#include "engine/base/value.h"

#include <string_view>

namespace velkor {

// Below the club's name and notice.
class ClubAction : public Listed<ClubAction> {
public:
    enum Place { STORAGE, MANAGE };  // from top to bottom
    using Act = void (*)(GameHost&);
    ClubAction(Place p, std::string_view l, Act a) : place(p), label(l), act(a) {}

    const Place place;
    const std::string_view label;
    const Act act;
};

// For a member who is online; never the player himself.
class MemberAction : public Listed<MemberAction> {
public:
    enum Place { WHISPER, INVITE, GROUP_CHAT, EQUIPMENT };  // from left to right
    using Act = void (*)(GameHost&, const Value& member);
    MemberAction(Place p, std::string_view l, Act a) : place(p), label(l), act(a) {}

    const Place place;
    const std::string_view label;
    const Act act;
};

}  // namespace velkor
