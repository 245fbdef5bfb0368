/*
 * Works out the shape and the look of the forest's ground from a few fixed tables of clearings,
 * paths and inhabited places. The constructor lays the paths and then hands height() to the land,
 * which height() itself can only answer once the paths exist. Signed distances to paths, water and
 * clearings feed both height() and cover(), so slopes and colours follow the same borders. cover()
 * also asks the land how steep it is, so it needs the finished land.
 */
#include "assets/maps/forest_plan.h"

namespace maps {
namespace {

using F = ForestPlan;

constexpr struct {
    Vec2 at;
    float radius;
} CLEARINGS[] = {{F::START, 75}, {F::TREE, 165},  {F::HOLLOW, 110}, {F::MUSHROOMS, 115},
                 {F::POND, 135}, {F::RUINS, 125}, {F::GLADE, 115},  {F::RING, 130}};

// Where somebody lives, in data/crowpos.json.
constexpr Vec2 TAKEN[] = {{300, -300},  {360, -350},  {400, -290},  {310, -400},  {260, -350},  {370, -260},
                          {-300, 340},  {-360, 390},  {-390, 320},  {-310, 430},  {-260, 380},  {-350, 290},
                          {-220, -430}, {-280, -480}, {-310, -410}, {-240, -520}, {-200, -370}, {-300, -100},
                          {-310, 30},   {-420, 100},  {-540, 60},   {0, 660},     {55, -60}};

// They meet at the great tree, and lose themselves in the other clearings.
std::vector<Way> forest_paths() {
    auto path = [](std::initializer_list<Vec2> through, std::vector<float> widths) {
        return Way(through, std::move(widths));
    };
    // The widths needn't match the points in number: the first path has eight points and four
    // widths. An end only 3 or 4 wide lets a path fade out.
    return {
        path({plan(0, -915), plan(0, -800), plan(-25, -660), plan(20, -520), plan(0, -400), plan(-14, -250),
              plan(0, -90), plan(0, 0)},
             {18, 15, 14, 18}),
        path({plan(0, 125), plan(0, 190), plan(20, 300), plan(-18, 430), plan(0, 560)}, {16, 14, 14, 3}),
        path({plan(0, 745), plan(6, 790), plan(0, 835)}, {4, 16, 18}),
        path({plan(38, 8), plan(70, -60), plan(160, -150), plan(230, -250), plan(300, -320)}, {14, 13, 12, 12, 3}),
        path({plan(-33, 5), plan(-60, -70), plan(-130, -190), plan(-170, -300), plan(-235, -420)}, {14, 13, 12, 12, 3}),
        path({plan(-64, 55), plan(-110, 40), plan(-210, 10), plan(-290, -26), plan(-326, -38)}, {14, 12}),
        path({plan(64, 68), plan(110, 80), plan(220, 90), plan(330, 140), plan(400, 150)}, {14, 13, 12, 12, 3}),
        path({plan(-38, 110), plan(-70, 150), plan(-160, 230), plan(-230, 320), plan(-310, 360)}, {14, 13, 12, 12, 3}),
    };
}

// Fourth powers make the border a square with round corners: {880, 0} is 880 away, but {880, 880}
// only about 1047 instead of 1245.
float from_middle(Vec2 at) {
    auto power = [](float v) { return v * v * v * v; };
    return std::pow(power(at.x / 1000) + power(at.y / 1000), 0.25f) * 1000;
}

}  // namespace

// Members are built in the order the struct declares them, so paths must stay ahead of land there.
// The function holds this object's address and is good only while the plan stays where it was
// built.
ForestPlan::ForestPlan() : paths(forest_paths()), land(REACH, [this](Vec2 at) { return height(at); }) {}

float ForestPlan::off_paths(Vec2 at) const {
    float nearest = 1e9f;
    for (const Way& path : paths) {
        nearest = std::min(nearest, path.beyond(at, 60));
    }
    return nearest;
}

// Negative in the water. The noise makes the shoreline wander, and bank, colours and plants agree
// on it because they all ask here.
float ForestPlan::off_water(Vec2 at) const { return distance(at, POND) - POND_RADIUS + 11 * noise(at / 55, 7); }

float ForestPlan::off_clearings(Vec2 at) const {
    float nearest = 1e9f;
    for (const auto& clearing : CLEARINGS) {
        nearest = std::min(nearest, distance(at, clearing.at) - clearing.radius);
    }
    return nearest;
}

bool ForestPlan::is_taken(Vec2 at, float room) const {
    return std::any_of(std::begin(TAKEN), std::end(TAKEN), [&](Vec2 p) { return distance(plan(p.x, p.y), at) < room; });
}

float ForestPlan::height(Vec2 at) const {
    // Bumps are flattened in clearings and on paths. They reach full strength 90 from a clearing
    // but, as that distance is doubled, 45 from a path.
    float wild = smooth_step(0, 90, std::min(off_clearings(at), off_paths(at) * 2));
    float height =
        3 * noise(at / 120, 1) * wild + 9 * smooth_step(0, 220, off_clearings(at)) * (0.6f + noise(at / 170, 2));
    height += 15 * (1 - smooth_step(120, 250, distance(at, RING)));
    // The edges are given from high to low, so the ground is raised fully at -130 along this
    // direction and not at all from 60 on. The second factor ends the slope away from the
    // clearing.
    height += 17 * smooth_step(60, -130, dot(at - MUSHROOMS, Vec2{0.9f, -0.4f})) *
              (1 - smooth_step(120, 260, distance(at, MUSHROOMS)));
    height -= 7 * (1 - smooth_step(30, 120, distance(at, HOLLOW)));
    // Rock all around, with a niche for the gate.
    float far = from_middle(at) + 26 * clouds(at / 130, 3, 3);
    // Moves the rock 75 further out near the gate, on its side of the map only. The rise then runs
    // from 970 to 1030 instead of 895 to 955.
    float niche = 75 * (1 - smooth_step(45, 75, std::abs(at.x - GATE.x))) * (at.y > 0 ? 1.f : 0.f);
    height += smooth_step(RIM + 15 + niche, RIM + 75 + niche, far) * (105 + 45 * noise(at / 110, 4));
    // Has to come last, as it replaces the height found so far. The bed sinks from -2 at the shore
    // to -8 from 26 inside; outside, the land has its own height back at 34.
    if (float shore = off_water(at); shore < 50) {
        height = shore < 0 ? POND_SURFACE - 6 * smooth_step(0, -26, shore)
                           : mix(POND_SURFACE, height, smooth_step(-4, 34, shore));
    }
    return height;
}

Cover ForestPlan::cover(Vec2 at) const {
    Cover cover;
    cover.path = smooth_step(4, -4, off_paths(at) + 3 * noise(at / 18, 11) + 2 * noise(at / 8, 12));
    float shore = off_water(at);
    // Each layer is joined by the larger value, so a later one can add earth but never take any
    // away.
    cover.path = std::max(cover.path, smooth_step(8, 1, shore + 4 * noise(at / 25, 13)));
    // Where paths lose themselves, many feet have trodden the moss.
    for (Vec2 end : {plan(300, -320), plan(-235, -420), plan(400, 150), plan(-310, 360), plan(0, 560)}) {
        // The places are the last points of five of the paths; an end that moves in forest_paths()
        // must move here too.
        float trodden = smooth_step(44, 10, distance(at, end) + 22 * noise(at / 16, 17));
        cover.path = std::max(cover.path, 0.7f * trodden);
    }
    float rock = smooth_step(32, 42, land.steepness(at) + 6 * noise(at / 30, 14));
    cover.path = std::max({cover.path, 0.7f * smooth_step(70, 48, distance(at, TREE) + 14 * noise(at / 20, 15))});
    Color moss =
        mix(Color{0.8f, 0.95f, 1.05f}, Color{1.15f, 1.1f, 0.95f}, smooth_step(-0.4f, 0.4f, clouds(at / 90, 3, 16)));
    moss = mix(moss, Color{1.25f, 0.85f, 1.25f}, rock);
    Color earth = mix(Color{1, 1, 1}, Color{0.35f, 0.5f, 0.6f}, smooth_step(2, -22, shore));
    // Mixed by the final share of path, so it must follow all the steps that raise it.
    cover.tint = mix(moss, earth, cover.path);
    return cover;
}

}  // namespace maps
