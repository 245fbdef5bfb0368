#include "play/bot/bot_window.h"

#include "core/current_world.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "engine/base/text.h"
#include "hud/phone.h"
#include "hud/skill_icon.h"
#include "items/item_db.h"
#include "play/bot/battery_saver.h"
#include "play/bot/bot.h"
#include "play/bot/bot_skills.h"
#include "play/bot/q_boxes.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/form.h"
#include "windows/list_row.h"
#include "windows/menu_entry.h"
#include "world/actors.h"
#include "world/world.h"

#include <algorithm>

namespace velkor {
namespace {

const WindowEntry<BotWindow> AUTOPLAY{"AUTOPLAY"};

constexpr int PAGE = 10;
const std::vector<std::string> PAGES{"F1", "F2", "F3", "F4"};

std::string as_percent(double value) { return format("%d%%", int(value)); }

// Out when it is in, and back.
void flip(std::vector<std::string>& names, std::string_view name) {
    if (std::erase(names, name) == 0) {
        names.emplace_back(name);
    }
}

}  // namespace

BotWindow::BotWindow(GameHost& game) : _game(game), _bot(game.part<Bot>()) {
    _bot.switched.connect(_life, [this] { _game.winl.soon(*this); });
}

GameWindow::Heading BotWindow::heading() const {
    return {"ระบบเล่นอัตโนมัติ", _bot.on() ? "● กำลังทำงาน · " + _bot.run_text() : "หยุดอยู่", {}};
}

void BotWindow::opened() {
    _shown.cut();
    _shown.start(keep_up());
}

// It tells what the bot is doing and for how long.
Task<> BotWindow::keep_up() {
    while (_game.winl.cur() == this) {
        co_await seconds(1);
        if (_bot.on()) {
            _game.winl.soon(*this);
        }
    }
}

void BotWindow::build(Column& body) {
    add_tabs(body, {{"gen", "ทั่วไป"}, {"hunt", "ล่ามอน"}, {"skill", "สกิล"}, {"buff", "บัฟ"}}, bot_tab,
             [this](const std::string& tab) {
                 bot_tab = tab;
                 _game.winl.soon(*this);
             });
    Column& list = add_scroll_body(body);
    if (bot_tab == "hunt") {
        add_hunting(list);
    } else if (bot_tab == "skill") {
        add_attacks(list);
    } else if (bot_tab == "buff") {
        add_buffs(list);
    } else {
        add_general(list);
    }
    add_line(body);
    add_footer(body);
}

void BotWindow::add_footer(Column& body) {
    constexpr float WIDTH = 160;
    constexpr float GAP = 10;
    Row& row = body.add<Padding>(GAP, 6.f, GAP, 8.f).add<Row>(GAP);
    std::string state = _bot.on() && !_bot.status().empty() ? "สถานะ: " + _bot.status()
                                                            : "ตั้งค่าแล้วกดเริ่ม — ต่อไปแตะปุ่ม ออโต้ ครั้งเดียวเพื่อเริ่ม/หยุด";
    Label& label = row.add(UiKit::label(std::move(state), Sizes::NOTE, UiKit::DIM));
    label.set_overflow(Overflow::ELLIPSIS);
    label.set_share(1);
    auto press = [this] {
        _bot.s.save();
        _bot.toggle_run();
        _game.winl.soon(*this);
    };
    row.add(UiKit::btn(_bot.on() ? "■ หยุดบอท" : "▶ เริ่มบอท", press, _bot.on() ? BoxKind::WARN : BoxKind::MAIN,
                       Sizes::TEXT, Sizes::BUTTON))
        .set_least_size({WIDTH, Sizes::BUTTON});
}

// ---- changes

void BotWindow::save(bool redraw) {
    _bot.s.save();
    if (redraw) {
        _game.winl.soon(*this);
    }
}

template <class T>
std::function<void(T)> BotWindow::to(T& setting, bool redraw) {
    return [this, &setting, redraw](T value) {
        setting = value;
        save(redraw);
    };
}

// ---- in general

void BotWindow::add_general(Column& list) {
    BotSettings& s = _bot.s;
    Column& potions = add_card(list, "ดื่มยาอัตโนมัติ", "🧪");
    for (size_t gauge = 0; gauge < s.pot.size(); ++gauge) {
        add_potion(potions, gauge);
    }
    Column& death = add_card(list, "เมื่อตัวละครล้ม", "💀");
    add_choice(death, "", {"หยุดบอท", "ฟื้นที่จุดเกิด", "ฟื้นด้วยไอเท็ม"}, s.death, to(s.death));
    add_choice(death, "หยุดเมื่อล้มบ่อยใน 10 นาที", {"3 ครั้ง", "5 ครั้ง", "10 ครั้ง", "ไม่จำกัด"}, s.death_cap, to(s.death_cap));
    add_safety(add_card(list, "ความปลอดภัย & หน้าจอ", "🛡"));
    add_q_boxes(add_card(list, "กล่อง Q ที่บอทจะเก็บ", "❓"));
    add_slider(
        add_card(list, "เวลา", "⏱"), "หยุดเองหลัง", {0, 12, 1}, s.hours,
        [](double hours) { return hours < 1 ? "ไม่จำกัด" : format("%d ชม.", int(hours)); },
        [this](double hours) {
            _bot.s.hours = int(hours);
            save();
        });
}

std::string BotWindow::potion_in(int slot) const {
    Id item = Id::from(at(at(list(_game.own_character.me, "actionQuick"), size_t(slot)), "item"));
    return item ? std::string(item_db().name_of(item)) : "(ช่องยาว่าง)";
}

void BotWindow::add_potion(Column& card, size_t gauge) {
    constexpr const char* NAMES[] = {"HP", "MP", "SP"};
    BotSettings::Potion& rule = _bot.s.pot[gauge];
    add_switch(card, format("ยา %s เมื่อต่ำกว่า %d%%", NAMES[gauge], rule.pct), rule.on, to(rule.on, true),
               format("ช่องยาที่ %d · %s", rule.slot + 1, potion_in(rule.slot)));
    add_slider(card, "   เกณฑ์", {5, 95, 5}, rule.pct, as_percent, [this, &rule](double percent) {
        rule.pct = int(percent);
        save();
    });
    add_choice(card, "", {"ช่อง 1", "ช่อง 2", "ช่อง 3", "ช่อง 4"}, rule.slot, to(rule.slot, true));
}

void BotWindow::add_safety(Column& card) {
    BotSettings& s = _bot.s;
    add_choice(card, "เมื่อถูกผู้เล่นโจมตี", {"ล่าต่อ", "หยุดบอท", "หยุด + กลับเมือง"}, s.pvp, to(s.pvp));
    add_switch(card, "ล็อกกล่อง Q", s.qlock, to(s.qlock), "ไม่เก็บกล่อง ? ใหม่ เพื่อไม่ให้บัฟกล่อง Q ที่มีอยู่ถูกแทนที่");
    add_switch(
        card, "เปิดหน้าจอค้างไว้ขณะบอททำงาน", s.keep_on,
        [this](bool on) {
            _bot.s.keep_on = on;
            save();
            _game.part<BatterySaver>().keep_screen();
        },
        "กันจอดับเองแล้วเกมหยุดทำงาน");
    add_switch(card, "พักจอประหยัดแบตอัตโนมัติ", s.saver, to(s.saver),
               "ไม่ได้แตะจอ 90 วินาทีขณะบอททำงาน → จอดำแสดงแค่สถานะ แตะเพื่อกลับ");
    auto rest = [this] {
        if (!_bot.on()) {
            _game.notices.toast("เริ่มบอทก่อน แล้วจึงพักจอ");
            return;
        }
        _game.winl.close();
        _game.part<BatterySaver>().saver_set(true);
    };
    card.add(UiKit::btn("🌙 พักจอตอนนี้ (แตะจอเพื่อกลับ)", rest, BoxKind::BTN, Sizes::SMALL, Sizes::BUTTON));
}

void BotWindow::add_q_boxes(Column& card) {
    BotSettings& s = _bot.s;
    add_switch(card, "เก็บกล่อง Q", s.pick_q, to(s.pick_q), "แยกจาก \"เก็บไอเทม\" เหมือนตัว PC · เก็บก่อนของอื่น");
    for (const QGroup& group : Q_GROUPS) {
        add_switch(card, std::string(group.label), !is_among(s.q_off, group.key), [this, key = group.key](bool on) {
            std::erase(_bot.s.q_off, key);
            if (!on) {
                _bot.s.q_off.emplace_back(key);
            }
            _bot.s.q_chosen = true;
            save();
        });
    }
    add_text(card, "กล่องระเบิด / เรียกมอน ปิดไว้เป็นค่าเริ่มต้นเหมือนตัว PC", Sizes::LEAST, UiKit::DIM);
}

// ---- hunting

void BotWindow::add_hunting(Column& list) {
    BotSettings& s = _bot.s;
    Column& area = add_card(list, "พื้นที่ล่า", "🎯");
    add_switch(area, "ล่ามอนสเตอร์", s.hunt, to(s.hunt));
    add_slider(
        area, "รัศมีรอบจุดเริ่ม", {40, 400, 10}, s.radius, [](double radius) { return std::to_string(int(radius)); },
        [this](double radius) {
            _bot.s.radius = int(radius);
            save();
        });
    add_switch(area, "เดินกลับจุดเริ่มเมื่อไม่มีมอน", s.home, to(s.home));
    add_switch(area, "ไม่ตีธรรมดา (ใช้สกิลอย่างเดียว)", s.no_melee, to(s.no_melee),
               "สำหรับสายเวทย์ / ธนู ไม่ให้เดินเข้าไปตีระยะประชิด");
    Column& loot = add_card(list, "เก็บของ", "💰");
    add_switch(loot, "เก็บไอเทม", s.pick_item, to(s.pick_item));
    add_switch(loot, "เก็บเงิน", s.pick_money, to(s.pick_money));
    add_monsters(add_card(list, "เลือกมอนสเตอร์ (ไม่เลือก = ทุกตัว)", "👾"));
}

// Each name once, in an order that stays while they walk: those in sight, and those that were chosen elsewhere.
std::vector<std::string> BotWindow::monsters_around() const {
    std::vector<std::string> names;
    auto add = [&names](std::string_view name) {
        if (!name.empty() && !is_among(names, name)) {
            names.emplace_back(name);
        }
    };
    if (const World* world = _game.now.shown()) {
        for (const Actor* actor : world->actors.crows.all()) {
            if (actor->kind == Actor::MOB) {
                add(text(at(world->tables.crow_tab, actor->cid), "n"));
            }
        }
    }
    for (const std::string& name : _bot.s.mobs) {
        add(name);
    }
    std::ranges::sort(names);
    return names;
}

void BotWindow::add_monsters(Column& card) {
    std::vector<std::string> names = monsters_around();
    if (names.empty()) {
        add_text(card, "ไม่มีมอนสเตอร์ในระยะมองเห็น", Sizes::NOTE, UiKit::DIM);
        return;
    }
    auto& row = card.add<WrappingRow>(8);
    for (const std::string& name : names) {
        auto tap = [this, name] {
            flip(_bot.s.mobs, name);
            save(true);
        };
        bool chosen = is_among(_bot.s.mobs, name);
        row.add(UiKit::btn(name, tap, chosen ? BoxKind::ON : BoxKind::BTN, Sizes::SMALL, Sizes::LOW_BUTTON));
    }
}

// ---- skills

void BotWindow::add_attacks(Column& list) {
    BotSettings& s = _bot.s;
    Column& card = add_card(list, "สกิลโจมตี", "⚡");
    add_switch(card, "ใช้สกิลโจมตี", s.skills, to(s.skills));
    add_choice(card, "หน้าสกิล", PAGES, s.atk_tab, to(s.atk_tab, true));
    add_text(card, "แตะเพื่อเลือกช่องที่บอทจะใช้ (วนตามลำดับ)", Sizes::LEAST, UiKit::DIM);
    add_slots(card, {.page = s.atk_tab,
                     .columns = 5,
                     .side = 64,
                     .is_on = [this](int place) { return (_bot.s.atk_mask >> place & 1) != 0; },
                     .tapped = [this](int place) { _bot.s.atk_mask ^= 1 << place; }});
}

void BotWindow::add_buffs(Column& list) {
    Column& card = add_card(list, "บัฟอัตโนมัติ", "✨");
    add_slider(
        card, "ใช้ซ้ำทุก", {10, 600, 10}, _bot.s.buff_sec, [](double seconds) { return format("%d วิ", int(seconds)); },
        [this](double seconds) {
            _bot.s.buff_sec = int(seconds);
            save();
        });
    for (size_t rule = 0; rule < _bot.s.buffs.size(); ++rule) {
        add_buff(card, rule);
    }
}

void BotWindow::add_buff(Column& card, size_t which) {
    BotSettings::Buff& rule = _bot.s.buffs[which];
    int page = rule.slot / PAGE, place = rule.slot % PAGE;
    std::optional<BotSkill> skill = bot_skill(_game, page, place);
    add_switch(card, format("บัฟ %d: %s", which + 1, skill ? skill->name : "(ช่องว่าง)"), rule.on, to(rule.on),
               format("หน้า F%d ช่อง %d", page + 1, place + 1));
    add_choice(card, "", PAGES, page, [this, &rule](int chosen) {
        rule.slot = chosen * PAGE + rule.slot % PAGE;
        save(true);
    });
    add_slots(card, {.page = page,
                     .columns = 10,
                     .side = 52,
                     .is_on = [place](int i) { return i == place; },
                     .tapped = [&rule, page](int i) { rule.slot = page * PAGE + i; }});
}

void BotWindow::add_slots(Column& card, const SlotGrid& slots) {
    constexpr int FEW = 5;
    constexpr float INSIDE = 4;
    static const StyleBox CHOSEN = UiKit::flat("#3a3220"_color, UiKit::GOLD, 3, Sizes::ROUNDER);
    static const StyleBox OTHER = UiKit::flat("#1b1b1b"_color, "#444444"_color, 1, Sizes::ROUNDER);
    auto& grid = card.add<Grid>(slots.columns, slots.columns > FEW ? 6.f : 8.f, 8.f);
    grid.set_fit(Fit::START, Fit::START);
    for (int place = 0; place < PAGE; ++place) {
        std::optional<BotSkill> skill = bot_skill(_game, slots.page, place);
        bool on = slots.is_on(place);
        auto& button = grid.add<Button>(skill ? "" : std::to_string(place + 1), 16.f);
        button.name = format("slot %d %d", slots.page, place);
        button.set_look(ButtonLook(on ? CHOSEN : OTHER));
        button.set_margins(Margins::all(INSIDE));
        button.set_least_size({slots.side, slots.side});
        button.set_opacity(on ? 1 : 0.55f);
        if (skill) {
            float side = slots.side - 2 * INSIDE;
            button.set_icon(skill_icon(_game.phone->atlas, skill->key), {side, side}, 0);
            button.set_hint(skill->name);
        }
        button.pressed.connect(button.life, [this, place, tapped = slots.tapped] {
            tapped(place);
            save(true);
        });
    }
}

}  // namespace velkor
