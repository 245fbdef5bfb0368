// Pupils: a short jacket with big buttons and a round collar, shorts or a pleated skirt, long socks.
#include "assets/kit/forms.h"
#include "assets/people/colors.h"
#include "assets/people/limbs.h"
#include "assets/people/outfits.h"
#include "assets/people/tailor.h"

namespace assets {
namespace {

const Paint JACKET = dye(0), TROUSERS = dye(1), METAL = dye(2);
const Paint WHITE = cloth(color::CLOTH);

Solid jacket_form(const Body& body) {
    Vec3 hips = body.size.hips;
    Solid hem = Solid::egg({0, 7.6f, 0}, {hips.x + 0.42f, 1.7f, hips.z + 0.42f});
    return body.torso.grown(0.24f).blend(hem, 0.5f).blend(body.arms.grown(0.2f), 0.35f);
}

Shape collar(const Body& body, const Solid& jacket) {
    Solid round = Solid::egg({0, 12, 0}, {1.55f, 1.05f, 1.55f});
    Solid opening = Solid::outline({{0, 11.9f}, {-0.3f, 10}, {0.3f, 10}}).within(Solid::behind({}, {0, 0, -1}));
    Solid region = round.cut(opening).cut(round_neck(body, 0.1f));
    return cut_out(jacket.blend(body.neck.grown(0.1f), 0.4f).grown(0.12f), region, 0.5f, 0.1f).paint(WHITE);
}

Shape cuffs(const Body& body) {
    auto turn = [&](float x, float lift) {
        return Turn{.at = body.hand * Vec3{x, 0, 0}, .axis = body.hand.x, .lift = lift};
    };
    Shape cuff = wrap(body.arm, {turn(-0.75f, 0.2f), turn(-0.72f, 0.3f), turn(-0.1f, 0.32f), turn(-0.1f, 0.1f)}, 10);
    return cuff.mirror().paint(WHITE);
}

Shape top(const Body& body) {
    Solid form = jacket_form(body);
    Solid region = above(7.7f).within(up_to_hands(body, -0.4f)).cut(round_neck(body, 0.15f));
    Shape jacket = cut_out(form, region, 0.62f).paint(JACKET);
    jacket.add(collar(body, form)).add(cuffs(body));

    for (float height : {10.4f, 9.4f, 8.4f}) {
        jacket.add(button(on_front(form, {0, height}), {0, 0.1f, 1}, 0.26f, 0.12f).paint(METAL));
    }
    body.flesh->bind(jacket);
    return jacket;
}

Shape shorts(const Body& body) {
    const Measures& m = body.size;
    Solid leg = Solid::limb(body.hip, body.knee, m.thigh_radius + 0.2f, m.knee_radius + 0.34f).mirrored();
    Solid form = body.torso.grown(layer::TROUSERS).blend(leg, 0.3f);
    Shape shape = cut_out(form, above(4.9f).within(below(8.3f)), 0.62f).paint(TROUSERS);
    body.flesh->bind(shape);
    return shape.add(skin_within(body, below(5.4f)));
}

Shape shoes(const Body& body) {
    Vec3 a = body.ankle;
    Solid shoe = Solid::limb({a.x, 0.66f, -0.2f}, {a.x + 0.14f, 0.5f, 1.5f}, 0.76f, 0.66f).within(above(0.02f), 0.25f);
    Shape shape = surface(shoe, {.edge = 0.62f, .finest = 0.8f, .symmetric = false}).paint(cloth(color::DARK_WOOD));
    shape.paint(cloth(color::STRAW), below(0.3f)).mirror();
    Shape sock = wrap(body.leg,
                      {{.at = {a.x, 0.7f, -0.15f}, .lift = 0.1f},
                       {.at = {a.x - 0.02f, 1.7f, -0.1f}, .lift = layer::SOCKS},
                       {.at = {a.x - 0.04f, 2.5f, -0.05f}, .lift = layer::SOCKS},
                       {.at = {a.x - 0.05f, 2.9f, 0}, .lift = 0.12f},
                       {.at = {a.x - 0.05f, 3.25f, 0}, .lift = 0.12f},
                       {.at = {a.x - 0.05f, 3.25f, 0}, .lift = 0}},
                      10);
    shape.add(sock.mirror().paint(WHITE));
    body.flesh->bind(shape);
    return shape;
}

}  // namespace

Outfit school(const Body& body) { return {.body = top(body), .leg = shorts(body), .hand = {}, .foot = shoes(body)}; }

}  // namespace assets
