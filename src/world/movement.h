// The own character's feet. It moves at once, on the client's own ground, and the server is told where it goes: a short
// way ahead while it is steered, the whole way at once when it walks to a place, and where it stopped.
//
//     movement.joy = stick.value();                            // -y is away from the camera
//     movement.send_to(tapped);
//     int way = movement.walk_to(villager);                    // many want it, and the last one has it
//     ...
//     if (movement.fate_of(way) == Movement::ARRIVED) talk();
#pragma once

#include "world/actors.h"
#include "world/camera_rig.h"
#include "world/combat_rates.h"
#include "world/world_map.h"

#include <vector>

namespace velkor {

class Movement {
public:
    Movement(WorldBase& base, WorldMap& map, const CameraRig& camera, const Actors& actors);

    Vec2 joy;
    bool run = true;     // else it walks
    bool still = false;  // the own shop is open
    // False while it is, and the player hears why: nobody walks away from his shop.
    bool may_leave();

    // The player sends the character elsewhere, by stick, key or finger: whatever it was about to do by itself ends.
    Event<> steered;

    // He does so now, and it walks nowhere by itself.
    bool steers() const { return steered_direction() != Vec3{}; }

    // The player sends it to a place, by a tap on the ground, on a map or in a list, or the server does. False when it
    // stays where it is.
    bool send_to(Vec3 place);
    // Shows where the finger meant; it goes with the walk.
    void click_fx(Vec3 place);

    // It goes there by itself, for whatever it is about to do, and no longer where somebody else wanted it. By the
    // number of the way one asks what became of it. To a goal a little beside what can be walked on it goes in a
    // straight line.
    int walk_to(Vec3 place);
    // Straight towards a place until only `left` is left. Who is that near stops and has arrived.
    int walk_near(Vec3 place, float left);
    enum Fate {
        WALKS,
        ARRIVED,
        STOPPED,  // by something that passes, such as a skill or a stun: who still wants to get there sends it again
        LOST,     // it was sent elsewhere, or may not walk at all
    };
    Fate fate_of(int way) const;
    // The way that is being walked; empty without one.
    const std::vector<Vec3>& path() const { return _path; }

    // Stops a character that walks or did so a moment ago, and says so to the server. False when it stood already.
    bool stop_here();
    // The same, for something for which it has to stay: whatever else it was about to do by itself ends.
    void settle();
    // Forgets the way, and tells nobody.
    void halt();
    // The server puts it there. From a correction it walks on, as long as it comes nearer to its goal between them.
    void put_at(Vec3 place);
    // It never got any nearer, and stays where the server has it: whoever sent it there gives up.
    Event<> blocked;

    // Whether something keeps it where it is, as a stun or a push does. Where it is sent meanwhile, it goes afterwards.
    bool held() const;
    void hold(double seconds) { _held_until = std::max(_held_until, now() + seconds); }
    // It casts a skill, and walks nowhere by itself before that is over. Who steers doesn't wait.
    double casts_until = 0;

    // What the own character has won for a while: see conditions.h.
    Bonus& bonus;
    // By clothes, vehicle, skills that hold, blows and bonus. It happens by itself twice a second.
    void update_speed();

    // ---- steps of a frame
    // True while the player steers, also when the character may not move.
    bool steer(double seconds);
    void follow_path(double seconds);

private:
    Actor& player() const { return *_actors.player; }
    float pace() const { return run ? player().run_v : player().walk_v; }
    // On the ground, of length 1; zero when nobody steers.
    Vec3 steered_direction() const;
    double move_rate(double base_run) const;
    void click_stop() { _base.wfx.fx.stop(std::exchange(_click_h, {})); }
    Task<> keep_speed();
    bool waits() const { return held() || now() < casts_until; }
    void find_way(Vec3 place);
    void set_off();
    bool gets_nearer();
    void let_go();
    // Gives where it went.
    Vec3 step_towards(Vec3 direction, float length);
    void tell_ahead(Vec3 direction);
    void show_walk(Vec3 towards);
    void send_move(Vec3 to) const;
    void say_rarely(std::string_view line, double& said_at, double pause) const;

    WorldBase& _base;
    WorldMap& _map;
    const CameraRig& _camera;
    const Actors& _actors;
    CombatRates _rates{_base, _actors};

    int _way = 1;  // the number of the last one; none has 0
    std::vector<Vec3> _path;
    size_t _path_i = 0;
    bool _arrived = false;  // at its end
    bool _untold = false;   // it has to be looked for from where the character stands by then
    double _held_until = 0;
    struct Corrections {
        float least_left = 1e9f;  // of the way, after any of them
        int in_vain = 0;          // since it was that near
    };
    Corrections _corrections;    // on the way that is being walked
    double _given_up_at = -1e9;  // when the player was last told that they lead nowhere
    Ref<FxInst> _click_h;        // the marker
    double _moved_at = -1e9;     // when it last took a step
    double _refused_at = -1e9;   // when the player was last told why the character stays
    double _send_t = 0;          // until the next message while steering
    bool _was_moving = false;    // steered in the last frame
};

}  // namespace velkor
