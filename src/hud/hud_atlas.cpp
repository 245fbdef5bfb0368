#include "hud/hud_atlas.h"

#include "engine/base/text.h"
#include "engine/files/tables.h"
#include "engine/render/image_checks.h"

namespace velkor {
namespace {

const Value& entry(std::string_view key) { return at(tables().record("ui/uicfg_app.json"), key); }

std::optional<Rect> rect_of(const List& numbers) {
    if (numbers.size() < 4) {
        return std::nullopt;
    }
    auto number = [&](size_t i) { return float(as_real(numbers[i])); };
    return Rect{number(0), number(1), number(2), number(3)};
}

}  // namespace

Picture HudAtlas::region(std::string_view key) {
    const Value& found = entry(key);
    std::string name = lower_case(without_extension(file_name(text(found, "t"))));
    std::optional<Rect> part = rect_of(list(found, "tp"));
    if (name.empty() || !part) {
        return {};
    }
    const Sheet& from = sheet("ui/tex/" + name + ".png");
    if (!from.texture) {
        return {};
    }
    const List& reference = list(found, "ts");
    auto finer = [&](float pixels, size_t side) {
        double units = as_real(at(reference, side));
        return units > 0 ? pixels / float(units) : 1;
    };
    Vec2 scale{finer(from.size.x, 0), finer(from.size.y, 1)};
    return {from.texture, {part->x * scale.x, part->y * scale.y, part->w * scale.x, part->h * scale.y}};
}

Rect HudAtlas::place(std::string_view key, Rect otherwise) const {
    return rect_of(list(entry(key), "p")).value_or(otherwise);
}

const HudAtlas::Sheet& HudAtlas::sheet(const std::string& path) {
    auto [known, is_new] = _sheets.try_emplace(path);
    if (is_new) {
        if (std::optional<std::string> bytes = resources().read_bytes(path)) {
            ImageHeader header = read_image_header(*bytes);
            known->second = {load_texture(path, {.filter = Filter::MIPMAPS}),
                             {float(header.width), float(header.height)}};
        }
    }
    return known->second;
}

}  // namespace velkor
