// What the actors show. Each has something at once, a plain capsule if need be, and its own model as soon as that is
// there; no frame waits for it.
//
//     looks.assign_model(wolf, "data/crow/wolf.glb", 1.5f, {1, 0.4f, 0.3f});
//     looks.set_pc_model(player);
//     looks.queue_look(player);                                // whenever its clothes changed
//     player.riding = true;
//     looks.show_ride(player);                                // and whenever it mounts or dismounts
#pragma once

#include "models/actor.h"
#include "models/character_look.h"
#include "models/model_shelf.h"
#include "world/vehicle.h"
#include "world/world_base.h"

#include <map>
#include <set>
#include <string>
#include <unordered_map>
#include <vector>

namespace velkor {

class Looks {
public:
    explicit Looks(WorldBase& base);

    // Loads what the map's monsters look like, and waits for it.
    Task<> preload();

    // The colour is that of the capsule, which stays for as long as there is no such file, or for good without a path.
    void assign_model(Actor& actor, std::string path, float scale, Color color);

    // ---- players
    // The simple body of a player's class until its own look is built.
    void set_pc_model(Actor& actor);
    // The own character goes first. Equal looks aren't built again.
    void queue_look(Actor& actor);
    // The next look is built, whatever it is: some of its parts may be new.
    void forget(Actor& actor);
    Look look_of(const Actor& actor) const;
    // What a player wears, costumes aside.
    Worn worn(const Actor& actor) const;
    // Whether the player wants to see what the clothes and weapons of others play.
    void show_gear(Actor& actor) const;
    // Puts a player on its vehicle or takes it off, as `riding` says.
    void show_ride(Actor& actor);
    // On the vehicle of somebody else; null to get off.
    void ride_along(Actor& guest, Actor* driver);

    // What other players wear, and how often it was upgraded, by the number of the character.
    std::unordered_map<int64_t, Worn> pc_puton;
    std::unordered_map<int64_t, decltype(Look::grade)> pc_grade;

    // An actor has a new model, on its vehicle if it rides: whoever tints, fades or copies models does so again. New
    // clothes of the own character are told in this way too.
    //     looks.remodelled.connect(base.life, [this](Actor& actor) { tint(actor); });
    Event<Actor&> remodelled;

    // Once a frame.
    void tick();

private:
    struct Pending {
        Ref<Actor> actor;
        std::string path;
        float scale;
    };
    // On each player.
    struct Dressed {
        Look look;         // that was built last
        Ref<Node3D> gear;  // what its clothes and weapons play
        Ref<Vehicle> vehicle;
        Ref<Actor> driver;  // none for whoever drives himself, or walks
    };

    void poll_pending();
    // Whether a pack will bring this file. Begins to fetch it.
    bool is_coming(const std::string& path);
    Task<> fetch(std::string path, std::string pack);
    void look_tick();
    // False while its parts are being loaded.
    bool dress(Actor& actor, const Look& look);
    void show_model(Actor& actor, Own<Node3D> model, float scale);
    static Actor* driver_of(Actor& actor);
    // False while the vehicle is being loaded.
    bool mount(Actor& actor);

    WorldBase& _base;
    ModelShelf _shelf;
    std::vector<Pending> _pending;
    std::set<std::string> _fetching;  // files whose pack is on its way
    std::vector<Ref<Actor>> _look_q;
    std::vector<Ref<Actor>> _mounting;
    MeshPtr _capsule;
    std::map<uint32_t, MaterialPtr> _capsule_colors;
};

}  // namespace velkor
