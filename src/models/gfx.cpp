/*
 * Picks a graphics tier from the name of the graphics card and turns a tier into settings for the
 * view, camera and surroundings. Detection lowers the name's case, then tries one family of cards
 * after another, with a fallback by platform. The two `apply` functions bring the tier into the
 * range of the tables before they read them, and can be called again whenever it changes.
 */
#include "models/gfx.h"

#include "engine/base/scanner.h"
#include "engine/os/device.h"
#include "engine/render/crowd.h"
#include "engine/render/graphics.h"

namespace velkor {
namespace {

// ---- graphics cards

int adreno_tier(Scanner name) {
    // Skips whatever stands between the name and the model number, as in "adreno (tm) 640". Fewer
    // than three digits count as 0 and so give the lowest tier.
    name.take_while([](char32_t c) { return !is_digit(c); });
    std::string_view digits = name.take_while(is_digit, 3);
    int64_t number = digits.size() == 3 ? whole_number(digits) : 0;
    if (number >= 730) {
        return 2;
    }
    return number >= 640 || (number >= 618 && number < 630) ? 1 : 0;
}

// Only numbers after a "g" count: "mali-g76" gives 1 and "mali-g710" gives 2, while other series
// read as 0. Two-digit and three-digit numbers have separate ranges, since 76 ranks with 610 and
// above.
int mali_tier(Scanner name) {
    name.take("-");
    int64_t number = name.take("g") ? name.take_number(3).value_or(0) : 0;
    if (number >= 710) {
        return 2;
    }
    return number >= 610 || (number >= 76 && number < 100) ? 1 : 0;
}

// ---- surroundings

Color color_in(const Value& map_record, std::string_view key, Color otherwise) {
    const List& channels = list(map_record, key);
    if (channels.size() < 3) {
        return otherwise;
    }
    return {float(as_real(channels[0])), float(as_real(channels[1])), float(as_real(channels[2]))};
}

// From amounts of light, as the shader of maps has them, to a colour as people pick it.
Color light(float r, float g, float b) { return {to_srgb(r), to_srgb(g), to_srgb(b)}; }

}  // namespace

int Gfx::device_tier() { return device_tier(graphics_card(), Device::main().is_android()); }

// Never gives 3, which has to be chosen. Unknown cards get 1 on Android and 2 elsewhere.
int Gfx::device_tier(std::string_view graphics_card, bool android) {
    std::string name = lower_case(graphics_card);
    Scanner scan(name);
    if (scan.find("adreno")) {
        return adreno_tier(scan);
    }
    if (contains(name, "immortalis")) {
        return 2;
    }
    if (scan.find("mali")) {
        return mali_tier(scan);
    }
    bool xclipse = contains(name, "xclipse");
    if (contains(name, "powervr") || (contains(name, "swiftshader") && !xclipse)) {
        return 0;
    }
    return xclipse || android ? 1 : 2;
}

void Gfx::apply_viewport(View& view, int tier, float scale_override) {
    constexpr int ANISOTROPY[TIERS] = {1, 4, 4, 16};
    constexpr size_t MEGABYTES[TIERS] = {96, 128, 160, 256};
    // The HUD comes on top.
    constexpr int ANY = std::numeric_limits<int>::max();
    constexpr int TRIANGLES[TIERS] = {149000, 185000, 218000, ANY};
    constexpr int DRAW_CALLS[TIERS] = {144, 144, 144, ANY};
    tier = table_tier(tier);
    view.samples = MSAA[tier];
    // A scale of 0 or less means the tier's own.
    view.render_scale = scale_override > 0 ? scale_override : SCALE[tier];
    // These limits and the crowd's rules are not tied to `view`. The shift turns megabytes into
    // bytes: 96 become 100663296.
    set_texture_limits({.memory = MEGABYTES[tier] << 20, .anisotropy = ANISOTROPY[tier]});
    crowd_rules() = {.triangles = TRIANGLES[tier], .draw_calls = DRAW_CALLS[tier]};
}

void Gfx::apply_env(Environment& environment, CameraNode& camera, const Value& map_record, int tier) {
    tier = table_tier(tier);
    Color sky = color_in(map_record, "sky", {0.62f, 0.74f, 0.88f});
    Color fog = color_in(map_record, "fog", {0.66f, 0.74f, 0.84f});
    camera.far = FAR[tier];
    camera.coarse_from = COARSE[tier];
    environment.fog = true;
    environment.fog_color = fog;
    // Density times far distance is 0.81 at every tier, so fog hides the far edge equally well:
    // 0.00045 at a distance of 1800, about 0.00025 at 3200.
    environment.fog_density = 0.00045f * 1800 / FAR[tier];

    environment.background = tier == 0 ? Background::COLOR : Background::SKY;
    environment.background_color = sky;
    // Tier 0 shows a plain colour behind the world, and leaves the sky and ambient light as they
    // were.
    if (tier > 0) {
        environment.sky = {.top = sky.darkened(0.25f),
                           .horizon = fog.lightened(0.08f),
                           .ground_horizon = fog,
                           .ground_bottom = fog.darkened(0.3f),
                           .curve = 0.12f,
                           .sun_fade = radians(30)};
        // Darker at tier 3, where the sun adds its own light.
        environment.ambient_color = tier == 3 ? light(0.6f, 0.62f, 0.7f) : light(0.8f, 0.8f, 0.85f);
        environment.ambient_energy = 1;
    }

    environment.tone_mapping = ToneMapping::LINEAR;
    environment.glow = tier >= 2;
    environment.glow_intensity = tier == 3 ? 0.7f : 0.55f;
    environment.glow_strength = 0.9f;
    environment.glow_bloom = 0.04f;
    environment.glow_threshold = 0.95f;

    constexpr float CONTRAST[TIERS] = {1.05f, 1.06f, 1.07f, 1.07f};
    constexpr float SATURATION[TIERS] = {1.22f, 1.2f, 1.1f, 1.1f};
    environment.brightness = 1;
    environment.contrast = CONTRAST[tier];
    environment.saturation = SATURATION[tier];
}

}  // namespace velkor
