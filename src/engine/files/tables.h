// Tables that come with the program: JSON files of the resource tree, each read once and shared by everyone.
//
//     const Record& monsters = tables().record("data/monsters.json");
//     for (const Value& map : list(tables().record("data/maps.json"), "maps")) ...
//
// A missing or broken table, or one of the other kind, is empty, with one line in the log. One that was missing is
// looked for again after the next mount. References stay valid for good, so they may be kept. Main thread only.
#pragma once

#include "engine/base/value.h"
#include "engine/files/resources.h"

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace engine {

class Tables {
public:
    explicit Tables(const Resources& resources);
    Tables(const Tables&) = delete;
    Tables& operator=(const Tables&) = delete;
    ~Tables();

    const Record& record(std::string_view path);
    const List& list(std::string_view path);
    // After a mount that replaces tables: from now on they are read afresh. References handed out keep the old values.
    void forget();

private:
    struct Table;

    Table& table(std::string_view path);
    static void complain(Table& table, std::string_view path);

    const Resources& _resources;
    std::vector<std::unique_ptr<Table>> _all;
    std::unordered_map<std::string, Table*> _current;
};

Tables& tables();

}  // namespace engine
