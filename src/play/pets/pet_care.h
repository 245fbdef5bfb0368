// What the player does for his pet: calls it out of its card and puts it back, feeds it, teaches it and dresses it.
// Where several cards or foods would do, he is asked which. Cards that change the pet itself: pet_cards.h.
//
//     auto& care = game.part<PetCare>();
//     if (const Record* pet = care.pet()) draw(*pet);          // null when it is in its card
//     row.add(deeds.btn("ให้อาหาร", "feed", [&care] { return care.feed(); }));
//
// The server decides, and its answers change the pet's record, which is the world's.
#pragma once

#include "core/bag_spot.h"
#include "core/game_host.h"
#include "engine/base/event.h"
#include "engine/base/flow.h"
#include "items/id.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor {

class World;

class PetCare {
public:
    // What it wears, by the item's suit.
    static constexpr int FIRST_SUIT = 9, SECOND_SUIT = 10;

    explicit PetCare(GameHost& game);
    PetCare(const PetCare&) = delete;
    PetCare& operator=(const PetCare&) = delete;

    // The one that is out.
    const Record* pet() const;
    bool is_out_or_say();
    // From 0 to 100, and as a whole number for who reads it.
    double fullness() const;
    int full_percent() const { return int(fullness()); }
    struct Skill {
        Id id;
        int64_t level = 0;  // as players count
    };
    static std::vector<Skill> skills_of(const Record& pet);
    // How many it may use at once: 1 or 2.
    static int slots_of(const Record& pet);
    // Without what all of them begin with.
    std::string skill_name(Id skill) const;

    // The card from which the pet came that is out, or the one that was fed last. It follows a sort.
    BagSpot card;
    // That one, or the only one in the bag.
    std::optional<BagSpot> only_card() const;
    // That one; after a restart nobody can tell it from the others, and the player is asked when there are several.
    Task<std::optional<BagSpot>> choose_card(std::string question, std::string_view if_none);

    // ---- in and out of its card
    // Whether the pet that is out belongs there, as far as anybody can tell.
    bool came_from(const BagSpot& which) const;
    // Calls it out. Another one that is out goes back instead, whichever card it came from.
    void use_card(const BagSpot& which);
    void put_away();

    // ---- food
    // Which sort of pet is in a card, as the server wants to know for a meal there.
    static int64_t pet_in(Id card);
    Task<> feed();
    // A pet that is too hungry to come out.
    Task<> feed_in(BagSpot which);
    Task<> feed_with(BagSpot food);

    // ---- skills
    Task<> learn();
    Task<> teach(BagSpot lesson);
    Task<> choose_skill(int slot);

    // ---- clothes
    void put_on(const BagSpot& piece);
    static bool can_wear(const OwnedItem& item);
    void take_off(int suit);

private:
    Task<> call_again();
    Task<> give(BagSpot which, BagSpot food);

    void take_dressing(const Value& m);
    void take_skills(const Value& m);
    // A pet tries again and again what it may not bring. Of a full bag the player hears once.
    bool keeps_refusal(int64_t code);

    GameHost& _game;
    bool _was_out = false;      // when the line broke
    double _found_full = -1e9;  // when it last couldn't put anything into the bag
    Life _life;
};

}  // namespace velkor
