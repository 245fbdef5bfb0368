// The corners of all that is on the sheet, as the card reads them, and the calls that draw them.
//
// Everything is a quad. Eight textures can be bound at a time and each corner says which one it reads, so that a call
// ends only where a ninth is needed, or something that is no quad comes between.
#pragma once

#include "engine/base/math.h"
#include "engine/render/drawing_data.h"

#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

namespace engine {

class AtlasPage;

// What colours a corner's quad. Smaller numbers are textures: sheet.glsl knows the same ones.
enum Ink : uint8_t { PLAIN_INK = 8, FILL_INK, RING_INK, GLOW_INK, SHADOW_INK };

// Whole words, because processors are slow to read back what was written in pieces. The card reads the pieces.
struct SheetCorner {
    float x = 0, y = 0;  // in pixels
    uint32_t place = 0;  // in the texture in 65536ths, or from the middle of the box: a `pair`
    uint32_t color = 0;  // red in the lowest byte, opacity in the highest
    // Ink, then what the colour is multiplied by in 32nds, then 255, or 0 to add to what lies below.
    uint32_t how = 0;
    // The part of the texture that may be seen; or half the size of the box, its radius, and how wide its line or
    // glow is, in eighths of a pixel.
    uint32_t form[2] = {0, 0};
};
static_assert(sizeof(SheetCorner) == 28);

constexpr uint32_t pair(uint16_t first, uint16_t second) { return uint32_t(first) | uint32_t(second) << 16; }

// Places in boxes, as corners hold them.
constexpr float EIGHTHS_MIDDLE = 32768;
inline uint16_t eighths(float pixels) { return uint16_t(std::clamp(pixels * 8 + 0.5f, 0.f, 65535.f)); }
inline uint32_t eighths_from_middle(Vec2 pixels) {
    auto one = [](float p) { return uint16_t(std::clamp(p * 8 + EIGHTHS_MIDDLE + 0.5f, 0.f, 65535.f)); };
    return pair(one(pixels.x), one(pixels.y));
}

// A page of the atlas or a texture of its own.
struct InkSource {
    AtlasPage* page = nullptr;
    Texture* texture = nullptr;

    bool operator==(const InkSource&) const = default;
};

// A shader of its own over one picture.
struct EffectCall {
    const PictureEffect* shader = nullptr;
    std::vector<EffectValue> values;
    Rect region;        // of the texture, from 0 to 1
    Vec2 picture_size;  // in its own pixels
    Vec2 area_size;     // in those of the screen
};

struct SheetCall {
    size_t first = 0, count = 0;  // quads
    std::array<InkSource, 8> sources;
    size_t source_count = 0;
    // One of these, or none for ordinary quads.
    EffectCall effect;
    std::function<void()> other;
};

class SheetStream {
public:
    void clear();

    // The number under which quads that are added next can read from the source.
    uint8_t ink_for(InkSource source);
    // Four corners, in the order of the outline, for the caller to fill.
    SheetCorner* add_quad() {
        if (_size == _room) {
            grow();
        }
        return &_corners[4 * _size++];
    }
    // Takes away what lies outside from the quad that was added last.
    void cut_last(const Rect& clip);
    // The next quads up to `end_call` are drawn by an effect.
    void begin_effect(EffectCall effect, InkSource picture);
    void end_call();
    void add_call(std::function<void()> other);

    size_t size() const { return _size; }
    const SheetCorner* corners() const { return _corners.get(); }
    const std::vector<SheetCall>& calls() const { return _calls; }

private:
    void grow();
    void add_cut(const SheetCorner* corners, size_t count, const Rect& clip);

    // Not a vector, which would write every corner twice.
    std::unique_ptr<SheetCorner[]> _corners;
    size_t _size = 0, _room = 0;
    std::vector<SheetCall> _calls;
    SheetCall _open;
};

}  // namespace engine
