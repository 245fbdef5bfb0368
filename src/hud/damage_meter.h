// How much damage the own character does, fight by fight. It always counts; the box that shows it comes and goes with
// the menu's "DPS".
//
//     game.part<DamageMeter>().toggle();
#pragma once

#include "core/game_host.h"
#include "engine/base/event.h"
#include "engine/base/flow.h"
#include "engine/base/math.h"
#include "engine/base/ref.h"
#include "engine/base/value.h"

#include <deque>
#include <optional>
#include <string>

namespace engine {
class Column;
class Control;
class Label;
struct PointerEvent;
}  // namespace engine

namespace velkor {

class DamageMeter {
public:
    explicit DamageMeter(GameHost& game);

    void toggle();
    bool shown() const { return bool(_box); }
    std::string text() const;

private:
    struct Hit {
        double time;
        int64_t damage;
    };
    struct Fight {
        int64_t hits = 0, total = 0, most = 0, great = 0;
        std::optional<double> began;
        double last = 0;
        std::deque<Hit> latest;
    };

    void count(const Value& m);
    void show();
    Vec2 beside_chat(Vec2 size) const;
    void add_head(Column& to);
    void drag(const PointerEvent& event);
    void write();
    Task<> keep_writing();

    GameHost& _game;
    Fight _fight;
    std::string _target;
    Ref<Control> _box;
    Ref<Label> _lines;
    bool _stands = false;  // somewhere: drawn anew it stays there
    Life _writing;
    Life _life;
};

}  // namespace velkor
