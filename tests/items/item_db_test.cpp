/*
 * Checks the item database from raw table rows up to slots, prices, tooltips and icons. The
 * fixture fills an in-memory set of tables, drops what was cached and loads an ItemDB, so its
 * tests start from the same rows. A test that changes a file afterwards has to forget the tables
 * or use a new ItemDB, because results already read are kept. Tests of ids, worn items and upgrade
 * sums work on plain values and need no tables.
 */
#include "items/item_db.h"
#include "engine/files/tables.h"
#include "engine/render/image.h"
#include "items/upgrade.h"
#include "written_tables.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class ItemDBTest : public testing::Test {
protected:
    // Once for the suite is enough, as a further call would add another package. The contents sit
    // in a static map, which the constructor replaces before each test.
    static void SetUpTestSuite() { WrittenTables::lay_over(); }

    ItemDBTest() {
        // name, sheet, column, row, type, suit, att, hand, pile, grade, level, cls, dmg, def, sell
        WrittenTables::files() = {{"data/items.json", R"({
                "0,1": ["sword", "arms", 3, 2, 0, 5, 1, 1, 1, 0, 10, 2, [100, 150], 0, 1000],
                "0,2": ["left", "", 0, 0, 0, 5, 1, 6, 1, 0, 0, 0, 0, 0, 0],
                "2,1": ["ring", "", 0, 0, 0, 8, 0, 0, 1, 0, 0, 0, 0, 0, 0],
                "2,2": ["charm", "", 0, 0, 0, 21, 0, 0, 1, 0, 0, 0, 0, 0, 0],
                "2,3": ["odd", "", 0, 0, 0, 9, 0, 0, 1, 0, 0, 0, 0, 0, 0],
                "3,1": ["board", "", 0, 0, 45, 8, 0, 0, 1, 0, 0, 0, 0, 0, 0],
                "4,1": ["arrows", "", 0, 0, 1, 5, 0, 0, 99, 0, 0, 0, 0, 0, 100],
                "5,1": ["vest", "", 0, 0, 0, 1, 0, 0, 1, 2, 0, 0, 0, 50, 10, "glow", [2, 0.1]],
                "6,1": ["potion", "", 0, 0, 2, 0, 0, 0, 50, 0, 0, 0, 0, 0, 100],
                "7,1": ["box", "", 0, 0, 26, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0],
                "7,2": ["stone", "", 0, 0, 99, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0],
                "8,1": ["too short", "", 0, 0, 2]})"},
                                  {"data/itemflag.json", R"({"5,1": 2, "0,0": 0})"},
                                  {"data/applynum.json", R"({"6,1": 5})"},
                                  {"data/itemdesc.json", R"({"0,1": "keep dry"})"},
                                  {"data/itemtxt.json", R"({
                "add": {"3": "speed", "4": "power"}, "addPct": [3],
                "ro": {"1": "luck", "2": "life"}, "roRate": [1], "blow": {"4": "fire"}})"},
                                  {"data/itemopt.json", R"({
                "0,1": {"ri": [10, 0, 0, 7, 0], "rpa": [0, 30], "ad": [[4, 1065353216], [4, -1082130432], [3, 0.05]],
                        "bl": [4, 12.34, 3]},
                "5,1": {"rs": [0, 0, 0, 0, 0]}})"}};
        // Forgetting has to come after the map is filled and before load_all, or the rows of an
        // earlier test could be loaded.
        tables().forget();
        items.load_all();
    }

    // The given slots all hold the same item, since these tests ask whether a slot is filled and
    // not by what.
    static Worn wearing(std::initializer_list<Slot> slots) {
        Worn worn;
        for (Slot slot : slots) {
            worn[slot] = {2, 1};
        }
        return worn;
    }
    Slot slot_for(Id id, std::initializer_list<Slot> filled = {}) const {
        return ItemDB::equip_slot(items.get_def(id), wearing(filled));
    }

    ItemDB items;
};

