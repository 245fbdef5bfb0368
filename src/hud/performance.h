// Measures the frames, keeps them fast, and reports: a device that can't keep up gets a simpler picture before the
// player is annoyed by it.
//
//     performance.build(*screens.hud);
//     now.entered.connect(life, [this](double ms) { performance.enter(ms); });
//     performance.tick(frame_seconds());                       // once a frame in the world
#pragma once

#include "engine/base/ref.h"
#include "engine/base/value.h"

#include <array>
#include <string>

namespace engine {
class Control;
class Label;
}  // namespace engine

namespace velkor {

using namespace engine;

class Diagnostics;
class Notices;
class Phone;
class Settings;
class WinLayer;
struct CurrentWorld;

class Performance {
public:
    struct Neighbours {
        const CurrentWorld& now;
        Settings& settings;
        Notices& notices;
        const WinLayer& winl;
        Diagnostics& diagnostics;
    };
    explicit Performance(const Neighbours& neighbours);

    // Right behind the phone; its lines stand beside the own character's strength.
    void build(Control& hud, const Phone& phone);

    // The player stands in a new world, which took so long to load.
    void enter(double milliseconds);
    // Once a frame there.
    void tick(double seconds);
    // In the background frames are rare on purpose, and don't count.
    void set_background(bool on) { _background = on; }
    // The same while the screen rests, but the reports go on.
    void set_resting(bool on);
    // Tells the server how the game ran in this world.
    void send_perf();

    // ---- the lines on the screen
    void follow_settings();
    void toggle_overlay();

    struct Statistics {
        int fps = 0;
        int p10 = 0;  // so many when only the slowest tenth counts
    };
    Statistics fps_stats() const;

private:
    static constexpr size_t FRAMES = 600;

    void judge(double seconds);

    // ---- a picture that the device can keep up with
    void spare_world_behind_windows();
    void auto_quality(double fps);
    void lower();
    void use_tier(int tier);
    void raise();
    // What the player chose for the 3D picture.
    float wished_scale() const;
    // Over so many of the last frames.
    double fps_of_last(size_t frames) const;

    void show_overlay(bool on);
    void refresh_overlay();
    void place_overlay();
    std::string overlay_text() const;

    Neighbours _at;
    const Phone* _phone = nullptr;
    Control* _overlay = nullptr;
    Label* _perf_lbl = nullptr;

    std::array<float, FRAMES> _ft{};  // how long the last frames took
    size_t _ft_i = 0;                 // where the next one goes
    int _hitch = 0;                   // frames that everybody notices, since the start
    double _world_t = 0;              // in this world
    double _perf_sent_at = -1;
    double _load_ms = 0;

    double _low = 0, _high = 0;  // for how long it has been too slow, or smooth
    double _judged_at = -1;
    bool _window_open = false;
    bool _background = false;
    bool _resting = false;
    bool _wanted = false;  // the player asked for the lines, whatever the settings say
};

}  // namespace velkor
