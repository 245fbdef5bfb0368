/*
 * Puts the nearest things over the finished distance: kites, birds and flying lanterns, then the
 * hill, its grass, the tree and those who stand there. Most are drawn as shapes on a Sketch,
 * painted, and laid over the picture by lay_against_light, which gives them the colours of the
 * hour; the hill is worked out pixel by pixel. Hill, grass and figures share the ground line of
 * hill(), so changing it moves them together. What comes later covers what came before, so the
 * order in paint_front is the order of depth.
 */
#include "assets/lobby/keyart.h"

#include <algorithm>
#include <cmath>

namespace lobby {
namespace {

// The hill on which the viewer stands.
float hill(float x) {
    // The ground line in pixels, where larger means lower: it falls from about 930 on the left to
    // 1235 on the right. The last term raises a mound around x 690: 34 pixels there, 34 / e or
    // about 12.5 at x 950.
    float fall = smooth_step(250, 1750, x);
    return mix(930.f, 1235.f, fall) + 14 * noise(Vec2{x / 240, 3}, 51) - 34 * std::exp(-std::pow((x - 690) / 260, 2.f));
}

void paint_hill(Painting& art, const Hour& hour) {
    art.change([&](Vec2 at, Color there) {
        // `at` runs from 0 to 1 across the picture and is scaled to pixels first; `below` is
        // negative above the ground line.
        float x = at.x * ART.x, y = at.y * ART.y, below = y - hill(x);
        if (below < -1) {
            return there;
        }
        float tufts = clouds(Vec2{x / 60, y / 24}, 3, 52);
        Color grass = mix("#8f9a4c"_color, "#53683f"_color, std::clamp(below / 170 + 0.3f * tufts, 0.f, 1.f));
        grass = mix(grass, "#3f4a3e"_color, std::clamp(below / 460 - 0.1f, 0.f, 0.8f)) * hour.shade;
        float sun = std::exp(-std::abs(x - hour.sun.x) / 800);
        // The glow comes after the shade, which therefore can't dim it. Right under the sun it is
        // about 0.5 + 0.16 at the crest; the first part fades within some dozens of pixels, the
        // second reaches far down the slope.
        grass = mix(grass, hour.glow, sun * (0.5f * std::exp(-below / 18) + 0.16f * std::exp(-below / 150)));
        // Softens the crest over one pixel: at -0.5 the grass covers half of what was there.
        return mix(there, grass, std::clamp(below + 1, 0.f, 1.f));
    });
}

void draw_grass(Sketch& sketch) {
    Dice dice("grass of the hill");
    std::vector<Vec2> roots;
    for (int i = 0; i < 2600; ++i) {
        float x = dice.real(-20, ART.x + 20);
        // The power crowds the roots near the crest: a throw of 0.5 gives 330 * 0.19, about 63
        // pixels.
        roots.push_back({x, hill(x) + 4 + 330 * std::pow(dice.real(), 2.4f)});
    }
    // Lower roots are nearer to the viewer and must be drawn last, over the farther ones.
    std::ranges::sort(roots, {}, &Vec2::y);
    for (Vec2 root : roots) {
        // `near` is about 0 at the crest and 1 from 330 pixels below it. It makes blades up to 3.2
        // times as high, so 22 becomes about 70.
        float near = std::clamp((root.y - hill(root.x)) / 330, 0.f, 1.f), high = dice.real(10, 22) * (1 + 2.2f * near);
        Vec2 tip = root + Vec2{dice.real(-7, 12), -high};
        Color blade = mix(dice.pick({"#93a252"_color, "#b3b05c"_color, "#73894a"_color}), "#4c6044"_color,
                          std::min(1.f, near * 1.6f));
        // The middle point lies at 60 percent of the way, moved 2 pixels to the left, which bends
        // the blade.
        sketch.line({root, mix(root, tip, 0.6f) + Vec2{-2, 0}, tip}, blade, 2.2f + 3 * near);
    }
    const Color petals[] = {"#ffd0a0"_color, "#ff9f6e"_color, "#fff0d0"_color, "#c9a3dd"_color};
    for (int i = 0; i < 150; ++i) {
        float x = dice.real(0, ART.x), below = 120 * std::pow(dice.real(), 1.6f);
        Vec2 at{x, hill(x) + below - 8};
        float size = 2.4f + 0.03f * below;
        for (int petal = 0; petal < 5; ++petal) {
            // 1.2566 is a fifth of a full turn in radians, so five petals close the ring.
            float angle = float(petal) * 1.2566f;
            sketch.oval(at + Vec2{std::cos(angle), std::sin(angle)} * size, {size * 0.8f, size * 0.8f}, petals[i % 4]);
        }
        sketch.oval(at, {size * 0.5f, size * 0.5f}, "#d98a3a"_color);
    }
}

// ---- those who stand on it, a hundred high

// Seen from behind, with a reel in her raised hand.
void draw_girl(Sketch& s) {
    // The origin is the ground between her feet, and up is negative. Legs and arms come before the
    // dress, which hides their ends; the hair comes after it and lies over its top.
    Color skin = "#e3b088"_color, hair = "#4a3136"_color, dress = "#c6503f"_color;
    s.shape({{-8, -22}, {-2, -22}, {-3, -4}, {-8, -4}}, skin).shape({{2, -22}, {8, -22}, {8, -4}, {3, -4}}, skin);
    s.oval({-6, -2.5f}, {5, 3.5f}, "#6d4831"_color).oval({6, -2.5f}, {5, 3.5f}, "#6d4831"_color);
    s.line({{-9, -56}, {-17, -47}, {-19, -37}}, skin, 5);
    s.line({{9, -57}, {19, -64}, {23, -77}}, skin, 5);
    s.blob({{-9, -61}, {9, -61}, {13, -44}, {20, -20}, {0, -16}, {-20, -20}, {-13, -44}},
           Fill::down(dress.lightened(0.08f), dress.darkened(0.28f)));
    s.line({{-19, -21}, {0, -17}, {19, -21}}, "#f0c872"_color, 3);
    s.line({{-11.5f, -46}, {0, -44}, {11.5f, -46}}, "#f0c872"_color, 4);
    s.blob({{-3, -44}, {-12, -34}, {-9, -28}, {-2, -40}}, "#f0c872"_color);
    s.blob({{3, -44}, {10, -36}, {6, -27}, {1, -40}}, "#dfae58"_color);
    s.oval({0, -77}, {17, 17.5f}, Fill::down(hair.lightened(0.12f), hair));
    s.blob({{-16, -78}, {16, -78}, {14, -62}, {6, -57}, {-6, -57}, {-14, -62}}, hair);
    s.oval({-3, -96}, {8, 7}, Fill::down(hair.lightened(0.16f), hair));
    s.oval({6, -91}, {4, 4}, "#ff9a5e"_color).oval({11, -89}, {3.4f, 3.4f}, "#ffb97a"_color);
    s.oval({23, -79}, {4.6f, 6}, "#a87549"_color);
}

// An elephant calf with ears like lotus leaves, looking up.
void draw_calf(Sketch& s) {
    Color hide = "#a99bb6"_color, leaf = "#7fae6a"_color;
    Fill body = Fill::down(hide.lightened(0.1f), hide.darkened(0.25f));
    // The legs stand from -26 to the ground at 0. The body, drawn later, reaches down to -15 and
    // hides their tops.
    for (float x : {-22.f, -4.f, 16.f}) {
        s.box({x - 8, -26, 16, 26}, Fill::down(hide.darkened(0.1f), hide.darkened(0.32f)), 6);
    }
    s.line({{-34, -44}, {-42, -34}, {-40, -24}}, hide.darkened(0.2f), 3.4f);
    s.oval({-6, -38}, {33, 23}, body);
    s.oval({28, -58}, {21, 20}, body);
    s.line({{44, -62}, {56, -60}, {61, -74}, {55, -86}}, hide.darkened(0.05f), 10);
    s.oval({37, -62}, {2.4f, 3}, "#3b2a30"_color);
    s.blob({{18, -78}, {2, -76}, {-9, -60}, {-3, -42}, {12, -40}, {21, -54}},
           Fill::down(leaf.lightened(0.12f), leaf.darkened(0.22f)));
    for (Vec2 tip : {Vec2{0, -70}, Vec2{-5, -56}, Vec2{4, -44}}) {
        s.line({{17, -58}, tip}, leaf.lightened(0.25f).faded(0.7f), 1.4f);
    }
    s.oval({8, -22}, {5, 5.5f}, "#e8b64c"_color);
    s.line({{18, -38}, {8, -27}, {-4, -30}}, "#c6503f"_color, 3);
}

void draw_puff(Sketch& s) {
    for (int i = 0; i < 11; ++i) {
        // 0.5712 is an eleventh of a full turn. The tufts reach 30 + 14 = 44 to the sides, the
        // large oval after them only 34, so a bumpy rim stays visible.
        float angle = float(i) * 0.5712f;
        s.oval({std::cos(angle) * 30, -38 + std::sin(angle) * 28}, {14, 14},
               Fill::down("#fff6e6"_color, "#d9c3c0"_color));
    }
    s.oval({0, -38}, {34, 32}, Fill::down("#fffaf0"_color, "#e6d3cc"_color));
    s.blob({{0, -74}, {14, -88}, {32, -88}, {18, -74}}, "#8fb45a"_color);
    s.line({{0, -68}, {2, -76}}, "#6c8a48"_color, 3);
    s.oval({14, -40}, {2.8f, 4}, "#4a3136"_color).oval({27, -41}, {2.2f, 3.6f}, "#4a3136"_color);
    s.oval({10, -30}, {4.5f, 3}, "#f0a890"_color.faded(0.8f));
}

// ---- the flame tree

// One umbrella of blossoms: dark below, glowing on top.
void draw_flames(Sketch& s, Dice& dice, Vec2 middle, float width) {
    const Color tones[] = {"#7e3440"_color, "#a83f3d"_color, "#cf5440"_color, "#ee7648"_color, "#ffa05a"_color};
    constexpr int TONES = std::size(tones);
    // Each tone is a layer of 26 ovals. `high` goes from 0 in steps of 0.25 to 1, and with it the
    // layers climb, narrow and brighten, each lying over the darker ones.
    for (int tone = 0; tone < TONES; ++tone) {
        float high = float(tone) / (TONES - 1);
        for (int i = 0; i < 26; ++i) {
            // `across` must stay within -1 and 1, or the root gets a negative number. `dome` is a
            // half circle, 1 in the middle and 0 at the sides: with width 150 and `high` 1 the
            // middle rises to 18 - 63 = -45, while the sides stay at 18.
            float across = dice.real(-1, 1), dome = std::sqrt(1 - across * across);
            Vec2 at = middle + Vec2{across * width * (1 - 0.14f * high),
                                    18 - width * 0.42f * dome * (high + dice.real(-0.12f, 0.12f))};
            float size = width * dice.real(0.09f, 0.17f) * (1 - 0.3f * high);
            s.oval(at, {size * 1.35f, size * 0.78f}, tones[tone].darkened(dice.real(0, 0.08f)), dice.real(-12, 12));
        }
    }
    for (int i = 0; i < 46; ++i) {
        float across = dice.real(-1, 1), dome = std::sqrt(1 - across * across);
        Vec2 at = middle + Vec2{across * width * 0.95f, 14 - width * 0.46f * dome * dice.real(0.35f, 1.05f)};
        s.oval(at, {dice.real(3, 6.5f), dice.real(2.4f, 4.5f)},
               dice.pick({"#ffc784"_color, "#ff8c54"_color, "#ffdca4"_color}), dice.real(0, 180));
    }
}

void draw_flame_tree(Sketch& s, Vec2 foot) {
    Color bark = "#5d4240"_color;
    auto branch = [&](const std::vector<Vec2>& line, float width) { s.line(line, bark, width); };
    // Until the `pop`, all points count from the foot of the tree.
    s.push(foot, 1);
    s.blob({{-44, 24}, {-22, -30}, {-24, -120}, {-6, -180}, {16, -180}, {16, -110}, {24, -30}, {52, 24}},
           Fill::across("#6d4d46"_color, "#49343a"_color));
    // The three thick branches start inside the trunk and the two thin ones close to the bends of
    // the first two, so that no loose ends show.
    branch({{0, -160}, {-60, -230}, {-150, -260}}, 22);
    branch({{4, -165}, {70, -235}, {150, -272}}, 20);
    branch({{2, -170}, {6, -260}, {-20, -320}}, 20);
    branch({{60, -225}, {90, -290}, {130, -320}}, 12);
    branch({{-50, -220}, {-80, -290}, {-100, -320}}, 12);

    Dice dice("flame tree");
    struct Crown {
        Vec2 middle;
        float width;
    };
    const Crown crowns[] = {
        {{-40, -352}, 150}, {{110, -344}, 140}, {{-190, -282}, 150}, {{210, -276}, 135}, {{20, -290}, 180}};
    // One Dice runs on through all crowns, so that they don't repeat each other. The widest comes
    // last and overlaps its neighbours.
    for (const Crown& crown : crowns) {
        draw_flames(s, dice, crown.middle, crown.width);
    }
    s.pop();
}

// ---- in the air

void draw_kite(Sketch& s, Vec2 at, float size, float degrees, Color first, Color second) {
    s.push(at, size, degrees);
    std::vector<Vec2> tail;
    for (int i = 0; i <= 10; ++i) {
        tail.push_back({9 * std::sin(float(i) * 0.9f), 62 + 17 * float(i)});
    }
    s.line(tail, "#fff0d0"_color, 2.2f);
    // Bows of two triangles sit on the points 2, 4, 6, 8 and 10 of the tail.
    for (size_t i = 2; i < tail.size(); i += 2) {
        s.shape({tail[i], tail[i] + Vec2{-9, -5}, tail[i] + Vec2{-9, 5}}, second);
        s.shape({tail[i], tail[i] + Vec2{9, -5}, tail[i] + Vec2{9, 5}}, first);
    }
    // Four triangles meet at the origin with the two colours crosswise, the lower pair darker. The
    // spars are drawn last, along the seams.
    s.shape({{0, -58}, {0, 0}, {-44, -8}}, first).shape({{0, -58}, {44, -8}, {0, 0}}, second);
    s.shape({{-44, -8}, {0, 0}, {0, 64}}, second.darkened(0.08f))
        .shape({{0, 0}, {44, -8}, {0, 64}}, first.darkened(0.1f));
    s.oval({0, -8}, {13, 13}, "#fff3d6"_color).oval({0, -8}, {7, 7}, "#f2b24c"_color);
    s.line({{0, -58}, {0, 64}}, "#6d4831"_color, 2).line({{-44, -8}, {0, -1}, {44, -8}}, "#6d4831"_color, 2);
    s.pop();
}

void draw_sky_things(Sketch& s) {
    // The hand is a fixed point of the picture. Its x is 690 + 2 * 23, from the place and size
    // given to `stand` and the raised arm in draw_girl, so whoever moves her must move this too.
    Vec2 hand{736, 778}, kite{1215, 360};
    s.line({hand, {900, 725}, {1080, 560}, kite}, "#fff4dc"_color.faded(0.75f), 2);
    draw_kite(s, kite, 1.25f, 24, "#d8553f"_color, "#f4b552"_color);
    draw_kite(s, {1480, 300}, 0.5f, 18, "#3f8f8a"_color, "#f7e3bd"_color);
    draw_kite(s, {905, 420}, 0.34f, 30, "#8a5c96"_color, "#f4b552"_color);
    draw_kite(s, {1790, 420}, 0.4f, 14, "#e0703f"_color, "#f7e3bd"_color);
    for (Vec2 bird : {Vec2{1330, 505}, Vec2{1372, 488}, Vec2{1408, 512}, Vec2{700, 470}, Vec2{738, 486}}) {
        s.line({bird + Vec2{-11, -3}, bird + Vec2{-4, -6}, bird, bird + Vec2{5, -7}, bird + Vec2{12, -4}},
               "#5a4a5e"_color.faded(0.75f), 2.4f);
    }
}

// Paper lanterns that were let go, with a wish.
void draw_sky_lanterns(Sketch& s, Sketch& lights, int count) {
    Dice dice("sky lanterns");
    std::vector<Vec3> places;  // with the size
    for (int i = 0; i < count; ++i) {
        // One throw sets both height and size, so that far lanterns are low and small: 0.25 gives
        // y 302, before the scatter, and size 10.1.
        float far = dice.real();
        places.push_back({dice.real(20, ART.x - 20), mix(150.f, 610.f, std::pow(far, 0.8f)) + dice.real(-60, 40),
                          mix(17.f, 3.2f, std::sqrt(far))});
    }
    for (Vec3 at : places) {
        std::vector<Vec2> paper{{-0.62f, 1},   {-0.95f, 0.1f}, {-0.8f, -0.8f}, {0, -1.15f},
                                {0.8f, -0.8f}, {0.95f, 0.1f},  {0.62f, 1}};
        for (Vec2& corner : paper) {
            corner = Vec2{at.x, at.y} + corner * at.z;
        }
        // The same outline goes on both sketches, so that the light added later fits the paper.
        s.blob(paper, Fill::down("#f0a052"_color, "#ffdf95"_color));
        lights.blob(paper, Fill::down("#e88a3c"_color, "#ffe2a0"_color));
    }
}

void draw_falling_petals(Sketch& s) {
    Dice dice("petals");
    for (int i = 0; i < 60; ++i) {
        Vec2 at{dice.real(60, 1100), dice.real(640, 1120)};
        s.oval(at, {dice.real(3, 7), dice.real(2, 4)}, dice.pick({"#ff9a5e"_color, "#f0704a"_color, "#ffc890"_color}),
               dice.real(0, 180));
    }
}

// They stand against the light: in their own shade, with a bright edge where the sun is.
void lay_against_light(Painting& art, const Painting& drawn, const Hour& hour, float edge) {
    art.change([&](Vec2 at, Color there) {
        Color color = drawn.at(at);
        if (color.a <= 0) {
            return there;
        }
        // A step of `edge` pixels towards the sun, turned back into the range of 0 to 1. With
        // `edge` 0 there is no step and so no rim, as for the grass and the lanterns.
        Vec2 to_sun = normalized(hour.sun - at * ART) * edge / ART;
        // The rim is where the drawing ends within that step: alpha 1 here and 0 there gives 1,
        // while deep inside 1 - 1 gives 0.
        float rim = std::clamp(color.a - drawn.at(at + to_sun).a, 0.f, 1.f);
        // Three parts shade to one part light: the reds 0.82 and 1.06 of the first hour give 0.88.
        Color lit = color * mix(hour.shade, hour.light, 0.25f);
        // The drawn alpha is put back after the mixing, so that soft edges stay as soft as they
        // were drawn.
        return mix(lit, hour.glow, rim * 0.85f).with_alpha(color.a).over(there);
    });
}

}  // namespace

void paint_front(Painting& art, const Hour& hour) {
    Sketch sky(ART);
    draw_sky_things(sky);
    lay_against_light(art, sky.paint(), hour, 2);
    if (hour.sky_lanterns > 0) {
        Sketch paper(ART), lights(ART);
        draw_sky_lanterns(paper, lights, hour.sky_lanterns);
        // The paper must be in the picture before its light is added, since add_lights brightens
        // what it finds.
        lay_against_light(art, paper.paint(), hour, 0);
        add_lights(art, lights.paint(), 0.9f);
    }

    // After the things in the sky, so that the hill covers what hangs below its crest.
    paint_hill(art, hour);
    Sketch grass(ART), front(ART);
    draw_grass(grass);
    lay_against_light(art, grass.paint(), hour, 0);
    // This foot is fixed and doesn't follow hill().
    draw_flame_tree(front, {150, 975});
    auto stand = [&](float x, float size, void (*draw)(Sketch&)) {
        // 12 pixels below the ground line, so that the feet stand in the grass and not on its
        // edge.
        front.push({x, hill(x) + 12}, size);
        draw(front);
        front.pop();
    };
    stand(690, 2, draw_girl);
    stand(865, 1.3f, draw_calf);
    stand(540, 0.7f, draw_puff);
    draw_falling_petals(front);
    lay_against_light(art, front.paint(), hour, 5);
}

}  // namespace lobby
