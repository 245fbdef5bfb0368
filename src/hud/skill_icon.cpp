#include "hud/skill_icon.h"

#include "engine/files/tables.h"

namespace velkor {

Picture skill_icon(HudAtlas& atlas, std::string_view key) {
    // Sheets are laid out for this width, whatever their real one is.
    constexpr float SHEET = 512, STEP = 35, SIDE = 34;
    const Value& place = at(at(tables().record("data/skills.json"), key), "i");
    std::string name(as_text(at(place, 0)));
    if (name.empty()) {
        return {};
    }
    const HudAtlas::Sheet& sheet = atlas.sheet("ui/skillicon/" + name + ".webp");
    if (!sheet.texture) {
        return {};
    }
    float scale = sheet.size.x / SHEET;
    Vec2 corner = Vec2{float(as_integer(at(place, 1))), float(as_integer(at(place, 2)))} * (STEP * scale);
    return {sheet.texture, {corner.x, corner.y, SIDE * scale, SIDE * scale}};
}

}  // namespace velkor
