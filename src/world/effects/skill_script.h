// What a skill shows, as its row in the table says ("x").
//
//     SkillScript script(elmt_x("1,3", at(skill, "x"), worn));
#pragma once

#include "engine/base/value.h"

#include <optional>
#include <string>
#include <vector>

namespace velkor {

using namespace engine;

struct SkillScript {
    SkillScript() = default;
    explicit SkillScript(const Value& x);

    // When a part plays; the numbers are those of the table. Parts with any other never do.
    enum Moment : int64_t { CAST, EACH_STRIKE, ARRIVAL, FIRST_STRIKE = 5 };
    struct Part {
        int64_t moment = -1;
        bool at_hand = false;  // or near the target's side, else at the feet
        std::string file;

        bool strikes(bool first) const { return moment == EACH_STRIKE || (first && moment == FIRST_STRIKE); }
    };
    std::vector<Part> on_self;        // follow the caster's body
    std::vector<Part> beside_self;    // stay where the caster stands
    std::vector<Part> beside_target;  // stay where the target stands
    std::vector<Part> on_target;      // follow the target's body

    struct Shot {
        bool to_place = false;  // when the skill means a place
        bool from_hand = false;
        bool near_side = false;   // aims there, not at the middle
        bool first_only = false;  // only the first target is hit
        std::string file;
    };
    std::optional<Shot> shot;

    double strikes_at = 0.35;  // when nobody knows better
    bool empty = true;
};

}  // namespace velkor
