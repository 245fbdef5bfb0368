#include "engine/files/resources.h"
#include "engine/files/pack_writer.h"
#include "engine/files/tables.h"

#include "temporary_folder.h"

#include <thread>

namespace engine {
namespace {

class ResourcesTest : public WithFolder {
protected:
    // A pack in which every file holds the pack's own name.
    std::string pack(const std::string& name, std::initializer_list<const char*> paths) {
        PackWriter writer(files.path(name));
        for (const char* path : paths) {
            writer.add(path, name);
        }
        EXPECT_TRUE(writer.finish());
        return files.path(name);
    }

    Resources tree;
};

TEST_F(ResourcesTest, the_order_of_mounts_decides) {
    files.write("data/packaged", "data");
    files.write("data/both", "data");
    files.write("built/both", "built");
    tree.add_packaged(std::make_unique<PackagedFolder>(root + "/data"));
    tree.add_packaged(std::make_unique<PackagedFolder>(root + "/built"));

    EXPECT_TRUE(tree.mount(pack("code", {"both", "code"}), Mount::REPLACE));
    EXPECT_TRUE(tree.mount(pack("early", {"both", "packaged", "code", "shared", "early"}), Mount::KEEP));
    EXPECT_TRUE(tree.mount(pack("late", {"shared", "late", "table"}), Mount::KEEP));
    EXPECT_FALSE(tree.mount(files.path("missing"), Mount::KEEP));
    EXPECT_EQ(tree.read_bytes("both"), "code");
    EXPECT_EQ(tree.read_bytes("packaged"), "data");
    EXPECT_EQ(tree.read_bytes("code"), "code");
    EXPECT_EQ(tree.read_bytes("shared"), "early");
    EXPECT_EQ(tree.read_bytes("late"), "late");

    EXPECT_FALSE(tree.exists("live"));
    EXPECT_TRUE(tree.mount(pack("live", {"packaged", "table", "live"}), Mount::REPLACE));
    EXPECT_TRUE(tree.exists("live"));
    EXPECT_EQ(tree.read_bytes("packaged"), "live");
    EXPECT_EQ(tree.read_bytes("table"), "live");
}

TEST_F(ResourcesTest, is_one_tree_that_nothing_leads_out_of) {
    files.write("packaged/maps/a/one", "");
    files.write("outside", "secret");
    tree.add_packaged(std::make_unique<PackagedFolder>(root + "/packaged"));
    ASSERT_TRUE(tree.mount(pack("p", {"maps/a/two", "maps/b/three", "mapsx"}), Mount::KEEP));

    using Names = std::vector<std::string>;
    EXPECT_EQ(tree.list(""), (Names{"maps/", "mapsx"}));
    EXPECT_EQ(tree.list("maps"), (Names{"a/", "b/"}));
    EXPECT_EQ(tree.list("maps/a/"), (Names{"one", "two"}));
    EXPECT_EQ(tree.walk("maps"), (Names{"maps/a/one", "maps/a/two", "maps/b/three"}));
    EXPECT_EQ(tree.walk(""), (Names{"maps/a/one", "maps/a/two", "maps/b/three", "mapsx"}));
    for (std::string_view path : {"../outside", "/etc/passwd", "maps/../../outside", "Maps/a/one", "maps/a", ""}) {
        EXPECT_FALSE(tree.exists(path)) << path;
        EXPECT_FALSE(tree.read_bytes(path)) << path;
    }
    EXPECT_EQ(tree.list(".."), Names());
    EXPECT_EQ(tree.walk("/etc"), Names());
}

TEST_F(ResourcesTest, a_mounted_pack_outlives_its_file) {
    ASSERT_TRUE(tree.mount(pack("p", {"deleted"}), Mount::KEEP));
    pack("p", {"deleted", "replaced"});
    EXPECT_EQ(tree.read_bytes("deleted"), "p");
    files.remove("p");
    EXPECT_EQ(tree.read_bytes("deleted"), "p");
    EXPECT_FALSE(tree.exists("replaced"));
}

TEST_F(ResourcesTest, workers_read_while_packs_are_mounted) {
    ASSERT_TRUE(tree.mount(pack("first", {"shared"}), Mount::KEEP));
    std::atomic<bool> done = false;
    std::atomic<int> wrong = 0;
    std::vector<std::thread> readers;
    for (int i = 0; i < 3; ++i) {
        readers.emplace_back([&] {
            while (!done) {
                wrong += tree.read_bytes("shared") != "first";
                wrong += tree.walk("").empty();
            }
        });
    }
    for (int i = 0; i < 50; ++i) {
        std::string name = std::to_string(i);
        ASSERT_TRUE(tree.mount(pack(name, {"shared", name.c_str()}), Mount::KEEP));
    }
    done = true;
    for (std::thread& reader : readers) {
        reader.join();
    }
    EXPECT_EQ(wrong, 0);
}

TEST_F(ResourcesTest, tables_are_read_once_and_again_after_a_mount) {
    files.write("packaged/maps.json", "\xEF\xBB\xBF{\"maps\": [1, 2]}");
    files.write("packaged/broken.json", "{\"maps\": [1, 2");
    tree.add_packaged(std::make_unique<PackagedFolder>(root + "/packaged"));
    Tables tables(tree);
    const Record& maps = tables.record("maps.json");
    EXPECT_EQ(list(maps, "maps").size(), 2u);
    EXPECT_EQ(&tables.record("maps.json"), &maps);
    EXPECT_TRUE(tables.list("maps.json").empty());
    EXPECT_TRUE(tables.record("broken.json").empty());
    EXPECT_TRUE(tables.list("late.json").empty());

    PackWriter writer(files.path("live"));
    writer.add("maps.json", "{\"maps\": [3]}");
    writer.add("late.json", "[1]");
    ASSERT_TRUE(writer.finish() && tree.mount(files.path("live"), Mount::REPLACE));
    EXPECT_EQ(tables.list("late.json").size(), 1u);
    EXPECT_EQ(&tables.record("maps.json"), &maps);
    tables.forget();
    EXPECT_EQ(list(tables.record("maps.json"), "maps").size(), 1u);
    EXPECT_EQ(list(maps, "maps").size(), 2u);
}

}  // namespace
}  // namespace engine
