#include "world/crow_clips.h"

#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/files/tables.h"

#include <algorithm>

namespace velkor {
namespace {

// As the model has it; empty when it hasn't.
std::string own_clip(const Actor& crow, std::string_view listed) {
    std::string clip(listed);
    std::ranges::replace(clip, ':', '_');
    return !clip.empty() && crow.ap->has(clip) ? clip : std::string();
}

// "mob_wolf" for a wolf.
std::string model_name(const Actor& crow, const Record& crow_tab) {
    std::string_view file = text(at(crow_tab, crow.cid), "g");
    file.remove_prefix(file.rfind('/') + 1);
    return lower_case(file.substr(0, file.rfind('.')));
}

}  // namespace

std::string crow_atk_clip(const Actor& crow, const Record& crow_tab, int64_t strike) {
    if (!crow.ap) {
        return {};
    }
    const List& by_strike = list(tables().record("data/crowatk.json"), crow.cid);
    if (strike >= 0 && strike < int64_t(by_strike.size())) {
        if (std::string clip = own_clip(crow, as_text(by_strike[size_t(strike)])); !clip.empty()) {
            return clip;
        }
    }
    if (crow.ap->has("att01") || crow.ap->has("attack")) {
        return {};
    }
    std::vector<std::string> fitting;
    for (const Value& listed : list(tables().record("data/crowatk2.json"), model_name(crow, crow_tab))) {
        if (std::string clip = own_clip(crow, as_text(listed)); !clip.empty()) {
            fitting.push_back(std::move(clip));
        }
    }
    if (fitting.empty()) {
        fitting = crow.ap->clips();
        std::erase_if(fitting, [](const std::string& clip) { return !clip.starts_with("f_"); });
    }
    return fitting.empty() ? std::string() : fitting[size_t(random_integer(0, int64_t(fitting.size()) - 1))];
}

}  // namespace velkor
