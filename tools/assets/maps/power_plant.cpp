// The old power plant behind the forest: a yard of concrete between turbine hall, tanks and transformers.
#include "assets/kit/forms.h"
#include "assets/maps/finds.h"
#include "assets/maps/ground_textures.h"
#include "assets/maps/house_parts.h"
#include "assets/maps/leaves.h"
#include "assets/maps/maps.h"
#include "assets/maps/mist.h"
#include "assets/maps/plant_places.h"
#include "assets/maps/plants.h"
#include "assets/maps/props.h"
#include "assets/maps/scenery.h"
#include "assets/maps/trees.h"

namespace maps {
namespace {

using namespace colors;

constexpr float REACH = 800, RIM = 600;
constexpr Vec2 START = plan(0, -500), GATE = plan(0, -575);
constexpr float BESIDE_ROAD = 42;  // the lamps
const Paint CONCRETE{"#857c78"_color, "#d6cbb9"_color};
const Paint STEEL{"#4b5160"_color, "#a3adb5"_color};
const Paint COPPER{"#8c4f33"_color, "#eda368"_color};
const Paint SPARK{"#3fc0d8"_color, "#d2fbff"_color};

// Where somebody lives, in data/crowpos.json.
constexpr Vec2 TAKEN[] = {{-130, -330}, {-200, -280}, {-90, -250}, {-220, -370}, {140, -320}, {210, -260},
                          {110, -230},  {230, -380},  {-120, 20},  {-60, 90},    {-130, 150}, {70, 60},
                          {130, 140},   {60, 190},    {300, -60},  {370, 20},    {310, 90},   {390, 130}};

// Stones for which whole schools fight.
constexpr Vec2 CONTESTED[] = {{-115, -120}, {0, 190}, {115, -95}};

bool is_taken(Vec2 at, float room) {
    constexpr float TO_FIGHT = 35;
    auto is_near = [at](float reach) { return [=](Vec2 p) { return distance(plan(p.x, p.y), at) < reach; }; };
    return std::ranges::any_of(TAKEN, is_near(room)) || std::ranges::any_of(CONTESTED, is_near(room + TO_FIGHT));
}

float edge_of(Vec2 at) { return std::max(std::abs(at.x), std::abs(at.y)); }

// Negative on concrete.
float off_yard(Vec2 at) {
    float yard = std::max(std::abs(at.x) - 420, std::abs(at.y + 40) - 370);
    float road = std::max({std::abs(at.x) - 37, at.y - GATE.y - 20, 300 - at.y});
    return std::min(yard, road);
}

float height_at(Vec2 at) {
    float wild = smooth_step(0, 130, off_yard(at));
    float niche = at.y > 0 ? 60 * (1 - smooth_step(45, 85, std::abs(at.x))) : 0;
    float far = edge_of(at) + 30 * clouds(at / 130, 3, 3);
    float pool = -7 * smooth_step(5, -12, off_cooling_pool(at));
    return pool + wild * (3 * noise(at / 110, 1) + 2) +
           smooth_step(RIM + niche, RIM + 110 + niche, far) * (80 + 30 * noise(at / 120, 4));
}

// Each plate was poured on another day, the road darker than the rest, and machines leave stains.
Color plate_tint(Vec2 at) {
    constexpr float PLATE = 32, ROAD = 32;
    Vec2 plate{std::floor(at.x / PLATE), std::floor(at.y / PLATE)};
    float tone = 0.5f + 0.9f * noise(plate * 0.73f, 21);
    Color tint = mix(Color{0.72f, 0.78f, 0.86f}, Color{1, 0.99f, 0.95f}, std::clamp(tone, 0.f, 1.f));
    if (std::abs(at.x) < ROAD) {
        tint = mix(tint, Color{0.56f, 0.61f, 0.7f}, 0.75f);
    }
    return mix(tint, Color{0.5f, 0.47f, 0.48f}, 0.6f * smooth_step(0.3f, 0.55f, clouds(at / 70, 3, 22)));
}

// Where the wood has taken back whole plates; from 0 to 1.
float overgrown(Vec2 at) {
    float green = std::max(smooth_step(0.25f, 0.5f, clouds(at / 60, 3, 5)),
                           smooth_step(0.16f, 0.27f, clouds(at / 105, 2, 15) + 0.05f * noise(at / 13, 16)));
    green *= smooth_step(34, 50, std::abs(at.x));  // not on the road
    return std::max(green, smooth_step(26, 8, off_cooling_pool(at) + 9 * noise(at / 12, 17)));
}

Cover cover_at(const Land& land, Vec2 at) {
    Cover cover;
    float weeds = overgrown(at);
    cover.path = smooth_step(8, -8, off_yard(at) + 7 * noise(at / 20, 6)) * (1 - 0.92f * weeds);
    float steep = smooth_step(32, 44, land.steepness(at));
    Color grass = mix(Color{1.1f, 1, 0.8f}, Color{0.75f, 0.9f, 0.8f}, smooth_step(-0.3f, 0.4f, clouds(at / 100, 3, 7)));
    cover.tint = mix(mix(grass, Color{0.55f, 0.68f, 0.55f}, steep), plate_tint(at), cover.path);
    return cover;
}

// ---- machines

// A drum with copper around it, and light in its middle.
Thing dynamo() {
    Thing thing(toned(box({26, 5, 40}, 0.8f).move({0, 2, 0}), CONCRETE));
    thing.matte.add(toned(cylinder(10, 30, 14, 1.5f).turn({90, 0, 0}).move({0, 13, -15}), STEEL));
    for (float z : {-10.f, -5.f, 5.f, 10.f}) {
        thing.matte.add(toned(ring(10.4f, 1.6f, 14, 5).turn({90, 0, 0}).move({0, 13, z}), COPPER, 0.3f, 1));
    }
    thing.glow = ring(10.2f, 0.9f, 14, 4).turn({90, 0, 0}).move({0, 13, 0}).paint(SPARK);
    thing.glow.tone([](Vec3 at, Vec3) { return at.y / 24; });
    return thing;
}

Thing transformer() {
    Thing thing(toned(box({20, 13, 13}, 0.8f).move({0, 7.5f, 0}), TEAL));
    for (int i = -2; i <= 2; ++i) {
        for (float side : {-1.f, 1.f}) {
            thing.matte.add(toned(box({1.6f, 10, 2.6f}).move({float(i) * 3.6f, 7, side * 7.6f}), STEEL));
        }
    }
    for (float x : {-6.f, 0.f, 6.f}) {
        thing.matte.add(
            lathe({{0, 13}, {1.9f, 13.6f}, {0.9f, 15}, {1.7f, 15.8f}, {0.8f, 17}, {1.4f, 17.8f}, {0, 18.8f}}, 7)
                .move({x, 0, 0})
                .paint(BRICK)
                .tone([](Vec3 at, Vec3) { return (at.y - 13) / 6; }));
        thing.glow.add(ball(1.1f, 2).move({x, 19.4f, 0}).paint(SPARK));
    }
    return thing;
}

Thing spark_lamp() {
    Thing thing(toned(lathe({{0, -1}, {2, -1}, {1.8f, 2}, {0.8f, 3}, {0.7f, 19}, {2, 20}, {0, 20.4f}}, 7), STEEL));
    thing.glow = ball(2.3f, 2).move({0, 22.2f, 0}).paint(LAMP);
    thing.glow.tone([](Vec3 at, Vec3) { return (at.y - 20) / 5; });
    return thing;
}

Shape tank() {
    Shape shape = toned(lathe({{0, 0}, {21, 0}, {21, 22}, {19, 25}, {9, 28}, {0, 28.6f}}, 18), STEEL, 0.3f, 1);
    for (float high : {3.f, 12.f, 21.f}) {
        shape.add(toned(ring(21, 0.9f, 18, 4).move({0, high, 0}), COPPER));
    }
    return shape;
}

// Wide at its foot, narrow at two thirds.
Shape cooling_tower() {
    std::vector<Vec2> line;
    for (int i = 0; i <= 7; ++i) {
        float up = float(i) / 7, bend = (up - 0.72f) * 1.15f;
        line.push_back({34 + 26 * bend * bend * 1.4f, 130 * up});
    }
    for (int i = 7; i >= 5; --i) {
        line.push_back({line[size_t(i)].x - 3, line[size_t(i)].y});
    }
    Shape shape = lathe(line, 22).crease(60).paint(CONCRETE);
    return shape.tone(
        [](Vec3 at, Vec3) { return int(at.y / 13) == 8 ? 0.2f : 0.4f + at.y / 260 + 0.15f * noise(at * 0.06f); });
}

Shape chimney_stack() {
    Shape shape = lathe({{0, 0},
                         {10, 0},
                         {9, 30},
                         {8.2f, 60},
                         {7.6f, 85},
                         {7, 110},
                         {7.8f, 111},
                         {7.8f, 116},
                         {5.6f, 116},
                         {5.6f, 108}},
                        12);
    divide(shape, 26);
    return shape.crease(60).paint(BRICK).tone([](Vec3 at, Vec3) { return int(at.y / 24) % 2 ? 0.95f : 0.25f; });
}

// ---- the whole

class Plant {
public:
    explicit Plant(Scenery& map) : _map(map), _dice("power plant") {}

