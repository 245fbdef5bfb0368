// The tables that change more often than the app: prices, trades, recipes, monsters. Each start asks the game server
// for its copies, packs the good ones into `live/live.pck`, and puts that over the packaged tables.
//
//     co_await live.update(manifest, content);         // `content`: which data the packs are
//     live.mount(manifest, content);                   // without a network: what an earlier start got
//
// A copy that is much smaller than the packaged table, or looks like another one, is left out.
#pragma once

#include "engine/base/event.h"
#include "engine/base/value.h"
#include "engine/files/folder.h"

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor {

using namespace engine;

class LiveTables {
public:
    LiveTables();

    // Takes up to 23 seconds. Does nothing when the tables were mounted before: that happens once in a run.
    Task<> update(Value manifest, int64_t content);
    // Tables that were made for older data than the packs have aren't used.
    void mount(const Value& manifest, int64_t content);
    // How many are in use.
    int64_t count() const { return _count; }

    struct Table {
        std::string_view name, path;
    };
    // The text that takes the place of the packaged table; none when this copy may not.
    std::optional<std::string> converted(const Table& table, std::string_view copy);

private:
    struct Facts {
        boost::json::kind kind = boost::json::kind::null;
        size_t entries = 0;
        std::vector<std::string> first_keys;
    };
    const Facts& packaged(const Table& table);
    bool may_replace(const Table& table, const Value& copy);

    bool off(const Value& manifest) const;
    Task<std::vector<Table>> fetch_all(std::string address);
    bool pack(const std::vector<Table>& tables, int64_t content);
    void mount_pack();

    Folder _files;
    Record _etags;
    std::map<std::string_view, Facts> _packaged;
    bool _mounted = false;
    int64_t _count = 0;
};

}  // namespace velkor
