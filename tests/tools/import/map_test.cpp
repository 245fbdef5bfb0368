#include "import/map.h"

#include "models/map_tags.h"

#include <gtest/gtest.h>

namespace packaging {
namespace {

using namespace velkor;

// A source map in the making. Meshes are flat squares, so that sizes are easily told.
struct Source : ModelParts {
    Source() { add(ModelNode{.name = "village", .placement = Placement::moved({1000, 0, 0})}); }

    int material(std::string name, MaterialData look = {}) {
        look.name = std::move(name);
        return add(ModelMaterial{.look = std::move(look)});
    }
    // A square whose diagonal is this long, cut into so many triangles.
    int square(float diagonal, int material = -1, int triangles = 2) {
        float side = diagonal / std::sqrt(2.f);
        MeshArrays arrays = plane_shape({side, side});
        std::vector<uint32_t> once = arrays.indices;
        while (int(arrays.indices.size()) < triangles * 3) {
            arrays.indices.push_back(once[arrays.indices.size() % 6]);
        }
        return add(ModelMesh{make_mesh(arrays), {material}});
    }
    // Places are told from the middle of the first cell.
    void place(int mesh, Vec3 at = {}, Vec3 size = {1, 1, 1}) {
        Vec3 middle = at + Vec3{100 - 1000, 0, 100};
        ModelParts::add(
            ModelNode{.name = "", .parent = 0, .placement = Placement::sized(size).at(middle), .mesh = mesh});
    }
    using ModelParts::add;
};

std::string stats(const ModelParts& map) { return write_json(map.nodes[0].tags.at("vk_stats")); }
const Surface& surface_of(const ModelParts& map, const ModelNode& node) {
    return map.meshes[size_t(node.mesh)].mesh->surface(0);
}

TEST(MapImportTest, RepeatedSmallMeshesBecomeProps) {
    struct {
        int uses;
        float diagonal;
        const char* wanted;
    } const table[] = {
        {10, 50, R"({"in_nodes":10,"merged":0,"mm":1,"mm_inst":10})"},
        {9, 50, R"({"in_nodes":9,"merged":1,"mm":0,"mm_inst":0})"},
        {10, 450, R"({"in_nodes":10,"merged":1,"mm":0,"mm_inst":0})"},
    };
    for (const auto& row : table) {
        Source source;
        int mesh = source.square(row.diagonal);
        for (int i = 0; i < row.uses; ++i) {
            source.place(mesh, {float(i), 0, 0});
        }
        ModelParts map = import_map(source);
        EXPECT_EQ(map.nodes[0].name, "MapOpt");
        EXPECT_EQ(stats(map), row.wanted);
    }
}

TEST(MapImportTest, PropsAreCutIntoCellsAndStandWhereTheyStood) {
    Source source;
    int mesh = source.square(50);
    for (int i = 0; i < 12; ++i) {
        source.place(mesh, {float(i) * 200, 5, 0}, {1, 2, 1});  // x from 100 to 2300
    }
    ModelParts map = import_map(source);
    ASSERT_EQ(map.nodes.size(), 3u);
    EXPECT_EQ(map.nodes[1].name, "mm0");
    EXPECT_EQ(map.nodes[1].copies.size(), 6u);
    EXPECT_EQ(map.nodes[1].range, 520);
    EXPECT_EQ(map.nodes[2].copies[0], Placement::sized({1, 2, 1}).at({1300, 5, 100}));
    EXPECT_EQ(map.nodes[1].mesh, map.nodes[2].mesh);
}

TEST(MapImportTest, TheRestIsMergedByMaterialAndCell) {
    struct {
        float diagonal;
        int triangles;
        int meshes;
        float range;
    } const table[] = {
        {100, 2, 2, 832},      // small: one for each cell
        {300, 2, 2, 832},      // just so
        {301, 2, 1, 0},        // big: one for all
        {1300, 1000, 1, 0},    // not dense enough to be cut
        {1300, 1002, 4, 832},  // each in two tiles
    };
    for (const auto& row : table) {
        Source source;
        int wood = source.material("wood");
        source.place(source.square(row.diagonal, wood, row.triangles));
        source.place(source.square(row.diagonal, wood, row.triangles), {400, 0, 0});
        source.place(source.square(10, source.material("stone")));
        ModelParts map = import_map(source);
        EXPECT_EQ(map.meshes.size() - 1, size_t(row.meshes)) << row.diagonal << " " << row.triangles;
        EXPECT_EQ(map.nodes[1].range, row.range) << row.diagonal;
        EXPECT_EQ(map.nodes[1].name, "m0");
    }
}

TEST(MapImportTest, AHouseStaysAMeshOfItsOwn) {
    Source source;
    int mesh = source.square(50);
    source.place(mesh);
    source.place(mesh, {300, 5, 0});
    source.nodes.back().tags[HOUSE_TAG] = true;
    ModelParts map = import_map(source);
    const ModelNode& house = map.nodes.back();
    EXPECT_TRUE(house.tags.contains(HOUSE_TAG));
    EXPECT_EQ(house.placement.origin, (Vec3{400, 5, 100})) << "its heights count from its foot";
    EXPECT_EQ(map.meshes.size(), 2) << "and the other is merged without it";
}

TEST(MapImportTest, TilesTellWhatGrowsOnThem) {
    std::pair<const char*, int> const table[] = {{"Grass_01", PLANT_TILE},
                                                 {"plant_fern", PLANT_TILE},
                                                 {"plant_rose", PLANT_TILE},
                                                 {"plant_pine01", OTHER_TILE},
                                                 {"Earth", OTHER_TILE}};
    for (const auto& [name, kind] : table) {
        Source source;
        source.place(source.square(1300, source.material(name), 1002));
        EXPECT_EQ(import_map(source).nodes[1].tags.at(TILE_TAG), Value(kind)) << name;
    }
    Source source;
    int lit = source.material("grass", {.occlusion_on_uv2 = true});
    source.materials[size_t(lit)].textures.emplace_back("occlusion_texture", ModelTexture{0});
    source.place(source.square(1300, lit, 1002));
    ModelParts map = import_map(source);
    EXPECT_EQ(map.nodes[1].tags.at(TILE_TAG), Value(int(LIGHTMAPPED_TILE)));
    EXPECT_EQ(map.nodes[1].range, 0);
}

// What a triangle's corners say and what its normals say must agree, and both must point up.
TEST(MapImportTest, MirroredAndUnevenPlacementsStayFrontFacing) {
    for (Vec3 size : {Vec3{-1, 1, 1}, Vec3{2, -1, 1}, Vec3{1, 3, 0.5f}, Vec3{-1, 1, -1}}) {
        Source source;
        source.place(source.square(100), {}, size);
        ModelParts map = import_map(source);
        MeshArrays arrays = surface_of(map, map.nodes[1]).arrays();
        Vec3 a = arrays.positions[arrays.indices[0]], b = arrays.positions[arrays.indices[1]],
             c = arrays.positions[arrays.indices[2]];
        float up = size.y < 0 ? -1 : 1;
        EXPECT_GT(cross(b - a, c - a).y * up, 0) << size.x << " " << size.y << " " << size.z;
        EXPECT_NEAR(arrays.normals[0].y, up, 0.01f) << size.x << " " << size.y << " " << size.z;
    }
}

TEST(MapImportTest, SecondTexturePlacesSurviveAMergeWithSurfacesThatHaveNone) {
    Source source;
    int wood = source.material("wood");
    MeshArrays lit = plane_shape({10, 10});
    lit.uv2.assign(lit.positions.size(), {0.5f, 0.25f});
    source.place(source.square(10, wood));
    source.place(source.add(ModelMesh{make_mesh(lit), {wood}}));
    source.place(source.square(10, wood));
    ModelParts map = import_map(source);
    ASSERT_EQ(map.meshes.size(), 1u);
    std::vector<Vec2> uv2 = surface_of(map, map.nodes[1]).arrays().uv2;
    ASSERT_EQ(uv2.size(), 12u);
    EXPECT_EQ(uv2[0], Vec2());
    EXPECT_EQ(uv2[4], Vec2(0.5f, 0.25f));
    EXPECT_EQ(uv2[11], Vec2());
}

TEST(MapImportTest, MaterialsGetTheMapsShader) {
    Source source;
    int leaf =
        source.material("leaf", {.transparency = Transparency::BLEND, .two_sided = true, .base_color = {0.5f, 1, 0}});
    source.materials[0].textures = {{"base_texture", {1}},
                                    {"occlusion_texture", {0}}};  // no light: on the first places
    int wall = source.material("wall", {.occlusion_on_uv2 = true});
    source.materials[1].textures = {{"occlusion_texture", {0}}, {"normal_texture", {1}}};
    int water = source.material("river", {.family = "water", .transparency = Transparency::BLEND});
    for (int material : {leaf, wall, water, -1, leaf}) {
        source.place(source.square(10, material));
    }
    ModelParts map = import_map(source);
    ASSERT_EQ(map.materials.size(), 4u);

    const ModelMaterial& cut = map.materials[0];
    EXPECT_EQ(cut.look.name, "leaf");
    EXPECT_EQ(cut.look.family, "map");
    EXPECT_EQ(cut.look.transparency, Transparency::CUT);
    EXPECT_EQ(cut.look.alpha_cut, 0.5f);
    EXPECT_TRUE(cut.look.two_sided);
    EXPECT_EQ(cut.features, std::vector<std::string>{"TEXTURED"});
    EXPECT_EQ(cut.values[0], std::pair("tint" + std::string(), Vec4{0.5f, 1, 0, 1}));
    EXPECT_EQ(cut.textures[0], std::pair("tex" + std::string(), ModelTexture{1}));

    const ModelMaterial& lit = map.materials[1];
    EXPECT_EQ(lit.features, std::vector<std::string>{"LIGHTMAP"});
    ASSERT_EQ(lit.textures.size(), 1u);
    EXPECT_EQ(lit.textures[0].first, "lm");
    EXPECT_EQ(lit.textures[0].second.options, TextureOptions::surface(Filter::SMOOTH, Wrap::CLAMP));

    EXPECT_EQ(map.materials[2].look.family, "water");
    EXPECT_EQ(map.materials[3].look.family, "map");
}

}  // namespace
}  // namespace packaging
