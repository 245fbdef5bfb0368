// Pupils: a short jacket with big buttons and a round collar, shorts or a pleated skirt, long socks.
#include "assets/kit/forms.h"
#include "assets/people/colors.h"
#include "assets/people/limbs.h"
#include "assets/people/outfits.h"
#include "assets/people/skeletons.h"
#include "assets/people/tailor.h"

namespace assets {
namespace {

// TROUSERS also colours the skirt and the bow, so a change of dye(1) shows in three places.
const Paint JACKET = dye(0), TROUSERS = dye(1), METAL = dye(2);
const Paint WHITE = cloth(color::CLOTH);

// Lies on the shoulders, open in front.
Shape collar(const Body& body, const Solid& jacket) {
    Solid under = jacket.blend(body.neck.grown(0.06f), 0.3f);
    // The front lies at 0 degrees, and angles past 180 count backwards: 358 becomes -2 and is
    // open, 355 becomes -5 and is not. The 4 steps along need exactly the 5 spots below, as along
    // * 4 rounds to an index of 0 to 4.
    Shape collar = drape(under, {0, 10.9f, 0}, 18, 4, [](float around, float along) {
        float open = std::abs(around > 180 ? around - 360 : around) < 5 ? 1.f : 0.f;
        constexpr std::array<Spot, 5> SPOTS{{{60, 0.08f}, {52, 0.16f}, {38, 0.17f}, {26, 0.16f}, {26, -0.05f}}};
        Spot spot = SPOTS[size_t(std::lround(along * 4))];
        // Only in the opening does the edge climb, and more the further down it is: halfway 38
        // becomes 47, at the end 26 becomes 56. That leaves the gap between the two halves.
        return Spot{mix(spot.up, 56.f, open * along), spot.lift};
    });
    return collar.paint(WHITE);
}

Shape cuffs(const Body& body) {
    auto turn = [&](float x, float lift) {
        return Turn{.at = body.hand * Vec3{x, 0, 0}, .axis = body.hand.x, .lift = lift};
    };
    // The last two turns share one place and differ only in lift, which closes the rim of the cuff
    // towards the arm.
    Shape cuff = wrap(body.arm, {turn(-0.75f, 0.24f), turn(-0.72f, 0.36f), turn(-0.1f, 0.38f), turn(-0.1f, 0.05f)}, 9);
    return cuff.mirror().paint(WHITE);
}

Shape bow(const Solid& jacket) {
    Vec3 knot = on_front(jacket, {0, 11.35f}, 0.2f);
    // Narrows the loop at its inner end while it still lies around the origin: the height is
    // scaled by 0.45 at x = -0.5 and by 1.2 at x = 0.5. The move by 0.5 then brings the narrow end
    // to the knot.
    Shape loop = ball(1, 2).scale({0.52f, 0.3f, 0.16f}).form([](Vec3 p) {
        return Vec3{p.x, p.y * (0.45f + std::abs(p.x + 0.5f) * 0.75f), p.z};
    });
    Shape bow = loop.turn({0, 14, -8}).move(knot + Vec3{0.5f, -0.02f, -0.06f});
    for (float side : {0.16f}) {
        std::vector<Vec3> end{knot, knot + Vec3{side, -0.45f, 0}, knot + Vec3{side * 2.4f, -1, 0.02f}};
        bow.add(ribbon(end, {0.16f, 0.34f, 0.42f}, {0, 0, 1}, 1));
    }
    // Makes the second loop and the second end. The knot lies in the middle, so it is added only
    // afterwards.
    bow.mirror();
    return bow.add(ball(0.2f, 2).move(knot + Vec3{0, 0, 0.05f})).paint(TROUSERS);
}

Shape top(const Body& body) {
    Solid form = shirt_form(body, 7.7f);
    Solid region = above(7.7f).within(up_to_hands(body, -0.4f)).cut(round_neck(body, 0.15f));
    Shape jacket = cut_out(form, region, 0.78f);
    hem(jacket, below(8)).paint(JACKET);
    jacket.add(collar(body, form)).add(cuffs(body)).add(bow(form));
    for (float height : {10.f, 9.1f, 8.2f}) {
        jacket.add(button(on_front(form, {0, height}), {0, 0.1f, 1}, 0.26f, 0.12f).paint(METAL));
    }
    // Binds once everything is on, so that collar, cuffs, bow and buttons get their weights
    // together with the jacket.
    body.bind(jacket);
    return finish(body, jacket);
}

// Stands off below; each pleat is a fold outwards and one inwards. The first rings are its lining.
Shape skirt(const Body& body) {
    constexpr int PLEATS = 14;
    std::vector<std::vector<Vec3>> rings;
    struct Ring {
        float height, wide, deep, fold;
    };
    // The rings run down the inside, turn at the hem between 4.75 and 4.7, and climb again
    // outside. The folds are deepest at the hem, 0.14, and fade to nothing at the waist.
    for (Ring ring : {Ring{7.8f, 1.6f, 1.25f, 0}, Ring{6.3f, 2, 1.7f, 0}, Ring{4.75f, 2.3f, 2.05f, 0},
                      Ring{4.7f, 2.5f, 2.25f, 0.14f}, Ring{6.3f, 2.15f, 1.85f, 0.1f}, Ring{7.6f, 1.85f, 1.48f, 0.05f},
                      Ring{8.35f, 1.52f, 1.15f, 0}}) {
        auto& points = rings.emplace_back();
        for (int i = 0; i < 2 * PLEATS; ++i) {
            // Even points go out and odd ones in: a fold of 0.14 gives factors of 1.07 and 0.93.
            float angle = TAU * float(i) / (2 * PLEATS), out = 1 + ring.fold * (i % 2 == 0 ? 0.5f : -0.5f);
            points.push_back({std::sin(angle) * ring.wide * out, ring.height, std::cos(angle) * ring.deep * out});
        }
    }
    Shape skirt = loft(rings, false).crease(30).paint(TROUSERS);
    hang(skirt, body, Cloth::SKIRT);
    finish(body, skirt);
    // Lightens the outer folds and darkens the inner ones. Even and odd match the folds in all
    // rings only because a ring has an even number of points, 28, and as long as the points keep
    // the order of the rings.
    for (size_t i = 0; i < skirt.points.size(); ++i) {
        skirt.points[i].tone += i % 2 == 0 ? 0.3f : -0.45f;
    }
    // The legs come last, so neither the weights of the cloth nor the tones of the folds reach
    // them.
    return skirt.add(legs_below(body, TROUSERS, 5.2f));
}

Shape socks(const Body& body) {
    auto turn = [&](float height, float lift) {
        // Height 1 stands for the ankle and 4.2 for the knee, so 2.6 is halfway whatever the
        // length of the leg.
        return Turn{.at = mix(body.ankle, body.knee, (height - 1) / 3.2f), .lift = lift};
    };
    Shape sock = wrap(body.leg,
                      {turn(0.7f, 0.1f), turn(1.7f, layer::SOCKS), turn(2.6f, layer::SOCKS), turn(2.75f, 0.13f),
                       turn(3.2f, 0.13f), turn(3.2f, 0)},
                      9);
    sock.mirror().paint(WHITE);
    body.bind(sock);
    return finish(body, sock);
}

}  // namespace

Outfit school(const Body& body) {
    return {.body = top(body),
            .leg = body.woman() ? skirt(body) : shorts(body, TROUSERS),
            .hand = {},
            .foot = shoes(body, {cloth(color::DARK_WOOD), cloth(color::STRAW)}).add(socks(body))};
}

}  // namespace assets
