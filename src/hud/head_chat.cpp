#include "hud/head_chat.h"

#include "app_core/current_world.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "hud/party.h"
#include "world/world.h"

#include <algorithm>

namespace velkor {

void HeadChat::say(std::string_view name, std::string_view text, bool by_game_master) {
    constexpr size_t LONGEST = 118;
    constexpr double HOLDS = 8;
    std::string said = trimmed(text);
    Actor* speaker = said.empty() ? nullptr : find_speaker(name);
    if (!speaker) {
        return;
    }
    if (text_length(said) > LONGEST) {
        said = text_cut(said, LONGEST) + "…";
    }
    std::ranges::replace(said, '\n', ' ');
    Color color = by_game_master ? "#ffff00"_color : _party.has(speaker->id) ? "#adff2f"_color : "#87cefa"_color;
    std::erase_if(_lines, [name](const Line& line) { return line.name == name; });
    _lines.push_back({speaker, std::string(name), std::move(said), color, now() + HOLDS});
}

const std::vector<HeadChat::Line>& HeadChat::lines() {
    std::erase_if(_lines, [](const Line& line) { return !line.speaker || line.until <= now(); });
    return _lines;
}

Actor* HeadChat::find_speaker(std::string_view name) const {
    World* world = _now.shown();
    if (!world || name.empty()) {
        return nullptr;
    }
    if (name == text(world->me, "name")) {
        return world->actors.player.get();
    }
    const std::vector<Actor*>& others = world->actors.pcs.all();
    auto found = std::ranges::find(others, name, [](const Actor* actor) { return text(actor->info, "name"); });
    return found == others.end() ? nullptr : *found;
}

}  // namespace velkor
