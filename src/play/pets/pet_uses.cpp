// What the bag does with cards, food and clothes of pets.
#include "play/pets/pet_cards.h"
#include "play/pets/pet_care.h"
#include "play/pets/pet_window.h"
#include "windows/item_actions.h"
#include "windows/win_layer.h"

namespace velkor {
namespace {

const ItemUse CARD{"pet", [](GameHost& game, const BagSpot& card) { game.part<PetCare>().use_card(card); }};
const ItemUse FOOD{"petfeed", [](GameHost& game, BagSpot food) { return game.part<PetCare>().feed_with(food); }};
const ItemUse LESSON{"petlearn", [](GameHost& game, BagSpot lesson) { return game.part<PetCare>().teach(lesson); }};

// They are chosen beside what the pet has now.
template <int TYPE>
Task<> decorate(GameHost& game, BagSpot) {
    game.winl.open(game.part<PetWindow>());
    return game.part<PetCards>().decorate(TYPE);
}

const ItemUse CHANGES[]{
    {"petdual", decorate<Item::PET_TWO_SKILLS>},
    {"petstyle", decorate<Item::PET_PATTERN>},
    {"petcolor", decorate<Item::PET_PAINT>},
    {"petskin", [](GameHost& game, BagSpot card) { return game.part<PetCards>().change_skin(card); }},
    {"x44:petname", [](GameHost& game, BagSpot card) { return game.part<PetCards>().rename(card); }}};

const ItemAction WEAR{ItemAction::PET, "ใส่ให้สัตว์เลี้ยง",
                      [](GameHost&, const OwnedItem& item) { return PetCare::can_wear(item); },
                      [](GameHost& game, const BagSpot& piece) { game.part<PetCare>().put_on(piece); }};

}  // namespace
}  // namespace velkor
