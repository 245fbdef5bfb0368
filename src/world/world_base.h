// What all rooms of the world need and none of them owns: the map's record, what the player chose, the own character,
// and the two ways to hear of each other without an include.
//
// - `events` brings the server's messages to the rooms. A room asks for its types in its constructor; those below have
//   theirs first:      base.on("drop", this, &Drops::add_drop);
// - `signals` tells the rest of the game what happened. Who raises a new one adds it here.
#pragma once

#include "engine/files/loader.h"
#include "engine/files/tables.h"
#include "engine/net/dispatcher.h"
#include "engine/scene/node3d.h"
#include "engine/text/font.h"
#include "world/conditions.h"
#include "world/effects/world_fx.h"

#include <cmath>
#include <functional>
#include <string>
#include <string_view>

namespace velkor {

using namespace engine;

struct Drop;

// How far from each other as seen from above.
inline float flat(Vec3 a, Vec3 b) { return std::hypot(a.x - b.x, a.z - b.z); }

// What a rising number says.
enum class FloatKind { OUT, IN, MISS, HEAL, OTHER };
struct Floating {
    FloatKind kind;
    int64_t amount = 0;
    bool critical = false;   // or crushing
    std::string words = {};  // in place of the amount: "BLOCK"
};

class WorldBase : public Node3D {
public:
    // The record may change at any time, but has to outlive the world.
    explicit WorldBase(const Record& own_character) : me(own_character) {}

    const Record& me;

    // The first to hang in the world, so that it has its turn before all others that glow.
    WorldFx wfx{*this};

    struct Tables {
        Value map_info;
        bool move_ok = true;  // false on a map that is shown in place of one that isn't there
        FontPtr font;
        // By "main,sub" of a monster or villager.
        const Record& crow_tab = engine::tables().record("data/crows.json");
        const Record& crow_hp = engine::tables().record("data/crowhp.json");
        const Record& combat = engine::tables().record("data/combat.json");
        const Record& skill_tab = engine::tables().record("data/skills.json");
        // The gates of this map.
        Value gates;
    } tables;

    struct Options {
        int gq = 2;             // graphics tier
        float draw_dist = 260;  // how far away actors are seen
        int full_max = 16;      // how many of them move in full
        int slow_max = 40;      // and how many more every now and then
        bool dmg_num = true;    // also numbers of skills that aren't the own character's
        bool fx_self = true;    // effects of the own character's hits and skills
        bool fx_others = true;  // those of others, and of what they wear
    } options;

    // Whether the player sees what somebody's blows and skills look like, and hears them.
    bool shows_fx(const Actor& of) const {
        constexpr int FAR = 2;
        return of.own ? options.fx_self : options.fx_others && !of.unseen && of.lod < FAR;
    }

    // What the own character has won for a while on this map.
    Bonus bonus;

    struct Signals {
        Event<double, std::string_view> load_progress;  // from 0 to 1, and what is being loaded
        Event<> loaded;
        Event<std::string_view> sys_msg;  // something to tell the player

        Event<Actor*> target_changed;  // null without one; also when it is the same again
        Event<> me_dead;               // the own character
        Event<Actor&> killed;          // somebody else
        // A number or a word that rises from a point of the scene.
        Event<Vec3, const Floating&> floated;

        // The player wants something from an actor.
        Event<Actor&> pc_tapped, shop_tapped, npc_talk, postbox;
        Event<const Value&> gate_enter;  // with its record
        Event<> gate_leave;
    } signals;

    // What the world asks of the rest of the game. Each has an answer when nobody set it.
    struct Host {
        // Where the keyboard steers, as a stick would: up is -y. Not while the player types.
        std::function<Vec2()> steering_keys = [] { return Vec2{}; };
        // Whether another player may be attacked, by the rules of map, party and club; `forced` when the player
        // insists.
        std::function<bool(const Actor&, bool forced)> pc_foe;
        // Whether buttons lie over somebody on the screen, or he stands beyond its edge.
        std::function<bool(const Actor&)> covered = [](const Actor&) { return false; };
        // What the own character has learned (level by skill), the effects on it, and its party.
        std::function<const Record&()> learned = []() -> const Record& { return as_record(nullptr); };
        std::function<const Record&()> party = []() -> const Record& { return as_record(nullptr); };
        // The pack that brings a file of a monster, empty when none does; and fetching it: true once it is there.
        std::function<std::string(std::string_view path)> crow_pack = [](std::string_view) { return std::string(); };
        std::function<Task<bool>(std::string pack)> fetch_lazy;
        // What was built into an actor's vehicle: items by their places.
        std::function<const Record&(const Actor& rider)> veh_acc = [](const Actor&) -> const Record& {
            return as_record(nullptr);
        };
        std::function<const List&()> buffs = []() -> const List& { return as_list(nullptr); };
        // The blows that it suffers.
        std::function<Conditions&()> conditions = [own = std::make_shared<Conditions>()]() -> Conditions& {
            return *own;
        };
        // Whether the character plays by itself.
        std::function<bool()> bot_on = [] { return false; };
        // Whether boxes with a surprise stay on the ground, and whether the pet may bring one of them.
        std::function<bool()> qlock = [] { return false; };
        std::function<bool(const Drop&)> bot_q_ok = [](const Drop&) { return true; };
        // The machine that certifies areas was reached: it has a window of its own.
        std::function<void(Actor& machine)> cd_open = [](Actor&) {};
        // Where the player's ears are, once a frame.
        std::function<void(const Placement& camera)> listen_from = [](const Placement&) {};
        // Whether a gate's destination is a map of the old kind, which is made for each party.
        std::function<bool(const Value& destination)> gate_old = [](const Value&) { return false; };
    } host;

    Dispatcher events{"t"};
    template <class Room>
    void on(const std::string& type, Room* room, void (Room::*handler)(const Value&)) {
        events.on(life, type, room, handler);
    }

    // Waits for something that loads, while the loading screen's bar goes from one place to another. Null when it
    // failed.
    template <class T>
    Task<std::shared_ptr<const T>> load_res(Loading<T> loading, double from, double to, std::string text) {
        while (loading.in_progress()) {
            signals.load_progress(from + (to - from) * loading.fraction(), text);
            co_await next_frame();
        }
        co_return loading.result();
    }
};

}  // namespace velkor
