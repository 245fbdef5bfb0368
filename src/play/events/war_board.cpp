#include "play/events/war_board.h"

#include "core/current_world.h"
#include "core/notices.h"
#include "core/settings.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "engine/net/dispatcher.h"
#include "hud/overlay_of.h"
#include "play/attention/free_moment.h"
#include "service/net.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/list_row.h"
#include "windows/menu_entry.h"
#include "world/world.h"

namespace velkor {
namespace {

const GamePart<WarBoard> MADE;
const MenuEntry WAR{"WAR", [](GameHost& game) { game.part<WarBoard>().open(); }};

Color color_of_row(std::string_view code) {
    return code == "g" ? "#ffd75a"_color : code == "r" ? "#ff8a7a"_color : UiKit::INK;
}

}  // namespace

WarBoard::WarBoard(GameHost& game) : _game(game) {
    game.dispatcher.on(_life, "feed", this, &WarBoard::take);
    game.settings.themed.connect(_life, [this] {
        if (_button) {
            _button->free();
        }
        draw_button();
    });
    _life.start(keep_asking());
}

void WarBoard::ask(bool open) {
    _asked = now();
    net().send({{"c", "feed"}, {"kind", "war"}, {"p", open ? 1 : 0}});
}

Task<> WarBoard::keep_asking() {
    while (true) {
        co_await seconds(1);
        bool live = _scores && _scores->live;
        double pause = live ? (_dialog ? 8 : 30) : (_dialog ? 60 : 300);
        if (_game.now.shown() && now() - _asked > pause) {
            ask(bool(_dialog));
        }
    }
}

void WarBoard::take(const Value& m) {
    if (text(m, "kind") != "war") {
        return;  // others have feeds of their own
    }
    _scores = WarScores::from(text(m, "text"));
    const WarScores& s = *_scores;
    if (s.on && s.live && s.opens && !s.round.empty() && s.round != _opened_for) {
        _opened_for = s.round;
        if (!_dialog) {
            _coming.cut();
            _coming.start(open_by_itself());
        }
        if (!_dialog) {
            _game.notices.toast("สงครามเริ่มแล้ว — แตะ ⚔ อันดับสงคราม เพื่อดูอันดับ");
        }
    }
    draw_button();
    if (_dialog) {
        _dialog->soon();
    }
}

Task<> WarBoard::open_by_itself() {
    co_await free_moment(_game);
    if (_scores->live) {
        open();
    }
}

void WarBoard::draw_button() {
    HudOverlay* overlay = overlay_of(_game);
    bool wanted = _scores && _scores->on && _scores->live;
    if (!wanted && _button) {
        _button->free();
    }
    if (!wanted || _button || !overlay) {
        return;
    }
    constexpr float HEIGHT = 32;
    auto& button = overlay->add(UiKit::btn("⚔ อันดับสงคราม", [this] { open(); }, BoxKind::WARN, Sizes::NOTE, HEIGHT));
    button.shrink_to_content();
    _button = &button;
    // Below the menu, beside the flag of who owns the land: nobody fights there, and quests don't reach as far.
    overlay->edge().add(UpperEdge::WAR, button, [this](Vec2, Vec2 size) {
        constexpr float FLAG = 40, GAP = 4;
        Rect menu = _game.phone->top.area();
        return Vec2{menu.right() - FLAG - size.x, menu.bottom() + GAP};
    });
}

// ---- the board

void WarBoard::open() {
    if (_dialog) {
        return;
    }
    ask(true);
    _dialog = &_game.winl.dialog({.name = "war board",
                                  .title = "⚔ " + (_scores ? _scores->title : WarScores().title),
                                  .build = [this](Column& body) { build(body); },
                                  .buttons = {{"ปิด", {}, BoxKind::BTN}}});
    _coming.cut();  // he has seen it
}

void WarBoard::build(Column& body) {
    if (!_scores) {
        return add_nothing(body, "กำลังโหลด…");
    }
    if (!_scores->on) {
        return add_nothing(body, "สกอร์บอร์ดสงครามปิดอยู่");
    }
    add_tabs(body);
    std::string status = _scores->status;
    if (status.empty()) {
        status = _scores->live ? "สงครามกำลังดำเนินอยู่" : "ผลรอบล่าสุด";
    }
    add_text(body, (_scores->live ? "● กำลังรบ · " : "") + status, Sizes::NOTE,
             _scores->live ? "#ff8a7a"_color : UiKit::DIM)
        .set_bold(true);
    add_table(body);
    if (_scores->tabs[_tab].rows.empty()) {
        add_text(body, "ยังไม่มีการสังหารในรอบนี้", Sizes::NOTE, UiKit::DIM);
    }
    for (const std::string& note : _scores->notes) {
        add_text(body, note, Sizes::LEAST, UiKit::DIM);
    }
}

void WarBoard::add_tabs(Column& to) {
    auto& row = to.add<Row>(6);
    for (size_t i = 0; i < WarScores::TABS; ++i) {
        auto choose = [this, i] {
            _tab = i;
            _dialog->soon();
        };
        row.add(UiKit::btn(_scores->tabs[i].name, choose, i == _tab ? BoxKind::ON : BoxKind::BTN, Sizes::NOTE,
                           Sizes::LOW_BUTTON))
            .set_share(1);
    }
}

void WarBoard::add_table(Column& to) const {
    const WarScores::Tab& tab = _scores->tabs[_tab];
    std::vector<std::string> headings = tab.headings;
    if (headings.empty()) {
        headings = {"อันดับ", _tab == 0 ? "คลับ" : "ชื่อ", "Kill : Death"};
    }
    headings.resize(WarScores::TABS);
    auto& grid = to.add<Grid>(3, 14.f, 3.f);
    auto add_row = [&grid](const std::string& rank, const std::string& name, const std::string& score, float size,
                           Color color, bool bold) {
        grid.add(UiKit::label(rank, size, color, bold));
        auto& who = grid.add(UiKit::label(name, size, color, bold));
        who.set_overflow(Overflow::ELLIPSIS);
        who.set_share(1);
        grid.add(UiKit::label(score, size, color, bold));
    };
    add_row(headings[0], headings[1], headings[2], Sizes::LEAST, UiKit::DIM, true);
    for (const WarScores::Row& row : tab.rows) {
        add_row(row.rank, row.name, row.score, Sizes::NOTE, color_of_row(row.color), false);
    }
    if (tab.own) {
        add_row(tab.own->rank, tab.own->name, tab.own->score, Sizes::NOTE, "#7dff8a"_color, true);
    }
}

}  // namespace velkor
