// Finds players who are online by their names.
#pragma once

#include "core/game_host.h"
#include "engine/base/event.h"
#include "engine/base/ref.h"
#include "engine/base/value.h"
#include "engine/ui/containers.h"
#include "items/id.h"

#include <string>
#include <vector>

namespace velkor {

class Dialog;

class PlayerSearch {
public:
    explicit PlayerSearch(GameHost& game);
    PlayerSearch(const PlayerSearch&) = delete;
    PlayerSearch& operator=(const PlayerSearch&) = delete;

    // With what was found last.
    void open();

private:
    struct Row {
        std::string name, level;
    };

    void search();
    void take_count(const Value& m);
    void take_row(const Value& m);
    void take_info(const Value& m);
    void take_place(const Value& m);
    void add_found(const Value& m);
    void forget();
    void redraw();

    void build_head(Column& head);
    void build(Column& body);
    void add_rows(Column& to);
    void add_detail(Column& to);
    std::string about(const Value& player) const;

    GameHost& _game;
    std::string _written;
    bool _only_here = false;  // on the map where the player is
    bool _searched = false, _busy = false;
    int _searches = 0;  // so that what waits for one doesn't touch the next
    std::vector<Row> _rows;
    Value _info;  // about the one who shows
    std::string _placed;
    Id _place;  // of `_placed`
    Ref<Dialog> _dialog;
    Life _life;
};

}  // namespace velkor
