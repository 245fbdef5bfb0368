// An effect under construction: pieces that hits, skills and signs have in common. Each takes its colour and size, so
// that one of them is fire and ice.
//
//     Show hit;
//     hit.flash({.color = FIRE.bright, .size = 11});
//     hit.sparks({.color = FIRE.deep, .size = 2, .picture = "ember"}, {.count = 10, .speed = 30});
//     hit.save(folder, "sk_fire");
//
// A show without end (EffectFile::NEVERDIE) breathes instead of fading: each piece lasts as long as the longest one and
// begins with it.
//
// Sizes are those that one sees, in units (a character is 18 tall). Places are seen from the one who shows the effect,
// with y up. Everything can begin later and still fades as it should.
#pragma once

#include "assets/kit/chance.h"
#include "models/effects/file/effect_file.h"

#include <filesystem>

namespace assets {

using Folder = std::filesystem::path;  // of all that is made; see tools/assets/README.md

using velkor::Curve;
using velkor::EffectFile;
using velkor::EffectPart;
using velkor::Gain;
using velkor::SparkBlend;
using velkor::SpriteBlend;

// Three tones of one thing: what it is made of, its light, and nearly white.
struct Tones {
    Color deep, bright, white;
};

constexpr Tones GOLD{"#f08a1c"_color, "#ffc83d"_color, "#fff3c4"_color};
constexpr Tones FIRE{"#e8431f"_color, "#ff8a2a"_color, "#ffe7a0"_color};
constexpr Tones ICE{"#3f9fe0"_color, "#8fdcff"_color, "#eefcff"_color};
constexpr Tones ELECTRIC{"#7a5cf0"_color, "#b9a4ff"_color, "#f4f0ff"_color};
constexpr Tones POISON{"#4c9a2e"_color, "#a6de3c"_color, "#f0ffc0"_color};
constexpr Tones STONE{"#8a7058"_color, "#c9ab82"_color, "#f3e6cc"_color};
constexpr Tones RED{"#d83246"_color, "#ff7468"_color, "#ffe4d8"_color};
constexpr Tones BLUE{"#2f74d8"_color, "#6fc0ff"_color, "#e6f7ff"_color};
constexpr Tones GREEN{"#2f9a58"_color, "#7fe08a"_color, "#eaffe0"_color};
constexpr Tones WIND{"#35a89a"_color, "#9df0d8"_color, "#f0fffa"_color};
constexpr Tones PINK{"#e0588e"_color, "#ffa9c8"_color, "#fff0f5"_color};

struct Piece {
    Color color;
    float size = 10;  // at its largest
    float life = 0.35f;
    float begin = 0;
    Vec3 at = {};
    std::string picture = {};  // instead of the usual one
    float opacity = 1;
    std::optional<size_t> in = {};  // a frame of this show
};

// How many small things leave their middle.
struct Flight {
    int count = 8;
    float speed = 25;     // units a second; they slow down
    float rise = 0;       // the same upwards
    float fall = 0;       // units a second, every second
    float from = 1;       // how far from the middle they begin
    bool level = false;   // around in the plane, instead of in all directions
    float grow = 0.2f;    // what becomes of their size
    float turn = 0;       // radians a second
    bool covers = false;  // instead of adding its light to what is behind
};

class Show {
public:
    explicit Show(uint32_t flags = 0) { file.flags = flags; }

    EffectFile file;

    // ---- light and shapes that face the camera
    // Soft and round, grows a little.
    Show& glow(const Piece& piece);
    // A jagged star that jumps out, with a white heart: what a blow looks like.
    Show& flash(const Piece& piece);
    // Four long rays that turn.
    Show& star(const Piece& piece);
    // Opens and becomes thin.
    Show& ring(const Piece& piece);
    // A thin wound in the air, from one upper corner to the lower one across.
    Show& cut(const Piece& piece, bool from_left);
    // The small pictures of a sheet, `side` in a row, one after the other.
    Show& film(const Piece& piece, int side);
    // A picture that pops up, stays, and goes; meanwhile it moves by this much. Without end: it hops so high.
    Show& sign(const Piece& piece, Vec3 by = {});
    // Light that stands on its place; `size` is its height.
    Show& column(const Piece& piece, float width);

    // ---- on the ground, whatever the height of the place
    Show& ground_ring(const Piece& piece);
    // Grows, turns by so many degrees a second, and fades.
    Show& ground_sign(const Piece& piece, float turn = 0);

    // ---- many small ones
    // Each flies its own way, which is the same every time.
    Show& sparks(const Piece& piece, const Flight& flight);
    // The same with puffs out of a sheet.
    Show& smoke(const Piece& piece, const Flight& flight);
    // Born by chance over an area, for `life` seconds. Weak phones show fewer.
    struct Drift {
        int rate = 10;  // a second
        float life = 1;
        Vec3 area{10, 0, 10};
        float hollow = 0;  // share of it in which none are born: where somebody stands
        float speed = 5;   // upwards
        Vec3 wind = {};    // -2 upwards lets them sink as fast
        bool covers = false;
    };
    Show& drift(const Piece& piece, const Drift& drift);

    // ---- strokes
    // The sweep of a blade, from the left to the right; backwards when `turn` is negative. It lies in a plane that is
    // tilted by these degrees and opens towards +x.
    Show& arc(const Piece& piece, Vec3 tilt, float turn = 500);
    // Lightning, `size` wide; upwards when the effect has no target.
    Show& bolt(const Piece& piece, int bolts, float length);
    // A ribbon behind the frame that it hangs in, `size` wide at its beginning.
    Show& trail(const Piece& piece);
    // A model, `size` times as large as it is.
    struct Flying {
        bool forward = true;  // its y axis looks where the effect flies
        float roll = 0;       // degrees
        float spin = 0;       // radians a second
        int axis = velkor::SolidDef::Y;
    };
    Show& mesh(const Piece& piece, const Flying& flying);

    // ---- frames, for `in`
    // Stands somewhere else; spins by radians a second.
    size_t frame(Vec3 at, float life, Vec3 spin = {});
    // The effect flies to its target, which takes so long. All that flies hangs in this one.
    size_t flyer(float seconds);

    void save(const Folder& folder, const std::string& name) const;
    // Lifted by so much, for those who show it at somebody's feet.
    void save(const Folder& folder, const std::string& name, float height);

private:
    bool endless() const { return file.flags & EffectFile::NEVERDIE; }
    Show& add(EffectPart part, const Piece& piece);
    Curve lasting(const Curve& opacity) const;
    Curve standing(const Curve& size) const;
};

}  // namespace assets
