#include "world/gates.h"

#include "service/net.h"

namespace velkor {
namespace {

// No gate has this number.
constexpr int64_t NOT_LOOKED = -2;
// The server wants to see the character stand for so long, before it lets it pass.
constexpr double STANDS = 0.45;

// Its heights are rough: one may stand a little below or above.
bool holds(const Value& gate, Vec3 place) {
    constexpr Vec3 SLACK{0, 40, 0};
    Vec3 a = WorldMap::g2v(at(gate, "min")), b = WorldMap::g2v(at(gate, "max"));
    Vec3 low = lower(a, b) - SLACK, high = upper(a, b) + SLACK;
    return lower(low, place) == low && upper(high, place) == high;
}

}  // namespace

bool Gates::usable(const Value& gate) {
    constexpr int64_t OPEN = 2;
    return integer(gate, "flags") & OPEN && !list(gate, "dests").empty();
}

const Value* Gates::gate_around(Vec3 place) const {
    const List& gates = as_list(_base.tables.gates);
    auto found = std::ranges::find_if(gates, [place](const Value& gate) { return usable(gate) && holds(gate, place); });
    return found == gates.end() ? nullptr : &*found;
}

void Gates::tick(double seconds) {
    constexpr double PAUSE = 0.2;
    _gate_t -= seconds;
    if (_gate_t > 0 || !_base.tables.move_ok || !_actors.player) {
        return;
    }
    _gate_t = PAUSE;
    // The map's own files know nothing of `yoff`.
    const Value* gate = gate_around(_actors.player->position() + Vec3{0, _map.yoff, 0});
    int64_t id = gate ? integer(*gate, "id") : -1;
    if (std::exchange(gate_around_me, id) == id) {
        return;
    }
    if (gate && id != _led_through) {
        _base.signals.gate_enter(*gate);
    } else {
        _base.signals.gate_leave();
    }
}

void Gates::lead_through(int64_t gate) {
    if (std::exchange(_led_through, gate) != gate) {
        gate_around_me = NOT_LOOKED;
    }
}

void Gates::gate_go(int64_t gate, int64_t destination) {
    if (!_actors.player) {
        return;
    }
    if (gate != _led_through) {
        _movement.steered();
    }
    _movement.halt();
    _movement.hold(STANDS);
    List here = _map.v2g(_actors.player->position());
    net().send({{"c", "move"}, {"from", here}, {"to", here}, {"run", false}});
    std::string_view way = leads_to_old_map(gate, destination) ? "instMap" : "gate";
    _base.life.start(pass({{"c", way}, {"id", gate}, {"index", destination}}));
    _base.signals.sys_msg("กำลังวาร์ป…");
}

bool Gates::leads_to_old_map(int64_t gate, int64_t destination) const {
    for (const Value& known : as_list(_base.tables.gates)) {
        if (integer(known, "id") == gate) {
            const Value& place = at(list(known, "dests"), size_t(destination));
            return !place.is_null() && _base.host.gate_old(place);
        }
    }
    return false;
}

Task<> Gates::pass(Value command) {
    co_await seconds(STANDS);
    net().send(command);
}

}  // namespace velkor
