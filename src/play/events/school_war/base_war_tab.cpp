// The schools' war in the competitions' window: how it stands, taking part, and who was best.
#include "core/own_character.h"
#include "core/sys_info.h"
#include "engine/files/tables.h"
#include "items/pc_classes.h"
#include "play/events/comp_tab.h"
#include "play/events/dates.h"
#include "play/events/event_card.h"
#include "play/events/school_war/base_war_plan.h"
#include "play/events/school_war/base_war_results.h"
#include "service/server_time.h"
#include "service/time_left.h"
#include "style/sizes.h"
#include "windows/form.h"
#include "windows/list_row.h"
#include "windows/win_layer.h"

namespace velkor {
namespace {

constexpr Color WAITS = "#87cefa"_color;

TableCell school_cell(size_t school, bool short_name) {
    if (school >= SCHOOLS.size()) {
        return {short_name ? "-" : "ไม่มี", UiKit::DIM};
    }
    return {short_name ? std::string(SCHOOLS[school].code) : SCHOOLS[school].name(), color_of(SCHOOLS[school].color)};
}

// Which of the best were looked at last.
struct TopList {
    explicit TopList(GameHost&) {}
    bool clubs = false;
};

class BaseWarTab {
public:
    BaseWarTab(GameHost& game, Column& to)
        : _game(game),
          _body(to),
          _war(game.part<BaseWar>()),
          _info(game.sys_info.info("ctf")),
          _settings(record(_info, "cfg")) {
        const BaseWar::Status& s = _war.status;
        _phase = _war.ctf_now();
        _least_level = s.least_level > 0 ? s.least_level : integer(_settings, "lv");
        _level = game.own_character.level();
        _places = s.places > 0 ? s.places : integer(_settings, "max");
        _in_battle = _war.here() && (_phase == BaseWar::RUNS || _phase == BaseWar::DECIDED || _war.fights);
        _too_low = _level < _least_level;
        _closed = _phase != BaseWar::OPEN && _phase != BaseWar::RUNS;
        _blocked = !s.may_hold_on && s.held_often && s.holder == _war.own_school();
    }

    void build() {
        Column& card = add_event_card(_body, {phase_name(), phase_color()}, format("%s — โรงไฟฟ้า", BASE_WAR),
                                      "เป้าหมาย: ต่อสู้กับโรงเรียนอื่น ยึดฐานรับรองทั้ง 3 จุด (ยึดครบ 3 ชนะทันที · "
                                      "หมดเวลาแล้วโรงเรียนที่ยึดได้ 2 จุดเป็นผู้ชนะ)");
        add_schools(card);
        add_facts(card);
        if (_blocked) {
            add_text(card, "โรงเรียนของคุณยึดครองติดต่อกันครบกำหนดแล้ว รอบนี้สมัครไม่ได้", Sizes::NOTE, EventColor::BAD);
        }
        add_times(_body);
        add_top(_body);
        add_buffs(_body);
        add_past(_body);
        add_own(_body);
    }

    // Whether one takes part, and the button for it.
    void add_registration() {
        constexpr float BUTTON_WIDTH = 220;
        auto [words, color] = _in_battle                        ? std::pair("เข้าร่วมการแข่งขันแล้ว", EventColor::SOON)
                              : _too_low || _closed || _blocked ? std::pair("ไม่สามารถสมัครได้", EventColor::BAD)
                              : _war.joined                     ? std::pair("รอเข้าสนามแข่งขัน", WAITS)
                                            : std::pair("สามารถสมัครเข้าร่วมการแข่งขันได้", EventColor::GOOD);
        bool waits = _war.queue > 0 && !_in_battle;
        auto& row = _body.add<Padding>(12.f, 6.f, 2.f, 0.f).add<Row>(8);
        auto& how =
            row.add(UiKit::label(words + (waits ? format(" · คิวที่ %d", _war.queue) : ""), Sizes::SMALL, color, true));
        how.set_wrap(true);
        how.set_fit(Fit::FILL, Fit::CENTRE);
        how.set_share(1);
        auto& side = row.add<Column>();
        side.set_least_size({BUTTON_WIDTH, 0});
        add_buttons(side, {button()});
    }

private:
    FormButton button() const {
        BaseWar& war = _war;
        FormButton made = _in_battle    ? FormButton{"ออกจากสนาม", BoxKind::WARN, false, [&war] { war.ask_to_leave(); }}
                          : _war.joined ? FormButton{"ยกเลิกการสมัคร", BoxKind::BTN, false, [&war] { war.cancel(); }}
                                        : FormButton{"⚔ เข้าร่วมการแข่งขัน", BoxKind::MAIN, _too_low || _closed || _blocked,
                                                     [&war] { war.join(); }};
        made.disabled = made.disabled || _war.waits_for_answer();
        return made;
    }

