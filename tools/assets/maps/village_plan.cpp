/*
 * Works out the lie of the land from formulas and a few tables: for a given point it tells the
 * height of the ground, the distance to water and paths, and what covers it. The constructor
 * builds river and paths and hands height() to the land. height() shapes the ground in layers,
 * hills first and then gate, shrine, water, falls and fields, where a later layer overrides an
 * earlier one. cover() reads the slope back from the land and blends a tint out of distances and
 * noise. Distances to water and fields are signed: negative means inside.
 */
#include "assets/maps/village_plan.h"

namespace maps {
namespace {

constexpr float RIM = 1040;

// Round the middle, square further out, like the map.
float from_middle(Vec2 at) {
    // The point (1000, 0) gives 1000 and the corner (1000, 1000) only 1122, where a circle would
    // give 1414. The power is even, so the sign drops out.
    auto power = [](float v) { return v * v * v * v * v * v; };
    return std::pow(power(at.x / 1000) + power(at.y / 1000), 1.f / 6) * 1000;
}

// Brings the land to a height within a radius.
float levelled(float height, float to, float far, float radius, float soft) {
    // Fully level within radius, untouched from radius + soft on. The gate uses 62 and 70: level
    // up to 62, half way at 97, the land's own height from 132.
    return mix(to, height, smooth_step(radius, radius + soft, far));
}

// Where somebody lives, in data/crowpos.json.
constexpr Vec2 TAKEN[] = {{520, -60},  {565, -20},  {590, -95},  {610, 30},   {640, -50},  {545, -140}, {600, -170},
                          {660, -120}, {500, 120},  {530, 190},  {520, 330},  {560, 390},  {600, 300},  {630, 360},
                          {575, 440},  {655, 420},  {540, 270},  {760, 380},  {810, 440},  {850, 370},  {890, 430},
                          {830, 490},  {780, 320},  {760, -110}, {820, -60},  {800, -180}, {870, -130}, {900, -40},
                          {850, 40},   {700, -470}, {730, -560}, {800, -620}, {900, -590}, {960, -500}, {930, -400},
                          {0, 130},    {125, 95},   {135, -38},  {90, -138},  {-52, -155}, {62, 50},    {-450, -495},
                          {-72, 95},   {382, 28},   {-150, 48},  {262, -128}, {-80, 142}};

// Where nothing tall shall hide what stands there.
constexpr struct {
    // In map coordinates, while TAKEN holds raw pairs that is_taken() and bare() convert with
    // plan() on use.
    Vec2 at;
    float radius;
} VIEWS[] = {{plan(400, 0), 75},      {plan(-705, 120), 95},   {plan(900, 950), 120}, {plan(300, -180), 95},
             {plan(130, -440), 80},   {plan(200, -440), 90},   {plan(-345, 268), 60}, {plan(-440, -490), 60},
             {plan(-430, 30), 75},    {plan(0, 130), 60},      {plan(420, 620), 50},  {VillagePlan::KAPOK, 62},
             {VillagePlan::MINE, 62}, {VillagePlan::COOP, 48}, {plan(505, -145), 85}};

// The order counts, since add_look_out() picks index 6. Where a path branches off at another's
// point, such as plan(620, 110), the point is written twice and both must move together.
std::vector<Way> village_paths() {
    auto path = [](std::initializer_list<Vec2> through, std::vector<float> widths) {
        return Way(through, std::move(widths));
    };
    return {
        path({plan(70, 0), plan(150, 8), plan(260, -8), plan(400, 0), plan(510, 30), plan(620, 110), plan(700, 260),
              plan(720, 430), plan(800, 620), plan(880, 780), plan(900, 970)},
             {22, 20, 20, 18, 18, 20}),
        path({plan(-70, 0), plan(-160, -8), plan(-290, 10), plan(-380, 30), plan(-480, 30), plan(-560, 52),
              plan(-620, 100), plan(-680, 90), plan(-720, 108)},
             {22, 20, 20, 16, 14}),
        path({plan(0, -70), plan(18, -150), plan(20, -230), plan(-12, -280), plan(15, -350), plan(60, -420),
              plan(150, -436), plan(250, -420)},
             {22, 20, 18, 16}),
        path({plan(0, 70), plan(2, 110), plan(0, 165)}, {24, 24}),
        path(
            {plan(-12, -255), plan(-120, -222), plan(-250, -200), plan(-350, -300), plan(-400, -420), plan(-455, -505)},
            {16, 18, 16}),
        path({plan(620, 110), plan(670, -20), plan(730, -160), plan(820, -280), plan(830, -355)}, {18, 16}),
        path({plan(40, 66), plan(95, 150), plan(100, 260), plan(85, 380), plan(150, 520), plan(250, 590),
              plan(350, 640), plan(415, 640)},
             {18, 16, 16, 18}),
        path({plan(60, 45), plan(110, 80), plan(132, 108)}, {18, 20}),
        path({plan(-62, 40), plan(-110, 52), plan(-165, 55)}, {18, 18}),
        path({plan(-48, 58), plan(-72, 110), plan(-95, 160)}, {16, 18}),
        path({plan(-88, 150), plan(-170, 215), plan(-260, 255), plan(-318, 268)}, {14, 14}),
        path({plan(74, -20), plan(120, -36), plan(150, -40)}, {16, 20}),
        path({plan(14, -140), plan(60, -138), plan(100, -150)}, {14, 20}),
        path({plan(14, -145), plan(-30, -158), plan(-60, -172)}, {14, 22}),
        path({plan(-74, -30), plan(-120, -80), plan(-152, -94)}, {14, 16}),
        path({plan(180, -4), plan(215, -70), plan(258, -125)}, {14, 16}),
    };
}

float base_height(Vec2 at) {
    float east = at.x, far = from_middle(at);
    float wild = smooth_step(230, 420, far);
    float height = wild * (3.5f * noise(at / 170, 1) + 1.5f);
    // The meadow lies higher the further one goes.
    height += smooth_step(470, 980, east) * (9 + 9 * noise(at / 330, 2) + 5 * smooth_step(0, -900, at.y));
    return std::max(height, -1.f);
}

// From 0 to 1 where cotton grows in hoed earth.
float cotton_soil(Vec2 at) {
    Vec2 first = VillagePlan::cotton_row(0), last = VillagePlan::cotton_row(VillagePlan::COTTON_ROWS - 1);
    float inside = smooth_step(VillagePlan::COTTON_HALF + 9, VillagePlan::COTTON_HALF, std::abs(at.x - first.x)) *
                   smooth_step(first.y - 9, first.y - 2, at.y) * smooth_step(last.y + 9, last.y + 2, at.y);
    // Counts in rows, so the distance to the nearest whole number is 0 on a row and 0.5 between
    // two; 0.3 gives about half soil. Needs at least two rows, or it divides by zero.
    float rows = float(VillagePlan::COTTON_ROWS - 1), row = (at.y - first.y) / (last.y - first.y) * rows;
    return inside * smooth_step(0.38f, 0.22f, std::abs(row - std::round(row)) + 0.08f * noise(at / 9, 55));
}

// From the border of a field; negative on it.
float off_field(const VillagePlan::Field& field, Vec2 at) {
    // Beyond a corner this becomes the straight distance: 3 past one side and 4 past the other
    // give 5. Inside, the nearer border counts, so 10 and 20 away from the borders give -10.
    Vec2 off{std::abs(at.x - field.middle.x) - field.half.x, std::abs(at.y - field.middle.y) - field.half.y};
    return std::max(off.x, off.y) > 0 ? length(Vec2{std::max(off.x, 0.f), std::max(off.y, 0.f)})
                                      : std::max(off.x, off.y);
}

}  // namespace

// height() reads river through off_water(), so river must be ready before land asks for heights.
// Members are built in the order the class declares them, whatever this list says.
VillagePlan::VillagePlan()
    : river({plan(-250, 1290), plan(-285, 1000), plan(-330, 800), plan(-390, 450), plan(-405, 200), plan(-430, 0),
             plan(-500, -250), plan(-600, -480)},
            {44, 54, 60, 60, 60, 60, 70, 90}),
      paths(village_paths()),
      land(REACH, [this](Vec2 at) { return height(at); }) {}

float VillagePlan::rim(Vec2 at) {
    float far = from_middle(at) + 45 * clouds(at / 260, 3, 3);
    float rise = smooth_step(RIM, RIM + 140, far);
    // Falls again at the very end, so that one sees crests and not what lies behind.
    float edge = std::max(std::abs(at.x), std::abs(at.y));
    return rise * (110 + 75 * noise(at / 240, 4)) * (1 - 0.6f * smooth_step(1190, 1280, edge));
}

float VillagePlan::off_water(Vec2 at) const {
    float wobble = 9 * noise(at / 60, 7);
    float lake = distance(at, LAKE) - LAKE_RADIUS + 2 * wobble;
    float pond = distance(at, POND) - POND_RADIUS + wobble;
    // The second term cuts the river off at the falls: 10 beyond them it is at least 10, even in
    // midstream, so height() digs no river bed there and leaves that to the falls.
    float in_river = std::max(river.beyond(at, 150) + 0.3f * wobble, FALLS - at.y);
    return std::min({in_river, lake, pond});
}

float VillagePlan::off_paths(Vec2 at) const {
    float nearest = 1e9f;
    for (const Way& path : paths) {
        nearest = std::min(nearest, path.beyond(at, 60));
    }
    return nearest;
}

float VillagePlan::falls_height(float up) {
    float height = RIVER_SURFACE;
    for (float step : {0.f, 34.f, 66.f}) {
        // Each step climbs 25 within 9 and then slopes gently: 50 up passes two steps and stands
        // 25 + 3 + 25 + 0.96, so 53.96 above the river. At 0 or below it is the river's surface.
        height += 25 * smooth_step(step, step + 9, up) + 0.06f * std::max(0.f, up - step);
    }
    return height;
}

bool VillagePlan::is_taken(Vec2 at, float room) const {
    // Small things, with a room of 6 or less, may stand in a view; only larger ones are refused
    // there.
    if (room > 6 && std::any_of(std::begin(VIEWS), std::end(VIEWS),
                                [&](auto& view) { return distance(view.at, at) < view.radius; })) {
        return true;
    }
    return std::any_of(std::begin(TAKEN), std::end(TAKEN), [&](Vec2 p) { return distance(plan(p.x, p.y), at) < room; });
}

float VillagePlan::height(Vec2 at) const {
    float height = base_height(at);
    float shrine = distance(at, SHRINE);
    height += 30 * (1 - smooth_step(40, 210, shrine));
    height += 24 * (1 - smooth_step(35, 200, distance(at, LOOK_OUT)));
    height += 9 * (1 - smooth_step(25, 120, distance(at, BOULDERS))) * (1 + 0.4f * noise(at / 30, 8));
    height += rim(at);
    // After rim() and the hills, so that none of them can lift the level ground around gate and
    // shrine.
    height = levelled(height, 20, distance(at, GATE), 62, 70);
    height = levelled(height, 30, shrine, 34, 30);

    // Banks, and a bed that is deep enough to look dark.
    float shore = off_water(at);
    // off_water() does not say which water is nearest, so the pond is told by distance; river and
    // lake share one surface.
    bool in_pond = distance(at, POND) < POND_RADIUS + 60;
    float surface = in_pond ? POND_SURFACE : RIVER_SURFACE;
    if (shore < 70) {
        float bank = in_pond ? 40 : 26;
        // Under water the ground sinks by up to 8, reached 26 in from the shore; 13 in, it is 4.
        // On land the bank climbs to the height worked out so far.
        height =
            shore < 0 ? surface - 8 * smooth_step(0, -26, shore) : mix(surface, height, smooth_step(-4, bank, shore));
    }
    if (float up = FALLS - at.y; up > -12) {
        float beside = std::abs(river.nearest(at).beside);
        // Whichever asks for more land wins: the falls' bed holds fully within 14 of the river's
        // middle and fades by 34, and it also fades between 6 and 12 in front of the falls.
        height = mix(falls_height(up) - 2.5f, height, std::max(smooth_step(14, 34, beside), smooth_step(-6, -12, up)));
    }
    for (const Field& field : FIELDS) {
        if (float off = off_field(field, at); off < 14) {
            // A dam keeps the water in.
            float dam = off < 0 ? 1.6f * smooth_step(-5, -1, off) - 1 : 0.6f;
            // The bed lies 1 below the field's height, climbs to 0.6 above it just before the
            // border, and gives way to the land between 2 and 13 outside. This runs last, so no
            // other layer can break a dam.
            height = mix(field.height + dam, height, smooth_step(2, 13, off));
        }
    }
    return height;
}

float VillagePlan::drift(Vec2 at) const {
    // Turns the plane and divides by 150 one way and 52 the other, which draws the patches out
    // into streaks about three times as long as wide.
    Vec2 along{(at.x * 0.85f + at.y * 0.5f) / 150, (at.y * 0.85f - at.x * 0.5f) / 52};
    float wild = smooth_step(250, 330, length(at)) * smooth_step(6, 14, off_paths(at));
    return smooth_step(0.14f, 0.3f, clouds(along, 2, 51)) * wild;
}

float VillagePlan::clover(Vec2 at) const {
    return smooth_step(0.22f, 0.4f, clouds(at / 58, 2, 52)) * (1 - drift(at)) * smooth_step(120, 180, length(at));
}

// Trodden by those who live there.
float VillagePlan::bare(Vec2 at) const {
    float trodden = 0;
    for (Vec2 home : TAKEN) {
        // A home counts fully on its spot and no longer from 22 away. The noise added below can
        // still wear patches elsewhere, where it exceeds about 0.21.
        trodden = std::max(trodden, 1 - distance(plan(home.x, home.y), at) / 22);
    }
    float beyond = smooth_step(250, 330, length(at));
    return std::max(smooth_step(0, 0.8f, trodden + 0.7f * noise(at / 13, 53) - 0.15f),
                    smooth_step(0.46f, 0.62f, clouds(at / 42, 2, 54))) *
           beyond;
}

Cover VillagePlan::cover(Vec2 at) const {
    float path = off_paths(at) + 3.5f * noise(at / 22, 11) + 2 * noise(at / 9, 12);
    float shore = off_water(at);
    Cover cover;
    // cover.path runs from 0, all grass, to 1, all earth. What follows goes through max(), so the
    // strongest cause wins and none can thin out another.
    cover.path = smooth_step(5, -5, path);
    cover.path = std::max(cover.path, smooth_step(9, 1, shore + 4 * noise(at / 25, 13)));
    // Steep ground is bare, unless there is a wood on it.
    float wood = smooth_step(4, 16, rim(at)) * smooth_step(60, 85, distance(at, GATE));
    float steep = land.steepness(at) + 6 * noise(at / 30, 14);
    cover.path = std::max(cover.path, smooth_step(34, 44, steep) * (1 - wood));
    // Golden on the meadow, and lush where it is damp.
    float dry = smooth_step(-0.35f, 0.35f, clouds(at / 210, 3, 15)) * smooth_step(380, 620, at.x);
    Color grass = mix(Color{1, 1, 1}, Color{1.65f, 1.1f, 0.8f}, dry * 0.85f);
    float damp = std::max(smooth_step(0, 0.45f, clouds(at / 130, 2, 16)), smooth_step(70, 10, shore));
    grass = mix(grass, Color{0.74f, 0.92f, 0.86f}, damp * 0.7f * (1 - dry));
    grass = mix(grass, Color{1.16f, 1.06f, 0.85f}, smooth_step(0.05f, 0.4f, clouds(at / 70, 2, 18)) * 0.7f);
    grass = mix(grass, Color{1.5f, 1.18f, 0.78f}, drift(at) * 0.5f);
    grass = mix(grass, Color{0.72f, 1, 0.78f}, clover(at) * 0.75f);
    cover.path = std::max({cover.path, 0.62f * bare(at), 0.8f * cotton_soil(at)});
    // Around the coop nothing is left to scratch for, and before the mine there is rubble.
    for (Vec2 yard : {COOP, MINE + Vec2{0, 34}}) {
        cover.path = std::max(cover.path, 0.75f * smooth_step(52, 22, distance(at, yard) + 16 * noise(at / 17, 56)));
    }
    cover.path = std::max(cover.path, smooth_step(SQUARE + 9, SQUARE - 1, length(at) + 5 * noise(at / 14, 17)));
    grass = mix(grass, Color{0.42f, 0.62f, 0.5f}, wood);
    // Stone on slopes, dark and green under water.
    for (const Field& field : FIELDS) {
        cover.path = std::max(cover.path, smooth_step(0, -4, off_field(field, at)));
    }
    cover.path = std::max(cover.path, 0.62f * smooth_step(70, 20, distance(at, BOULDERS) + 20 * noise(at / 18, 19)));
    Color earth = mix(Color{1, 1, 1}, Color{0.74f, 0.84f, 0.98f}, smooth_step(30, 42, land.steepness(at)));
    earth = mix(earth, Color{0.45f, 0.62f, 0.55f}, smooth_step(2, -22, shore));
    // Has to stay last: it needs the final cover.path, which also decides how much of the grass or
    // earth colour shows.
    cover.tint = mix(grass, earth, cover.path);
    return cover;
}

}  // namespace maps
