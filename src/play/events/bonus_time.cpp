#include "play/events/bonus_time.h"

#include "core/current_world.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "core/settings.h"
#include "engine/base/bytes.h"
#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "engine/ui/progress_bar.h"
#include "hud/centre_banner.h"
#include "hud/overlay_of.h"
#include "items/vkh.h"
#include "service/net.h"
#include "service/server_time.h"
#include "service/time_left.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "world/world.h"

#include <algorithm>
#include <cmath>

namespace velkor {
namespace {

const GamePart<BonusTime> MADE;

constexpr float BAR_WIDTH = 118, BAR_HEIGHT = 7, WIDEST = 150;

int64_t percent(double part) { return std::llround(part * 100); }

}  // namespace

BonusTime::BonusTime(GameHost& game) : _game(game) {
    game.dispatcher.on(_life, "bonus", this, &BonusTime::take);
    game.dispatcher.watch(_life, "land", [this](const Value&) {
        _asking.cut();
        _asking.start(ask_soon());
    });
    game.settings.themed.connect(_life, [this] {
        if (_box) {
            _box->free();
        }
        draw();
    });
    _life.start(keep_drawing());
}

Task<> BonusTime::ask_soon() {
    constexpr double PAUSE = 1.2;
    constexpr int BONUS_TIME = 1130;
    co_await seconds(PAUSE);
    auto own = uint32_t(integer(_game.own_character.me, "gaea"));
    net().send({{"c", "sys"}, {"type", BONUS_TIME}, {"hex", to_hex(u32_bytes(own))}, {"to", "a"}});
}

// ---- what the server says

bool BonusTime::is_for_me() const {
    int64_t level = _game.own_character.level();
    return _state.on && _state.play > 0 && level >= _state.least_level && level <= _state.most_level;
}

double BonusTime::left() const {
    double played = server_time() - _state.login;
    return std::max(0.0, double(_state.play + (_state.boosts ? _state.lasts : 0)) - played);
}

std::string BonusTime::gain() const {
    return format("EXP +%d%% · ไอเทม +%d%%", percent(_state.exp), percent(_state.item));
}

void BonusTime::take(const Value& m) {
    std::string_view what = text(m, "ev");
    hear_server_time(real(m, "now"));
    bool tells_all = what == "time" || what == "begin";
    if (what == "end" || (tells_all && !truth(m, "on"))) {
        if (what == "end" && _state.on) {
            _game.notices.sys_line("กิจกรรมโบนัสไทม์จบแล้ว");
        }
        _state.on = _state.boosts = false;
    } else if (tells_all) {
        begin(m, what == "begin");
    } else if (what == "start") {
        boost(m);
    } else if (what == "stop") {
        count_again(m);
    }
    draw();
}

void BonusTime::begin(const Value& m, bool anew) {
    _state = {.on = true,
              .login = anew ? server_time() : real(m, "login", server_time()),
              .play = integer(m, "play"),
              .lasts = integer(m, "bust"),
              .least_level = integer(m, "lv0"),
              .most_level = integer(m, "lv1"),
              .exp = real(m, "exp"),
              .item = real(m, "item")};
    double played = server_time() - _state.login;
    _state.boosts = !anew && played >= double(_state.play) && played < double(_state.play + _state.lasts);
    if (anew && is_for_me()) {
        _game.notices.sys_line(format("เริ่มกิจกรรมโบนัสไทม์ — เล่นครบ %s รับ EXP +%d%% ไอเทม +%d%% นาน %s",
                                      TimeLeft::text_of(double(_state.play)), percent(_state.exp), percent(_state.item),
                                      TimeLeft::text_of(double(_state.lasts))));
    }
}

void BonusTime::boost(const Value& m) {
    _state.boosts = true;
    _state.login = real(m, "login", _state.login);
    if (is_for_me()) {
        _game.notices.sys_line(format("โบนัสไทม์! %s นาน %s", gain(), TimeLeft::text_of(double(_state.lasts))));
        _game.part<CentreBanner>().show("✨ BONUS TIME", gain(), "#ffd75a"_color);
    }
}

void BonusTime::count_again(const Value& m) {
    _state.boosts = false;
    _state.login = real(m, "login", server_time());
    if (is_for_me()) {
        _game.notices.sys_line("โบนัสไทม์หมดแล้ว — เริ่มนับเวลาเล่นรอบใหม่");
    }
}

// ---- the box

Task<> BonusTime::keep_drawing() {
    while (true) {
        co_await seconds(1);
        if (_state.on) {
            draw();
        }
    }
}

bool BonusTime::build() {
    HudOverlay* overlay = overlay_of(_game);
    if (!overlay) {
        return false;
    }
    StyleBox look = UiKit::flat(Color{0.05f, 0.05f, 0.06f, 0.8f}, "#8a6a2a"_color, 1, Sizes::ROUND);
    look.margins = {8, 4, 8, 6};
    _box = &overlay->add<Panel>(look);
    _box->name = "bonus time";
    _box->set_pointer_mode(PointerMode::STOP);
    _box->pointed.connect([this](const PointerEvent& event) {
        constexpr double LONG_ENOUGH = 5;
        if (event.left_press()) {
            _explained_until = now() + LONG_ENOUGH;
            draw();
        }
    });
    auto& column = _box->add<Column>(3);
    _title = &column.add(UiKit::label("", Sizes::LEAST, UiKit::GOLD, true));
    _bar = &column.add<ProgressBar>(1);
    _bar->set_least_size({BAR_WIDTH, BAR_HEIGHT});
    _about = &column.add(UiKit::label("", Sizes::LEAST, UiKit::INK));
    _about->set_wrap(true);
    _about->set_least_size({WIDEST, 0});
    _about->hide();  // or the box would look for a place that is high enough for it
    Vkh::attach(*_box, "bonus", "");
    overlay->edge().add(UpperEdge::EVENTS, *_box, [this](Vec2, Vec2 size) {
        constexpr float ASIDE = 6, LEAST = 4;
        Rect map = _game.phone->minimap.area();
        return Vec2{std::max(map.right() - ASIDE - size.x, LEAST), map.bottom()};
    });
    return true;
}

void BonusTime::draw() {
    bool wanted = is_for_me() && _game.now.shown();
    if (!_box && (!wanted || !build())) {
        return;
    }
    Vkh& handle = *Vkh::of(*_box);
    handle.want = wanted;
    if (wanted) {
        std::string time = TimeLeft::text_of(left());
        _title->set_text((_state.boosts ? "✨ โบนัสไทม์ทำงาน · " : "⏳ โบนัสไทม์ใน ") + time);
        double whole = double(_state.boosts ? _state.lasts : _state.play);
        double part = whole > 0 ? left() / whole : 0;
        _bar->set_value(std::clamp(_state.boosts || whole <= 0 ? part : 1 - part, 0.0, 1.0));
        _bar->set_boxes(UiKit::flat("#1a1a1a"_color), UiKit::flat(_state.boosts ? "#e0443a"_color : "#7cc84a"_color));
        handle.is_read = now() < _explained_until;
        _about->set_visible(handle.is_read);
        _about->set_text(explanation());
        _box->shrink_to_content();
        handle.set_mini((_state.boosts ? "✨ โบนัส " : "⏳ โบนัส ") + time);
    }
    handle.place();
}

std::string BonusTime::explanation() const {
    std::string time = TimeLeft::text_of(left());
    return gain() + "\n" +
           (_state.boosts ? "โบนัสไทม์ทำงานอยู่ เหลือ " + time
                          : format("เล่นต่ออีก %s จะได้โบนัสไทม์ %s", time, TimeLeft::text_of(double(_state.lasts))));
}

}  // namespace velkor
