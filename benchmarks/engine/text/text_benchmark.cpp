#include "engine/text/layout.h"

#include <benchmark/benchmark.h>

#include <fstream>
#include <iterator>
#include <string>
#include <vector>

using namespace engine;

namespace {

std::string read(const std::string& name) {
    std::ifstream file(BUILT_ASSETS "/fonts/" + name, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

const FontPtr& font() {
    static const FontPtr FONT =
        Font::load({read("latin.woff2"), read("thai.woff2"), read("symbols.woff2"), read("emoji.ttf")});
    return FONT;
}

constexpr std::string_view WORDS[] = {
    "ผู้กล้า",  "หมู่บ้าน",  "ริมทะเล", "ซื้อ",   "น้ำยา", "เพิ่มเลือด", "ได้ที่", "ร้านค้า", "ของ",  "พ่อค้า", "มังกร", "น้ำแข็ง",
    "ตัวหนึ่ง", "อาศัยอยู่", "ใต้",     "ภูเขา", "กำลัง", "เดินทาง",  "ต่อสู้", "กับ",    "ปีศาจ", "เพื่อน", "ทุกคน", "รางวัล",
};

// Another text for each seed.
std::string thai(uint32_t seed, size_t code_points) {
    std::string out;
    size_t bytes = code_points * 3;
    while (out.size() < bytes) {
        seed = seed * 1664525 + 1013904223;
        out += WORDS[(seed >> 16) % std::size(WORDS)];
    }
    out.resize(bytes);
    return out;
}

// Measured in turns over many texts, more than are kept, so that each of them is new.
void text_thai_200(benchmark::State& state) {
    std::vector<std::string> texts;
    for (uint32_t i = 0; i < 4000; ++i) {
        texts.push_back(thai(i, 200));
    }
    size_t next = 0;
    for (auto _ : state) {
        TextLayout text(font(), texts[next], {.size = 13, .width = 250, .wrap = true});
        benchmark::DoNotOptimize(text.size());
        next = (next + 1) % texts.size();
    }
}
BENCHMARK(text_thai_200);

void text_thai_200_seen(benchmark::State& state) {
    std::string text = thai(1, 200);
    for (auto _ : state) {
        TextLayout layout(font(), text, {.size = 13, .width = 250, .wrap = true});
        benchmark::DoNotOptimize(layout.size());
    }
}
BENCHMARK(text_thai_200_seen);

// The labels of a window that is built again, with their glyphs.
void text_labels_50(benchmark::State& state) {
    std::vector<std::string> texts;
    for (uint32_t i = 0; i < 50; ++i) {
        texts.push_back(thai(i, 20 + i % 21));
    }
    for (auto _ : state) {
        for (size_t i = 0; i < texts.size(); ++i) {
            TextLayout label(font(), texts[i], {.size = 13, .width = 150, .wrap = i % 5 == 0});
            benchmark::DoNotOptimize(label.glyphs().data());
        }
    }
}
BENCHMARK(text_labels_50);

void text_load_fonts(benchmark::State& state) {
    std::string files[] = {read("latin.woff2"), read("thai.woff2"), read("symbols.woff2"), read("emoji.ttf")};
    for (auto _ : state) {
        benchmark::DoNotOptimize(Font::load({files[0], files[1], files[2], files[3]}));
    }
}
BENCHMARK(text_load_fonts)->Unit(benchmark::kMillisecond);

}  // namespace
