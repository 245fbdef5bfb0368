// The player's pet. While it is out: how full it is, what it can do, what it wears and how it looks. Otherwise the
// cards with pets in them, to call one out, or to feed one that is too hungry to come.
#pragma once

#include "play/pets/pet_cards.h"
#include "play/pets/pet_care.h"
#include "windows/game_window.h"

#include <string>

namespace velkor {

class PetWindow final : public GameWindow {
public:
    explicit PetWindow(GameHost& game);

    std::string_view name() const override { return "pet"; }
    Heading heading() const override;
    void build(Column& body) override;

private:
    void add_cards(Column& list);
    void add_fullness(Column& list);
    void add_feeder(Column& card);
    void add_active_skills(Column& list, const Record& pet);
    void add_learned_skills(Column& list, const Record& pet);
    void add_clothes(Column& list, const Record& pet);
    void add_looks(Column& list, const Record& pet);

    GameHost& _game;
    PetCare& _care;
    PetCards& _cards;
};

}  // namespace velkor
