#include "pack/release.h"

#include "../../engine/files/temporary_folder.h"
#include "engine/files/json_files.h"
#include "engine/files/pack.h"

namespace pack {
namespace {

using Release = WithFolder;

TEST_F(Release, MakesPacksAndTheManifestThatNamesThem) {
    files.write("from/data/items.json", "{}");
    files.write("from/data/pc/wear.json", "[]");
    files.write("from/song.ogg", "la");
    Value plan = *parse_json(R"({"base": "https://velkor.example/", "content": 3,
        "packs": [{"id": "bgm", "need": false, "files": {"sound/song.ogg": "song.ogg"}}],
        "lazy": [{"id": "map_1", "files": {"data": "data"}}]})");
    Folder to(files.path("to"));
    ASSERT_TRUE(make_release(plan.get_object(), files.path("from"), to, PrivateKey("")));

    Value manifest = read_json_file(to, "manifest.json");
    EXPECT_EQ(text(manifest, "base"), "https://velkor.example/");
    const Value& music = at(list(manifest, "packs"), 0);
    EXPECT_FALSE(truth(music, "need", true));
    EXPECT_TRUE(at(music, "files").is_null());
    EXPECT_EQ(to.size(text(music, "file")), integer(music, "size"));

    auto map = Pack::open(to.path(text(at(list(manifest, "lazy"), 0), "file")));
    ASSERT_TRUE(map);
    ASSERT_EQ(map->entries().size(), 2u);
    EXPECT_EQ(map->entries()[0].path, "data/items.json");
    EXPECT_EQ(map->entries()[1].path, "data/pc/wear.json");
    EXPECT_EQ(to.list().size(), 3u);
}

TEST_F(Release, WritesNoManifestWhenSomethingIsMissing) {
    files.write("a", "1");
    for (std::string_view plan :
         {R"({"packs": [{"id": "x", "files": {"a": "gone"}}]})", R"({"packs": [{"id": "../x", "files": {"a": "a"}}]})",
          R"({"code": {"cv": 2001, "files": {"a": "a"}}})"}) {
        EXPECT_FALSE(make_release(parse_json(plan)->get_object(), root, files, PrivateKey(""))) << plan;
        EXPECT_FALSE(files.exists("manifest.json"));
    }
}

}  // namespace
}  // namespace pack
