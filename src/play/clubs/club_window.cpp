/*
 * Builds the club page from what Club holds at that moment. Outside a club it shows only how to
 * get one; inside, a card with the club's facts and actions, then the sorted members, then a way
 * out for those who do not lead. The list makes its rows through a callback from ids sorted
 * beforehand, so a member may be gone by the time his row or his kick dialog is made; both look
 * the id up again. A kick goes through Club, leaving is sent straight to the server.
 */
#include "play/clubs/club_window.h"

#include "core/players.h"
#include "core/tables.h"
#include "engine/base/text.h"
#include "hud/chat.h"
#include "play/clubs/club_actions.h"
#include "service/net.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/form.h"
#include "windows/list_row.h"
#include "windows/menu_entry.h"

#include <algorithm>

namespace velkor {
namespace {

const WindowEntry<ClubWindow> ENTRY{"MENU_GUILD_BUTTON"};

// The name is copied out first: text() gives a view into the member that the pressed button's
// handler holds, and closing the windows may take that button away before whisper_to reads the
// name.
const MemberAction WHISPER{MemberAction::WHISPER, "กระซิบ", [](GameHost& game, const Value& member) {
                               std::string name(text(member, "name"));
                               game.winl.close();
                               game.chat.whisper_to(name);
                           }};
const MemberAction INVITE{MemberAction::INVITE, "ปาร์ตี้", [](GameHost& game, const Value& member) {
                              game.players.invite(integer(member, "db"), std::string(text(member, "name")));
                          }};

// Actions are registered from several files, and the language fixes no order between their
// initialisations, so place alone decides where a button stands. The sort is not a stable one: two
// actions with the same place may come out either way round.
template <class Action>
std::vector<const Action*> in_order() {
    std::vector<const Action*> actions = Action::all();
    std::ranges::sort(actions, {}, &Action::place);
    return actions;
}

}  // namespace

ClubWindow::ClubWindow(GameHost& game) : _game(game), _club(game.part<Club>()) {}

GameWindow::Heading ClubWindow::heading() const {
    if (!_club.joined()) {
        return {"คลับ"};
    }
    // With 3 of 20 members online the heading reads 3/20. Both numbers come from the same map, so
    // the first cannot exceed the second.
    auto online = std::ranges::count_if(_club.members, [](const auto& one) { return truth(one.second, "online"); });
    return {"คลับ", format("%d/%d ออนไลน์", online, _club.members.size())};
}

void ClubWindow::build(Column& body) {
    constexpr float ROW_HEIGHT = 52;
    Column& all = add_scroll_body(body);
    if (!_club.joined()) {
        add_text(add_card(all, "ยังไม่ได้อยู่ในคลับ", "🛡"),
                 "ตั้งหรือเข้าร่วมคลับได้ที่ NPC ผู้ดูแลคลับในเมือง (ต้องเป็นหัวหน้าปาร์ตี้ 5 คน เลเวล 30 และเงิน 1,000,000)", Sizes::SMALL);
        return;
    }
    add_club(all);
    std::vector<int64_t> ids = listed();
    // Counted before ids is moved into the callback. The arguments of a call are evaluated in no
    // fixed order, so ids.size() written among them could read the emptied vector.
    auto count = int(ids.size());
    add_long_list(all, "members", count, ROW_HEIGHT,
                  [this, ids = std::move(ids)](Column& to, int i) { add_member(to, ids[size_t(i)]); });
    // The leader gets no such button. For the others nothing changes here on confirming: only the
    // request goes out.
    if (!_club.leads()) {
        auto leave = [this] {
            _game.winl.confirm("ออกจากคลับ?", {{"ยืนยันออก", [] { net().send({{"c", "clubLeave"}}); }}});
        };
        all.add(UiKit::btn("ออกจากคลับ", leave, BoxKind::WARN, Sizes::TEXT, Sizes::BUTTON));
    }
}

void ClubWindow::add_club(Column& to) {
    const Record& club = _club.club;
    Column& card = add_card(to, std::string(text(club, "name")), "🛡");
    // The rank counts from 0 and is shown from 1. It is held within 0 to 1000 first: 0 shows as 1,
    // -5 also as 1, and 5000 as 1001.
    add_text(
        card,
        format("หัวหน้า %s · อันดับ %d", text(club, "masterName"), std::clamp<int64_t>(integer(club, "rank"), 0, 1000) + 1),
        Sizes::SMALL);
    if (std::string_view notice = text(club, "notice"); !notice.empty()) {
        add_text(card, format("📢 %s", notice), Sizes::SMALL);
    }
    add_text(card, "พิมพ์ % หรือ /c นำหน้าข้อความเพื่อคุยในคลับ", Sizes::LEAST, UiKit::DIM);
    auto& row = card.add<Row>(8);
    for (const ClubAction* action : in_order<ClubAction>()) {
        BoxKind kind = action->place == ClubAction::MANAGE ? BoxKind::MAIN : BoxKind::BTN;
        auto& button = row.add(UiKit::btn(
            std::string(action->label), [this, action] { action->act(_game); }, kind, Sizes::SMALL, Sizes::BUTTON));
        button.name = format("club action %d", int(action->place));
        // Equal shares divide the card's width evenly, however many actions there are.
        button.set_share(1);
    }
}

// ---- its members

std::vector<int64_t> ClubWindow::listed() const {
    std::vector<int64_t> ids;
    ids.reserve(_club.members.size());
    for (const auto& [id, member] : _club.members) {
        ids.push_back(id);
    }
    // The smallest key comes first. Online gives false, which sorts before true. The complement
    // turns the levels round: 50 becomes -51 and 30 becomes -31, so 50 stands above 30. The id
    // settles ties, which keeps equal members from swapping places between two builds.
    std::ranges::sort(ids, {}, [this](int64_t id) {
        const Value& member = _club.members.at(id);
        return std::tuple(!truth(member, "online"), ~integer(member, "lv"), id);
    });
    return ids;
}

std::string ClubWindow::about(const Value& member) const {
    std::string level = format("Lv.%d", integer(member, "lv"));
    if (!truth(member, "online")) {
        return level + " · ออฟไลน์";
    }
    // An online member whose map is not known shows the level alone, without the dot that would
    // join it to a place name.
    Id map = Id::from(at(member, "map"));
    return map ? format("%s · %s", level, _game.tables.map_name(map)) : level;
}

void ClubWindow::add_member(Column& to, int64_t id) {
    auto found = _club.members.find(id);
    if (found == _club.members.end()) {
        return;  // gone since the list was made
    }
    const Value& member = found->second;
    std::string_view name = text(member, "name");
    // A club record without a master gives -1 here instead of an ordinary default, so that no
    // member is crowned by accident.
    bool online = truth(member, "online"), is_master = integer(_club.club, "master", -1) == id;
    ListRow row = add_list_row(to, "member " + std::to_string(id),
                               {.title = format("%s %s%s", online ? "●" : "○", name, is_master ? " 👑" : ""),
                                .about = about(member),
                                .title_color = online ? Color{1, 1, 1} : UiKit::DIM,
                                .lit = online});
    // Whoever is offline cannot be reached by these actions, and the player needs none for
    // himself.
    if (online && id != _club.me()) {
        for (const MemberAction* action : in_order<MemberAction>()) {
            // The press comes long after this call, when the reference into Club's map may no
            // longer hold, so the handler has its own hold on the member through keep().
            auto act = [this, action, member = keep(member)] { action->act(_game, member); };
            row.add(UiKit::btn(std::string(action->label), act, BoxKind::BTN, Sizes::SMALL, Sizes::LOW_BUTTON));
        }
    }
    // Kicking is for the leader alone, and the master's own row never offers it.
    if (_club.leads() && !is_master) {
        row.add(UiKit::btn("เตะ", [this, id] { ask_to_kick(id); }, BoxKind::WARN, Sizes::SMALL, Sizes::LOW_BUTTON));
    }
}

void ClubWindow::ask_to_kick(int64_t id) {
    auto found = _club.members.find(id);
    if (found == _club.members.end()) {
        return;  // gone since the row was made
    }
    // The name serves only the question. What is passed on after the confirmation is the id, so a
    // change of name meanwhile does not hit somebody else.
    _game.winl.confirm(format("เตะ %s ออกจากคลับ?", text(found->second, "name")),
                       {{"ยืนยัน", [this, id] { _club.kick(id); }, true}});
}

}  // namespace velkor
