// Around the one who strikes, who looks along +x and stands at the origin.
#include "assets/effects/effects.h"

namespace assets {
namespace {

// Height of the blows above the ground, in units: half of a character.
constexpr float WAIST = 9;

void slash(const Folder& folder) {
    Show show;
    show.arc({.color = WIND.bright, .size = 30, .life = 0.3f, .at = {2, WAIST, 0}}, {10, 0, 14});
    // Tilted the other way about x, so that the two sweeps cross. It starts 0.04 s later, sweeps
    // slower (420 against the usual 500) and lasts until 0.4 s, while the first is gone at 0.3 s:
    // a trailing edge.
    show.arc({.color = WIND.deep, .size = 35, .life = 0.36f, .begin = 0.04f, .at = {2, WAIST, 0}}, {-10, 0, 14}, 420);
    show.sparks({.color = WIND.white, .size = 1.4f, .life = 0.4f, .at = {10, WAIST, 0}}, {.count = 5, .speed = 24});
    show.save(folder, "slash");
}

// Three blades of a windmill.
void spin(const Folder& folder) {
    Show show;
    for (int i = 0; i < 3; ++i) {
        // The blades lie at heights 5, 8.5 and 12. Each is turned 120 degrees further and begins
        // 0.05 s after the one before, so the last ends at 0.6 s, together with the puffs.
        float high = WAIST - 4 + 3.5f * float(i);
        Color color = i == 1 ? GOLD.bright : WIND.bright;
        show.arc({.color = color, .size = 40, .life = 0.5f, .begin = 0.05f * float(i), .at = {0, high, 0}},
                 {5, 120 * float(i), 0}, 760);
    }
    show.ground_ring({.color = WIND.bright, .size = 46, .life = 0.5f});
    show.smoke({.color = "#f4ead8"_color, .size = 5, .life = 0.6f, .at = {0, 2, 0}},
               {.count = 6, .speed = 26, .from = 8, .level = true});
    show.save(folder, "spin");
}

// Two fists of wind that run ahead.
void gust(const Folder& folder) {
    Show show;
    for (float side : {-1.f, 1.f}) {
        // The second fist starts 0.1 s late, just when the third ring of the first one opens (2 *
        // 0.05). The rings of one fist stand at x 8, 16 and 24 with sizes 7, 9.5 and 12, so it
        // seems to run ahead and widen.
        float begin = side > 0 ? 0.1f : 0;
        for (int i = 0; i < 3; ++i) {
            float far = 8 + 8 * float(i);
            show.ring({.color = WIND.bright,
                       .size = 7 + 2.5f * float(i),
                       .life = 0.3f,
                       .begin = begin + 0.05f * float(i),
                       .at = {far, WAIST + 1, side * 2.5f}});
        }
    }
    show.sparks({.color = WIND.white, .size = 3, .life = 0.45f, .at = {16, WAIST, 0}, .picture = "leaf"},
                {.count = 5, .speed = 26, .turn = 7, .covers = true});
    show.save(folder, "gust");
}

// All that lies on the ground grows with `size`, as does the distance at which puffs and splinters
// begin; their own size and speed stay fixed. With 34 the rings reach 42.5 and 30.6, and the puffs
// start 6.8 from the middle. `at` is the place on the ground, from which only the flying pieces
// are lifted.
void shake(const Folder& folder, const char* name, const Tones& tones, Vec3 at, float size) {
    Show show;
    show.ground_sign({.color = tones.deep.darkened(0.45f), .size = size, .life = 0.9f, .at = at, .picture = "crack"});
    show.ground_ring({.color = tones.bright, .size = size * 1.25f, .life = 0.4f, .at = at});
    show.ground_ring({.color = tones.white, .size = size * 0.9f, .life = 0.4f, .begin = 0.09f, .at = at});
    show.smoke({.color = STONE.white, .size = 6.5f, .life = 0.65f, .at = at + Vec3{0, 2, 0}},
               {.count = 7, .speed = 30, .rise = 6, .from = size * 0.2f, .level = true});
    // Splinters that are thrown up and come down again. Reckoned without any slowing, 46 upwards
    // against a fall of 150 turns after about 0.31 s and is back at its starting height after 0.61
    // s, so a life of 0.6 ends about when they land. Change the three together.
    show.sparks({.color = tones.deep, .size = 2.2f, .life = 0.6f, .at = at + Vec3{0, 1, 0}, .picture = "burst"},
                {.count = 7,
                 .speed = 18,
                 .rise = 46,
                 .fall = 150,
                 .from = size * 0.2f,
                 .level = true,
                 .grow = 0.8f,
                 .turn = 6,
                 .covers = true});
    show.save(folder, name);
}

// The hammer brings the sun down.
void sunfall(const Folder& folder) {
    Show show;
    // Where the hammer lands, ahead of the one who strikes. All pieces share it, so the whole
    // effect moves with this one value.
    Vec3 at{9, 0, 0};
    show.column({.color = GOLD.bright, .size = 34, .life = 0.4f, .at = at}, 13);
    show.glow({.color = GOLD.white, .size = 22, .life = 0.3f, .at = at + Vec3{0, 4, 0}});
    show.ground_sign({.color = GOLD.deep, .size = 26, .life = 0.45f, .at = at, .picture = "burst"});
    show.ground_ring({.color = GOLD.bright, .size = 32, .life = 0.4f, .at = at});
    show.sparks({.color = GOLD.bright, .size = 2, .life = 0.6f, .at = at + Vec3{0, 1, 0}},
                {.count = 9, .speed = 24, .rise = 40, .fall = 110, .from = 4, .level = true});
    show.save(folder, "sunfall");
}

// Cracks that spread like a fan, one row after the other.
void crack(const Folder& folder) {
    Show show;
    // Row 0 has one crack, row 1 two and row 2 three: six places in all. Each place adds its own
    // sign, sparks and smoke, so one more row adds four times all of these; that is why the counts
    // per place are so small.
    for (int row = 0; row < 3; ++row) {
        float begin = 0.08f * float(row), far = 8 + 8 * float(row);
        for (int i = 0; i <= row; ++i) {
            // Centres the row on the line of sight: row 1 stands at -4.5 and 4.5, row 2 at -9, 0
            // and 9.
            float aside = (float(i) - float(row) / 2) * 9;
            Vec3 at{far, 0, aside};
            // Later rows live shorter, so that all cracks vanish together at 0.85 s: row 2 begins
            // at 0.16 and lasts 0.69.
            float life = 0.85f - begin;
            show.ground_sign(
                {.color = "#4a2c20"_color, .size = 12, .life = life, .begin = begin, .at = at, .picture = "crack"},
                float(i * 40));
            show.sparks({.color = STONE.deep, .size = 2.6f, .life = 0.5f, .begin = begin, .at = at, .picture = "burst"},
                        {.count = 3,
                         .speed = 9,
                         .rise = 42,
                         .fall = 160,
                         .from = 2,
                         .level = true,
                         .grow = 0.8f,
                         .turn = 6,
                         .covers = true});
            show.smoke({.color = STONE.white, .size = 6, .life = 0.5f, .begin = begin, .at = at + Vec3{0, 3, 0}},
                       {.count = 1, .speed = 4, .rise = 8});
        }
    }
    show.save(folder, "crack");
}

// Every blow with a weapon: faint, for they are many.
void swings(const Folder& folder) {
    struct Swing {
        const char* name;
        Color color;
        float size, turn;
        Vec3 tilt;
    };
    // The sign of `turn` gives the direction of the sweep: negative ones run backwards, from the
    // right to the left before the tilt is applied. The tilt of 62 about x sets the plane of the
    // downward blow nearly upright.
    const Swing ALL[]{{"swing_left", WIND.white, 27, -700, {-12, 0, -14}},
                      {"swing_right", WIND.white, 27, 700, {8, 0, 6}},
                      {"swing_down", GOLD.white, 32, -760, {62, 0, 0}},
                      {"swing_wide", GOLD.white, 34, -700, {4, 0, 4}}};
    for (const Swing& its : ALL) {
        // A new show for each entry; one shared by all would carry the arcs of earlier swings into
        // the later files.
        Show show;
        show.arc({.color = its.color, .size = its.size, .life = 0.24f, .at = {1, WAIST, 0}, .opacity = 0.5f}, its.tilt,
                 its.turn);
        show.save(folder, its.name);
    }
    Show thrust;
    // The second ring is smaller (4 after 6), 4 units further ahead and 0.04 s later, so that the
    // pair narrows towards the point of the thrust.
    for (int i = 0; i < 2; ++i) {
        float far = float(i);
        thrust.ring({.color = WIND.white,
                     .size = 6 - 2 * far,
                     .life = 0.2f,
                     .begin = 0.04f * far,
                     .at = {9 + 4 * far, WAIST + 1, 0},
                     .opacity = 0.6f});
    }
    thrust.save(folder, "thrust");
}

}  // namespace

// Writes eleven effects into the folder: six from the calls up to `crack`, five from `swings`.
// Every function builds its own shows and shares nothing but constants, so the order of the calls
// is free. The stomp has its middle at the origin, under the one who strikes.
void make_strikes(const Folder& folder) {
    slash(folder);
    spin(folder);
    gust(folder);
    shake(folder, "stomp", FIRE, {}, 34);
    sunfall(folder);
    crack(folder);
    swings(folder);
}

}  // namespace assets
