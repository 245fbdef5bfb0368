/*
 * Makes a head with its face. The skin is a surface around head and neck; eyes, brows, mouth and
 * freckles are flat shapes laid on its front by Drawing, each lifted a little. A row of Features,
 * chosen by sex and number, says how they look. Each part is bound before it is added to the
 * whole, because they follow different bones: the skin the flesh, the drawn parts the head, and
 * each eye a bone of its own.
 */
#include "assets/people/face.h"

#include "assets/kit/forms.h"
#include "assets/kit/light.h"
#include "assets/people/colors.h"
#include "assets/people/skeletons.h"
#include "assets/people/tailor.h"

namespace assets {
namespace {

enum class Mouth { SMILE, SMIRK, LAUGH, CALM, CAT };

struct Features {
    Vec2 eye;           // half its width and height
    Paint iris;         // from below to above
    float lid = 1;      // where the upper lid cuts the eye: 1 is wide open, 0 half closed
    float slant = 0;    // of the lid: positive looks determined, negative gentle
    float lash = 0.1f;  // how thick the line of the lid is
    bool long_lashes = false;
    std::array<float, 3> brow;  // height above the eye from the inside to the outside
    float brow_width = 0.16f;
    Mouth mouth = Mouth::SMILE;
    bool freckles = false;
};

const Paint BROWN{"#b06a3c"_color, "#4a2c26"_color}, TEAL{"#4fb3a2"_color, "#23484f"_color};
const Paint AMBER{"#d59a3e"_color, "#5c3424"_color}, VIOLET{"#a97bb8"_color, "#43305c"_color};
const Paint BLUE{"#6f9fc4"_color, "#2c3d63"_color};

const Features MEN[FACES] = {
    {.eye = {0.43f, 0.6f}, .iris = BROWN, .lash = 0.12f, .brow = {0.84f, 0.98f, 0.82f}, .brow_width = 0.2f},
    {.eye = {0.45f, 0.56f},
     .iris = TEAL,
     .lid = 0.62f,
     .slant = 0.3f,
     .lash = 0.17f,
     .brow = {0.62f, 0.86f, 0.9f},
     .brow_width = 0.26f,
     .mouth = Mouth::SMIRK},
    {.eye = {0.43f, 0.58f},
     .iris = AMBER,
     .lid = 0.4f,
     .slant = -0.16f,
     .lash = 0.15f,
     .brow = {0.98f, 1, 0.78f},
     .brow_width = 0.18f,
     .mouth = Mouth::CAT,
     .freckles = true}};
const Features WOMEN[FACES] = {{.eye = {0.46f, 0.64f},
                                .iris = BROWN,
                                .lash = 0.17f,
                                .long_lashes = true,
                                .brow = {0.88f, 1, 0.84f},
                                .brow_width = 0.13f},
                               {.eye = {0.48f, 0.66f},
                                .iris = VIOLET,
                                .lash = 0.17f,
                                .long_lashes = true,
                                .brow = {0.98f, 1.1f, 0.92f},
                                .brow_width = 0.14f,
                                .mouth = Mouth::LAUGH},
                               {.eye = {0.47f, 0.6f},
                                .iris = BLUE,
                                .lid = 0.45f,
                                .slant = 0.1f,
                                .lash = 0.2f,
                                .long_lashes = true,
                                .brow = {0.78f, 0.92f, 0.82f},
                                .brow_width = 0.13f,
                                .mouth = Mouth::CALM}};

// Flat drawings that lie on the skin, in the x and y of the figure.
class Drawing {
public:
    // Keeps only a reference, so the skin has to outlive the drawing.
    explicit Drawing(const Solid& skin) : _skin(skin) {}

    // Nothing comes above this.
    std::function<float(float x)> top = [](float) { return 100.f; };

    // `tone` by the place in the oval, from {-1, -1} to {1, 1}.
    Shape oval(Vec2 middle, Vec2 radii, float lift, const std::function<float(Vec2)>& tone = {},
               int segments = 13) const {
        Shape shape;
        auto add = [&](Vec2 in) {
            Vec2 at = middle + in * radii;
            // Points above the limit are pressed onto it, not left out, so that the faces find all
            // their points. The tone goes by the place before that, so a lowered lid doesn't
            // squeeze the gradient.
            at.y = std::min(at.y, top(at.x));
            shape.add_point(on_front(_skin, at, lift), tone ? tone(in) : 0);
        };
        add({});
        // Large ones bend with the face.
        int rings = std::max(radii.x, radii.y) > 0.3f ? 2 : 1;
        for (int ring = 1; ring <= rings; ++ring) {
            for (int i = 0; i < segments; ++i) {
                float angle = TAU * float(i) / float(segments);
                add(Vec2{std::cos(angle), std::sin(angle)} * (float(ring) / float(rings)));
            }
        }
        for (int i = 0; i < segments; ++i) {
            // Point 0 is the middle. With 13 segments the inner ring is 1 to 13 and the outer one
            // 14 to 26; the remainder closes the circle.
            int next = (i + 1) % segments, first = 1, second = first + segments;
            shape.add_face(0, first + i, first + next);
            if (rings > 1) {
                shape.add_face(first + i, second + i, second + next, first + next);
            }
        }
        return shape.crease(180);
    }

