// What pets wear: another coat, and things that take the place of what they were born with or are put on top.
//
//     dressing.change(pet, message);                           // whatever that says about its looks
//     dressing.tick();                                         // once a frame
#pragma once

#include "models/model_shelf.h"
#include "world/actors.h"

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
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

    // Takes "type", "style", "color", "puton" and "petId", as far as they are there. The coat is painted with the
    // colour; -1 and 0 leave it as it is.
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
        // What is painted: this part, or else meshes whose names begin so. Without any it is the whole pet.
        std::string coat;
        std::vector<std::string_view> skin;
    };

    Outfit outfit_for(const Wardrobe& wardrobe) const;
    // False while something is still being loaded.
    bool dress(Wardrobe& wardrobe);
    void change_parts(Wardrobe& wardrobe, Skeleton& skeleton, const Outfit& outfit);
    void put_on(Skeleton& skeleton, const std::string& part);
    void paint(const Node3D& model, const Outfit& outfit, int64_t color);

    const WorldBase& _base;
    const Roster& _pets;
    ModelShelf _shelf;
    std::map<std::pair<MaterialPtr, int64_t>, MaterialPtr> _painted;  // by their own one and the colour
};

}  // namespace velkor
