/*
 * Builds the eight hairstyles, four for men and four for women, each as one shape. A style names
 * places on the head by angle and lift, draws curves through them and turns the curves into
 * strands, which a Barber gathers. The cap beneath comes first, because it sets the tone of all
 * that is gathered so far, and finish() binds the result to the head. Long hair is then also hung
 * as cloth, and hair() lights the complete shape last.
 */
#include "assets/people/hair.h"

#include "assets/kit/forms.h"
#include "assets/kit/light.h"
#include "assets/kit/motion.h"
#include "assets/people/skeletons.h"
#include "assets/people/tailor.h"

namespace assets {
namespace {

const Paint HAIR{"#8f809c"_color, "#ffffff"_color};
constexpr Vec3 MIDDLE{0, 14.8f, -0.1f};  // of the head

// A place on the head, see tailor.h.
struct Place {
    // Angles are in degrees: around is 0 at the face, 180 at the back and positive on the left, up
    // is 90 at the crown. lift is the distance off the surface, and a negative one goes under the
    // skin.
    float around, up, lift;
};

// A strand from its root to its tip.
struct Lock {
    std::vector<Place> places;
    float width, thickness;
};

// Call cap, where one is wanted, before any add, and finish once at the end. Parts that need
// another binding than the head go into a barber of their own.
class Barber {
public:
    explicit Barber(const Body& body) : _body(body) {}

    // Down to the hairline: how far up it is, at these shares of the way around from the back over the right side.
    void cap(const std::vector<Vec2>& hairline) {
        _hair.add(drape(_body.head, MIDDLE, 16, 5, [&](float around, float along) {
            // The face, at around 0, is looked up at share 0.5. If the hairline ends at 36 there,
            // a point halfway down comes to 90 - 54 * 0.555, about 60 degrees. The last ring sinks
            // 0.05 under the skin, so no gap shows at the edge.
            float end = through(around / 360 + 0.5f, hairline);
            return Spot{mix(90.f, end, std::pow(along, 0.85f)), along < 1 ? 0.36f : -0.05f};
        }));
        // This reaches every point gathered so far, so strands added before the cap would lose
        // their own tones.
        for (Point& point : _hair.points) {
            point.tone = 0.75f;
        }
    }

    void add(const std::vector<Lock>& locks) {
        for (const Lock& lock : locks) {
            std::vector<Vec3> line(lock.places.size());
            // Places become points in space before the curve is drawn, so a lock from around 4 to
            // around 178 passes over the crown and not along the side.
            std::ranges::transform(lock.places, line.begin(), [&](const Place& place) { return on_head(place); });
            _hair.add(strand(curve(line, 5), lock.width, lock.thickness));
        }
    }
    // A lock at 180 belongs in add() instead: -180 is the same place, and it would be there twice.
    void add_both(const std::vector<Lock>& left) {
        add(left);
        std::vector<Lock> right = left;
        for (Lock& lock : right) {
            for (Place& place : lock.places) {
                place.around = -place.around;
            }
        }
        add(right);
    }
    void add(const Shape& shape) { _hair.add(shape); }

