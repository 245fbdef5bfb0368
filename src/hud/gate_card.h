// Asks whoever stands in a gate whether to go through, and where to if it leads to several maps.
//
//     world.signals.gate_enter.connect(life, [&](const Value& gate) { gate_card.show(gate); });
//     world.signals.gate_leave.connect(life, [&] { gate_card.hide(); });
#pragma once

#include "engine/base/event.h"
#include "engine/base/ref.h"
#include "engine/net/dispatcher.h"
#include "engine/ui/control.h"

namespace velkor {

using namespace engine;

class Dialog;
class HudOverlay;
class Notices;
class Tables;
class WinLayer;
class World;
struct CurrentWorld;

class GateCard {
public:
    struct Neighbours {
        Dispatcher& dispatcher;
        const CurrentWorld& now;
        const Tables& tables;
        Notices& notices;
        WinLayer& winl;
    };
    explicit GateCard(const Neighbours& neighbours);
    GateCard(const GateCard&) = delete;
    GateCard& operator=(const GateCard&) = delete;

    void build(HudOverlay& overlay);

    // With the gate's record.
    void show(const Value& gate);
    void hide();
    // The gate's map is left, and the question where to go with it.
    void leave();

    // A map of the old kind, which is made for each party.
    static bool gate_old(const Value& destination);

private:
    void enter(const Value& gate);
    void pick(const Value& gate);
    // False, and said, when this app doesn't have the map.
    bool go(const Ref<World>& world, const Value& gate, size_t destination);
    // A gate that stays closed may say so, or nothing at all.
    Task<> wait_beyond(Value gate);
    bool is_open(const Value& destination) const;
    std::string map_name(const Value& destination) const;

    Neighbours _at;
    HudOverlay* _overlay = nullptr;
    Ref<Control> _card;
    Ref<Dialog> _question;
    Life _passing;
    Event<> _refused;
    Life _life;
};

}  // namespace velkor
