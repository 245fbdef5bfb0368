// What pets wear: another coat, and things that take the place of what they were born with or are put on top.
//
//     dressing.change(pet, message);                           // whatever that says about its looks
//     dressing.tick();                                         // once a frame
#pragma once

#include "models/model_shelf.h"
#include "world/actors.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor {

class PetDressing {
public:
    PetDressing(const WorldBase& base, const Roster& pets) : _base(base), _pets(pets) {}

    // The model of another creature, in place of its own. Such pets wear nothing.
    struct Skin {
        Id creature;
        float scale = 1;
    };
    // From 48 hexadecimal digits.
    static std::optional<Skin> skin_of(std::string_view digits);
    static void set_disguised(Actor& pet) { pet.attached<Wardrobe>().disguised = true; }

    // Takes "type", "style", "color", "puton" and "petId", as far as they are there.
    static void change(Actor& pet, const Record& look);
    static const Record& look_of(Actor& pet) { return pet.attached<Wardrobe>().look; }

    // Dresses those whose look has changed, when all that they need is loaded.
    void tick();

private:
    // On each pet.
    struct Wardrobe {
        Record look;
        bool disguised = false;
        bool changed = false;
        std::vector<std::string> parts;  // that hang on `model`
        Ref<Node3D> model;
    };
    struct Outfit {
        std::vector<std::string> parts;
        // Meshes whose names begin so aren't seen; "*" is all of them.
        std::vector<std::string_view> hidden;
    };

    Outfit outfit_for(const Wardrobe& wardrobe) const;
    // False while something is still being loaded.
    bool dress(Wardrobe& wardrobe);
    void put_on(Skeleton& skeleton, const std::string& part);

    const WorldBase& _base;
    const Roster& _pets;
    ModelShelf _shelf;
};

}  // namespace velkor
