// Scouts: a short cape with its hood down, pouches, tall boots.
#include "assets/kit/blends.h"
#include "assets/kit/forms.h"
#include "assets/people/colors.h"
#include "assets/people/limbs.h"
#include "assets/people/outfits.h"
#include "assets/people/skeletons.h"
#include "assets/people/tailor.h"

namespace assets {
namespace {

const Paint CAPE = dye(0), TUNIC = dye(1), METAL = dye(2);
const Paint LEATHER = cloth(color::WOOD), DARK = cloth(color::DARK_WOOD);
const Paint TROUSERS = cloth("#8d7a63"_color);

// Reaches to 0.45 before the hands and down to 6.7, where the belt and the trousers overlap it.
Shape tunic(const Body& body) {
    Solid form = shirt_form(body, 6.7f);
    Solid region = above(6.7f).within(up_to_hands(body, -0.45f)).cut(round_neck(body, 0.1f));
    Shape shape = cut_out(form, region, 0.78f);
    // The lower border at 6.7 lies within this region and is turned in.
    hem(shape, below(8)).paint(TUNIC);
    // Should an arm be faster than the cape, nobody sees it.
    Solid sleeves = Solid::block({7.3f, 10, 0}, {10, 10, 10}).mirrored();
    // The plane is slanted: it covers from 9.4 up at z = -1, but only from 10.6 up at z = 1, as
    // the cape is longer behind.
    Solid covered = Solid::behind({0, 10, 0}, {0, -1, 0.6f}).blend(sleeves);
    // The paint of the cape ends 2.9 before the hands, while the sleeves go on to 0.45.
    return shape.paint(CAPE, covered.within(up_to_hands(body, -2.9f)));
}

Shape belt(const Body& body) {
    auto turn = [](float height, float lift) { return Turn{.at = {0, height, 0}, .lift = lift}; };
    // Pairs of turns at almost the same height make the steep rims: from 8.1 to 8.12 the belt
    // rises from 0.3 to 0.5.
    Shape belt = wrap(body.torso, {turn(8.1f, 0.3f), turn(8.12f, 0.5f), turn(8.6f, 0.48f), turn(8.62f, 0.25f)}, 16);
    belt.paint(DARK);
    Vec3 front = on_front(body.torso, {0, 8.36f}, 0.5f);
    belt.add(box({0.7f, 0.62f, 0.14f}, 0.06f).move(front).paint(METAL));
    for (float angle : {58.f, -62.f}) {
        Vec3 out = direction(angle, 0), at = meet(body.torso, Vec3{0, 8, 0} + out * 5, -out) + out * 0.66f;
        Shape pouch = box({0.95f, 0.95f, 0.5f}, 0.16f).paint(LEATHER);
        pouch.add(box({1, 0.42f, 0.56f}, 0.12f).move({0, 0.34f, 0.02f}).paint(DARK));
        pouch.add(button({0, 0.2f, 0.3f}, {0, 0, 1}, 0.12f, 0.06f, 6).paint(METAL));
        // A pouch is built looking ahead, so it is turned first and then moved to its place on the
        // belt.
        belt.add(pouch.turn({0, angle, 0}).move(at));
    }
    return belt;
}

// Longer behind than in front. Lies on the upper arms and goes with them; only the back hangs free.
Shape cape(const Body& body) {
    // Torso, sleeves and neck melt into each other, so that the cape spans the hollows between
    // them. It starts from the arms with their sleeves on, or these would come through.
    Solid under =
        body.torso.grown(0.25f).blend(body.arms.grown(layer::SLEEVES + 0.03f), 0.6f).blend(body.neck.grown(0.1f), 0.4f);
    Shape shape = drape(under, {0, 10.6f, 0}, 20, 6, [](float around, float along) {
        float behind = 0.5f - 0.5f * std::cos(radians(around));
        // Both sides count alike. Up to 80 degrees from the front the cape ends 4 degrees above
        // level, from 150 on 44 below; at 115 it is halfway, at -20.
        float low = mix(4.f, -44.f, smooth_step(80, 150, std::min(around, 360 - around)));
        // Stands off more towards its lower border: from 0.16 at the top to 0.71 behind and about
        // 0.35 in front.
        float lift = 0.16f + 0.55f * along * along * mix(0.35f, 1.f, behind);
        return Spot{mix(64.f, low, along), lift};
    });
    // A lifted arm shows its inside.
    shape.thicken(0.12f).paint(CAPE);
    // A copy with the same points in the same order, bound to the chains of the cape instead of
    // the body. Below they are mixed point by point, so no points may be added or dropped until
    // then.
    Shape hanging = shape;
    hang(hanging, body, Cloth::CAPE);
    body.bind(shape);
    leave_forearms(shape, body);
    for (size_t i = 0; i < shape.points.size(); ++i) {
        Point& point = shape.points[i];
        // A product, so one zero is enough to keep a point on the body. At height 9, z = -1 and x
        // = 0.5 it is 1, and the point hangs free; from 10.9 up, from z = 0.2 forwards or from 1.8
        // sideways it is 0.
        float free = smooth_step(10.9f, 9.2f, point.at.y) * smooth_step(0.2f, -0.6f, point.at.z) *
                     smooth_step(1.8f, 1, std::abs(point.at.x));
        point.weights = mix(point.weights, hanging.points[i].weights, free);
    }
    return shape;
}

// Lies around the neck, open in front, and falls down behind.
Shape hood(const Body& body) {
    std::vector<std::vector<Vec3>> rings;
    constexpr int AROUND = 14, SECTION = 7;
    // One ring more than there are steps, as the hood does not close: it goes from 32 to 328
    // degrees, and ring 7 is right behind at 180.
    for (int i = 0; i <= AROUND; ++i) {
        float angle = 32 + (360 - 64) * float(i) / AROUND, behind = 0.5f - 0.5f * std::cos(radians(angle));
        Vec3 out = direction(angle, 0), middle = out * mix(1.05f, 1.25f, behind);
        middle += Vec3{0, mix(11.75f, 12.05f, behind), -0.35f};
        // Squared, so that the fall grows late: halfway round to the back it is about 0.49, at the
        // back itself 1.05.
        float thick = mix(0.24f, 0.52f, behind), fall = mix(0.3f, 1.05f, behind * behind);
        auto& ring = rings.emplace_back();
        for (int k = 0; k < SECTION; ++k) {
            float turn = -TAU * float(k) / SECTION;
            // The lower half of the section hangs by `fall`, the upper half is round.
            float drop = std::sin(turn) < 0 ? fall : thick;
            ring.push_back(middle + out * (std::cos(turn) * thick) + Vec3{0, std::sin(turn) * drop, 0});
        }
    }
    Shape shape = loft(rings).crease(180).paint(CAPE);
    bind(shape, body.bones, "Bip01_Spine2");
    // Up to 0.4 of the upper rim goes with the neck; below 11.4 the hood stays on the chest.
    pull(shape, body.bones, "Bip01_Neck", [](Vec3 at) { return 0.4f * smooth_step(11.4f, 12.3f, at.y); });
    return shape;
}

Shape top(const Body& body) {
    Shape shape = tunic(body).add(belt(body));
    // Before the cape and the hood are added, as these bring bindings of their own that must not
    // be replaced.
    body.bind(shape);
    // Faces up to here are those of the tunic and the belt; what is added later comes after them.
    size_t below = shape.faces.size();
    shape.add(cape(body)).add(hood(body));
    Shape clasp = button(on_front(body.torso, {0, 11.5f}, 0.56f), {0, 0.2f, 1}, 0.32f, 0.14f).paint(METAL);
    bind(clasp, body.bones, "Bip01_Spine2");
    finish(body, shape.add(clasp));
    for (size_t i = 0; i < below; ++i) {
        Face& face = shape.faces[i];
        for (Corner& corner : face.corners) {
            // After finish(), so that this light stays. The parts of the tunic that pass for the
            // cape get one even light, whatever shade lies under it.
            corner.light = face.paint == CAPE ? 0.93f : corner.light;
        }
    }
    return shape;
}

Shape trousers(const Body& body) {
    Solid form = body.torso.grown(layer::TROUSERS).blend(body.legs.grown(0.12f), 0.3f);
    // Goes up to 8.3, under the tunic, which starts at 6.7, and down to 1.2, inside the boots, so
    // no gap opens when the body bends.
    Shape shape = cut_out(form, above(1.2f).within(below(8.3f)), 0.75f).paint(TROUSERS);
    body.bind(shape);
    return finish(body, shape);
}

Shape boots(const Body& body) {
    auto turn = [&](float height, float lift) {
        // Height 1 is the ankle and 4.2 the knee; 2.6 lies in the middle. The turns follow the
        // slant of the leg this way.
        return Turn{.at = mix(body.ankle, body.knee, (height - 1) / 3.2f), .lift = lift};
    };
    // Only one leg is wrapped; the other is its mirror image, made once the cuff is on.
    Shape shaft =
        wrap(body.leg, {turn(0.9f, layer::BOOTS), turn(1.9f, layer::BOOTS), turn(2.9f, layer::BOOTS - 0.04f)}, 10);
    shaft.paint(LEATHER);
    Shape cuff = wrap(body.leg, {turn(2.8f, 0.2f), turn(2.82f, 0.42f), turn(3.6f, 0.46f), turn(3.62f, 0.1f)}, 10);
    // Each on its own side: what reaches across would hang on the other leg.
    shaft.add(cuff.paint(DARK)).form([](Vec3 p) { return Vec3{std::max(p.x, 0.06f), p.y, p.z}; }).mirror();
    body.bind(shaft);
    return shoes(body, {LEATHER, DARK, 0}).add(finish(body, shaft));
}

}  // namespace

Outfit trail(const Body& body) {
    return {.body = top(body), .leg = trousers(body), .hand = hands(body, Glove{LEATHER, 1.15f}), .foot = boots(body)};
}

}  // namespace assets