    // Flat towards the head, rounded outside, pointed at its end.
    static Shape strand(const std::vector<Vec3>& line, float width, float thickness, Vec3 middle = MIDDLE) {
        std::vector<std::vector<Vec3>> rings;
        std::vector<float> tones;
        // The line needs at least two points, because along divides by last.
        size_t last = line.size() - 1;
        for (size_t i = 0; i <= last; ++i) {
            float along = float(i) / float(last);
            Vec3 way = normalized(line[std::min(i + 1, last)] - line[i > 0 ? i - 1 : 0]);
            Vec3 out = normalized(line[i] - middle);
            // Taking away the part along the strand sets out square to it. Little is left if the
            // strand runs straight away from middle, so hanging strands pass a middle that lies
            // beside them.
            out = normalized(out - way * dot(out, way));
            // The tip keeps 0.03 of the width, so its ring does not shrink to a point: 0.045 at
            // width 1.5. The thickness falls less, to 0.3 + 0.7 * 0.03 = 0.321 of its value.
            float full = i == last ? 0.03f : spread({0.45f, 0.85f, 1, 0.95f, 0.68f, 0.1f}, along);
            Vec3 wide = cross(out, way) * (width / 2 * full), high = out * (thickness * (0.3f + 0.7f * full));
            Vec3 at = line[i];
            // One edge, two outer ridges, the other edge, then the inner side; the tones below
            // follow this order. At full width the inner side lies 0.8 of the thickness under the
            // line, so a strand 0.3 thick reaches 0.24 down into its lift.
            rings.push_back({at + wide - high * 0.5f, at + wide * 0.45f + high, at - wide * 0.45f + high,
                             at - wide - high * 0.5f, at - high * 0.8f});
            for (float edge : {0.4f, 0.95f, 0.95f, 0.4f, 0.1f}) {
                tones.push_back(edge - 0.35f * along * along);
            }
        }
        Shape shape = loft(rings, false).crease(100);
        // The tones were listed ring by ring, five for each, so this fits only while loft keeps
        // its points in that order and adds none.
        for (size_t i = 0; i < shape.points.size(); ++i) {
            shape.points[i].tone = tones[i];
        }
        return shape;
    }

    Vec3 on_head(const Place& place) const {
        Vec3 out = direction(place.around, place.up);
        // The ray starts 6 units out and runs inwards to find the outer surface, so the head has
        // to lie within that distance.
        return meet(_body.head, MIDDLE + out * 6, -out) + out * place.lift;
    }

