// The numbers of a model file: whatever form they have there, they come out as plain vectors.
//
//     GlbAccessors numbers(file);
//     std::vector<Vec3> positions = numbers.read<Vec3>(4);       // empty when accessor 4 is broken or no such thing
//     std::vector<Vec3> corners = numbers.read<Vec3>(4, used);   // only those with these numbers, which rise
//
// All vectors of a file together may not grow out of proportion to its size: beyond that everything reads as empty,
// and the log says so.
#pragma once

#include "engine/scene/glb_format.h"

#include <array>
#include <span>
#include <string_view>
#include <type_traits>
#include <vector>

namespace engine {

class GlbAccessors {
public:
    explicit GlbAccessors(const GlbFile& file);

    // T is made of floats, or it is uint32_t or an array of them.
    template <class T>
    std::vector<T> read(int64_t accessor, std::span<const uint32_t> chosen = {}) {
        constexpr bool WHOLE = std::is_same_v<T, uint32_t> || std::is_same_v<T, std::array<uint32_t, 4>>;
        using Number = std::conditional_t<WHOLE, uint32_t, float>;
        constexpr size_t EACH = sizeof(T) / 4;  // both kinds have four bytes
        Layout layout = layout_of(accessor, EACH);
        size_t count = chosen.empty() ? layout.count : chosen.back() < layout.count ? chosen.size() : 0;
        std::vector<T> out;
        if (count > 0 && take(count * sizeof(T) + layout.apart)) {
            out.resize(count);
            fill(layout, EACH, chosen, std::span(reinterpret_cast<Number*>(out.data()), count * EACH));
        }
        return out;
    }

    // The bytes of a buffer view; empty when it does not lie within the file.
    std::string_view view(int64_t buffer_view) const;
    // Takes so much from what the file may grow to; false when it is used up.
    bool take(size_t bytes);

    // Where numbers lie. Without bytes they are all zero.
    struct Layout {
        std::string_view bytes;
        size_t count = 0;
        size_t stride = 0;
        size_t apart = 0;  // so many of them stand elsewhere
        int type = 0;
        bool normalized = false;
        const Value* accessor = nullptr;
    };
    // Of things with at least so many numbers each; count is 0 when they are broken.
    Layout layout_of(int64_t accessor, size_t each) const;

private:
    Layout layout_at(const Value& place, size_t count, int64_t type, size_t numbers) const;
    template <class Number>
    void fill(const Layout& layout, size_t each, std::span<const uint32_t> chosen, std::span<Number> to) const;

    const GlbFile& _file;
    size_t _left;
};

}  // namespace engine
