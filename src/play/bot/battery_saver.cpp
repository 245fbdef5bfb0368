#include "play/bot/battery_saver.h"

#include "core/current_world.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "core/settings.h"
#include "engine/app/app.h"
#include "engine/base/calendar.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/os/device.h"
#include "engine/scene/stage.h"
#include "engine/ui/containers.h"
#include "engine/ui/label.h"
#include "engine/ui/progress_bar.h"
#include "engine/ui/ui.h"
#include "hud/performance.h"
#include "hud/phone.h"
#include "lobby/screens.h"
#include "lobby/session.h"
#include "play/attention/presence.h"
#include "play/bot/bot.h"
#include "style/ui_kit.h"
#include "windows/menu_entry.h"

#include <algorithm>

namespace velkor {
namespace {

constexpr Color GREEN = "#7ee07e"_color, RED = "#ff7a6a"_color, WHITE = "#f2f2f2"_color, GREY = "#9a9a9a"_color;

const MenuEntry SAVER{"SAVER", [](GameHost& game) {
                          if (game.part<Bot>().on()) {
                              game.part<BatterySaver>().saver_set(true);
                          } else {
                              game.notices.toast("พักจอใช้ได้ขณะบอททำงาน — เริ่มบอทก่อน");
                          }
                      }};

Label& add_line(Control& to, std::string text, float size, Color color) {
    Label& label = to.add<Label>(std::move(text), size);
    label.set_color(color);
    label.set_align(TextAlign::CENTRE);
    return label;
}

void add_figure(Row& row, std::string caption, std::string value) {
    Column& figure = row.add<Column>(2);
    figure.set_share(1);
    add_line(figure, std::move(value), 18, WHITE);
    add_line(figure, std::move(caption), 11, GREY);
}

}  // namespace

BatterySaver::BatterySaver(GameHost& game) : _game(game), _bot(game.part<Bot>()) {
    Ui::main().hook_pointer(_life, [this](const PointerEvent& event) { return saver_touch(event); });
    engine::App::main().back_requested.connect(_life, [this](auto& request) { request.taken |= wake(); });
    Ui::main().hook(_life, [this](const InputEvent& event) {
        const KeyPress* key = event.as<KeyPress>();
        return key && key->key == Key::ESCAPE && key->pressed && wake();
    });
    // Whoever comes from another app wants to see the game.
    engine::App::main().came_back.connect(_life, [this] { _awake_since = now(); });
    _bot.switched.connect(_life, [this] { bot_switched(); });
    // Without the game there is nothing to wait for. While it comes back by itself the screen may rest on.
    game.session.lost.connect(_life, [this] { saver_set(false); });
    game.session.leaving.connect(_life, [this] { saver_set(false); });
    _life.start(watch());
}

void BatterySaver::keep_screen() const { Device::main().keep_screen_on(_bot.on() && _bot.s.keep_on); }

void BatterySaver::bot_switched() {
    keep_screen();
    if (_bot.on()) {
        _awake_since = now();
    } else if (shown()) {
        constexpr double BUZZ = 0.4;
        bool dead = as_integer(at(list(_game.own_character.me, "hp"), size_t(0)), 1) <= 0;
        _reason = dead ? "ตัวละครล้ม" : "";
        draw();
        Device::main().vibrate(BUZZ);
    }
}

// ---- when

Task<> BatterySaver::watch() {
    while (true) {
        co_await seconds(1);
        saver_tick();
    }
}

void BatterySaver::saver_tick() {
    constexpr double IDLE = 90;
    if (shown()) {
        draw();
        return;
    }
    if (!_bot.on() || !_bot.s.saver || engine::App::main().in_background()) {
        return;
    }
    double idle = environment_number("VK_SAVERTEST");
    if (idle <= 0 && !Device::main().has_touch_screen()) {
        return;
    }
    if (now() - std::max(_awake_since, _game.part<Presence>().seen_at()) > (idle > 0 ? idle : IDLE)) {
        saver_set(true);
    }
}

bool BatterySaver::saver_touch(const PointerEvent& event) {
    constexpr float BESIDE = 6;
    if (event.kind == PointerKind::RELEASE || event.kind == PointerKind::CANCEL) {
        return false;  // a stick that nobody holds any more must not go on
    }
    if (event.kind != PointerKind::PRESS) {
        return shown();
    }
    if (!shown()) {
        return false;
    }
    Rect off = _off ? _off->screen_rect() : Rect();
    float more = BESIDE * _game.phone->k;
    if (Rect{off.x - more, off.y - more, off.w + 2 * more, off.h + 2 * more}.contains(event.screen_position)) {
        stay_away();
    }
    return wake();
}

bool BatterySaver::wake() {
    bool slept = shown();
    saver_set(false);
    return slept;
}

void BatterySaver::stay_away() {
    _bot.s.saver = false;
    _bot.s.save();
    _game.notices.toast("ปิดพักจออัตโนมัติแล้ว — เปิดใหม่ได้ที่ ออโต้ › ทั่วไป › ความปลอดภัย & หน้าจอ");
}

void BatterySaver::saver_set(bool on) {
    constexpr int FRAMES = 8;
    if (on == shown() || (on && !_game.now.in_world)) {
        return;
    }
    _game.performance.set_resting(on);
    Stage::main().shown = !on;
    if (!on) {
        _cover->free();
        _cover = nullptr;
        _game.settings.limit_frames();
        _awake_since = now();
        return;
    }
    _game.phone->sheet.close();
    auto& cover = _game.screens.root->add<Control>();
    cover.add<Panel>(UiKit::flat({0, 0, 0, 1}, {}, 0, 0)).set_anchors(Anchors::fill());
    cover.name = "saver";
    cover.set_pointer_mode(PointerMode::STOP);
    cover.set_anchors(Anchors::fill());
    _cover = &cover;
    _reason.clear();
    _drawings = 0;
    engine::App::main().set_frame_cap(FRAMES);
    draw();
}

// ---- what

void BatterySaver::draw() {
    constexpr int SAME_PLACE = 30;
    constexpr double ACROSS = 30, DOWN = 50;
    constexpr float WIDTH = 280;
    if (_drawings++ % SAME_PLACE == 0) {
        // Nothing burns in.
        _aside = {float(random_real(-ACROSS, ACROSS)), float(random_real(-DOWN, DOWN))};
    }
    if (_card) {
        _card->free();
    }
    auto& layer = _cover->add<Control>();
    auto& card = layer.add<Panel>(UiKit::flat("#0b0b0b"_color, "#2a2a2a"_color, 1, 10));
    card.set_margins({18, 12, 18, 12});
    card.set_least_size({WIDTH, 0});
    _card = &layer;
    fill(card.add<Column>(6));
    place_card();
}

void BatterySaver::fill(Column& card) {
    const Record& me = _game.own_character.me;
    std::string state = _bot.on() ? "● บอทกำลังทำงาน" : "■ บอทหยุดทำงานแล้ว";
    add_line(card, state + (_reason.empty() ? "" : " — " + _reason), 14, _bot.on() ? GREEN : RED);
    Date date = device_date();
    add_line(card, format("%02d:%02d", date.hour, date.minute), 44, WHITE);
    add_line(card, format("%s · Lv.%d", text(me, "name"), integer(me, "level", 1)), 13, WHITE);
    add_bar(card, "HP", "hp", "#c8483c"_color);
    add_bar(card, "MP", "mp", "#3f7fd0"_color);
    add_bar(card, "EXP", "exp", "#d0a23c"_color);
    Row& figures = card.add<Row>(8);
    add_figure(figures, "ล่าไปแล้ว", std::to_string(_bot.kills()));
    add_figure(figures, "ทำงานมา", _bot.on() ? _bot.run_time() : "-");
    add_line(card, "โหมดประหยัดแบตเตอรี่ · แตะหน้าจอเพื่อกลับเข้าเกม", 11, GREY);
    _off = &card.add(UiKit::btn("ไม่ต้องพักจออัตโนมัติ", BoxKind::BTN, 12, 36));
}

void BatterySaver::add_bar(Column& card, const char* name, std::string_view key, Color color) const {
    const List& points = list(_game.own_character.me, key);
    double most = std::max(1.0, as_real(at(points, 1), 1));
    double part = std::clamp(as_real(at(points, size_t(0))) / most, 0.0, 1.0);
    Row& row = card.add<Row>(8);
    row.add(UiKit::label(name, 11, GREY)).set_least_size({30, 0});
    auto& bar = row.add<ProgressBar>();
    bar.set_boxes(UiKit::flat("#1c1c1c"_color, {}, 0, 4), {.fill = color, .radius = 4});
    bar.set_least_size({0, 8});
    bar.set_fit(Fit::FILL, Fit::CENTRE);
    bar.set_share(1);
    bar.set_value(part);
    Label& percent = row.add(UiKit::label(format(key == "exp" ? "%.2f%%" : "%.0f%%", part * 100), 11, WHITE));
    percent.set_least_size({48, 0});
    percent.set_align(TextAlign::RIGHT);
}

void BatterySaver::place_card() {
    constexpr float EDGE = 8;
    float k = _game.phone->k;
    Vec2 screen = Ui::main().root().size() / k;
    _card->set_pivot({0, 0});
    _card->set_scale(k);
    _card->set_rect({0, 0, screen.x, screen.y});
    auto& card = static_cast<Control&>(*_card->children().front());
    Vec2 size = card.least_size(), most = screen - size - Vec2{EDGE, EDGE};
    Vec2 wished = (screen - size) / 2 + _aside;
    card.set_position(
        {std::clamp(wished.x, EDGE, std::max(EDGE, most.x)), std::clamp(wished.y, EDGE, std::max(EDGE, most.y))});
}

}  // namespace velkor
