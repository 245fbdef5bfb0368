#include "hud/head_chat.h"

#include "core/current_world.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "world/actors.h"
#include "world/world.h"

#include <algorithm>

namespace velkor {
namespace {

Actor* find_speaker(const World& world, std::string_view name) {
    if (name == text(world.me, "name")) {
        return world.actors.player.get();
    }
    const std::vector<Actor*>& others = world.actors.pcs.all();
    auto found = std::ranges::find(others, name, [](const Actor* actor) { return actor->known_as(); });
    return found == others.end() ? nullptr : *found;
}

bool in_party(const World& world, std::string_view name) {
    return std::ranges::any_of(list(world.host.party(), "members"),
                               [name](const Value& member) { return text(member, "name") == name; });
}

// In one line.
std::string shortened(std::string_view text) {
    constexpr size_t LONGEST = 118;
    std::string line = text_cut(text, LONGEST);
    std::ranges::replace(line, '\n', ' ');
    return line.size() < text.size() ? line + "…" : line;
}

}  // namespace

void HeadChat::say(std::string_view name, std::string_view text, bool by_game_master) {
    constexpr double HOLDS = 8;
    const World* world = _now.shown();
    std::string said = trimmed(text);
    Actor* speaker = world && !name.empty() && !said.empty() ? find_speaker(*world, name) : nullptr;
    if (!speaker) {
        return;
    }
    Color color = by_game_master ? "#ffff00"_color : in_party(*world, name) ? "#adff2f"_color : "#87cefa"_color;
    std::erase_if(_lines, [name](const Line& line) { return line.name == name; });
    _lines.push_back({speaker, std::string(name), shortened(said), color, now() + HOLDS});
}

const std::vector<HeadChat::Line>& HeadChat::lines() {
    std::erase_if(_lines, [](const Line& line) { return !line.speaker || line.until <= now(); });
    return _lines;
}

}  // namespace velkor