TEST(Ids, AreReadFromPairsKeysAndPackedNumbers) {
    EXPECT_EQ(Id::from(*parse_json("[51, 4]")).key(), "51,4");
    // 70000 is more than 16 bits hold, and 65535 in first place stands for no item. Both give an
    // empty id and not a cut-off number.
    for (const char* wrong : {"[51]", "null", "\"51,4\"", "[-1, 4]", "[70000, 4]", "[65535, 0]"}) {
        EXPECT_EQ(Id::from(*parse_json(wrong)).key(), "") << wrong;
    }
    EXPECT_EQ(Id::from_key("51,4"), (Id{51, 4}));
    for (const char* wrong : {"", "51", "51,", ",4", "51,4x", "51, 4", "70000,1"}) {
        EXPECT_FALSE(Id::from_key(wrong)) << wrong;
    }
    // The low 16 bits are the first number and the high 16 bits the second, so 196620 is read as
    // 12,3. With 32 bits set both halves are 65535, which is no item.
    EXPECT_EQ(Id::from_packed(12 + 3 * 65536), (Id{12, 3}));
    EXPECT_FALSE(Id::from_packed(4294967295));
}

TEST(WornItems, ComeAsARecordOrAsAList) {
    // Keys are slot numbers. The entries with an odd key or a null value must not spoil the good
    // ones beside them.
    Worn worn = Worn::from(*parse_json(R"({"1": [51, 4], "18": [2, 2], "19": [1, 1], "x": [1, 1], "5": null})"));
    EXPECT_EQ(worn[Slot::TOP], (Id{51, 4}));
    EXPECT_EQ(worn[Slot::LEFT_CHARM], (Id{2, 2}));
    EXPECT_FALSE(worn[Slot::HAT]);
    // In a list the position is the slot number, so the second element lands where key 1 does in a
    // record.
    EXPECT_EQ(Worn::from(*parse_json("[null, [51, 4]]"))[Slot::TOP], (Id{51, 4}));
}

TEST_F(ItemDBTest, UnknownItemsAreEmpty) {
    // 8,1 has a row, but it ends after five fields, so it counts as unknown just like 99,1 without
    // a row and the empty id.
    for (Id id : {Id{99, 1}, Id{8, 1}, Id()}) {
        EXPECT_FALSE(items.get_def(id));
        EXPECT_EQ(items.name_of(id), "?");
        EXPECT_EQ(items.use_kind(id, {}).kind, "drug");
        EXPECT_EQ(items.sell_price({.id = id}), 0);
        EXPECT_THAT(items.lines({.id = id}, {}), IsEmpty());
        EXPECT_FALSE(items.icon(id));
    }
}

TEST_F(ItemDBTest, ThingsGoToTheirSlot) {
    EXPECT_EQ(slot_for({0, 1}), Slot::RIGHT_HAND);
    EXPECT_EQ(slot_for({0, 2}), Slot::LEFT_HAND);
    EXPECT_EQ(slot_for({4, 1}), Slot::LEFT_HAND);
    // The board has the same suit 8 as the ring 2,1, so it is its type 45 that sends it to the
    // vehicle slot. A type can therefore outweigh the suit.
    EXPECT_EQ(slot_for({3, 1}), Slot::VEHICLE);
    EXPECT_EQ(slot_for({2, 3}), Slot::NONE);
    EXPECT_EQ(slot_for({6, 1}), Slot::NONE);

    // For things worn in pairs the left place comes first and the right one when the left is
    // filled. With both filled the answer is left again, so the new ring takes the place of that
    // one.
    EXPECT_EQ(slot_for({2, 1}), Slot::LEFT_RING);
    EXPECT_EQ(slot_for({2, 1}, {Slot::LEFT_RING}), Slot::RIGHT_RING);
    EXPECT_EQ(slot_for({2, 1}, {Slot::LEFT_RING, Slot::RIGHT_RING}), Slot::LEFT_RING);
    EXPECT_EQ(slot_for({2, 2}, {Slot::LEFT_CHARM}), Slot::RIGHT_CHARM);
}

