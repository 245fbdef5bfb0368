#include "hud/gate_card.h"

#include "core/current_world.h"
#include "core/notices.h"
#include "core/tables.h"
#include "engine/base/patience.h"
#include "engine/base/text.h"
#include "hud/hud_overlay.h"
#include "hud/upper_edge.h"
#include "style/ui_kit.h"
#include "windows/win_layer.h"
#include "world/gates.h"
#include "world/world.h"

#include <set>

namespace velkor {
namespace {

const List& destinations(const Value& gate) { return list(gate, "dests"); }

}  // namespace

GateCard::GateCard(const Neighbours& neighbours) : _at(neighbours) {
    _at.dispatcher.on(_life, "gateout", [this](const Value& m) {
        if (!truth(m, "ok", true)) {
            return _refused();
        }
        _passing.cut();
        hide();
    });
}

void GateCard::build(HudOverlay& overlay) { _overlay = &overlay; }

void GateCard::hide() {
    if (_card) {
        _card->free();
    }
}

void GateCard::leave() {
    _passing.cut();
    hide();
    if (_question) {
        _question->close();
    }
}

void GateCard::show(const Value& gate) {
    constexpr Margins MARGINS{14, 6, 6, 6};
    constexpr float WIDTH = 98;
    hide();
    const List& all = destinations(gate);
    if (all.empty()) {
        return;
    }
    StyleBox box = UiKit::flat(Color{0.06f, 0.06f, 0.06f, 0.96f}, UiKit::GOLD, 1, 8);
    box.margins = MARGINS;
    auto& card = _overlay->add<Panel>(box);
    card.name = "gate_card";
    card.set_pointer_mode(PointerMode::STOP);
    auto& row = card.add<Row>(10);
    row.add(UiKit::label("🚪", 18));
    std::string where = all.size() > 1 ? format("เลือกปลายทาง (%d แห่ง)", all.size()) : map_name(all.front());
    auto& label = row.add(UiKit::label(std::move(where), 14, {1, 1, 1}, true));
    label.set_wrap(true);
    label.set_least_size({WIDTH, 0});  // a wider one may find no place beside the own character
    row.add(UiKit::btn("เข้าสู่แผนที่ ›", [this, gate = keep(gate)] { enter(gate); }, BoxKind::MAIN, 13, 42));
    card.shrink_to_content();
    _card = &card;
    _overlay->edge().add(UpperEdge::GATE, card, [](Vec2 screen, Vec2 size) {
        constexpr float DOWN = 0.3f;
        return Vec2{(screen.x - size.x) / 2, DOWN * screen.y};
    });
}

void GateCard::enter(const Value& gate) {
    Ref<World> world = _at.now.shown();
    if (!world) {
        return;
    }
    if (destinations(gate).size() > 1) {
        pick(gate);
    } else if (go(world, gate, 0)) {
        hide();
    }
}

void GateCard::pick(const Value& gate) {
    std::vector<Prompts::Choice> choices;
    for (const Value& destination : destinations(gate)) {
        std::string label = map_name(destination) + (is_open(destination) ? "" : " (ยังไม่เปิดในแอป)");
        choices.push_back({std::move(label), [this, world = Ref<World>(_at.now.shown()), gate = keep(gate),
                                              i = choices.size()] { go(world, gate, i); }});
    }
    _at.winl.confirm("เลือกปลายทาง", std::move(choices));
    _question = _at.winl.top_dialog();
}

bool GateCard::go(const Ref<World>& world, const Value& gate, size_t destination) {
    if (!is_open(at(destinations(gate), destination))) {
        _at.notices.toast("แผนที่นี้ยังไม่เปิดในแอป");
        return false;
    }
    if (world) {
        world->gates.gate_go(integer(gate, "id"), int64_t(destination));
        _passing.cut();
        _passing.start(wait_beyond(keep(gate)));
    }
    return true;
}

Task<> GateCard::wait_beyond(Value gate) {
    constexpr double PATIENCE = 8;
    co_await patiently(_refused, PATIENCE);
    const World* world = _at.now.shown();
    if (world && world->gates.gate_around_me == integer(gate, "id")) {
        _at.notices.toast("ผ่านประตูไม่สำเร็จ ลองกดอีกครั้ง");
        show(gate);
    }
}

bool GateCard::is_open(const Value& destination) const {
    return !_at.tables.map_for(Id::of_map(destination)).is_null();
}

std::string GateCard::map_name(const Value& destination) const { return _at.tables.map_name(Id::of_map(destination)); }

bool GateCard::gate_old(const Value& destination) {
    static const std::set<int64_t> OLD{51,  54,  85,  245, 253, 254, 285, 286, 287, 288, 289,
                                       290, 291, 292, 293, 294, 295, 296, 297, 298, 299};
    Id map = Id::of_map(destination);
    return map.sub == 0 && OLD.contains(map.main);
}

}  // namespace velkor
