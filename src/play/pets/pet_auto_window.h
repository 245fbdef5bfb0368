// Automatic feeding of the pet: how it goes, how the player wants it, which food, and the last meals.
#pragma once

#include "play/pets/pet_auto.h"
#include "windows/game_window.h"

#include <string>

namespace velkor {

class PetAutoWindow final : public GameWindow {
public:
    explicit PetAutoWindow(GameHost& game);

    std::string_view name() const override { return "petauto"; }
    Heading heading() const override;
    void build(Column& body) override;

private:
    void add_footer(Column& body);
    // ---- overview
    void add_pet(Column& list);
    void add_supplies(Column& list);
    void add_today(Column& list);
    // ---- settings
    void add_settings(Column& list);
    void add_card_choice(Column& card);
    // ---- foods and meals
    void add_foods(Column& list);
    void add_food_choice(Column& card, Id food, int64_t count);
    void add_learned(Column& list);
    void add_log(Column& list);

    void use_only(Id food);
    void save_and_show();

    GameHost& _game;
    PetAuto& _feeder;
    std::string _tab = "home";
};

// "45 นาที", "5 ชม. 20 นาที" or "3 วัน".
std::string hours_text(double hours);

}  // namespace velkor
