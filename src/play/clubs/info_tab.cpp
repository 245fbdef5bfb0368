/*
 * Builds the page from the club's present data: facts, notice, nickname and last events. The two
 * fields go through a Draft each, so that building the page again does not wipe what the player is
 * writing. Writing keeps only text that differs from the known one, sending notes what went out,
 * and a reply with fb 1 lets the draft go if it still says the same. From then on the field shows
 * the club's own data again.
 */
#include "play/clubs/info_tab.h"

#include "core/notices.h"
#include "engine/base/text.h"
#include "engine/ui/picture_box.h"
#include "engine/ui/text_area.h"
#include "engine/ui/text_field.h"
#include "play/clubs/club_grades.h"
#include "play/clubs/club_marks.h"
#include "play/clubs/club_news.h"
#include "play/clubs/club_talk.h"
#include "service/replies.h"
#include "service/thai_clock.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/form.h"
#include "windows/list_row.h"

#include <algorithm>

namespace velkor {
namespace {

constexpr size_t LONGEST_NOTICE = 200, LONGEST_NICK = 12;

Label& add_heading(Control& to, std::string text) {
    auto& label = add_text(to, std::move(text), Sizes::SMALL, UiKit::GOLD);
    label.set_fit(Fit::FILL, Fit::CENTRE);
    return label;
}

}  // namespace

InfoTab::InfoTab(GameHost& game) : _game(game) {
    // Other values of fb leave the draft alone, so refused text remains in the field to be
    // corrected.
    auto watch = [&](const char* kind, Draft& draft) {
        game.replies.x43.watch(_life, kind, [&draft](const Value& m) {
            if (integer(m, "fb") == 1) {
                draft.accepted();
            }
        });
    };
    watch("noticeFb", _notice);
    watch("nickFb", _nick);
    // Otherwise a notice begun for one club would stand in the field of the next.
    game.part<Club>().ended.connect(_life, [this] { _notice = _nick = {}; });
}

// With "Hi" known, writing "Hi!" makes a draft, and going back to "Hi" removes it.
void InfoTab::Draft::write(const std::string& written, std::string_view known) {
    text = written == known ? std::nullopt : std::optional(written);
}

// Compares without the spaces at the ends, because they were cut before sending. If the player
// wrote on while the request was under way, the texts differ and the newer one stays.
void InfoTab::Draft::accepted() {
    if (text && trimmed(*text) == sent) {
        text.reset();
    }
}

void InfoTab::build(Column& body) {
    add_facts(body);
    add_notice(body);
    add_nick(body);
    add_logs(body);
}

void InfoTab::add_facts(Column& body) {
    constexpr Vec2 MARK{48, 33};
    const Club& club = _game.part<Club>();
    const Record& info = _game.part<ClubNews>().cinfo;
    int64_t disc = _game.part<ClubGrades>().cd_db();
    auto holder = club.members.find(disc);
    std::string founded = thai_date_text(integer(info, "org"));
    // Without a count of wins the record is not known yet, which a dash tells apart from a real
    // 0-0-0.
    std::string wars = at(info, "w").is_null()
                           ? "-"
                           : format("%d-%d-%d", count_in(info, "w"), count_in(info, "l"), count_in(info, "d"));
    auto& row = body.add<Row>(12);
    Picture mark = _game.part<ClubMarks>().mark_tex(club.id(), integer(club.club, "markVer"));
    // Dark until it is known, and for clubs that have none.
    auto& frame = row.add<ColorBox>(Color{0, 0, 0, 0.4f});
    frame.set_least_size(MARK);
    frame.set_pointer_mode(PointerMode::IGNORE);
    frame.set_fit(Fit::CENTRE, Fit::CENTRE);
    frame.add<PictureBox>(std::move(mark), MARK);
    // Each call makes one column with an equal share of the row and stacks the given facts in it,
    // in the order of the arguments.
    auto add_pair = [&row](auto... facts) {
        auto& column = row.add<Column>(2);
        column.set_share(1);
        (add_fact(column, facts.first, facts.second), ...);
    };
    add_pair(std::pair("สร้างเมื่อ", founded.empty() ? "-" : founded), std::pair("แบทเทิล ชนะ-แพ้-เสมอ", wars));
    // The rank counts from 0, so 0 is shown as 1. The holder is a dash when the id is 0 or belongs
    // to nobody in the member list; both are checked before the entry is read.
    add_pair(std::pair("ระดับ", std::to_string(count_in(club.club, "rank") + 1)),
             std::pair("ผู้มีสิทธิ์เสียบแผ่น",
                       std::string(disc == 0 || holder == club.members.end() ? "-" : text(holder->second, "name"))));
}

void InfoTab::add_notice(Column& body) {
    constexpr float HEIGHT = 88;  // three lines
    constexpr int64_t A_MOMENT = 1'000'000'000;
    const Record& more = _game.part<ClubNews>().cex;
    std::string_view notice = text(_game.part<Club>().club, "notice");
    int64_t edited = integer(more, "at");
    // A time that is missing, zero or not above A_MOMENT counts as no edit, and the heading then
    // stands without date and name.
    std::string by = edited > A_MOMENT ? format("  แก้ล่าสุด %s %s", thai_date_text(edited), text(more, "by")) : "";
    add_heading(body, "📜 ประกาศคลับ" + by);
    // Without the right the notice is plain text, and only here does an empty one need words in
    // its place.
    if (!_game.part<ClubGrades>().can(ClubRight::NOTICE)) {
        add_text(body, std::string(notice.empty() ? "ยังไม่มีประกาศ" : notice), Sizes::SMALL);
        return;
    }
    auto& row = body.add<Row>(8);
    auto& area = row.add<TextArea>("เขียนประกาศถึงสมาชิกคลับ");
    area.set_share(1);
    area.name = "club notice";
    area.set_max_length(LONGEST_NOTICE);
    area.set_font_size(Sizes::TEXT);
    area.set_least_size({0, HEIGHT});
    // A draft goes before the club's notice. The text is set before the handler below is
    // connected, so filling the field cannot pass for writing.
    area.set_text(_notice.text ? *_notice.text : notice);
    // The known notice is copied into the handler: the view points into the club's record, which
    // may have changed by the next keystroke.
    area.changed.connect(
        [this, known = std::string(notice)](const std::string& written) { _notice.write(written, known); });
    // Beside the field, where a phone's keyboard leaves it in view.
    auto save = [this, &area] {
        // Noted before sending, for accepted() to compare with. The draft itself is not cleared
        // here, so a refusal loses nothing.
        _notice.sent = text_cut(trimmed(area.text()), LONGEST_NOTICE);
        send_x43("notice", {{"text", _notice.sent}});
    };
    row.add(UiKit::btn("บันทึกประกาศ", save, BoxKind::BTN, Sizes::SMALL, Sizes::LOW_BUTTON))
        .set_fit(Fit::FILL, Fit::START);
}

void InfoTab::add_nick(Column& body) {
    const Club& club = _game.part<Club>();
    auto own = club.members.find(club.me());
    // The member's own nickname counts as soon as it is present, even when it is empty. Only a
    // record without one, or a player missing from the list, falls back to the nick in the club's
    // record.
    bool has_own = own != club.members.end() && !at(own->second, "nick").is_null();
    std::string_view nick = has_own ? text(own->second, "nick") : text(club.club, "nick");
    add_heading(body, "🏷 ชื่อเล่นของคลับ (แสดงคู่กับโลโก้เหนือชื่อตัวละคร)");
    auto& row = body.add<Row>(8);
    auto& field = add_input(
        row, format("เช่น %s", text(club.club, "name")), "club nick", _nick.text ? *_nick.text : nick, LONGEST_NICK,
        [this, known = std::string(nick)](const std::string& written) { _nick.write(written, known); });
    field.set_share(1);
    row.add(UiKit::btn(
        "ตั้งชื่อเล่น", [this, &field] { send_nick(trimmed(field.text())); }, BoxKind::BTN, Sizes::SMALL,
        Sizes::LOW_BUTTON));
}

void InfoTab::send_nick(const std::string& text) {
    constexpr std::string_view FORBIDDEN = " \t\n\r~!#$%^&*+|:?><,.;[]{}()@\\'\"";
    if (text.empty()) {
        return _game.notices.toast("พิมพ์ชื่อเล่นก่อน");
    }
    // The ends were trimmed by the caller, so a space found here stands between words. The search
    // goes byte by byte, yet it cannot hit Thai letters: their UTF-8 bytes all lie above the ASCII
    // signs in the list.
    if (text.find_first_of(FORBIDDEN) != std::string::npos) {
        return _game.notices.toast("ชื่อเล่นห้ามมีช่องว่างหรือเครื่องหมายพิเศษ");
    }
    _nick.sent = text;
    send_x43("nick", {{"nick", text}});
}

void InfoTab::add_logs(Column& body) {
    constexpr size_t MOST = 30;
    auto& news = _game.part<ClubNews>();
    auto& row = body.add<Row>(8);
    add_heading(row, "🕘 กิจกรรมล่าสุดของคลับ").set_share(1);
    row.add(UiKit::btn(
                "⟳", [&news] { news.log_req(); }, BoxKind::BTN, Sizes::TEXT, Sizes::LOW_BUTTON))
        .set_least_size({Sizes::BUTTON, Sizes::LOW_BUTTON});
    std::vector<ClubNews::LogEntry> logs = news.logs();
    // The smaller number keeps resize from adding empty entries: 40 become 30, 12 stay 12. This
    // cuts a copy, and the entries kept in ClubNews are untouched.
    logs.resize(std::min(logs.size(), MOST));
    for (const ClubNews::LogEntry& entry : logs) {
        add_text(body, format("%s  %s", thai_date_text(entry.at), entry.text), Sizes::NOTE);
    }
    if (logs.empty()) {
        add_text(body, "ยังไม่มีกิจกรรม", Sizes::NOTE, UiKit::DIM);
    }
}

}  // namespace velkor
