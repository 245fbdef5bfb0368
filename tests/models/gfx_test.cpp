/*
 * Pins down how Gfx fits a scene to a quality tier. One group of tests covers what depends on the
 * tier alone: card names, render scale and surroundings. The map tests call upgrade_map once,
 * which sorts the nodes into a MapState, and then pass that state to apply_ranges or apply_shaders
 * to change tier. The character tests change materials in place and undo it. Lit materials and the
 * main tree are shared by the whole process, so the fixture resets both after a test.
 */
#include "models/gfx.h"

#include "engine/scene/light_node.h"
#include "engine/tree/tree.h"
#include "models/map_tags.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace velkor {
namespace {

class GfxTest : public testing::Test {
protected:
    ~GfxTest() override {
        Gfx::set_char_lit(false);
        Tree::main().clear();
    }

    static MeshPtr mesh(MaterialPtr material = {}) { return make_mesh(box_shape({1, 1, 1}), std::move(material)); }
    // The family is what lets Gfx recognise a map material; one without it, like the water further
    // down, keeps its features at tier 3.
    static MaterialPtr map_material(Features features) {
        auto material = std::make_shared<Material>();
        material->family = MAP_FAMILY;
        material->features = std::move(features);
        return material;
    }

    // The tree owns this node and the destructor's clear() ends it, so the reference is good just
    // for the length of a test.
    Node3D& map = Tree::main().root().add<Node3D>();
};

// A higher model number does not mean a higher tier: 618 gives 1 but 630 gives 0. A name without a
// number falls to 0. In the last row two known names occur, and Xclipse has to win over
// SwiftShader.
TEST_F(GfxTest, RecommendsATierForEachCard) {
    struct {
        const char* card;
        int tier;
    } const table[] = {
        {"Adreno (TM) 618", 1}, {"Adreno (TM) 630", 0},    {"Adreno (TM) 650", 1},
        {"Adreno (TM) 730", 2}, {"Adreno (TM)", 0},        {"Mali-G76", 1},
        {"Mali-G72 MP12", 0},   {"Mali-G610 MC6", 1},      {"Mali-G710", 2},
        {"Mali-T880", 0},       {"Immortalis-G715", 2},    {"PowerVR Rogue GE8320", 0},
        {"Xclipse 920", 1},     {"Google SwiftShader", 0}, {"ANGLE (Samsung Xclipse 920) on SwiftShader", 1},
    };
    for (const auto& row : table) {
        EXPECT_EQ(Gfx::device_tier(row.card, true), row.tier) << row.card;
    }
    // For a name that matches nothing, the second argument decides: true gives tier 1, false gives
    // tier 2.
    EXPECT_EQ(Gfx::device_tier("Some Other Card", true), 1);
    EXPECT_EQ(Gfx::device_tier("Some Other Card", false), 2);
}

// A scale passed as third argument goes before the tier's own, which is 0.85 at tier 1. Tier 7 is
// higher than the tiers used elsewhere here and still has to yield 4 samples.
TEST_F(GfxTest, TheViewTakesItsScaleFromTheTierOrTheSettings) {
    View view(make_space());
    Gfx::apply_viewport(view, 0, 0.5f);
    EXPECT_EQ(view.render_scale, 0.5f);
    Gfx::apply_viewport(view, 1);
    EXPECT_EQ(view.render_scale, 0.85f);
    Gfx::apply_viewport(view, 7);
    EXPECT_EQ(view.samples, 4);
}

TEST_F(GfxTest, SurroundingsComeFromTheMapAndTheTier) {
    Environment environment;
    CameraNode& camera = map.add<CameraNode>();
    // Set beforehand because apply_env must leave the ambient colour alone when the map's record
    // says nothing.
    environment.ambient_color = {0.1f, 0.2f, 0.3f};
    Gfx::apply_env(environment, camera, Record(), 0);
    EXPECT_EQ(environment.background, Background::COLOR);
    EXPECT_EQ(environment.background_color, Color(0.62f, 0.74f, 0.88f));
    EXPECT_EQ(environment.fog_color, Color(0.66f, 0.74f, 0.84f));
    EXPECT_EQ(environment.ambient_color, Color(0.1f, 0.2f, 0.3f));
    EXPECT_EQ(camera.far, 1400);

    // The sky's blue of 1 arrives as 0.75 at the top, while the fog colour reaches the ground
    // horizon unchanged.
    Gfx::apply_env(environment, camera, Record{{"sky", List{0.5, 0.5, 1}}, {"fog", List{1, 0.5, 0}}}, 3);
    EXPECT_EQ(environment.background, Background::SKY);
    EXPECT_FLOAT_EQ(environment.sky.top.b, 0.75f);
    EXPECT_EQ(environment.sky.ground_horizon, Color(1, 0.5f, 0));
    EXPECT_FLOAT_EQ(environment.fog_density, 0.000253125f);
    EXPECT_TRUE(environment.glow);
}

// ---- maps

TEST_F(GfxTest, PropsAreSplitIntoCellsAndStayInPlace) {
    std::vector<Placement> places;
    for (int i = 0; i < 25; ++i) {
        places.push_back(Placement::sized({1, 2, 1}).at({float(i * 38), float(i), 50}));  // x from 0 to 912
    }
    MeshNode& props = map.add<MeshNode>(mesh());
    props.set_placement(Placement::moved({0, 3, 0}));
    props.set_copies(places);
    MapState state = Gfx::upgrade_map(map, 1);

    // The last prop stands at x = 912, so its cell index is 912 / SUB rounded down, and one more
    // gives the count including cell 0.
    auto cells = size_t(912 / Gfx::SUB) + 1;
    ASSERT_EQ(state.props.size(), cells);
    EXPECT_EQ(map.children().size(), cells);
    std::vector<Placement> found;
    for (const Ref<MeshNode>& prop : state.props) {
        EXPECT_EQ(prop->range(), 850);
        for (const Placement& copy : prop->copies()) {
            found.push_back(prop->placement() * copy);
        }
    }
    ASSERT_EQ(found.size(), places.size());
    // Comparing by index also demands that cells come in order of x and that copies keep their
    // order within a cell. The y axis carries the height of 2, so a lost size would show here.
    for (size_t i = 0; i < found.size(); ++i) {
        EXPECT_LT(distance(found[i].origin, places[i].origin + Vec3{0, 3, 0}), 0.01f);
        EXPECT_EQ(found[i].y, places[i].y);
    }
}

TEST_F(GfxTest, GrassIsSeenFromNearby) {
    MaterialPtr green = map_material({});
    // This tag sends the copies to state.grass and not to state.props. The two stand 300 apart and
    // must land in different cells.
    green->tags[NEAR_TAG] = true;
    map.add<MeshNode>(mesh(green)).set_copies({{}, Placement::moved({300, 0, 0})});
    MapState state = Gfx::upgrade_map(map, 2);
    EXPECT_TRUE(state.props.empty());
    ASSERT_EQ(state.grass.size(), 2u) << "in cells of its own";
    EXPECT_LT(state.grass[0]->range(), Gfx::PROP[2]);
    Gfx::apply_ranges(state, 3);
    EXPECT_EQ(state.grass[1]->range(), Gfx::GRASS[3]);
}

TEST_F(GfxTest, RangesFollowTheTier) {
    // A negative kind leaves the tag off, so that an untagged node can be compared with an
    // OTHER_TILE one.
    auto add = [&](float range, int kind) -> MeshNode& {
        MeshNode& node = map.add<MeshNode>(mesh());
        node.set_range(range);
        if (kind >= 0) {
            node.set_tag(TILE_TAG, kind);
        }
        return node;
    };
    MeshNode &plants = add(832, PLANT_TILE), &other = add(832, OTHER_TILE), &untagged = add(832, -1),
             &everywhere = add(0, LIGHTMAPPED_TILE), &gone = add(832, -1);
    MapState state = Gfx::upgrade_map(map, 0);
    EXPECT_EQ(plants.range(), 880);
    EXPECT_EQ(other.range(), 887.5f);
    EXPECT_EQ(untagged.range(), 887.5f);
    // A range of 0 means no limit and has to stay 0 at both tiers; a computed range would make the
    // node vanish at a distance.
    EXPECT_EQ(everywhere.range(), 0);
    // Freed between the upgrade and the next change of tier: the state may still list this node,
    // and apply_ranges has to pass over it.
    gone.free();
    Gfx::apply_ranges(state, 3);
    EXPECT_EQ(plants.range(), 1730);
    EXPECT_EQ(untagged.range(), 2325);
    EXPECT_EQ(everywhere.range(), 0);
}

TEST_F(GfxTest, MapMaterialsChangeTheirShaderWithTheTierAndKeepTheRest) {
    // The materials are reached in different ways: wall is shared by two nodes, ground hangs on a
    // node as an override, and water lacks the map family.
    MaterialPtr wall = map_material({TEXTURED}), ground = map_material({TEXTURED, LIGHTMAP});
    auto water = std::make_shared<Material>();
    wall->parameters.set("tint", Color{1, 0.5f, 0});
    MeshPtr house = mesh(wall);
    house->add(Surface(plane_shape({1, 1}), water));
    map.add<MeshNode>(house).set_copies({{}});
    map.add<MeshNode>(mesh(wall)).set_surface_material(0, ground);
    MapState state = Gfx::upgrade_map(map, 0);
    EXPECT_EQ(wall->features, Features({TEXTURED}));

    Gfx::apply_shaders(state, 3);
    EXPECT_EQ(wall->features, Features({TEXTURED, "PIXEL_LIGHT", "GRADED"}));
    // A lightmapped material gets no PIXEL_LIGHT, unlike the wall.
    EXPECT_EQ(ground->features, Features({TEXTURED, LIGHTMAP, "GRADED"}));
    EXPECT_EQ(water->features, Features());
    EXPECT_EQ(wall->parameters.value("tint"), Vec4(1, 0.5f, 0, 1));

    // Going back down must take the added features off again and leave those that the material
    // came with.
    Gfx::apply_shaders(state, 1);
    EXPECT_EQ(wall->features, Features({TEXTURED}));
    EXPECT_EQ(ground->features, Features({TEXTURED, LIGHTMAP}));
}

// ---- characters

TEST_F(GfxTest, CharactersAreLitAndGoBackToWhatTheyWere) {
    auto flat = std::make_shared<Material>();
    flat->lit = false;
    // A copy of flat that differs in blending alone, which is enough to keep it unlit.
    auto veil = std::make_shared<Material>(*flat);
    veil->transparency = Transparency::BLEND;
    auto metal = std::make_shared<Material>();
    Node3D& actor = map.add<Node3D>();
    actor.add<MeshNode>(mesh(flat));
    actor.add<MeshNode>(mesh(veil));
    actor.add<MeshNode>(mesh(metal));
    auto ghost = std::make_shared<Material>(*flat);
    // The override hides ghost behind veil, so ghost is not shown and must stay unlit.
    actor.add<MeshNode>(mesh(ghost)).set_material(veil);

    Gfx::lit_model(actor, true);
    EXPECT_TRUE(flat->lit);
    EXPECT_EQ(flat->rim, 0.5f);
    EXPECT_FALSE(veil->lit);
    EXPECT_FALSE(ghost->lit);
    // The copy starts out with lit set and a rim of 0.5. Undoing therefore cannot go by the values
    // it had when it was first met, and it must still end up unlit with a rim of 0.
    auto dyed = std::make_shared<Material>(*flat);  // made while its model was lit
    actor.add<MeshNode>(mesh(dyed));
    Gfx::lit_model(actor, true);
    // These are flat and dyed; metal was lit from the start and does not count, so it also stays
    // lit afterwards.
    EXPECT_EQ(Gfx::lit_materials(), 2u);

    flat = nullptr;
    Gfx::set_char_lit(false);
    EXPECT_FALSE(dyed->lit);
    EXPECT_EQ(dyed->rim, 0);
    EXPECT_TRUE(metal->lit);
    EXPECT_EQ(Gfx::lit_materials(), 0u);
}

TEST_F(GfxTest, ShadowsAndSunComeOnceAndGo) {
    Node3D& actor = map.add<Node3D>();
    // The sizes fit three times the radius, held between 11 and 150: 2 would give 6 and becomes
    // 11, 100 would give 300 and becomes 150, 10 gives 30. Going from 100 down to 10 shows that
    // the one blob is resized both ways.
    for (auto [radius, size] : {std::pair(2.f, 11.f), {100.f, 150.f}, {10.f, 30.f}}) {
        Gfx::blob(actor, radius, true);
        ASSERT_EQ(actor.children().size(), 1u);
        EXPECT_EQ(actor.first<MeshNode>()->placement().x.x, size);
    }
    Gfx::blob(actor, 2, false);
    // Taking away a shadow that is already gone must do no harm.
    Gfx::blob(actor, 2, false);
    EXPECT_TRUE(actor.children().empty());

    Gfx::sun(map, true);
    Gfx::sun(map, true);
    EXPECT_EQ(map.all<LightNode>().size(), 1u);
    // The light's -z axis has to point against SUN_DIR.
    EXPECT_LT(distance(-map.first<LightNode>()->global().z, normalized(-Gfx::SUN_DIR)), 0.001f);
    Gfx::sun(map, false);
    EXPECT_EQ(map.first<LightNode>(), nullptr);
}

}  // namespace
}  // namespace velkor
