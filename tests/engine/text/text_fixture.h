// The program's real fonts, for all tests of this room.
#pragma once

#include "engine/text/layout.h"

#include <fstream>
#include <iterator>
#include <string>

inline std::string font_file(const std::string& name) {
    std::ifstream file(BUILT_ASSETS "/fonts/" + name, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

inline const engine::FontPtr& font() {
    static const engine::FontPtr FONT = [] {
        engine::set_thai_words(font_file("thai_words.txt"));
        return engine::Font::load(
            {font_file("latin.woff2"), font_file("thai.woff2"), font_file("symbols.woff2"), font_file("emoji.ttf")});
    }();
    return FONT;
}
