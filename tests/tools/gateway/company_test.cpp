#include "in_world.h"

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

    open_trade();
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
    EXPECT_EQ(write_json(at(said(caller, "friends"), "list")), R"([{"name":"สายฝน","flag":-1,"online":false}])");
    answers(caller, {{"c", "friendDel"}, {"name", "สายฝน"}});
    EXPECT_EQ(integer(said(caller, "friendDelFb"), "fb"), 1);
    answers(caller, {{"c", "friendDel"}, {"name", "สายฝน"}});
    EXPECT_EQ(integer(said(caller, "friendDelFb"), "fb"), 0);
}

}  // namespace
}  // namespace gateway
