// A character that rides. What it rides is worn like a piece of clothing: a board hangs on the rider's own bones, all
// else is a model of its own, with a seat on which the rider is kept.
//
//     Vehicle::Ride ride{.item = looks.worn(actor)[Slot::VEHICLE], .class_index = 0};
//     if (Vehicle::ready(ride)) {                          // asked for in the background
//         Vehicle* vehicle = Vehicle::mount(actor, ride);  // null when that can't be ridden
//     }
//     ...
//     vehicle->unmount();
#pragma once

#include "engine/scene/animation_player.h"
#include "items/id.h"
#include "models/actor.h"

#include <string>
#include <string_view>
#include <vector>

namespace velkor {

class Vehicle : public Node3D {
public:
    // In the first column of the table of vehicles.
    enum Type { BOARD, MOTORBIKE, CAR, CART };

    struct Ride {
        Id item;
        int class_index = 0;    // of the rider
        std::vector<Id> parts;  // wheels, an engine and so on, in place of those that it has
        bool along = false;     // behind somebody whose vehicle it is: only its second seat counts
    };

    // data/vehicles.json
    static const Record& data();

    // Whether all that can be had is in memory. The first question starts loading it.
    static bool ready(const Ride& ride);
    // It hangs below the rider, who stands, walks and runs as riders do from now on.
    static Vehicle* mount(Actor& rider, const Ride& ride);
    // Only for `mount`.
    Vehicle(Actor& rider, const Ride& ride);
    // Gives the rider back its own clips and its place, and frees the vehicle.
    void unmount();

protected:
    void update(double seconds) override;

private:
    void add_model(const Ride& ride);
    void replace_part(std::string_view part);
    Node3D& anchor(const std::string& seat);
    void wait_for_board(double seconds);
    void play(double seconds);
    void hold_rider();

    Actor& _rider;
    Ref<Node3D> _model;        // the rider's, when it mounted...
    Placement _on_foot;        // ... how it stood,
    Vec3 _behind;              // where it sits, seen from the driver
    ClipLibraryPtr _base_lib;  // ... and how it moved; none when there are no clips for riders

    // ---- none of these on a board
    Ref<Node3D> _scene;
    Ref<Node3D> _seat;
    Ref<AnimationPlayer> _vap;
    std::string_view _cur;  // what the vehicle does

    // ---- only on a board
    std::vector<Ref<Node>> _board_meshes;
    std::string _board_want;  // as long as its file has not arrived
    double _bt = 0;           // until it is looked for again
};

}  // namespace velkor
