#include "core/settings.h"

#include "engine/app/app.h"
#include "engine/files/json_files.h"
#include "engine/scene/stage.h"
#include "engine/sound/sounds.h"
#include "models/gfx.h"
#include "style/vk_theme.h"
#include "world/actors.h"
#include "world/detail_levels.h"
#include "world/looks.h"
#include "world/world.h"

#include <algorithm>

namespace velkor {
namespace {

constexpr std::string_view FILE_NAME = "settings.json";
constexpr int SLOWEST = 15;  // frames a second; with fewer nobody finds the way back to the settings

Record defaults() {
    return {
        {"scale", 1.0},       // of the 3D picture
        {"fps", 60},          // frames a second at most; 0 is as many as the screen shows
        {"fps_show", false},  // how fast it runs, on the screen
        {"sfx", 80},          // volume of everything, in percent
        {"fx_others", true},  // effects of other players
        {"dmg_num", true},    // numbers of hits that are not one's own
        {"auto_q", true},     // lower quality while the device can't keep up
        {"gq", 2},            // graphics tier
        {"bgm", 60},          // volume of the music, in percent
        {"devv", true},       // what device other players use...
        {"devhide", false},   // ... and not to tell them one's own
        {"prefetch", true},   // fetch all outfits in the background
        {"fxs", true},        // one's own effects
        {"fxd", 0},           // how dense they are: 0 by the graphics tier, else from 1, full, to 3, few
        {"names", true},      // of other players
        {"weather", true},    // rain, snow and leaves
        {"dist", 260},        // how far away characters and monsters are seen
        {"full", 16},         // so many of them move at the full rate
    };
}

// What the settings window offers, from the least to the most.
struct Range {
    std::string_view key;
    double least, most;
};
constexpr Range RANGES[] = {{"scale", 0.6, 1}, {"fps", 0, 60}, {"sfx", 0, 100},    {"gq", 0, Gfx::TIERS - 1},
                            {"bgm", 0, 100},   {"fxd", 0, 3},  {"dist", 160, 480}, {"full", 6, 30}};

void hold_to_ranges(Record& settings) {
    for (const Range& range : RANGES) {
        double value = real(settings, range.key), held = std::clamp(value, range.least, range.most);
        if (held != value) {
            set(settings, range.key, with_integers(held));
        }
    }
}

// A damaged file must not turn a number into a text.
bool same_kind(const Value& a, const Value& b) { return a.is_number() ? b.is_number() : a.kind() == b.kind(); }

}  // namespace

Settings::Settings(engine::App& program, Sounds& sounds) : stg(defaults()), _program(program), _sounds(sounds) {}

void Settings::cfg_load() {
    stg = defaults();
    Value file = read_json_file(user_files(), FILE_NAME);
    if (!file.is_object()) {  // a first start, or the file is damaged
        int tier = Gfx::device_tier();
        set(stg, "gq", tier);
        set(stg, "scale", Gfx::SCALE[tier]);
        return;
    }
    for (const auto& [key, value] : as_record(file)) {
        const Value& standard = at(stg, key);
        if (standard.is_null() || same_kind(standard, value)) {
            set(stg, key, key == "scale" ? value : with_integers(value));
        }
    }
    hold_to_ranges(stg);
}

void Settings::cfg_save() const { write_json_file(user_files(), FILE_NAME, stg); }

int Settings::gq_eff() const { return int(std::clamp<int64_t>(integer(stg, "gq"), 0, _gq_cap)); }

void Settings::cfg_apply() {
    int chosen = int(std::clamp<int64_t>(integer(stg, "gq"), 0, Gfx::TIERS - 1));
    if (chosen != _gq_user) {
        _gq_user = chosen;
        _gq_cap = Gfx::TIERS - 1;
    }
    Gfx::apply_viewport(Stage::main().view, gq_eff(), std::clamp(float(real(stg, "scale")), 0.5f, 1.f));
    limit_frames();
    _sounds.set_volume(std::clamp(float(integer(stg, "sfx")) / 100, 0.f, 1.f));
    Weather::set_enabled(truth(stg, "weather", true));
    applied();
}

void Settings::limit_frames() const {
    int64_t frames = integer(stg, "fps");
    _program.set_frame_cap(frames <= 0 ? 0 : int(std::clamp<int64_t>(frames, SLOWEST, 1000)));
}

void Settings::to_world(World& world) const {
    constexpr int64_t MOST = 1000;
    int full = int(std::clamp<int64_t>(integer(stg, "full", 16), 0, MOST));
    world.options.draw_dist = float(real(stg, "dist", 260));
    world.options.full_max = full;
    world.options.slow_max = std::max(40, full + 24);
    world.options.dmg_num = truth(stg, "dmg_num", true);
    world.options.fx_self = truth(stg, "fxs", true);
    world.options.fx_others = truth(stg, "fx_others", true);
    for (Actor* pc : world.actors.pcs.all()) {
        world.looks.show_gear(*pc);
    }
    fx_tune(world);
    if (world.options.gq != gq_eff()) {
        world.detail.set_quality(gq_eff());
    }
}

void Settings::fx_tune(World& world) const {
    struct Limits {
        float quality;
        int most;
        float farthest;
    };
    constexpr Limits FXD[Gfx::TIERS] = {{0.45f, 16, 450}, {0.65f, 24, 650}, {0.85f, 40, 950}, {1, 60, 1500}};
    constexpr int TIER_OF[] = {3, 1, 0};
    int64_t chosen = integer(stg, "fxd");
    const Limits& limits = FXD[chosen == 0 ? gq_eff() : TIER_OF[std::clamp<int64_t>(chosen, 1, 3) - 1]];
    Fx& fx = world.wfx.fx;
    fx.quality = limits.quality;
    fx.max_live = limits.most;
    fx.max_dist = limits.farthest;
}

void Settings::theme_apply() {
    VkTheme::use(text(stg, "theme", "pc"));
    themed();
}

}  // namespace velkor
