#include "in_world.h"

#include "gateway/world/world.h"

namespace gateway {
namespace {

struct Cards : InWorld {
    static Value item(int x, const Value& id, int n = 1) { return {{"x", x}, {"y", 0}, {"id", id}, {"n", n}}; }
    void stand_with(const List& items, const Value& place = {-700, 0, 120}) {
        pack("lom", items);
        character("lom")["money"] = 10'000;
        land(caller, "lom", place);
    }
    Value bag_cell(int x) {
        for (const Value& one : list(character("lom"), "bag")) {
            if (integer(one, "x") == x && integer(one, "y") == 0) {
                return one;
            }
        }
        return nullptr;
    }
    struct Case {
        Value command;
        std::string_view answers;
    };
    void expect(std::initializer_list<Case> cases) {
        for (const Case& c : cases) {
            EXPECT_EQ(answers(caller, c.command), c.answers) << write_json(c.command);
        }
    }
};

TEST_F(Cards, pets_eat_learn_and_change) {
    stand_with({item(0, {142, 3}), item(1, {142, 114}, 3), item(2, {143, 1}), item(3, {200, 59}), item(4, {200, 38}),
                item(5, {200, 40})});
    const Value nothing = nullptr;
    expect({{{{"c", "petFood"}, {"cx", 0}, {"cy", 0}, {"type", 0}, {"x", 1}, {"y", 0}}, "invnum petFoodFb"}});
    EXPECT_EQ(integer(said(caller, "petFoodFb"), "full"), 320 + 200) << "the banana's text says 20%";
    expect({{{{"c", "petFood"}, {"cx", 0}, {"cy", 0}, {"type", 0}, {"x", 2}, {"y", 0}}, "petFoodFb"},
            {{{"c", "petEquip"}, {"suit", 9 + 256}, {"x", 2}, {"y", 0}}, "invdel petSlot"},
            {{{"c", "petUnequip"}, {"suit", 9 + 256}, {"x", 0}, {"y", 0}}, "invadd petSlot"},
            {{{"c", "petSkill"}, {"slot", 1}, {"mid", 26}, {"sid", 6}}, "petSkFb"},
            {{{"c", "x44"}, {"op", "petDual"}, {"x", 3}, {"y", 0}}, "invdel x44"},
            {{{"c", "petSkill"}, {"slot", 1}, {"mid", 26}, {"sid", 6}}, "petFact"},
            {{{"c", "petSkill"}, {"slot", 1}, {"mid", nothing}, {"sid", nothing}}, "petFactOff"},
            {{{"c", "x44"}, {"op", "petStyle"}, {"style", 0}, {"x", 4}, {"y", 0}}, "x44"},
            {{{"c", "x44"}, {"op", "petColor"}, {"color", 992}, {"x", 4}, {"y", 0}}, "invdel x44"},
            {{{"c", "petLearn"}, {"x", 5}, {"y", 0}}, "invdel petLearnFb petMe"},
            {{{"c", "petUnuse"}, {"guid", 1}}, "petGone"},
            {{{"c", "petUse"}, {"x", 1}, {"y", 0}}, "petFail"},
            {{{"c", "petUse"}, {"x", 0}, {"y", 0}}, "petMe"}});
    EXPECT_EQ(integer(said(caller, "petMe"), "color"), 992) << "as it was before";
}

TEST_F(Cards, presents_keep_what_was_wrapped) {
    stand_with({item(0, {200, 81}), item(1, {51, 4}), item(2, {200, 94}), item(3, {200, 46}), item(4, {1, 1})});
    auto lay = [](std::string_view op, int card, int piece) {
        return Value{{"c", "x44"}, {"op", op}, {"x", piece}, {"y", 0}, {"hx", card}, {"hy", 0}};
    };
    expect({{lay("tlGrind", 2, 4), "x44"},
            {lay("tlGrind", 2, 1), "itemUpd invdel x44"},
            {lay("battery", 3, 1), "x44"},
            {lay("battery", 3, 4), "invdel x44"},
            {lay("cleanser", 0, 1), "x44"},
            {lay("wrap", 0, 0), "x44"},
            {lay("wrap", 0, 1), "invdel invadd invdel x44"}});
    EXPECT_EQ(write_json(at(bag_cell(1), "id")), "[200,82]");
    expect({{{{"c", "invUse"}, {"kind", "unwrap"}, {"x", 1}, {"y", 0}}, "invdel invadd x44"}});
    EXPECT_EQ(write_json(at(bag_cell(1), "id")), "[51,4]");
    EXPECT_EQ(integer(bag_cell(1), "def"), 3);
}

TEST_F(Cards, a_key_opens_a_box_and_the_rest_of_the_pile_stays) {
    stand_with({item(0, {200, 79}, 2), item(1, {200, 80})});
    const Value open{{"c", "invUse"}, {"kind", "lockbox"}, {"x", 0}, {"y", 0}};
    int used = 0;
    gateway.world().hero("ลมหนาว")->used.connect([&used](const Value&) { ++used; });
    answers(caller, open);
    EXPECT_EQ(integer(said(caller, "x44"), "fb"), 8) << "it is locked";
    answers(caller, {{"c", "x44"}, {"op", "lockkey"}, {"x", 0}, {"y", 0}, {"hx", 1}, {"hy", 0}});
    answers(caller, open);
    EXPECT_EQ(integer(said(caller, "x44"), "fb"), 6);
    EXPECT_EQ(integer(bag_cell(0), "n"), 1);
    EXPECT_EQ(used, 1) << "as quests and achievements count it";
}

TEST_F(Cards, pets_are_renamed_and_become_others) {
    stand_with({item(0, {142, 3}), item(1, {200, 37}), item(2, {200, 52}, 2), item(3, {142, 5})});
    auto rename = [](std::string_view name) {
        return Value{{"c", "x44"}, {"op", "petRename"}, {"x", 1}, {"y", 0}, {"name", name}};
    };
    auto change = [](int pet) {
        return Value{{"c", "x44"}, {"op", "petSkin"}, {"x", pet}, {"y", 0}, {"hx", 2}, {"hy", 0}};
    };
    expect({{rename("b a"), "x44"}, {rename("bua1"), "invdel x44"}, {change(3), "x44"}, {change(0), "invnum x44"}});
    EXPECT_EQ(text(said(caller, "x44"), "skin").size(), 48U);
}

TEST_F(Cards, looks_change_by_cards) {
    stand_with({item(0, {200, 32}, 2), item(1, {200, 31}, 2), item(2, {200, 49}), item(3, {200, 28})});
    auto use = [&](std::string_view kind, int x, int value, std::string_view name = "") {
        answers(caller,
                {{"c", "lookCard"}, {"kind", kind}, {"x", x}, {"y", 0}, {"a", value}, {"b", 0}, {"name", name}});
        return integer(said(caller, "lookFb"), "fb");
    };
    EXPECT_EQ(use("hairstyle", 0, 5), 1);
    EXPECT_EQ(write_json(said(caller, "lookFb")), R"({"t":"lookFb","fb":1,"what":"hair","v":5})");
    EXPECT_EQ(use("hairstyle", 0, 50), 0);
    EXPECT_EQ(use("hairstyle", 1, 5), 0);
    EXPECT_EQ(use("rename", 1, 0, "สายฝน"), 2);
    EXPECT_EQ(use("rename", 1, 0, "ล ม"), 4);
    Caller other(gateway);
    character("fon")["friends"] = List{"ลมหนาว"};
    land(other, "fon", character("lom")["pos"]);
    EXPECT_EQ(use("rename", 1, 0, "ลมร้อน"), 1);
    ASSERT_TRUE(other.hears("out") && other.hears("pc")) << "others would go on seeing the old name";
    EXPECT_EQ(text(other.last, "name"), "ลมร้อน");
    EXPECT_EQ(write_json(character("fon")["friends"]), R"(["ลมร้อน"])");
    int64_t before = integer(character("lom"), "cls");
    EXPECT_EQ(use("gender", 2, 0), 1);
    EXPECT_EQ(integer(character("lom"), "cls") | before, 130);
    answers(caller, {{"c", "x42"}, {"op", "friendWarp"}, {"name", "สายฝน"}, {"x", 3}, {"y", 0}});
    EXPECT_EQ(integer(said(caller, "friendWarpFb"), "fb"), 0) << "no friend of his";
}

TEST_F(Cards, things_are_made_run_by_run) {
    stand_with({item(0, {300, 3}, 5), item(1, {303, 25}, 50), item(2, {300, 1}, 30)});
    auto ask = [&](int key, int n) {
        answers(caller, {{"c", "productReq"}, {"key", key}, {"n", n}, {"ongoing", true}});
        return integer(said(caller, "productFb"), "st");
    };
    EXPECT_EQ(ask(1001, 2), 13);
    for (int status : {17, 14, 17, 19}) {
        ASSERT_TRUE(caller.hears("productFb"));
        while (integer(caller.last, "st") == 13 && caller.hears("productFb")) {
        }
        EXPECT_EQ(integer(caller.last, "st"), status);
    }
    EXPECT_EQ(integer(bag_cell(0), "n"), 1);
    EXPECT_EQ(integer(character("lom"), "money"), 10'000 - 10);
    EXPECT_EQ(ask(1001, 1), 0) << "too little is left";
    EXPECT_EQ(ask(401, 1), 8);
    EXPECT_EQ(ask(999, 1), 3);
    answers(caller, {{"c", "productTypeAdd"}, {"type", 4}});
    EXPECT_TRUE(truth(said(caller, "productTypeAdd"), "ok"));
    EXPECT_EQ(ask(401, 3), 13);
    answers(caller, {{"c", "productCancel"}});
    EXPECT_EQ(integer(said(caller, "productFb"), "key"), 4'294'967'295);
}

TEST_F(Cards, smiths_change_pieces_for_stones_cards_and_money) {
    Value sword = item(0, {0, 1});
    sword.as_object()["ro"] = {{16, 3}, {22, 5}, {23, 1}};
    stand_with({sword, item(1, {6, 1}, 5), item(2, {200, 44}, 5), item(3, {200, 73}, 5)});
    expect({{{{"c", "grind"}, {"x", 0}, {"y", 0}, {"sx", 1}, {"sy", 0}}, "invnum grindFb itemUpd"},
            {{{"c", "grind"}, {"x", 1}, {"y", 0}, {"sx", 1}, {"sy", 0}}, "grindFb"},
            {{{"c", "remodelOpen"}, {"x", 1}, {"y", 0}}, "remodelFb"},
            {{{"c", "rebuildMove"}, {"x", 0}, {"y", 0}}, ""},
            {{{"c", "remodelOpen"}, {"x", 2}, {"y", 0}}, "remodelFb"},
            {{{"c", "rebuildMove"}, {"x", 0}, {"y", 0}}, "rebuildMove rebuildCost"},
            {{{"c", "rebuildMove"}, {"x", 3}, {"y", 0}, {"stamp", true}}, "rebuildMove"},
            {{{"c", "rebuildResult"}, {"result", 6}, {"fix", {16}}}, "rebuildResult"},
            {{{"c", "rebuildResult"}, {"result", 6}, {"fix", {16, 23}}}, "money invnum invnum itemUpd rebuildResult"}});
    EXPECT_EQ(integer(bag_cell(0), "dmg"), 1);
    EXPECT_EQ(integer(said(caller, "rebuildResult"), "result"), 14);
    List rolled = list(bag_cell(0), "ro");
    ASSERT_GE(rolled.size(), 2u);
    EXPECT_EQ(write_json(List{rolled[0], rolled[1]}), "[[16,3],[23,1]]");
    expect({{{{"c", "rebuildResult"}, {"result", 15}}, "itemUpd rebuildResult"}});
    EXPECT_EQ(write_json(at(bag_cell(0), "ro")), "[[16,3],[22,5],[23,1]]");
}

TEST_F(Cards, letters_carry_things_once) {
    Caller other(gateway);
    pack("fon", {});
    land(other, "fon", {-695, 0, 120});
    stand_with({item(0, {200, 66}, 2), item(1, {1, 18}, 9)}, {-80, 0, 135});
    Value wish{{"c", "postSend"}, {"to", "สายฝน"}, {"title", "ฝาก"},
               {"text", "ดื่มนะ"},  {"money", 100},  {"item", {{"x", 1}, {"y", 0}, {"n", 4}, {"id", {1, 18}}}}};
    expect({{wish, "postSendFb"}});
    EXPECT_EQ(integer(said(caller, "postSendFb"), "res"), 19);
    expect({{{{"c", "postBoxCard"}, {"x", 0}, {"y", 0}}, "invnum postBoxFb"}, {wish, "invnum money postSendFb"}});
    EXPECT_EQ(integer(character("lom"), "money"), 10'000 - 120);

    answers(other, {{"c", "postGet"}});
    Value letter = at(said(other, "postData"), "post");
    EXPECT_EQ(text(letter, "fromName"), "ลมหนาว");
    auto take = [&] {
        answers(other, {{"c", "postTake"}, {"id", at(letter, "id")}, {"item", true}, {"money", true}});
        return integer(said(other, "postTakeFb"), "res");
    };
    EXPECT_EQ(take(), 19);
    character("fon")["kept"].as_object()["postBox"] = true;
    EXPECT_EQ(take(), 0);
    EXPECT_EQ(take(), 12);
    EXPECT_EQ(write_json(character("fon")["bag"]), R"([{"id":[1,18],"n":4,"x":0,"y":0}])");
    EXPECT_EQ(integer(character("fon"), "money"), 600);
}

TEST_F(Cards, the_bank_the_point_shop_and_the_news_answer) {
    stand_with({});
    answers(caller, {{"c", "itemBank"}, {"first", false}});
    Value last = said(caller, "bankItem");
    EXPECT_EQ(answers(caller, {{"c", "itemBankGet"}, {"x", 2}, {"y", 5}, {"key", at(last, "key")}}),
              "invadd bankGetFb bankDel");
    EXPECT_EQ(write_json(at(said(caller, "bankDel"), "pos")), "[2,5]") << "the thirty-third";
    EXPECT_EQ(answers(caller, {{"c", "itemBankGet"}, {"x", 2}, {"y", 5}, {"key", at(last, "key")}}), "bankGetFb");
    expect({{{{"c", "psOpen"}}, "psList psPoint"},
            {{{"c", "psBuy"}, {"mid", 200}, {"sid", 28}}, "psBuyFb psPoint invadd"},
            {{{"c", "psBuy"}, {"mid", 51}, {"sid", 5}}, "psBuyFb psPoint invadd"},
            {{{"c", "psBuy"}, {"mid", 183}, {"sid", 272}}, "psBuyFb psPoint invadd"},
            {{{"c", "psBuy"}, {"mid", 183}, {"sid", 272}}, "psBuyFb"},
            {{{"c", "feed"}, {"t", "gift"}, {"v", ""}}, "invadd feed"}});
    for (const char* typed : {"a1ba7c", "a1ba0a"}) {
        answers(caller, {{"c", "feed"}, {"t", "greet"}, {"v", typed}});
        EXPECT_NE(text(said(caller, "feed"), "text").find("กบ  แล้ว"), std::string_view::npos) << typed;
    }
    answers(caller, {{"c", "rankings"}});
    EXPECT_EQ(integer(said(caller, "rankRow"), "fb", -1), 0);
}

TEST_F(Cards, exchange_and_bus_take_their_price) {
    stand_with({item(0, {303, 32}, 7), item(1, {2, 2})}, {-445, 0, -490});
    int64_t fisher = as_integer(villager(caller, {8, 7}));
    auto trade = [&](int place) { return answers(caller, {{"c", "npcTrade"}, {"npc", fisher}, {"talk", place}}); };
    EXPECT_EQ(trade(2), "invnum invadd npcTradeFb");
    EXPECT_EQ(trade(2), "invnum invnum npcTradeFb");
    EXPECT_EQ(trade(2), "npcTradeFb");
    EXPECT_EQ(trade(0), "npcTradeFb");
    EXPECT_EQ(answers(caller, {{"c", "bus"}, {"x", 0}, {"y", 0}, {"npc", fisher}, {"station", 4}}), "busFb");
    EXPECT_EQ(answers(caller, {{"c", "bus"}, {"x", 1}, {"y", 0}, {"npc", fisher}, {"station", 4}}),
              "busFb invdel gateout");
}

}  // namespace
}  // namespace gateway