    void run() {
        add_hall();
        add_machines();
        add_tanks();
        add_lamps();
        add_lines();
        add_gate();
        add_plant_places(_map);
        strew_finds(_map, _dice, plant_finds(_dice), 410, 92, [&](Vec2 at, float room) {
            bool leaves_lamps_free = std::abs(std::abs(at.x) - BESIDE_ROAD) > room + 14;  // to walk past
            return leaves_lamps_free && distance(at, START) > 60 && is_free(at, room);
        });
        add_green();
    }

private:
    Placement on_land(Vec2 at, float degrees = 0) const { return standing(_map.land.place(at), degrees); }
    bool is_free(Vec2 at, float room) const {
        return !is_taken(at, room + 10) && !_map.footing.blocked(at) && (std::abs(at.x) > 30 + room || at.y < 0);
    }

    // At the northern end, so that nobody has it between himself and the camera.
    void add_hall() {
        Placement at = on_land(plan(0, 350));
        Cottage form{.size = {250, 84}, .wall = 48, .rise = 30, .overhang = 7, .tiles = TEAL_TILES, .finials = false};
        int hall = _map.add_house(at);
        _map.build(walls({250, 48, 84}, BRICK), at, hall);
        _map.build(roof_on(form, _dice), at, hall);
        for (int i = -4; i <= 4; ++i) {
            if (i != 0) {
                _map.build(window(13, 22, STEEL), at * Placement::moved({float(i) * 26, 25, 42}), hall);
            }
        }
        Thing gate(toned(box({30, 32, 2}).move({0, 16, 42.5f}), STEEL));
        gate.glow = box({24, 3, 1}).move({0, 35, 43}).paint(SPARK);
        _map.build(gate, at, hall);
        _map.block(at, {256, 92});
        _map.lamps.push_back({at * Vec3{0, 24, 62}, 95, 0.7f});
        for (float x : {-70.f, 70.f}) {
            _map.build(chimney_stack(), on_land(plan(x, 425)));
        }
        for (float x : {-260.f, 260.f}) {
            Placement tower = on_land(plan(x, 420));
            _map.build(cooling_tower(), tower, _map.add_house(tower));
            _map.footing.block(plan(x, 420), 64);
        }
        _map.block(on_land(plan(0, 425)), {180, 40});
    }

