// Dungeons: all of a party are asked whether they come along, and inside the monsters of each stage have to be beaten
// before the next one begins. Who plays by himself comes along too, and asks others to.
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "gateway/characters.h"
#include "gateway/today.h"
#include "gateway/world/bag.h"
#include "gateway/world/fellow.h"
#include "gateway/world/monster.h"
#include "gateway/world/relay.h"
#include "gateway/world/travel.h"
#include "gateway/world/world.h"

#include <algorithm>
#include <array>

namespace gateway {
namespace {

struct Stage {
    std::string_view monster;
    int count;
};
struct Dungeon {
    int64_t map;
    std::vector<Stage> stages;
};
const std::array<Dungeon, 2> DUNGEONS = {{
    {233, {{"0,1", 5}, {"0,2", 4}, {"0,3", 4}, {"0,4", 3}, {"0,5", 2}}},
    {245, {{"0,2", 5}, {"0,3", 4}, {"0,5", 3}}},
}};

const Dungeon* dungeon_on(const Value& map) {
    auto found = std::ranges::find(DUNGEONS, as_integer(at(map, size_t(0))), &Dungeon::map);
    return found == DUNGEONS.end() ? nullptr : &*found;
}

// Goes for whatever is nearest.
class Companion final : public Fellow {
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

// How often a hero was in each, by its map.
Record& times_today(Hero& hero) {
    Record& kept = record_in(hero.kept(), "dungeons");
    if (integer(kept, "day") != today()) {
        kept = {{"day", today()}, {"times", Record()}};
    }
    return record_in(kept, "times");
}

// ---- a party on its way through one

struct Visit {
    enum Answer : uint8_t { NONE, COMES, REFUSED };

    int64_t id;
    const Dungeon& dungeon;
    int64_t channel;
    std::map<int64_t, Answer> members;  // by character
    std::set<int64_t> players = {};     // who is inside, or on his way there
    std::vector<std::unique_ptr<Companion>> companions = {};
    double ends = 0;
    size_t stage = 0;

    Value map() const { return {dungeon.map, 0}; }
};
using VisitRef = std::shared_ptr<Visit>;

class Dungeons {
public:
    explicit Dungeons(World& world) : _world(world) {
        constexpr double MINUTE = 9;
        world.on("x44/pveEnter", this, &Dungeons::enter_from_menu);
        world.on("sys/1887", this, &Dungeons::tell_how_often);
        world.on("sys/1891", this, &Dungeons::answer);
        world.on("sys/1916", this, &Dungeons::leave);
        world.at_gate.connect([this](Hero& hero, const Value& map, bool& kept_out) { knock(hero, map, kept_out); });
        world.landed.connect([this](Hero& hero) { arrive(hero); });
        world.timetable.add("dungeon", MINUTE, [this] { invite_all(); });
    }

private:
    void enter_from_menu(Hero& hero, const Value& command) {
        if (const Dungeon* dungeon = dungeon_on({at(command, "map"), 0}); dungeon && hero.leads_party) {
            enter(hero, *dungeon);
        }
    }

    // A whole party, or nobody.
    void enter(Hero& by, const Dungeon& dungeon) {
        std::vector<Hero*> party = party_of(by);
        auto player = std::ranges::find_if(party, [](const Hero* hero) { return bool(hero->player); });
        int64_t channel = player == party.end() ? 0 : (*player)->player->channel;
        bool busy = std::ranges::any_of(_visits, [&](const VisitRef& visit) {
            return (&visit->dungeon == &dungeon && visit->channel == channel) || is_member(*visit, party);
        });
        if (player == party.end() || busy) {
            return by.say(relayed("NET_MSG_PVE_ENTRANCE_ACK_AC", {0, NOT_NOW}));
        }
        auto visit = std::make_shared<Visit>(Visit{new_number(), dungeon, channel, {}});
        for (Hero* hero : party) {
            visit->members[id_of(*hero)] = Visit::NONE;
        }
        _visits.push_back(visit);
        _life.start(ask(visit));
    }

