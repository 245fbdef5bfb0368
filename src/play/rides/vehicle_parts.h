// What was built into vehicles: wheels, a seat, a flag. The own character puts parts in and takes them out again, and
// everybody's are seen on the road.
//
//     std::string why = parts.vpart_why(item);          // empty when it fits
//     parts.vpart_put(BagSpot(game.bag, cell));
#pragma once

#include "core/bag_spot.h"
#include "core/game_host.h"
#include "engine/base/event.h"
#include "engine/base/flow.h"
#include "engine/base/value.h"
#include "items/id.h"

#include <array>
#include <cstdint>
#include <map>
#include <optional>
#include <string>

namespace velkor {

class Actor;

class VehicleParts {
public:
    explicit VehicleParts(GameHost& game);

    // By their places.
    static constexpr std::array<const char*, 7> VPART{"สกิน", "เครื่องยนต์", "หน้าปัทม์", "ล้อ", "ท่อไอเสีย", "เบาะ", "ธง"};
    // None for what is no such part.
    static std::optional<int> place_of(Id item);

    Id worn_vehicle() const;
    // The server has to hear of it before anybody mounts it or changes its parts, and then tells about them.
    void announce() const;
    bool are_known() const { return _parts.contains(OWN); }
    // "มอเตอร์ไซค์"; nothing for one that isn't in the table.
    static std::string type_name(Id vehicle);
    static bool takes_parts(Id vehicle);

    // In the own vehicle; none when the place is free.
    Id part_at(int place) const;
    // Why it can't be put into the own vehicle now; empty when it can.
    std::string vpart_why(Id part) const;
    void vpart_put(const BagSpot& spot);
    void vpart_off(int place);

private:
    struct Pending {
        Id part;
        int place;
    };
    // An answer names only the place, so there is one at a time; the player is told.
    bool waits_for_last() const;
    Task<> put(BagSpot spot, Pending what);
    Task<> wait_for_answer(std::string otherwise);

    void take_info(const Value& m);
    void take_off(const Value& m);
    void take_part(const Value& m);
    void expire(const Value& m);
    void take_answer(const Value& m);

    static constexpr int64_t OWN = 0;
    void set_part(int64_t rider, int64_t place, Id part);
    Actor* actor_of(int64_t rider) const;
    void mount_anew(int64_t rider);

    GameHost& _game;
    std::map<int64_t, Record> _parts;  // items by their places, by riders
    std::optional<Pending> _pending;
    Life _life;
    Life _asking;  // one at a time
};

}  // namespace velkor
