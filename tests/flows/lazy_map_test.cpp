#include "core/tables.h"
#include "engine/files/json_files.h"
#include "engine/net/dispatcher.h"
#include "lobby/session.h"
#include "lobby/updates.h"
#include "player.h"
#include "release.h"
#include "updates/pack_folder.h"
#include "world/scenery.h"
#include "world/world.h"

#include <fstream>

namespace velkor {
namespace {

// An attic that comes only when somebody goes there, with a creature that lives nowhere else.
struct LazyMapTest : Player {
    Folder release{gateway.folder.path("release")};

    LazyMapTest() {
        PackWriter tables(release.path("tables.pck"));
        List maps = app->tables.maps();
        maps.push_back({{"mid", 3}, {"id", "attic"}, {"name", "ห้องใต้หลังคา"}, {"lazy", true}, {"crows", {"0,99"}}});
        maps.push_back({{"mid", 4}, {"id", "cellar"}, {"name", "ห้องใต้ดิน"}, {"lazy", true}});
        tables.add("data/maps.json", write_json(Record{{"maps", std::move(maps)}}));
        Record monsters = app->tables.crow_tab();
        monsters["0,99"] = {{"n", "ค้างคาว"}, {"t", "mob"}, {"g", "mob_bat.glb"}};
        tables.add("data/crows.json", write_json(monsters));
        tables.add("data/crowpack.json", R"({"mob_bat.glb": "crow_attic"})");
        EXPECT_TRUE(tables.finish() && resources().mount(release.path("tables.pck"), Mount::REPLACE));
        app->tables.load_tables();
    }

    Task<> enter() {
        co_await sign_in_and_pick("lom");
        co_await hand.press("SELECT_CHARACTER_GAME_START");
        co_await wait_for(Screen::GAME);
    }
    Task<> go_to(int map) {
        app->dispatcher.take({{"t", "gateout"}, {"map", {map, 0}}, {"pos", {0, 0, 0}}});
        co_await wait_for(Screen::GAME);
    }
};

TEST_F(LazyMapTest, is_downloaded_when_somebody_goes_there) {
    play([](LazyMapTest& t) -> Task<> {
        co_await t.enter();
        co_await t.go_to(3);
        EXPECT_FALSE(t.app->now.world->tables.move_ok) << "it can't be had, so another map is shown";
        co_await t.hand.see("ดาวน์โหลดแผนที่ ห้องใต้หลังคา ไม่สำเร็จ");

        Value map = publish(t.release, "map_attic",
                            {{"data/maps/attic/map.glb", *resources().read_bytes("data/maps/forest/map.glb")}});
        Value bat = publish(t.release, "crow_attic",
                            {{"data/crow/mob_bat.glb", *resources().read_bytes("data/crow/mob_fox.glb")}});
        Value cellar = publish(t.release, "map_cellar", {{"data/maps/cellar/map.glb", "whole"}});
        std::string damaged = *t.release.read("map_cellar.pck");
        damaged[damaged.find("whole")] = 'x';
        t.release.write("map_cellar.pck", damaged);
        cellar.as_object()["sha256"] = to_hex(sha256(damaged));
        write_json_file(t.release, "manifest.json", {{"content", 32}, {"lazy", {map, bat, cellar}}});
        t.app->session.do_leave();
        t.app->updates.run();
        co_await t.wait_for(Screen::LOGIN);
        co_await t.enter();
        co_await t.go_to(3);
        EXPECT_TRUE(t.app->now.world->tables.move_ok);
        EXPECT_TRUE(t.app->now.world->scenery.map_root);
        EXPECT_TRUE(resources().exists("data/crow/mob_bat.glb"));

        // The device's memory loses a byte.
        PackFolder packs;
        std::fstream file(packs.files().path(packs.file("map_attic")), std::ios::in | std::ios::out);
        file.seekp(packs.files().size(packs.file("map_attic")) / 2).put('x').flush();
        co_await t.go_to(1);
        co_await t.go_to(3);
        EXPECT_TRUE(t.app->now.world->tables.move_ok);
        EXPECT_TRUE(t.app->now.world->scenery.map_root) << "it came anew";

        co_await t.go_to(4);
        EXPECT_FALSE(t.app->now.world->tables.move_ok) << "it was damaged when it was published";
    }(*this));
}

}  // namespace
}  // namespace velkor
