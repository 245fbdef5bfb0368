#include "hud/hud_layout.h"

#include "engine/files/json_files.h"

#include <algorithm>

namespace velkor {
namespace {

constexpr std::string_view FILE_NAME = "hud.json";

}  // namespace

void HudLayout::load() { _spots = as_record(read_json_file(user_files(), FILE_NAME)); }

void HudLayout::save() const { write_json_file(user_files(), FILE_NAME, _spots); }

HudSpot HudLayout::spot(std::string_view group) const {
    const Value& entry = at(_spots, group);
    auto number = [&](std::string_view key, double otherwise) { return float(real(entry, key, otherwise)); };
    constexpr float FARTHEST = 4000;
    auto way = [&](std::string_view key) { return std::clamp(number(key, 0), -FARTHEST, FARTHEST); };
    return {.offset = {way("x"), way("y")},
            .scale = std::clamp(number("s", 1), 0.6f, 1.8f),
            .opacity = std::clamp(number("o", 1), 0.3f, 1.f)};
}

void HudLayout::set_spot(std::string_view group, const HudSpot& spot) {
    set(_spots, group, {{"x", spot.offset.x}, {"y", spot.offset.y}, {"s", spot.scale}, {"o", spot.opacity}});
}

void HudLayout::reset(std::string_view group) { remove(_spots, group); }

void HudLayout::reset_all() { _spots.clear(); }

}  // namespace velkor
