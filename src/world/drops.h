// What lies on the ground, and picking it up: the own character goes from one to the next.
//
//     drops.pick_all();                                        // those around, the nearest first
//     drops.pickup(id);
#pragma once

#include "items/id.h"
#include "world/drop_looks.h"
#include "world/movement.h"

#include <deque>
#include <set>
#include <utility>
#include <vector>

namespace velkor {

struct Drop {
    // As messages name them.
    enum Kind { ITEM = 3, MONEY = 4 };

    int64_t id = 0;
    Kind kind = ITEM;
    Id item;  // none for money
    Vec3 place;
    Ref<Node3D> node;
};

class Drops {
public:
    Drops(WorldBase& base, Movement& movement, const Actors& actors, const WorldMap& map, const CameraRig& camera);

    // In the order of their arrival.
    std::vector<Drop> drops;
    const Drop* find(int64_t id) const;
    // The one under a pixel of the view, or near it.
    const Drop* at_pixel(Vec2 pixel) const;
    // False for what the player locked.
    bool pick_ok(const Drop& drop) const;

    // The own character puts such an item on the ground, as it doesn't want it.
    void put_down(Id item);
    bool was_put_down(const Drop& drop) const { return _put_down.contains(drop.id); }

    // Asks the server for it, for the own character or for its pet; and for whom it was the last time.
    void ask_for(const Drop& drop, bool pet);
    bool asked_for_pet() const { return _for_pet; }

    void pickup(int64_t id);
    void pick_all();
    // Whether it still goes for some of them. What else it does by itself waits.
    bool fetching() const { return !_pick_q.empty(); }

    // Once a frame while the own character lives.
    void tick();

private:
    void add_drop(const Value& m);
    void recognise(const Drop& drop);
    void out(const Value& m);
    // False for things without an effect of their own.
    bool play_effect(Node3D& node, const Drop& drop);
    Vec3 lying_place(const Value& place) const;
    float way_to(const Drop& drop) const;
    // The first that is still to be picked up, if it is still there.
    void walk_to_next();

    WorldBase& _base;
    Movement& _movement;
    const Actors& _actors;
    const WorldMap& _map;
    const CameraRig& _camera;
    DropLooks _looks;

    std::vector<std::pair<Id, double>> _on_their_way;  // to the ground, and how long they may take
    std::set<int64_t> _put_down;
    std::deque<int64_t> _pick_q;
    int _way = 0;           // to the first of them
    double _pick_t = -1e9;  // when the last one was asked for
    bool _for_pet = false;
};

}  // namespace velkor
