#include "play/company/party_window.h"

#include "core/party.h"
#include "core/players.h"
#include "engine/base/text.h"
#include "service/net.h"
#include "style/sizes.h"
#include "windows/form.h"
#include "windows/list_row.h"
#include "windows/menu_entry.h"

#include <array>
#include <span>

namespace velkor {
namespace {

const WindowEntry<PartyWindow> PARTY{"MENU_PARTY_BUTTON"};

// They are numbered from 1.
constexpr std::string_view ITEM_RULES[] = {"เก็บได้อิสระ", "หัวหน้าเก็บทั้งหมด", "วนตามลำดับ", "หัวหน้าแจก", "ทอยลูกเต๋า"};
constexpr std::string_view MONEY_RULES[] = {"เก็บได้อิสระ", "หัวหน้าเก็บทั้งหมด", "แบ่งเท่ากัน"};

struct RuleKind {
    std::string_view title, change;
    std::span<const std::string_view> rules;
};
const std::array<RuleKind, 2> KINDS{
    {{"กติกาแบ่งไอเทม", "เปลี่ยนกติกาแบ่งไอเทม", ITEM_RULES}, {"กติกาแบ่งเงิน", "เปลี่ยนกติกาแบ่งเงิน", MONEY_RULES}}};

std::string_view rule_name(const Value& rules, size_t which) {
    int64_t rule = as_integer(at(rules, which));
    std::span<const std::string_view> names = KINDS[which].rules;
    return rule > 0 && rule <= int64_t(names.size()) ? names[size_t(rule - 1)] : "-";
}

}  // namespace

PartyWindow::PartyWindow(GameHost& game) : _game(game) {}

GameWindow::Heading PartyWindow::heading() const {
    return {"ปาร์ตี้", format("%d คน", list(_game.party.party, "members").size()), {}};
}

void PartyWindow::build(Column& body) {
    Column& rows = add_scroll_body(body);
    if (!_game.party.joined()) {
        return add_nothing(rows, "ยังไม่ได้อยู่ในปาร์ตี้ — แตะตัวละครผู้เล่นอื่นแล้วเลือก \"ชวนปาร์ตี้\"");
    }
    for (const Value& member : list(_game.party.party, "members")) {
        add_member(rows, member);
    }
    const Value& rules = _game.party.rules();
    add_text(rows, format("แบ่งไอเทม: %s · แบ่งเงิน: %s", rule_name(rules, 0), rule_name(rules, 1)), Sizes::SMALL);
    std::vector<FormButton> buttons;
    if (_game.party.leads()) {
        for (size_t which = 0; which < KINDS.size(); ++which) {
            buttons.push_back(
                {.label = std::string(KINDS[which].change), .pressed = [this, which] { ask_for_rule(which); }});
        }
    }
    buttons.push_back({.label = "ออกจากปาร์ตี้", .kind = BoxKind::WARN, .pressed = [this] { _game.party.leave(); }});
    add_buttons(body, buttons);
}

void PartyWindow::add_member(Column& to, const Value& member) {
    bool leads = integer(member, "gaea", -1) == integer(_game.party.party, "master");
    const List& hp = list(member, "hp");
    std::string about = format("Lv.%d", integer(member, "lv"));
    if (hp.size() >= 2) {
        about += format("   HP %s/%s", with_commas(as_integer(hp[0])), with_commas(as_integer(hp[1])));
    }
    add_list_row(to, "member " + std::to_string(integer(member, "gaea")),
                 {.title = (leads ? "★ " : "") + std::string(text(member, "name")),
                  .about = std::move(about),
                  .icon = "user",
                  .tapped = [this, member = keep(member)] { _game.players.party_member_menu(member); }});
}

// The others stay as they are when it is answered.
void PartyWindow::ask_for_rule(size_t which) {
    std::vector<Prompts::Choice> choices;
    choices.reserve(KINDS[which].rules.size());
    for (size_t i = 0; i < KINDS[which].rules.size(); ++i) {
        choices.push_back({std::string(KINDS[which].rules[i]), [this, which, rule = i + 1] {
                               const Value& now = _game.party.rules();
                               List opt{as_integer(at(now, 0), 1), as_integer(at(now, 1), 1),
                                        as_integer(at(now, 2), 1)};
                               opt[which] = rule;
                               net().send({{"c", "partyOption"}, {"pid", _game.party.id()}, {"opt", std::move(opt)}});
                           }});
    }
    _game.winl.confirm(std::string(KINDS[which].title), std::move(choices));
}

}  // namespace velkor
