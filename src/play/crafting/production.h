// What the own character knows about making things: the types that it has studied and the recipes that it has read.
//
//     auto& production = game.part<Production>();
//     if (!production.recipes.usable(type)) production.ask_to_study(type);
//     production.ask();                                        // the server tells both lists anew
#pragma once

#include "core/game_host.h"
#include "engine/base/event.h"
#include "engine/base/value.h"
#include "play/crafting/recipes.h"

namespace velkor {

class Production {
public:
    explicit Production(GameHost& game);

    Recipes recipes;

    void ask();
    // Studies the type if the player agrees to spend a point, or says why that can't be.
    void ask_to_study(int type);

    Event<> changed;
    Event<int> learned_type;

private:
    void take_types(const Value& m);
    void take_books(const Value& m);
    void take_new_type(const Value& m);
    void take_forgotten(const Value& m);
    void take_read_book(const Value& m);

    GameHost& _game;
    Life _life;
};

}  // namespace velkor