    // Bound to the head.
    Shape finish() {
        for (Point& point : _hair.points) {
            // Higher hair is lighter: a point at 17.5 gains 0.1, one at 9.5 loses 0.3. A second
            // call would shift the tones again.
            point.tone += (point.at.y - 15.5f) * 0.05f;
        }
        bind(_hair, _body.bones, "Bip01_Head");
        return _hair.paint(HAIR);
    }

private:
    const Body& _body;
    Shape _hair;
};

// Forehead and ears are free, except for some strands that got loose.
void comb_back(Barber& barber, Place to) {
    barber.cap({{0, -34}, {0.18f, -24}, {0.26f, 4}, {0.34f, 28}, {0.5f, 36}, {0.66f, 28}, {0.74f, 4}, {0.82f, -24}});
    auto back = [&](float around, float up) { return Place{around, up, to.lift}; };
    barber.add({{{{2, 36, -0.25f}, {4, 64, 0.6f}, {178, 70, 0.5f}, back(180, to.up)}, 1.5f, 0.32f}});
    // The roots at the front and sides lie under the skin, so these strands seem to grow out of
    // the hairline. The last two locks start low at the nape and run upwards.
    barber.add_both({{{{26, 35, -0.25f}, {34, 62, 0.56f}, {146, 66, 0.5f}, back(172, to.up)}, 1.6f, 0.3f},
                     {{{50, 27, -0.22f}, {68, 50, 0.48f}, {124, 52, 0.48f}, back(166, to.up)}, 1.6f, 0.3f},
                     {{{70, 6, -0.2f}, {88, 26, 0.4f}, {128, 26, 0.45f}, back(166, to.up - 6)}, 1.6f, 0.28f},
                     {{{120, -30, 0.08f}, {128, -8, 0.34f}, {148, 4, 0.42f}, back(172, to.up - 8)}, 1.5f, 0.28f},
                     {{{176, -42, 0.08f}, {172, -24, 0.34f}, {174, -8, 0.42f}, back(178, to.up - 8)}, 1.5f, 0.26f}});
}

// ---- men

// Short, combed to one side.
Shape tousled(const Body& body) {
    Barber barber(body);
    barber.cap({{0, -30}, {0.18f, -24}, {0.26f, 4}, {0.34f, 24}, {0.5f, 36}, {0.66f, 24}, {0.74f, 4}, {0.82f, -24}});
    // The roots have a lift of 0.08, below the cap's 0.36, so their blunt ends do not show.
    barber.add_both({{{{75, 78, 0.08f}, {72, 44, 0.46f}, {78, 16, 0.38f}, {68, -10, 0.25f}}, 1.4f, 0.26f},
                     {{{112, 78, 0.08f}, {112, 42, 0.48f}, {116, 4, 0.45f}, {112, -32, 0.55f}}, 1.75f, 0.3f},
                     {{{150, 78, 0.08f}, {148, 42, 0.48f}, {150, -2, 0.45f}, {148, -40, 0.6f}}, 1.8f, 0.3f}});
    barber.add({{{{180, 78, 0.08f}, {180, 42, 0.52f}, {180, -2, 0.5f}, {180, -44, 0.65f}}, 1.7f, 0.34f},
                {{{-75, 80, 0.08f}, {-58, 50, 0.46f}, {-54, 30, 0.42f}, {-52, 4, 0.25f}}, 1.4f, 0.28f},
                {{{40, 80, 0.08f}, {42, 52, 0.5f}, {52, 32, 0.45f}, {56, 6, 0.25f}}, 1.5f, 0.28f},
                {{{-100, 82, 0.08f}, {-40, 58, 0.55f}, {-32, 38, 0.52f}, {-26, 13, 0.3f}}, 1.5f, 0.3f},
                {{{-120, 84, 0.08f}, {-14, 62, 0.62f}, {-4, 38, 0.6f}, {2, 14, 0.36f}}, 1.55f, 0.32f},
                {{{-140, 84, 0.08f}, {14, 64, 0.68f}, {26, 38, 0.66f}, {33, 13, 0.36f}}, 1.6f, 0.34f}});
    return barber.finish();
}

// Combed back, into a short tail at the neck.
Shape tied(const Body& body) {
    Barber barber(body);
    comb_back(barber, {180, -4, 0.4f});
    barber.add({{{{-20, 66, 0.4f}, {-4, 52, 0.66f}, {30, 32, 0.58f}, {52, 2, 0.3f}}, 1.3f, 0.3f},
                {{{-24, 66, 0.4f}, {-20, 52, 0.6f}, {-36, 32, 0.52f}, {-46, 10, 0.3f}}, 1.1f, 0.26f}});
    // The combed locks end between -4 and -12 degrees up, so the knot sits in their midst.
    Vec3 knot = barber.on_head({180, -8, 0.5f});
    barber.add(ball(0.55f, 2).scale({1, 0.85f, 0.9f}).move(knot));
    for (float side : {-0.5f, 0.f, 0.5f}) {
        std::vector<Vec3> line{knot + Vec3{side * 0.3f, -0.1f, -0.2f}, knot + Vec3{side, -0.7f, -0.75f},
                               knot + Vec3{side * 1.5f, -1.7f, -0.7f}};
        // This middle lies in front of the tail, so the rounded side of the strands faces
        // backwards.
        barber.add(Barber::strand(curve(line, 4), 0.75f, 0.24f, knot + Vec3{0, -1, 0.6f}));
    }
    return barber.finish();
}

// Like a mushroom: as long all around.
Shape bowl(const Body& body) {
    Barber barber(body);
    barber.cap({{0, -18}, {0.25f, -10}, {0.34f, 12}, {0.5f, 26}, {0.66f, 12}, {0.75f, -10}});
    std::vector<Lock> locks;
    for (int i = 0; i < 13; ++i) {
        float around = 360 * float(i) / 13 + 4, front = 0.5f + 0.5f * std::cos(radians(around));
        // The cube keeps the shorter hair to the face: straight ahead a strand ends near 11, but a
        // quarter of the way around front is 0.5, its cube 0.125, and the end is already at -16.1.
        float end = mix(-20.f, 11.f, front * front * front);
        locks.push_back(
            {{{around - 25, 82, 0.08f}, {around - 8, 54, 0.6f}, {around, 26, 0.62f}, {around + 3, end, 0.36f}},
             mix(1.7f, 1.5f, front),
             0.34f});
    }
    barber.add(locks);
    return barber.finish();
}

// Stands off in all directions, but not upwards: there a hat may come.
Shape wild(const Body& body) {
    Barber barber(body);
    barber.cap({{0, -30}, {0.18f, -24}, {0.26f, 4}, {0.34f, 24}, {0.5f, 34}, {0.66f, 24}, {0.74f, 4}, {0.82f, -24}});
    // Lifts of 1 and more come only at 10 degrees up or lower, and from 44 degrees upwards none
    // exceeds 0.66, so the top stays low.
    barber.add_both({{{{58, 80, 0.08f}, {56, 50, 0.55f}, {60, 26, 0.7f}, {66, 10, 1}}, 1.5f, 0.34f},
                     {{{86, 80, 0.08f}, {84, 44, 0.55f}, {88, 10, 0.65f}, {92, -8, 1.15f}}, 1.6f, 0.34f},
                     {{{104, 60, 0.24f}, {104, 14, 0.5f}, {106, -14, 0.6f}, {104, -34, 1}}, 1.5f, 0.32f},
                     {{{124, 80, 0.08f}, {122, 44, 0.6f}, {126, 10, 0.8f}, {130, -6, 1.4f}}, 1.7f, 0.36f},
                     {{{150, 60, 0.24f}, {148, 12, 0.5f}, {150, -20, 0.6f}, {150, -44, 1}}, 1.6f, 0.32f},
                     {{{160, 80, 0.08f}, {158, 48, 0.65f}, {164, 20, 0.9f}, {168, 6, 1.5f}}, 1.6f, 0.38f}});
    barber.add({{{{180, 60, 0.26f}, {180, 10, 0.5f}, {180, -24, 0.65f}, {180, -46, 1.1f}}, 1.6f, 0.32f},
                {{{60, 82, 0.08f}, {38, 58, 0.6f}, {40, 34, 0.66f}, {44, 8, 0.4f}}, 1.45f, 0.3f},
                {{{-60, 82, 0.08f}, {-36, 58, 0.6f}, {-38, 34, 0.66f}, {-44, 8, 0.4f}}, 1.45f, 0.3f},
                {{{90, 84, 0.08f}, {14, 62, 0.66f}, {12, 40, 0.75f}, {22, 13, 0.42f}}, 1.5f, 0.32f},
                {{{-90, 84, 0.08f}, {-14, 62, 0.66f}, {-14, 40, 0.7f}, {-10, 10, 0.42f}}, 1.5f, 0.32f}});
    return barber.finish();
}

// ---- women

// Ends at the chin.
Shape bob(const Body& body) {
    Barber barber(body);
    barber.cap({{0, -38}, {0.2f, -30}, {0.3f, 10}, {0.38f, 30}, {0.5f, 38}, {0.62f, 30}, {0.7f, 10}, {0.8f, -30}});
    barber.add_both({{{{55, 78, 0.08f}, {62, 46, 0.46f}, {68, 4, 0.45f}, {58, -42, 0.42f}}, 1.8f, 0.3f},
                     {{{88, 78, 0.08f}, {92, 46, 0.5f}, {95, 0, 0.5f}, {86, -48, 0.58f}}, 1.95f, 0.34f},
                     {{{122, 78, 0.08f}, {125, 46, 0.52f}, {127, 0, 0.5f}, {120, -50, 0.68f}}, 2.05f, 0.34f},
                     {{{158, 78, 0.08f}, {160, 46, 0.52f}, {162, 0, 0.5f}, {158, -50, 0.7f}}, 2.1f, 0.34f}});
    barber.add({{{{40, 80, 0.08f}, {44, 54, 0.5f}, {46, 32, 0.45f}, {45, 5, 0.28f}}, 1.45f, 0.27f},
                {{{-30, 80, 0.08f}, {-38, 54, 0.5f}, {-43, 32, 0.45f}, {-45, 5, 0.28f}}, 1.45f, 0.27f},
                {{{50, 84, 0.08f}, {26, 58, 0.55f}, {24, 36, 0.5f}, {23, 11, 0.32f}}, 1.45f, 0.3f},
                {{{-40, 84, 0.08f}, {-14, 58, 0.55f}, {-20, 36, 0.5f}, {-24, 11, 0.32f}}, 1.45f, 0.3f},
                {{{70, 85, 0.08f}, {8, 60, 0.6f}, {3, 38, 0.55f}, {-1, 13, 0.36f}}, 1.45f, 0.32f}});
    return barber.finish();
}

// Uses one barber for the combed hair and one for the tail, because only the tail is hung as
// cloth. They are joined at the very end.
Shape ponytail(const Body& body) {
    Barber barber(body);
    comb_back(barber, {180, 14, 0.4f});
    barber.add({{{{28, 62, 0.4f}, {30, 48, 0.6f}, {44, 26, 0.5f}, {57, -8, 0.28f}}, 1.25f, 0.28f},
                {{{16, 62, 0.4f}, {-6, 50, 0.65f}, {-34, 30, 0.56f}, {-55, -2, 0.3f}}, 1.45f, 0.3f},
                {{{20, 62, 0.4f}, {4, 50, 0.65f}, {-10, 32, 0.56f}, {-22, 12, 0.34f}}, 1.2f, 0.28f}});
    Shape shape = barber.finish();

    Barber tail(body);
    std::vector<Vec3> middle{{0, 15.4f, -2.1f}, {0, 15.3f, -3}, {0, 13.6f, -3.7f}, {0, 11.8f, -3.5f}, {0, 10.2f, -3}};
    for (float side : {-0.55f, 0.55f, 0.f}) {
        std::vector<Vec3> line = middle;
        // Index 0 is left out, so the strands share their root and spread below it. The middle one
        // goes 0.5 lower and ends at 9.7, where the outer two end at 10.2.
        for (size_t i = 1; i < line.size(); ++i) {
            line[i].x = side * (i == 4 ? 1.1f : 1);
            line[i].y += side == 0 ? -0.5f : 0.f;
            line[i].z += side == 0 ? -0.25f : 0.f;
        }
        tail.add(Barber::strand(curve(line, 7), 1.3f, 0.42f, {0, 12.5f, -2.2f}));
    }
    tail.add(ring(0.42f, 0.2f, 10, 5).turn({70, 0, 0}).move({0, 15.35f, -2.5f}));
    Shape hanging = tail.finish();
    hang(hanging, body, Cloth::PONYTAIL);
    return shape.add(hanging);
}

// Parted in the middle, with a thick braid on both sides.
Shape braids(const Body& body) {
    Barber barber(body);
    barber.cap({{0, -40}, {0.2f, -30}, {0.28f, 6}, {0.38f, 26}, {0.5f, 46}, {0.62f, 26}, {0.72f, 6}, {0.8f, -30}});
    barber.add_both({{{{8, 84, 0.08f}, {10, 56, 0.5f}, {32, 30, 0.46f}, {56, 0, 0.3f}}, 1.5f, 0.3f},
                     {{{30, 84, 0.08f}, {44, 56, 0.5f}, {64, 26, 0.46f}, {76, -18, 0.36f}}, 1.6f, 0.3f},
                     {{{70, 84, 0.08f}, {80, 52, 0.5f}, {90, 18, 0.46f}, {96, -26, 0.4f}}, 1.7f, 0.3f},
                     {{{110, 84, 0.08f}, {114, 52, 0.5f}, {116, 16, 0.46f}, {108, -30, 0.4f}}, 1.8f, 0.3f},
                     {{{160, 84, 0.08f}, {154, 52, 0.5f}, {146, 10, 0.46f}, {122, -34, 0.4f}}, 1.9f, 0.3f}});
    Shape shape = barber.finish();

    Barber tails(body);
    constexpr int KNOTS = 4;
    for (int i = 0; i < KNOTS; ++i) {
        // along stops at 0.75, so the sizes are 0.62, 0.58, 0.54 and 0.5. The last ball sits at a
        // height of 11.08, and the tuft starts inside it at 10.8.
        float along = float(i) / KNOTS, size = 0.62f - 0.16f * along;
        Vec3 at = mix(Vec3{2.25f, 13.1f, -0.75f}, Vec3{2.9f, 10.4f, -0.45f}, along);
        tails.add(ball(size, 2).scale({1, 0.95f, 0.9f}).move(at));
    }
    std::vector<Vec3> tuft{{2.85f, 10.8f, -0.5f}, {2.95f, 10.1f, -0.45f}, {2.9f, 9.2f, -0.35f}};
    tails.add(Barber::strand(curve(tuft, 3), 0.8f, 0.35f, {2, 10, -0.4f}));
    Shape hanging = tails.finish();
    for (Point& point : hanging.points) {
        // finish() has darkened these low points, so this has to follow it. No tone ends up below
        // 0.65.
        point.tone = std::max(point.tone, 0.55f) + 0.1f;
    }
    // Only the left braid was built. Mirroring comes before hang, so that the cloth covers both.
    hanging.mirror();
    hang(hanging, body, Cloth::PIGTAILS);
    return shape.add(hanging);
}

// Falls over the shoulder blades.
Shape flowing(const Body& body) {
    Barber barber(body);
    barber.cap({{0, -38}, {0.2f, -30}, {0.3f, 10}, {0.38f, 30}, {0.5f, 38}, {0.62f, 30}, {0.7f, 10}, {0.8f, -30}});
    barber.add_both({{{{52, 78, 0.08f}, {58, 46, 0.46f}, {66, 4, 0.44f}, {60, -36, 0.34f}}, 1.6f, 0.3f}});
    barber.add({{{{60, 84, 0.08f}, {34, 58, 0.55f}, {36, 34, 0.5f}, {46, 4, 0.3f}}, 1.45f, 0.28f},
                {{{70, 84, 0.08f}, {16, 60, 0.6f}, {12, 38, 0.55f}, {14, 12, 0.34f}}, 1.4f, 0.3f},
                {{{-50, 84, 0.08f}, {-8, 60, 0.6f}, {-12, 38, 0.55f}, {-16, 12, 0.34f}}, 1.4f, 0.3f},
                {{{-60, 84, 0.08f}, {-34, 58, 0.55f}, {-38, 34, 0.5f}, {-46, 4, 0.3f}}, 1.45f, 0.28f}});
    struct Fall {
        float around;
        Vec3 end;
    };
    for (Fall fall : {Fall{90, {2.1f, 10.6f, -1}}, Fall{118, {1.75f, 9.9f, -1.9f}}, Fall{148, {1, 9.3f, -2.3f}},
                      Fall{180, {0, 9, -2.45f}}, Fall{-148, {-1, 9.3f, -2.3f}}, Fall{-118, {-1.75f, 9.9f, -1.9f}},
                      Fall{-90, {-2.1f, 10.6f, -1}}}) {
        Vec3 neck = barber.on_head({fall.around, -16, 0.5f});
        // Three points follow the head and two hang free. The fourth is pushed back by 0.15, so
        // the strand bows outwards on its way down.
        std::vector<Vec3> line{barber.on_head({fall.around, 78, 0.08f}), barber.on_head({fall.around, 40, 0.5f}), neck,
                               mix(neck, fall.end, 0.55f) + Vec3{0, 0, -0.15f}, fall.end};
        barber.add(Barber::strand(curve(line, 7), 2, 0.34f, {0, 13, -0.1f}));
    }
    Shape shape = barber.finish();
    hang(shape, body, Cloth::PONYTAIL);
    // The whole shape was hung, with the part on the head. This gives hair from 13.4 upwards back
    // to the head, half of it at 12.2 and none below 11, so no hard edge forms between the two. It
    // has to come after hang.
    pull(shape, body.bones, "Bip01_Head", [](Vec3 at) { return smooth_step(11, 13.4f, at.y); });
    return shape;
}

}  // namespace

// number must lie between 0 and HAIRS - 1, as it directly picks from the table for the body's sex.
// Reordering a table changes which style a number gives.
Shape hair(const Body& body, int number) {
    using Style = Shape (*)(const Body&);
    constexpr Style MEN[HAIRS] = {tousled, tied, bowl, wild}, WOMEN[HAIRS] = {bob, ponytail, braids, flowing};
    Shape shape = (body.woman() ? WOMEN : MEN)[number](body);
    light(shape, {.reach = 1.5f, .corners = 0.6f, .from_above = 0.15f}, body.shadow);
    return shape;
}

}  // namespace assets
