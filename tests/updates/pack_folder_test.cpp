#include "updates/pack_folder.h"

#include "../engine/files/temporary_folder.h"
#include "engine/files/json_files.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::EndsWith;

Value entry(std::string_view id, std::string_view file, std::string_view digest = "d1", int64_t size = 3) {
    return {{"id", id}, {"file", file}, {"sha256", digest}, {"size", size}};
}

struct PackFolderTest : WithFolder {
    PackFolderTest() {
        set_user_folder(root);
        packs.emplace();
    }
    void put(std::string_view name) { packs->files().write(name, "123"); }

    std::optional<PackFolder> packs;
};

TEST_F(PackFolderTest, a_new_version_takes_the_place_of_the_old_one) {
    EXPECT_TRUE(packs->empty());
    for (std::string_view file : {"b1.pck", "b2.pck", "a.pck"}) {
        put(file);
    }
    packs->keep(entry("b", "b1.pck"));
    packs->keep(entry("a", "a.pck"));
    packs->keep(entry("b", "b2.pck", "d2"));
    EXPECT_TRUE(packs->is_current(entry("b", "b2.pck", "d2")));
    EXPECT_FALSE(packs->is_current(entry("b", "b2.pck", "d3")));
    EXPECT_THAT(PackFolder().all(), ElementsAre(EndsWith("packs/a.pck"), EndsWith("packs/b2.pck")));
    EXPECT_THAT(packs->files().list(), ElementsAre("a.pck", "b2.pck", "state.bak.json", "state.json"));

    packs->keep(entry("c", "a.pck"));
    packs->drop("a");
    EXPECT_TRUE(packs->has("c")) << "another pack needs the same file";
    packs->drop("c");
    EXPECT_FALSE(packs->files().exists("a.pck"));
}

TEST_F(PackFolderTest, finds_its_packs_again_when_the_record_is_lost) {
    put("a.pck");
    put("b.pck");
    packs->keep(entry("a", "a.pck"));
    packs->set_content(7);
    packs->files().write("state.json", "{\"packs\":");
    EXPECT_TRUE(packs->has("a")) << "from the version before";
    packs->files().write("state.bak.json", "[]");
    EXPECT_FALSE(packs->has("a"));
    packs->adopt({{"packs", {entry("a", "a.pck"), entry("c", "c.pck")}}, {"lazy", {entry("b", "b.pck", "d", 4)}}});
    EXPECT_TRUE(packs->is_current(entry("a", "a.pck")));
    EXPECT_FALSE(packs->has("b")) << "of another size";
    EXPECT_FALSE(packs->has("c"));
}

TEST_F(PackFolderTest, sweeps_away_only_what_nobody_needs) {
    for (std::string_view file : {"a.pck", "old.pck", "old.pck.part", "old.pck.lock", "new.pck.part", "new.pck.chunk",
                                  "new.pck.lock", "notes.txt", "b.part"}) {
        put(file);
    }
    packs->keep(entry("a", "a.pck"));
    packs->sweep({{"lazy", {entry("n", "new.pck")}}});
    EXPECT_THAT(packs->files().list(),
                ElementsAre("a.pck", "new.pck.chunk", "new.pck.lock", "new.pck.part", "notes.txt", "state.json"));
}

TEST_F(PackFolderTest, touches_no_file_outside) {
    user_files().write("mine.pck", "123");
    for (std::string_view file : {"../mine.pck", "state.json", "sub/../../mine.pck", ""}) {
        Value bad = entry("bad", file);
        packs->adopt({{"packs", {bad}}});
        EXPECT_FALSE(packs->has("bad"));
        write_state(packs->files(), "state.json", {{"packs", {{"bad", bad}}}});
        EXPECT_FALSE(packs->has("bad"));
        EXPECT_THAT(packs->all(), ElementsAre());
        packs->drop("bad");
        EXPECT_TRUE(user_files().exists("mine.pck"));
    }
}

}  // namespace
}  // namespace velkor
