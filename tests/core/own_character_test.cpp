#include "core/own_character.h"

#include "../app/played.h"
#include "core/bag.h"
#include "core/quests.h"
#include "core/revive.h"
#include "core/tables.h"
#include "world/world.h"

#include <cmath>
#include <random>

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using What = OwnCharacter::What;

struct OwnCharacterTest : Played {
    OwnCharacter& own = app.own_character;
    std::vector<What> changes;

    OwnCharacterTest() {
        own.changed.connect(_life, [this](What what) { changes.push_back(what); });
        take(R"({"t":"me","gaea":7,"cha":3,"name":"ลม","cls":1,"level":2,"map":[1,0],"hp":[50,100],"mp":[9,10],
                 "sp":[3,30],"exp":[5,0],"stats":[1,2,3,4,5,6],"money":10})");
    }
    std::string me(std::string_view key) const { return value_text(at(own.me, key)); }
    std::vector<What> take_changes() { return std::exchange(changes, {}); }

private:
    Life _life;
};

TEST_F(OwnCharacterTest, a_new_record_replaces_the_old_one) {
    std::string seen;
    Life life;
    own.arrived.connect(life, [&] { seen += me("name") + me("exp"); });
    take(R"({"t":"me","gaea":8,"name":"ฝน","cls":16,"level":1,"exp":[5,0]})");
    std::string needed = value_text(at(list(app.tables.exp_tab(), "exp2"), 1));
    EXPECT_EQ(seen, "ฝน[5," + needed + "]");
    EXPECT_EQ(me("statsJoin"), "[]");
    EXPECT_EQ(me("levelJoin"), "1");
    EXPECT_EQ(me("money"), "null");
}

TEST_F(OwnCharacterTest, messages_change_their_part_of_the_record) {
    app.now.world = &app.add<World>(own.me);
    struct Case {
        std::string_view message, key, becomes;
        std::vector<What> changes;
    };
    for (const Case& c : {
             Case{R"({"t":"exp","exp":12})", "exp", "[12,95]", {What::STATUS}},
             {R"({"t":"levelup","lv":3,"skp":4})", "exp", "[12,160]", {What::STATUS, What::SHEET}},
             {R"({"t":"mystate","hp":[60,100],"mp":[1,10],"sp":"?"})", "sp", "[3,30]", {What::STATUS}},
             {R"({"t":"skillconsume","hp":110,"mp":16,"sp":7.9})", "hp", "[110,100]", {What::STATUS}},
             {R"({"t":"skillconsume","hp":111,"mp":-1})", "hp", "[110,100]", {}},
             {R"({"t":"resurrect","hp":20})", "hp", "[20,100]", {What::STATUS}},
             {R"({"t":"skillfact","hp":-30,"id":7})", "hp", "[0,100]", {What::STATUS}},
             {R"({"t":"skillfact","hp":300,"id":7})", "hp", "[100,100]", {What::STATUS}},
             {R"({"t":"skillfact","hp":-30,"id":9})", "hp", "[100,100]", {}},
             {R"({"t":"skp","point":6})", "skillPoint", "6", {What::SHEET}},
             {R"({"t":"statsFb","add":[0,0,1,0,0,0,50],"point":2})", "stats", "[1,2,4,4,5,6]", {What::SHEET}},
             {R"({"t":"skillq","slot":11,"skill":[3,5]})", "levelJoin", "2", {What::SKILLS}},
             {R"({"t":"skillq","slot":40,"skill":[3,5]})", "levelJoin", "2", {}},
         }) {
        take(c.message);
        EXPECT_EQ(me(c.key), c.becomes) << c.message;
        EXPECT_EQ(take_changes(), c.changes) << c.message;
    }
    EXPECT_EQ(me("mp"), "[1,10]") << "16 is too much for 10";
    EXPECT_EQ(me("sp"), "[7,30]");
    EXPECT_EQ(list(own.me, "skillQuick").size(), 40);
    EXPECT_EQ(value_text(at(list(own.me, "skillQuick"), 11)), "[3,5]");
    EXPECT_THAT(take_lines(), ElementsAre("เพิ่มค่าสถานะ 1 แต้ม (เหลือ 2)"));
}

TEST_F(OwnCharacterTest, potion_slots_have_letters) {
    take(R"({"t":"aqFb","slot":1,"act":2,"item":[1,18]})");
    EXPECT_EQ(me("actionQuick"), R"([null,{"act":2,"item":[1,18]},null,null,null,null])");
    EXPECT_THAT(toast(), testing::StartsWith("ตั้งปุ่มด่วน W: "));
    take(R"({"t":"aqFb","slot":7,"item":[1,18]})");
    EXPECT_THAT(toast(), testing::StartsWith("ตั้งปุ่มด่วน 8: "));
    take(R"({"t":"aqFb","slot":1})");
    EXPECT_EQ(me("actionQuick"), "[null,null,null,null,null,null]");
}

