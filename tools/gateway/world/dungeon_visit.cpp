#include "gateway/world/dungeon_visit.h"

#include "engine/base/random.h"
#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "gateway/characters.h"
#include "gateway/today.h"
#include "gateway/world/bag.h"
#include "gateway/world/fellow.h"
#include "gateway/world/monster.h"
#include "gateway/world/relay.h"
#include "gateway/world/travel.h"

#include <algorithm>

namespace gateway {
namespace {

void reward(Hero& hero) {
    constexpr int64_t EXP = 300, MONEY = 1500;
    hero.learn(EXP);
    Bag(hero).earn(MONEY);
    hero.say({{"t", "pickMoney"}, {"money", Bag(hero).money()}, {"got", MONEY}});
    Bag(hero).put_in(piece({1, 18}, 3), true);
}

// Those who lie long enough come back elsewhere, but not here. False once all are beaten.
bool clear_away(std::vector<Ref<Monster>>& monsters) {
    std::erase_if(monsters, [](const Ref<Monster>& monster) {
        bool gone = !monster || !monster->is_there();
        if (gone && monster) {
            monster->vanish();
        }
        return gone;
    });
    return std::ranges::any_of(monsters, [](const Ref<Monster>& monster) { return monster->alive(); });
}

}  // namespace

Record& dungeons_today(Hero& hero) {
    Record& kept = record_in(hero.kept(), "dungeons");
    if (integer(kept, "day") != today()) {
        kept = {{"day", today()}, {"times", Record()}};
    }
    return record_in(kept, "times");
}

// Goes for whatever is nearest.
class DungeonVisit::Companion final : public Fellow {
public:
    using Fellow::Fellow;
    Hero& fighter() const { return hero(); }

private:
    void decide() override {
        constexpr double A_MOMENT = 0.7;
        std::vector<Monster*> monsters = hero().area->all<Monster>();
        std::erase_if(monsters, [](const Monster* monster) { return !monster->alive(); });
        auto nearest = std::ranges::min_element(
            monsters, {}, [this](const Monster* monster) { return ground_distance(monster->place, hero().place); });
        if (nearest == monsters.end()) {
            return wait_for_others(A_MOMENT);
        }
        fight(**nearest);
    }
};

DungeonVisit::DungeonVisit(World& world, const Dungeon& which, int64_t on_channel, const std::vector<Hero*>& party)
    : dungeon(which), channel(on_channel), id(new_number()), _world(world) {
    for (const Hero* hero : party) {
        members[hero->id()] = NONE;
    }
}

DungeonVisit::~DungeonVisit() = default;

bool DungeonVisit::has(const Hero& hero) const { return members.contains(hero.id()); }

bool DungeonVisit::is_inside(const Hero& hero) const { return _players.contains(hero.id()); }

Area& DungeonVisit::area() const { return *_world.area(channel, {dungeon.map, 0}); }

std::vector<Hero*> DungeonVisit::players() const {
    std::vector<Hero*> all = area().all<Hero>();
    std::erase_if(all, [this](const Hero* hero) { return !hero->player || !is_inside(*hero); });
    return all;
}

// Whoever loses the line has a while to come back.
bool DungeonVisit::goes_on() {
    constexpr double PATIENCE = 30;
    if (!players().empty()) {
        _seen = now();
    }
    return !_players.empty() && now() < std::min(_ends, _seen + PATIENCE);
}

// ---- what they hear

void DungeonVisit::say(const Value& event) const {
    for (const auto& [character, answer] : members) {
        if (Hero* hero = _world.hero(character)) {
            hero->say(event);
        }
    }
}

void DungeonVisit::tell_state() const {
    auto with_us = int64_t(_companions.size());
    Value state = relayed("NET_MSG_PVE_ENTRANCE_STATE_FC",
                          {int64_t(players().size()) + with_us, int64_t(members.size()),
                           int64_t(std::max(0.0, _ends - now())), int64_t(std::max<size_t>(1, _stage))});
    for (Hero* hero : players()) {
        hero->say(state);
    }
}

// ---- from the way in to the way home

Task<> DungeonVisit::play() {
    constexpr double LENGTH = 600, TO_ARRIVE = 30, TO_LOOK_AROUND = 3, TO_REJOICE = 6, A_MOMENT = 1;
    _ends = now() + LENGTH;
    take_in();
    for (double end = now() + TO_ARRIVE; !goes_on() && now() < end;) {
        co_await seconds(A_MOMENT);
    }
    co_await seconds(TO_LOOK_AROUND);
    for (const Stage& stage : dungeon.stages) {
        co_await play_stage(stage);
    }
    bool won = now() < _ends && !players().empty();
    say(relayed("NET_MSG_PVE_STAGE_RESULT_FC", {int64_t(_stage), won}));
    for (Hero* hero : won ? players() : std::vector<Hero*>()) {
        reward(*hero);
    }
    co_await seconds(TO_REJOICE);
    for (Hero* hero : players()) {
        send_home(*hero);
    }
    for (const auto& companion : _companions) {
        companion->fighter().vanish();
    }
    co_await seconds(A_MOMENT);  // the last of them is still leaving
}

void DungeonVisit::take_in() {
    constexpr float APART = 25;
    float beside = 0;
    for (const auto& [character, answer] : members) {
        Hero* hero = _world.hero(character);
        Vec3 place = area().ground().nearest(area().start + Vec3{beside, 0, 0});
        beside = beside > 0 ? -beside : APART - beside;
        if (hero && hero->player) {
            Record& times = dungeons_today(*hero);
            std::string map = std::to_string(dungeon.map);
            times[map] = integer(times, map) + 1;
            _players.insert(character);
            _world.send_to(*hero, area().id, place);
        } else if (hero) {
            Record double_of = hero->character;
            double_of["pos"] = triple(place);
            _companions.push_back(std::make_unique<Companion>(_world, area(), std::move(double_of)));
        }
    }
}

Task<> DungeonVisit::play_stage(const Stage& stage) {
    constexpr double STEP = 0.1, PAUSE = 3;
    constexpr float FURTHER = 70, APART = 35;
    if (!goes_on()) {
        co_return;
    }
    ++_stage;
    std::vector<Ref<Monster>> monsters;
    for (int i = 0; i < stage.count; ++i) {
        Vec3 place = area().start + Vec3{float(random_real(-APART, APART)), 0, FURTHER * float(_stage)};
        monsters.emplace_back(&area().add<Monster>(id_of(stage.monster), area().ground().at(place.x, place.z)));
    }
    say(relayed("NET_MSG_PVE_MSG_START_STAGE_FC", {int64_t(_stage)}));
    tell_state();
    size_t present = players().size();
    while (clear_away(monsters) && goes_on()) {
        for (const auto& companion : _companions) {
            companion->tick(STEP);
        }
        co_await seconds(STEP);
        if (size_t before = std::exchange(present, players().size()); before != present) {
            tell_state();
        }
    }
    co_await seconds(PAUSE);
    for (const Ref<Monster>& monster : monsters) {
        if (monster) {
            monster->vanish();
        }
    }
}

void DungeonVisit::forget(Hero& hero) {
    _players.erase(hero.id());
    hero.say(relayed("NET_MSG_PVE_REMOVE_INDUN_AC", {id}));
}

void DungeonVisit::send_home(Hero& hero) {
    forget(hero);
    go_home(_world, hero);
}

}  // namespace gateway
