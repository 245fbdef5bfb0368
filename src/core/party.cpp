#include "core/party.h"

#include "core/answers.h"
#include "core/ask.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "core/prompts.h"
#include "engine/base/text.h"
#include "service/net.h"

#include <algorithm>
#include <utility>

namespace velkor {
namespace {

using enum Answer::Way;
// What came of an invitation; "%s" is "name: ", where one is known.
constexpr Answer INVITED[] = {
    {0, SILENT},
    {1, TOAST, "%sปฏิเสธคำเชิญ"},
    {2, TOAST, "%sปาร์ตี้เต็ม"},
    {3, TOAST, "%sอยู่ปาร์ตี้อื่นแล้ว"},
    {4, TOAST, "%sไม่พบตัวละคร"},
    {5, TOAST, "%sตัวเลือกปาร์ตี้ไม่ถูกต้อง"},
    {6, TOAST, "%sต่างสถาบันกัน"},
    {7, TOAST, "%sอยู่ระหว่างคลับวอร์"},
    {8, TOAST, "%sอยู่ระหว่าง CTF"},
    {TOAST, "%sเชิญไม่สำเร็จ (%d)"},
};

const Value& known_or(const Value& v, const Value& otherwise) { return v.is_null() ? otherwise : v; }

const Value& usual_rules() {
    static const Value RULES{1, 1, 1};
    return RULES;
}

auto is_member(int64_t gaea) {
    return [gaea](const Value& member) { return integer(member, "gaea", -1) == gaea; };
}

// Whoever was known keeps his life, which the list may not tell.
List merged(const List& members, const List& known) {
    List all;
    for (const Value& m : members) {
        if (!m.is_object()) {
            continue;
        }
        Record member = keep(m).as_object();
        auto old = std::ranges::find_if(known, is_member(integer(m, "gaea")));
        if (old != known.end() && !at(*old, "hp").is_null()) {
            set(member, "hp", at(*old, "hp"));
        }
        all.push_back(std::move(member));
    }
    return all;
}

}  // namespace

Party::Party(const Neighbours& neighbours) : _at(neighbours) {
    clear();
    Dispatcher& dispatcher = _at.dispatcher;
    dispatcher.on(_life, "partyInvite", this, &Party::ask_player);
    dispatcher.on(_life, "partyLureFb", this, &Party::say_why_not);
    dispatcher.on(_life, "partyError",
                  [this](const Value& m) { _at.notices.toast(format("ปาร์ตี้: ทำรายการไม่สำเร็จ (%s)", at(m, "code"))); });
    dispatcher.on(_life, "party", this, &Party::take);
    dispatcher.on(_life, "partyAdd", [this](const Value& m) { add(at(m, "m")); });
    dispatcher.on(_life, "partyDel", this, &Party::take_leave);
    dispatcher.on(_life, "partyDissolve", [this](const Value&) { end("ปาร์ตี้ถูกยุบแล้ว"); });
    dispatcher.on(_life, "partyMaster", this, &Party::take_master);
    dispatcher.on(_life, "partyHp", this, &Party::take_hp);
    dispatcher.on(_life, "partyOpt", [this](const Value& m) {
        set(party, "opt", keep(known_or(at(m, "opt"), at(party, "opt"))));
        changed();
    });
    net().ended.connect(_life, [this] { _may_be_over = true; });
    changed.connect(_life, [this] { _may_be_over = false; });
}

void Party::clear() { party = {{"pid", 0}, {"master", 0}, {"opt", usual_rules()}, {"members", List()}}; }

bool Party::leads() const { return joined() && integer(party, "master") == _at.own_character.gaea(); }

const Value& Party::rules() const { return joined() ? at(party, "opt") : usual_rules(); }

bool Party::has(int64_t gaea) const { return std::ranges::any_of(list(party, "members"), is_member(gaea)); }

void Party::forget() {
    clear();
    changed();
}

// ---- invitations

void Party::ask_player(const Value& invitation) {
    auto answer = [invitation = keep(invitation)](int code) {
        return [=] { net().send({{"c", "partyAnswer"}, {"ans", code}, {"inv", invitation}}); };
    };
    constexpr int YES = 0, NO = 1;
    Asker host{Asker::PLAYER, std::string(text(invitation, "name"))};
    _at.prompts.request({.question = {QUESTION, host, Question::SOON},
                         .title = format("%s ชวนคุณเข้าปาร์ตี้", host.called()),
                         .accept = {"ตกลง", answer(YES)},
                         .refuse = {"ปฏิเสธ", answer(NO)}});
}

void Party::say_why_not(const Value& m) {
    std::string_view name = text(m, "name");
    say(_at.notices, INVITED, integer(m, "ans"), name.empty() ? "" : format("%s: ", name));
}

// ---- who is in it

void Party::take(const Value& m) {
    List all = merged(list(m, "members"), list(party, "members"));
    bool is_another = integer(m, "pid") != id();
    party = {{"pid", integer(m, "pid")},
             {"master", integer(m, "master")},
             {"opt", keep(known_or(at(m, "opt"), usual_rules()))},
             {"members", std::move(all)}};
    _at.prompts.take_back(QUESTION);  // he may have invited others, or be wanted by several
    if (is_another) {
        _at.notices.say_sys("เข้าร่วมปาร์ตี้แล้ว");
    }
    changed();
}

void Party::add(const Value& member) {
    if (!member.is_object()) {
        return;
    }
    if (!has(integer(member, "gaea"))) {
        members().push_back(keep(member));
    }
    _at.prompts.take_back(QUESTION, {Asker::PLAYER, std::string(text(member, "name"))});
    _at.notices.say_sys(format("%s เข้าร่วมปาร์ตี้", text(member, "name")));
    changed();
}

void Party::take_leave(const Value& m) {
    int64_t gaea = integer(m, "gaea", -1);
    if (gaea == _at.own_character.gaea()) {
        return end("ออกจากปาร์ตี้แล้ว");
    }
    for (const Value& member : members()) {
        if (is_member(gaea)(member)) {
            _at.notices.say_sys(format("%s ออกจากปาร์ตี้", text(member, "name")));
        }
    }
    auto left = std::ranges::remove_if(members(), is_member(gaea));
    members().erase(left.begin(), left.end());
    changed();
}

void Party::leave() { _life.start(leave_party()); }

Task<> Party::leave_party() {
    int64_t self = std::max<int64_t>(_at.own_character.gaea(), 0);
    std::optional<Value> answer =
        co_await ask({{"c", "partyLeave"}, {"pid", id()}, {"gaea", self}}, "partyDel partyDissolve partyError");
    if (answer && text(*answer, "t") == "partyError" && _may_be_over) {
        end("ออกจากปาร์ตี้แล้ว");
    }
}

void Party::send_away(int64_t gaea) { net().send({{"c", "partyLeave"}, {"pid", id()}, {"gaea", gaea}}); }

void Party::end(const std::string& told) {
    set(party, "pid", 0);
    members().clear();
    _at.notices.say_sys(told);
    changed();
}

// The leader stands first.
void Party::take_master(const Value& m) {
    int64_t pid = integer(m, "pid"), master = integer(m, "master");
    if (joined() && pid != 0 && pid != id()) {
        return;
    }
    auto leader = std::ranges::find_if(members(), is_member(master));
    if (leader != members().end()) {
        std::swap(*leader, members().front());
    }
    set(party, "master", master);
    if (master == _at.own_character.gaea() && integer(m, "old") != master) {
        _at.notices.toast("คุณได้เป็นหัวหน้าปาร์ตี้");
    }
    changed();
}

void Party::rename(const std::string& before, const std::string& now) {
    for (Value& member : members()) {
        if (text(member, "name") == before) {
            set(member.as_object(), "name", Value(now));
            changed();
        }
    }
}

void Party::take_hp(const Value& m) {
    for (Value& member : members()) {
        if (!is_member(integer(m, "gaea", -1))(member)) {
            continue;
        }
        Record& record = member.as_object();
        set(record, "hp", keep(known_or(at(m, "hp"), at(record, "hp"))));
        if (int64_t level = integer(m, "lv")) {
            set(record, "lv", level);
        }
    }
    changed();
}

}  // namespace velkor
