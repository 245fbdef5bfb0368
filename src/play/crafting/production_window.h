// Everything that can be made: recipes on the left, the chosen one on the right, and below it how many to make.
//
//     game.part<ProductionWindow>().open();
#pragma once

#include "core/game_host.h"
#include "play/crafting/batch.h"
#include "play/crafting/production.h"
#include "windows/game_window.h"

namespace velkor {

class ProductionWindow final : public GameWindow {
public:
    explicit ProductionWindow(GameHost& game);

    // Says so when there is nothing to make.
    void open();
    // Nothing else can be chosen while a batch runs.
    void choose(const Recipe& recipe);

    std::string_view name() const override { return "prod"; }
    Heading heading() const override;
    void build(Column& body) override;

private:
    // Shows what changed in the filter, from the first recipe on.
    void show_anew();
    // Not while something is being made.
    bool may_choose() const;
    void choose_type(int type);

    void add_types(Column& to);
    void add_filters(Column& to);
    std::string points_note() const;
    void add_recipes(Column& to, const std::vector<const Recipe*>& rows, const Means& means);
    void add_recipe(Column& to, const Recipe& recipe, const Means& means);

    void add_detail(Column& to, const Recipe& recipe, const Means& means);
    void add_reason(Control& to, const Recipe& recipe, const Means& means) const;
    void add_facts(Control& to, const Recipe& recipe, const Means& means) const;
    void add_materials(Control& to, const Recipe& recipe, const Means& means) const;
    void add_count(Column& to, const Recipe& recipe, const Means& means);
    // The button that makes something, or stops it.
    void press_main(const Recipe& recipe, int64_t n);

    GameHost& _game;
    Production& _production;
    Batch& _batch;
    Recipes& _recipes = _production.recipes;

    // What the player looks at stays so while the program runs.
    Recipes::Filter _filter;
    int64_t _sel = 0;  // the key of the chosen recipe; 0 is none
    int _n = 1;        // how many to make
    Life _life;
};

}  // namespace velkor