    Shape stroke(const std::vector<Vec2>& through, const std::vector<float>& widths, float lift, int pieces = 6) const {
        std::vector<Vec2> line = curve(through, pieces);
        Shape shape;
        for (size_t i = 0; i < line.size(); ++i) {
            // The direction comes from the points on either side; at the ends the point itself
            // stands in for the missing one.
            Vec2 way = normalized(line[std::min(i + 1, line.size() - 1)] - line[i > 0 ? i - 1 : 0]);
            // Half the width, to the left of the direction. The line needs at least two points, as
            // the division is by one less than their count.
            Vec2 side = Vec2{-way.y, way.x} * (spread(widths, float(i) / float(line.size() - 1)) / 2);
            shape.add_point(on_front(_skin, line[i] - side, lift));
            shape.add_point(on_front(_skin, line[i] + side, lift));
        }
        for (int i = 0; i + 3 < int(shape.points.size()); i += 2) {
            // Out along the right edge and back along the left: the same way round wherever the
            // stroke heads.
            shape.add_face(i, i + 2, i + 3, i + 1);
        }
        return shape.crease(180);
    }

private:
    const Solid& _skin;
};

Shape ear() {
    Shape ear = ball(1, 3).scale({0.28f, 0.62f, 0.45f});
    // Hollow in front.
    ear.form([](Vec3 p) { return p.x > 0 && p.z > 0 ? Vec3{p.x * 0.3f, p.y, p.z} : p; });
    // Turned only now, since the hollow goes by the ear's own axes.
    return ear.turn({-8, 28, -12}).move({2.3f, 14.05f, -0.1f});
}

Shape eye(Drawing draw, const Features& f) {
    // The drawing came by value, so this limit holds for this eye alone. For a height of 0.56, a
    // lid of 0.62 and a slant of 0.3 it lies 0.35 above the middle and 0.48 at the outer corner.
    draw.top = [&](float x) { return EYE.y + f.eye.y * f.lid + f.slant * (x - EYE.x); };
    Shape eye = draw.oval(EYE, f.eye, 0.03f).paint(color::INK);
    auto upwards = [](Vec2 at) { return at.y * 0.5f + 0.5f; };
    // Each part lies a bit higher than the one it covers, from 0.03 for the rim to 0.08 for the
    // shine, so that they don't flicker through each other.
    eye.add(draw.oval(EYE + Vec2{0, -0.07f}, f.eye * Vec2{0.77f, 0.75f}, 0.045f, upwards).paint(f.iris));
    eye.add(draw.oval(EYE + Vec2{0, 0.02f}, f.eye * Vec2{0.4f, 0.43f}, 0.06f, {}, 10).paint(color::INK));

    // The lid, from the inner corner to the outer one.
    std::vector<Vec2> lid;
    for (float angle : {150.f, 118.f, 85.f, 52.f, 22.f}) {
        Vec2 at = EYE + Vec2{std::cos(radians(angle)), std::sin(radians(angle))} * f.eye * Vec2{1.02f, 1};
        // Cut like the eye itself, so that the line follows a lowered lid.
        lid.push_back({at.x, std::min(at.y, draw.top(at.x))});
    }
    if (f.long_lashes) {
        lid.push_back(EYE + f.eye * Vec2{1.32f, 0.62f});
    }
    eye.add(draw.stroke(lid, {0.04f, f.lash, f.lash * 1.1f, f.lash * 1.1f, f.lash, 0.02f}, 0.07f, 7).paint(color::INK));
    return eye;
}

// Lies on the same side of both eyes.
Shape shine(const Drawing& draw, const Features& f, float side) {
    Vec2 eye{EYE.x * side, EYE.y};
    // Sinks with the lid once that is below 0.7: for 0.4 it is 0.24.
    float high = std::min(0.42f, f.lid * 0.6f);
    Shape shine = draw.oval(eye + f.eye * Vec2{0.28f, high}, {0.15f, 0.17f}, 0.08f, {}, 8);
    shine.add(draw.oval(eye + f.eye * Vec2{-0.3f, -0.45f}, {0.08f, 0.09f}, 0.08f, {}, 6));
    return shine.paint("#fffaf2"_color);
}

// Drawn whole across the middle and not mirrored, which lets the smirk rise to one side.
Shape mouth(Drawing draw, Mouth kind) {
    constexpr float Y = 13.18f, LIFT = 0.03f;
    const Color line = "#8a4a3c"_color;
    switch (kind) {
        case Mouth::SMIRK:
            return draw.stroke({{-0.3f, Y + 0.02f}, {0.05f, Y - 0.04f}, {0.42f, Y + 0.14f}}, {0.05f, 0.1f, 0.05f}, LIFT)
                .paint(line);
        case Mouth::LAUGH: {
            // The limit goes through the middle of the oval, which leaves its lower half as the
            // open mouth.
            draw.top = [](float) { return Y + 0.06f; };
            Shape open = draw.oval({0, Y + 0.06f}, {0.34f, 0.36f}, LIFT, {}, 12).paint("#8f3a3c"_color);
            // The tongue would reach up to Y - 0.04 and is cut flat at Y - 0.1.
            draw.top = [](float) { return Y - 0.1f; };
            return open.add(draw.oval({0, Y - 0.16f}, {0.2f, 0.12f}, LIFT + 0.015f, {}, 8).paint("#e88a7d"_color));
        }
        case Mouth::CALM:
            return draw.stroke({{-0.2f, Y}, {0, Y - 0.04f}, {0.2f, Y}}, {0.05f, 0.1f, 0.05f}, LIFT, 4).paint(line);
        case Mouth::CAT:
            return draw
                .stroke(
                    {{-0.32f, Y + 0.08f}, {-0.16f, Y - 0.04f}, {0, Y + 0.06f}, {0.16f, Y - 0.04f}, {0.32f, Y + 0.08f}},
                    {0.05f, 0.09f, 0.09f, 0.09f, 0.05f}, LIFT, 10)
                .paint(line);
        default:
            return draw.stroke({{-0.36f, Y + 0.09f}, {0, Y - 0.07f}, {0.36f, Y + 0.09f}}, {0.05f, 0.11f, 0.05f}, LIFT)
                .paint(line);
    }
}

Shape brows(const Drawing& draw, const Features& f) {
    auto at = [&](float out, float up) { return EYE + Vec2{out, up}; };
    // The brow of the left eye, from its inner end outwards; mirror adds the other.
    Shape brow = draw.stroke({at(-0.42f, f.brow[0]), at(0.05f, f.brow[1]), at(0.52f, f.brow[2])},
                             {f.brow_width * 0.6f, f.brow_width, 0.04f}, 0.03f, 5);
    return brow.mirror().paint("#6b4236"_color);
}

Shape freckles(const Drawing& draw) {
    Shape dots;
    for (Vec2 at : {Vec2{0.62f, 13.58f}, {0.86f, 13.46f}, {1.08f, 13.6f}}) {
        dots.add(draw.oval(at, {0.045f, 0.045f}, 0.03f, {}, 5));
    }
    return dots.mirror().paint("#cf8a62"_color);
}

Shape skin(const Body& body) {
    // There is always hair on the skull.
    auto coarse_above = [](Vec3 at) { return 1 + 0.7f * smooth_step(0, 1, (at.y - 15.2f) * 0.7f - at.z * 0.4f); };
    Shape head = surface(body.head.blend(body.shoulders, 0.3f), {.edge = 0.62f, .finest = 0.6f, .finer = coarse_above});
    // Overlaps the top of body.bare by 0.2. The ears are added before paint and bind, so that they
    // get both.
    head.keep(above(12.05f)).drop_loose_points().add(ear().mirror()).paint(color::SKIN);
    body.bind(head);
    // The tone is 1 in the middle and 0 at the rim, where the paint is plain skin, so that the
    // cheek shows no border.
    Shape cheek =
        Drawing(body.head).oval({1.35f, 13.5f}, {0.48f, 0.32f}, 0.02f, [](Vec2 at) { return 1 - length(at); });
    cheek.paint({color::SKIN, mix(color::SKIN, color::CHEEK, 0.75f)}).mirror();
    bind(cheek, body.bones, "Bip01_Head");
    light(head, {.reach = 4}, body.shadow);
    light(cheek, {.reach = 4}, body.shadow);
    return head.add(cheek);
}

}  // namespace

Shape face(const Body& body, int number) {
    // The number picks the row and has to be from 0 to FACES - 1.
    const Features& features = (body.woman() ? WOMEN : MEN)[number];
    Drawing draw(body.head);
    Shape head = skin(body);
    Shape drawn = brows(draw, features).add(mouth(draw, features.mouth));
    if (features.freckles) {
        drawn.add(freckles(draw));
    }
    bind(drawn, body.bones, "Bip01_Head");
    head.add(drawn);
    for (float side : {1.f, -1.f}) {
        // The eye is drawn on the left and flipped by the scale. The shine is added after that, as
        // it is already placed for its side.
        Shape one = eye(draw, features).scale({side, 1, 1}).add(shine(draw, features, side));
        // These bones aren't among body.bones. They let Actor::blink press the eyes flat without
        // touching the rest of the head.
        bind(one, moving_rig(body), side > 0 ? "eye_L" : "eye_R");
        head.add(one);
    }
    return head;
}

}  // namespace assets
