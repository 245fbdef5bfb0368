// Stats that a garment can be lent for a time, by a card: what each part of the clothes offers, and what goes together.
//
//     StatRent rent(TROUSERS);
//     rent.set(9, 40);                                   // 40 points for HP
//     rent.most(23)                                      // how many this stat could have now
//     rent.written(9)                                    // "+40"
//
// A garment can be lent stats only when it is a costume, or looks like one.
#pragma once

#include "engine/base/value.h"
#include "items/item.h"

#include <array>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace velkor {

using namespace engine;

class StatRent {
public:
    // The part is the garment's suit.
    static constexpr size_t PARTS = 5;
    static int budget_of(int part);

    struct Group {
        std::string_view name;
        int cap;  // so many of its stats at once
    };
    static std::span<const Group> groups();
    struct Stat {
        int id;
        size_t group;
        std::string_view name;
        bool percent;
        double worth;                   // of one point
        std::array<int, PARTS> points;  // most that a part takes; 0 when it doesn't offer the stat
    };
    static std::span<const Stat> stats();
    static std::string written(const Stat& stat, int points);

    explicit StatRent(int part) : _part(part) {}

    int budget() const { return budget_of(_part); }
    int left() const;
    int points(int stat) const;
    int most_points(const Stat& stat) const { return stat.points[size_t(_part)]; }
    int chosen_in(size_t group) const;
    bool can_have(const Stat& stat) const;
    void set(const Stat& stat, int points);
    void clear() { _chosen.clear(); }

    // In the order in which they were chosen.
    struct Chosen {
        const Stat* stat;
        int points;
    };
    const std::vector<Chosen>& chosen() const { return _chosen; }

private:
    int _part;
    std::vector<Chosen> _chosen;
};

// ---- garments, by their records in the bag

bool may_rent_stats(const Value& garment, const Item& kind);
bool has_rented_stats(const Value& garment);
// In seconds since 1970; 0 for one that lasts.
int64_t end_of_garment(const Value& garment);
// For how many seconds the card lends; 0 when nobody knows.
int64_t length_of_rent(Id card);

struct NoRent {
    std::string brief, whole;
};
// None for one that takes the card, and for what nobody would think of.
std::optional<NoRent> why_no_rent(const Value& garment, const Item& kind, Id card, int64_t now);

// "6 วัน 23 ชม."
std::string duration_text(int64_t seconds);

}  // namespace velkor
