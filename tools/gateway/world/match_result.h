// How a match ended, as clients show it: a table, and the way out.
#pragma once

#include "gateway/world/match_field.h"
#include "gateway/world/relay.h"

namespace gateway {

enum class MatchKind : int { ARENA, FLAG };
// The number by which clients say that they leave.
constexpr int64_t LEAVE_FIELD = 190;

struct ResultTable {
    MatchKind kind;
    std::string name;
    int sorted_by;                                     // the column, the best on top
    int own_key;                                       // 2: the number of the hero in the world, 3: his club's
    std::vector<std::pair<int, std::string>> columns;  // with their types
};
// Cells are a text, a whole number and a real one each.
inline Value cell(std::string_view text, int64_t number = 0) { return {text, number, 0}; }

inline void say_table(const MatchField& field, const ResultTable& table) {
    List columns;
    for (const auto& [type, title] : table.columns) {
        columns.push_back({type, title});
    }
    field.say(relayed("NET_MSG_GCTRL_INSTANCE_CONTENTS_MSGPACK",
                      {13, int(table.kind), List{table.name, 2, table.sorted_by, table.own_key, just(columns)}}));
}
inline void say_row(const MatchField& field, int table, int64_t key, List cells, int64_t reward) {
    field.say(relayed("NET_MSG_GCTRL_INSTANCE_CONTENTS_MSGPACK",
                      {14, 0, table, List{key, std::move(cells), just({std::to_string(reward), "0", "0"})}}));
}
inline void say_end(const MatchField& field, double stay) {
    field.say(relayed("NET_MSG_GCTRL_INSTANCE_CONTENTS_MSGPACK", {15, 0, stay, LEAVE_FIELD}));
}

}  // namespace gateway
