#include "engine/render/label.h"

#include "engine/render/atlas_page.h"
#include "engine/render/card_texture.h"
#include "engine/render/space_arrays.h"
#include "engine/text/layout.h"
#include "engine/text/rasterizer.h"

#include <unordered_map>

namespace engine {
namespace {

// Letters stand on the page in these sizes; between them lies what a name is usually seen at.
constexpr int LARGE = 40, SMALL = 20;
// From this height in the world on the larger ones are worth it.
constexpr float LARGE_FROM = 2.5f;
// Empty pixels around each letter, for its smaller mipmaps.
constexpr int GAP = 3;

struct Spot {
    Rect uv;
    Rect area;  // in pixels from the pen, y downwards
    bool colored = false;
};

// The page with the letters of all labels.
class LetterPage final : public DrawnTexture {
public:
    Vec2 size() const override { return {AtlasPage::SIDE, AtlasPage::SIDE}; }
    bool ready() const override { return true; }
    GLuint name() override { return _page.name(); }

    int clearings() const { return _page.clearings(); }
    void clear() {
        _page.clear();
        _spots.clear();
    }

    // None when there is nothing to draw; `full` when there was no room.
    const Spot* find(const Font& font, const PlacedGlyph& glyph, int size, int outline, bool& full) {
        uint64_t key = font.id();
        for (int part : {int(glyph.face), int(glyph.glyph), size, outline}) {
            key = key * 65599 + uint64_t(part);
        }
        auto [known, is_new] = _spots.try_emplace(key);
        if (is_new && !draw(font, glyph, size, outline, known->second)) {
            _spots.erase(known);
            full = true;
            return nullptr;
        }
        return known->second.area.w > 0 ? &known->second : nullptr;
    }

private:
    // False when the page is full.
    bool draw(const Font& font, const PlacedGlyph& glyph, int size, int outline, Spot& spot) {
        GlyphBitmap bitmap;
        if (!rasterize(font, glyph.face, glyph.glyph, size * 4, outline, bitmap)) {
            return true;
        }
        int width = bitmap.width + 2 * GAP, height = bitmap.height + 2 * GAP;
        std::vector<uint8_t> pixels(size_t(width * height) * 4);
        for (int y = 0; y < bitmap.height; ++y) {
            for (int x = 0; x < bitmap.width; ++x) {
                size_t from = size_t(y * bitmap.width + x);
                uint8_t* to = &pixels[size_t((y + GAP) * width + x + GAP) * 4];
                for (size_t channel = 0; channel < 4; ++channel) {
                    to[channel] = bitmap.colored ? bitmap.pixels[from * 4 + channel] : bitmap.pixels[from];
                }
            }
        }
        std::optional<AtlasPage::Place> place = _page.put(pixels.data(), width, height);
        if (!place) {
            return false;
        }
        constexpr float SIDE = AtlasPage::SIDE;
        spot.uv = {float(place->x) / SIDE, float(place->y) / SIDE, float(width) / SIDE, float(height) / SIDE};
        spot.area = {float(bitmap.x - GAP), float(bitmap.y - GAP), float(width), float(height)};
        spot.colored = bitmap.colored;
        return true;
    }

    AtlasPage _page{4, true};
    std::unordered_map<uint64_t, Spot> _spots;
};

// Never freed: the context may be gone by then.
const std::shared_ptr<LetterPage>& letter_page() {
    static auto& page = *new std::shared_ptr<LetterPage>(new LetterPage);
    return page;
}

const MaterialPtr& material_for(bool on_top) {
    static auto& materials = *new std::array<MaterialPtr, 2>;
    MaterialPtr& material = materials[on_top];
    if (!material) {
        material = std::make_shared<Material>();
        material->name = "label";
        material->lit = false;
        material->transparency = Transparency::BLEND;
        material->vertex_colors = true;
        material->fog = false;  // it would lighten the dark outlines first
        material->base_texture = letter_page();
        material->depth_test = !on_top;
        material->priority = on_top ? 2 : 1;
    }
    return material;
}

// False when the page had no room for a letter.
bool write_letters(SpaceArrays::SpritesThing& thing) {
    Lettering& text = *thing.lettering;
    const LabelLook& look = text.look;
    int size = look.size * look.unit >= LARGE_FROM ? LARGE : SMALL;
    float unit = look.size * look.unit / float(size);
    TextLayout layout(text.font, text.text, {.size = float(size)});
    text.page_clearings = letter_page()->clearings();
    thing.sprites.clear();
    bool full = false;
    Vec2 corner{look.left_aligned ? 0 : -layout.size().x / 2, layout.size().y / 2};
    auto write = [&](int outline, Color color) {
        for (const PlacedGlyph& glyph : layout.glyphs()) {
            const Spot* spot = letter_page()->find(*text.font, glyph, size, outline, full);
            if (!spot) {
                continue;
            }
            Vec2 pen{corner.x + glyph.x, corner.y - glyph.y + glyph.raised};
            Vec2 middle{pen.x + spot->area.centre().x, pen.y - spot->area.centre().y};
            thing.sprites.push_back({.size = spot->area.size() * unit,
                                     .offset = middle * unit + look.offset,
                                     .uv = spot->uv,
                                     .color = spot->colored ? Color{1, 1, 1, color.a} : color});
        }
    };
    if (look.outline > 0 && look.outline_color.a > 0) {
        write(std::max(1, quarters(look.outline / look.size * float(size))), look.outline_color);
    }
    write(0, look.color);
    return !full;
}

}  // namespace

void write_labels(SpaceArrays& space) {
    // With a full page everything starts again, but only once: then too much is seen at a time, and letters are
    // missing. Hidden labels must not fill it: there may be hundreds of them.
    for (bool again : {true, false}) {
        bool all = true;
        for (auto& thing : space.sprites) {
            if (thing && thing->showing.visible && thing->showing.layers && thing->lettering &&
                thing->lettering->page_clearings != letter_page()->clearings()) {
                all = write_letters(*thing) && all;
            }
        }
        if (all || !again) {
            return;
        }
        letter_page()->clear();
    }
}

LabelInstance::LabelInstance(SpacePtr space) : Visible(std::move(space), SPRITES, 0) {
    auto thing = std::make_unique<SpaceArrays::SpritesThing>();
    thing->lettering = std::make_unique<Lettering>();
    _number = _space->sprites.add(std::move(thing));
}

void LabelInstance::set(FontPtr font, std::string_view text, const LabelLook& look) {
    SpaceArrays::SpritesThing& thing = *_space->sprites[_number];
    thing.material = material_for(look.on_top);
    *thing.lettering = {std::move(font), std::string(text), look, -1};
}

void LabelInstance::place(Vec3 place) { _space->sprites[_number]->origin = place; }

Vec2 LabelInstance::extent() const {
    const Lettering& text = *_space->sprites[_number]->lettering;
    return text.font ? measure(*text.font, text.text, text.look.size) * text.look.unit : Vec2{};
}

}  // namespace engine
