// What the busy player does in matches and dungeons, and how it is led over several maps.
#include "core/current_world.h"
#include "core/party.h"
#include "engine/base/text.h"
#include "engine/net/http_request.h"
#include "harness/fresh_hand.h"
#include "harness/players/busy_player.h"
#include "hud/hud_actions.h"
#include "play/events/match/matches.h"
#include "play/guide/guide.h"
#include "service/net.h"
#include "service/service.h"
#include "windows/win_layer.h"
#include "world/actors.h"
#include "world/combat.h"
#include "world/targeting.h"
#include "world/world.h"

namespace velkor {
namespace {

constexpr int64_t FLAG_MATCH_ID = 1;
constexpr int64_t FLAG_FIELD = 190, DUNGEON = 233;
constexpr Id VILLAGE{1, 0}, PLANT{222, 0};

int64_t map_number(const World& world) { return integer(world.tables.map_info, "mid"); }

// Or takes it to its next part: the practice server's own timetable is too slow.
Task<> go_on_with(std::string event) {
    HttpRequest request;
    co_await request.get(game_address("/practice/event?name=" + event));
}

}  // namespace

// The worlds in which they end are left at once, and deeds with them.
void BusyPlayer::count_events(const Value& m) {
    constexpr int64_t RESULT_IS_WHOLE = 15;
    if (truth(m, "replay")) {
        return;
    }
    _feats["dungeons"] += text(m, "name") == "NET_MSG_PVE_STAGE_RESULT_FC";
    _feats["matches"] += text(m, "name") == "NET_MSG_GCTRL_INSTANCE_CONTENTS_MSGPACK" &&
                         as_integer(at(at(m, "mp"), size_t(0))) == RESULT_IS_WHOLE;
}

// ---- a match

Task<> BusyPlayer::join_match(World&) {
    constexpr double TO_BE_FETCHED = 15;
    const auto& matches = _app.part<Matches>();
    auto is_open = [&matches] {
        const Match* match = matches.find(FLAG_MATCH_ID);
        return match && match->state == Match::OPEN;
    };
    _app.hud_actions.open("COMP");
    FreshHand hand(_app);
    co_await hand.press("🚩 ชิงธง");
    if (!co_await until(is_open, 3)) {
        co_await go_on_with("flag");
    }
    if (!co_await until(is_open)) {
        co_return;  // another one was ending
    }
    co_await frames(2);
    if (matches.own_state(FLAG_MATCH_ID) == Matches::OUT) {
        co_await hand.press("สมัครเข้าร่วม");
    }
    if (!co_await until([&matches] { return matches.own_state(FLAG_MATCH_ID) == Matches::REGISTERED; })) {
        co_return;
    }
    co_await go_on_with("flag");
    FreshHand ready(_app);
    ready.patience = TO_BE_FETCHED;
    co_await ready.press("✓ พร้อม เข้าสนาม");
    co_await seconds(TO_BE_FETCHED);
}

// Until its result is there, and then home.
Task<> BusyPlayer::end_match(World& world) {
    constexpr double TO_COUNT = 6, TO_LEAVE = 8;
    constexpr int TRIES = 6;
    if (map_number(world) != FLAG_FIELD) {
        co_return;
    }
    auto has_result = [this] { return _app.winl.cur() && _app.winl.cur()->name() == "evres"; };
    for (int i = 0; i < TRIES && !co_await until(has_result, TO_COUNT); ++i) {
        co_await go_on_with("flag");
    }
    FreshHand hand(_app);
    co_await hand.press("ออกจากสนาม");
    co_await seconds(TO_LEAVE);
}

// ---- a dungeon

// Somebody asks it into a party, and then all are asked whether they come along.
Task<> BusyPlayer::enter_dungeon(World&) {
    constexpr double TO_FIND_COMPANY = 30, TO_BE_FETCHED = 10;
    _wants_company = true;
    co_await go_on_with("dungeon");
    FreshHand hand(_app);
    hand.patience = TO_FIND_COMPANY;
    if (!_app.party.joined()) {
        co_await hand.press("ตกลง");
    }
    co_await hand.press("เข้าดันเจี้ยน");
    co_await seconds(TO_BE_FETCHED);
}

Task<> BusyPlayer::clear_dungeon(World& world) {
    constexpr double LONGEST = 300, A_BLOW = 0.5;
    if (map_number(world) != DUNGEON) {
        co_return;
    }
    for (double end = now() + LONGEST; now() < end && !world.actors.dead(); co_await seconds(A_BLOW)) {
        if (!world.targeting.auto_attack) {
            world.combat.target_nearest();
        }
    }
}

// ---- a way over three maps

// To the power plant, and home from there. Each map is a deed of its own.
Task<> BusyPlayer::be_led(World& world) {
    constexpr double LONGEST = 120;
    auto& guide = _app.part<Guide>();
    int64_t here = map_number(world);
    if (here == FLAG_FIELD || here == DUNGEON) {
        co_return;
    }
    if (!guide.leads()) {
        bool goes_home = here == PLANT.main;
        Id map = goes_home ? VILLAGE : PLANT;
        guide.lead_to({.label = "ที่นัดพบ", .places = {{map, {{0, goes_home ? 90.f : -470.f}}}}, .near = 40});
    }
    co_await until([&guide] { return !guide.leads(); }, LONGEST);
}

}  // namespace velkor