    void answer(Hero& hero, const Value& command) {
        const List& body = list(command, "mp");
        VisitRef visit = visit_of(hero);
        if (visit && as_integer(at(body, size_t(0))) == id_of(hero) && as_integer(at(body, 2)) == visit->id) {
            visit->members[id_of(hero)] = as_integer(at(body, 1)) != 0 ? Visit::COMES : Visit::REFUSED;
        }
    }

    void leave(Hero& hero, const Value& command) {
        const List& body = list(command, "mp");
        VisitRef visit = visit_of(hero);
        if (visit && as_integer(at(body, size_t(0))) == id_of(hero) && as_integer(at(body, 1)) == visit->id &&
            visit->players.contains(id_of(hero))) {
            send_home(*visit, hero);
        }
    }

    // Somebody who plays by himself asks each player in the village who has nothing of the kind in hand. Elsewhere they
    // are alone, or in the middle of a match.
    void invite_all() {
        const Value VILLAGE{1, 0};
        for (Hero* hero : _world.heroes()) {
            bool is_near = hero->player && same(hero->area->id, VILLAGE);
            if (is_near && hero->alive() && !hero->leads_party && !visit_of(*hero)) {
                _life.start(find_company(hero, DUNGEONS.front()));
            }
        }
    }

    void knock(Hero& hero, const Value& map, bool& kept_out) {
        const Dungeon* dungeon = dungeon_on(map);
        if (!dungeon) {
            return;
        }
        kept_out = true;
        if (hero.party != 0) {
            enter(hero, *dungeon);
        } else {
            _life.start(find_company(&hero, *dungeon));
        }
    }

    // Back in the game, or through the gate that leads out.
    void arrive(Hero& hero) {
        VisitRef visit = visit_of(hero);
        if (visit && visit->players.contains(id_of(hero))) {
            if (same(hero.area->id, visit->map())) {
                tell_state(*visit);
            } else if (visit->stage > 0) {
                forget(*visit, hero);
            }
        } else if (dungeon_on(hero.area->id)) {
            after(_life, 1, [this, late = Ref<Hero>(&hero)] {
                if (late) {
                    go_home(_world, *late);
                }
            });
        }
    }

    void tell_how_often(Hero& hero) const {
        List rows;
        for (const auto& [map, times] : times_today(hero)) {
            bool inside = whole_number(map) == as_integer(at(hero.area->id, size_t(0)));
            rows.push_back({0, id_of(hero), whole_number(map), 0, times, 0, inside ? 1 : 0});
        }
        hero.say(relayed("NET_MSG_PVE_MAPTABLE_ACK_AC", {std::move(rows)}));
    }

    static constexpr int NOT_NOW = 1;

    static int64_t id_of(const Hero& hero) { return integer(hero.character, "id"); }
    static bool is_member(const Visit& visit, const std::vector<Hero*>& party) {
        return std::ranges::any_of(party, [&](const Hero* hero) { return visit.members.contains(id_of(*hero)); });
    }

    std::vector<Hero*> party_of(const Hero& hero) const {
        std::vector<Hero*> all = _world.heroes();
        std::erase_if(all, [&](const Hero* other) { return hero.party == 0 || other->party != hero.party; });
        return all;
    }
    VisitRef visit_of(const Hero& hero) const {
        auto found =
            std::ranges::find_if(_visits, [&](const VisitRef& visit) { return visit->members.contains(id_of(hero)); });
        return found == _visits.end() ? nullptr : *found;
    }
    void say(const Visit& visit, const Value& event) const {
        for (const auto& [character, answer] : visit.members) {
            if (Hero* hero = _world.hero(character)) {
                hero->say(event);
            }
        }
    }

    // ---- before

