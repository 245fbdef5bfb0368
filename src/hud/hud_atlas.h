// The HUD's pictures, which lie on a few sheets, and where they go. A table tells both.
//
//     Picture frame = atlas.region("MINIMAP_BACK");                      // none when it is missing
//     Rect place = atlas.place("MINIMAP_INFO", {128, 3, 202, 14});
#pragma once

#include "engine/render/texture.h"

#include <map>
#include <string>
#include <string_view>

namespace velkor {

using namespace engine;

class HudAtlas {
public:
    Picture region(std::string_view key);
    Rect place(std::string_view key, Rect otherwise) const;

    // A picture with its size, which is known before the picture was decoded. Nothing when there is no such file.
    struct Sheet {
        TexturePtr texture;
        Vec2 size;
    };
    const Sheet& sheet(const std::string& path);

private:
    std::map<std::string, Sheet, std::less<>> _sheets;
};

}  // namespace velkor
