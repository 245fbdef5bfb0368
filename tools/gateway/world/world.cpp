#include "gateway/world/world.h"

#include "engine/base/random.h"
#include "engine/files/tables.h"
#include "gateway/characters.h"
#include "gateway/gateway.h"
#include "gateway/lobby.h"
#include "gateway/world/base_stone.h"
#include "gateway/world/fellow.h"
#include "gateway/world/monster.h"
#include "gateway/world/villager.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace gateway {
namespace {

// Everyone stands where data/crowpos.json says.
void populate(Area& area) {
    for (const auto& [key, places] : record(tables().record("data/crowpos.json"), key_of(area.id))) {
        const Value& creature = at(tables().record("data/crows.json"), key);
        Value type = id_of(key);
        for (const Value& spot : as_list(places)) {
            Vec3 place = area.ground().at(float(as_real(at(spot, size_t(0)))), float(as_real(at(spot, 1))));
            if (std::optional<size_t> stone = BaseStone::index_of(type)) {
                area.add<BaseStone>(*stone, place);
            } else if (text(creature, "t") == "npc") {
                area.add<Villager>(type, place);
            } else {
                area.add<Monster>(type, place);
            }
        }
    }
}

const GatewayPart<World> MADE;

}  // namespace

World::World(Gateway& gateway) : timetable(gateway), _gateway(gateway) {
    gateway.joined.connect(_life, [this](Player& player) { say_weather(player); });
    gateway.on("landin", [this](Player& player, const Value&) { land(player); });
    gateway.left.connect(_life, [this](Player& player) { leave(player); });
    gateway.tick.connect(_life, [this](double seconds) { tick(seconds); });
    _parts.make_listed(*this);
}

World::~World() = default;

// ---- commands

void World::on(std::string command, Deed deed) {
    _gateway.on(command, [this, command](Player& player, const Value& m) {
        if (Hero* hero = hero_of(player)) {
            act(*hero, m);
        } else if (command == "move") {
            remind(player);
        }
    });
    _deeds.add(std::move(command), std::move(deed));
}

void World::on(std::string command, void (*deed)(World&, Hero&, const Value&)) {
    on(std::move(command), [this, deed](Hero& hero, const Value& m) { deed(*this, hero, m); });
}

void World::act(Hero& hero, const Value& command) const {
    if (const Deed* deed = _deeds.find(command)) {
        (*deed)(hero, command);
    }
}

// ---- coming and going

Hero* World::hero_of(const Player& player) const {
    auto found = _heroes.find(&player);
    Hero* hero = found == _heroes.end() ? nullptr : found->second.get();
    return hero && !hero->gone ? hero : nullptr;
}

Area* World::area(int64_t channel, const Value& map) {
    std::unique_ptr<Area>& area = _areas[{channel, key_of(map)}];
    const Value* record = area ? nullptr : map_record(map);
    if (record) {
        area = std::make_unique<Area>(*record, has_player_fights(channel));
        populate(*area);
        if (record == &list(tables().record("data/maps.json"), "maps")[0]) {
            add_fellows(*this, *area, _fellows);
        }
    }
    return area.get();
}

Record& World::common(std::string_view part) const { return record_in(_gateway.accounts.common, part); }

Accounts& World::accounts() const { return _gateway.accounts; }

std::vector<Hero*> World::heroes() const {
    std::vector<Hero*> all;
    for (const auto& [key, area] : _areas) {
        if (area) {
            std::vector<Hero*> here = area->all<Hero>();
            all.insert(all.end(), here.begin(), here.end());
        }
    }
    return all;
}

void World::say_all(const Value& event) const {
    for (Hero* hero : heroes()) {
        if (hero->player) {
            hero->say(event);
        }
    }
}

Hero* World::hero(int64_t id) const {
    std::vector<Hero*> all = heroes();
    auto found = std::ranges::find(all, id, [](const Hero* hero) { return hero->id(); });
    return found == all.end() ? nullptr : *found;
}

