/*
 * Plays a client who deals with villagers: quests, trade and lockers. Each test puts a character
 * with a known bag before one villager, gets that villager's number and sends commands with it.
 * The answers are compared by the names of the messages and their order, where an empty string
 * means that nothing was said. Money and bag are then read from the stored character, so that a
 * message alone doesn't pass for the deed. The steps within a test build on each other and can't
 * be reordered.
 */
#include "in_world.h"

namespace gateway {
namespace {

// Prices of their own, so that those of the game may change.
bool has_prices = [] {
    // This runs while the globals of the program are set up, so the folder is registered before
    // the first test begins. The variable is there only to have the call made.
    resources().add_packaged(std::make_unique<PackagedFolder>(TEST_DATA "/practice"));
    return true;
}();

struct Villagers : InWorld {
    // Before somebody, who then has this number.
    int64_t stand_before(int kind, const Value& place, const List& items) {
        // The bag is replaced, not added to, and this happens before landing. A second call within
        // a test therefore starts with `items` alone.
        pack("lom", items);
        character("lom")["petOut"] = false;
        land(caller, "lom", place);
        return as_integer(villager(caller, {8, kind}));
    }
    int64_t money() { return integer(character("lom"), "money"); }
    std::string bag() { return write_json(character("lom")["bag"]); }
};

TEST_F(Villagers, quests_are_taken_followed_and_reported) {
    int64_t headman = stand_before(1, {5, 0, 120}, {});
    ASSERT_TRUE(caller.hears("questReset"));
    ASSERT_TRUE(caller.hears("questProg"));
    EXPECT_EQ(integer(caller.last, "qid"), 0) << "which sends everybody to the headman";
    // With `start` a quest is taken, without it reported. `place` is the answer chosen in the
    // talk.
    auto talk = [&](int64_t to, bool start, int place, int quest) {
        return answers(caller, {{"c", "questNpc"}, {"start", start}, {"npc", to}, {"talk", place}, {"qid", quest}});
    };
    // To greet him is a part of it; the reward comes for the report, by the right answer.
    EXPECT_EQ(answers(caller, {{"c", "npc"}, {"id", headman}, {"mid", 8}, {"sid", 1}}), "npcfb questFlag");
    // The same report with the wrong answer, 1 instead of 0, gets no message and leaves the quest
    // open for the next line.
    EXPECT_EQ(talk(headman, false, 1, 0), "");
    EXPECT_EQ(talk(headman, false, 0, 0), "questProg questComplete questEnd invadd invadd money skp exp");
    EXPECT_EQ(money(), 700);
    EXPECT_EQ(talk(headman, false, 0, 0), "") << "only once";

    // A letter that lies nowhere comes with the quest, and goes when one gives up.
    int64_t teacher = stand_before(8, {-70, 0, 90}, {});
    EXPECT_EQ(talk(teacher, true, 0, 0), "questStartFb");
    EXPECT_EQ(integer(said(caller, "questStartFb"), "fb"), 5) << "not again";
    EXPECT_EQ(talk(teacher, true, 1, 5), "invadd questStartFb questProg");
    // Asked once more, he only answers; there is no second invadd, so the letter can't be had
    // twice.
    EXPECT_EQ(talk(teacher, true, 1, 5), "questStartFb");
    EXPECT_EQ(answers(caller, {{"c", "questGiveup"}, {"qid", 5}}), "invdel questDel");

    // Things that are collected are taken away at the end.
    int64_t tailor = stand_before(3, {130, 0, -35}, {{{"x", 0}, {"y", 0}, {"id", {300, 1}}, {"n", 8}}});
    EXPECT_EQ(talk(tailor, true, 1, 1), "questStartFb questProg");
    // Skips the progress messages until one says that the quest is complete. It also ends when no
    // more are heard, and then the report below fails.
    while (caller.hears("questProg") && !truth(caller.last, "complete")) {
    }
    EXPECT_EQ(answers(caller, {{"c", "x42"}, {"op", "questDone"}, {"qid", 1}}),
              "invnum questComplete questEnd invadd money exp");
    // Six of the eight were taken. The pile remains, which is why the message is invnum and not
    // invdel.
    EXPECT_EQ(integer(at(character("lom")["bag"], size_t(0)), "n"), 2);
}

TEST_F(Villagers, they_buy_and_sell_for_the_right_money) {
    character("lom")["money"] = 200;
    int64_t herbalist = stand_before(4, {85, 0, -130}, {{{"x", 2}, {"y", 0}, {"id", {300, 2}}, {"n", 10}}});
    auto buy = [&](int page, int x, int y, int64_t n) {
        return answers(caller, {{"c", "buy"}, {"id", herbalist}, {"page", page}, {"x", x}, {"y", y}, {"n", n}});
    };
    // Five at 10 each: 200 - 50 = 150.
    EXPECT_EQ(buy(0, 0, 0, 5), "money invadd");
    EXPECT_EQ(money(), 150);
    // The fraction is dropped from the price of one, before it is multiplied: 10 * 12 = 120 leaves
    // 30, while 10 * 12.6 = 126 would leave 24.
    EXPECT_EQ(buy(0, 1, 0, 10), "money invadd") << "taxed: 12.6, without its fraction";
    EXPECT_EQ(money(), 30);
    // With 30 left, four at 10 are too dear, and a negative number must not pay out money. The
    // others name other cells and pages. A refusal is silent.
    for (const auto& [page, x, y, n] :
         {std::array{0, 0, 0, 4}, {0, 0, 0, -4}, {0, 5, 5, 1}, {7, 0, 0, 1}, {1, 2, 1, 1}}) {
        EXPECT_EQ(buy(page, x, y, n), "") << page << x << y << n;
    }
    // The whole pile goes for 28, so the same cell has nothing to sell the second time.
    EXPECT_EQ(answers(caller, {{"c", "sell"}, {"id", herbalist}, {"x", 2}, {"y", 0}}), "invdel money x45");
    EXPECT_EQ(money(), 30 + 28);
    EXPECT_EQ(answers(caller, {{"c", "sell"}, {"id", herbalist}, {"x", 2}, {"y", 0}}), "");
}

TEST_F(Villagers, lockers_keep_things_and_money) {
    character("lom")["money"] = 100;
    int64_t keeper = stand_before(10, {-145, 0, 45}, {{{"x", 0}, {"y", 0}, {"id", {1, 18}}, {"n", 8}}});
    EXPECT_EQ(answers(caller, {{"c", "npcBasic"}, {"action", 0}, {"npc", keeper}, {"talk", 0}}), "npcBasicFb");
    EXPECT_EQ(integer(said(caller, "npcBasicFb"), "fb"), 1);
    // `x` is the cell where the thing goes and `hx` the one it comes from. Which of them is in the
    // bag and which in the locker depends on `in`.
    auto move = [&](bool in, int ch, int x, int hx) {
        return answers(caller, {{"c", "storageMove"},
                                {"toStorage", in},
                                {"ch", ch},
                                {"npc", keeper},
                                {"x", x},
                                {"y", 0},
                                {"hx", hx},
                                {"hy", 0}});
    };
    EXPECT_EQ(move(true, 4, 3, 0), "invdel storageItem");
    // The bag is empty by now, and cell 2 of the locker, asked for next, holds nothing either.
    EXPECT_EQ(move(true, 5, 3, 0), "");
    EXPECT_EQ(move(false, 4, 1, 2), "");
    Value split{{"c", "x42"}, {"op", "lockerSplit"}, {"ch", 4}, {"npc", keeper}, {"x", 3}, {"y", 0}, {"n", 3}};
    // Eight become five and three. The three land in cell 0 of the locker, from where the next
    // move takes them to cell 1 of the bag.
    EXPECT_EQ(answers(caller, split), "storageNum storageItem");
    EXPECT_EQ(move(false, 4, 1, 0), "storageDel invadd");
    EXPECT_EQ(bag(), R"([{"id":[1,18],"n":3,"x":1,"y":0}])");
    auto money_moves = [&](bool in, int64_t amount) {
        return answers(caller, {{"c", "storageMoney"}, {"save", in}, {"npc", keeper}, {"amount", amount}});
    };
    // One more than he has, and below one more than lies in the locker: neither may go through,
    // not even in part.
    EXPECT_EQ(money_moves(true, 101), "");
    EXPECT_EQ(money_moves(true, 60), "storageMoney money");
    EXPECT_EQ(money_moves(false, 61), "");

    // It is all there after a break, and nobody opens it from afar.
    stand_before(10, {-145, 0, 45}, {});
    // Landing anew may give the keeper another number, so it is read again from the message that
    // was heard last.
    keeper = integer(caller.last, "gid");
    EXPECT_EQ(answers(caller, {{"c", "storageOpen"}, {"ch", 4}, {"npc", keeper}}), "storage storageItem");
    EXPECT_EQ(integer(said(caller, "storage"), "money"), 60);
    EXPECT_EQ(answers(caller, {{"c", "storageOpen"}, {"ch", 4}, {"npc", -1}}), "");
}

}  // namespace
}  // namespace gateway
