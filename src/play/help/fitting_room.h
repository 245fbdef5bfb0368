// Shows the own character in something before it buys it or puts it on.
//
//     game.part<FittingRoom>().open(item.id);
#pragma once

#include "core/game_host.h"
#include "engine/base/ref.h"
#include "models/character_look.h"

namespace engine {
class Column;
}

namespace velkor {

class Dialog;

class FittingRoom {
public:
    explicit FittingRoom(GameHost& game) : _game(game) {}

    // Above whatever is open.
    void open(Id item);

private:
    void build(Column& body);
    void add_choice(Column& to, std::string label, bool wears_it);
    // With the piece on, or as the character is.
    Look look() const;

    GameHost& _game;
    Id _item;
    Slot _slot = Slot::NONE;  // where it goes, if it can be worn
    bool _wears_it = true;
    Ref<Dialog> _dialog;
};

}  // namespace velkor
