#include "play/guide/guide.h"

#include "core/current_world.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "hud/hud_feed.h"
#include "lobby/session.h"
#include "play/attention/called_away.h"
#include "play/bot/bot.h"
#include "play/guide/quest_goals.h"
#include "play/guide/quest_guide.h"
#include "play/guide/quest_window.h"
#include "windows/win_layer.h"
#include "world/actors.h"
#include "world/drops.h"
#include "world/gates.h"
#include "world/movement.h"
#include "world/npc_talk.h"
#include "world/skills.h"
#include "world/targeting.h"
#include "world/world.h"

#include <algorithm>
#include <cmath>

namespace velkor {
namespace {

const GamePart<Guide> MADE;
const QuestGuide QUESTS{[](GameHost& game) { return game.part<Guide>().quest(); },
                        [](GameHost& game, int64_t quest) { return game.part<Guide>().toggle_quest(quest); }};

constexpr double LONG_AGO = -1e9;

Vec2 place_of(const World& world) {
    Vec3 place = world.actors.player->position();
    return {place.x, -place.z};
}

int metres(float units) { return int(std::lround(units / 10)); }

std::set<Id> maps_of(const Goal& goal) {
    std::set<Id> maps;
    for (const auto& [map, places] : goal.places) {
        maps.insert(map);
    }
    return maps;
}

// A gate as seen from above.
struct Ground {
    Vec2 low, high;

