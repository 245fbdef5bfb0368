#include "play/foes/pk_rules.h"

#include "core/current_world.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "core/party.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "play/clubs/alliance.h"
#include "play/clubs/club.h"
#include "play/clubs/club_wars.h"
#include "world/actors.h"
#include "world/map_flags.h"
#include "world/targeting.h"
#include "world/world.h"

#include <algorithm>

namespace velkor {
namespace {

const GamePart<PkRules> MADE;

}  // namespace

PkRules::PkRules(GameHost& game)
    : _game(game), _club(game.part<Club>()), _wars(game.part<ClubWars>()), _alliance(game.part<Alliance>()) {
    game.dispatcher.on(_life, "pkInfo", this, &PkRules::take_modes);
    game.dispatcher.on(_life, "pkAdd", this, &PkRules::add_hostile);
    game.dispatcher.on(_life, "pkDel", this, &PkRules::remove_hostile);
    game.own_character.anew.connect(_life, [this] {
        _free = _schools_duel = _schools_fight = false;
        _hostile.clear();
        changed();
    });
    game.now.created.connect(_life, [this](World& world) {
        world.host.pc_foe = [this](const Actor& other, bool forced) { return pc_foe(other, forced); };
    });
}

// ---- what the server says

void PkRules::take_modes(const Value& m) {
    if (truth(m, "gmfree")) {
        if (!truth(m, "upd")) {
            take_free_pk(truth(m, "bev"));
        }
        return;
    }
    if (bool duel = truth(m, "sfpk", _schools_duel); duel != _schools_duel) {
        _game.notices.sys_line(duel ? "เริ่มช่วงประลองต่างสถาบัน" : "หมดช่วงประลองต่างสถาบัน");
        if (!duel) {
            _hostile.clear();
        }
        _schools_duel = duel;
    }
    _free = truth(m, "bev", _free);
    _schools_fight = truth(m, "pks", _schools_fight);
    changed();
}

void PkRules::take_free_pk(bool on) {
    _free = on;
    _game.notices.sys_line(on ? "เปิดระบบ free PK" : "ปิดระบบ free PK");
    if (!on) {
        _hostile.clear();
    }
    changed();
}

// Only those who aren't foes by the modes already.
void PkRules::add_hostile(const Value& m) {
    constexpr double USUAL = 3600;
    bool of_own_school = integer(m, "school") == _game.own_character.school();
    if (_schools_duel ? !of_own_school : _free) {
        return;
    }
    double length = _schools_duel ? std::max(1.0, real(m, "time", USUAL)) : USUAL;
    double& until = _hostile[uint32_t(integer(m, "cha"))];
    bool is_new = until <= now();
    until = now() + length;
    if (is_new && !truth(m, "bad") && !truth(m, "cb")) {
        _game.notices.sys_line(format("ตัวละคร %s ได้ทำตัวเป็นศัตรู", text(m, "name")));
    }
    changed();
}

void PkRules::remove_hostile(const Value& m) {
    _hostile.erase(uint32_t(integer(m, "cha")));
    changed();
}

// ---- who somebody is

bool PkRules::is_rival(const Actor& other) const {
    const World* world = _game.now.world.get();
    return world && world->targeting.duel_tar == other.id;
}

bool PkRules::is_hostile(const Actor& other) const {
    auto found = _hostile.find(uint32_t(integer(other.info, "id")));
    return found != _hostile.end() && found->second > now();
}

bool PkRules::is_of_another_school(const Actor& other) const {
    return integer(other.info, "school") != _game.own_character.school();
}

bool PkRules::is_ally(const Actor& other) const {
    uint32_t club = Club::real_id(integer(other.info, "club"));
    if (!_club.joined() || club == 0) {
        return false;
    }
    if (club == _club.id() || _alliance.has(club)) {
        return true;
    }
    uint32_t alliance = Club::real_id(integer(other.info, "ally"));
    return alliance != 0 && alliance == own_alliance();
}

// Everybody's name asks for it in the same frame.
uint32_t PkRules::own_alliance() const {
    if (_alliance_from != frame_number()) {
        _own_alliance = find_own_alliance();
        _alliance_from = frame_number();
    }
    return _own_alliance;
}

// Nobody but the members of the own club carries its number about.
uint32_t PkRules::find_own_alliance() const {
    const World* world = _game.now.world.get();
    if (!world) {
        return 0;
    }
    for (const Actor* other : world->actors.pcs.all()) {
        uint32_t alliance = Club::real_id(integer(other->info, "ally"));
        if (alliance != 0 && Club::real_id(integer(other->info, "club")) == _club.id()) {
            return alliance;
        }
    }
    return 0;
}

const Record& PkRules::flags_here() const { return map_flags(_game.own_character.map()); }

std::optional<size_t> PkRules::cb_idx(const Actor& other) const {
    if (_wars.battles.empty() || integer(flags_here(), "cbz") != 1) {
        return std::nullopt;
    }
    for (std::string_view side : {"club", "ally"}) {
        uint32_t id = Club::real_id(integer(other.info, side));
        auto found = std::ranges::find(_wars.battles, id, &ClubWars::Battle::club);
        if (id != 0 && found != _wars.battles.end()) {
            return size_t(found - _wars.battles.begin());
        }
    }
    return std::nullopt;
}

// ---- who is a foe

std::optional<bool> PkRules::settled(const Actor& other) const {
    constexpr int64_t LAST_SPARED_LEVEL = 20;
    if (std::optional<bool> answer = ctf_foe_fn ? ctf_foe_fn(other) : std::nullopt) {
        return answer;
    }
    if (cb_idx(other)) {
        return true;
    }
    if (integer(flags_here(), "pkm") == 1) {
        return !_club.joined() || Club::real_id(integer(other.info, "club")) != _club.id();
    }
    if (is_hostile(other)) {
        return true;
    }
    return integer(other.info, "level") <= LAST_SPARED_LEVEL ? std::optional(false) : std::nullopt;
}

bool PkRules::pc_foe(const Actor& other, bool forced) const {
    constexpr int64_t GAME_MASTER = 11;
    if (other.kind != Actor::PC || other.own || other.dead) {
        return false;
    }
    if (is_rival(other)) {
        return true;
    }
    if (_game.own_character.user_level() >= GAME_MASTER || _game.party.has(other.id)) {
        return false;
    }
    if (std::optional<bool> answer = settled(other)) {
        return *answer;
    }
    bool by_school = is_of_another_school(other) && (_schools_duel || (_schools_fight && !is_ally(other)));
    return forced || _free || by_school;
}

bool PkRules::name_foe(const Actor& other) const {
    if (is_rival(other)) {
        return true;
    }
    if (std::optional<bool> answer = settled(other)) {
        return *answer;
    }
    if (_schools_fight) {
        return is_of_another_school(other) && !is_ally(other);
    }
    return _free || (_schools_duel && is_of_another_school(other));
}

}  // namespace velkor