TEST_F(OwnCharacterTest, what_is_taken_off_leaves_every_list) {
    take(R"({"t":"myputon","slot":13,"id":[20,1],"grade":3,"ro":[[1,2]],"gres":[1,0,0,0,0],"look":[20,2]})");
    take(R"({"t":"myputon","slot":1,"id":[30,1]})");
    EXPECT_EQ(me("look"), R"({"13":[20,2]})");
    EXPECT_EQ(me("grade"), R"({"13":3,"1":0})");
    take(R"({"t":"myputon","slot":13})");
    take(R"({"t":"myputon","slot":99,"id":[30,1]})");
    EXPECT_EQ(me("puton"), R"({"1":[30,1]})");
    EXPECT_EQ(me("gres"), R"({"1":null})");
    EXPECT_EQ(me("look") + me("ro"), R"({}{"1":[]})");
}

TEST_F(OwnCharacterTest, cards_change_looks_and_name) {
    Life life;
    int shown = 0;
    app.own_character.changed.connect(life,
                                      [&](OwnCharacter::What what) { shown += what == OwnCharacter::What::STATUS; });
    take(R"({"t":"lookFb","fb":1,"what":"haircolor","v":99})");
    take(R"({"t":"lookFb","fb":1,"what":"gender","face":2,"hair":1,"cls":2})");
    EXPECT_EQ(me("hairColor") + me("face") + me("hair") + me("cls"), "99212");
    EXPECT_EQ(shown, 2) << "the HUD has a face as well";
    take(R"({"t":"lookFb","fb":1,"what":"rename"})");
    EXPECT_EQ(me("name"), "ลม");
    EXPECT_THAT(toast(), testing::StartsWith("เปลี่ยนชื่อแล้ว"));
    take(R"({"t":"lookFb","fb":3,"what":"rename","name":"x"})");
    EXPECT_EQ(toast(), "ชื่อยาวหรือสั้นเกินไป");
    take(R"({"t":"lookFb","fb":3,"what":"hair","v":5})");
    EXPECT_EQ(toast(), "ใช้การ์ดไม่สำเร็จ (3)");
    EXPECT_EQ(me("name") + me("hair"), "ลม1");
}

TEST_F(OwnCharacterTest, buffs_stay_for_as_long_as_their_skill_says) {
    auto shown = [&] {
        std::string all;
        for (const Value& buff : own.buffs) {
            double length = real(buff, "until") - real(buff, "t0");
            all += value_text(at(buff, "slot")) + ":" + std::to_string(std::lround(length)) + " ";
        }
        return all;
    };
    int others = 0;
    Life life;
    own.held.connect(life, [&](const Value& m) { others += !own.is_me(m); });
    own.released.connect(life, [&](const Value&) { others += 10; });

    take(R"({"t":"skillhold","id":7,"skill":[1,1],"lv":9,"slot":0})");
    take(R"({"t":"skillhold","id":7,"skill":[999,1],"slot":1})");
    take(R"({"t":"skillhold","id":8,"skill":[1,1],"slot":2})");
    take(R"({"t":"skillhold","id":7,"skill":[1,1],"lv":-5,"slot":0})");
    EXPECT_EQ(shown(), "1:10 0:60 ") << "oldest first";
    take(R"({"t":"skillholdRs","id":8,"reset":[true,true]})");
    take(R"({"t":"skillholdRs","id":7,"reset":[true,false]})");
    EXPECT_EQ(shown(), "1:10 ");
    EXPECT_EQ(others, 11);
    wait(11);
    own.forget_old_buffs();
    EXPECT_EQ(shown(), "");
    take(R"({"t":"skillhold","id":7,"skill":[1,1]})");
    take(R"({"t":"dead"})");
    EXPECT_THAT(own.buffs, IsEmpty());
}

