// What those around have just said, each their last line, for the bubbles over their heads.
//
//     chat.spoken.connect(life, [&](auto& name, auto& text, bool gm) { head_chat.say(name, text, gm); });
//     for (const HeadChat::Line& line : head_chat.lines()) show(*line.speaker, line.text);
#pragma once

#include "engine/base/math.h"
#include "engine/base/ref.h"

#include <string>
#include <string_view>
#include <vector>

namespace velkor {

using namespace engine;

class Actor;
struct CurrentWorld;

class HeadChat {
public:
    struct Line {
        Ref<Actor> speaker;
        std::string name;
        std::string text;
        Color color;
        double until;

        bool operator==(const Line&) const = default;
    };

    explicit HeadChat(const CurrentWorld& now) : _now(now) {}

    // Nothing happens when no such player is in sight.
    void say(std::string_view name, std::string_view text, bool by_game_master);

    // Those that still hold, from speakers who are still here; the latest is the last one.
    const std::vector<Line>& lines();
    // The player has gone elsewhere.
    void clear() { _lines.clear(); }

private:
    const CurrentWorld& _now;
    std::vector<Line> _lines;
};

}  // namespace velkor
