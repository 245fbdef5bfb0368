#include "import/importer.h"

#include "../../engine/files/temporary_folder.h"
#include "engine/render/astc.h"
#include "engine/scene/glb_reader.h"
#include "engine/scene/glb_writer.h"

#include <gtest/gtest.h>

namespace packaging {
namespace {

TEST(ImporterTest, FoldersTellWhatAFileIs) {
    std::pair<const char*, Kind> const table[] = {
        {"data/pc/parts/m_hair00.glb", Kind::CHARACTER},
        {"data/crow/mob_puff.glb", Kind::ACTOR},
        {"data/char/m_0.glb", Kind::ACTOR},
        {"data/maps/1/map.glb", Kind::MAP},
        {"data/maps/1/nav.glb", Kind::PLAIN},
        {"data/maps/1/minimap.webp", Kind::COPY},
        {"data/fx/mesh/ring.glb", Kind::PLAIN},
    };
    for (const auto& [path, kind] : table) {
        EXPECT_EQ(kind_of(path), kind) << path;
    }
}

class ImporterFolderTest : public WithFolder {
protected:
    bool run() { return Importer(sources, assets).run(); }

    static std::string model(float size) {
        ModelParts parts;
        Image image(200, 200);
        parts.add(ModelPicture{"fur", std::make_shared<std::string>(encode_png(image))});
        parts.add(ModelPicture{"normals", std::make_shared<std::string>(encode_png(image))});
        parts.add(ModelMaterial{.textures = {{"base_texture", {0}}, {"normal_texture", {1}}}});
        parts.add(ModelMesh{make_mesh(box_shape({size, 1, 1})), {0}});
        parts.add(ModelNode{.name = "puff"});
        parts.add(ModelNode{.name = "body", .parent = 0, .mesh = 0});
        return write_glb(parts);
    }

    Folder sources{root + "/sources"}, assets{root + "/assets"};
};

TEST_F(ImporterFolderTest, FiguresHaveFewerTrianglesFromFarAway) {
    ModelParts round;
    MeshPtr ball = make_mesh(capsule_shape(5, 18, 64, 32));
    round.add(ModelMesh{ball, {-1}});
    round.add(ModelNode{.name = "ball", .mesh = 0});
    sources.write("data/crow/ball.glb", write_glb(round));
    ASSERT_TRUE(run());
    std::optional<ModelParts> parts = read_glb(assets.read("data/crow/ball.glb").value_or(""));
    ASSERT_TRUE(parts);
    const Surface& surface = parts->meshes[0].mesh->surface(0);
    EXPECT_LT(surface.indices.size(), ball->surface(0).indices.size() / 2);
    EXPECT_LT(surface.coarse.size(), surface.indices.size());
    EXPECT_GE(surface.coarse.size(), 30u);
    EXPECT_NEAR(surface.box.size().y, 18, 0.5);
}

TEST_F(ImporterFolderTest, PacksWhatChangedAndOnlyThat) {
    const char* puff = "data/crow/puff.glb";
    sources.write(puff, model(1));
    sources.write("ui/coin.webp", "a coin");
    ASSERT_TRUE(run());
    EXPECT_EQ(assets.read("ui/coin.webp"), "a coin");
    std::optional<ModelParts> parts = read_glb(assets.read(puff).value_or(""));
    ASSERT_TRUE(parts);
    ASSERT_EQ(parts->pictures.size(), 1u);
    EXPECT_TRUE(is_astc(*parts->pictures[0].bytes));

    assets.write(puff, "not touched");
    sources.write("ui/coin.webp", "another coin");
    ASSERT_TRUE(run());
    EXPECT_EQ(assets.read(puff), "not touched");
    EXPECT_EQ(assets.read("ui/coin.webp"), "another coin");

    sources.write(puff, model(2));
    ASSERT_TRUE(run());
    EXPECT_TRUE(read_glb(assets.read(puff).value_or("")));
}

TEST_F(ImporterFolderTest, ABrokenModelFailsAloneAndIsTriedAgain) {
    sources.write("data/crow/broken.glb", "no model");
    sources.write("data/crow/puff.glb", model(1));
    EXPECT_FALSE(run());
    EXPECT_TRUE(assets.exists("data/crow/puff.glb"));
    EXPECT_FALSE(assets.exists("data/crow/broken.glb"));
    EXPECT_FALSE(run());
}

}  // namespace
}  // namespace packaging
