/*
 * Reads four packaged font files and makes them, as one font, the default at the given size.
 */
#include "app_core/fonts.h"

#include "engine/files/resources.h"
#include "engine/ui/text_style.h"

#include <string>
#include <string_view>
#include <vector>

namespace velkor {

using namespace engine;

void load_fonts(float size) {
    std::vector<std::string> files;
    for (const char* name : {"latin.woff2", "thai.woff2", "symbols.woff2", "emoji.ttf"}) {
        files.push_back(resources().read_bytes(std::string("fonts/") + name).value_or(""));
    }
    // The views point into `files`, which must not change until the font is loaded.
    std::vector<std::string_view> views(files.begin(), files.end());
    set_default_font(Font::load(views), size);
}

}  // namespace velkor
