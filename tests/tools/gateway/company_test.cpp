#include "in_world.h"

#include "engine/base/bytes.h"
#include "gateway/world/world.h"

namespace gateway {
namespace {

struct Company : InWorld {
    Caller other{gateway};
    int64_t me = gaea_of(character("lom")), friendly = gaea_of(character("fon"));

    static Value item(int x, const Value& id, int n) { return {{"x", x}, {"y", 0}, {"id", id}, {"n", n}}; }
    void meet(const List& mine, const List& theirs) {
        pack("lom", mine);
        pack("fon", theirs);
        land(caller, "lom", {-700, 0, 120});  // where nobody else goes
        land(other, "fon", {-695, 0, 120});
    }
    std::string bag(const char* account) { return write_json(character(account)["bag"]); }
    int64_t money(const char* account) { return integer(character(account), "money"); }
    void open_trade() {
        caller.say({{"c", "tradeReq"}, {"id", friendly}});
        ASSERT_TRUE(other.hears("tradeAsk"));
        other.say({{"c", "tradeAns"}, {"ok", true}});
        ASSERT_TRUE(other.hears("tradeFb"));
        EXPECT_EQ(integer(other.last, "tar"), me);
        ASSERT_TRUE(caller.hears("tradeFb"));
    }
};

TEST_F(Company, a_trade_changes_hands_only_when_both_saw_it) {
    meet({item(0, {1, 18}, 5), item(1, {0, 1}, 1)}, {item(0, {300, 1}, 9)});
    open_trade();
    EXPECT_EQ(answers(caller, {{"c", "tradePut"}, {"x", 0}, {"y", 0}, {"ix", 0}, {"iy", 0}}), "tradeItem");
    EXPECT_EQ(answers(caller, {{"c", "tradePut"}, {"x", 1}, {"y", 0}, {"ix", 0}, {"iy", 0}}), "") << "twice the same";
    EXPECT_EQ(answers(caller, {{"c", "tradePut"}, {"x", 1}, {"y", 2}, {"ix", 1}, {"iy", 0}}), "");
    EXPECT_EQ(answers(caller, {{"c", "tradeMoney"}, {"v", 501}}), "");
    EXPECT_EQ(answers(caller, {{"c", "tradeMoney"}, {"v", 200}}), "tradeMoney");
    EXPECT_EQ(answers(other, {{"c", "tradePut"}, {"x", 5}, {"y", 1}, {"ix", 0}, {"iy", 0}}), "tradeItem");
    EXPECT_EQ(answers(caller, {{"c", "tradeAgree"}}), "") << "nothing is locked";
    answers(caller, {{"c", "tradeLock"}});
    EXPECT_EQ(answers(caller, {{"c", "tradeTake"}, {"x", 0}, {"y", 0}}), "");
    answers(other, {{"c", "tradeLock"}});
    answers(caller, {{"c", "tradeAgree"}});
    EXPECT_EQ(integer(said(caller, "tradeAgree"), "fb"), 2) << "too soon";
    wait(2.1);
    answers(caller, {{"c", "tradeAgree"}});
    EXPECT_EQ(answers(other, {{"c", "tradeAgree"}}), "tradeAgree invdel invadd money tradeDone");
    EXPECT_EQ(bag("lom"), R"([{"x":1,"y":0,"id":[0,1],"n":1},{"id":[300,1],"n":9,"x":0,"y":0}])");
    EXPECT_EQ(bag("fon"), R"([{"id":[1,18],"n":5,"x":0,"y":0}])");
    EXPECT_EQ(money("lom"), 300);
    EXPECT_EQ(money("fon"), 700);
}

TEST_F(Company, words_reach_those_for_whom_they_are) {
    constexpr int NEAR = 2, WHISPER = 3, PARTY = 4, CLUB = 6, AREA = 8;
    meet({}, {});
    Caller third(gateway);
    land(third, "dao", {-690, 0, 120});
    auto heard = [&](int kind) {
        other.heard.clear();
        third.heard.clear();
        answers(caller, {{"c", "chat"}, {"type", kind}, {"text", "ได้ยินไหม"}, {"to", "ดาวเหนือ"}});
        wait(0.05);
        return std::string(said(other, "chat").is_null() ? "" : "fon ") + (said(third, "chat").is_null() ? "" : "dao");
    };
    EXPECT_EQ(heard(NEAR), "fon dao");
    EXPECT_EQ(heard(AREA), "fon dao");
    EXPECT_EQ(heard(WHISPER), "dao");
    EXPECT_EQ(heard(PARTY), "") << "he is in none";
    EXPECT_EQ(heard(CLUB), "");
    caller.say({{"c", "partyInvite"}, {"cha", character("fon")["id"]}, {"opt", {1, 1, 1}}});
    ASSERT_TRUE(other.hears("partyInvite"));
    other.answer({{"c", "partyAnswer"}, {"ans", 0}, {"inv", other.last}}, "party");
    EXPECT_EQ(heard(PARTY), "fon ");

    land(third, "dao", {-690, 0, 120}, 2);
    EXPECT_EQ(heard(AREA), "fon ") << "the other is on another channel";
    EXPECT_EQ(heard(WHISPER), "dao");
    third.answer({{"c", "friendBlock"}, {"name", "ลมหนาว"}}, "friendBlockFb");
    EXPECT_EQ(heard(WHISPER), "") << "he wants to hear nothing from him";
}

TEST_F(Company, a_trade_ends_when_one_leaves_or_spent_what_he_offered) {
    meet({item(0, {1, 18}, 1)}, {});
    open_trade();
    answers(caller, {{"c", "tradePut"}, {"x", 0}, {"y", 0}, {"ix", 0}, {"iy", 0}});
    answers(caller, {{"c", "tradeLock"}});
    answers(other, {{"c", "tradeLock"}});
    answers(caller, {{"c", "garbage"}, {"x", 0}, {"y", 0}});
    wait(2.1);
    answers(caller, {{"c", "tradeAgree"}});
    other.say({{"c", "tradeAgree"}});
    ASSERT_TRUE(other.hears("tradeCancel"));
    EXPECT_EQ(bag("fon"), "[]");

    for (float x : {-400.f, -700.f}) {
        gateway.world().hero("ลมหนาว")->jump({-700, 0, 120});  // or it may end before he is back
        open_trade();
        gateway.world().hero("ลมหนาว")->jump({x, 0, 120});
        answers(caller, {{"c", "tradeMoney"}, {"v", 1}});
        wait(0.5);
        EXPECT_EQ(said(other, "tradeCancel").is_null(), x < -600) << "nobody reaches that far";
    }
    gateway.player("fon")->line.close(1011);
    ASSERT_TRUE(caller.hears("tradeCancel"));
    EXPECT_EQ(integer(caller.last, "why"), 1);
}

TEST_F(Company, friends_are_asked_told_of_and_forgotten) {
    meet({}, {});
    caller.say({{"c", "friendAdd"}, {"name", "สายฝน"}});
    ASSERT_TRUE(other.hears("friendLure"));
    other.say({{"c", "friendAnswer"}, {"ok", true}, {"name", at(other.last, "name")}});
    ASSERT_TRUE(caller.hears("friendAddFb"));
    other.say({{"c", "logout"}});
    gateway.player("fon")->line.close(1000);
    ASSERT_TRUE(caller.hears("friendState"));
    while (truth(caller.last, "online") && caller.hears("friendState")) {
    }
    EXPECT_FALSE(truth(caller.last, "online"));

    EXPECT_EQ(answers(caller, {{"c", "friendBlock"}, {"name", "สายฝน"}}), "friendBlockFb");
    answers(caller, {{"c", "friendList"}});
    EXPECT_EQ(write_json(at(said(caller, "friends"), "list")),
              R"([{"name":"สายฝน","flag":-1,"online":false,"db":3,"lv":3}])");
    answers(caller, {{"c", "friendDel"}, {"name", "สายฝน"}});
    EXPECT_EQ(integer(said(caller, "friendDelFb"), "fb"), 1);
    answers(caller, {{"c", "friendDel"}, {"name", "สายฝน"}});
    EXPECT_EQ(integer(said(caller, "friendDelFb"), "fb"), 0);
}

TEST_F(Company, who_is_blocked_asks_nobody_unless_he_is_pushy) {
    meet({}, {});
    answers(other, {{"c", "clubNew"}, {"name", "ฟ้าใส"}});
    gateway.world().hero("สายฝน")->set_riding(true);
    answers(caller, {{"c", "friendBlock"}, {"name", "สายฝน"}});
    const Value character_of_mine = character("lom")["id"];
    auto heard = [&](const Value& command) {
        caller.heard.clear();
        answers(other, command);
        wait(0.05);
        return std::ranges::any_of(caller.heard, [](const Value& m) {
            std::string_view type = text(m, "t");
            return type.ends_with("Ask") || type.ends_with("Invite") || type.ends_with("Lure") || type == "x43";
        });
    };
    for (double pushy : {0., 1.}) {
        gateway.player("fon")->line.trouble.pushy = pushy;
        for (const Value& command :
             std::initializer_list<Value>{{{"c", "friendAdd"}, {"name", "ลมหนาว"}},
                                          {{"c", "partyInvite"}, {"cha", character_of_mine}, {"opt", {1, 1, 1}}},
                                          {{"c", "tradeReq"}, {"id", me}},
                                          {{"c", "clubInvite"}, {"id", me}},
                                          {{"c", "x42"}, {"op", "rideInvite"}, {"id", me}},
                                          {{"c", "x43"}, {"op", "gcInvite"}, {"db", character_of_mine}}}) {
            EXPECT_EQ(heard(command), pushy > 0) << write_json(command);
        }
    }
}

TEST_F(Company, a_club_is_founded_joined_and_left) {
    meet({}, {});
    EXPECT_EQ(answers(caller, {{"c", "clubNew"}, {"name", "ลมทอง"}}), "clubNewFb");
    EXPECT_EQ(integer(said(caller, "clubNewFb"), "fb"), 10) << "that of the fellows";
    const std::string its_ways = " x43 x43 x43 x43 x43 x43 x43";  // five grades are among them
    EXPECT_EQ(answers(caller, {{"c", "clubNew"}, {"name", "ว่าวดาว"}}),
              "clubNewFb clubMembers club clubMembers" + its_ways);
    EXPECT_EQ(answers(caller, {{"c", "clubLeave"}}), "clubLeaveFb") << "masters stay";
    caller.say({{"c", "clubInvite"}, {"id", friendly}, {"name", "สายฝน"}});
    ASSERT_TRUE(other.hears("clubAsk"));
    EXPECT_EQ(answers(other, {{"c", "clubAnswer"}, {"ok", true}}), "clubMembers club clubMembers" + its_ways);
    EXPECT_EQ(list(said(other, "clubMembers"), "list").size(), 2u);

    answers(caller, {{"c", "cstOpen"}});
    int64_t money = integer(said(caller, "cstMoney"), "money");
    EXPECT_EQ(answers(caller, {{"c", "cstDraw"}, {"amount", money + 1}}), "");
    EXPECT_EQ(answers(caller, {{"c", "cstTake"}, {"ch", 0}, {"x", 0}, {"y", 0}, {"ix", 2}, {"iy", 1}}),
              "cstDel invadd");
    EXPECT_EQ(answers(caller, {{"c", "cstTake"}, {"ch", 0}, {"x", 0}, {"y", 0}, {"ix", 3}, {"iy", 1}}), "");

    EXPECT_EQ(answers(other, {{"c", "clubKick"}, {"cha", character("lom")["id"]}}), "clubDelFb");
    EXPECT_EQ(integer(said(other, "clubDelFb"), "fb"), 0);
    EXPECT_EQ(answers(caller, {{"c", "clubKick"}, {"cha", character("fon")["id"]}}), "clubDelFb x43");
    ASSERT_TRUE(other.hears("clubDel"));

    answers(caller, {{"c", "clubInvite"}, {"id", friendly}, {"name", "สายฝน"}});
    answers(other, {{"c", "clubAnswer"}, {"ok", true}});
    gateway.player("fon")->line.close(1000);
    while (caller.hears("x43") && text(caller.last, "k") != "chaOff") {
    }
    EXPECT_EQ(text(caller.last, "k"), "chaOff") << "he left the game, but not the club";
}

TEST_F(Company, clubs_have_marks_wars_and_allies) {
    meet({}, {});
    answers(caller, {{"c", "clubNew"}, {"name", "ว่าวดาว"}});
    answers(other, {{"c", "clubNew"}, {"name", "ฟ้าใส"}});
    auto code = [&](Caller& player, Record command) {
        command["c"] = "x43";
        answers(player, command);
        return integer(said(player, "x43"), "fb", -1);
    };
    std::string mark = to_base64(std::string(704, 'x'));
    EXPECT_EQ(code(caller, {{"op", "mark"}, {"argb", "eHg="}}), 0);
    answers(caller, {{"c", "x43"}, {"op", "mark"}, {"argb", mark}});
    EXPECT_EQ(integer(said(caller, "club"), "markVer"), 1);
    EXPECT_EQ(code(caller, {{"op", "mark"}, {"argb", mark}}), 2) << "too soon";
    answers(other, {{"c", "clubMark"}, {"id", 2}});
    EXPECT_EQ(text(said(other, "clubMark"), "argb"), mark);

    const Value &me_there = character("lom")["id"], &other_there = character("fon")["id"];
    EXPECT_EQ(code(caller, {{"op", "battle"}, {"db", other_there}, {"min", 0}}), 18);
    EXPECT_EQ(code(caller, {{"op", "battle"}, {"db", me_there}, {"min", 30}}), 3);
    answers(caller, {{"c", "x43"}, {"op", "battle"}, {"db", other_there}, {"min", 30}});
    ASSERT_TRUE(other.hears("x43"));
    EXPECT_EQ(text(other.last, "k"), "battleAsk");
    EXPECT_EQ(code(other, {{"op", "sub"}, {"club", 2}}), 4) << "it didn't begin yet";
    answers(caller, {{"c", "x43"}, {"op", "allyReq"}, {"db", other_there}});
    answers(other, {{"c", "x43"}, {"op", "allyAns"}, {"req", me_there}, {"ok", true}});
    EXPECT_EQ(text(said(other, "x43"), "k"), "allyAdd");
    EXPECT_EQ(code(other, {{"op", "allyDis"}}), 3) << "the other one leads";
    EXPECT_EQ(code(caller, {{"op", "battle"}, {"db", other_there}, {"min", 30}}), 12) << "not against friends";
    answers(other, {{"c", "x43"}, {"op", "dis"}});
    while (caller.hears("x43") && text(caller.last, "k") != "allyDel") {
    }
    EXPECT_EQ(text(caller.last, "k"), "allyDel") << "a club that is gone is nobody's ally";
}

TEST_F(Company, stalls_sell_what_they_have) {
    meet({item(0, {300, 1}, 9), item(1, {1, 18}, 1)}, {});
    answers(caller, {{"c", "pmTitle"}, {"text", "ปุยนุ่นถูกๆ"}});
    auto reg = [&](int x, int64_t price, int n) {
        answers(caller, {{"c", "pmReg"}, {"x", x}, {"y", 0}, {"price", price}, {"num", n}});
        return integer(said(caller, "pmReg"), "fb");
    };
    EXPECT_EQ(reg(0, 50, 10), 0) << "more than there are";
    EXPECT_EQ(reg(0, 50, 8), 1);
    EXPECT_EQ(reg(0, 50, 1), 3);
    EXPECT_EQ(reg(1, 5'000'000'000, 1), 5);
    answers(caller, {{"c", "pmOpen"}, {"x", 1}, {"y", 0}});
    EXPECT_EQ(integer(said(caller, "pmOpenFb"), "fb"), 4) << "a potion is no shop card";

    character("lom")["bag"].as_array().push_back(item(2, {200, 21}, 1));
    EXPECT_EQ(answers(caller, {{"c", "pmOpen"}, {"x", 2}, {"y", 0}}), "pmOpenFb pmOpenBrd");
    ASSERT_TRUE(other.hears("pmOpenBrd"));
    EXPECT_EQ(answers(other, {{"c", "pmInfo"}, {"id", me}}), "pmItem");
    gateway.player("lom")->line.close(1011);
    ASSERT_TRUE(other.hears("pmCloseBrd"));

    // Of those who play by themselves nobody needs a card.
    Caller guest(gateway);
    land(guest, "dao", {-90, 0, -60});
    ASSERT_TRUE(guest.hears("pmOpenBrd"));
    Value keeper = at(guest.last, "gaea");
    EXPECT_TRUE(answers(guest, {{"c", "pmInfo"}, {"id", keeper}}).starts_with("pmItem pmItem pmItem pmItem"));
    auto buy = [&](int slot, int n) {
        answers(guest, {{"c", "pmBuy"}, {"id", keeper}, {"sx", slot}, {"sy", 0}, {"num", n}});
        return integer(said(guest, "pmBuyFb"), "fb");
    };
    EXPECT_EQ(buy(2, 7), 2);
    EXPECT_EQ(buy(5, 1), 3);
    EXPECT_EQ(buy(2, 6), 1);
    EXPECT_EQ(buy(2, 1), 4);
    EXPECT_EQ(money("dao"), 500 - 54);
    EXPECT_EQ(buy(9, 1), 0);
    EXPECT_EQ(integer(said(guest, "pmBuyFb"), "gaea"), as_integer(keeper));
}

TEST_F(Company, those_who_play_by_themselves_deal_with_players) {
    pack("lom", {item(0, {300, 8}, 2), item(1, {200, 21}, 1)});
    land(caller, "lom", {35, 0, -45});
    while (caller.hears("pc") && text(caller.last, "name") != "ต้นกล้า") {
    }
    Value fellow = at(caller.last, "gaea");
    caller.answer({{"c", "chat"}, {"type", 2}, {"text", "อยากเข้าคลับ"}}, "clubAsk");
    caller.answer({{"c", "clubAnswer"}, {"ok", true}}, "club");
    EXPECT_EQ(text(caller.last, "name"), "ลมทอง");

    caller.answer({{"c", "tradeReq"}, {"id", fellow}}, "tradeFb");
    ASSERT_TRUE(caller.hears("tradeItem"));
    caller.say({{"c", "tradeLock"}});
    while (caller.hears("tradeLock") && !same(at(caller.last, "gaea"), fellow)) {
    }
    wait(1.5);
    caller.answer({{"c", "tradeAgree"}}, "tradeDone");
    EXPECT_EQ(list(character("lom"), "bag").size(), 3u);

    // Wherever it opens.
    gateway.world().hero(text(character("lom"), "name"))->jump({-250, 0, -45});
    caller.answer({{"c", "pmTitle"}, {"text", "ราก"}}, "pmTitle");
    caller.answer({{"c", "pmReg"}, {"x", 2}, {"y", 0}, {"price", 900}, {"num", 1}}, "pmReg");
    caller.answer({{"c", "pmReg"}, {"x", 0}, {"y", 0}, {"price", 600}, {"num", 2}}, "pmReg");
    caller.answer({{"c", "pmOpen"}, {"x", 1}, {"y", 0}}, "pmOpenFb");
    ASSERT_TRUE(caller.hears("pmBuyFb"));
    EXPECT_EQ((money("lom") - 500) % 600, 0) << "nobody pays 900 for a potion";
    caller.answer({{"c", "pmClose"}}, "pmCloseFb");

    character("lom")["kept"].as_object()["postBox"] = true;
    answers(caller, {{"c", "postSend"}, {"to", "น้ำค้าง"}, {"title", "หวัดดี"}, {"text", "ว่างไหม"}, {"money", 0}});
    ASSERT_TRUE(caller.hears("postNew"));
    answers(caller, {{"c", "postGet"}});
    EXPECT_EQ(text(at(said(caller, "postData"), "post"), "fromName"), "น้ำค้าง");
}

TEST_F(Company, who_is_between_two_maps_misses_nothing) {
    meet({item(0, {200, 14}, 1)}, {});
    caller.say({{"c", "partyInvite"}, {"cha", character("fon")["id"]}, {"opt", {5, 1, 1}}});
    ASSERT_TRUE(other.hears("partyInvite"));
    other.answer({{"c", "partyAnswer"}, {"ans", 0}, {"inv", other.last}}, "party");
    World& world = gateway.world();
    const Value forest{2, 0};
    world.send_to(*world.hero(text(character("fon"), "name")), forest, {0, 0, -800});
    EXPECT_TRUE(world.hero(text(character("lom"), "name"))->shares_find({{"id", {1, 18}}, {"n", 1}}));
    other.heard.clear();
    other.answer({{"c", "landin"}}, "x45");
    EXPECT_EQ(text(other.last, "k"), "tenderAdd");

    answers(caller, {{"c", "x42"}, {"op", "loud"}, {"x", 0}, {"y", 0}, {"text", "ได้ยินไหม"}});
    ASSERT_TRUE(other.hears("chat")) << "a loudspeaker reaches every map";
    EXPECT_EQ(text(other.last, "text"), "ได้ยินไหม");
}

TEST_F(Company, those_who_play_by_themselves_are_free_when_no_player_is_left) {
    land(caller, "lom", {35, 0, -45});
    auto join_in = [this](int64_t fellow) {
        caller.say({{"c", "partyInvite"}, {"cha", fellow}, {"opt", {1, 1, 1}}});
        return caller.hears("partyAdd");
    };
    for (int i = 0; i < 2; ++i) {
        ASSERT_TRUE(join_in(900001) && join_in(900002)) << "for the " << (i == 0 ? "first" : "second") << " time";
        caller.answer({{"c", "partyLeave"}, {"gaea", gaea_of(character("lom"))}}, "partyDel");
    }
    caller.answer({{"c", "partyLeave"}, {"gaea", gaea_of(character("lom"))}}, "partyError");
}

TEST_F(Company, what_somebody_links_is_shown_to_those_who_hear_him) {
    meet({item(2, {1, 18}, 5)}, {});
    character("lom")["puton"] = {{"5", {0, 14}}};
    List links{{1, 0, 3, 2, 0}, {2, 3, 6, 5, 0}, {1, 0, 3, 4, 0}, {9}};
    caller.say({{"c", "chat"}, {"type", 2}, {"text", "<A><B>"}, {"links", links}});
    ASSERT_TRUE(other.hears("chat"));
    const List& heard = list(other.last, "links");
    ASSERT_EQ(heard.size(), 2) << write_json(other.last);
    EXPECT_EQ(write_json(at(at(heard[0], "item"), "id")), "[1,18]");
    EXPECT_EQ(write_json(at(at(heard[1], "item"), "id")), "[0,14]");
    EXPECT_EQ(integer(heard[1], "s"), 3);
}

}  // namespace
}  // namespace gateway
