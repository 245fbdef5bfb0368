// What begins without the player's finger finds him ready, whatever he was about.
#include "../app/on_the_green.h"
#include "engine/base/byte_record.h"
#include "engine/base/text.h"
#include "hud/hud_actions.h"
#include "play/guide/guide.h"
#include "play/market/own_stall.h"
#include "play/trade/trade.h"
#include "world/movement.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// Lets the server begin duels, trades and countdowns, so that none of them passes through an order
// of the player. What is checked is how he is found afterwards: path, windows, stall and guide.
struct CalledAwayTest : OnTheGreen {
    Trade& trade = app.part<Trade>();

    void packet(std::string_view name, const Record& body) {
        // body is const, so t and name are laid over a copy. It reaches the dispatcher as a
        // record, without the way through JSON text.
        Record m = body;
        m["t"] = "sys";
        m["name"] = name;
        app.dispatcher.take(m);
        wait(0.05);
    }
    void count(uint32_t left) {
        // The number at offset 8 tells the messages of this name apart, 54 here and 22 where the
        // guide is stopped; offset 12 holds the count that is left.
        packet("NET_MSG_GCTRL_MATCHING_SYSTEM", {{"hex", to_hex(ByteRecord(16).u32(8, 54).u32(12, left).bytes())}});
    }
    void begin_duel() { tell(R"({"t":"conftStart","name":"ฝน","tar":8})"); }
    void begin_trade() { tell(R"({"t":"tradeFb","ans":0,"tar":9,"name":"ต้นกล้า"})"); }
};

TEST_F(CalledAwayTest, a_fight_finds_the_player_standing_and_nothing_covers_it) {
    const std::pair<const char*, std::function<void()>> fights[] = {
        {"duel", [this] { begin_duel(); }},
        {"match", [this] { count(3); }},
        {"war", [this] { packet("NET_MSG_CTF_START_2PLAYERS_FC", {{"hex", to_hex(ByteRecord(50).bytes())}}); }},
    };
    for (const auto& [name, begin] : fights) {
        SCOPED_TRACE(name);
        wait(2);  // since the last fight
        // Trade and walk are set up anew in each round, so that the fight has a window to close
        // and a path to cut. What was sent before begin() is taken out first, so the one
        // tradeCancel found afterwards is the fight's doing.
        begin_trade();
        EXPECT_TRUE(is_open("trade"));
        world.movement.walk_to({90, 0, 0});
        take_sent({"tradeCancel"});
        begin();
        EXPECT_THAT(world.movement.path(), IsEmpty());
        EXPECT_FALSE(app.winl.is_open());
        EXPECT_THAT(take_sent({"tradeCancel"}), ElementsAre(R"({"c":"tradeCancel"})"));
        // The server confirms the end of both. Without this the duel of the first round would
        // still be on in the second, and no trade opens over a duel.
        take(R"({"t":"tradeCancel","why":0})");
        take(R"({"t":"conftEnd","why":1})");
    }
    // The countdown clears the screen as it begins. Its later numbers must not, or the window
    // opened at 2 would be gone at 1.
    count(2);
    app.hud_actions.open("RANK");
    count(1);
    count(0);
    EXPECT_TRUE(app.winl.is_open()) << "what he opens himself during the countdown stays";
}

TEST_F(CalledAwayTest, nobody_is_led_out_of_where_he_is_taken) {
    constexpr uint32_t PLAYS = 2;
    ByteRecord plays(20);
    plays.u32(8, 22).u32(12, PLAYS).u32(16, 5);
    auto& guide = app.part<Guide>();
    // The first entry names std::pair, and the type of the braced second one is deduced from it.
    for (auto [name, body] : {std::pair("NET_MSG_GCTRL_MATCHING_SYSTEM", Record{{"hex", to_hex(plays.bytes())}}),
                              {"NET_MSG_PVE_ENTRANCE_STATE_FC", {{"mp", List{3, 5, 600, 1}}}}}) {
        // The goal is on the player's own map but 900 away, so he is still being led when the
        // packet comes.
        guide.lead_to({.label = "ทุ่ง", .places = {{app.own_character.map(), {{900, 0}}}}});
        EXPECT_TRUE(guide.leads());
        packet(name, body);
        EXPECT_FALSE(guide.leads()) << name;
        EXPECT_THAT(take_lines(), testing::Contains("[นำทาง] ถูกเรียกไปที่อื่น — หยุดนำทาง"));
    }
}

TEST_F(CalledAwayTest, no_trade_begins_over_a_duel) {
    begin_duel();
    // Drops whatever the duel has sent, so that the tradeCancel below can come from the refused
    // trade alone.
    sent.clear();
    begin_trade();
    EXPECT_FALSE(trade.is_open() || app.winl.is_open());
    EXPECT_THAT(take_sent({"tradeCancel"}), ElementsAre(R"({"c":"tradeCancel"})"));
    EXPECT_THAT(toast(), HasSubstr("กำลังประลองอยู่"));
    lose_line();
    begin_trade();
    EXPECT_TRUE(trade.is_open()) << "the duel has ended with the line";
}

TEST_F(CalledAwayTest, who_keeps_a_stall_closes_it_to_fight_and_to_ride) {
    for (const char* call :
         {R"({"t":"conftStart","name":"ฝน","tar":8})", R"({"t":"rideActive","on":true,"ids":[8,7]})"}) {
        take(R"({"t":"pmOpenFb","fb":1})");
        EXPECT_TRUE(world.movement.still);
        tell(call);
        // Closing is asked of the server, and after its pmCloseFb he is free to walk again.
        EXPECT_THAT(take_sent({"pmClose"}), ElementsAre(R"({"c":"pmClose"})"));
        take(R"({"t":"pmCloseFb"})");
        EXPECT_FALSE(world.movement.still);
    }
}

}  // namespace
}  // namespace velkor
