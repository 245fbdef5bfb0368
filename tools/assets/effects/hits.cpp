// Where a blow lands: seen at the body, over in a moment, 10 to 12 units wide.
#include "assets/effects/effects.h"

namespace assets {
namespace {

// Skills show their hits at the feet of those whom they hit.
constexpr float BODY = 8;

// What all have in common: a jagged flash, and light behind it.
Show blow(const Tones& tones, float size = 10) {
    Show hit;
    // The light is half as wide again as the flash, 15 for a size of 10, and outlasts it by 0.02
    // seconds, so the flash does not end in the dark.
    hit.glow({.color = tones.bright, .size = size * 1.5f, .life = 0.34f, .opacity = 0.7f});
    hit.flash({.color = tones.deep, .size = size, .life = 0.32f});
    return hit;
}

// The simplest of the elements: blow() with sparks that neither rise nor fall.
Show plain() {
    Show hit = blow(GOLD, 12);
    hit.sparks({.color = GOLD.bright, .size = 2.2f, .life = 0.42f}, {.count = 7, .speed = 42, .from = 2});
    return hit;
}

Show fire() {
    Show hit = blow(FIRE, 12);
    // Smoke and sparks both rise, and the sparks live a little longer, so the last that is seen of
    // the fire is its embers.
    hit.smoke({.color = FIRE.deep, .size = 5.5f, .life = 0.42f}, {.count = 4, .speed = 10, .rise = 16, .from = 2});
    hit.sparks({.color = FIRE.bright, .size = 2.2f, .life = 0.5f}, {.count = 7, .speed = 26, .rise = 22, .from = 2});
    return hit;
}

Show ice() {
    Show hit = blow(ICE, 11);
    hit.star({.color = ICE.white, .size = 15, .life = 0.36f});
    // Splinters instead of sparks: they turn and are pulled down by a fall of 70.
    hit.sparks({.color = ICE.bright, .size = 3.2f, .life = 0.5f, .picture = "burst"},
               {.count = 8, .speed = 34, .fall = 70, .from = 2, .turn = 5, .covers = true});
    return hit;
}

Show electric() {
    Show hit = blow(ELECTRIC, 10);
    // The picture is asked for by name and holds a film, so the name must match a sheet that is
    // painted elsewhere.
    hit.film({.color = ELECTRIC.bright, .size = 17, .life = 0.4f, .picture = "lightning_new03"}, 4);
    hit.sparks({.color = ELECTRIC.white, .size = 2, .life = 0.36f}, {.count = 6, .speed = 55, .from = 2});
    return hit;
}

Show poison() {
    Show hit = blow(POISON, 11);
    // Bright clouds and dark drops: the drops take the deep tone, so that they stand out against
    // the smoke.
    hit.smoke({.color = POISON.bright, .size = 6, .life = 0.5f}, {.count = 4, .speed = 12, .from = 2});
    hit.sparks({.color = POISON.deep, .size = 2.2f, .life = 0.6f},
               {.count = 7, .speed = 16, .rise = 16, .covers = true});
    return hit;
}

Show stone() {
    Show hit = blow(STONE, 12);
    // The chips rise at first, but with the strongest fall of these hits, 130, they soon come down
    // and look heavy.
    hit.sparks({.color = STONE.deep, .size = 2.8f, .life = 0.55f, .picture = "burst"},
               {.count = 9, .speed = 30, .rise = 22, .fall = 130, .from = 2, .grow = 0.7f, .turn = 6, .covers = true});
    hit.smoke({.color = STONE.white, .size = 6, .life = 0.5f}, {.count = 3, .speed = 10});
    return hit;
}

void fists(const Folder& folder) {
    // Both blows of this function are saved with BODY, which lifts them from the feet to the body.
    Show punch = blow(RED, 13);
    punch.ring({.color = RED.bright, .size = 14, .life = 0.28f});
    punch.save(folder, "punch", BODY);

    // A knee from below: two flashes, one above the other, and stars for who sees them.
    Show knee = blow(GOLD, 11);
    // It begins 0.08 seconds late and 4 higher than the flash from blow(), which makes the knee
    // seem to drive upwards.
    knee.flash({.color = RED.deep, .size = 11, .life = 0.26f, .begin = 0.08f, .at = {0, 4, 0}});
    knee.sparks({.color = GOLD.bright, .size = 3.2f, .life = 0.7f, .at = {0, 8, 0}, .picture = "star"},
                {.count = 5, .speed = 12, .from = 3, .level = true, .turn = 4});
    knee.save(folder, "knee", BODY);
}

void leaves(const Folder& folder) {
    Show cut;
    // Two strokes with opposite flags. The second begins at 0.09 while the first still lasts until
    // 0.24, so for a moment both are seen, and by 0.33 both are gone.
    cut.cut({.color = GREEN.bright, .size = 17, .life = 0.24f}, true);
    cut.cut({.color = GREEN.bright, .size = 17, .life = 0.24f, .begin = 0.09f}, false);
    cut.sparks({.color = GREEN.deep, .size = 2.6f, .life = 0.7f, .picture = "leaf"},
               {.count = 7, .speed = 24, .fall = 22, .from = 2, .grow = 0.9f, .turn = 6, .covers = true});
    cut.save(folder, "leafcut", BODY);
}

// Nobody bleeds here: who is beaten leaves petals and dust.
void farewell(const Folder& folder) {
    Show end;
    // It does without blow(), as a flash would look like one more hit.
    end.smoke({.color = "#fff4e4"_color, .size = 8, .life = 0.6f}, {.count = 5, .speed = 14, .from = 2, .level = true});
    end.sparks({.color = PINK.bright, .size = 2.6f, .life = 0.95f, .picture = "petal"},
               {.count = 9, .speed = 20, .rise = 22, .fall = 34, .from = 2, .grow = 0.9f, .turn = 4, .covers = true});
    end.save(folder, "gd_blood");
}

// Brass rings when it strikes.
void bell(const Folder& folder) {
    Show hit = blow(GOLD, 11);
    for (int i = 0; i < 3; ++i) {
        // Rings of 11, 15 and 19 start 0.07 seconds apart and overlap, as sound spreads; the last
        // is over at 0.48.
        hit.ring({.color = GOLD.bright, .size = 11 + 4 * float(i), .life = 0.34f, .begin = 0.07f * float(i)});
    }
    hit.save(folder, "bell_hit");
}

void crushing(const Folder& folder) {
    // Larger than the other hits here, with a ring and a star that reach well past the flash of
    // 14.
    Show hit = blow(FIRE, 14);
    hit.ring({.color = GOLD.white, .size = 24, .life = 0.34f});
    hit.star({.color = GOLD.bright, .size = 22, .life = 0.34f});
    hit.sparks({.color = GOLD.bright, .size = 2, .life = 0.45f}, {.count = 9, .speed = 60, .from = 3});
    hit.save(folder, "power_shock08");
}

}  // namespace

void make_hits(const Folder& folder) {
    const std::pair<const char*, Show> ELEMENTS[]{{"normal", plain()},      {"fire", fire()},     {"ice", ice()},
                                                  {"electric", electric()}, {"poison", poison()}, {"stone", stone()}};
    // Plain auto copies the pair, and the copy is not const as ELEMENTS is. A const reference
    // would compile only if save() could be called on a const Show.
    for (auto [name, show] : ELEMENTS) {
        show.save(folder, "sk_" + std::string(name));
        // The same hit is written twice: "sk_" as it is, and "skill_" raised by BODY for those
        // that are shown at the feet.
        show.save(folder, "skill_" + std::string(name), BODY);
    }
    fists(folder);
    leaves(folder);
    farewell(folder);
    crushing(folder);
    bell(folder);
}

}  // namespace assets
