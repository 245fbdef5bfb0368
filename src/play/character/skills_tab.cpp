/*
 * Shows the skills of a class in the character window, lets the player pick levels and sends them
 * together, and lays usable skills on HUD buttons. build() draws either the tree or, while _pick
 * holds a key, the choice of a button. Handlers change _picked, _pick or _page and then ask for a
 * redraw, so the controls follow from that state. Once confirmed, the picks move to _confirmed,
 * and batch() shows them from there until the request is over.
 */
#include "play/character/skills_tab.h"

#include "core/ask.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "engine/base/text.h"
#include "engine/ui/picture_box.h"
#include "hud/hud_feed.h"
#include "hud/phone.h"
#include "hud/skill_icon.h"
#include "play/character/skill_tip.h"
#include "service/net.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/form.h"
#include "windows/list_row.h"
#include "windows/paying.h"
#include "windows/win_layer.h"

#include <algorithm>

namespace velkor {
namespace {

constexpr float ICON = 38;

// The HUD's buttons lie on two arcs.
constexpr int FIRST_ARC = 6;
// Buttons count from 0 and places on an arc from 1: button 0 is arc 1, place 1, and button 7 is
// arc 2, place 2.
int arc_of(int button) { return button < FIRST_ARC ? 1 : 2; }
int place_of(int button) { return button < FIRST_ARC ? button + 1 : button - FIRST_ARC + 1; }

// What it says below the name.
std::string state_of(const SkillTree::Row& row, int64_t picked) {
    if (row.learned()) {
        // With level 3 learned and 2 picked of 10 this reads "Lv. 3 → 5 / 10".
        std::string more = picked > 0 ? format(" → %d", row.lv + picked) : "";
        return format("Lv. %d%s / %d", row.lv, more, row.max);
    }
    // All levels are picked already, so there is no further price to name.
    if (picked >= row.max) {
        return {};
    }
    // The skill isn't learned here, so the number of picks is also the index of the next level:
    // after 2 picks, index 2 is the third level.
    SkillTree::Price price = SkillTree::price(SkillTree::skill(row.key), picked);
    std::string more = picked > 0 ? format(" → Lv. %d", picked) : "";
    return format("เรียนได้ที่เลเวล %d · %d แต้ม%s", price.level, price.points, more);
}

}  // namespace

SkillsTab::SkillsTab(GameHost& game, GameWindow& window) : _game(game), _window(window) {
    // Which batch is shown and which buttons are locked depend on whether CONFIRM runs, so the
    // window is built again when the deeds change.
    _deeds.changed.connect(_life, [this] { _game.winl.soon(_window); });
}

// The tree refers to the batch in force now. Make a new one rather than keep it, as batch()
// changes over when a request starts or ends.
SkillTree SkillsTab::tree() const { return {_game.own_character.me, _game.own_character.learned, batch()}; }

// _confirmed is left alone: commit() empties it when its request is over.
void SkillsTab::forget() {
    _picked.clear();
    _pick.clear();
    _page = 0;
}

void SkillsTab::fit() {
    // While a request runs, sk_left() counts _confirmed, so taking from _picked would lose picks
    // without changing the sum. The loop also ends when nothing is picked, even if the points are
    // still below 0.
    while (!is_on_its_way() && _picked.total() > 0 && tree().sk_left() < 0) {
        // The key is copied because take_back may erase the very entry that a view would point
        // into.
        _picked.take_back(std::string(_picked.picked().back().first));
    }
}

void SkillsTab::build(Column& body) {
    // The choice of a button takes the whole tab, so neither pages nor foot are built with it.
    if (!_pick.empty()) {
        return add_picker(add_scroll_body(body));
    }
    SkillTree tree = this->tree();
    // Worked out once, so the needs in the list and the number in the foot agree.
    int64_t left = tree.sk_left();
    auto& row = body.add<Row>();
    row.set_share(1);
    add_pages(row.add<Column>(), tree);
    auto& right = row.add<Column>();
    right.set_share(1);
    right.name = body.name + " " + std::to_string(_page);
    add_list(add_scroll_body(right), tree, left);
    add_foot(body, left);
}

// ---- the tree

// Beside the list, where they take nothing of its height.
void SkillsTab::add_pages(Column& to, const SkillTree& tree) {
    constexpr float WIDTH = 104;
    auto& pages = to.add<Padding>(8.f, 6.f, 0.f, 0.f).add<Column>(4);
    for (int page = 0; page < SkillTree::TABS; ++page) {
        auto open = [this, page] {
            _page = page;
            _game.winl.redraw();
        };
        auto& button = pages.add(UiKit::btn(tree.title(page), open, page == _page ? BoxKind::ON : BoxKind::BTN,
                                            Sizes::NOTE, Sizes::LOW_BUTTON));
        button.name = "skill page " + std::to_string(page);
        button.set_least_size({WIDTH, Sizes::LOW_BUTTON});
        button.set_overflow(Overflow::ELLIPSIS);
    }
}

void SkillsTab::add_list(Column& to, const SkillTree& tree, int64_t left) {
    std::vector<SkillTree::Row> rows = tree.rows(_page);
    for (const SkillTree::Row& row : rows) {
        add_skill(to, tree, row, left);
    }
    if (rows.empty()) {
        add_nothing(to, "ไม่มีสกิลในหน้านี้");
    }
}

void SkillsTab::add_skill(Column& to, const SkillTree& tree, const SkillTree::Row& row, int64_t left) {
    // lv counts from 1 and next from 0, so their sum is already the level after the picked ones:
    // lv 3 with 1 pick gives index 4, shown as Lv. 5.
    int64_t picked = batch().levels_of(row.key), next = row.lv + picked;
    std::vector<std::string> missing;
    // At the highest level there is nothing to ask for, and missing stays empty; can has to check
    // the limit again for that reason.
    if (next < row.max) {
        for (SkillTree::Need& need : tree.sk_req_list(row.key, next, left)) {
            if (!need.met) {
                missing.push_back(std::move(need.text));
            }
        }
    }
    StyleBox box = UiKit::flat(row.learned() ? "#2e2e2e"_color : "#222222"_color, "#3a3a3a"_color, 1, Sizes::ROUND);
    box.margins = {6, 3, 4, 3};
    auto& line = to.add<Panel>(box).add<Row>(5);

    auto& about = line.add<Button>();
    about.name = "about " + row.key;
    about.set_look(ButtonLook(StyleBox{}));
    about.set_share(1);
    // The key is copied into the handler, as row belongs to a list that is gone once add_list
    // returns. The other handlers below do the same.
    about.pressed.connect([this, key = row.key] { show_tip(key); });
    auto& inside = about.add<Row>(8);
    auto& icon = inside.add<PictureBox>(skill_icon(_game.phone->atlas, row.key), Vec2{ICON, ICON});
    icon.set_fit(Fit::CENTRE, Fit::CENTRE);
    icon.set_opacity(row.learned() ? 1 : 0.45f);
    add_texts(inside, row, join(missing, ", "));

    auto add_btn = [&](std::string text, BoxKind kind, std::function<void()> act) -> KitButton& {
        auto& button = line.add(UiKit::btn(text, std::move(act), kind, Sizes::SMALL, Sizes::LOW_BUTTON));
        button.name = text + " " + row.key;
        button.set_least_size({Sizes::BUTTON, Sizes::LOW_BUTTON});
        button.set_fit(Fit::FILL, Fit::CENTRE);
        return button;
    };
    // Takes back picked levels only, not learned ones, and not while a request is running.
    if (picked > 0 && !is_on_its_way()) {
        add_btn("−", BoxKind::BTN, [this, key = row.key] {
            _picked.take_back(key);
            _game.winl.redraw();
        });
    }
    // The points in missing are already net of the batch, so each pick must be affordable on top
    // of the earlier ones.
    bool can = next < row.max && missing.empty() && !is_on_its_way();
    auto& more = add_btn("+", can ? BoxKind::MAIN : BoxKind::BTN, [this, key = row.key] {
        _picked.add(key);
        _game.winl.redraw();
    });
    more.set_disabled(!can);
    if (row.active) {
        add_btn("ตั้งปุ่ม", BoxKind::BTN, [this, key = row.key] {
            // Setting the key is enough to open the choice of a button: the next build() sees it
            // and calls add_picker.
            _pick = key;
            _game.winl.redraw();
        });
    }
}

void SkillsTab::add_texts(Control& to, const SkillTree::Row& row, const std::string& missing) const {
    auto& texts = to.add<Column>(-2);
    texts.set_share(1);
    texts.set_fit(Fit::FILL, Fit::CENTRE);
    texts.add(UiKit::label(row.name, Sizes::TEXT, row.learned() ? Color{1, 1, 1} : "#a0a0a0"_color, true))
        .set_overflow(Overflow::ELLIPSIS);
    if (std::string state = state_of(row, batch().levels_of(row.key)); !state.empty()) {
        add_text(texts, std::move(state), Sizes::LEAST, UiKit::DIM);
    }
    if (!missing.empty()) {
        add_text(texts, "ขาด: " + missing, Sizes::LEAST, "#ff7a7a"_color);
    }
}

void SkillsTab::add_foot(Column& to, int64_t left) {
    add_line(to);
    auto& row = to.add<Padding>(10.f, 5.f, 10.f, 6.f).add<Row>(8);
    auto& points = row.add(UiKit::label(format("แต้มสกิลคงเหลือ %d", left), Sizes::TEXT, UiKit::GOLD, true));
    points.set_share(1);
    auto clear = [this] {
        _picked.clear();
        _game.winl.redraw();
    };
    int64_t total = batch().total();
    auto& nothing = row.add(UiKit::btn("ล้าง", clear, BoxKind::BTN, Sizes::SMALL, Sizes::LOW_BUTTON));
    nothing.set_least_size({Sizes::BUTTON + 20, Sizes::LOW_BUTTON});
    nothing.set_disabled(total == 0 || is_on_its_way());
    std::string label = is_on_its_way() ? "กำลังเพิ่ม…" : total > 0 ? format("ยืนยันเพิ่มสกิล (%d)", total) : "ยืนยันเพิ่มสกิล";
    // Stays empty when nothing is picked, so commit() isn't bound to an empty batch.
    Deeds::Deed deed;
    if (total > 0) {
        deed = [this] { return commit(); };
    }
    BoxKind kind = total > 0 ? BoxKind::MAIN : BoxKind::BTN;
    row.add(_deeds.btn(std::move(label), CONFIRM, deed, kind, Sizes::SMALL, Sizes::LOW_BUTTON));
}

void SkillsTab::show_tip(const std::string& key) {
    // The tree is made when the dialog is built, not when it is asked for, so the lines show the
    // levels and points of that moment.
    auto build = [this, key](Column& body) {
        for (TipLine& line : sk_tip_lines(tree(), key)) {
            add_text(body, std::move(line.text), Sizes::SMALL, line.color);
        }
    };
    constexpr float WIDTH = 460;
    _game.winl.dialog(
        {.name = "skill", .title = std::string(text(SkillTree::skill(key), "n", key)), .build = build, .width = WIDTH});
}

// Runs as the CONFIRM deed, during which batch() reads _confirmed. Moving the picks there before
// the wait keeps the list and the points as they were on screen, and leaves _picked empty so that
// the same levels aren't sent again.
Task<> SkillsTab::commit() {
    _confirmed = std::exchange(_picked, {});
    _game.notices.say_sys(format("ส่งคำขอเพิ่มสกิล %d ระดับ", _confirmed.total()));
    // Without an answer the picks don't come back, as the levels may have risen all the same; the
    // player is told to look at the points first.
    if (!co_await ask({{"c", "skillUp"}, {"list", _confirmed.list()}}, "skills skillupFb")) {
        say_no_answer(_game, "ดูแต้มสกิลที่เหลือก่อนเพิ่มอีกครั้ง");
    }
    _confirmed.clear();
}

// ---- a button of the HUD

void SkillsTab::add_picker(Column& body) {
    constexpr Vec2 SIZE{78, 54};
    constexpr float PICTURE = 34;
    std::string name(text(SkillTree::skill(_pick), "n", _pick));
    body.add(UiKit::label("เลือกปุ่มสำหรับ " + name, Sizes::TEXT, UiKit::GOLD, true)).set_overflow(Overflow::ELLIPSIS);
    auto& grid = body.add<Grid>(FIRST_ARC, 6);
    const List& slots = list(_game.own_character.me, "skillQuick");
    for (int button = 0; button < SkillWheel::SKILLS; ++button) {
        // Slots run on through the pages of the HUD: the first button of page 1 follows the last
        // one of page 0. The page is the one that the HUD has now.
        int slot = _game.hud_feed.skill_page() * SkillWheel::SKILLS + button;
        auto& place = grid.add(UiKit::btn(
            format("%d-%d", arc_of(button), place_of(button)), [this, slot] { set_slot(slot); }, BoxKind::BTN,
            Sizes::NOTE, SIZE.y));
        place.set_least_size(SIZE);
        place.set_share(1);
        // A slot without a skill gives an empty key, and the button then keeps only its number.
        std::string there = Id::from(at(slots, size_t(slot))).key();
        if (Picture icon = there.empty() ? Picture() : skill_icon(_game.phone->atlas, there)) {
            place.set_icon(icon, {PICTURE, PICTURE});
        }
    }
    auto leave = [this] {
        stop_binding();
        _game.winl.redraw();
    };
    body.add(UiKit::btn("ยกเลิก", leave, BoxKind::BTN, Sizes::TEXT, Sizes::BUTTON));
}

// Changes the character's own record first and then tells the server, without waiting for an
// answer. _pick must be read before stop_binding() clears it at the end.
void SkillsTab::set_slot(int slot) {
    constexpr size_t SLOTS = size_t(HudFeed::PAGES) * SkillWheel::SKILLS;
    Id skill = Id::from_key(_pick);
    List slots = list(_game.own_character.me, "skillQuick");
    // Filled up to the slots of all pages so that the index below is valid; the max keeps a longer
    // list from being cut.
    slots.resize(std::max(slots.size(), SLOTS));
    slots[size_t(slot)] = skill.pair();
    _game.own_character.write({{"skillQuick", std::move(slots)}});
    net().send({{"c", "skillq"}, {"slot", slot}, {"mid", skill.main}, {"sid", skill.sub}});
    // Takes the page out of the slot again, which leaves the button that arc_of and place_of
    // expect.
    int button = slot % SkillWheel::SKILLS;
    _game.notices.say_sys(format("ตั้งสกิลไว้ปุ่ม หน้า %d ช่อง %d", arc_of(button), place_of(button)));
    stop_binding();
    _game.winl.redraw();
}

}  // namespace velkor
