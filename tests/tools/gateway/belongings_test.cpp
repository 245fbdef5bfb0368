#include "in_world.h"

namespace gateway {
namespace {

struct Belongings : InWorld {
    // Where nobody else goes.
    void land_with(const List& items) {
        pack("lom", items);
        land(caller, "lom", {-700, 0, 120});
        answers(caller, {{"c", "petUnuse"}});
    }
    std::string bag() { return write_json(character("lom")["bag"]); }
    static Value item(int x, int y, const Value& id, int n = 1) { return {{"x", x}, {"y", y}, {"id", id}, {"n", n}}; }
};

TEST_F(Belongings, each_command_has_its_answers) {
    character("lom")["level"] = 9;
    character("lom")["cls"] = 1;
    land_with({item(0, 0, {1, 18}, 20), item(1, 0, {77, 1}), item(2, 0, {300, 1}, 7), item(3, 0, {5, 1}),
               item(4, 0, {8, 1}), item(5, 0, {310, 1}), item(0, 1, {9, 1})});
    struct Case {
        Value command;
        std::string_view answers;
    };
    const Value here{-700, 0, 120};
    for (const Case& c : std::initializer_list<Case>{
             {{{"c", "drug"}, {"x", 0}, {"y", 0}}, "invnum"},
             {{{"c", "invUse"}, {"kind", "drug"}, {"x", 2}, {"y", 0}}, ""},
             {{{"c", "equip"}, {"x", 1}, {"y", 0}, {"slot", 0}}, ""},
             {{{"c", "equip"}, {"x", 1}, {"y", 0}, {"slot", 5}}, "invdel invadd myputon"},
             {{{"c", "unequip"}, {"slot", 5}, {"x", 1}, {"y", 0}}, ""},
             {{{"c", "unequip"}, {"slot", 5}, {"x", 1}, {"y", 1}}, "invadd myputon"},
             {{{"c", "unequip"}, {"slot", 5}, {"x", 2}, {"y", 1}}, ""},
             {{{"c", "invUse"}, {"kind", "skill"}, {"x", 3}, {"y", 0}}, "skills invFb invdel"},
             {{{"c", "invUse"}, {"kind", "box"}, {"x", 4}, {"y", 0}}, "invdel invnum invadd invadd invadd"},
             {{{"c", "x42"}, {"op", "split"}, {"x", 2}, {"y", 0}, {"n", 7}}, ""},
             {{{"c", "x42"}, {"op", "split"}, {"x", 2}, {"y", 0}, {"n", 3}}, "invnum invadd"},
             {{{"c", "aqSet"}, {"slot", 1}, {"x", 0}, {"y", 0}}, "aqFb"},
             {{{"c", "aqReset"}, {"slot", 1}}, "aqFb"},
             {{{"c", "aqSet"}, {"slot", 9}, {"x", 0}, {"y", 0}}, ""},
             {{{"c", "garbage"}, {"x", 5}, {"y", 0}}, "invdel garbageFb"},
             {{{"c", "garbage"}, {"x", 5}, {"y", 0}}, "garbageFb"},
             {{{"c", "invDrop"}, {"x", 0}, {"y", 1}, {"id", {9, 1}}, {"pos", here}}, "invdel qfact"},
             {{{"c", "invDrop"}, {"x", 2}, {"y", 0}, {"id", {1, 1}}, {"pos", here}}, ""},
             {{{"c", "invDrop"}, {"x", 2}, {"y", 0}, {"id", {300, 1}}, {"pos", here}}, "invdel"},
             {{{"c", "invSort"}, {"moves", {{0, 500}}}}, "invSortFail"},
             {{{"c", "invSort"}, {"moves", {{0, 7}}}}, "invSortFail"},
             {{{"c", "invSort"}, {"moves", List{{0, 1}, {1, 0}}}, {"pile", false}}, "invSortEnd"},
         }) {
        EXPECT_EQ(answers(caller, c.command), c.answers) << write_json(c.command);
    }
}

TEST_F(Belongings, a_sorted_bag_is_piled_as_clients_do_it) {
    land_with({item(0, 0, {300, 1}, 150), item(1, 0, {0, 1}), item(4, 0, {300, 1}, 120), item(2, 3, {300, 1}, 20)});
    // The sword first; then 150, 120 and 20 of 200.
    answers(caller, {{"c", "invSort"}, {"moves", {{1, 0}, {0, 1}, {4, 2}, {20, 3}}}, {"pile", true}});
    EXPECT_EQ(bag(), R"([{"x":0,"y":0,"id":[0,1],"n":1},{"x":1,"y":0,"id":[300,1],"n":200},)"
                     R"({"x":2,"y":0,"id":[300,1],"n":90}])");
}

TEST_F(Belongings, what_is_dropped_can_be_picked_up_as_it_was) {
    Value sword{{"x", 0}, {"y", 0}, {"id", {0, 1}}, {"n", 1}, {"dmg", 7}, {"ro", {{1, 5}}}};
    land_with({sword, item(1, 0, {300, 1}, 5)});
    caller.heard.clear();
    caller.say({{"c", "invDrop"}, {"x", 0}, {"y", 0}, {"id", {0, 1}}, {"pos", {-700, 0, 120}}});
    ASSERT_TRUE(caller.hears("drop"));
    EXPECT_EQ(answers(caller, {{"c", "pickup"}, {"crow", 3}, {"id", at(caller.last, "gid")}}), "invadd pickItem");
    EXPECT_EQ(integer(at(said(caller, "invadd"), "item"), "dmg"), 7);
    EXPECT_TRUE(at(said(caller, "invadd"), "isNew").is_null()) << "it is told by pickItem";
    EXPECT_EQ(answers(caller, {{"c", "equip"}, {"x", 0}, {"y", 0}, {"slot", 5}}), "invdel invadd myputon");
    EXPECT_EQ(integer(said(caller, "myputon"), "grade"), 7);
    answers(caller, {{"c", "unequip"}, {"slot", 5}, {"x", 3}, {"y", 3}});
    EXPECT_EQ(write_json(at(said(caller, "invadd"), "item")), R"({"id":[0,1],"n":1,"dmg":7,"ro":[[1,5]],"x":3,"y":3})");
}

TEST_F(Belongings, a_potion_is_seen_at_once_and_the_pet_comes_back_with_its_owner) {
    character("lom")["hp"] = {50, 240};
    pack("lom", {item(0, 0, {1, 18}, 3)});
    land(caller, "lom", {-700, 0, 120});
    ASSERT_TRUE(caller.hears("petMe"));
    auto hp = [this] { return as_integer(at(at(caller.last, "hp"), size_t(0))); };
    caller.answer({{"c", "drug"}, {"x", 0}, {"y", 0}}, "mystate");
    if (hp() < 60) {
        ASSERT_TRUE(caller.hears("mystate"));  // the first one came of resting
    }
    EXPECT_GE(hp(), 130);

    gateway.player("lom")->line.close(1011);
    caller.enter("lom");
    caller.answer({{"c", "join"}, {"id", character("lom")["id"]}}, "me");
    caller.answer({{"c", "landin"}}, "petMe");
}

TEST_F(Belongings, a_pet_goes_with_its_card) {
    pack("lom", {item(0, 0, {142, 3}), item(1, 0, {1, 18})});
    land(caller, "lom", {-700, 0, 120});
    ASSERT_TRUE(caller.hears("petMe"));
    caller.answer({{"c", "garbage"}, {"x", 1}, {"y", 0}}, "garbageFb");
    caller.answer({{"c", "garbage"}, {"x", 0}, {"y", 0}}, "petGone");
    EXPECT_FALSE(truth(character("lom"), "petOut", true));
}

TEST_F(Belongings, each_point_makes_stronger) {
    constexpr int POINTS = 10;
    character("lom")["cls"] = 1;
    character("lom")["statPoint"] = 5 * POINTS;
    land_with({});
    auto own = [this](std::string_view what) {
        answers(caller, {{"c", "x43"}, {"op", "refer"}, {"name", at(character("lom"), "name")}});
        return integer(said(caller, "x43"), what);
    };
    constexpr std::pair<size_t, const char*> ADDS[] = {{0, "atk"}, {1, "hp"}, {2, "mp"}, {3, "def"}, {5, "sp"}};
    for (auto [stat, what] : ADDS) {
        int64_t before = own(what);
        List add(6, Value(0));
        add[stat] = POINTS;
        answers(caller, {{"c", "statsUp"}, {"add", std::move(add)}});
        EXPECT_GT(own(what), before) << what;
    }
}

TEST_F(Belongings, points_are_spent_once) {
    character("lom")["level"] = 9;
    character("lom")["cls"] = 1;
    character("lom")["statPoint"] = 5;
    character("lom")["skillPoint"] = 2;
    character("lom")["skills"] = {{0, 0, 0}};
    land_with({});
    EXPECT_EQ(answers(caller, {{"c", "statsUp"}, {"add", {3, 0, 0, 3, 0, 0}}}), "");
    EXPECT_EQ(answers(caller, {{"c", "statsUp"}, {"add", {-3, 0, 0, 3, 0, 0}}}), "");
    EXPECT_EQ(answers(caller, {{"c", "statsUp"}, {"add", {3, 0, 0, 2, 0, 0}}}), "statsFb");
    EXPECT_EQ(write_json(said(caller, "statsFb")), R"({"t":"statsFb","add":[3,0,0,2,0,0],"point":0})");

    // One step of the punch and the first of another skill; then no point is left, and swords are for others.
    answers(caller, {{"c", "skillUp"}, {"list", {{0, 0}, {0, 1}, {0, 0}, {4, 0}}}});
    EXPECT_EQ(write_json(at(said(caller, "skills"), "list")), "[[0,0,1],[0,1,0]]");
    EXPECT_EQ(integer(said(caller, "skp"), "point"), 0);
    answers(caller, {{"c", "skillq"}, {"slot", 39}, {"mid", 0}, {"sid", 1}});
    EXPECT_EQ(write_json(said(caller, "skillq")), R"({"t":"skillq","slot":39,"skill":[0,1]})");
}

}  // namespace
}  // namespace gateway
