#include "play/bot/bot_skills.h"

#include "core/current_world.h"
#include "core/own_character.h"
#include "core/tables.h"
#include "engine/files/tables.h"
#include "items/id.h"
#include "world/skills.h"
#include "world/world.h"

#include <algorithm>

namespace velkor {
namespace {

constexpr int PAGE = 10;

// How far it works around its middle, at this level or the last one that there is.
float reach(const Value& skill, int64_t level) {
    const List& levels = list(skill, "lv");
    if (levels.empty()) {
        return 0;
    }
    level = std::clamp<int64_t>(level, 0, int64_t(levels.size()) - 1);
    return float(as_real(at(levels[size_t(level)], 1)));
}

}  // namespace

std::optional<BotSkill> bot_skill(GameHost& game, int page, int place) {
    const Value& entry = at(list(game.own_character.me, "skillQuick"), size_t(page * PAGE + place));
    Id id = Id::from(entry);
    if (!entry.is_array() || !id) {
        return {};
    }
    std::string key = id.key();
    const Value& skill = at(engine::tables().record("data/skills.json"), key);
    const Value& level = at(game.own_character.learned, key);
    if (skill.is_null() || level.is_null() || integer(skill, "r") == 1) {
        return {};
    }
    BotSkill found{.name = std::string(text(skill, "n", key)),
                   .enemy = integer(skill, "side", 1) == 1,
                   .tar = integer(skill, "tar", 1),
                   .apply = reach(skill, as_integer(level))};
    if (const World* world = game.now.shown()) {
        auto rests = world->skills.cooldown.find(key);
        found.ready = rests == world->skills.cooldown.end() || rests->second <= now();
    }
    found.key = std::move(key);
    return found;
}

bool cast(GameHost& game, const std::string& key) {
    World* world = game.now.shown();
    if (!world) {
        return false;
    }
    Skills& skills = world->skills;
    skills.use_skill(key, Skills::QUIETLY);
    return skills.sk_pend() == key || skills.sk_walk() == key || skills.sk_q() == key;
}

}  // namespace velkor
