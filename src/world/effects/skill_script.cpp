#include "world/effects/skill_script.h"

#include <algorithm>

namespace velkor {
namespace {

void read_parts(std::vector<SkillScript::Part>& to, const Value& x, std::initializer_list<std::string_view> fields) {
    for (std::string_view field : fields) {
        const List& values = list(x, field);
        if (values.empty()) {
            continue;
        }
        bool has_anchor = values.size() > 2;
        to.push_back({.moment = as_integer(values[0], -1),
                      .at_hand = has_anchor && as_integer(values[1]) == 1,
                      .file = std::string(as_text(at(values, has_anchor ? 2 : 1)))});
    }
}

}  // namespace

SkillScript::SkillScript(const Value& x) : empty(as_record(x).empty()) {
    read_parts(on_self, x, {"sb"});
    read_parts(beside_self, x, {"sz1", "sz2", "sz3"});
    read_parts(beside_target, x, {"tz1", "tz2", "tz3"});
    read_parts(on_target, x, {"tb1", "tb2"});
    if (const List& values = list(x, "tg"); !values.empty()) {
        auto is = [&](size_t place) { return as_integer(at(values, place)) == 1; };
        shot = Shot{is(0), is(1), is(2), as_integer(at(values, 3)) != 0, std::string(as_text(at(values, 4)))};
    }
    strikes_at = std::clamp(real(x, "d", strikes_at), 0.25, 1.2);
}

}  // namespace velkor