Hero* World::hero(std::string_view called) const {
    for (const auto& [key, area] : _areas) {
        if (Hero* found = area ? area->hero(called) : nullptr) {
            return found;
        }
    }
    return nullptr;
}

void World::land(Player& player) {
    if (player.stage != Player::Stage::PLAYING) {
        return;
    }
    Hero* hero = hero_of(player);
    bool is_there = hero != nullptr;
    player.is_new = player.is_new || is_there;
    if (!is_there) {
        Area* area_there = area(player.channel, at(*player.character, "map"));
        if (!area_there) {
            return;
        }
        hero = &area_there->add<Hero>(*player.character, &player);
        hero->place = area_there->ground().nearest(hero->place);
        _heroes[&player] = hero;
    }
    hero->say_vitals();
    hero->area->show_everything(*hero);
    bool comes_back = player.is_new && !is_there && std::isfinite(_gateway.lost_for(player.account));
    player.knows_all = comes_back && player.line.trouble.untold > 0;
    if (!is_there) {
        arrived(*hero);
    }
    landed(*hero);
    player.is_new = player.knows_all = false;
}

void World::remind(Player& player) {
    if (player.stage == Player::Stage::PLAYING) {
        const Record& character = *player.character;
        player.say({{"t", "gateout"}, {"ok", true}, {"map", character.at("map")}, {"pos", character.at("pos")}});
    }
}

void World::leave(Player& player) {
    if (Hero* hero = hero_of(player)) {
        hero->save();
        hero->vanish();
        left(*hero);
    }
    if (player.stage == Player::Stage::PLAYING) {
        _gateway.accounts.save();
    }
}

void World::kick(Hero& hero) { _gateway.kick(*hero.player, true); }

void World::send_to(Hero& hero, const Value& map, Vec3 place) {
    if (same(map, hero.area->id)) {
        hero.jump(place);
        return;
    }
    hero.save();
    hero.place = place;
    hero.character["map"] = map;
    hero.character["pos"] = triple(place);
    if (!hero.alive()) {  // he wakes up there
        hero.character["hp"] = {hero.full().hp / 2, hero.full().hp};
    }
    hero.say({{"t", "gateout"}, {"ok", true}, {"map", map}, {"pos", triple(place)}});
    hero.vanish();
}

// ---- time

void World::tick(double seconds) {
    constexpr double SAVE_EVERY = 30;
    for (const auto& fellow : _fellows) {
        fellow->tick(seconds);
    }
    for (const auto& [key, area] : _areas) {
        if (area) {
            area->tick(seconds);
        }
    }
    change_weather(seconds);
    std::erase_if(_heroes, [](const auto& entry) { return !entry.second || entry.second->gone; });
    _until_save -= seconds;
    if (_until_save <= 0 && !_heroes.empty()) {
        _until_save = SAVE_EVERY;
        for (const auto& [player, hero] : _heroes) {
            hero->save();
        }
        _gateway.accounts.save();
    }
}

void World::change_weather(double seconds) {
    constexpr int DRY = 0, RAIN = 1, LEAVES = 4;
    constexpr std::array<int, 6> USUAL{DRY, LEAVES, LEAVES, DRY, RAIN, LEAVES};
    constexpr double BETWEEN_THUNDERS = 25;
    if (_weather == RAIN && random_real() * BETWEEN_THUNDERS < seconds) {
        constexpr int THUNDER = 16;
        say_all({{"t", "whimsical"}, {"w", THUNDER}});
    }
    _until_weather -= seconds;
    if (_until_weather > 0) {
        return;
    }
    _until_weather = random_real(90, 240);
    _weather = USUAL[size_t(random_integer(0, int64_t(USUAL.size()) - 1))];
    for (const auto& player : _gateway.players()) {
        if (player->stage == Player::Stage::PLAYING) {
            say_weather(*player);
        }
    }
}

void World::say_weather(Player& to) const { to.say({{"t", "weather"}, {"w", _weather}}); }

}  // namespace gateway