TEST_F(OwnCharacterTest, the_bag_follows_the_server) {
    auto bag = [this] { return write_json(app.bag.inv); };
    int changes = 0;
    Life life;
    app.bag.changed.connect(life, [&] { ++changes; });
    take(R"({"t":"inven","list":[{"x":0,"y":0,"id":[1,18],"n":5},{"x":1,"y":0,"id":[0,1],"ro":[[1,2]],"td":4}]})");
    take(R"({"t":"itemUpd","x":1,"y":0,"id":[0,1],"dmg":3})");
    EXPECT_EQ(bag(),
              R"({"0,0":{"x":0,"y":0,"id":[1,18],"n":5},"1,0":{"x":1,"y":0,"id":[0,1],"td":4,"dmg":3,"def":0}})");
    take(R"({"t":"itemUpd","x":1,"y":0,"id":[0,2],"def":1})");
    EXPECT_EQ(value_text(at(at(app.bag.inv, "1,0"), "td")), "null") << "another item keeps nothing of the old one";
    EXPECT_EQ(integer(at(app.bag.inv, "1,0"), "n"), 1);
    take(R"({"t":"invdel","x":1,"y":0})");
    take(R"({"t":"invnum","x":0,"y":0,"n":4})");
    take(R"({"t":"invnum","x":3,"y":3,"n":4})");
    take(R"({"t":"invadd","item":{"id":[1,18]},"isNew":true})");
    EXPECT_EQ(bag(), R"({"0,0":{"x":0,"y":0,"id":[1,18],"n":4}})");
    take(R"({"t":"invadd","item":{"x":2,"y":1,"id":[1,18],"n":3},"isNew":true})");
    EXPECT_THAT(take_lines(), ElementsAre(testing::EndsWith(" x3")));
    EXPECT_EQ(changes, 8);

    take(R"({"t":"money","money":70})");
    take(R"({"t":"invPrem","until":4000000000})");
    take(R"({"t":"invPrem","until":5})");
    take(R"({"t":"invLine"})");
    EXPECT_EQ(me("money") + me("invPrem") + me("invLine"), "70true0");
}

// The HUD, the plates and the windows listen, so whoever writes tells nobody by hand.
TEST_F(OwnCharacterTest, what_is_written_is_told_once_and_the_server_has_the_last_word) {
    int of_the_bag = 0;
    Life life;
    app.bag.changed.connect(life, [&] { ++of_the_bag; });
    take_changes();
    own.write({{"money", 70}, {"invLine", 2}, {"title", "ผู้กล้า"}, {"school", 2}, {"statPoint", 5}});
    EXPECT_THAT(take_changes(), ElementsAre(What::SHEET, What::PLATE, What::PURSE));
    EXPECT_EQ(of_the_bag, 1);
    EXPECT_EQ(app.bag.money(), 70);
    take(R"({"t":"statPoint","point":3})");
    EXPECT_EQ(me("statPoint"), "3");
    take(R"({"t":"me","gaea":7,"name":"ลม"})");
    EXPECT_EQ(me("title") + me("school"), "nullnull");
}

// Whatever comes, nothing breaks: every message with every field in every wrong kind.
TEST_F(OwnCharacterTest, nonsense_does_no_harm) {
    const std::vector<std::string> types{
        "me",        "aqFb",        "skillq",     "myputon",    "lookFb",    "statsFb",       "statPoint",
        "skp",       "levelup",     "exp",        "mystate",    "skillfact", "skillconsume",  "skills",
        "skillhold", "skillholdRs", "dead",       "resState",   "resFb",     "inven",         "invadd",
        "itemUpd",   "invdel",      "invnum",     "money",      "invLine",   "invPrem",       "questReset",
        "questProg", "questEnd",    "questStep",  "questCount", "questFlag", "questComplete", "questStartFb",
        "questDel",  "petFail",     "petLearnFb", "garbageFb",  "busFb",     "npcfb",         "npcBasicFb"};
    const std::vector<std::string> keys{
        "gaea",  "cls",   "level", "hp",   "mp",   "exp",  "stats",  "slot",   "act",         "item", "id",
        "grade", "ro",    "look",  "gres", "fb",   "what", "v",      "add",    "point",       "lv",   "crow",
        "skill", "reset", "state", "time", "type", "list", "x",      "y",      "n",           "dmg",  "until",
        "qid",   "step",  "prog",  "kind", "on",   "npc",  "action", "result", "actionQuick", "puton"};
    const std::vector<Value> values{nullptr,
                                    true,
                                    "",
                                    "talk",
                                    "mob",
                                    "gender",
                                    0,
                                    7,
                                    -1,
                                    255,
                                    65535,
                                    INT64_MAX,
                                    INT64_MIN,
                                    4294967295,
                                    UINT64_MAX,
                                    1e300,
                                    -0.5,
                                    Value(List{}),
                                    {1, 18},
                                    {-1, INT64_MAX},
                                    {{INT64_MIN, INT64_MIN}, {1, 2}},
                                    {{"x", 1}, {"id", {1, 18}}, {"n", INT64_MAX}},
                                    {{"mobN", INT64_MAX}, {"talk", 5}}};
    std::mt19937 random(7);
    auto any = [&](const auto& all) -> const auto& { return all[random() % all.size()]; };
    for (int i = 0; i < 20000; ++i) {
        Record m{{"t", any(types)}};
        for (int k = 0; k < 6; ++k) {
            set(m, any(keys), any(values));
        }
        app.dispatcher.take(m);
        if (i % 100 == 0) {
            app.revive.die();
            wait(0.1);
        }
    }
    take(R"({"t":"me","name":"ลม"})");
    EXPECT_EQ(me("name"), "ลม");
}

}  // namespace
}  // namespace velkor
