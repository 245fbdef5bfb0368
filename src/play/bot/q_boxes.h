// The boxes with a surprise, in groups: what is in them can be told by their kind, and nobody wants a bomb.
//
//     for (const QGroup& group : Q_GROUPS) add_switch(card, group.label, !leaves(group.key), ...);
#pragma once

#include "items/id.h"

#include <algorithm>
#include <array>
#include <span>
#include <string>
#include <string_view>

namespace velkor {

struct QGroup {
    std::string_view key, label;
    std::array<int64_t, 2> types;  // as in data/qtype.json; 0 is none
};
inline constexpr QGroup Q_GROUPS[] = {
    {"speed", "ความเร็ว", {1, 9}}, {"crazy", "คลั่ง", {2, 10}},  {"atk", "พลังโจมตี", {3, 11}}, {"exp", "EXP", {4, 5}},
    {"lucky", "โชค", {6, 0}},     {"heal", "ฟื้นพลัง", {12, 0}}, {"bomb", "ระเบิด", {7, 0}},   {"mob", "เรียกมอน", {8, 0}},
};

inline bool is_among(std::span<const std::string> names, std::string_view name) {
    return std::ranges::find(names, name) != names.end();
}

// Whether a box may be taken by who leaves these groups lying. One of a type that no group has stays on the ground;
// what has no type isn't such a box, and may always be taken.
bool q_box_ok(std::span<const std::string> left_lying, Id box);

}  // namespace velkor
