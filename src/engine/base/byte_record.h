// A record of fixed size, with numbers and texts at fixed places: what bytes.h reads. All else is 0.
//
//     std::string packet = ByteRecord(48).u16(16, 51).u32(20, 5000).text(100, 33, "สมชาย").bytes();
//
// What would pass the end is left out.
#pragma once

#include "engine/base/bytes.h"
#include "engine/base/math.h"

#include <algorithm>
#include <bit>

namespace engine {

class ByteRecord {
public:
    explicit ByteRecord(size_t size) : _bytes(size, '\0') {}

    ByteRecord& u16(size_t at, uint32_t n) { return put(at, u32_bytes(n).substr(0, 2)); }
    ByteRecord& u32(size_t at, int64_t n) { return put(at, u32_bytes(uint32_t(n))); }
    ByteRecord& f32(size_t at, float n) { return put(at, u32_bytes(std::bit_cast<uint32_t>(n))); }
    ByteRecord& place(size_t at, Vec3 p) { return f32(at, p.x).f32(at + 4, p.y).f32(at + 8, p.z); }
    // In TIS-620, cut at its width.
    ByteRecord& text(size_t at, size_t width, std::string_view words) {
        return put(at, to_tis620(words).substr(0, width));
    }
    ByteRecord& put(size_t at, std::string_view bytes) {
        if (at <= _bytes.size()) {
            std::copy_n(bytes.begin(), std::min(bytes.size(), _bytes.size() - at), _bytes.begin() + ptrdiff_t(at));
        }
        return *this;
    }

    const std::string& bytes() const { return _bytes; }

private:
    std::string _bytes;
};

}  // namespace engine