    void add_machines() {
        for (float x : {-190.f, 190.f}) {
            for (float y : {-150.f, -40.f, 70.f, 180.f}) {
                Vec2 at = plan(x, y);
                _map.build(dynamo(), on_land(at), _map.add_house(on_land(at)));
                _map.block(on_land(at), {30, 44});
                _map.lamps.push_back({_map.land.place(at, 14), 60, 0.8f, true});
            }
        }
        int kind = _map.add_kind("transformer", transformer());
        for (int i = 0; i < 12; ++i) {
            int column = i % 3, row = i / 3;
            Vec2 at = plan(300 + 45 * float(column), -270 + 62 * float(row) + (i > 5 ? 240 : 0));
            if (is_taken(at, 26)) {
                continue;
            }
            _map.plant(kind, at, 90);
            _map.block(on_land(at, 90), {24, 20});
        }
    }

    void add_tanks() {
        std::vector<Vec2> places{plan(-330, -220), plan(-375, -150), plan(-320, -80), plan(-375, 0), plan(-325, 75)};
        for (Vec2 at : places) {
            _map.build(tank(), on_land(at), _map.add_house(on_land(at)));
            _map.footing.block(at, 24);
        }
        // A pipe leads from each to the hall.
        Shape pipes;
        for (size_t i = 0; i < places.size(); ++i) {
            float x = -392 - 5 * float(i), high = 7 + 3 * float(i % 2);
            Vec2 tank = places[i], turn{x, tank.y}, north = plan(x, 330);
            std::vector<Vec3> line;
            for (Vec2 at : {tank, turn, north, plan(-120, 330 + 6 * float(i))}) {
                line.push_back({at.x, high, at.y});
            }
            pipes.add(tube(line, {1.9f}, 6).paint(i % 2 ? COPPER : STEEL).tone([](Vec3, Vec3 n) {
                return 0.5f + 0.4f * n.y;
            }));
        }
        divide(pipes, 60);
        _map.build(pipes);
        _map.block(on_land(plan(-403, 90)), {26, 640});
    }

