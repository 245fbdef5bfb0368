// How the last match ended: tables for teams, players or clubs, in whatever columns its script wants them. They come in
// pieces, and their window opens when the last one is there.
//
//     auto& results = game.part<MatchResults>();
//     if (results.has(MatchResults::FLAG)) results.open();
#pragma once

#include "play/events/relayed.h"
#include "service/time_left.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace velkor {

class MatchResults {
public:
    explicit MatchResults(GameHost& game);

    enum Kind : int64_t { ARENA, FLAG };
    struct Column {
        int64_t type;
        std::string title;
    };
    struct Cell {
        std::string text;
        int64_t whole = 0;
        double real = 0;
        bool known = false;
    };
    struct Reward {
        std::string points, experience, money;
    };
    struct Row {
        int64_t key;
        std::vector<Cell> cells;
        std::vector<Reward> rewards;
    };
    struct Table {
        std::string name;
        int64_t sort = 0;  // 1 upwards, others but 0 downwards
        int64_t sorted_by = 0;
        int64_t own_key = 0;  // how the player's own row is found
        std::vector<Column> columns;
        std::vector<Row> rows;
    };
    struct Result {
        int64_t kind = 0;
        std::vector<Table> tables;
        // Until everybody is sent home, and what the server wants to hear from those who leave before. Nothing for
        // those who have left.
        TimeLeft stay;
        int64_t leave = 0;
        bool whole = false;
        std::string outcome = {};  // who won, where teams played
    };
    std::optional<Result> last;

    bool has(Kind kind) const { return last && last->kind == kind; }
    void open();

private:
    void take_table(const Packet& p);
    void take_row(const Packet& p);
    void take_end(const Packet& p);

    GameHost& _game;
    Life _life;
};

}  // namespace velkor
