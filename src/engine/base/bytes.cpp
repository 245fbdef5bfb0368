#include "engine/base/bytes.h"

#include "engine/base/text.h"

#include <bit>
#include <cstring>

namespace engine {
namespace {

static_assert(std::endian::native == std::endian::little);

template <class T>
T read(std::string_view bytes, size_t place) {
    T value = 0;
    if (place <= bytes.size() && bytes.size() - place >= sizeof(T)) {
        std::memcpy(&value, bytes.data() + place, sizeof(T));
    }
    return value;
}

constexpr std::string_view BASE64 = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

// The Thai block and its bytes lie in the same order.
constexpr char32_t THAI_SHIFT = 0x0E01 - 0xA1;

int hex_digit(char c) {
    if (c >= '0' && c <= '9') {
        return c - '0';
    }
    char letter = char(c | 32);
    return letter >= 'a' && letter <= 'f' ? letter - 'a' + 10 : -1;
}

// The byte that two digits stand for, -1 when they don't.
int hex_byte(std::string_view digits) {
    if (digits.size() < 2) {
        return -1;
    }
    int high = hex_digit(digits[0]), low = hex_digit(digits[1]);
    return high < 0 || low < 0 ? -1 : high * 16 + low;
}

bool plain_in_addresses(char c) {
    return (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || contains("-_.~", {&c, 1});
}

}  // namespace

uint8_t u8_at(std::string_view bytes, size_t place) { return read<uint8_t>(bytes, place); }
uint16_t u16_at(std::string_view bytes, size_t place) { return read<uint16_t>(bytes, place); }
uint32_t u32_at(std::string_view bytes, size_t place) { return read<uint32_t>(bytes, place); }
int32_t s32_at(std::string_view bytes, size_t place) { return read<int32_t>(bytes, place); }
int64_t s64_at(std::string_view bytes, size_t place) { return read<int64_t>(bytes, place); }
float f32_at(std::string_view bytes, size_t place) { return read<float>(bytes, place); }

std::string u32_bytes(uint32_t n) { return {char(n), char(n >> 8), char(n >> 16), char(n >> 24)}; }

std::string to_hex(std::string_view bytes) {
    constexpr char digits[] = "0123456789abcdef";
    std::string out;
    out.reserve(bytes.size() * 2);
    for (char c : bytes) {
        out += digits[uint8_t(c) >> 4];
        out += digits[uint8_t(c) & 15];
    }
    return out;
}

std::string from_hex(std::string_view text) {
    std::string out;
    for (int byte; (byte = hex_byte(text)) >= 0; text.remove_prefix(2)) {
        out += char(byte);
    }
    return out;
}

std::string to_base64(std::string_view bytes) {
    std::string out;
    for (; !bytes.empty(); bytes.remove_prefix(std::min<size_t>(bytes.size(), 3))) {
        uint32_t group = uint32_t(u8_at(bytes, 0) << 16 | u8_at(bytes, 1) << 8 | u8_at(bytes, 2));
        out += BASE64[group >> 18];
        out += BASE64[group >> 12 & 63];
        out += bytes.size() > 1 ? BASE64[group >> 6 & 63] : '=';
        out += bytes.size() > 2 ? BASE64[group & 63] : '=';
    }
    return out;
}

std::string from_base64(std::string_view text) {
    std::string out;
    uint32_t bits = 0;
    int count = 0;
    for (char c : text) {
        size_t digit = BASE64.find(c);
        if (digit == BASE64.npos) {
            break;
        }
        bits = bits << 6 | uint32_t(digit);
        count += 6;
        if (count >= 8) {
            count -= 8;
            out += char(bits >> count);
        }
    }
    return out;
}

std::string from_tis620(std::string_view bytes) {
    std::string out;
    for (char c : bytes.substr(0, bytes.find('\0'))) {
        char32_t letter = uint8_t(c);
        append_code_point(out, is_thai(letter + THAI_SHIFT) ? letter + THAI_SHIFT : letter);
    }
    return out;
}

std::string to_tis620(std::string_view text) {
    std::string out;
    for (char32_t c : code_points(text)) {
        out += is_thai(c) ? char(c - THAI_SHIFT) : c < 0x80 ? char(c) : '?';
    }
    return out;
}

std::string percent_encoded(std::string_view text) {
    std::string out;
    for (char c : text) {
        if (plain_in_addresses(c)) {
            out += c;
        } else {
            out += '%' + upper_case(to_hex({&c, 1}));
        }
    }
    return out;
}

std::string percent_decoded(std::string_view text) {
    std::string out;
    for (size_t i = 0; i < text.size(); ++i) {
        int byte = text[i] == '%' ? hex_byte(text.substr(i + 1)) : -1;
        out += byte < 0 ? text[i] : char(byte);
        i += byte < 0 ? 0 : 2;
    }
    return out;
}

}  // namespace engine
