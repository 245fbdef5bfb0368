/*
 * Checks the tooltip lines that measure an item against its reader: who may use it, what can't be
 * done with it, what he lacks and what tax the land adds. The tests write one item, 9,1, through
 * make_item and compare texts and colours of tip_lines. The tables, item_db and its land_comm are
 * shared by the whole program, so make_item sets them afresh, and a test that wants a tax sets it
 * afterwards.
 */
#include "items/item_tips.h"
#include "engine/base/text.h"
#include "engine/files/resources.h"
#include "engine/files/tables.h"
#include "items/item_db.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace velkor {
namespace {

using testing::AllOf;
using testing::ElementsAre;
using testing::Field;

// WRONG is for what the reader doesn't meet, TRADE for crossed-out actions and the tax.
constexpr Color PLAIN = "#ffffff"_color, WRONG = "#ff6060"_color, TRADE = "#969696"_color;

// Files held in a map that a test can change at any time. A path that isn't in it reads as
// nullopt, and list gives nothing, so a file is found by its exact path alone.
class Texts final : public PackagedFiles {
public:
    std::map<std::string, std::string, std::less<>> files;

    bool exists(std::string_view path) const override { return files.contains(path); }
    std::optional<std::string> read(std::string_view path) const override {
        auto file = files.find(path);
        return file == files.end() ? std::nullopt : std::optional(file->second);
    }
    std::vector<std::string> list(std::string_view) const override { return {}; }
};

class ItemTipsTest : public testing::Test {
protected:
    // An item of type 99 for those classes, and its row of further facts.
    static void make_item(uint32_t cls, std::string_view facts, int level = 0) {
        // The row wants the level before the class bits, the other way round than make_item takes
        // them.
        files().files["data/items.json"] =
            format(R"({"9,1": ["thing", "", 0, 0, 99, 0, 0, 0, 1, 0, %d, %d, 0, 0, 0]})", level, cls);
        files().files["data/iteminfo2.json"] = format(R"({"9,1": %s})", facts);
        tables().forget();
        item_db().load_all();
        // A tax left over from another test would change prices here.
        item_db().land_comm = 0;
    }
    static std::vector<TipLine> lines(const ItemReader& reader, std::optional<ItemPrice> price = {}) {
        return tip_lines({.id = {9, 1}}, reader, price);
    }
    static TipLine users(uint32_t cls, std::string_view facts, const ItemReader& reader) {
        make_item(cls, facts);
        // The line about users comes first. at throws if there are no lines, so the test fails
        // instead of reading past the end.
        return lines(reader).at(0);
    }
    static Texts& files() {
        // Made once for the process, since resources() takes ownership and keeps it. The plain
        // pointer must be fetched before the move, and through it later tests change the same
        // files.
        static Texts* texts = [] {
            auto made = std::make_unique<Texts>();
            Texts* kept = made.get();
            kept->files["data/gametext.json"] = R"({
                "ACADEMY_NAME": ["wind", "sun", "moon", "any school"], "ITEM_ALL_CLASS": "everybody",
                "ITEM_SHOP_SEARCH_CLASS": ["fist", "sword", "bow"], "BASIC_SEX": ["man", "woman"],
                "ITEM_INFO_TRADE_RN": ["sell", "drop", "", "swap", "", "wrap", "free"]})";
            resources().add_packaged(std::move(made));
            return kept;
        }();
        return *texts;
    }
};

