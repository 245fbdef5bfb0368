#include "engine/files/folder.h"

#include "full_disk.h"
#include "temporary_folder.h"

#include <sys/stat.h>
#include <unistd.h>

#include <fstream>

namespace engine {
namespace {

using FolderTest = WithFolder;
using Names = std::vector<std::string>;

TEST_F(FolderTest, names_never_lead_out) {
    ASSERT_TRUE(files.write("inside/secret", "x"));
    Folder inside(root + "/inside");
    for (std::string_view name : std::initializer_list<std::string_view>{
             "../inside/secret", "/etc/passwd", "a/../../inside/secret", ".", "..", "a//b", "a/", "./secret",
             "..\\secret", "", std::string_view("secret\0", 7)}) {
        EXPECT_FALSE(inside.exists(name)) << name;
        EXPECT_FALSE(inside.read(name)) << name;
        EXPECT_FALSE(inside.write(name, "y")) << name;
        EXPECT_FALSE(inside.append(name, "y")) << name;
        EXPECT_FALSE(inside.rename("secret", name)) << name;
        EXPECT_FALSE(inside.remove(name)) << name;
    }
    EXPECT_EQ(inside.read("secret"), "x");
    EXPECT_EQ(inside.path("ที่ นี่/..a"), root + "/inside/ที่ นี่/..a");
    // Before the program named its folder there is none.
    EXPECT_EQ(Folder().path("etc"), "");
    EXPECT_FALSE(Folder().exists("etc/passwd"));
}

TEST_F(FolderTest, does_what_files_need) {
    EXPECT_EQ(files.size("a/b/one"), -1);
    EXPECT_TRUE(files.write("a/b/one", "first"));
    EXPECT_TRUE(files.write("a/b/one", "new"));
    EXPECT_TRUE(files.append("a/b/one", " more"));
    EXPECT_TRUE(files.append("a/c/two", "2"));
    EXPECT_EQ(files.read("a/b/one"), "new more");
    EXPECT_EQ(files.size("a/b/one"), 8);
    EXPECT_FALSE(files.exists("a/b"));
    EXPECT_FALSE(files.read("a/b"));

    EXPECT_TRUE(files.make_folder("a/d/e"));
    EXPECT_TRUE(files.make_folder("a/d/e"));
    EXPECT_FALSE(files.make_folder("a/b/one"));
    EXPECT_TRUE(files.rename("a/c/two", "a/b/one"));
    EXPECT_FALSE(files.rename("a/c/two", "a/b/three"));
    EXPECT_EQ(files.list("a"), (Names{"b/", "c/", "d/"}));
    EXPECT_EQ(files.list("a/b"), (Names{"one"}));
    EXPECT_EQ(files.read("a/b/one"), "2");
    EXPECT_TRUE(files.remove("a/b/one"));
    EXPECT_FALSE(files.remove("a/b/one"));
    EXPECT_EQ(files.list("missing"), Names());

    EXPECT_GT(files.free_bytes(), 0);
    EXPECT_EQ(Folder(root + "/missing").free_bytes(), 1'000'000'000LL * 1024 * 1024);
}

TEST_F(FolderTest, reads_large_files_in_blocks) {
    ASSERT_TRUE(files.write("file", "0123456789"));
    Names blocks;
    auto take = [&](std::string_view block) { blocks.emplace_back(block); };
    EXPECT_TRUE(files.read_blocks("file", take, 4));
    EXPECT_EQ(blocks, (Names{"0123", "4567", "89"}));
    EXPECT_FALSE(files.read_blocks("missing", take));

    // Without taking its size on a sparse file's word for it.
    std::ofstream(root + "/huge");
    std::filesystem::resize_file(root + "/huge", 1LL << 40);
    EXPECT_FALSE(files.read("huge"));
}

TEST_F(FolderTest, a_full_disk_damages_no_file) {
    ASSERT_TRUE(files.write("file", "good"));
    {
        FullDisk full;
        EXPECT_FALSE(files.write("file", FullDisk::too_much()));
        EXPECT_FALSE(files.append("file", FullDisk::too_much()));
        EXPECT_FALSE(files.write("other", FullDisk::too_much()));
    }
    EXPECT_EQ(files.read("file"), "good");
    EXPECT_EQ(files.list(), (Names{"file"}));
}

TEST_F(FolderTest, secrets_are_for_their_owner_alone) {
    auto rights = [&](const std::string& name) {
        struct stat facts{};
        stat((root + "/" + name).c_str(), &facts);
        return facts.st_mode & 0777;
    };
    // What an earlier crash left behind must not lend its rights to the new file.
    ASSERT_TRUE(files.write("token." + std::to_string(getpid()) + ".tmp", "left over"));
    Folder own(root, Folder::Rights::OWNER);
    EXPECT_TRUE(own.write("token", "secret"));
    EXPECT_TRUE(own.append("log", "secret"));
    EXPECT_EQ(rights("token"), 0600u);
    EXPECT_EQ(rights("log"), 0600u);
}

}  // namespace
}  // namespace engine
