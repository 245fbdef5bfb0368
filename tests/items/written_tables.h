// Tables written in the tests, over those that come with the game.
//
//     static void SetUpTestSuite() { WrittenTables::lay_over(); }
//     WrittenTables::files() = {{"data/items.json", R"({...})"}};
//     tables().forget();
//     item_db().load_all();
#pragma once

#include "engine/files/resources.h"

#include <map>
#include <string>

namespace velkor {

using namespace engine;

class WrittenTables final : public PackagedFiles {
public:
    static std::map<std::string, std::string, std::less<>>& files() {
        static std::map<std::string, std::string, std::less<>> all;
        return all;
    }
    static void lay_over() { resources().add_packaged(std::make_unique<WrittenTables>()); }

    bool exists(std::string_view path) const override { return files().contains(path); }
    std::optional<std::string> read(std::string_view path) const override {
        auto file = files().find(path);
        return file == files().end() ? std::nullopt : std::optional(file->second);
    }
    std::vector<std::string> list(std::string_view) const override { return {}; }
};

}  // namespace velkor
