#include "play/clubs/club_grades.h"

#include "core/notices.h"
#include "engine/base/text.h"
#include "play/clubs/club_talk.h"

#include <algorithm>

namespace velkor {

const std::array<ClubRight, 12> ClubRight::ALL{{
    {JOIN, "เชิญสมาชิก", "➕"},
    {KICK, "ไล่สมาชิกออก", "🚪"},
    {NOTICE, "แก้ประกาศคลับ", "📜"},
    {MARK, "เปลี่ยนโลโก้คลับ", "🛡"},
    {MATCH, "ลงแข่งศึกรวมคลับ", "🏆"},
    {RANK, "อัปแรงก์คลับ", "⬆"},
    {GRADE, "แก้ยศสมาชิก", "🎖"},
    {ITEM, "ใช้คลังไอเทม", "📦"},
    {MONEY, "ฝาก/ถอนเงิน", "💰"},
    {ALLY, "ขอเป็นพันธมิตร", "🤝"},
    {ALLYDIS, "เลิกพันธมิตร", "✂"},
    {BATTLE, "สงครามคลับ", "⚔"},
}};

namespace {

const GamePart<ClubGrades> MADE;

constexpr int64_t MOST_GRADES = 32;

constexpr std::array<std::string_view, 10> GRADE_DEF{"สมาชิกใหม่", "สมาชิก", "สมาชิกอาวุโส", "ผู้ช่วย",   "ผู้คุมกฎ",
                                                     "นายทหาร",  "แม่ทัพ",  "ที่ปรึกษา",     "ผู้อาวุโส", "รองหัวหน้า"};

using enum Answer::Way;
constexpr Answer DISC_FB[] = {
    {0, TOAST, "ตั้งสิทธิ์ไม่สำเร็จ"},
    {1, TOAST, "ตั้งสิทธิ์เสียบแผ่นแล้ว"},
    {2, TOAST, "หัวหน้าคลับเท่านั้น"},
    {3, TOAST, "ยกเลิกสิทธิ์เสียบแผ่นแล้ว"},
    {4, TOAST, "ทำไม่ได้ระหว่างการต่อสู้ระหว่างคลับ"},
    {5, TOAST, "ทำไม่ได้ระหว่างศึกรวมคลับ"},
    {6, TOAST, "สมาชิกศึกรวมคลับเกินกำหนด"},
    {TOAST, "ตั้งสิทธิ์ไม่สำเร็จ (%d)"},
};

}  // namespace

ClubGrades::ClubGrades(GameHost& game) : _game(game) {
    on_club(game, _life, "grade", this, &ClubGrades::take_grade);
    on_club(game, _life, "gradeFlags", this, &ClubGrades::take_flags);
    on_club(game, _life, "gradeName", this, &ClubGrades::take_name);
    on_club(game, _life, "memberGrade", this, &ClubGrades::take_member);
    on_club(game, _life, "cdCert", this, &ClubGrades::take_disc);
    on_club(game, _life, "clubInfo", this, &ClubGrades::take_disc);
    say_answers(game, _life, "cdFb", DISC_FB);
    game.replies.x43.on(_life, "gradeNameFb", [&game](const Value& m) {
        game.notices.toast(truth(m, "ok") ? "เปลี่ยนชื่อยศสำเร็จ" : "เปลี่ยนชื่อยศไม่สำเร็จ");
    });
    game.part<Club>().ended.connect(_life, [this] {
        _grades.clear();
        _cd_db = 0;
    });
}

std::span<const ClubGrades::Grade> ClubGrades::shown() const {
    constexpr size_t MOST = 10;
    return std::span(_grades).first(std::min(_grades.size(), MOST));
}

std::string ClubGrades::grade_name(int64_t i) const {
    i = std::clamp<int64_t>(i, 0, MOST_GRADES - 1);
    if (i < int64_t(_grades.size())) {
        std::string name = trimmed(_grades[size_t(i)].name);
        if (!name.empty() && !same_letters(name, "skip")) {
            return name;
        }
    }
    return i < int64_t(GRADE_DEF.size()) ? std::string(GRADE_DEF[size_t(i)]) : format("ยศ %d", i + 1);
}

bool ClubGrades::can(ClubRight::Bit right) const {
    const Club& club = _game.part<Club>();
    if (!club.joined() || club.leads()) {
        return club.joined();
    }
    auto own = club.members.find(club.me());
    int64_t i = own == club.members.end() ? -1 : integer(own->second, "grade");
    return i >= 0 && i < int64_t(_grades.size()) && (_grades[size_t(i)].flag & right) != 0;
}

std::string ClubGrades::mem_grade_txt(const Value& member) const {
    int64_t id = integer(member, "db", -1);
    std::string disc = _cd_db != 0 && _cd_db == uint32_t(id) ? "[เสียบแผ่น]" : "";
    bool leads = integer(_game.part<Club>().club, "master", -2) == id;
    return leads ? "[หัวหน้า]" + disc : disc + grade_name(integer(member, "grade"));
}

// ---- what the server says

ClubGrades::Grade* ClubGrades::grade(int64_t i) {
    if (i < 0 || i >= MOST_GRADES) {
        return nullptr;
    }
    _grades.resize(std::max(_grades.size(), size_t(i) + 1));
    return &_grades[size_t(i)];
}

void ClubGrades::take_grade(const Value& m) {
    if (Grade* one = grade(integer(m, "i"))) {
        *one = {std::string(text(m, "name")), uint32_t(integer(m, "flag"))};
    }
}

void ClubGrades::take_flags(const Value& m) {
    for (const Value& entry : list(m, "list")) {
        if (Grade* one = grade(as_integer(at(entry, size_t(0)), -1))) {
            one->flag = uint32_t(as_integer(at(entry, 1)));
        }
    }
    club_line(_game, format("[คลับ] %s ได้ตั้งค่าสิทธิ์ของคลับ", text(m, "by")));
}

void ClubGrades::take_name(const Value& m) {
    int64_t i = integer(m, "i");
    std::string before = grade_name(i);
    if (Grade* one = grade(i)) {
        one->name = text(m, "name");
        club_line(_game, format("[คลับ] ชื่อยศได้ถูกเปลี่ยนจาก %s เป็น %s", before, one->name));
    }
}

void ClubGrades::take_member(const Value& m) {
    auto& members = _game.part<Club>().members;
    auto member = members.find(integer(m, "db", -1));
    int64_t i = integer(m, "i");
    if (member != members.end() && i >= 0 && i < MOST_GRADES) {
        set(member->second.get_object(), "grade", i);
        club_line(_game, format("[คลับ] ระดับของ %s ได้ถูกเปลี่ยนเป็น %s", text(member->second, "name"), grade_name(i)));
    }
}

void ClubGrades::take_disc(const Value& m) { _cd_db = uint32_t(integer(m, text(m, "k") == "clubInfo" ? "cd" : "db")); }

}  // namespace velkor
