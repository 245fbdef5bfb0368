#include "core/fonts.h"

#include "engine/files/resources.h"
#include "engine/ui/text_style.h"

#include <future>
#include <string>
#include <string_view>
#include <vector>

namespace velkor {

using namespace engine;

namespace {

FontPtr unpack_fonts() {
    set_thai_words(resources().read_text("fonts/thai_words.txt").value_or(""));
    std::vector<std::string> files;
    for (const char* name : {"latin.woff2", "thai.woff2", "symbols.woff2", "emoji.ttf"}) {
        files.push_back(resources().read_bytes(std::string("fonts/") + name).value_or(""));
    }
    std::vector<std::string_view> views(files.begin(), files.end());
    return Font::load(views);
}

std::future<FontPtr>& begun() {
    static std::future<FontPtr> fonts;
    return fonts;
}

}  // namespace

void begin_loading_fonts() { begun() = std::async(std::launch::async, unpack_fonts); }

void load_fonts(float size) { set_default_font(begun().valid() ? begun().get() : unpack_fonts(), size); }

}  // namespace velkor