TEST_F(ItemDBTest, UsingFollowsTheType) {
    Use wear = items.use_kind({0, 1}, {});
    EXPECT_EQ(wear.kind, "equip");
    EXPECT_EQ(wear.slot, Slot::RIGHT_HAND);
    EXPECT_EQ(items.use_kind({7, 1}, {}).kind, "qbox");
    EXPECT_FALSE(items.use_kind({7, 2}, {}));
    // Type 99 has no use, yet a filter must put it somewhere, so it falls under "etc".
    EXPECT_EQ(items.filter_kind({7, 2}, {}), "etc");
    EXPECT_EQ(items.filter_kind({6, 1}, {}), "drug");
    EXPECT_TRUE(items.aq_ok({6, 1}));
    EXPECT_FALSE(items.aq_ok({0, 1}));
    EXPECT_TRUE(ItemDB::is_direct("qbox"));
    EXPECT_FALSE(ItemDB::is_direct("x44:wrap"));
}

TEST_F(ItemDBTest, MerchantsPayByUnitAndTheLandTakesItsShare) {
    items.land_comm = 10;
    // Without a second argument the share of the land applies: 1000 less 10% is 900. A given
    // share, as the 0 below, replaces it.
    EXPECT_EQ(items.sell_price({.id = {0, 1}}), 900);
    EXPECT_EQ(items.sell_price({.id = {0, 1}}, 0), 1000);
    EXPECT_EQ(items.sell_price({.id = {0, 1}, .n = 7}, 0), 1000);
    // applynum.json sets 5 for the potion, so 100 pays for five and one is worth 20. 25 of them
    // make 500, less 10% is 450, and 4 without a share make 80. The sword has no such number, and
    // its price stays 1000 even for n = 7.
    EXPECT_EQ(items.sell_price({.id = {6, 1}, .n = 25}), 450);
    EXPECT_EQ(items.sell_price({.id = {6, 1}, .n = 4}, 0), 80);
    // The share is rounded before it is multiplied.
    EXPECT_EQ(items.sell_price({.id = {4, 1}}, 42), 57);
    // A share far beyond the whole price leaves 0, not a negative or overflowing sum.
    EXPECT_EQ(items.sell_price({.id = {0, 1}}, 1e300), 0);
}

TEST_F(ItemDBTest, ACostumeThatMayNotBeSoldKeepsThePieceToo) {
    EXPECT_TRUE(items.sale_ok({.id = {0, 1}}));
    // 0,0 stands in itemflag.json too, but with 0. It is the 2 of item 5,1 that forbids the sale,
    // whether 5,1 is the piece itself or lies over another as dis.
    EXPECT_TRUE(items.sale_ok({.id = {0, 1}, .dis = {0, 0}}));
    EXPECT_FALSE(items.sale_ok({.id = {5, 1}}));
    EXPECT_FALSE(items.sale_ok({.id = {0, 1}, .dis = {5, 1}}));
}

TEST_F(ItemDBTest, OptionsAreWritten) {
    // Options listed in addPct are fractions and are shown times 100. One without a name, like 9,
    // is shown by its number, rounded to two decimals.
    EXPECT_EQ(items.add_txt(3, 0.05), "speed +5%");
    EXPECT_EQ(items.add_txt(3, -0.125), "speed -12.5%");
    EXPECT_EQ(items.add_txt(9, 2.256), "ออปชั่น 9 +2.26");
    // Random options count differently: those in roRate are hundredths of a percent, so 250 is
    // 2.5%, and the others are cut toward zero, so 7.9 is 7 and -7.9 is -7.
    EXPECT_EQ(items.rand_opt(1, 250), "◆ luck +2.5%");
    EXPECT_EQ(items.rand_opt(2, 7.9), "◆ life +7");
    EXPECT_EQ(items.rand_opt(2, -7.9), "◆ life -7");
    // The large whole numbers under "ad" are the bits of 32-bit floats: 1065353216 is 1.0 and
    // -1082130432 is -1.0, while 0.05 is taken as it stands. Zeros in "ri" and "rpa" are left out.
    EXPECT_THAT(items.opt_lines({0, 1}),
                ElementsAre("สเตตัสที่ต้องการ: Pow 10 / Dex 7", "ต้องการโจมตีระยะไกล 30", "◇ power +1", "◇ power -1",
                            "◇ speed +5%", "◇ ติดสถานะfire 12.3% 3 วินาที"));
    // Resistances are written even when they are all 0, unlike the required stats.
    EXPECT_THAT(items.opt_lines({5, 1}), ElementsAre("ต้านทาน ไฟ 0 / น้ำแข็ง 0 / ไฟฟ้า 0 / พิษ 0 / วิญญาณ 0"));
}

