/*
 * Gathers houses, plants, far woods and pavings, then lights them and writes a model, the ground
 * one can walk on and a minimap. What stands once is kept in _built in map coordinates, what
 * stands many times in _kinds, and the shapes that throw shadows are copied into _shady. The light
 * on land and houses waits for save, because it needs the finished _shady and lamps. There
 * add_built lights and places the houses, add_ground does the same for land and pavings, and
 * minimap reuses the light on the ground. So building, planting, paving and blocking come first,
 * and save comes last and once.
 */
#include "assets/maps/scenery.h"

#include "assets/kit/unseen.h"

#include "assets/kit/painting.h"
#include "assets/kit/webp.h"
#include "assets/maps/overview.h"
#include "engine/scene/glb_writer.h"
#include "models/map_tags.h"

#include <fstream>

namespace maps {

namespace {

// A point that several faces share comes up once for each of them, since texture places belong to
// the corner and not to the point.
template <class Work>
void for_corners(Shape& shape, const Work& work) {
    for (Face& face : shape.faces) {
        for (size_t i = 0; i < size_t(face.size()); ++i) {
            work(face.corners[i], shape.points[size_t(face.corners[i].point)].at);
        }
    }
}

// Of a rectangle, on the map.
std::vector<Vec2> corners(const Placement& at, Vec2 middle, Vec2 size) {
    std::vector<Vec2> result;
    // The corners go once around the rectangle, so the outline does not cross itself. The
    // placement may turn it, but its height is dropped.
    for (Vec2 corner : {Vec2{-1, -1}, {1, -1}, {1, 1}, {-1, 1}}) {
        Vec3 place = at * Vec3{middle.x + corner.x * size.x / 2, 0, middle.y + corner.y * size.y / 2};
        result.push_back({place.x, place.z});
    }
    return result;
}

// The land rises where a map ends, and who walks there has his camera within the slope. So the ground goes on below it,
// or the sky would be at his feet.
Shape below_the_border(const Land& land) {
    constexpr float CELL = 40, BORDER = 400, DEEP = 3;
    // Goes along the line from the middle of the map through the place: outwards if positive, back
    // inwards if negative.
    auto beyond = [&](Vec2 at, float away) { return land.height(at + normalized(at) * away); };
    // Looks at the place itself and at six steps of 40 inwards, up to 240, so a place high on the
    // slope gets the level of the ground at its foot.
    auto lowest = [&](Vec2 at) {
        float height = land.height(at);
        for (float inwards = CELL; inwards <= 6 * CELL; inwards += CELL) {
            height = std::min(height, beyond(at, -inwards));
        }
        return height;
    };
    Shape shape;
    auto add_cell = [&](Vec2 at) {
        std::array<Vec2, 4> corners{at, at + Vec2{0, CELL}, at + Vec2{CELL, CELL}, at + Vec2{CELL, 0}};
        // A cell is needed where the land climbs: at some corner the height 40 further out must be
        // more than 6 above the lowest one. With a lowest height of 2 and 9 further out, 9 > 8
        // holds, and that corner is laid at 2 - 3 = -1.
        if (std::ranges::none_of(corners, [&](Vec2 p) { return beyond(p, CELL) > lowest(p) + 2 * DEEP; })) {
            return;
        }
        std::array<int, 4> points{};
        std::ranges::transform(corners, points.begin(),
                               [&](Vec2 p) { return shape.add_point({p.x, lowest(p) - DEEP, p.y}); });
        shape.add_face(points[0], points[1], points[2]);
        shape.add_face(points[0], points[2], points[3]);
    };
    for (float y = -land.reach(); y < land.reach(); y += CELL) {
        for (float x = -land.reach(); x < land.reach(); x += CELL) {
            if (std::max(std::abs(x), std::abs(y)) > land.reach() - BORDER) {
                add_cell({x, y});
            }
        }
    }
    // Each cell brought four points of its own, so neighbours have to be welded before they can be
    // shaded as one surface.
    return shape.weld().crease(180);
}

}  // namespace

Placement standing(Vec3 at, float turn, float size) {
    return Placement::turned(Vec3{0, radians(turn), 0}).scaled({size, size, size}).at(at);
}

// The body reads _mood because mood has been moved from by then. The model can take its name from
// the member because name is declared, and so set, before it.
Scenery::Scenery(std::string called, const Land& on, Mood mood)
    : name(std::move(called)), land(on), footing(on), model(name), _mood(std::move(mood)) {
    _built_material = model.painted_material({.name = "built"});
    _leaf_material = model.painted_material({.name = "leaves", .two_sided = true, .base_color = _mood.props});
    model.parts.materials[SourceModel::PAINTED].look.base_color = _mood.props;
    _glow_material = steady_material({.name = "glow"}, Daylight::GLOW);
    Color green = _mood.light(0.84f * _mood.direct, 0.95f);
    _grass_material = steady_material({.name = "grass", .two_sided = true}, green);
    _meadow_material = steady_material({.name = "meadow", .two_sided = true}, green);
    model.parts.materials[size_t(_meadow_material)].tags[velkor::NEAR_TAG] = true;
}

// Stores the light divided by LM_LEVEL and in sRGB, the reverse of how minimap reads a picture of
// light. All 16 pixels are alike, so it does not matter where a surface samples them.
int Scenery::steady_material(MaterialData look, Color light) {
    auto channel = [](float value) { return to_srgb(value / velkor::LM_LEVEL); };
    Image picture(4, 4);
    for (int i = 0; i < 16; ++i) {
        picture.set(i % 4, i / 4, {channel(light.r), channel(light.g), channel(light.b)});
    }
    int material = model.painted_material(std::move(look));
    model.set_light_picture(material, picture);
    return material;
}

// One entry for no house exists from the start, so the first house gets number 1 and 0 stays
// NO_HOUSE.
int Scenery::add_house(const Placement& at) {
    _built.push_back({at});
    return int(_built.size()) - 1;
}

// Shapes are gathered in map coordinates even for a house; add_built takes them back to its own.
// Leaves are thickened because they join the matte part, whose material is not asked to be
// two-sided. Only the matte part throws a shadow here.
void Scenery::build(const Thing& thing, const Placement& at, int house) {
    Built& built = _built[size_t(house)];
    built.matte.add(thing.matte, at).add(Shape(thing.leaves).thicken(0.1f), at);
    built.glow.add(thing.glow, at);
    built.inside.add(thing.inside, at);
    _shady.add(thing.matte, at);
}

// Returns the number that plant takes. The shade comes from the whole shape, before unseen faces
// are dropped, and stays empty for a kind without shadow.
int Scenery::add_kind(const std::string& kind, const Thing& thing, bool shady) {
    Shape matte = thing.matte;
    float low = matte.box().low.y;
    // What hangs is planted by its upper end.
    float lift = low < -3 ? 20 - low : 0;
    // The callback gives the height above the ground. A lowest point of -15 makes the lift 35,
    // which puts that point at 20, so nothing that hangs counts as buried. With a lowest point of
    // -2 there is no lift.
    drop_unseen(matte, [&](Vec3 at) { return at.y + lift; });
    int mesh = model.mesh(kind, matte);
    if (!thing.leaves.faces.empty()) {
        model.add_surface(mesh, thing.leaves, _leaf_material);
    }
    if (!thing.glow.faces.empty()) {
        model.add_surface(mesh, thing.glow, _glow_material);
    }
    _kinds.push_back({mesh, shady ? Shape(thing.matte).add(thing.leaves) : Shape()});
    return int(_kinds.size()) - 1;
}

int Scenery::add_green(const std::string& kind, const Shape& shape, int material) {
    _kinds.push_back({model.mesh(kind, shape, material), {}});
    return int(_kinds.size()) - 1;
}

void Scenery::plant(int kind, const Placement& at) {
    const Kind& what = _kinds[size_t(kind)];
    model.place(what.mesh, model.parts.meshes[size_t(what.mesh)].mesh->name, at);
    // The mesh is shared by all plants of a kind, but the light has to find a shadow at each
    // place.
    _shady.add(what.shade, at);
}

void Scenery::block(const Placement& at, Vec2 size) { footing.block(corners(at, {}, size)); }

void Scenery::block_gate(const Placement& at, float behind) {
    constexpr float FRONT = 6, THICK = 16;
    // With 40 behind, the side walls are 62 long and reach from z = 6 to -56, just where the end
    // wall stops too. They cover 27 to 45 on either side, which leaves a way 54 wide.
    float length = FRONT + behind + THICK;
    for (float side : {-1.f, 1.f}) {
        block(at * Placement::moved({side * 36, 0, FRONT - length / 2}), {18, length});
    }
    block(at * Placement::moved({0, 0, -behind - THICK / 2}), {90, THICK});
}

void Scenery::floor(const Placement& at, Vec2 middle, Vec2 size, float above) {
    // One level for the whole rectangle, however the land runs below it.
    float height = at.origin.y + above;
    footing.floor(corners(at, middle, size), [height](Vec2) { return height; });
}

// ---- at the end

int Scenery::add_picture(const Image& image, std::string called) {
    return model.parts.add(ModelPicture{std::move(called), std::make_shared<std::string>(encode_png(image))});
}

void Scenery::pave(const std::string& called, const Shape& shape, const Image& picture) {
    _pavings.push_back({called, shape, add_picture(picture, called)});
    add_to_minimap(shape);
}

int Scenery::ground_material(const std::string& called, int light, int picture, int paths) {
    ModelMaterial material;
    material.look.name = called;
    material.look.family = velkor::MAP_FAMILY;
    material.features = {std::string(velkor::TEXTURED), std::string(velkor::LIGHTMAP)};
    material.values.emplace_back("lm_level", Vec4{velkor::LM_LEVEL, 0, 0, 0});
    material.textures.emplace_back("tex", ModelTexture{picture, TextureOptions::surface()});
    // Pavings pass no paths, and then the feature has to stay away along with its picture.
    if (paths >= 0) {
        material.features.emplace_back(velkor::PATHS);
        material.textures.emplace_back("paths", ModelTexture{paths, TextureOptions::surface()});
    }
    // Clamped, so that a place slightly outside 0 to 1 takes the light at the edge and not that of
    // the opposite side.
    ModelTexture lm{light, TextureOptions::surface(Filter::SMOOTH, Wrap::CLAMP)};
    material.textures.emplace_back("lm", lm);
    return model.parts.add(std::move(material));
}

// Two parts of the land's skin: what lies close to the middle, and the rest.
std::array<Shape, 2> Scenery::land_shapes(const Ground& ground) const {
    float reach = land.reach(), half = ground.close_up / 2;
    Net net(int(2 * reach * NET_SCALE));
    ReliefOptions options;
    // The allowed error is 0.45 up to 900 from the middle and grows by 1 for every 200 beyond: at
    // 1100 it is 1.45.
    options.error = [](Vec2 at) { return 0.45f + std::max(0.f, std::max(std::abs(at.x), std::abs(at.y)) - 900) / 200; };
    options.most = 30000;
    follow(net, reach, [&](Vec2 at) { return land.height(at); }, options);

    std::array<Shape, 2> parts;
    // Both parts get all points, so the point numbers of a triangle are valid in either. The spare
    // ones are dropped further down.
    for (Net::Place point : net.points) {
        Vec3 at = land.place(from_net(point, reach));
        parts[0].add_point(at);
        parts[1].add_point(at);
    }
    auto is_near = [&](int point) {
        Vec3 at = parts[0].points[size_t(point)].at;
        return std::max(std::abs(at.x), std::abs(at.z)) < half;
    };
    for (const Net::Triangle& t : net.triangles) {
        auto [a, b, c] = t.points;
        // All three corners must be near, or the triangle would stick out of the near picture of
        // light. Each triangle goes to one part, so the two meet without gap or overlap. Swapping
        // b and c turns the face over.
        parts[is_near(a) && is_near(b) && is_near(c) ? 0 : 1].add_face(a, c, b).crease = 180;
    }
    // Joins before the loop below, which gives it texture places as well.
    parts[1].add(below_the_border(land));
    for (Shape& part : parts) {
        part.drop_loose_points();
        // Steep faces are looked at from the side, or their picture would be drawn out.
        for (Face& face : part.faces) {
            Vec3 normal = part.normal(face), wide{std::abs(normal.x), normal.y, std::abs(normal.z)};
            for (size_t i = 0; i < 3; ++i) {
                Vec3 at = part.points[size_t(face.corners[i].point)].at;
                // 0.62 is the cosine of about 52 degrees. A steeper face uses its height as one
                // direction of the picture, and for the other z if it looks mostly along x, or
                // else x. With a tile of 64, a stretch of 128 shows the picture twice.
                bool steep = wide.y < 0.62f;
                Vec2 place = !steep ? Vec2{at.x, at.z} : wide.x > wide.z ? Vec2{at.z, -at.y} : Vec2{at.x, -at.y};
                face.corners[i].uv = place / ground.tile;
            }
        }
    }
    return parts;
}

void Scenery::add_ground(Shape& shape, const std::string& called, float width, int material) {
    // Spreads a square of this width around the middle over 0 to 1: with 1000, x = -500 gives 0
    // and x = 250 gives 0.75. The width must be the one that the picture of light was made with.
    for_corners(shape, [&](Corner& corner, Vec3 at) { corner.uv2 = Vec2{at.x, at.z} / width + Vec2{0.5f, 0.5f}; });
    model.place(model.mesh(called, shape, material), called);
}

Image Scenery::add_ground(const Daylight& daylight, const Ground& ground) {
    auto [near, far] = land_shapes(ground);
    int grass = add_picture(ground.grass, "grass"), earth = add_picture(ground.earth, "earth");
    auto light_on = [&](float width) { return ground_picture(daylight, _mood, land, {}, width, 1024, ground.cover); };

    int light = add_picture(light_on(ground.close_up), "light_near");
    add_ground(near, "ground_near", ground.close_up, ground_material("ground_near", light, grass, earth));
    // Pavings use the near picture of light, so they have to lie within close_up.
    for (Paving& paving : _pavings) {
        add_ground(paving.shape, paving.name, ground.close_up, ground_material(paving.name, light, paving.picture));
    }
    float width = 2 * land.reach();
    Image everywhere = light_on(width);
    light = add_picture(everywhere, "light_far");
    add_ground(far, "ground_far", width, ground_material("ground_far", light, grass, earth));
    return everywhere;
}

Image Scenery::minimap(const Ground& ground, const Image& light) const {
    // Shrunk to a single pixel, a picture yields one colour for all of it.
    auto mean = [](const Image& image) { return Painting(scaled(image, 1, 1)).pixel(0, 0); };
    Color grass = mean(ground.grass), earth = mean(ground.earth);
    Painting lit(light);
    Overview overview({}, ground.minimap, 1024);
    auto color = [&](Vec2 at) {
        Color there = lit.at(at / (2 * land.reach()) + Vec2{0.5f, 0.5f});
        // The alpha of the light tells grass from earth: up to 0.35 it is all grass, from 0.65 all
        // earth, with a soft change between.
        Color color = mix(grass, earth, smooth_step(0.35f, 0.65f, there.a));
        auto channel = [&](float Color::* c) {
            // Multiplies in linear values and undoes the division by LM_LEVEL. The cap keeps
            // bright places within what a pixel can hold.
            return to_srgb(std::min(1.f, to_linear(color.*c) * to_linear(there.*c) * velkor::LM_LEVEL));
        };
        return Color{channel(&Color::r), channel(&Color::g), channel(&Color::b)};
    };
    overview.ground(color, [&](Vec2 at) { return land.height(at); });
    overview.add(_flat);
    overview.add(_far);
    overview.add(_shady);
    return overview.image();
}

void Scenery::add_built(const Daylight& daylight) {
    auto above = [&](Vec3 at) { return at.y - land.height({at.x, at.z}); };
    drop_unseen(_far, above);
    // They close the map and are only seen from within.
    _far.remove([](Vec3 at, Vec3 n) { return dot(n, normalized(Vec3{-at.x, 0, -at.z}) + Vec3{0, 0.3f, 0}) < 0; });
    daylight.brush(_far);
    for (Built& built : _built) {
        // The three shapes are lit in different ways, so they can be joined only after that.
        drop_unseen(built.matte, above);
        daylight.fall_on(built.matte);
        Daylight::shine(built.glow);
        Daylight::light_up(built.inside);
        built.matte.add(built.glow).add(built.inside);
    }
    // Joins after the loop, or fall_on would light it as well, although brush has dealt with it
    // already.
    _built[NO_HOUSE].matte.add(_far);
    model.set_light_picture(_built_material, daylight.gradient());
    for (size_t i = 0; i < _built.size(); ++i) {
        auto& [at, shape, glow, inside] = _built[i];
        // A house that nothing was built for gets neither mesh nor node.
        if (shape.faces.empty()) {
            continue;
        }
        std::string called = i == NO_HOUSE ? "built" : "house";
        // The shape was lit where it stands on the map. The inverse brings it back to the house's
        // own coordinates, and the node's placement sets it down in the same spot again.
        int node = model.place(model.mesh(called, shape.place(at.inverse()), _built_material), called, at);
        if (i != NO_HOUSE) {
            model.parts.nodes[size_t(node)].tags[velkor::HOUSE_TAG] = true;
        }
    }
}

void Scenery::save(const std::filesystem::path& folder, const Ground& ground, Vec2 start) {
    std::filesystem::create_directories(folder);
    std::string ways = write_glb(footing.make(start));
    std::ofstream(folder / "nav.glb", std::ios::binary) << ways;
    Daylight daylight(land, _shady, _mood, lamps);
    add_built(daylight);
    Image light = add_ground(daylight, ground);
    // Needs the light that add_ground returned, and _far as add_built left it.
    save_webp(folder / "minimap.webp", minimap(ground, light));
    // Comes after add_built and add_ground, which both still put meshes into the model.
    model.save(folder / "map.glb");
}

}  // namespace maps
