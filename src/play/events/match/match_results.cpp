#include "play/events/match/match_results.h"

#include "core/current_world.h"
#include "core/own_character.h"
#include "play/events/match/result_window.h"
#include "play/events/match/team_match.h"
#include "service/net.h"
#include "windows/win_layer.h"

namespace velkor {
namespace {

const GamePart<MatchResults> MADE;

std::vector<MatchResults::Column> columns_of(const List& all) {
    std::vector<MatchResults::Column> columns;
    for (const Value& one : all) {
        if (as_list(one).size() >= 2) {
            columns.push_back({as_integer(at(one, size_t(0))), packet_text(at(one, 1))});
        }
    }
    return columns;
}

std::vector<MatchResults::Cell> cells_of(const List& all) {
    constexpr size_t WHOLE = 3;
    std::vector<MatchResults::Cell> cells;
    for (const Value& one : all) {
        const List& m = as_list(one);
        cells.push_back(m.size() < WHOLE
                            ? MatchResults::Cell()
                            : MatchResults::Cell{packet_text(m[0]), as_integer(m[1]), as_real(m[2]), true});
    }
    return cells;
}

std::vector<MatchResults::Reward> rewards_of(const List& all) {
    constexpr size_t WHOLE = 3;
    std::vector<MatchResults::Reward> rewards;
    for (const Value& one : all) {
        if (const List& m = as_list(one); m.size() >= WHOLE) {
            rewards.push_back({packet_text(m[0]), packet_text(m[1]), packet_text(m[2])});
        }
    }
    return rewards;
}

}  // namespace

MatchResults::MatchResults(GameHost& game) : _game(game) {
    constexpr const char* CONTENTS = "NET_MSG_GCTRL_INSTANCE_CONTENTS_MSGPACK";
    auto& relayed = game.part<Relayed>();
    relayed.on(_life, CONTENTS, 13, this, &MatchResults::take_table);
    relayed.on(_life, CONTENTS, 14, this, &MatchResults::take_row);
    relayed.on(_life, CONTENTS, 15, this, &MatchResults::take_end);
    game.own_character.replaced.connect(_life, [this] { last.reset(); });
    game.now.left.connect(_life, [this] {
        if (last) {
            last->stay = {};
            last->leave = 0;
        }
    });
    // The rest is lost with the connection, and the tables of the next match don't belong to these.
    net().ended.connect(_life, [this] {
        if (last && !last->whole) {
            last.reset();
        }
    });
}

void MatchResults::open() {
    if (last) {
        _game.winl.open(_game.part<ResultWindow>());
    }
}

void MatchResults::take_table(const Packet& p) {
    constexpr size_t LEAST = 4, MOST_TABLES = 20;
    const List& m = as_list(at(p.values, 2));
    if (!at(p.values, 2).is_array()) {
        return;
    }
    int64_t kind = as_integer(p.values[1]);
    if (!last || last->whole || last->kind != kind) {
        last = Result{.kind = kind};
    }
    if (m.size() >= LEAST && last->tables.size() < MOST_TABLES) {
        last->tables.push_back({.name = packet_text(m[0]),
                                .sort = as_integer(m[1]),
                                .sorted_by = as_integer(m[2]),
                                .own_key = as_integer(m[3]),
                                .columns = columns_of(as_list(at(at(m, 4), size_t(0)))),
                                .rows = {}});
    }
}

// Of each key only the last one counts.
void MatchResults::take_row(const Packet& p) {
    constexpr size_t LEAST = 4;
    const List& m = as_list(at(p.values, 3));
    auto table = size_t(as_integer(at(p.values, 2), -1));
    if (!last || p.values.size() < LEAST || m.empty() || table >= last->tables.size()) {
        return;
    }
    std::vector<Row>& rows = last->tables[table].rows;
    int64_t key = as_integer(m[0]);
    std::erase_if(rows, [key](const Row& row) { return row.key == key; });
    rows.push_back({key, cells_of(as_list(at(m, 1))), rewards_of(as_list(at(m, 2)))});
}

void MatchResults::take_end(const Packet& p) {
    if (!last) {
        return;
    }
    last->stay = TimeLeft(as_real(at(p.values, 2)), p.heard);
    last->leave = as_integer(at(p.values, 3));
    last->whole = true;
    last->outcome = last->kind == FLAG ? _game.part<TeamMatch>().outcome() : "";
    if (p.live) {
        _game.part<ResultWindow>().come();
    }
}

}  // namespace velkor
