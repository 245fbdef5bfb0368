#include "play/clubs/club_dialog.h"

#include "core/notices.h"
#include "engine/base/text.h"
#include "play/clubs/alliance.h"
#include "play/clubs/club_actions.h"
#include "play/clubs/club_marks.h"
#include "play/clubs/club_news.h"
#include "play/clubs/club_talk.h"
#include "play/clubs/club_wars.h"
#include "play/clubs/grade_editor.h"
#include "play/clubs/mark_editor.h"
#include "service/net.h"
#include "service/replies.h"
#include "service/thai_clock.h"
#include "style/sizes.h"
#include "windows/form.h"
#include "windows/list_row.h"
#include "windows/win_layer.h"

#include <algorithm>

namespace velkor {
namespace {

const GamePart<ClubDialog> MADE;
const ClubAction MANAGE{ClubAction::MANAGE, "⚙ จัดการคลับ / สงคราม / พันธมิตร",
                        [](GameHost& game) { game.part<ClubDialog>().open(); }};

constexpr char NAME[] = "club management";
constexpr float HEIGHT = 400;

Own<KitButton> warning(std::string label, std::function<void()> pressed) {
    return UiKit::btn(std::move(label), std::move(pressed), BoxKind::WARN, Sizes::SMALL, Sizes::LOW_BUTTON);
}

}  // namespace

ClubDialog::ClubDialog(GameHost& game) : _game(game), _info(game), _members(game) {
    game.part<Club>().changed.connect(_life, [this] { redraw(); });
    game.part<Club>().ended.connect(_life, [this] {
        if (_dialog) {
            _game.winl.end_question();  // about it, or one of its members
        }
    });
    game.part<GradeEditor>().changed.connect(_life, [this] { redraw(); });
    game.part<MarkEditor>().chosen.connect(_life, [this] { redraw(); });
    game.part<ClubMarks>().changed.connect(_life, [this](uint32_t) { redraw(); });
}

void ClubDialog::redraw() {
    if (_dialog) {
        _dialog->soon();
    }
}

void ClubDialog::open(std::string_view tab) {
    const Club& club = _game.part<Club>();
    if (!club.joined()) {
        return _game.notices.toast("ยังไม่ได้อยู่ในคลับ — ตั้งหรือเข้าร่วมคลับได้ที่ NPC ผู้ดูแลคลับ");
    }
    if (!tab.empty()) {
        _tab = tab;
    }
    _game.part<MarkEditor>().begin_anew();
    _game.part<ClubNews>().log_req();
    net().send({{"c", "clubOnline"}});
    _dialog = &_game.winl.dialog({.name = NAME,
                                  .title = format("🛡 จัดการคลับ · %s", text(club.club, "name")),
                                  .build = [this](Column& body) { build(body); },
                                  .head = [this](Column& head) { add_head(head); },
                                  .foot = [this](Column& foot) { add_foot(foot); },
                                  .buttons = {{"ปิด", {}, BoxKind::BTN}},
                                  .width = Sizes::LIST_WIDTH,
                                  .steady = HEIGHT});
}

// ---- what stays in view

void ClubDialog::add_head(Column& head) {
    const Club& club = _game.part<Club>();
    if (!club.joined()) {
        return;
    }
    const Record& known = club.club;
    int64_t end = _game.part<ClubNews>().dis;
    auto online = std::ranges::count_if(club.members, [](const auto& one) { return truth(one.second, "online"); });
    std::string state = format("%sหัวหน้า %s · อันดับ %d · สมาชิก %d คน (ออนไลน์ %d)%s", club.leads() ? "👑 " : "",
                               text(known, "masterName"), count_in(known, "rank") + 1, club.members.size(), online,
                               end != 0 ? "  · กำลังยุบ " + thai_date_text(end) : "");
    add_text(head, state, Sizes::LEAST);
    auto with_count = [](std::string label, size_t count) { return count > 0 ? format("%s %d", label, count) : label; };
    // In a window they have margins, which a dialog has already.
    auto& tabs = head.add<Padding>(-10.f, 0.f, -10.f, 0.f).add<Column>();
    tabs.name = NAME;
    add_tabs(tabs,
             {{"info", "📜 ข้อมูล"},
              {"mem", format("👥 สมาชิก %d/%d", online, club.members.size())},
              {"war", with_count("⚔ สงคราม", _game.part<ClubWars>().battles.size())},
              {"ally", with_count("🤝 พันธมิตร", _game.part<Alliance>().allies.size())},
              {"manage", "⚙ จัดการ"}},
             _tab, [this](const std::string& tab) { choose(tab); });
}

void ClubDialog::add_foot(Column& foot) {
    if (_tab == "manage" && _game.part<Club>().joined()) {
        _game.part<GradeEditor>().build_foot(foot);
    }
}

void ClubDialog::choose(const std::string& tab) {
    _tab = tab;
    if (auto* list = _dialog ? dynamic_cast<ScrollArea*>(_dialog->find(std::string(NAME) + " body")) : nullptr) {
        list->set_offset({});
    }
    redraw();
}

void ClubDialog::build(Column& body) {
    if (!_game.part<Club>().joined()) {
        add_text(body, "ไม่ได้อยู่ในคลับแล้ว", Sizes::SMALL, UiKit::DIM);
    } else if (_tab == "info") {
        _info.build(body);
    } else if (_tab == "mem") {
        _members.build(body);
    } else if (_tab == "war") {
        add_wars(body);
    } else if (_tab == "manage") {
        add_management(body);
    } else {
        add_allies(body);
    }
}

// ---- wars

void ClubDialog::add_wars(Column& body) {
    add_text(body,
             "ประกาศสงคราม: แตะตัวละครหัวหน้าคลับอีกฝ่ายในแผนที่ → \"ท้าดวลแบบคลับแบทเทิล\" · ระหว่างสงคราม "
             "โจมตีสมาชิกคลับศัตรูได้โดยไม่ต้องกด PK · พักรบ/ยอมแพ้ได้หลังเริ่ม 5 นาที",
             Sizes::LEAST, UiKit::DIM);
    const auto& battles = _game.part<ClubWars>().battles;
    if (battles.empty()) {
        add_nothing(body, "ตอนนี้ไม่มีสงครามคลับ");
    }
    for (const ClubWars::Battle& battle : battles) {
        std::string about = battle.ally != 0 ? "สงครามพันธมิตร · " : "";
        about += battle.end ? "สิ้นสุด " + thai_date_text(*battle.end) : "กำลังรบ";
        if (battle.kill) {
            about += format(" · ฆ่า %d ตาย %d", *battle.kill, battle.death.value_or(0));
        }
        ListRow row = add_list_row(body, format("war %d", battle.club),
                                   {.title = "⚔ " + battle.name, .about = about, .lit = true});
        auto ask = [this, fields = Record{{"club", battle.club}, {"ally", battle.ally}}](
                       std::string question, std::string yes, std::string op) {
            return [this, fields, question, yes, op] {
                _game.winl.confirm(question, {{yes, [op, fields] { send_x43(op, fields); }, op == "sub"}});
            };
        };
        row.add(UiKit::btn("ขอสงบศึก",
                           ask(format("ขอสงบศึกกับ %s? (หัวหน้าอีกฝ่ายต้องยอมรับ)", battle.name), "ส่งคำขอสงบศึก", "arm"),
                           BoxKind::BTN, Sizes::SMALL, Sizes::LOW_BUTTON));
        row.add(warning("ยอมแพ้", ask(format("ยอมแพ้ในสงครามกับ %s? คลับเราจะถูกนับเป็นฝ่ายแพ้", battle.name), "ยอมแพ้", "sub")));
    }
}

// ---- the alliance

void ClubDialog::add_allies(Column& body) {
    add_text(body,
             "ขอเป็นพันธมิตร: แตะตัวละครหัวหน้าคลับอีกฝ่าย → \"ขอเป็นพันธมิตร\" · "
             "คลับในพันธมิตรเดียวกันโจมตีกันไม่ได้และช่วยกันในสงคราม",
             Sizes::LEAST, UiKit::DIM);
    const auto& alliance = _game.part<Alliance>();
    if (alliance.allies.empty()) {
        return add_nothing(body, "ยังไม่มีพันธมิตร");
    }
    auto ask = [this](std::string question, std::string yes, std::string op, Record fields = {}) {
        return [this, question, yes, op, fields] {
            _game.winl.confirm(question, {{yes, [op, fields] { send_x43(op, fields); }, true}});
        };
    };
    for (const Alliance::Ally& ally : alliance.allies) {
        bool leads = ally.id == alliance.chief;
        std::string about = ally.master.empty() ? "" : "หัวหน้า " + ally.master;
        about += leads ? " · หัวหน้าพันธมิตร" : "";
        ListRow row = add_list_row(body, format("ally %d", ally.id),
                                   {.title = "🤝 " + ally.name + (leads ? " ⭐" : ""), .about = about, .lit = true});
        if (alliance.leads() && !leads) {
            row.add(warning("ปลดออก",
                            ask(format("ปลด %s ออกจากพันธมิตร?", ally.name), "ปลดออก", "allyDel", {{"club", ally.id}})));
        }
    }
    if (alliance.leads()) {
        body.add(warning("ยุบพันธมิตร", ask("ยุบพันธมิตรทั้งหมด?", "ยุบพันธมิตร", "allyDis")));
    } else {
        body.add(warning("ออกจากพันธมิตร", ask("ออกจากพันธมิตร?", "ออกจากพันธมิตร", "allySec")));
    }
}

// ---- grades, the mark, and the end

void ClubDialog::add_management(Column& body) {
    _game.part<GradeEditor>().build(add_card(body, "ยศ · กำหนดสิทธิ์", "🎖"));
    _game.part<MarkEditor>().build(add_card(body, "โลโก้คลับ 16×11", "🛡"));
    add_end(add_card(body, _game.part<Club>().leads() ? "ยุบคลับ" : "ลาออก", "⚠"));
}

void ClubDialog::add_end(Column& card) {
    const Club& club = _game.part<Club>();
    std::string name(text(club.club, "name"));
    int64_t end = _game.part<ClubNews>().dis;
    auto confirm = [this](std::string question, std::string yes, std::function<void()> act) {
        return [this, question, yes, act] { _game.winl.confirm(question, {{yes, act, true}}); };
    };
    if (!club.leads()) {
        add_text(card, format("ออกจากคลับ %s — ต้องรอสักพักจึงจะเข้าคลับใหม่ได้", name), Sizes::NOTE, UiKit::DIM);
        card.add(warning("ลาออกจากคลับ",
                         confirm("คุณต้องการออกจากคลับใช่ไหม?", "ลาออก", [] { net().send({{"c", "clubLeave"}}); })));
    } else if (end != 0) {
        add_text(card, "เวลาที่คลับจะถูกยุบ: " + thai_date_text(end), Sizes::NOTE, UiKit::DIM);
        card.add(UiKit::btn(
            "ยกเลิกการยุบคลับ", [] { send_x43("dis", {{"cancel", true}}); }, BoxKind::BTN, Sizes::SMALL,
            Sizes::LOW_BUTTON));
    } else {
        add_text(card, "คลับจะถูกยุบเมื่อครบเวลารอของเซิร์ฟเวอร์ · ต้องไม่อยู่ในพันธมิตรหรือสงคราม · ของในล็อกเกอร์คลับจะหายทั้งหมด",
                 Sizes::NOTE, UiKit::DIM);
        card.add(warning("ยุบคลับ", confirm(format("ยุบคลับ %s? สมาชิกทั้งหมดจะออกจากคลับเมื่อครบเวลา", name), "ยืนยันยุบคลับ",
                                          [] { send_x43("dis", {{"cancel", false}}); })));
    }
}

}  // namespace velkor