    void add_lamps() {
        int kind = _map.add_kind("spark_lamp", spark_lamp());
        for (float y = -470; y <= 280; y += 75) {
            for (float x : {-BESIDE_ROAD, BESIDE_ROAD}) {
                Vec2 at = plan(x, y);
                if (is_taken(at, 12)) {
                    continue;
                }
                _map.plant(kind, at);
                _map.footing.block(at, 3);
                _map.lamps.push_back({_map.land.place(at, 21), 62, 0.7f});
            }
        }
        // Piles of what was left behind.
        for (int i = 0; i < 60; ++i) {
            Vec2 middle = plan(_dice.real(-380, 380), _dice.real(-300, 250));
            if (std::abs(middle.x) < 70 || !is_free(middle, 26) || noise(middle / 90, 9) < 0) {
                continue;
            }
            for (int k = _dice.integer(2, 4); k > 0; --k) {
                Vec2 at = middle + Vec2{std::sin(float(k) * 2.1f), std::cos(float(k) * 2.1f)} * 9;
                int what = _dice.integer(0, 2);
                _map.build(what == 0 ? barrel() : what == 1 ? crate(9) : crate(6), on_land(at, _dice.real(0, 360)));
            }
            _map.footing.block(middle, 17);
        }
    }

    // Worn yellow lines, along the road and around what one had better not touch.
    void add_lines() {
        Shape lines;
        auto line = [&](Vec2 from, Vec2 to) {
            float length = distance(from, to);
            for (float along = 0; along < length; along += 18) {
                if (_dice.chance(0.12f)) {
                    continue;
                }
                Vec2 a = mix(from, to, along / length), b = mix(from, to, std::min(1.f, (along + 15) / length));
                Vec2 side = normalized(Vec2{to.y - from.y, from.x - to.x}) * 1.1f;
                int first = int(lines.points.size());
                for (Vec2 at : {a - side, a + side, b + side, b - side}) {
                    lines.add_point(_map.land.place(at, 0.25f), _dice.real(0.4f, 0.9f));
                }
                lines.add_face(first, first + 1, first + 2, first + 3);
            }
        };
        for (float x : {-30.f, 30.f}) {
            line(plan(x, -540), plan(x, 290));
        }
        for (float x : {-190.f, 190.f}) {
            for (float y : {-150.f, -40.f, 70.f, 180.f}) {
                line(plan(x - 22, y - 30), plan(x + 22, y - 30));
                line(plan(x + 22, y + 30), plan(x - 22, y + 30));
                line(plan(x - 22, y + 30), plan(x - 22, y - 30));
                line(plan(x + 22, y - 30), plan(x + 22, y + 30));
            }
        }
        for (Face& face : lines.faces) {
            if (lines.normal(face).y < 0) {
                std::swap(face.corners[1], face.corners[3]);
            }
        }
        _map.hang(lines.paint({"#c99a3c"_color, "#f3cf72"_color}));
    }

