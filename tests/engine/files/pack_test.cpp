#include "engine/files/pack.h"
#include "engine/files/pack_writer.h"

#include "full_disk.h"
#include "temporary_folder.h"

namespace engine {
namespace {

// One stored entry ("a.txt", 4 bytes), one deflated ("dir/b.txt", 1000 bytes), then the directory.
class PackTest : public WithFolder {
protected:
    PackTest() {
        PackWriter writer(files.path("good.pck"));
        writer.add("a.txt", "text");
        writer.add("dir/b.txt", std::string(1000, 'b'));
        EXPECT_TRUE(writer.finish());
        good = files.read("good.pck").value();
        first = good.find("PK\1\2");
        second = good.find("PK\1\2", first + 1);
        end = good.find("PK\5\6");
    }

    // What the pack holds after some of its bytes were changed; none when it isn't opened.
    std::optional<std::vector<std::optional<std::string>>> contents(std::string_view bytes) {
        EXPECT_TRUE(files.write("bad.pck", bytes));
        std::unique_ptr<const Pack> pack = Pack::open(files.path("bad.pck"));
        if (!pack) {
            return {};
        }
        std::vector<std::optional<std::string>> found;
        for (const Pack::Entry& entry : pack->entries()) {
            found.push_back(pack->read(entry));
        }
        return found;
    }
    std::string with(size_t at, std::string_view bytes) const {
        return std::string(good).replace(at, bytes.size(), bytes);
    }

    std::string good;
    size_t first, second, end;
};

TEST_F(PackTest, gives_back_what_was_written) {
    auto found = contents(good);
    ASSERT_TRUE(found);
    EXPECT_EQ(*found, (std::vector<std::optional<std::string>>{"text", std::string(1000, 'b')}));
    EXPECT_LT(good.size(), 400u);
    // Tools may put a remark at the end, even one that looks like another end.
    std::string remark = good + good.substr(end);
    remark[end + 20] = 22;
    EXPECT_EQ(contents(remark), found);
}

TEST_F(PackTest, refuses_hostile_directories) {
    using namespace std::string_literals;
    struct {
        const char* what;
        std::string bytes;
    } cases[] = {
        {"empty", ""},
        {"not a pack", std::string(100, 'x')},
        {"leads up", with(first + 46, "../.x")},
        {"absolute", with(first + 46, "/a.tx")},
        {"backslash", with(first + 46, "..\\ab")},
        {"zero byte", with(first + 46, "a\0txt"s)},
        {"larger than deflate can reach", with(second + 24, "\0\0\0\x0F"s)},
        {"stored with two sizes", with(first + 24, "\x09"s)},
        {"lies outside", with(second + 20, "\0\x10"s)},
        {"begins outside", with(second + 42, "\0\0\0\xFF"s)},
        {"overlaps", with(second + 42, "\x01\0"s)},
        {"same place twice", with(second + 42, "\0\0"s)},
        {"unknown packing", with(first + 10, "\x0C"s)},
        {"encrypted", with(first + 8, "\x01"s)},
        {"more entries than there are", with(end + 10, "\x03"s)},
        {"directory outside", with(end + 16, "\0\0\x01"s)},
        {"directory too long", with(end + 12, "\0\0\0\xFF"s)},
        {"long name", with(second + 28, "\xFF\xFF"s)},
        {"all ones", with(end + 8, std::string(12, '\xFF'))},
    };
    for (auto& c : cases) {
        EXPECT_FALSE(contents(c.bytes)) << c.what;
    }
    for (size_t cut : {size_t(1), size_t(40), first, second, end, good.size() - 1}) {
        EXPECT_FALSE(contents(good.substr(0, cut))) << "only the first " << cut;
        EXPECT_FALSE(contents(good.substr(cut))) << "without the first " << cut;
    }
    EXPECT_FALSE(Pack::open(files.path("missing.pck")));
    EXPECT_FALSE(Pack::open(root));
}

TEST_F(PackTest, reads_no_damaged_entry) {
    using Found = std::vector<std::optional<std::string>>;
    EXPECT_EQ(contents(with(30 + 5, "T")), (Found{{}, std::string(1000, 'b')}));    // a byte of the text
    EXPECT_EQ(contents(with(0, "XX")), (Found{{}, std::string(1000, 'b')}));        // its header
    EXPECT_EQ(contents(with(first - 4, "\xFF\xFF\xFF\xFF")), (Found{"text", {}}));  // the deflated bytes
    EXPECT_EQ(contents(with(second + 24, "\xE7\x03")), (Found{"text", {}}));        // says 999 of 1000 bytes
}

TEST_F(PackTest, reads_zip_files_of_other_tools) {
    for (const char* name : {"two_entries.pck", "streamed_by_another_tool.pck"}) {
        auto found = contents(Folder(TEST_DATA "/files/packs").read(name).value());
        ASSERT_TRUE(found) << name;
        EXPECT_EQ(*found, (std::vector<std::optional<std::string>>{"text", std::string(300, 'b')}));
    }
}

// What the fuzzer starts from. An input that ever breaks the reader is kept there too.
TEST_F(PackTest, survives_the_inputs_of_the_fuzzer) {
    Folder found(TEST_DATA "/files/packs");
    for (const std::string& name : found.list()) {
        SCOPED_TRACE(name);
        contents(found.read(name).value());
    }
}

TEST_F(PackTest, writing_replaces_only_when_whole) {
    std::string target = files.path("good.pck");
    {
        PackWriter dropped(target);
        EXPECT_TRUE(dropped.add("c.txt", "c"));
    }
    {
        FullDisk full;
        PackWriter writer(target, PackWriter::Packing::STORED);
        EXPECT_TRUE(writer.add("c.txt", "c"));
        EXPECT_FALSE(writer.add("large", FullDisk::too_much()));
        EXPECT_FALSE(writer.add("d.txt", "d"));
        EXPECT_FALSE(writer.finish());
    }
    for (std::string_view bad : {"../c.txt", "/c", "c.txt", ""}) {
        PackWriter writer(target);
        EXPECT_TRUE(writer.add("c.txt", "c"));
        EXPECT_FALSE(writer.add(bad, "again")) << bad;
        EXPECT_FALSE(writer.finish());
    }
    PackWriter missing(target);
    EXPECT_FALSE(missing.add_file("c.txt", files.path("missing")));
    EXPECT_FALSE(missing.finish());
    EXPECT_FALSE(PackWriter(root + "/good.pck/below.pck"));

    EXPECT_EQ(files.read("good.pck"), good);
    EXPECT_EQ(files.list(), (std::vector<std::string>{"good.pck"}));

    PackWriter writer(target);
    EXPECT_TRUE(writer.add_file("old.pck", target));
    EXPECT_TRUE(writer.finish());
    std::unique_ptr<const Pack> pack = Pack::open(target);
    ASSERT_TRUE(pack);
    EXPECT_EQ(pack->read(pack->entries().at(0)), good);
}

}  // namespace
}  // namespace engine
