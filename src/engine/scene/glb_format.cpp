/*
 * Takes a binary glTF file apart into its JSON and its binary half, and joins two such halves
 * again. Both directions use the same form: a header of 12 bytes, then chunks that begin with
 * their size and type. The binary half of a GlbFile is a view into the bytes given to `open_glb`,
 * so these must outlive it.
 */
#include "engine/scene/glb_format.h"

#include "engine/base/bytes.h"

namespace engine {
namespace {

constexpr uint32_t MAGIC = 0x46546C67, JSON = 0x4E4F534A, BINARY = 0x004E4942;
// JSON takes many times its size in memory. Real files describe themselves in far less.
constexpr size_t MOST_JSON = 16 << 20;

void add_chunk(std::string& file, uint32_t type, std::string_view bytes, char filler) {
    // Chunks are filled up to a multiple of four, and the size written includes the gap: 13 bytes
    // get 3 more, while 16 get (4 - 0) % 4 = 0.
    size_t gap = (4 - bytes.size() % 4) % 4;
    file += u32_bytes(uint32_t(bytes.size() + gap));
    file += u32_bytes(type);
    file += bytes;
    file.append(gap, filler);
}

}  // namespace

std::optional<GlbFile> open_glb(std::string_view bytes) {
    constexpr size_t HEADER = 12, CHUNK = 8;
    if (bytes.size() < HEADER + CHUNK) {
        return std::nullopt;
    }
    if (u32_at(bytes, 0) != MAGIC || u32_at(bytes, 4) != 2 || u32_at(bytes, HEADER + 4) != JSON) {
        return std::nullopt;
    }
    size_t json_size = u32_at(bytes, HEADER);
    if (json_size > MOST_JSON || json_size > bytes.size() - HEADER - CHUNK) {
        return std::nullopt;
    }
    std::optional<Value> json = parse_json(bytes.substr(HEADER + CHUNK, json_size));
    if (!json || !json->is_object()) {
        return std::nullopt;
    }
    std::string_view rest = bytes.substr(HEADER + CHUNK + json_size);
    std::string_view binary;
    if (rest.size() >= CHUNK && u32_at(rest, 4) == BINARY) {
        // substr stops at the end of the file when the chunk claims to be longer.
        binary = rest.substr(CHUNK, u32_at(rest, 0));
    }
    return GlbFile{std::move(*json), binary};
}

std::string join_glb(const Value& json, std::string_view binary) {
    std::string chunks;
    add_chunk(chunks, JSON, write_json(json), ' ');
    add_chunk(chunks, BINARY, binary, '\0');
    return u32_bytes(MAGIC) + u32_bytes(2) + u32_bytes(uint32_t(chunks.size() + 12)) + chunks;
}

}  // namespace engine