    std::string phase_name() const {
        constexpr std::array<std::string_view, 5> NAMES = {"ปิด", "เปิดรับสมัคร", "กำลังแข่งขัน", "สรุปผล", "แจกรางวัล"};
        return _phase == BaseWar::UNKNOWN                  ? "กำลังโหลด…"
               : _phase >= 0 && _phase < int(NAMES.size()) ? std::string(NAMES[size_t(_phase)])
                                                           : format("สถานะ %d", _phase);
    }
    Color phase_color() const {
        return _phase == BaseWar::RUNS ? EventColor::GOOD : _phase == BaseWar::OPEN ? EventColor::SOON : UiKit::DIM;
    }

    static void add_schools(Column& card) {
        auto& row = card.add<Row>(10);
        row.set_fit(Fit::CENTRE, Fit::CENTRE);
        for (const School& school : SCHOOLS) {
            if (&school != SCHOOLS.data()) {
                row.add(UiKit::label("vs", Sizes::NOTE, UiKit::DIM));
            }
            row.add(
                UiKit::label(format("%s %s", school.code, school.name()), Sizes::TEXT, color_of(school.color), true));
        }
    }

    void add_facts(Column& card) const {
        TimeLeft left(_war.next_start() - server_time());
        add_fact(card, "รอบต่อไป",
                 _phase >= BaseWar::RUNS ? "กำลังแข่งขันอยู่"
                 : left.over()           ? "-"
                                         : "หลังจาก " + left.text());
        bool held = _war.status.holder < SCHOOLS.size();
        TableCell holder = school_cell(_war.status.holder, false);
        add_fact(card, "ผู้ครอบครองตอนนี้", held ? holder.text : "ยังไม่มี", holder.color);
        add_fact(card, "ผู้เข้าแข่งขัน", _places > 0 ? format("%d คน/โรงเรียน (ที่เหลือรอคิว)", _places) : "-");
        add_fact(card, "เลเวลที่เข้าแข่งขัน",
                 _least_level > 0 ? format("ตั้งแต่ Lv %d ขึ้นไป (ของเรา %d)", _least_level, _level) : "-",
                 _too_low ? std::optional(EventColor::BAD) : std::nullopt);
        add_fact(card, "รางวัล", "ชนะ: แต้มผลงาน + บัฟสุ่ม 4 ชนิด · แพ้: แต้มผลงาน");
    }

    void add_times(Column& to) const {
        std::vector<std::string> times;
        for (const Value& time : list(_settings, "bt")) {
            times.push_back(format("%02d:%02d", as_integer(at(time, size_t(0))), as_integer(at(time, 1))));
        }
        if (!times.empty()) {
            add_text(to,
                     format("เวลาแข่ง (เวลาเซิร์ฟเวอร์): %s · เปิดรับสมัครก่อน %d นาที", join(times, " · "),
                            integer(_settings, "ready", 15)),
                     Sizes::LEAST, UiKit::DIM);
        }
    }

