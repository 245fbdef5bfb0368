#include "assets/people/face.h"

#include "assets/kit/forms.h"
#include "assets/kit/light.h"
#include "assets/people/colors.h"
#include "assets/people/skeletons.h"
#include "assets/people/tailor.h"

namespace assets {
namespace {

// Eyes are drawn around their middle, brows and mouth around that of the face, all as seen from the front.
constexpr Vec2 EYE{0.93f, 14.2f};

// A flat drawing that lies on the skin.
class Drawing {
public:
    explicit Drawing(const Solid& skin) : _skin(skin) {}

    // `tone` by the place in the oval, from {-1, -1} to {1, 1}.
    Shape oval(Vec2 middle, Vec2 radii, float lift, const std::function<float(Vec2)>& tone = {},
               int segments = 14) const {
        Shape shape;
        auto add = [&](Vec2 at) { return shape.add_point(on_skin(middle + at * radii, lift), tone ? tone(at) : 0); };
        int centre = add({});
        constexpr int RINGS = 2;
        for (int ring = 1; ring <= RINGS; ++ring) {
            for (int i = 0; i < segments; ++i) {
                float angle = TAU * float(i) / float(segments);
                add(Vec2{std::cos(angle), std::sin(angle)} * (float(ring) / RINGS));
            }
        }
        for (int i = 0; i < segments; ++i) {
            int next = (i + 1) % segments, first = centre + 1, second = first + segments;
            shape.add_face(centre, first + i, first + next);
            shape.add_face(first + i, second + i, second + next, first + next);
        }
        return shape.crease(180);
    }

    Shape stroke(const std::vector<Vec2>& through, const std::vector<float>& widths, float lift, int pieces = 6) const {
        std::vector<Vec2> line = curve(through, pieces);
        Shape shape;
        for (size_t i = 0; i < line.size(); ++i) {
            Vec2 way = normalized(line[std::min(i + 1, line.size() - 1)] - line[i > 0 ? i - 1 : 0]);
            Vec2 side = Vec2{-way.y, way.x} * (spread(widths, float(i) / float(line.size() - 1)) / 2);
            shape.add_point(on_skin(line[i] - side, lift));
            shape.add_point(on_skin(line[i] + side, lift));
        }
        for (int i = 0; i + 3 < int(shape.points.size()); i += 2) {
            shape.add_face(i, i + 2, i + 3, i + 1);
        }
        return shape.crease(180);
    }

private:
    Vec3 on_skin(Vec2 at, float lift) const { return meet(_skin, {at.x, at.y, 8}, {0, 0, -1}) + Vec3{0, 0, lift}; }

    const Solid& _skin;
};

Shape ear() {
    Shape ear = ball(1, 3).scale({0.28f, 0.62f, 0.45f});
    // Hollow in front.
    ear.form([](Vec3 p) { return p.x > 0 && p.z > 0 ? Vec3{p.x * 0.3f, p.y, p.z} : p; });
    return ear.turn({-8, 28, -12}).move({2.3f, 14.05f, -0.1f});
}

Shape eye(const Drawing& draw) {
    Shape eye = draw.oval(EYE, {0.43f, 0.62f}, 0.03f).paint(color::INK);
    auto upwards = [](Vec2 at) { return at.y * 0.5f + 0.5f; };
    eye.add(
        draw.oval(EYE + Vec2{0, -0.07f}, {0.33f, 0.46f}, 0.045f, upwards).paint({"#a8683c"_color, "#4a2c26"_color}));
    eye.add(draw.oval(EYE + Vec2{0, 0}, {0.17f, 0.27f}, 0.06f, {}, 10).paint(color::INK));
    return eye;
}

Shape shine(const Drawing& draw, float side) {
    Vec2 eye{EYE.x * side, EYE.y};
    Shape shine = draw.oval(eye + Vec2{0.12f, 0.26f}, {0.15f, 0.17f}, 0.075f, {}, 8);
    shine.add(draw.oval(eye + Vec2{-0.13f, -0.27f}, {0.08f, 0.09f}, 0.075f, {}, 6));
    return shine.paint("#fffaf2"_color);
}

}  // namespace

void add_eyes(Rig& rig) {
    rig.add("eye_L", "Bip01_Head", {EYE.x, EYE.y, 1.7f});
    rig.add("eye_R", "Bip01_Head", {-EYE.x, EYE.y, 1.7f});
}

Shape face(const Body& body, int number) {
    (void)number;
    Rig rig = body.bones;
    add_eyes(rig);
    Shape head = surface(body.head.blend(body.shoulders, 0.3f), {.edge = 0.62f, .finest = 0.6f});
    head.keep(Solid::behind({0, 12.05f, 0}, {0, -1, 0})).add(ear().mirror()).paint(color::SKIN);
    body.flesh->bind(head);

    Drawing draw(body.head);
    Shape cheek = draw.oval({1.35f, 13.5f}, {0.48f, 0.32f}, 0.02f, [](Vec2 at) { return 1 - length(at); });
    cheek.paint({color::SKIN, mix(color::SKIN, color::CHEEK, 0.75f)}).mirror();
    bind(cheek, rig, "Bip01_Head");
    light(head, {.reach = 4}, body.shadow);
    light(cheek, {.reach = 4}, body.shadow);
    head.add(cheek);

    for (float side : {1.f, -1.f}) {
        Shape one = eye(draw);
        if (side < 0) {
            one.scale({-1, 1, 1});
        }
        one.add(shine(draw, side));
        bind(one, rig, side > 0 ? "eye_L" : "eye_R");
        head.add(one);
    }
    Shape lines = draw.stroke({{0.55f, 15.1f}, {0.98f, 15.2f}, {1.4f, 15.02f}}, {0.1f, 0.16f, 0.06f}, 0.03f);
    lines.mirror();
    lines.add(draw.stroke({{-0.34f, 13.25f}, {0, 13.1f}, {0.34f, 13.25f}}, {0.05f, 0.1f, 0.05f}, 0.03f));
    lines.paint("#7a4638"_color);
    bind(lines, rig, "Bip01_Head");
    return head.add(lines);
}

}  // namespace assets