    void add_gate() {
        Placement at = standing(_map.land.place(GATE), 180);
        plant_gates(_map, _dice, {at});
        int mist = mist_material(_map, "#9fe6ff"_color, 0.8f);
        _map.block_gate(at, 30);
        for (float side : {-1.f, 1.f}) {
            _map.lamps.push_back({at * Vec3{side * 22, 18, 12}, 75, 0.8f});
        }
        for (int i = 0; i < 3; ++i) {
            add_mist(_map, mist, at * Placement::moved({0, 24, 14 - 8 * float(i)}), {66, 58});
        }
    }

    // The wood takes back what nobody sweeps.
    void add_green() {
        int bushes = _map.add_kind("bush", bush(_dice)), trees = _map.add_kind("round", round_tree(_dice)),
            grass = _map.add_meadow("grass", tuft(_dice)),
            blossoms = _map.add_meadow("flowers", flowers(_dice, {"#e07a3c"_color, "#ffc06a"_color}, LAMP));
        for (int i = 0; i < 2200; ++i) {
            Vec2 at{_dice.real(-600, 600), _dice.real(-600, 600)};
            float off = off_yard(at);
            if (!is_free(at, 4) || off_cooling_pool(at) < 4 || (off < 0 && overgrown(at) < 0.5f)) {
                continue;
            }
            if (off > 40 && i % 9 == 0 && distance(at, START) > 120 && is_free(at, 12)) {
                _map.plant(trees, at, _dice.real(0, 360), _dice.real(0.8f, 1.2f));
                _map.footing.block(at, 4);
            } else if (i % 9 == 1) {
                _map.plant(bushes, at, _dice.real(0, 360), _dice.real(0.7f, 1.3f));
                _map.footing.block(at, 5);
            } else if (off < 0 && i % 9 < 4) {
                _map.plant(blossoms, at, _dice.real(0, 360), _dice.real(0.8f, 1.3f));
            } else {
                _map.plant(grass, at, _dice.real(0, 360), _dice.real(0.9f, 1.6f));
            }
        }
        // Crowns without trunks are enough where nobody comes close.
        int edge = _map.add_kind("edge", edge_tree(_dice), false);
        Shape wood;
        for (float y = -780; y < 780; y += 32) {
            for (float x = -780; x < 780; x += 32) {
                Vec2 at = Vec2{x, y} + _dice.in_circle(14);
                if (_map.land.height(at) < 20 || edge_of(at) > 770) {
                    continue;
                }
                if (edge_of(at) < RIM + 75) {
                    _map.plant(edge, at, _dice.real(0, 360), _dice.real(0.8f, 1.25f));
                    _map.footing.block(at, 4);
                    continue;
                }
                float size = _dice.real(20, 29);
                Shape one = bunch(_dice, size, size * 0.75f, 4).move(_map.land.place(at, size * 0.7f));
                float tone = _dice.real(0.1f, 0.5f);
                for (Point& point : one.points) {
                    point.tone += tone;
                }
                wood.add(one.paint({"#3d6b4b"_color, "#9db55c"_color}));
            }
        }
        _map.build_far(wood);
    }

    Scenery& _map;
    Dice _dice;
};

}  // namespace

void make_power_plant(const std::filesystem::path& folder) {
    Land land(REACH, height_at);
    // Late sun through dust.
    Mood mood{.sun = {0.6f, 0.43f, 0.27f},
              .shade = {{0.1f, 0.08f, 0.12f}, {0.29f, 0.25f, 0.3f}, {0.54f, 0.46f, 0.46f}, {0.54f, 0.5f, 0.56f}}};
    Scenery map("power_plant", land, mood);
    map.footing.stay_within([](Vec2 at) { return RIM - edge_of(at); });
    map.footing.stay_within([](Vec2 at) { return off_cooling_pool(at) + 4; });
    Plant(map).run();
    map.save(folder / "data/maps/power_plant",
             {.cover = [&](Vec2 at) { return cover_at(land, at); },
              .grass = grass_texture(),
              .earth = concrete_texture(),
              .close_up = 900,
              .minimap = 1400},
             START);
}

}  // namespace maps