    // Whoever is alone is asked into a party first, and then the others are.
    Task<> find_company(Ref<Hero> hero, const Dungeon& dungeon) {
        constexpr double PATIENCE = 25, TO_JOIN = 3;
        std::vector<Hero*> fellows = hero->area->all<Hero>();
        std::erase_if(fellows,
                      [](const Hero* other) { return other->player || other->party != 0 || !other->signs.empty(); });
        if (hero->party == 0) {
            if (fellows.empty()) {
                hero->say(relayed("NET_MSG_PVE_ENTRANCE_ACK_AC", {0, NOT_NOW}));
                co_return;
            }
            constexpr int WHISPER = 3;
            _world.act(*fellows.front(), {{"c", "chat"},
                                          {"type", WHISPER},
                                          {"to", at(hero->character, "name")},
                                          {"text", "ดันเจี้ยนเข้าคนเดียวไม่ได้ มาเข้าปาร์ตี้กับเราสิ"}});
            invite(*fellows.front(), *hero);
        }
        for (double end = now() + PATIENCE; hero && hero->party == 0 && now() < end;) {
            co_await seconds(0.5);
        }
        if (!hero || hero->party == 0) {
            co_return;
        }
        for (Hero* other : hero->area->all<Hero>()) {
            if (!other->player && other->party == 0 && other->signs.empty()) {
                invite(*hero, *other);
            }
        }
        co_await seconds(TO_JOIN);
        if (hero && !visit_of(*hero)) {
            enter(*hero, dungeon);
        }
    }
    void invite(Hero& by, const Hero& whom) const {
        _world.act(by, {{"c", "partyInvite"}, {"cha", id_of(whom)}, {"opt", {1, 1, 1}}});
    }

    Task<> ask(VisitRef visit) {
        constexpr double PATIENCE = 25, PAUSE = 0.2;
        constexpr int TOO_LATE = 1, REFUSED = 2;
        say(*visit, relayed("NET_MSG_PVE_ENTRANCE_ACK_AC", {visit->id, 0}));
        auto some = [&visit](Visit::Answer answer) {
            return std::ranges::any_of(visit->members,
                                       [answer](const auto& member) { return member.second == answer; });
        };
        for (double end = now() + PATIENCE; some(Visit::NONE) && !some(Visit::REFUSED) && now() < end;) {
            co_await seconds(PAUSE);
        }
        if (some(Visit::REFUSED) || some(Visit::NONE)) {
            say(*visit, relayed("NET_MSG_PVE_ENTRANCE_CONFIRM_ACK_AC", {some(Visit::REFUSED) ? REFUSED : TOO_LATE}));
        } else {
            co_await play(visit);
        }
        std::erase(_visits, visit);
    }

    // ---- inside

    Task<> play(VisitRef visit) {
        constexpr double LENGTH = 600, TO_ARRIVE = 30, TO_LOOK_AROUND = 3, TO_REJOICE = 6, A_MOMENT = 1;
        Area& area = *_world.area(visit->channel, visit->map());
        visit->ends = now() + LENGTH;
        take_in(*visit, area);
        for (double end = now() + TO_ARRIVE; players_in(*visit, area).empty() && now() < end;) {
            co_await seconds(A_MOMENT);
        }
        co_await seconds(TO_LOOK_AROUND);
        for (const Stage& stage : visit->dungeon.stages) {
            co_await play_stage(visit, stage);
        }
        bool won = now() < visit->ends && !players_in(*visit, area).empty();
        say(*visit, relayed("NET_MSG_PVE_STAGE_RESULT_FC", {int64_t(visit->stage), won}));
        for (Hero* hero : won ? players_in(*visit, area) : std::vector<Hero*>()) {
            reward(*hero);
        }
        co_await seconds(TO_REJOICE);
        for (Hero* hero : players_in(*visit, area)) {
            send_home(*visit, *hero);
        }
        for (const auto& companion : visit->companions) {
            companion->fighter().vanish();
        }
        co_await seconds(A_MOMENT);  // the last of them is still leaving
    }

    void take_in(Visit& visit, Area& area) {
        constexpr float APART = 25;
        float beside = 0;
        for (const auto& [character, answer] : visit.members) {
            Hero* hero = _world.hero(character);
            Vec3 place = area.ground().nearest(area.start + Vec3{beside, 0, 0});
            beside = beside > 0 ? -beside : APART - beside;
            if (hero && hero->player) {
                Record& times = times_today(*hero);
                std::string map = std::to_string(visit.dungeon.map);
                times[map] = integer(times, map) + 1;
                visit.players.insert(character);
                _world.send_to(*hero, area.id, place);
            } else if (hero) {
                Record double_of = hero->character;
                double_of["pos"] = triple(place);
                visit.companions.push_back(std::make_unique<Companion>(_world, area, std::move(double_of)));
            }
        }
    }

