#include "play/clubs/member_tab.h"

#include "core/notices.h"
#include "core/tables.h"
#include "engine/base/text.h"
#include "items/id.h"
#include "play/clubs/club_actions.h"
#include "play/clubs/club_grades.h"
#include "play/clubs/club_talk.h"
#include "service/replies.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/list_row.h"
#include "windows/win_layer.h"

#include <algorithm>
#include <tuple>

namespace velkor {
namespace {

int64_t grade_of(const Value& member) { return integer(member, "grade"); }

// What the club's window says with one word has room for more here.
constexpr std::pair<MemberAction::Place, std::string_view> COMPANY[] = {{MemberAction::WHISPER, "💬 กระซิบ"},
                                                                        {MemberAction::INVITE, "👥 ชวนปาร์ตี้"},
                                                                        {MemberAction::EQUIPMENT, "🔍 ดูอุปกรณ์"},
                                                                        {MemberAction::GROUP_CHAT, "🗨 แชทกลุ่ม"}};

}  // namespace

// ---- the list

std::vector<int64_t> MemberTab::in_order() const {
    const Club& club = _game.part<Club>();
    int64_t master = integer(club.club, "master", -2);
    std::vector<int64_t> ids;
    ids.reserve(club.members.size());
    for (const auto& [id, member] : club.members) {
        ids.push_back(id);
    }
    std::ranges::sort(ids, {}, [&](int64_t id) {
        const Value& member = club.members.at(id);
        return std::tuple(!truth(member, "online"), id != master, ~grade_of(member), ~integer(member, "lv"), id);
    });
    return ids;
}

std::string MemberTab::about(const Value& member) const {
    constexpr int64_t MOST_CHANNELS = 1000;
    std::string about = format("Lv.%d · %s", integer(member, "lv"), _game.part<ClubGrades>().mem_grade_txt(member));
    if (!truth(member, "online")) {
        about += " · ออฟไลน์";
    } else {
        if (int64_t channel = integer(member, "ch", -1); channel >= 0 && channel < MOST_CHANNELS) {
            about += format(" · CH%d", channel + 1);
        }
        if (Id map = Id::from(at(member, "map"))) {
            about += " · " + std::string(_game.tables.map_name(map));
        }
    }
    std::string_view nick = text(member, "nick");
    return nick.empty() ? about : format("%s · %s", about, nick);
}

void MemberTab::build(Column& body) {
    constexpr float ROW_HEIGHT = 52;
    std::vector<int64_t> ids = in_order();
    auto count = int(ids.size());
    add_long_list(body, "club members", count, ROW_HEIGHT, [this, ids = std::move(ids)](Column& to, int i) {
        const Club& club = _game.part<Club>();
        auto found = club.members.find(ids[size_t(i)]);
        if (found == club.members.end()) {
            return;  // gone since the list was made
        }
        const Value& member = found->second;
        bool online = truth(member, "online"), leads = found->first == integer(club.club, "master", -2);
        auto open = [this, member = keep(member)] { mem_menu(member); };
        ListRow row =
            add_list_row(to, format("club member %d", found->first),
                         {.title = format("%s %s%s", online ? "●" : "○", text(member, "name"), leads ? " 👑" : ""),
                          .about = about(member),
                          .title_color = online ? Color{1, 1, 1} : UiKit::DIM,
                          .lit = online,
                          .tapped = open});
        row.add(UiKit::btn("⋯", open, BoxKind::BTN, Sizes::TEXT, Sizes::LOW_BUTTON));
    });
}

// ---- the menu on one

void MemberTab::mem_menu(const Value& member) {
    std::vector<Prompts::Choice> choices;
    bool is_me = integer(member, "db", -1) == _game.part<Club>().me();
    if (!is_me && truth(member, "online")) {
        for (auto [place, label] : COMPANY) {
            auto found = std::ranges::find(MemberAction::all(), place, &MemberAction::place);
            if (found != MemberAction::all().end()) {
                choices.push_back(
                    {std::string(label), [this, action = *found, member] { action->act(_game, member); }});
            }
        }
    }
    std::ranges::move(mem_acts(member), std::back_inserter(choices));
    if (choices.empty()) {
        return _game.notices.toast(is_me ? "นี่คือตัวละครของคุณ" : "ไม่มีคำสั่งสำหรับสมาชิกคนนี้");
    }
    _game.winl.confirm(format("%s · %s", text(member, "name"), _game.part<ClubGrades>().mem_grade_txt(member)),
                       std::move(choices));
}

std::vector<Prompts::Choice> MemberTab::mem_acts(const Value& member) {
    const Club& club = _game.part<Club>();
    const auto& grades = _game.part<ClubGrades>();
    int64_t id = integer(member, "db", -1);
    std::string name(text(member, "name"));
    bool leads = club.leads(), is_master = id == integer(club.club, "master", -2);
    std::vector<Prompts::Choice> choices;
    if (id == club.me()) {
        return choices;
    }
    auto ask = [this](std::string question, std::string yes, std::string op, Record fields) {
        return [this, question = std::move(question), yes = std::move(yes), op = std::move(op),
                fields = std::move(fields)] {
            _game.winl.confirm(question, {{yes, [op, fields] { send_x43(op, fields); }}});
        };
    };
    if (!is_master && grades.can(ClubRight::GRADE)) {
        choices.push_back({"🎖 ปรับยศ", [this, member] { grade_ask(member); }});
    }
    if (leads && grades.cd_db() != uint32_t(id)) {
        choices.push_back({"💿 ให้สิทธิ์เสียบแผ่นห้องคอม", ask(format("ให้สิทธิ์เสียบแผ่นห้องคอม (CD) กับ %s?", name), "ยืนยัน", "cd",
                                                        {{"db", id}, {"on", true}})});
    } else if (leads) {
        choices.push_back({"💿 ยกเลิกสิทธิ์การเสียบแผ่น",
                           ask(format("ยกเลิกสิทธิ์เสียบแผ่นของ %s?", name), "ยืนยัน", "cd", {{"db", id}, {"on", false}})});
    }
    if (leads && truth(member, "online")) {
        choices.push_back({"👑 โอนหัวหน้า", ask(format("ต้องการมอบตำแหน่งหัวหน้าคลับให้ %s หรือไม่? (อีกฝ่ายต้องกดยอมรับ)", name),
                                              "มอบหัวหน้า", "auth", {{"db", id}})});
    }
    if (!is_master && grades.can(ClubRight::KICK)) {
        choices.push_back({"🚪 ไล่ออก", [this, member] { ask_to_kick(member); }, true});
    }
    return choices;
}

void MemberTab::ask_to_kick(const Value& member) {
    Club& club = _game.part<Club>();
    auto own = club.members.find(club.me());
    if (!club.leads() && own != club.members.end() && grade_of(own->second) < grade_of(member)) {
        return _game.notices.toast("ไม่สามารถไล่สมาชิกที่มีระดับสูงกว่าได้");
    }
    auto kick = [&club, id = integer(member, "db", -1)] { club.kick(id); };
    _game.winl.confirm(format("ไล่ %s ออกจากคลับ?", text(member, "name")), {{"ไล่ออก", kick, true}});
}

void MemberTab::grade_ask(const Value& member) {
    const auto& grades = _game.part<ClubGrades>();
    if (!grades.known()) {
        return _game.notices.toast("กำลังโหลดข้อมูลยศ ลองอีกครั้ง");
    }
    std::vector<Prompts::Choice> choices;
    for (int64_t i = 0; i < int64_t(grades.shown().size()); ++i) {
        bool is_current = grade_of(member) == i;
        std::string rights;
        for (const ClubRight& right : ClubRight::ALL) {
            rights += (grades.shown()[size_t(i)].flag & right.bit) != 0 ? right.icon : "";
        }
        auto choose = [i, is_current, id = integer(member, "db", -1)] {
            if (!is_current) {
                send_x43("memberGrade", {{"db", id}, {"i", i}});
            }
        };
        choices.push_back(
            {grades.grade_name(i) + (is_current ? "  ✓" : "") + (rights.empty() ? "" : "  " + rights), choose});
    }
    _game.winl.confirm(format("กรุณาระบุยศให้กับ %s", text(member, "name")), std::move(choices));
}

}  // namespace velkor
