// One map on one channel, with everything that is there.
//
//     auto& drop = area.add<Drop>(place, Value{1, 18}, 3);
//     if (Creature* target = area.find<Creature>(Thing::MONSTER, number)) ...
//
// Nothing moves while no player is there. Players see what is near them: they hear of what comes into view, of what
// happens to it, and when it leaves.
#pragma once

#include "gateway/world/ground.h"
#include "gateway/world/thing.h"

#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace gateway {

class Hero;

// Of data/maps.json; null for a map that there isn't.
const Value* map_record(const Value& id);

class Area {
public:
    // A record of data/maps.json.
    Area(const Value& map, bool fights);
    Area(const Area&) = delete;
    Area& operator=(const Area&) = delete;
    ~Area();

    template <class T, class... A>
    T& add(A&&... arguments) {
        auto thing = std::make_unique<T>(std::forward<A>(arguments)...);
        T& added = *thing;
        added.area = this;
        _things.push_back(std::move(thing));
        return added;
    }
    template <class T = Thing>
    T* find(int64_t kind, int64_t number) const {
        return dynamic_cast<T*>(find_thing(kind, number));
    }
    template <class T>
    std::vector<T*> all() const {
        std::vector<T*> found;
        for (const auto& thing : _things) {
            T* fitting = dynamic_cast<T*>(thing.get());
            if (fitting && !fitting->gone) {
                found.push_back(fitting);
            }
        }
        return found;
    }
    template <class T>
    std::vector<T*> near(Vec3 place, float radius) const {
        std::vector<T*> found = all<T>();
        std::erase_if(found, [=](const T* one) { return ground_distance(one->place, place) > radius; });
        return found;
    }

    // By name; null for one who isn't here.
    Hero* hero(std::string_view called) const;

    // Somebody is looking.
    bool is_awake() const;
    void tick(double seconds);
    void tell(const Thing& about, const Value& event) const;
    // For one who has just arrived, or whose screen was emptied.
    void show_everything(Hero& to) const;

    const Value id;    // [1, 0]
    const Vec3 start;  // where one arrives
    const std::string name;
    const bool player_fights;  // players may hit each other
    Ground& ground() { return *_ground; }

private:
    Thing* find_thing(int64_t kind, int64_t number) const;
    void look_around(Hero& hero) const;

    std::shared_ptr<Ground> _ground;
    std::vector<std::unique_ptr<Thing>> _things;
};

}  // namespace gateway
