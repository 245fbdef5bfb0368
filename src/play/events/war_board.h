// Who wins the war that runs on the server: clubs, players and the own club. The server writes all of it, titles and
// colours too. While a war runs a button leads there, and so does the menu's "WAR".
//
//     game.part<WarBoard>().open();
#pragma once

#include "core/game_host.h"
#include "engine/base/event.h"
#include "engine/base/flow.h"
#include "engine/base/ref.h"
#include "engine/base/value.h"
#include "service/feed.h"

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {
class Column;
class Control;
}  // namespace engine

namespace velkor {

class Dialog;

struct WarScores {
    static constexpr size_t TABS = 3;
    struct Row {
        std::string rank, name, score, color;
    };
    struct Tab {
        std::string name;
        std::vector<std::string> headings;
        std::vector<Row> rows;
        std::optional<Row> own;
    };

    bool on = true;
    bool live = false;   // the war runs now
    bool opens = false;  // by itself, once a round
    std::string title = "อันดับสงคราม", status, round;
    std::array<Tab, TABS> tabs{{{"คลับ"}, {"ผู้เล่น"}, {"คลับฉัน"}}};
    std::vector<std::string> notes;

    // Lines of "type|field|field". Those that make no sense are left out.
    static WarScores from(std::string_view feed);

private:
    void read(const FeedLine& line);
};

class WarBoard {
public:
    explicit WarBoard(GameHost& game);

    void open();

private:
    void take(const Value& m);
    Task<> open_by_itself();
    void ask(bool open);
    Task<> keep_asking();
    void draw_button();

    void build(Column& body);
    void add_tabs(Column& to);
    void add_table(Column& to) const;

    GameHost& _game;
    std::optional<WarScores> _scores;
    double _asked = 0;
    std::string _opened_for;  // the round
    size_t _tab = 1;
    Ref<Control> _button;
    Ref<Dialog> _dialog;
    Life _coming;  // the board that opens by itself
    Life _life;
};

}  // namespace velkor
