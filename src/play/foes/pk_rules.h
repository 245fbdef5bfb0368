// Which players may be attacked. The server decides, and says by which rules; the client has to know them too, so that
// a tap strikes a foe and greets everybody else.
//
//     if (rules.pc_foe(actor, targeting.pk_on)) ...
//     if (rules.name_foe(actor)) ...                            // his name is red
#pragma once

#include "core/game_host.h"
#include "engine/base/event.h"
#include "engine/base/value.h"

#include <cstdint>
#include <functional>
#include <map>
#include <optional>

namespace velkor {

class Actor;
class Alliance;
class Club;
class ClubWars;

class PkRules {
public:
    explicit PkRules(GameHost& game);

    // `forced`: the player has chosen to attack others.
    bool pc_foe(const Actor& other, bool forced) const;
    // Whether he is one without that.
    bool name_foe(const Actor& other) const;
    // Against which of the clubs at war with the own one he would fight, where such wars are fought.
    std::optional<size_t> cb_idx(const Actor& other) const;

    // While a match runs it knows who is on which side. It says nothing about those who don't take part.
    std::function<std::optional<bool>(const Actor& other)> ctf_foe_fn;

    Event<> changed;

private:
    void take_modes(const Value& m);
    void take_free_pk(bool on);
    void add_hostile(const Value& m);
    void remove_hostile(const Value& m);

    bool is_rival(const Actor& other) const;
    bool is_hostile(const Actor& other) const;
    bool is_of_another_school(const Actor& other) const;
    bool is_ally(const Actor& other) const;
    uint32_t own_alliance() const;
    uint32_t find_own_alliance() const;
    const Record& flags_here() const;
    // What is settled by who he is and where; the modes decide about all others.
    std::optional<bool> settled(const Actor& other) const;

    GameHost& _game;
    const Club& _club;
    const ClubWars& _wars;
    const Alliance& _alliance;

    // Everybody is a foe; those of other schools are; those of other schools but for allied clubs.
    bool _free = false, _schools_duel = false, _schools_fight = false;
    std::map<uint32_t, double> _hostile;  // characters that have attacked the own one, until when it may strike back
    mutable uint32_t _own_alliance = 0;
    mutable uint64_t _alliance_from = ~0ull;  // the frame in which it was looked for
    Life _life;
};

}  // namespace velkor
