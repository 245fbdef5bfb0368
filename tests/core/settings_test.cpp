#include "core/settings.h"

#include "../engine/files/temporary_folder.h"
#include "engine/app/app.h"
#include "engine/files/folder.h"
#include "engine/sound/sounds.h"
#include "engine/tree/tree.h"
#include "models/gfx.h"
#include "world/world.h"

#include <gtest/gtest.h>

#include <filesystem>

namespace velkor {
namespace {

struct SettingsTest : testing::Test {
    engine::App program{{.user_folder = fresh_folder("settings").path("home"), .headless = true}};
    Sounds sounds;
    Settings settings{program, sounds};

    SettingsTest() { std::filesystem::remove_all(user_files().path("settings.json")); }

    void load(std::string_view file) {
        user_files().write("settings.json", file);
        settings.cfg_load();
    }
    int tier_after_choosing(int tier) {
        set(settings.stg, "gq", tier);
        settings.cfg_apply();
        return settings.gq_eff();
    }
};

TEST_F(SettingsTest, first_run_suits_the_device_and_writes_nothing) {
    settings.cfg_load();
    EXPECT_LE(integer(settings.stg, "gq", 9), 2);
    EXPECT_EQ(integer(settings.stg, "bgm"), 60);
    settings.cfg_apply();
    EXPECT_EQ(program.frame_cap(), 60);
    EXPECT_FALSE(user_files().exists("settings.json"));
}

TEST_F(SettingsTest, takes_from_the_file_what_makes_sense) {
    load(R"({"fps":30.0,"scale":1,"bgm":"loud","names":false,"later":{"a":[1.0]},"menu_recent":["PET"]})");
    EXPECT_EQ(write_json(at(settings.stg, "fps")), "30");
    EXPECT_EQ(integer(settings.stg, "bgm"), 60);
    EXPECT_FALSE(truth(settings.stg, "names", true));
    settings.cfg_save();
    load(*user_files().read("settings.json"));
    EXPECT_EQ(write_json(at(settings.stg, "later")), R"({"a":[1]})") << "what a later version chose must survive";

    for (const char* damaged : {"[1,2]", R"({"gq":3,"fps)", ""}) {
        load(damaged);
        EXPECT_EQ(integer(settings.stg, "gq"), Gfx::device_tier()) << "as at the first start";
    }
    load(R"({"gq":99,"fps":1e300,"sfx":-5,"scale":-1e99,"bgm":1e99,"dist":0,"full":-7})");
    settings.cfg_apply();
    EXPECT_EQ(settings.gq_eff(), 3);
    EXPECT_EQ(integer(settings.stg, "fps"), 60);
    EXPECT_EQ(real(settings.stg, "scale"), 0.6);
    EXPECT_EQ(integer(settings.stg, "dist"), 160) << "else nobody would be seen";
}

TEST_F(SettingsTest, a_new_choice_lifts_the_cap_on_quality) {
    EXPECT_EQ(tier_after_choosing(2), 2);
    settings.set_gq_cap(1);
    EXPECT_EQ(tier_after_choosing(2), 1) << "another setting changed";
    EXPECT_EQ(tier_after_choosing(3), 3);
}

TEST_F(SettingsTest, effects_are_as_many_as_the_tier_or_the_player_wants) {
    Record me;
    World& world = Tree::main().root().add<World>(me);
    struct {
        int tier, chosen, most;
    } const table[] = {{0, 0, 16}, {2, 0, 40}, {3, 2, 24}, {0, 1, 60}, {3, 99, 16}};
    for (const auto& row : table) {
        set(settings.stg, "gq", row.tier);
        set(settings.stg, "fxd", row.chosen);
        set(settings.stg, "fxs", row.tier > 0);
        settings.to_world(world);
        EXPECT_EQ(world.wfx.fx.max_live, row.most) << row.tier << " " << row.chosen;
        EXPECT_EQ(world.options.fx_self, row.tier > 0);
    }
    Tree::main().clear();
}

}  // namespace
}  // namespace velkor
