// One line of text in the 3D world, turned towards whoever looks at it.
//
//     LabelInstance name(space);
//     name.set(font, "ปลาทอง", {.size = 36, .unit = 0.09f, .color = gold, .outline = 8});
//     name.place(head);
//
// Letters are drawn once for all labels, in one of two sizes, and scaled from there.
#pragma once

#include "engine/render/space.h"
#include "engine/text/font.h"

#include <string_view>

namespace engine {

struct LabelLook {
    float size = 36;     // of the letters, in units of their own
    float unit = 0.01f;  // how long one of these is in the world
    Color color;
    float outline = 0;  // how far it reaches beyond the letters
    Color outline_color{0, 0, 0, 1};
    Vec2 offset;                // across and up as the viewer sees it
    bool left_aligned = false;  // begins at its place; else its middle is there
    bool on_top = false;        // drawn over everything in the world

    bool operator==(const LabelLook&) const = default;
};

class LabelInstance : public Visible {
public:
    LabelInstance() = default;
    explicit LabelInstance(SpacePtr space);

    void set(FontPtr font, std::string_view text, const LabelLook& look);
    void place(Vec3 place);
    // In the world.
    Vec2 extent() const;
};

}  // namespace engine
