// What the player chose, and its effect on the running app.
//
//     int64_t volume = integer(settings.stg, "bgm");
//     set(settings.stg, "gq", 3);
//     settings.cfg_save();
//     settings.cfg_apply();
#pragma once

#include "engine/base/event.h"
#include "engine/base/value.h"

#include <array>

namespace engine {
class App;
class Sounds;
}  // namespace engine

namespace velkor {

using namespace engine;

class World;

class Settings {
public:
    Settings(engine::App& program, Sounds& sounds);
    Settings(const Settings&) = delete;
    Settings& operator=(const Settings&) = delete;

    // Always holds every setting that has a default, in its own kind. Later versions' keys survive in it.
    Record stg;

    // From the user's file. Without one, the graphics suit the device.
    void cfg_load();
    void cfg_save() const;
    void cfg_apply();
    // Only how many frames are drawn a second.
    void limit_frames() const;
    // How far and how finely a world is shown.
    void to_world(World& world) const;
    // Switches the colours of the user interface.
    void theme_apply();

    // The graphics tier in force: what the player chose, or less while the device can't keep up.
    int gq_eff() const;
    void set_gq_cap(int tier) { _gq_cap = tier; }

    Event<> applied;
    Event<> themed;

private:
    void fx_tune(World& world) const;

    engine::App& _program;
    Sounds& _sounds;
    int _gq_cap = 3;
    int _gq_user = -1;
};

}  // namespace velkor
