#include "gateway/rules.h"

#include "engine/files/tables.h"

#include <algorithm>
#include <array>
#include <bit>

namespace gateway {
namespace {

struct ClassSkills {
    int64_t classes;  // bits of men and women
    int first;
};
constexpr std::array<ClassSkills, 8> SKILLS{
    {{65, 0}, {130, 4}, {260, 8}, {520, 12}, {48, 30}, {3072, 36}, {12288, 43}, {49152, 56}}};

constexpr int64_t SLOW_LEARNERS = 48;  // the extreme classes have a table of their own

}  // namespace

std::string key_of(const Value& pair) {
    return std::to_string(as_integer(at(pair, size_t(0)))) + "," + std::to_string(as_integer(at(pair, 1)));
}

int class_index(int64_t class_bit) { return std::max(0, int(std::bit_width(uint64_t(class_bit))) - 1); }

int first_skills(int64_t class_bit) {
    auto found = std::ranges::find_if(SKILLS, [class_bit](const ClassSkills& s) { return s.classes & class_bit; });
    return found == SKILLS.end() ? SKILLS[0].first : found->first;
}

int64_t exp_needed(int64_t class_bit, int64_t level) {
    const Record& table = tables().record("data/exptable.json");
    const List& needed = list(table, class_bit & SLOW_LEARNERS ? "exp2" : "exp");
    if (needed.empty()) {
        return level * 100;
    }
    return as_integer(needed[size_t(std::clamp<int64_t>(level, 0, int64_t(needed.size()) - 1))]);
}

Vitals full_vitals(int64_t level) { return {110 + 26 * level, 50 + 9 * level, 60 + 7 * level}; }

}  // namespace gateway
