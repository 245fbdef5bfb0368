// What the busy player does with others from afar: their stalls, a room to talk in, and its club.
#include "core/bag.h"
#include "core/current_world.h"
#include "engine/app/app.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "harness/fresh_hand.h"
#include "harness/players/busy_player.h"
#include "hud/hud_actions.h"
#include "play/clubs/club.h"
#include "play/market/market_search.h"
#include "service/net.h"
#include "windows/win_layer.h"
#include "world/world.h"

namespace velkor {
namespace {

constexpr Id MARKET_CARD{200, 71};

}  // namespace

// Opens the search with its card, which the point shop sells.
Task<> BusyPlayer::search_market(World&) {
    const auto& market = _app.part<MarketSearch>();
    if (!market.unlocked()) {
        if (_app.bag.count_of(MARKET_CARD) == 0) {
            co_await buy_card(MARKET_CARD, "อื่น ๆ", "ยืนยันซื้อ (10 Cash)");
            _app.winl.close();
        }
        FreshHand hand(_app);
        _app.hud_actions.open("PMSEARCH");
        co_await hand.press("ใช้ บัตรหาของ");
        co_await until([&market] { return market.unlocked(); });
    }
    _feats["cards"] += market.unlocked();  // also when the answer to the last round's came late
    _app.hud_actions.open("PMSEARCH");
    FreshHand hand(_app);
    co_await hand.press("ค้นหา");
    _feats["searches"] += co_await until([&market] { return !market.busy() && !market.offers().empty(); });
}

// In the room that is open, or in a new one with whoever stands nearest.
Task<> BusyPlayer::talk_in_group(World& world) {
    constexpr const char* FIELD = "group message";
    _app.hud_actions.open("GCHAT");
    co_await frames(2);
    if (!Hand::find(FIELD)) {
        _app.winl.close();
        co_await greet_somebody(world);
        FreshHand hand(_app);
        co_await hand.press("เชิญแชทกลุ่ม");
        co_await until([] { return Hand::find(FIELD) != nullptr; });
    }
    FreshHand hand(_app);
    std::string line = format("อยู่ไหนกัน %d", random_integer(100, 999));
    co_await hand.type(FIELD, line);
    co_await hand.press("ส่ง");
    co_await hand.see(": " + line);
    _feats["rooms"] += !hand.has_failed();
}

// As the master of a club, which it founds when it has none.
Task<> BusyPlayer::write_notice(World&) {
    const auto& club = _app.part<Club>();
    if (!club.joined()) {
        net().send({{"c", "clubNew"}, {"npc", 1}, {"name", format("ลม%d", random_integer(100, 999))}});
        co_await until([&club] { return club.joined(); });
    }
    FreshHand hand(_app);
    std::string notice = format("คืนนี้เจอกันที่ลาน %d", random_integer(100, 999));
    _app.hud_actions.open("MENU_GUILD_BUTTON");
    co_await hand.press("⚙ จัดการคลับ / สงคราม / พันธมิตร");
    co_await hand.press("club notice");
    _app.program.window().push(KeyPress{.key = Key::A, .control = true});
    _app.program.window().push(KeyPress{.key = Key::A, .pressed = false});
    _app.program.window().push(TypedText{notice});
    co_await frames(2);
    co_await hand.press("บันทึกประกาศ");
    _feats["notices"] += co_await until([&club, notice] { return text(club.club, "notice") == notice; });
}

}  // namespace velkor
