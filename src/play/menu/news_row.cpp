#include "play/menu/news_row.h"

#include "core/current_world.h"
#include "core/settings.h"
#include "engine/base/text.h"
#include "engine/base/timers.h"
#include "hud/hud_actions.h"
#include "hud/overlay_of.h"
#include "play/activity/activity.h"
#include "play/game_masters/game_master.h"
#include "play/game_masters/visibility.h"
#include "play/pets/pet_auto.h"
#include "play/pets/pet_care.h"
#include "style/sizes.h"
#include "windows/features.h"
#include "windows/win_layer.h"

#include <algorithm>
#include <cmath>

namespace velkor {
namespace {

const GamePart<NewsRow> MADE;

constexpr float GAP = 6, BUTTON_HEIGHT = 32;
constexpr const char *NEWS = "🎉 กิจกรรม", *NEWS_SIGN = "🎉";

}  // namespace

NewsRow::NewsRow(GameHost& game) : _game(game), _activity(game.part<Activity>()), _pet_care(game.part<PetCare>()) {
    game.now.entered.connect(_life, [this](double) {
        _asking.cut();
        _asking.start(keep_asking());
    });
    game.now.left.connect(_life, [this] { _asking.cut(); });
    game.settings.themed.connect(_life, [this] {
        if (_row) {
            _row->free();
        }
    });
    _life.start(keep_up());
}

Task<> NewsRow::keep_up() {
    constexpr double PAUSE = 0.5;
    while (true) {
        co_await seconds(PAUSE);
        draw();
    }
}

void NewsRow::draw() {
    if (!_game.now.shown()) {
        _row ? _row->free() : void();
        return;
    }
    draw_pet();
    draw_activity();
    draw_gm();
    place();
}

WrappingRow* NewsRow::row() {
    HudOverlay* overlay = overlay_of(_game);
    if (_row || !overlay) {
        return _row.get();
    }
    _row = &overlay->add<WrappingRow>(GAP);
    _row->name = "news";
    _row->set_pointer_mode(PointerMode::IGNORE);
    overlay->edge().add(UpperEdge::NEWS, *_row, [this](Vec2, Vec2) {
        Rect status = _game.phone->status.area();
        return Vec2{status.right() + GAP, status.y};
    });
    return _row.get();
}

// Its boxes stand below each other where the menu leaves no room.
void NewsRow::place() {
    if (!_row) {
        return;
    }
    if (_row->children().empty()) {
        _row->free();
        return;
    }
    float from = _game.phone->status.area().right() + GAP, room = _game.phone->top.area().x - GAP - from;
    float all = -GAP, widest = 0;
    for (Control* box : std::initializer_list<Control*>{_pet.get(), _button.get(), _gm.get()}) {
        if (box) {
            float width = box == _button.get() ? _button_width : box->least_width();
            all += width + GAP;
            widest = std::max(widest, width);
        }
    }
    if (_button) {
        _button->set_text(all > room ? NEWS_SIGN : NEWS);
    }
    float width = std::ceil(std::max(std::min(all, room), widest));
    _row->set_size({width, _row->least_height(width)});
}

// ---- the pet

void NewsRow::build_pet(WrappingRow& to) {
    constexpr float NAME_WIDTH = 66;
    StyleBox look = UiKit::flat(Color{0.05f, 0.05f, 0.06f, 0.8f}, "#8a6a2a"_color, 1, Sizes::ROUNDER);
    look.margins = {6, 2, 4, 3};
    _pet = &to.insert(0, make<Panel>(look));
    _pet->name = "pet";
    _pet->set_pointer_mode(PointerMode::STOP);
    _pet->pointed.connect([this](const PointerEvent& event) {
        if (event.left_press()) {
            _game.hud_actions.open("PET");
        }
    });
    auto& row = _pet->add<Row>(4);
    row.add(UiKit::label("🐾", Sizes::TITLE));
    auto& column = row.add<Column>();
    _pet_name = &column.add(UiKit::label("", Sizes::LEAST, UiKit::INK, true));
    _pet_name->set_clips(true);
    _pet_name->set_least_size({NAME_WIDTH, 0});
    _bar = &column.add<ProgressBar>(100);
    _full = &_bar->add(UiKit::label("", Sizes::LEAST));
    _full->set_style({.size = Sizes::LEAST, .paint = {.outline = 2, .outline_color = {0, 0, 0, 0.9f}}});
    _full->set_anchors(Anchors::fill());
    _full->set_align(TextAlign::CENTRE);
    _bar->set_least_size({NAME_WIDTH, _full->least_height(NAME_WIDTH)});
    auto& home = row.add(UiKit::btn("เก็บ", [this] { _pet_care.put_away(); }, BoxKind::BTN, Sizes::NOTE, BUTTON_HEIGHT));
    home.name = "pet home";
    home.set_pointer_mode(PointerMode::STOP);  // the box around it opens the pet's window
}

void NewsRow::draw_pet() {
    constexpr int HUNGRY = 20;
    const Record* pet = _pet_care.pet();
    WrappingRow* to = pet ? row() : nullptr;
    if (!to) {
        _pet ? _pet->free() : void();
        return;
    }
    if (!_pet) {
        build_pet(*to);
    }
    std::string name(text(*pet, "name"));
    _pet_name->set_text((_game.part<PetAuto>().notes.on ? "🍖 " : "") + (name.empty() ? "สัตว์เลี้ยง" : name));
    int full = _pet_care.full_percent();
    _bar->set_value(full);
    _bar->set_boxes(UiKit::flat("#1a1a1a"_color), UiKit::flat(full < HUNGRY ? "#e05a4a"_color : "#b8862a"_color));
    _full->set_text(format("อิ่ม %d%%", full));
}

// ---- the activity

Task<> NewsRow::keep_asking() {
    constexpr double FIRST = 12, USUALLY = 180, WHILE_READING = 60;
    double waited = 0;
    co_await seconds(FIRST);
    while (true) {
        _activity.ask();
        for (waited = 0; waited < (reads_activity() ? WHILE_READING : USUALLY); ++waited) {
            co_await seconds(1);
        }
    }
}

bool NewsRow::reads_activity() const {
    const GameWindow* open = _game.winl.cur();
    return open && open->name() == "act";
}

void NewsRow::build_activity(WrappingRow& to) {
    auto open = [this] { reads_activity() ? _game.winl.close() : _game.hud_actions.open("ACTIVITY"); };
    _button = &to.add(UiKit::btn(NEWS, open, BoxKind::BTN, Sizes::NOTE, BUTTON_HEIGHT));
    _button_width = _button->least_width();
    _button->painted.connect([this](Canvas& canvas) {
        constexpr float DOT = 9, OUTSIDE = 2;
        _has_dot = _activity.unread;
        if (_has_dot) {
            canvas.box({.fill = "#ff4a3a"_color, .radius = DOT / 2}, {-OUTSIDE, -OUTSIDE, DOT, DOT});
        }
    });
}

void NewsRow::draw_activity() {
    constexpr Color WARM{1.35f, 1.2f, 0.8f};
    bool wanted = _activity.on && _game.part<Features>().feature_on("activity");
    WrappingRow* to = wanted ? row() : nullptr;
    if (!to) {
        _button ? _button->free() : void();
        return;
    }
    if (!_button) {
        build_activity(*to);
    }
    _blinks = _activity.unread && !_blinks;
    _button->set_tint(_blinks ? WARM : Color());
    if (_has_dot != _activity.unread) {
        _button->redraw();
    }
}

// ---- the tools of game masters

void NewsRow::draw_gm() {
    constexpr float SEEN_LESS = 0.7f;
    WrappingRow* to = _game.part<GameMaster>().is_gm() ? row() : nullptr;
    if (!to) {
        _gm ? _gm->free() : void();
        return;
    }
    if (!_gm) {
        _gm = &to->add(
            UiKit::btn("🛠 GM", [this] { _game.hud_actions.open("GM"); }, BoxKind::WARN, Sizes::NOTE, BUTTON_HEIGHT));
    }
    int64_t bits = _game.part<Visibility>().vis_me();
    _gm->set_text(bits & Visibility::HIDDEN ? "🛠 GM · ซ่อนสนิท" : bits & Visibility::INVISIBLE ? "🛠 GM · ล่องหน" : "🛠 GM");
    _gm->set_opacity(bits == 0 ? 1 : SEEN_LESS);
}

}  // namespace velkor
