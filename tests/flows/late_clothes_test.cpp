#include "core/settings.h"
#include "core/tables.h"
#include "engine/files/json_files.h"
#include "engine/files/tables.h"
#include "engine/scene/mesh_node.h"
#include "lobby/updates.h"
#include "player.h"
#include "release.h"
#include "world/actors.h"

namespace velkor {
namespace {

struct LateClothesTest : Player {
    Folder release{gateway.folder.path("release")};

    // A coat whose model isn't on the device, although the tables know it.
    LateClothesTest() {
        Record wear = engine::tables().record("data/pc/itemwear.json");
        wear["50,99"] = List(20, Value("late_coat"));
        publish(
            release, "tables",
            {{"data/pc/itemwear.json", write_json(wear)}, {"data/pc/partpack.json", R"({"late_coat": "outfit_9"})"}});
        EXPECT_TRUE(resources().mount(release.path("tables.pck"), Mount::REPLACE));
        app->tables.load_tables();
        std::string model = *resources().read_bytes("data/pc/parts/m_school1_body.glb");
        Value coat = publish(release, "outfit_9", {{"data/pc/parts/late_coat.glb", std::move(model)}});
        Value mask = publish(release, "outfit_8", {{"data/pc/parts/late_mask.glb", "nobody wears it"}});
        for (Value* pack : {&coat, &mask}) {
            set(pack->get_object(), "need", false);
        }
        write_json_file(release, "manifest.json", {{"content", 32}, {"packs", {mask, coat}}});
    }
    bool wears_coat() const {
        std::vector<MeshNode*> meshes = world().actors.player->all<MeshNode>();
        return std::ranges::any_of(meshes, [](MeshNode* mesh) { return as_text(mesh->tag("part")) == "late_coat"; });
    }
};

TEST_F(LateClothesTest, come_when_somebody_puts_them_on) {
    play([](LateClothesTest& t) -> Task<> {
        set(t.app->settings.stg, "prefetch", false);
        t.app->settings.cfg_apply();
        t.app->updates.run();
        co_await t.wait_for(Screen::LOGIN);
        co_await t.enter();
        t.app->dispatcher.take({{"t", "myputon"}, {"slot", 1}, {"id", {50, 99}}});
        for (double end = now() + 20; !t.wears_coat() && now() < end;) {
            co_await next_frame();
        }
        EXPECT_TRUE(t.wears_coat());
        EXPECT_FALSE(resources().exists("data/pc/parts/late_mask.glb")) << "the player wants no others";
    }(*this));
}

}  // namespace
}  // namespace velkor
