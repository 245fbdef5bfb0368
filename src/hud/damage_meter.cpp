#include "hud/damage_meter.h"

#include "core/current_world.h"
#include "core/own_character.h"
#include "core/settings.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "hud/overlay_of.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/menu_entry.h"
#include "world/actors.h"
#include "world/world.h"

#include <algorithm>
#include <cmath>

namespace velkor {
namespace {

const GamePart<DamageMeter> MADE;
const MenuEntry METER{"DPS", [](GameHost& game) { game.part<DamageMeter>().toggle(); }};

}  // namespace

DamageMeter::DamageMeter(GameHost& game) : _game(game) {
    game.dispatcher.watch(_life, "dmg", this, &DamageMeter::count);
    game.own_character.replaced.connect(_life, [this] {
        _fight = {};
        _target.clear();
    });
    game.settings.themed.connect(_life, [this] {
        if (_box) {
            _box->free();
            show();
        }
    });
}

// ---- counting

void DamageMeter::count(const Value& m) {
    constexpr double PAUSE = 8;  // after which it is another fight
    constexpr int64_t CRITICAL = 2, CRUSHING = 4;
    constexpr size_t MOST = 200;
    int64_t damage = integer(m, "dmg");
    if (integer(m, "gaea", -1) != _game.own_character.gaea() || damage <= 0) {
        return;
    }
    if (!_fight.began || now() - _fight.last > PAUSE) {
        _fight = {.began = now()};
    }
    _fight.last = now();
    _fight.hits += 1;
    _fight.total += damage;
    _fight.most = std::max(_fight.most, damage);
    _fight.great += (integer(m, "flag") & (CRITICAL | CRUSHING)) != 0;
    _fight.latest.push_back({now(), damage});
    if (_fight.latest.size() > MOST) {
        _fight.latest.pop_front();
    }
    World* world = _game.now.shown();
    Actor* target = world ? world->actors.actor_of(integer(m, "tcrow", 1), integer(m, "tid", -1)) : nullptr;
    if (target && !target->known_as().empty()) {
        _target = target->known_as();
    }
}

std::string DamageMeter::text() const {
    constexpr double RECENT = 5;
    // It stands still between two hits.
    double time = _fight.began ? std::max(1.0, _fight.last - *_fight.began) : 0;
    int64_t recent = 0;
    for (const Hit& hit : _fight.latest) {
        recent += now() - hit.time < RECENT ? hit.damage : 0;
    }
    return format("DPS  %s\n", with_commas(time > 0 ? std::llround(double(_fight.total) / time) : 0)) +
           format("5 วินาทีล่าสุด  %s\n", with_commas(recent / int64_t(RECENT))) +
           format("ดาเมจรวม  %s\n", with_commas(_fight.total)) +
           format("จำนวนครั้ง  %d · สูงสุด %s\n", _fight.hits, with_commas(_fight.most)) +
           format("คริ/บดขยี้  %d · เวลา %s\n", _fight.great, time > 0 ? format("%.1f วิ", time) : "-") +
           format("เป้าหมาย  %s", _target.empty() ? "-" : _target);
}

// ---- the box

void DamageMeter::toggle() {
    if (_box) {
        _writing.cut();
        _box->free();
        _stands = false;
    } else {
        show();
    }
}

void DamageMeter::show() {
    HudOverlay* overlay = overlay_of(_game);
    if (!overlay) {
        return;
    }
    constexpr float WIDTH = 170;
    StyleBox look = UiKit::flat(Color{0.06f, 0.06f, 0.08f, 0.86f}, "#8a6a2a"_color, 1, Sizes::ROUNDER);
    look.margins = {8, 4, 8, 6};
    auto& box = overlay->add<Panel>(look);
    box.name = "damage meter";
    box.set_pointer_mode(PointerMode::IGNORE);  // one steers and fights through it
    box.set_least_size({WIDTH, 0});
    auto& column = box.add<Column>(2);
    add_head(column);
    _lines = &column.add(UiKit::label(text(), Sizes::LEAST, UiKit::INK));
    box.shrink_to_content();
    _box = &box;
    _writing.cut();
    _writing.start(keep_writing());
    bool is_new = !std::exchange(_stands, true);
    overlay->edge().add(UpperEdge::METER, box, [](Vec2, Vec2) { return Vec2{}; });
    if (is_new) {
        overlay->edge().put(UpperEdge::METER, beside_chat(box.least_size()));
    }
}

// On low screens it covers the end of the chat's lines rather than the own character in the middle.
Vec2 DamageMeter::beside_chat(Vec2 size) const {
    constexpr float GAP = 4, TO_CHARACTER = 35;
    const Phone& phone = *_game.phone;
    Rect chat = phone.mini_chat.area();
    float character = phone.css.x / 2 - TO_CHARACTER;
    return {std::min(chat.right() + GAP, character - size.x), std::min(chat.y, phone.toggles.area().y - size.y - GAP)};
}

void DamageMeter::add_head(Column& to) {
    constexpr float WIDE = 36, HIGH = 30;
    auto& head = to.add<Panel>();
    head.set_pointer_mode(PointerMode::STOP);
    head.pointed.connect([this](const PointerEvent& event) { drag(event); });
    auto& row = head.add<Row>(4);
    row.add(UiKit::label("⚔ DPS", Sizes::NOTE, UiKit::GOLD, true)).set_share(1);
    auto add_button = [&row](const char* sign, std::function<void()> pressed) {
        row.add(UiKit::btn(sign, std::move(pressed), BoxKind::BTN, Sizes::NOTE, HIGH)).set_least_size({WIDE, HIGH});
    };
    add_button("↺", [this] {
        _fight = {};
        write();
    });
    add_button("✕", [this] { toggle(); });
}

void DamageMeter::drag(const PointerEvent& event) {
    if (event.kind == PointerKind::MOTION && _box) {
        _game.phone->edge.put(UpperEdge::METER, _box->position() + event.movement);
    }
}

void DamageMeter::write() {
    if (_lines) {
        _lines->set_text(text());
    }
}

Task<> DamageMeter::keep_writing() {
    while (true) {
        co_await seconds(1);
        write();
    }
}

}  // namespace velkor
