/*
 * Checks the numbers reckoned for a character from class, level, points, worn things, sets and
 * passive skills. A small set of written tables takes the place of the real ones, so that the
 * expected values can be worked out by hand from the rows below. character() turns JSON into a
 * record, nums() gives all the numbers at once, and the differences to a bare character show what
 * a single thing adds. The tables are shared by the whole program, so they are laid in before each
 * test and taken out after it.
 */
#include "play/character/char_nums.h"
#include "../items/written_tables.h"
#include "engine/files/tables.h"
#include "items/item_db.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace velkor {
namespace {

using testing::ElementsAre;

// Tables so plain that one can reckon along.
class CharNumsTest : public testing::Test {
protected:
    static void SetUpTestSuite() { WrittenTables::lay_over(); }

    CharNumsTest() {
        // The files come first, then the tables forget what they had read, and then the items are
        // loaded. In another order the items would be made from the old tables.
        WrittenTables::files() = {
            // From column 3: by DEX hit 2, avoid 1, defence 0.5; near by POW 1; far by DEX 1; magic by SPI 2; factors;
            // at level 1; for each level; stats.
            {"data/itemtxt.json", R"({"cc": [[0,0,0, 2,1,0.5, 1,0, 0,1, 0,2,0, 1,1,1,1, 10,20,30,40, 5,6,7,8,
                                              [10,10,10,10,0,10], [1,1,1,1,0,1.5]]]})"},
            {"data/items.json", R"({
                "1,1": ["sword", "", 0, 0, 0, 5, 1, 1, 1, 0, 0, 0, [100, 150], 0, 0],
                "1,2": ["fan", "", 0, 0, 0, 5, 22, 1, 1, 0, 0, 0, 0, 0, 0],
                "2,1": ["ring", "", 0, 0, 0, 8, 0, 0, 1, 0, 0, 0, 0, 0, 0],
                "3,1": ["vest", "", 0, 0, 0, 1, 0, 0, 1, 0, 0, 0, 0, 50, 0]})"},
            {"data/itemopt.json", R"({"2,1": {"ad": [[8, 2.6], [13, 1]], "rs": [1, 2, 3, 4, 5]}})"},
            {"data/combat.json", R"({"ha": {"1,1": [8, 3]}})"},
            {"data/setitems.json", R"({"m": {"2,1": 7, "3,1": 7, "1,1": 8}, "s": {"7": {"n": "ลมทอง", "t": 3, "b":
                [[2, 62, 8], [1, 79, 3], [3, 92, 0.055], [2, 69, -5], [2, 1, 4]]}}})"},
            {"data/skillfx.json", R"({
                "5,0": {"r": 1, "bt": 13, "v": [10, 20], "ri": 3, "ad": [[9, [0.5]], [17, [4]]]},
                "5,1": {"r": 1, "bt": 11, "v": [1000], "li": 1},
                "5,2": {"r": 0, "bt": 11, "v": [1000]}})"}};
        tables().forget();
        item_db().load_all();
    }
    ~CharNumsTest() {
        WrittenTables::files().clear();
        tables().forget();
    }

    static Record character(std::string_view json) { return parse_json(json).value().get_object(); }
    // value() throws when there are no numbers, so a broken character ends the test at once.
    static CharNums::Numbers nums(std::string_view json, const Record& learned = {}) {
        return CharNums::nums(character(json), learned).value();
    }
};

TEST_F(CharNumsTest, a_bare_character_is_its_class_and_its_points) {
    CharNums::Numbers n = nums(R"({"level": 3, "stats": [5, 0, 1, 4]})");
    // Level 3 is two steps above level 1: 10 + 2 * 1 + 5 = 17 for the first stat. The last one
    // grows by 1.5, so 10 + 2 * 1.5 = 13; points missing from the list count as 0.
    EXPECT_THAT(n.own, ElementsAre(17, 12, 13, 16, 0, 13));
    EXPECT_EQ(n.pa, 30 + 2 * 7 + 17);
    EXPECT_EQ(n.sa, 40 + 2 * 8 + 16);
    EXPECT_EQ(n.ma, 2 * 13);
    EXPECT_EQ(n.min, 10 + 2 * 5 + n.pa);
    EXPECT_EQ(n.max, n.min);
    // DEX is 16 here and gives half of itself to the defence, which is the 8.
    EXPECT_EQ(n.def, 20 + 2 * 6 + 8);
    EXPECT_EQ(n.hit, 32);
    EXPECT_EQ(n.avoid, 16);
    EXPECT_EQ(nums(R"({"cls": 4})").min, 10 + nums(R"({"cls": 4})").sa) << "archers strike from afar";
    EXPECT_EQ(CharNums::ci_of({{"cls", 0}}), 0);
    // The class is a single bit and the result its place: 1024 is 2 to the 10th, so 10. A class of
    // 0 gives 0 as well.
    EXPECT_EQ(CharNums::ci_of({{"cls", 1024}}), 10);
}

TEST_F(CharNumsTest, what_the_server_told_at_the_entry_follows_later_points) {
    constexpr std::string_view ME =
        R"({"attr": [500, 0], "stats": [9], "statsJoin": [2], "level": 2, "levelJoin": 1, "puton": {"5": [1, 1]}})";
    CharNums::Numbers n = nums(ME, {{"5,0", 7}});
    // The server's 500 replaces what would be reckoned from class and skills; what was gained
    // since the entry is added to it.
    EXPECT_EQ(n.pa, 500 + 8) << "the skill is in it already";
    // The skill lists two values, 10 and 20, and level 7 lies beyond them, so the last one counts.
    // The sword is worn because the skill asks for it.
    EXPECT_EQ(nums(R"({"puton": {"5": [1, 1]}})", {{"5,0", 7}}).pa, 30 + 10 + 20) << "as good as at its last level";
}

