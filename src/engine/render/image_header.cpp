#include "engine/render/image_checks.h"

namespace engine {
namespace {

// Reads numbers out of bytes; what lies beyond the end is zero.
struct Bytes {
    std::string_view text;

    uint32_t at(size_t i) const { return i < text.size() ? uint8_t(text[i]) : 0; }
    int big16(size_t i) const { return int(at(i) << 8 | at(i + 1)); }
    int64_t big32(size_t i) const { return int64_t(at(i)) << 24 | at(i + 1) << 16 | at(i + 2) << 8 | at(i + 3); }
    int little24(size_t i) const { return int(at(i) | at(i + 1) << 8 | at(i + 2) << 16); }
    bool has(size_t i, std::string_view what) const {
        return text.size() >= i + what.size() && text.substr(i, what.size()) == what;
    }
};

int side(int64_t value) { return value > MAX_IMAGE_SIDE ? MAX_IMAGE_SIDE + 1 : int(value); }

ImageHeader read_png(Bytes b) { return {ImageKind::PNG, side(b.big32(16)), side(b.big32(20))}; }

ImageHeader read_webp(Bytes b) {
    if (b.has(12, "VP8X")) {
        return {ImageKind::WEBP, b.little24(24) + 1, b.little24(27) + 1};
    }
    if (b.has(12, "VP8L")) {
        uint32_t bits = b.at(21) | b.at(22) << 8 | b.at(23) << 16 | b.at(24) << 24;
        return {ImageKind::WEBP, int(bits & 0x3fff) + 1, int(bits >> 14 & 0x3fff) + 1};
    }
    if (b.has(12, "VP8 ")) {
        return {ImageKind::WEBP, b.little24(26) & 0x3fff, b.little24(28) & 0x3fff};
    }
    return {};
}

// A few hundred bytes can ask for thousands of passes over the whole picture.
constexpr int64_t MAX_SCANNED_PIXELS = 12 * MAX_IMAGE_PIXELS;

// Walks all parts to the end mark: without it the file was cut off, which the decoder would paint over in grey.
ImageHeader read_jpeg(Bytes b) {
    ImageHeader header{ImageKind::JPEG};
    int64_t scans = 0;
    size_t i = 2;
    while (i + 1 < b.text.size()) {
        uint32_t mark = b.at(i) == 0xff ? b.at(i + 1) : 0;
        if (mark == 0xd9) {
            return scans * header.width * header.height <= MAX_SCANNED_PIXELS ? header : ImageHeader{};
        }
        bool in_scan = scans > 0 && (mark == 0 || (mark >= 0xd0 && mark <= 0xd7));
        if (in_scan || mark == 0xff) {
            i += 1;
            continue;
        }
        if (mark == 0) {
            return {};
        }
        scans += mark == 0xda ? 1 : 0;
        bool frame = mark >= 0xc0 && mark <= 0xcf && mark != 0xc4 && mark != 0xc8 && mark != 0xcc;
        if (frame) {
            header.height = b.big16(i + 5);
            header.width = b.big16(i + 7);
        }
        i += 2 + size_t(b.big16(i + 2));
    }
    return {};
}

}  // namespace

ImageHeader read_image_header(std::string_view bytes) {
    Bytes b{bytes};
    if (b.has(0, "\x89PNG\r\n\x1a\n") && b.has(12, "IHDR")) {
        return read_png(b);
    }
    if (b.has(0, "RIFF") && b.has(8, "WEBP")) {
        return read_webp(b);
    }
    if (b.has(0, "\xff\xd8\xff")) {
        return read_jpeg(b);
    }
    return {};
}

// The library reads on and on where a file was cut off, and complains on the console about notes that nobody needs.
std::optional<PlainPng> plain_png(std::string_view bytes) {
    constexpr size_t DEPTH = 24, KIND = 25;
    constexpr uint32_t GREY = 0;
    Bytes b{bytes};
    PlainPng plain{std::string(bytes.substr(0, 8))};
    size_t i = 8;
    while (i + 12 <= bytes.size()) {
        uint64_t size = uint64_t(b.big32(i)) + 12;
        std::string_view part = bytes.substr(i, size);
        if (part.size() < size) {
            return {};
        }
        std::string_view name = part.substr(4, 4);
        if (name == "tRNS" && b.at(KIND) == GREY) {
            int white = (1 << std::clamp<uint32_t>(b.at(DEPTH), 1, 16)) - 1;
            plain.clear_shade = b.big16(i + 8) * 255 / white;
        } else if (name == "IHDR" || name == "PLTE" || name == "tRNS" || name == "IDAT" || name == "IEND") {
            plain.bytes += part;
        }
        if (name == "IEND") {
            return plain;
        }
        i += size;
    }
    return {};
}

}  // namespace engine
