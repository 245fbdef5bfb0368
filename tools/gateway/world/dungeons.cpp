// The way into dungeons: all of a party are asked whether they come along. Who plays by himself asks others to.
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "gateway/world/dungeon_visit.h"
#include "gateway/world/relay.h"
#include "gateway/world/travel.h"

#include <algorithm>
#include <array>

namespace gateway {
namespace {

using Visit = std::shared_ptr<DungeonVisit>;

const std::array<Dungeon, 2> DUNGEONS = {{
    {233, {{"0,1", 5}, {"0,2", 4}, {"0,3", 4}, {"0,4", 3}, {"0,5", 2}}},
    {245, {{"0,2", 5}, {"0,3", 4}, {"0,5", 3}}},
}};

const Dungeon* dungeon_on(const Value& map) {
    auto found = std::ranges::find(DUNGEONS, as_integer(at(map, size_t(0))), &Dungeon::map);
    return found == DUNGEONS.end() ? nullptr : &*found;
}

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
        bool busy = std::ranges::any_of(_visits, [&](const Visit& visit) {
            return (&visit->dungeon == &dungeon && visit->channel == channel) ||
                   std::ranges::any_of(party, [&](const Hero* hero) { return visit->has(*hero); });
        });
        if (player == party.end() || busy) {
            return by.say(relayed("NET_MSG_PVE_ENTRANCE_ACK_AC", {0, NOT_NOW}));
        }
        auto visit = std::make_shared<DungeonVisit>(_world, dungeon, channel, party);
        _visits.push_back(visit);
        _life.start(ask(visit));
    }

    void answer(Hero& hero, const Value& command) {
        const List& body = list(command, "mp");
        Visit visit = visit_of(hero);
        if (visit && as_integer(at(body, size_t(0))) == hero.id() && as_integer(at(body, 2)) == visit->id) {
            visit->members[hero.id()] = as_integer(at(body, 1)) != 0 ? DungeonVisit::COMES : DungeonVisit::REFUSED;
        }
    }

    void leave(Hero& hero, const Value& command) {
        const List& body = list(command, "mp");
        Visit visit = visit_of(hero);
        if (visit && as_integer(at(body, size_t(0))) == hero.id() && as_integer(at(body, 1)) == visit->id &&
            visit->is_inside(hero)) {
            visit->send_home(hero);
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
        Visit visit = visit_of(hero);
        if (visit && visit->is_inside(hero)) {
            if (dungeon_on(hero.area->id) == &visit->dungeon) {
                visit->tell_state();
            } else if (visit->has_begun()) {
                visit->forget(hero);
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
        for (const auto& [map, times] : dungeons_today(hero)) {
            bool inside = whole_number(map) == as_integer(at(hero.area->id, size_t(0)));
            rows.push_back({0, hero.id(), whole_number(map), 0, times, 0, inside ? 1 : 0});
        }
        hero.say(relayed("NET_MSG_PVE_MAPTABLE_ACK_AC", {std::move(rows)}));
    }

    static constexpr int NOT_NOW = 1;

    std::vector<Hero*> party_of(const Hero& hero) const {
        std::vector<Hero*> all = _world.heroes();
        std::erase_if(all, [&](const Hero* other) { return hero.party == 0 || other->party != hero.party; });
        return all;
    }
    Visit visit_of(const Hero& hero) const {
        auto found = std::ranges::find_if(_visits, [&](const Visit& visit) { return visit->has(hero); });
        return found == _visits.end() ? nullptr : *found;
    }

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
                                          {"to", hero->name()},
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
        _world.act(by, {{"c", "partyInvite"}, {"cha", whom.id()}, {"opt", {1, 1, 1}}});
    }

    Task<> ask(Visit visit) {
        constexpr double PATIENCE = 60, PAUSE = 0.2;
        constexpr int TOO_LATE = 1, REFUSED = 2;
        visit->say(relayed("NET_MSG_PVE_ENTRANCE_ACK_AC", {visit->id, 0}));
        auto some = [&visit](DungeonVisit::Answer answer) {
            return std::ranges::any_of(visit->members,
                                       [answer](const auto& member) { return member.second == answer; });
        };
        for (double end = now() + PATIENCE; some(DungeonVisit::NONE) && !some(DungeonVisit::REFUSED) && now() < end;) {
            co_await seconds(PAUSE);
        }
        if (some(DungeonVisit::REFUSED) || some(DungeonVisit::NONE)) {
            visit->say(
                relayed("NET_MSG_PVE_ENTRANCE_CONFIRM_ACK_AC", {some(DungeonVisit::REFUSED) ? REFUSED : TOO_LATE}));
        } else {
            co_await visit->play();
        }
        std::erase(_visits, visit);
    }

    World& _world;
    std::vector<Visit> _visits;
    Life _life;
};

const WorldPart<Dungeons> MADE;

}  // namespace
}  // namespace gateway