TEST_F(CharNumsTest, worn_things_count_with_their_upgrades_and_options) {
    CharNums::Numbers bare = nums("{}"), sword = nums(R"({"puton": {"5": [1, 1]}, "grade": {"5": 5}})");
    // The sword itself has 100 to 150, and its fifth grade adds 35 to both ends.
    EXPECT_EQ(sword.min - bare.min, 100 + 35);
    EXPECT_EQ(sword.max - bare.max, 150 + 35);
    EXPECT_EQ(sword.hit - bare.hit, 8);
    EXPECT_EQ(nums(R"({"puton": {"1": [3, 1]}, "grade": {"1": 7}})").def - bare.def, 50 + 37);
    EXPECT_EQ(nums(R"({"puton": {"5": [2, 1]}, "ro": {"5": [[2, 1], [16, 3]]}})").def - bare.def, 1)
        << "too little to count still counts as one";
    // Three sources for each resistance: what this ring has, what the table gives its kind, and 3
    // for all five from the option. The first is 10 + 1 + 3 = 14, the last 1 + 5 + 3 = 9.
    EXPECT_THAT(nums(R"({"puton": {"9": [2, 1]}, "gres": {"9": [10, 0, 0, 0, 1]}, "ro": {"9": [[16, 3]]}})").res,
                ElementsAre(14, 5, 6, 7, 9));
    // However much is taken away, the attack stops at 0 and the defence at 1.
    EXPECT_EQ(nums(R"({"puton": {"5": [2, 1]}, "ro": {"5": [[18, -9999], [19, -9999]]}})").min, 0);
    EXPECT_EQ(nums(R"({"puton": {"5": [2, 1]}, "ro": {"5": [[18, -9999], [19, -9999]]}})").def, 1);

    for (const char* unused : {"11", "12", "13", "77", "x"}) {
        Record me{{"puton", {{unused, {1, 1}}}}};
        EXPECT_EQ(CharNums::nums(me, {})->max, bare.max) << unused;
        EXPECT_TRUE(CharNums::set_count(me).empty()) << unused;
    }
}

TEST_F(CharNumsTest, sets_count_different_pieces) {
    Record me =
        character(R"({"puton": {"9": [2, 1], "10": [2, 1], "13": [3, 1], "5": [1, 1]}, "ro": {"9": [[25, 2.9]]}})");
    // Each ring gives 3, its 2.6 rounded, and the set gives 3 for one piece. The second ring is
    // the same piece, the vest in 13 doesn't count, and the sword belongs to another set, so the
    // bonus for two pieces isn't reached.
    EXPECT_THAT(CharNums::item_stat_bonus(me), ElementsAre(3 + 3 + 3, 0, 0, 2, 0, 2))
        << "by two rings, and one of a set";
    me = character(R"({"puton": {"1": [3, 1], "9": [2, 1]}})");
    std::vector<std::pair<std::string, std::optional<bool>>> lines;
    for (const CharNums::SetLine& line : CharNums::set_lines(me)) {
        lines.emplace_back(line.text, line.reached);
    }
    using Line = decltype(lines)::value_type;
    // The heading has no state of its own. Bonuses for the same number of pieces share a line, in
    // the order of the table, although the one for three stands between them there; an option
    // without a name is told by its number, and 0.055 becomes 5.5%.
    EXPECT_THAT(lines,
                ElementsAre(Line{"เซ็ต: ลมทอง (2/3)", {}}, Line{"1 ชิ้น: พลัง (POW) +3", true},
                            Line{"2 ชิ้น: ป้องกัน +8, MP -5, ออปชั่น 1 +4", true}, Line{"3 ชิ้น: ดาเมจรวม +5.5%", false}));
}

TEST_F(CharNumsTest, passive_skills_need_their_weapons) {
    struct Case {
        const char* in_hands;
        int64_t cls;
        std::vector<std::string> counts;
    };
    // All three skills are learned in each case, so the weapon, its hand and the class decide. 5,2
    // has r 0 and turns up nowhere.
    for (const Case& one :
         {Case{R"({"5": [1, 1]})", 1, {"5,0"}}, Case{R"({})", 1, {}}, Case{R"({"6": [1, 1]})", 1, {"5,1"}},
          Case{R"({"5": [1, 2]})", 1, {}}, Case{R"({"5": [1, 2]})", 2, {"5,0"}}}) {  // the fan is a sword to this class
        Record me{{"cls", one.cls}, {"puton", parse_json(one.in_hands).value()}};
        CharNums::Passive passive = CharNums::sk_fx(me, {{"5,0", 0}, {"5,1", 0}, {"5,2", 0}}, CharNums::ci_of(me));
        EXPECT_EQ(passive.list, one.counts) << one.in_hands << " " << one.cls;
    }
    // A ring in the place of the weapon is no weapon, so the skill has no effect.
    CharNums::Numbers n = nums(R"({"puton": {"5": [2, 1]}})", {{"5,1", 0}});
    EXPECT_TRUE(n.fx.empty());
    CharNums::Passive passive = CharNums::sk_fx(character(R"({"puton": {"5": [1, 1]}})"), {{"5,0", 0}}, 0);
    // The entry 9 of the skill ends up in the damage rate; the entry 17 with its 4 leaves the
    // defence rate at 0.
    EXPECT_EQ(passive.dmg_rate, 0.5);
    EXPECT_EQ(passive.def_rate, 0);
}

}  // namespace
}  // namespace velkor