    Task<> play_stage(VisitRef visit, const Stage& stage) {
        constexpr double STEP = 0.1, PAUSE = 3;
        constexpr float FURTHER = 70, APART = 35;
        Area& area = *_world.area(visit->channel, visit->map());
        if (now() > visit->ends || players_in(*visit, area).empty()) {
            co_return;
        }
        ++visit->stage;
        std::vector<Ref<Monster>> monsters;
        for (int i = 0; i < stage.count; ++i) {
            Vec3 place = area.start + Vec3{float(random_real(-APART, APART)), 0, FURTHER * float(visit->stage)};
            monsters.emplace_back(&area.add<Monster>(id_of_kind(stage.monster), area.ground().at(place.x, place.z)));
        }
        say(*visit, relayed("NET_MSG_PVE_MSG_START_STAGE_FC", {int64_t(visit->stage)}));
        tell_state(*visit);
        size_t present = players_in(*visit, area).size();
        while (clear_away(monsters) && present > 0 && now() < visit->ends) {
            for (const auto& companion : visit->companions) {
                companion->tick(STEP);
            }
            co_await seconds(STEP);
            if (size_t before = std::exchange(present, players_in(*visit, area).size()); before != present) {
                tell_state(*visit);
            }
        }
        co_await seconds(PAUSE);
        for (const Ref<Monster>& monster : monsters) {
            if (monster) {
                monster->vanish();
            }
        }
    }

    // Those who lie long enough come back elsewhere, but not here. False once all are beaten.
    static bool clear_away(std::vector<Ref<Monster>>& monsters) {
        std::erase_if(monsters, [](const Ref<Monster>& monster) {
            bool gone = !monster || !monster->is_there();
            if (gone && monster) {
                monster->vanish();
            }
            return gone;
        });
        return std::ranges::any_of(monsters, [](const Ref<Monster>& monster) { return monster->alive(); });
    }
    static Value id_of_kind(std::string_view key) { return gateway::id_of(key); }

    static std::vector<Hero*> players_in(const Visit& visit, const Area& area) {
        std::vector<Hero*> all = area.all<Hero>();
        std::erase_if(all, [&](const Hero* hero) { return !hero->player || !visit.players.contains(id_of(*hero)); });
        return all;
    }

    void tell_state(const Visit& visit) const {
        Area& area = *_world.area(visit.channel, visit.map());
        auto with_us = int64_t(visit.companions.size());
        Value state = relayed("NET_MSG_PVE_ENTRANCE_STATE_FC",
                              {int64_t(players_in(visit, area).size()) + with_us, int64_t(visit.members.size()),
                               int64_t(std::max(0.0, visit.ends - now())), int64_t(std::max<size_t>(1, visit.stage))});
        for (Hero* hero : players_in(visit, area)) {
            hero->say(state);
        }
    }

    static void reward(Hero& hero) {
        constexpr int64_t EXP = 300, MONEY = 1500;
        hero.learn(EXP);
        Bag(hero).earn(MONEY);
        hero.say({{"t", "pickMoney"}, {"money", Bag(hero).money()}, {"got", MONEY}});
        Bag(hero).put_in(piece({1, 18}, 3), true);
    }

    static void forget(Visit& visit, Hero& hero) {
        visit.players.erase(id_of(hero));
        hero.say(relayed("NET_MSG_PVE_REMOVE_INDUN_AC", {visit.id}));
    }
    void send_home(Visit& visit, Hero& hero) {
        forget(visit, hero);
        go_home(_world, hero);
    }

    World& _world;
    std::vector<VisitRef> _visits;
    Life _life;
};

const WorldPart<Dungeons> MADE;

}  // namespace
}  // namespace gateway
