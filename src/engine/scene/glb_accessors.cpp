/*
 * Turns the numbers of a glTF file into rows of floats or uint32_t. A Layout is worked out first
 * from the accessor and its buffer view, and the range checks are made there; `fill` then converts
 * item by item through a double and lays sparse values over the result. One budget serves the
 * whole GlbAccessors, and `read` takes from it before it claims memory. Broken input ends as an
 * empty layout or view, not as an error.
 */
#include "engine/scene/glb_accessors.h"

#include "engine/base/log.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <limits>

namespace engine {
namespace {

// A file may use its numbers several times; but beyond this it means harm.
constexpr size_t MOST_GROWTH = 16, ALWAYS_ALLOWED = 16 << 20;

template <class T>
double get(const char* from, bool normalized) {
    T value;
    std::memcpy(&value, from, sizeof value);
    // The lower bound is for signed types, which reach one step further below zero: an int8_t of
    // -128 gives -128 / 127, about -1.008, and is raised to -1. A uint8_t of 255 gives 1.
    return normalized ? std::max(-1.0, double(value) / double(std::numeric_limits<T>::max())) : double(value);
}

struct NumberType {
    int code;
    size_t size;
    double (*get)(const char* from, bool normalized);
};
constexpr NumberType NUMBER_TYPES[] = {{GLB_S8, 1, get<int8_t>},    {GLB_U8, 1, get<uint8_t>},
                                       {GLB_S16, 2, get<int16_t>},  {GLB_U16, 2, get<uint16_t>},
                                       {GLB_U32, 4, get<uint32_t>}, {GLB_F32, 4, get<float>}};

const NumberType* find_type(int64_t code) {
    for (const NumberType& type : NUMBER_TYPES) {
        if (type.code == code) {
            return &type;
        }
    }
    return nullptr;
}

size_t numbers_in(std::string_view name) {
    constexpr std::pair<std::string_view, size_t> NAMES[] = {
        {"SCALAR", 1}, {"VEC2", 2}, {"VEC3", 3}, {"VEC4", 4}, {"MAT4", 16}};
    for (const auto& [known, count] : NAMES) {
        if (known == name) {
            return count;
        }
    }
    return 0;
}

void convert(double from, float& to) { to = std::isfinite(from) ? float(from) : 0; }
// The range is checked before the cast, which has no defined result for a double that doesn't fit.
// Negative numbers, NaN and what is too large become 0.
void convert(double from, uint32_t& to) { to = from > 0 && from <= UINT32_MAX ? uint32_t(from) : 0; }

// A whole number from 0 on, whatever stands there.
size_t size_at(const Value& m, std::string_view key) { return size_t(std::max<int64_t>(0, integer(m, key))); }

template <class Number>
void copy(const GlbAccessors::Layout& from, size_t item, size_t each, Number* to) {
    const NumberType& type = *find_type(from.type);
    const char* at = from.bytes.data() + item * from.stride;
    for (size_t i = 0; i < each; ++i) {
        convert(type.get(at + i * type.size, from.normalized), to[i]);
    }
}

const Value& item(const Value& json, std::string_view key, int64_t number) { return at(at(json, key), size_t(number)); }

}  // namespace

// The budget is 16 times the binary half, but at least 16 MiB: a half of 2 MiB may grow to 32 MiB
// in all.
GlbAccessors::GlbAccessors(const GlbFile& file)
    : _file(file), _left(std::max(ALWAYS_ALLOWED, file.binary.size() * MOST_GROWTH)) {}

bool GlbAccessors::take(size_t bytes) {
    if (bytes <= _left) {
        _left -= bytes;
        return true;
    }
    // The first refusal also sets the budget to 0, so that the warning comes at most once and
    // later requests fail too, even small ones.
    if (std::exchange(_left, 0) > 0) {
        log_warn("a model would grow out of proportion to its file: parts of it are left out");
    }
    return false;
}

std::string_view GlbAccessors::view(int64_t number) const {
    const Value& view = item(_file.json, "bufferViews", number);
    size_t begin = size_at(view, "byteOffset"), size = size_at(view, "byteLength");
    // Compared by subtraction, as begin + size could overflow with large numbers from the file.
    bool inside = begin <= _file.binary.size() && size <= _file.binary.size() - begin;
    return inside && integer(view, "buffer") == 0 ? _file.binary.substr(begin, size) : std::string_view();
}

GlbAccessors::Layout GlbAccessors::layout_of(int64_t number, size_t each) const {
    const Value& accessor = item(_file.json, "accessors", number);
    size_t numbers = numbers_in(text(accessor, "type"));
    // More numbers than asked for are fine: three floats read from a VEC4 are its first three, and
    // the stride skips the fourth.
    if (numbers < each) {
        return {};
    }
    Layout layout = layout_at(accessor, size_at(accessor, "count"), integer(accessor, "componentType"), numbers);
    layout.normalized = truth(accessor, "normalized");
    layout.accessor = &accessor;
    // `read` counts these against the budget as well, since `fill` walks through all of them even
    // when few items are chosen.
    layout.apart = size_at(at(accessor, "sparse"), "count");
    return layout;
}

GlbAccessors::Layout GlbAccessors::layout_at(const Value& place, size_t count, int64_t code, size_t numbers) const {
    const NumberType* type = find_type(code);
    if (!type || count == 0 || count > UINT32_MAX) {
        return {};
    }
    Layout layout{.count = count, .type = type->code};
    int64_t buffer_view = integer(place, "bufferView", -1);
    // Such a layout keeps its count but has no bytes: `fill` skips the row, and only sparse values
    // are written.
    if (buffer_view < 0) {
        return layout;
    }
    std::string_view bytes = view(buffer_view);
    size_t begin = size_at(place, "byteOffset"), size = numbers * type->size;
    layout.stride = std::max(size, size_at(item(_file.json, "bufferViews", buffer_view), "byteStride"));
    // The last item needs only its own size, not a whole stride. Three items of 12 bytes at a
    // stride of 16 fit into 44 bytes: (44 - 12) / 16 = 2, which is count - 1. Dividing avoids the
    // overflow that count * stride could bring.
    if (begin > bytes.size() || bytes.size() - begin < size ||
        (bytes.size() - begin - size) / layout.stride < count - 1) {
        return {};
    }
    layout.bytes = bytes.substr(begin);
    return layout;
}

template <class Number>
void GlbAccessors::fill(const Layout& layout, size_t each, std::span<const uint32_t> chosen,
                        std::span<Number> to) const {
    for (size_t i = 0; i < to.size() / each && !layout.bytes.empty(); ++i) {
        copy(layout, chosen.empty() ? i : chosen[i], each, &to[i * each]);
    }
    // Some things may be listed apart, in place of what stands in the row.
    const Value& sparse = at(*layout.accessor, "sparse");
    size_t count = layout.apart;
    const Value& places = at(sparse, "indices");
    Layout indices = layout_at(places, count, integer(places, "componentType"), 1);
    Layout values = layout_at(at(sparse, "values"), count, layout.type, numbers_in(text(*layout.accessor, "type")));
    values.normalized = layout.normalized;
    if (indices.bytes.empty() || values.bytes.empty()) {
        return;
    }
    for (size_t i = 0; i < count; ++i) {
        uint32_t place = 0;
        copy(indices, i, 1, &place);
        size_t at = place;
        if (!chosen.empty()) {
            // The search needs `chosen` to rise. With {2, 5, 9}, place 5 goes to row 1, while
            // place 6 gets SIZE_MAX and is skipped below.
            auto found = std::ranges::lower_bound(chosen, place);
            at = found != chosen.end() && *found == place ? size_t(found - chosen.begin()) : SIZE_MAX;
        }
        if (at < to.size() / each) {
            copy(values, i, each, &to[at * each]);
        }
    }
}

template void GlbAccessors::fill(const Layout&, size_t, std::span<const uint32_t>, std::span<float>) const;
template void GlbAccessors::fill(const Layout&, size_t, std::span<const uint32_t>, std::span<uint32_t>) const;

}  // namespace engine
