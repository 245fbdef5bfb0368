// What the actors show. Each has something at once, a plain capsule if need be, and its own model as soon as that is
// there; no frame waits for it.
//
//     looks.assign_model(wolf, "data/crow/wolf.glb", 1.5f, {1, 0.4f, 0.3f});
//     looks.set_pc_model(player);
//     looks.queue_look(player);                                // whenever its clothes changed
#pragma once

#include "models/actor.h"
#include "models/look.h"
#include "models/model_shelf.h"
#include "world/world_base.h"

#include <map>
#include <string>
#include <vector>

namespace velkor {

class Looks {
public:
    explicit Looks(WorldBase& base);

    // Loads what the map's monsters look like, and waits for it.
    Task<> preload();

    // The colour is that of the capsule. Without a path, or without a file there, the capsule stays.
    void assign_model(Actor& actor, std::string path, float scale, Color color);
    // The simple body of a player's class until its own look is built.
    void set_pc_model(Actor& actor);
    // The own character goes first. Equal looks aren't built again.
    void queue_look(Actor& actor);
    Look look_of(const Actor& actor) const;
    // What other players wear, and how often it was upgraded, by the number of the character.
    std::map<int64_t, Record> pc_puton, pc_grade;

    // Once a frame.
    void tick();

private:
    struct Pending {
        Ref<Actor> actor;
        std::string path;
        float scale;
    };
    // On each actor whose clothes were built.
    struct Dressed {
        Look look;
    };

    void poll_pending();
    void look_tick();
    // False while its parts are being loaded.
    bool dress(Actor& actor, const Look& look);

    WorldBase& _base;
    ModelShelf _shelf;
    std::vector<Pending> _pending;
    std::vector<Ref<Actor>> _look_q;
    MeshPtr _capsule;
    std::map<uint32_t, MaterialPtr> _capsule_colors;
};

}  // namespace velkor