TEST_F(ItemTipsTest, the_first_line_says_who_may_use_it) {
    // A class is one bit. When precisely these are set, the line says "everybody / man" and
    // doesn't list them.
    constexpr uint32_t MEN = 1 | 2 | 16 | 256 | 512 | 1024 | 4096 | 16384 | 65536 | 262144;
    struct Case {
        uint32_t cls;
        const char* facts;
        ItemReader reader;
        TipLine line;
    };
    // The second fact holds the schools as bits, while a reader has a school number. 2 is sun
    // alone, so school 0 is refused. 3 is wind and sun, and 7 is any. A reader who tells nothing
    // of himself isn't marked wrong.
    for (const Case& one : {
             Case{0, "[7, 7]", {.cls = 1, .school = 0}, {"any school", PLAIN}},
             Case{0, "[7, 2]", {.cls = 1, .school = 0}, {"sun", WRONG}},
             Case{0, "[7, 3]", {.cls = 1, .school = 1}, {"wind / sun", PLAIN}},
             Case{0, "[7, 3]", {}, {"wind / sun", PLAIN}},
             Case{MEN, "[7, 7]", {.cls = 1}, {"any school / everybody / man", PLAIN}},
             Case{MEN, "[7, 7]", {.cls = 64}, {"any school / everybody / man", WRONG}},
             Case{1 | 64 | 2 | 128, "[7, 7]", {.cls = 4}, {"any school / fist / sword", WRONG}},
             Case{1 | 64 | 2 | 128, "[7, 7]", {.cls = 128}, {"any school / fist / sword", PLAIN}},
             Case{4, "[7, 7]", {.cls = 4}, {"any school / bow / woman", PLAIN}},
         }) {
        // 1 and 64 are the same class as man and woman, and so are 2 and 128. Each pair gives one
        // name and no sex, while 4 alone is "bow / woman".
        EXPECT_EQ(users(one.cls, one.facts, one.reader), one.line) << one.cls << " " << one.facts;
    }
}

TEST_F(ItemTipsTest, what_may_not_be_done_with_it_is_marked) {
    make_item(0, "[7, 7]");
    EXPECT_THAT(lines({}), ElementsAre(Field(&TipLine::text, "any school")));
    // 519 is 512 + 7. The low three bits take the crosses away and 512 adds the tick for wrapping.
    make_item(0, "[519, 7]");
    EXPECT_EQ(lines({}).at(1), (TipLine{"✓ wrap", PLAIN}));
    make_item(0, "[0, 7]");
    EXPECT_EQ(lines({}).at(1).text, "") << "a line between";
    // Wrapping isn't crossed out when its bit is missing, it is just not mentioned. The order is
    // fixed and differs from the table, where "swap" stands before "free".
    EXPECT_EQ(lines({}).at(2), (TipLine{"✗ sell  ✗ drop  ✗ free  ✗ swap", TRADE}));
}

TEST_F(ItemTipsTest, what_the_reader_lacks_is_red) {
    // Level 20, merit 50 and the price 100 are each missed by one first and then met exactly, so
    // having just enough counts as enough. The range 100~300 stays plain.
    make_item(0, "[7, 7, 1, 100, 300, 50]", 20);
    auto reader = [](int64_t level, int64_t money, int64_t merit) {
        return ItemReader{.level = level, .money = money, .merit = merit};
    };
    EXPECT_THAT(
        lines(reader(19, 99, 49), ItemPrice{100}),
        ElementsAre(Field(&TipLine::text, "any school"), TipLine{"ต้องมีเลเวล 20", WRONG},
                    TipLine{"ราคาจำหน่าย : 100", WRONG}, TipLine{"แต้มคะแนนของกิจกรรม : Normal Activity (100~300)", PLAIN},
                    TipLine{"แต้มผลงาน : 50 · มี 49", WRONG}));
    std::vector<TipLine> rich = lines(reader(20, 100, 50), ItemPrice{100});
    EXPECT_TRUE(std::ranges::none_of(rich, [](const TipLine& line) { return line.color == WRONG; }));
}

TEST_F(ItemTipsTest, the_land_taxes_only_what_costs_its_usual_price) {
    // The seventh fact is the usual price, 200. A price of 199 isn't that and stays untaxed, and
    // one below 0 becomes 0.
    make_item(0, "[7, 7, 0, 0, 0, 0, 200]");
    // This has to follow make_item, which sets the share back to 0.
    item_db().land_comm = 7.5;
    EXPECT_EQ(buy_price({9, 1}, 200), 214);
    EXPECT_EQ(buy_price({9, 1}, 199), 199);
    EXPECT_EQ(buy_price({9, 1}, -5), 0);
    EXPECT_EQ(lines({}, ItemPrice{214, true}).back(), (TipLine{"รวมภาษีการค้าพื้นที่ 7.5%", TRADE}));
    // Without the tax mark there are two lines, the users and the price.
    EXPECT_EQ(lines({}, ItemPrice{199, false}).size(), 2);
}

}  // namespace
}  // namespace velkor