TEST_F(ItemDBTest, TooltipsHoldEverythingInOrder) {
    OwnedItem sword = OwnedItem::from(*parse_json(
        R"({"id": [0, 1], "n": 2, "dmg": 3, "def": 1, "ro": [[2, 5]], "gres": [0, 0, 4, 0, 0], "dis": [65535, 0]})"));
    std::vector<std::string> lines = items.lines(sword, {.cls = 1}, 0);
    std::vector<std::string> options = items.opt_lines({0, 1});
    // The option lines have their own test and are cut out as one block. Were they missing or torn
    // apart, search would find nothing, nothing would be erased and the comparison below would
    // fail.
    lines.erase(std::ranges::search(lines, options).begin(), std::ranges::search(lines, options).end());
    EXPECT_THAT(lines, ElementsAre("sword +3", "โจมตี 100(+12) ~ 150(+12)", "เลเวลที่ต้องการ 10", "⚠ อาชีพของคุณใช้ไอเทมนี้ไม่ได้",
                                   "◆ life +5", "ต้านทาน (เจีย) ไฟ 0 / น้ำแข็ง 0 / ไฟฟ้า 4 / พิษ 0 / วิญญาณ 0", "จำนวน 2",
                                   "ราคาขาย NPC 1,000", "keep dry"));
    // Both ends of the damage range show the same gain, although 100 and 150 differ.
    EXPECT_EQ(items.lines({.id = {0, 1}, .dmg = 7}, {.cls = 2})[1], "โจมตี 100(+74) ~ 150(+74)");
    EXPECT_EQ(items.lines({.id = {5, 1}, .def = 7}, {})[1], "ป้องกัน 50(+37)");
}

TEST(Upgrades, GrowInThreeSteps) {
    // A grade below 0 adds nothing, and 99 adds as much as 15. Between 5 and 9 a grade is worth 13
    // on average, (81 - 29) / 4, and between 10 and 15 it is 21, (202 - 97) / 5. The gain isn't
    // proportional to the base: at grade 9 a base of 1 still gets 36.
    EXPECT_EQ(grade_add(100, -1, ATTACK_UPGRADE), 0);
    EXPECT_EQ(grade_add(100, 5, ATTACK_UPGRADE), 29);
    EXPECT_EQ(grade_add(100, 9, ATTACK_UPGRADE), 81);
    EXPECT_EQ(grade_add(100, 10, ATTACK_UPGRADE), 97);
    EXPECT_EQ(grade_add(100, 15, ATTACK_UPGRADE), 202);
    EXPECT_EQ(grade_add(100, 99, ATTACK_UPGRADE), 202);
    EXPECT_EQ(grade_add(1, 9, ATTACK_UPGRADE), 36);
}

TEST_F(ItemDBTest, IconsAreCutFromSheetsOfAnySize) {
    EXPECT_FALSE(items.icon({0, 1}));  // no such sheet, which is remembered
    WrittenTables::files()["data/itemicon/arms.webp"] = encode_png(Image(1024, 256));
    EXPECT_FALSE(items.icon({0, 1}));

    // The first database keeps its failed search even though the sheet is there now, so a new one
    // is needed to see it.
    ItemDB later;
    later.load_all();
    // Cells lie 70 pixels apart and are cut 68 wide: column 3 and row 2 give 210 and 140.
    EXPECT_EQ(later.icon({0, 1}).region, (Rect{210, 140, 68, 68}));
    // The place in "columns" is the number of the class bit. Bit 1 finds 7, so the cut is at 7 *
    // 70 = 490 and 5 * 70 = 350. Bit 0 finds -1, which means the usual place.
    WrittenTables::files()["data/pc/cuticon.json"] = R"({"0,1": {"row": 5, "columns": [-1, 7]}})";
    tables().forget();
    later.wearer = 1 << 1;
    EXPECT_EQ(later.icon({0, 1}).region, (Rect{490, 350, 68, 68})) << "as it is cut for this class";
    EXPECT_EQ(later.icon({0, 1}, 1 << 0).region, (Rect{210, 140, 68, 68})) << "somebody else wears it";
}

}  // namespace
}  // namespace velkor
