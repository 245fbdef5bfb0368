/*
 * Finds room for letters and small pictures on shared pages and remembers where each one went. A
 * letter gets a lasting number through a hash table of packed keys; it is rasterized only when
 * `spot` is asked for it and it has no place or its page was cleared since. Pictures go a similar
 * way, known by their texture and its revision. Both end in `put`, which fills the pages and then
 * clears the one unused for longest, and both mark their page as used, which protects it for the
 * rest of the turn.
 */
#include "engine/render/atlas.h"

#include "engine/base/log.h"
#include "engine/render/card_texture.h"
#include "engine/text/rasterizer.h"

namespace engine {
namespace {

// All that makes a letter, in one number: font, size and outline, which whole runs have in common, then the rest.
constexpr int SIZE_BITS = 11, OUTLINE_BITS = 9, FACE_BITS = 5, GLYPH_BITS = 16, SHIFT_BITS = 2;
// With size and outline, 43 bits lie below the font's id, which leaves 21 of the 64 for it.
constexpr int STYLE_SHIFT = FACE_BITS + GLYPH_BITS + SHIFT_BITS;

// The last numbers that went into a key, taken out again.
int take(uint64_t& key, int bits) {
    int value = int(key & ((1u << bits) - 1));
    key >>= bits;
    return value;
}

// The table uses the low bits of a hash, and in a product those depend only on the low bits of the
// key. The shift brings down higher bits, in which more of the key has mixed.
size_t hash(uint64_t key) { return size_t((key * 0x9e3779b97f4a7c15u) >> 20); }

PageArea area_of(AtlasPage::Place place, int width, int height) {
    constexpr int UNIT = 65536 / AtlasPage::SIDE;
    // One pixel is 64 units. The far edge of the page, 1024 * 64, is one more than 16 bits can
    // hold, hence the limit.
    auto edge = [](int pixel) { return uint16_t(std::min(pixel * UNIT, 65535)); };
    return {edge(place.x), edge(place.y), edge(place.x + width), edge(place.y + height)};
}

std::vector<uint8_t> multiplied_by_opacity(const Image& image) {
    std::vector<uint8_t> pixels = image.pixels;
    for (size_t i = 0; i < pixels.size(); i += 4) {
        for (size_t c = 0; c < 3; ++c) {
            pixels[i + c] = uint8_t((pixels[i + c] * pixels[i + 3] + 127) / 255);
        }
    }
    return pixels;
}

uint32_t revision_of(const Texture& texture) { return static_cast<const CardTexture&>(texture).revision(); }

}  // namespace

uint64_t Atlas::letter_style(const Font& font, int size, int outline) {
    // Keeps the font alive, since a letter may have to be drawn again from its key at any later
    // time.
    FontPtr& known = _fonts[font.id()];
    if (!known) {
        known = font.shared_from_this();
    }
    uint64_t key = font.id();
    key = key << SIZE_BITS | uint64_t(std::clamp(size, 1, (1 << SIZE_BITS) - 1));
    key = key << OUTLINE_BITS | uint64_t(std::clamp(outline, 0, (1 << OUTLINE_BITS) - 1));
    return key << STYLE_SHIFT;
}

uint32_t Atlas::letter(uint64_t style, int face, int glyph, int shift) {
    uint64_t key =
        style | uint64_t(face) << (GLYPH_BITS + SHIFT_BITS) | uint64_t(glyph) << SHIFT_BITS | uint64_t(shift);
    // The table stays about half empty at least, so the search below is sure to meet a free place.
    // Its size starts at 1024 and doubles, as the mask needs a power of two.
    if (_letters.size() * 2 > _places.size()) {
        grow();
    }
    size_t mask = _places.size() - 1;
    size_t place = hash(key) & mask;
    while (uint32_t number = _places[place]) {
        if (_letters[number].key == key) {
            return number;
        }
        place = (place + 1) & mask;
    }
    _places[place] = uint32_t(_letters.size());
    _letters.push_back({key});
    return _places[place];
}

void Atlas::grow() {
    _places.assign(std::max<size_t>(1024, _places.size() * 2), 0);
    size_t mask = _places.size() - 1;
    for (uint32_t number = 1; number < _letters.size(); ++number) {
        size_t place = hash(_letters[number].key) & mask;
        while (_places[place]) {
            place = (place + 1) & mask;
        }
        _places[place] = number;
    }
}

// The result points into _letters, so adding a new letter may make it invalid.
const LetterSpot* Atlas::spot(uint32_t number) {
    KnownLetter& letter = _letters[number];
    AtlasPage* page = letter.spot.page;
    if (!page || page->clearings() != letter.clearings) {
        // Blank letters are never tried again. Those that found no room are, but not before the
        // next turn.
        if (letter.blank || _full_turn == _turn) {
            return nullptr;
        }
        draw(letter);
        page = letter.spot.page;
        if (!page) {
            return nullptr;
        }
    }
    use(*page);
    return &letter.spot;
}

void Atlas::draw(KnownLetter& known) {
    uint64_t key = known.key;
    int shift = take(key, SHIFT_BITS), glyph = take(key, GLYPH_BITS), face = take(key, FACE_BITS);
    int outline = take(key, OUTLINE_BITS), size = take(key, SIZE_BITS);
    GlyphBitmap bitmap;
    known.spot = {};
    known.blank = !rasterize(*_fonts[uint32_t(key)], face, glyph, size, outline, bitmap, shift);
    if (known.blank) {
        return;
    }
    LetterSpot spot;
    spot.page = put(bitmap.colored ? _picture_pages : _letter_pages, bitmap.colored ? 4 : 1, bitmap.pixels.data(),
                    bitmap.width, bitmap.height, spot.area);
    if (!spot.page) {
        return;
    }
    spot.x = int16_t(bitmap.x);
    spot.y = int16_t(bitmap.y);
    spot.width = int16_t(bitmap.width);
    spot.height = int16_t(bitmap.height);
    spot.colored = bitmap.colored;
    known.spot = spot;
    // Read after `put`, which may have cleared this very page and raised its count.
    known.clearings = spot.page->clearings();
}

AtlasPage* Atlas::put(Pages& pages, int channels, const uint8_t* pixels, int width, int height, PageArea& area) {
    auto try_page = [&](AtlasPage& page) {
        std::optional<AtlasPage::Place> place = page.put(pixels, width, height);
        if (place) {
            area = area_of(*place, width, height);
        }
        return place.has_value();
    };
    for (auto& page : pages) {
        if (try_page(*page)) {
            return page.get();
        }
    }
    if (pages.size() < MAX_PAGES) {
        pages.push_back(std::make_unique<AtlasPage>(channels));
        return try_page(*pages.back()) ? pages.back().get() : nullptr;
    }
    AtlasPage& oldest =
        **std::min_element(pages.begin(), pages.end(), [](auto& a, auto& b) { return a->last_used < b->last_used; });
    // If even the page unused for longest was needed in this turn, all of them were, and clearing
    // one would spoil what is already going to be drawn from it.
    if (oldest.last_used == _turn) {
        // Turns are counted from 1, so 0 means that this never happened before: the warning comes
        // only once.
        if (_full_turn == 0) {
            log_warn("more letters and pictures on the screen than there is room for");
        }
        _full_turn = _turn;
        return nullptr;
    }
    oldest.clear();
    ++_clearings;
    return try_page(oldest) ? &oldest : nullptr;
}

bool Atlas::takes(const Texture& texture) {
    const TextureOptions& options = texture.options();
    const Image* image = texture.image();
    return image && !image->empty() && image->width <= MAX_PICTURE_SIDE && image->height <= MAX_PICTURE_SIDE &&
           options.filter == Filter::SMOOTH && options.use == TextureUse::PICTURE;
}

// Only for textures that `takes` accepts, as the image is used here without a check.
const PictureSpot* Atlas::spot(const TexturePtr& texture) {
    // The next sweep waits until the map has outgrown twice what this one left, plus 64: with 10
    // entries left, it comes at 85. So its cost is spread over many new pictures.
    if (_pictures.size() > _pictures_to_sweep) {
        std::erase_if(_pictures, [](const auto& entry) { return entry.second.texture.expired(); });
        _pictures_to_sweep = _pictures.size() * 2 + 64;
    }
    KnownPicture& known = _pictures[texture.get()];
    // A new texture may get the address of a dead one, which is the key here; the weak pointer
    // tells them apart.
    bool same = known.texture.lock() == texture && known.revision == revision_of(*texture);
    if (!same || !known.spot.page || known.spot.page->clearings() != known.clearings) {
        known.texture = texture;
        known.revision = revision_of(*texture);
        draw(known, *texture->image());
    }
    if (!known.spot.page) {
        return nullptr;
    }
    use(*known.spot.page);
    return &known.spot;
}

void Atlas::draw(KnownPicture& known, const Image& image) {
    std::vector<uint8_t> pixels = multiplied_by_opacity(image);
    known.spot.page = put(_picture_pages, 4, pixels.data(), image.width, image.height, known.spot.area);
    known.clearings = known.spot.page ? known.spot.page->clearings() : -1;
}

Atlas& atlas() {
    // Never freed: its textures would outlive the context.
    static Atlas& atlas = *new Atlas;
    return atlas;
}

}  // namespace engine