    void add_top(Column& to) const {
        constexpr size_t MOST = 10;
        bool& clubs = _game.part<TopList>().clubs;
        const BaseWar::Status& s = _war.status;
        std::string when = s.last_start > 0 ? clock_text(s.last_start) + "~" + clock_text(s.last_end) : "--:--";
        Column& card = add_card(to, format("อันดับ TOP 10 รอบที่แล้ว (%s)", when));
        add_choice(card, "", {"ผู้เล่น", "คลับ"}, clubs ? 1 : 0, [&game = _game, &clubs](int which) {
            clubs = which == 1;
            game.winl.redraw();
        });
        std::vector<TableRow> rows;
        for (const BaseWarResults::Top& one : _game.part<BaseWarResults>().top) {
            if (one.is_club == clubs && rows.size() < MOST) {
                rows.push_back({std::to_string(rows.size() + 1), school_cell(one.school, true),
                                clubs ? "คลับ" : cls_th(one.class_bit), one.name});
            }
        }
        add_list(card, {{"อันดับ", 44}, {"โรงเรียน", 60}, {"อาชีพ", 70}, {"ชื่อ"}}, rows,
                 "ยังไม่มีข้อมูลรอบที่แล้ว (เซิร์ฟเวอร์ส่งเมื่อจบรอบ)");
    }

    static void add_list(Column& to, const std::vector<TableColumn>& columns, const std::vector<TableRow>& rows,
                         std::string none) {
        if (rows.empty()) {
            add_text(to, std::move(none), Sizes::LEAST, UiKit::DIM);
        } else {
            add_table(to, columns, rows);
        }
    }

    void add_buffs(Column& to) const {
        std::vector<std::string> names;
        for (const BaseWarResults::Buff& buff : _game.part<BaseWarResults>().buffs) {
            std::string_view known = text(at(tables().record("data/skills.json"), buff.skill.key()), "n");
            std::string name = known.empty() ? format("บัฟ %d/%d", buff.skill.main, buff.skill.sub) : std::string(known);
            names.push_back("✦ " + name + (buff.level > 0 ? format(" Lv.%d", buff.level + 1) : ""));
        }
        if (!names.empty()) {
            add_text(add_card(to, "บัฟรางวัลของโรงเรียนผู้ชนะ"), join(names, "  "), Sizes::NOTE, "#7ef0ff"_color);
        }
    }

    void add_past(Column& to) const {
        constexpr size_t MOST = 6;
        std::vector<TableRow> rows;
        for (const Value& one : list(_info, "res")) {
            if (rows.size() < MOST) {
                auto holder = size_t(integer(one, "s", NO_SCHOOL));
                rows.push_back({date_text(text(one, "LogDate")), school_cell(holder, false)});
            }
        }
        add_list(add_card(to, "ผลย้อนหลัง"), {{"เวลาจบ", 120}, {"ผู้ครอบครอง"}}, rows, "ยังไม่มีข้อมูล");
    }

    void add_own(Column& to) const {
        Column& card = add_card(to, "ผลงานของเรา");
        add_fact(card, "แต้มผลงาน (Contribution)", with_commas(integer(_info, "cp")));
        std::vector<TableRow> rows;
        for (const Value& one : list(_info, "me")) {
            rows.push_back({date_text(text(one, "LogDate")), with_commas(integer(one, "TotalPoint")),
                            "+" + with_commas(integer(one, "RewardPoint"))});
        }
        add_list(card, {{"วันที่", 120}, {"แต้มรวม", 70, TextAlign::RIGHT}, {"รางวัล", 70, TextAlign::RIGHT}}, rows,
                 format("ยังไม่เคยเข้าร่วม %s", BASE_WAR));
    }

    GameHost& _game;
    Column& _body;
    BaseWar& _war;
    const Record &_info, &_settings;
    int64_t _phase, _least_level, _level, _places;
    bool _in_battle, _too_low, _closed, _blocked;
};

const CompTab TAB{CompTab::SCHOOL_WAR,
                  "ctf",
                  format("⚔ %s", BASE_WAR),
                  [](GameHost& game) { game.sys_info.ask("ctf"); },
                  [](GameHost& game, Column& body) { BaseWarTab(game, body).build(); },
                  [](GameHost& game, Column& body) { BaseWarTab(game, body).add_registration(); }};

}  // namespace
}  // namespace velkor
