/*
 * Shows the club's grades as short lines, or as name fields and right buttons while _edit is set.
 * _edit keeps per grade only what the player changed, and flags() lays that over the current
 * rights. Saving turns the differences into commands in _queue, which pump() sends one after the
 * other with a pause. Names that were sent wait in _unanswered for their replies, and a refused
 * one returns to _edit. The changed event tells the owner of the card to build it again.
 */
#include "play/clubs/grade_editor.h"

#include "core/notices.h"
#include "engine/base/text.h"
#include "engine/ui/text_field.h"
#include "play/clubs/club_grades.h"
#include "play/clubs/club_talk.h"
#include "service/net.h"
#include "service/replies.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/form.h"
#include "windows/list_row.h"

#include <algorithm>

namespace velkor {
namespace {

const GamePart<GradeEditor> MADE;

constexpr std::string_view FORBIDDEN = "~!#$%^&*+|:?><,.;[]{}()@\\'\"";

}  // namespace

GradeEditor::GradeEditor(GameHost& game) : _game(game) {
    game.replies.x43.on(_life, "gradeNameFb", this, &GradeEditor::take_answer);
    // No reply will come any more to what was sent over the ended connection. Left in place, the
    // old names would be paired with the replies to later ones. The edit itself stays, so the
    // player can still save it.
    net().ended.connect(_life, [this] {
        _queue.clear();
        _unanswered.clear();
    });
    // Here the edit goes too: its keys are grade numbers of the club that was left and would land
    // on the grades of the next one.
    game.part<Club>().ended.connect(_life, [this] {
        _edit.reset();
        _queue.clear();
        _unanswered.clear();
    });
}

// ---- the card

void GradeEditor::build(Column& card) {
    const auto& grades = _game.part<ClubGrades>();
    add_text(card, "ตั้งชื่อยศและเลือกว่าแต่ละยศทำอะไรได้บ้าง (หัวหน้าคลับทำได้ทุกอย่างเสมอ) · ปรับยศสมาชิกที่แท็บสมาชิก → แตะชื่อ",
             Sizes::LEAST, UiKit::DIM);
    if (!grades.known()) {
        add_text(card, "กำลังโหลดข้อมูลยศ…", Sizes::SMALL);
        return;
    }
    // Those without the right still get the list of grades below; only the way into editing is
    // replaced by an explanation.
    if (!grades.can(ClubRight::GRADE)) {
        add_text(card, "แก้ยศได้เฉพาะหัวหน้าคลับหรือยศที่ได้รับสิทธิ์ \"แก้ยศสมาชิก\"", Sizes::LEAST, UiKit::DIM);
    } else if (!_edit) {
        auto edit = [this] {
            // An empty map means that editing is on and nothing was touched yet, which is
            // different from no map at all.
            _edit.emplace();
            changed();
        };
        card.add(UiKit::btn("✎ แก้ไขยศ", edit, BoxKind::BTN, Sizes::SMALL, Sizes::LOW_BUTTON));
    }
    for (int i = 0; i < int(grades.shown().size()); ++i) {
        _edit ? add_grade(card, i) : add_summary(card, i);
    }
}

// Leaves the master out whatever grade his record bears, as he may do everything anyway. When the
// club names no master, -2 stands in and nobody is left out.
int GradeEditor::members_of(int i) const {
    const Club& club = _game.part<Club>();
    return int(std::ranges::count_if(club.members, [&](const auto& member) {
        return member.first != integer(club.club, "master", -2) && integer(member.second, "grade") == i;
    }));
}

// To be read, a line or two are enough: the mark and the way out of the club follow below.
void GradeEditor::add_summary(Column& to, int i) {
    constexpr float NAME_WIDTH = 110, COUNT_WIDTH = 44;
    constexpr char TOGETHER[] = "%s\u00a0%s";  // a sign stays with its words
    std::vector<std::string> held;
    for (const ClubRight& right : ClubRight::ALL) {
        if ((flags(i) & right.bit) != 0) {
            held.push_back(format(TOGETHER, right.icon, right.label));
        }
    }
    auto& row = to.add<Row>(8);
    auto add = [&row](std::string text, float size, Color color, float width) {
        auto& label = row.add(UiKit::label(std::move(text), size, color, size == Sizes::SMALL));
        // Fixed least widths let names and counts line up from one grade's row to the next.
        label.set_least_size({width, 0});
        label.set_fit(Fit::FILL, Fit::START);
    };
    add(_game.part<ClubGrades>().grade_name(i), Sizes::SMALL, UiKit::GOLD, NAME_WIDTH);
    add(format("%d คน", members_of(i)), Sizes::NOTE, UiKit::DIM, COUNT_WIDTH);
    std::string rights = held.empty() ? "ไม่มีสิทธิ์พิเศษ" : join(held, "   ");
    add_text(row, std::move(rights), Sizes::NOTE, held.empty() ? UiKit::DIM : UiKit::INK).set_share(1);
}

void GradeEditor::build_foot(Column& foot) {
    // The right is asked again here because it can be withdrawn while an edit is open; then there
    // is nothing to save with.
    if (!_edit || !_game.part<ClubGrades>().can(ClubRight::GRADE)) {
        return;
    }
    auto& row = foot.add<Row>(8);
    auto add = [&row](const char* label, std::function<void()> act, BoxKind kind) {
        row.add(UiKit::btn(label, std::move(act), kind, Sizes::SMALL, Sizes::LOW_BUTTON)).set_share(1);
    };
    // Throws away only what was not saved. Commands already in _queue still go out.
    auto drop = [this] {
        _edit.reset();
        changed();
    };
    add("ยกเลิก", drop, BoxKind::BTN);
    add("บันทึกยศ", [this] { grade_save(); }, BoxKind::MAIN);
}

void GradeEditor::add_grade(Column& to, int i) {
    constexpr uint32_t LONGEST = 10;
    constexpr float NAME_WIDTH = 160;
    std::string name = _game.part<ClubGrades>().grade_name(i);
    auto& row = to.add<Row>(4);
    // Writing the known name again takes the change back, so a later renaming by somebody else is
    // not hidden. The field can still report after the edit was closed, hence the check.
    auto write = [this, i, name](const std::string& text) {
        if (_edit) {
            (*_edit)[i].name = text == name ? std::nullopt : std::optional(text);
        }
    };
    // Looking up the grade adds an empty Change for it. That does no harm: with nothing touched,
    // flags() returns the current rights as they are.
    add_input(row, name, format("grade name %d", i), (*_edit)[i].name.value_or(name), LONGEST, write)
        .set_least_size({NAME_WIDTH, Sizes::LOW_BUTTON});
    row.add(UiKit::label(format("  %d คน", members_of(i)), Sizes::NOTE, UiKit::DIM)).set_fit(Fit::FILL, Fit::CENTRE);
    add_rights(to, i);
}

void GradeEditor::add_rights(Column& to, int i) {
    constexpr float PALE = 0.55f;
    auto& rights = to.add<WrappingRow>(4);
    uint32_t held = flags(i);
    for (const ClubRight& right : ClubRight::ALL) {
        bool has = (held & right.bit) != 0;
        auto& button = rights.add(UiKit::btn(format("%s %s", right.icon, right.label), has ? BoxKind::ON : BoxKind::BTN,
                                             Sizes::LEAST, Sizes::LOW_BUTTON));
        button.name = format("grade %d right %d", i, uint32_t(right.bit));
        button.set_opacity(has ? 1 : PALE);
        button.pressed.connect([this, i, bit = right.bit] { toggle(i, bit); });
    }
}

// Those of now, with what the player did to them.
uint32_t GradeEditor::flags(int i) const {
    // Touched bits come from wanted, the others from the grade as it is now. With now 0110,
    // touched 0011 and wanted 0001, the first part leaves 0100, the second gives 0001, and the
    // result is 0101.
    uint32_t now = _game.part<ClubGrades>().shown()[size_t(i)].flag;
    if (!_edit || !_edit->contains(i)) {
        return now;
    }
    const Change& change = _edit->at(i);
    return (now & ~change.touched) | (change.wanted & change.touched);
}

void GradeEditor::toggle(int i, uint32_t right) {
    // The grades may have become fewer since the button was made, and flags() indexes them without
    // a check.
    if (!_edit || size_t(i) >= _game.part<ClubGrades>().shown().size()) {
        return;
    }
    // Flips what the player sees, so it must be read before the bit is marked as touched;
    // afterwards flags() would take it from wanted, where it is still 0 the first time. A right
    // switched there and back stays touched and keeps the player's choice.
    uint32_t wanted = flags(i) ^ right;
    Change& change = (*_edit)[i];
    change.touched |= right;
    change.wanted = (change.wanted & ~right) | (wanted & right);
    changed();
}

// ---- saving

void GradeEditor::grade_save() {
    const auto& grades = _game.part<ClubGrades>();
    int count = _edit ? int(grades.shown().size()) : 0;
    std::vector<std::pair<int, std::string>> names;
    List all_flags;
    bool other_flags = false;
    for (int i = 0; i < count; ++i) {
        // A field that was left alone or emptied gives an empty name here, and the grade keeps the
        // one it has.
        std::string name = trimmed((*_edit)[i].name.value_or(""));
        if (!name.empty() && name != grades.grade_name(i)) {
            names.emplace_back(i, name);
        }
        other_flags = other_flags || flags(i) != grades.shown()[size_t(i)].flag;
        // One differing grade is enough to send the list, and the list then holds all of them. As
        // flags() starts from the current rights, what others changed meanwhile is passed on, not
        // undone.
        all_flags.push_back({i, flags(i)});
    }
    auto is_bad = [](const auto& name) { return name.second.find_first_of(FORBIDDEN) != std::string::npos; };
    // Checked before anything is queued: one bad name stops the whole save, and the edit stays
    // open with all that was written.
    if (std::ranges::any_of(names, is_bad)) {
        return _game.notices.toast("ชื่อยศห้ามมีเครื่องหมายพิเศษ");
    }
    for (auto& [i, name] : names) {
        _queue.push_back({"gradeName", {{"i", i}, {"name", name}}});
    }
    if (other_flags) {
        _queue.push_back({"gradeFlag", {{"list", std::move(all_flags)}}});
    }
    _edit.reset();
    changed();
    if (names.empty() && !other_flags) {
        // A pump that is still running finds the new commands in the queue by itself. A second one
        // beside it would send without keeping the pause between them.
        _game.notices.toast("ไม่มีการเปลี่ยนแปลง");
    } else if (!_sending) {
        _life.start(pump());
    }
}

// The server takes no more at once.
Task<> GradeEditor::pump() {
    constexpr double PAUSE = 0.32;
    _sending = true;
    while (!_queue.empty()) {
        // Taken out before the wait, during which the queue may grow or be cleared.
        Command command = std::move(_queue.front());
        _queue.pop_front();
        if (command.op == "gradeName") {
            // Noted before sending, so that the reply finds its name waiting.
            _unanswered.emplace_back(int(integer(command.fields, "i")), text(command.fields, "name"));
        }
        send_x43(command.op, command.fields);
        // The pause follows the last command as well, with _sending still true: what is saved in
        // that time joins this loop and keeps the distance too.
        co_await seconds(PAUSE);
    }
    _sending = false;
}

// A name that was refused stands in its field again.
void GradeEditor::take_answer(const Value& m) {
    if (_unanswered.empty()) {
        return;
    }
    // The reply is not asked which grade it means; it belongs to the oldest name waiting. This
    // holds as long as replies come in the order of sending and each takes one entry away,
    // accepted or not.
    auto [i, name] = _unanswered.front();
    _unanswered.pop_front();
    if (!truth(m, "ok")) {
        if (!_edit) {
            _edit.emplace();
        }
        auto& edited = (*_edit)[i].name;
        // If the player has already written something newer for this grade, that stays and the
        // refused name is dropped.
        edited = edited.value_or(name);
        changed();
    }
}

}  // namespace velkor