    explicit Ground(const Value& gate) {
        auto corner = [&](std::string_view key) {
            const Value& point = at(gate, key);
            return Vec2{float(as_real(at(point, size_t(0)))), float(as_real(at(point, 2)))};
        };
        Vec2 a = corner("min"), b = corner("max");
        low = {std::min(a.x, b.x), std::min(a.y, b.y)};
        high = {std::max(a.x, b.x), std::max(a.y, b.y)};
    }
    Vec2 middle() const { return (low + high) / 2; }
    bool holds(Vec2 p) const { return p.x >= low.x && p.x <= high.x && p.y >= low.y && p.y <= high.y; }
};

std::string name_of(const Tables& tables, Id map) {
    std::string_view name = text(tables.map_for(map), "name");
    return name.empty() ? "แผนที่ " + map.key() : std::string(name);
}

}  // namespace

Guide::Guide(GameHost& game) : _game(game), _through(LONG_AGO) {
    game.now.created.connect(_life, [this](World& world) { listen_to(world); });
    game.own_character.replaced.connect(_life, [this] { stop(); });
    // After a lost line it goes on, but nobody who comes back later is led away.
    game.session.leaving.connect(_life, [this] { stop(); });
    game.session.lost.connect(_life, [this] { stop(); });
    // Or it would lead him out of the match again.
    game.part<CalledAway>().called.connect(_life, [this] {
        if (leads()) {
            stop("ถูกเรียกไปที่อื่น — หยุดนำทาง");
        }
    });
    _life.start(keep_walking());
    work_with(game.part<Bot>());
}

Guide::~Guide() { _game.part<Bot>().guide = {}; }

// The bot is led back to where it hunted.
void Guide::work_with(Bot& bot) {
    bot.guide = {
        [this](const std::string& map, Vec3 place) {
            begin({.label = "จุดล่ามอนเดิม", .places = {{Id::from_key(map), {{place.x, -place.z}}}}, .near = 40}, {});
        },
        [this] { return leads(); },
        [this] { stop(); },
    };
    bot.switched.connect(_life, [this, &bot] {
        if (bot.on() && leads()) {
            stop();
        }
    });
}

// A stick that is only brushed doesn't count.
void Guide::listen_to(World& world) {
    constexpr float BRUSHED = 0.3f;
    world.movement.steered.connect(_life, [this, &world] {
        float stick = length(world.movement.joy);
        if (leads() && (stick == 0 || stick > BRUSHED)) {
            stop("หยุดนำทาง (บังคับตัวละครเอง)");
        }
    });
}

// ---- begin and end

void Guide::lead_to(Goal goal, std::optional<int64_t> quest) {
    _game.part<Bot>().toggle_run(false);
    begin(std::move(goal), quest);
}

void Guide::begin(Goal goal, std::optional<int64_t> quest) {
    World* world = _game.now.shown();
    if (!world) {
        return _game.notices.toast("ต้องอยู่ในเกมก่อน");
    }
    if (!world->movement.may_leave()) {
        return;
    }
    _goal.reset();
    // It ends the fight and whatever else the character was about to do.
    world->movement.steered();
    _goal = std::move(goal);
    _quest = quest;
    _map = {};
    say("กำลังหาเส้นทางไป " + _goal->label);
    look(*world);
}

bool Guide::toggle_quest(int64_t quest) {
    if (_quest == quest) {
        stop("หยุดนำทางแล้ว");
        return false;
    }
    Goal goal = quest_goal(_game, quest);
    if (!goal.why_not.empty()) {
        _game.notices.toast(goal.why_not);
        return false;
    }
    lead_to(std::move(goal), quest);
    return true;
}

void Guide::stop(const std::string& why) {
    constexpr double TO_READ = 8;
    _goal.reset();
    _quest.reset();
    _game.winl.soon(_game.part<QuestWindow>());  // it offers to stop
    say(why);
    if (!why.empty()) {
        _game.notices.sys_line("[นำทาง] " + why);
        after(_farewell, TO_READ, [this] { say(""); });
    }
    if (World* world = _game.now.shown()) {
        world->gates.lead_through(-1);
    }
}

void Guide::say(std::string status) {
    _farewell.cut();
    _game.hud_feed.set_guide(_quest, std::move(status));
}

// ---- on the way

Task<> Guide::keep_walking() {
    constexpr double PAUSE = 0.1;
    while (true) {
        co_await seconds(PAUSE);
        if (World* world = _game.now.shown(); world && leads()) {
            look(*world);
        }
    }
}

// Once a second, and as soon as a way has ended: the character doesn't stand about.
void Guide::look(World& world) {
    constexpr double PAUSE = 1;
    if (world.actors.dead()) {
        return stop("ตัวละครล้ม — หยุดนำทาง");
    }
    bool walks = !world.movement.path().empty();
    bool has_ended = std::exchange(_walked, walks) && !walks;
    Id map = _game.own_character.map();
    bool is_new = map != std::exchange(_map, map);
    if (is_new) {
        _way = _failed = 0;
        _failed_at = 0;
        _through = LONG_AGO;
    }
    if (is_new || has_ended || now() - _acted >= PAUSE) {
        _acted = now();
        act(world);
    }
}

void Guide::act(World& world) {
    // It fights, casts and picks up on its way, and goes on when that is over.
    if (world.targeting.auto_attack || world.skills.holds_strikes() || !world.skills.sk_walk().empty() ||
        world.drops.fetching()) {
        _way = 0;
        return;
    }
    if (_goal->places.contains(_map) && world.tables.move_ok) {
        walk_to_goal(world);
    } else {
        walk_to_gate(world);
    }
}

bool Guide::walk(World& world, Vec2 place, int tries) {
    const Movement::Fate fate = world.movement.fate_of(_way);
    if (fate == Movement::WALKS) {
        return true;
    }
    if (_way && fate != Movement::STOPPED) {
        constexpr float STEP = 2;
        float far = distance(place_of(world), place);
        _failed = far < _failed_at - STEP ? 1 : _failed + 1;
        _failed_at = far;
    }
    if (_failed >= tries) {
        return false;
    }
    _way = world.movement.walk_to({place.x, world.actors.player->position().y, -place.y});
    return true;
}

void Guide::walk_to_goal(World& world) {
    constexpr int TRIES = 6;
    const std::vector<Vec2>& places = _goal->places.at(_map);
    if (places.empty()) {
        return stop(format("ไม่พบตำแหน่ง %s ในแผนที่นี้", _goal->label));
    }
    Vec2 here = place_of(world);
    Vec2 nearest = *std::ranges::min_element(places, {}, [here](Vec2 place) { return distance(here, place); });
    float left = distance(here, nearest);
    if (left <= _goal->near) {
        return arrive(world);
    }
    if (!walk(world, nearest, TRIES)) {
        return stop(format("เดินไป %s ไม่ได้ (ทางถูกบล็อก)", _goal->label));
    }
    say(format("กำลังเดินไป %s · อีก %d ม.", _goal->label, metres(left)));
}

void Guide::arrive(World& world) {
    Goal goal = *_goal;
    stop(format("ถึง %s แล้ว", goal.label));
    if (!goal.villager) {
        return;
    }
    const std::vector<Actor*>& crows = world.actors.crows.all();
    auto villager =
        std::ranges::find_if(crows, [&](const Actor* crow) { return !crow->dead && crow->cid == goal.villager.key(); });
    if (villager != crows.end()) {
        world.talk.talk_npc(**villager);
    }
}

void Guide::walk_to_gate(World& world) {
    constexpr int TRIES = 8;
    constexpr float BEFORE_IT = 25;
    constexpr double PATIENCE = 9;
    std::vector<RouteStep> route;
    if (world.tables.move_ok) {
        route = find_route(_game.tables, _map, maps_of(*_goal));
    }
    if (route.empty()) {
        return stop(format("ไม่มีเส้นทางจาก %s ไป %s (ต้องไปทางรถ / NPC วาร์ป)", name_of(_game.tables, _map), _goal->label));
    }
    const RouteStep& next = route.front();
    std::string there = name_of(_game.tables, next.map);
    int64_t gate = integer(*next.gate, "id");
    world.gates.lead_through(gate);
    Ground ground(*next.gate);
    float left = distance(place_of(world), ground.middle());
    if (ground.holds(place_of(world)) || left < BEFORE_IT) {
        if (now() - _through > PATIENCE) {
            _through = now();
            world.gates.gate_go(gate, next.destination);
        }
        return say(format("กำลังผ่านประตูไป %s (%d แผนที่)", there, int(route.size())));
    }
    if (!walk(world, ground.middle(), TRIES)) {
        return stop(format("เดินไปประตู %s ไม่ได้", there));
    }
    say(format("กำลังเดินไปประตู %s · อีก %d ม. (%d แผนที่)", there, metres(left), int(route.size())));
}

}  // namespace velkor
