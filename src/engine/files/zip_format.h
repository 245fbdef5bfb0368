// The parts of the zip format that packs use: where the numbers stand in its headers. All are little-endian.
// Only for the files of this room.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

namespace engine::zip {

constexpr uint16_t STORED = 0;
constexpr uint16_t DEFLATED = 8;
constexpr uint16_t ENCRYPTED_FLAG = 1;
constexpr uint16_t UTF8_FLAG = 1 << 11;

// Before the bytes of each file. Its name and extra field follow.
struct FileHeader {
    static constexpr std::string_view mark{"PK\3\4", 4};
    static constexpr size_t size = 30;
    static constexpr size_t name_length = 26;
    static constexpr size_t extra_length = 28;
};

// One for each file in the directory near the end of the pack. Its name, extra field and comment follow.
struct DirectoryHeader {
    static constexpr std::string_view mark{"PK\1\2", 4};
    static constexpr size_t size = 46;
    static constexpr size_t flags = 8;
    static constexpr size_t method = 10;
    static constexpr size_t checksum = 16;
    static constexpr size_t packed_size = 20;
    static constexpr size_t full_size = 24;
    static constexpr size_t name_length = 28;
    static constexpr size_t extra_length = 30;
    static constexpr size_t comment_length = 32;
    static constexpr size_t file_at = 42;
};

// Closes the pack and says where the directory is. A comment follows.
struct End {
    static constexpr std::string_view mark{"PK\5\6", 4};
    static constexpr size_t size = 22;
    static constexpr size_t count = 10;
    static constexpr size_t directory_size = 12;
    static constexpr size_t directory_at = 16;
    static constexpr size_t comment_length = 20;
};

inline uint16_t u16(const char* at) { return uint16_t(uint8_t(at[0]) | uint8_t(at[1]) << 8); }
inline uint32_t u32(const char* at) { return u16(at) | uint32_t(u16(at + 2)) << 16; }

inline void put16(std::string& out, uint32_t value) {
    out.push_back(char(value));
    out.push_back(char(value >> 8));
}
inline void put32(std::string& out, uint32_t value) {
    put16(out, value);
    put16(out, value >> 16);
}

}  // namespace engine::zip
