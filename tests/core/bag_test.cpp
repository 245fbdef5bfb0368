#include "../app/on_the_green.h"
#include "core/bag_sort.h"
#include "core/bag_spot.h"
#include "engine/base/text.h"
#include "items/item_db.h"

#include <algorithm>
#include <array>

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

struct BagTest : Played {
    Bag& bag = app.bag;

    // "0,0 1,18x5+2": cells, kinds, numbers and grades.
    void fill(std::string_view items) {
        List all;
        for (const std::string& item : split(items, " | ")) {
            all.push_back(record_of(item));
        }
        app.dispatcher.take({{"t", "inven"}, {"list", std::move(all)}});
    }
    void add(std::string_view item) { app.dispatcher.take({{"t", "invadd"}, {"item", record_of(item)}}); }
    static Value record_of(std::string_view item) {
        std::vector<std::string> parts = split(item, " ");
        Id id = Id::from_key(parts[1]);
        Value record{
            {"x", whole_number(parts[0].substr(0, 1))}, {"y", whole_number(parts[0].substr(2))}, {"id", id.pair()}};
        if (parts.size() > 2) {
            set(record.as_object(), "n", whole_number(parts[2]));
        }
        return record;
    }
    std::string shown() const {
        std::vector<std::string> all;
        for (const Bag::Lying& lying : bag.in_order()) {
            all.push_back(lying.cell.key() + " " + lying.item.id.key() + " " + std::to_string(lying.item.n));
        }
        return join(all, " | ");
    }
    std::string cell(const BagSpot& spot) const { return spot ? spot.cell()->key() : "gone"; }
    std::string next_free(int rows) { return bag.free_cell(rows).value_or(BagCell{.y = 99}).key(); }
};

TEST_F(BagTest, knows_what_is_in_it) {
    take(R"({"t":"me","gaea":7,"money":10,"invLine":3})");
    fill("3,1 1,18 5 | 0,0 0,1 | 5,0 1,18 7");
    EXPECT_EQ(shown(), "0,0 0,1 1 | 5,0 1,18 7 | 3,1 1,18 5");
    EXPECT_EQ(bag.count_of({1, 18}), 12);
    EXPECT_EQ(bag.find({1, 18})->key(), "3,1");
    EXPECT_FALSE(bag.find({1, 19}));
    EXPECT_EQ(bag.rows(), 10);
    take(R"({"t":"pickMoney","money":1240,"got":1230})");
    take(R"({"t":"pickMoney","got":5})");
    EXPECT_EQ(bag.money(), 1240);
    EXPECT_THAT(take_lines(), ElementsAre("เก็บเงินได้ 1,230 เหรียญ", "เก็บเงินได้ 5 เหรียญ"));
    take(R"({"t":"landComm","comm":7.5})");
    EXPECT_EQ(item_db().land_comm, 7.5);
    take(R"({"t":"land","guid":3})");
    EXPECT_EQ(item_db().land_comm, 0);
    EXPECT_THAT(take_lines(), ElementsAre("ภาษีการค้าในพื้นที่นี้เปลี่ยนเป็น 7.5%"));
}

TEST_F(BagTest, quick_taps_go_to_different_cells) {
    fill("0,0 0,1 | 2,0 0,1");
    EXPECT_EQ(next_free(1) + " " + next_free(1), "1,0 3,0");
    add("1,0 0,4");
    take(R"({"t":"invdel","x":2,"y":0})");
    EXPECT_EQ(next_free(1) + " " + next_free(1) + " " + next_free(1), "2,0 4,0 5,0");
    EXPECT_EQ(next_free(1), "0,99") << "full";
    wait(2.1);
    EXPECT_EQ(next_free(1), "2,0") << "nothing came";
}

TEST_F(BagTest, a_spot_is_its_piece_and_not_its_cell) {
    fill("0,0 0,1 | 1,0 1,18 5 | 2,0 142,3");
    BagSpot sword(bag, {0, 0}), potion(bag, {0, 1}), card(bag, {0, 2}), nothing(bag, {5, 5});
    EXPECT_EQ(cell(sword) + " " + cell(potion) + " " + cell(nothing), "0,0 1,0 gone");
    take(R"({"t":"invnum","x":1,"y":0,"n":4})");
    EXPECT_EQ(cell(potion), "1,0");
    take(R"({"t":"itemUpd","x":0,"y":0,"id":[0,1],"dmg":12})");
    EXPECT_EQ(cell(sword), "gone") << "nobody agreed to sell it with +12";
    take(R"({"t":"itemUpd","x":2,"y":0,"id":[142,3],"def":1})");
    EXPECT_EQ(cell(card), "gone");
    EXPECT_EQ(card.cell(BagSpot::Same::KIND)->key(), "2,0");
    take(R"({"t":"invdel","x":1,"y":0})");
    add("1,0 0,14");
    EXPECT_EQ(cell(potion), "gone");
}

TEST_F(BagTest, is_sorted_by_kind_and_rank) {
    struct Case {
        std::string_view items, moves;
    };
    for (const Case& c : {
             Case{"0,0 0,4 | 1,0 1,18 | 2,0 51,5", R"([[1,0],[0,1]])"},  // potion, weapon, then a better coat
             {"3,0 0,1 | 0,1 0,1", R"([[3,0],[6,1]])"},                  // equal ones keep their order
             {"0,0 1,18 99 | 1,0 1,18 9", "nothing"},
             {"0,0 1,18 9 | 1,0 1,18 99", "[]"},
         }) {
        fill(c.items);
        sent.clear();
        app.bag_sort.sort();
        EXPECT_EQ(sent.empty() ? "nothing" : write_json(at(sent[0], "moves")), c.moves) << c.items;
        EXPECT_EQ(!sent.empty() && truth(sent[0], "pile"), c.moves == "[]") << c.items;
        take(R"({"t":"invSortFail"})");
    }
}

TEST_F(BagTest, gear_that_counts_nothing_is_still_there_after_a_sort) {
    take(R"({"t":"inven","list":[{"x":3,"y":0,"id":[0,1],"n":0},{"x":4,"y":0,"id":[1,18],"n":5}]})");
    app.bag_sort.sort();
    take(R"({"t":"invSortEnd","pile":true})");
    EXPECT_EQ(bag.in_order().size(), 2u);
    EXPECT_TRUE(bag.find({0, 1}));
}

TEST_F(BagTest, sorting_moves_what_is_there_by_then) {
    fill("0,0 0,1 | 1,0 1,18 60 | 4,0 1,18 50 | 5,0 300,1 3");
    BagSpot sword(bag, {0, 0}), second(bag, {0, 4});
    app.bag_sort.sort();
    app.bag_sort.sort();
    EXPECT_EQ(sent.size(), 1) << "one at a time";
    // Meanwhile a potion is drunk, the last stone goes, and something is found.
    take(R"({"t":"invnum","x":1,"y":0,"n":59})");
    take(R"({"t":"invdel","x":5,"y":0})");
    add("3,0 0,14");
    take(R"({"t":"invSortEnd","pile":false})");
    EXPECT_EQ(shown(), "0,0 1,18 59 | 1,0 1,18 50 | 2,0 0,1 1 | 3,0 0,14 1");
    EXPECT_EQ(cell(sword) + " " + cell(second), "2,0 1,0");

    app.bag_sort.sort();
    take(R"({"t":"invSortEnd","pile":true})");
    EXPECT_EQ(shown(), "0,0 1,18 99 | 1,0 1,18 10 | 2,0 0,14 1 | 3,0 0,1 1");
    take(R"({"t":"invSortEnd","pile":true})");
    EXPECT_EQ(bag.sorts(), 2) << "nobody had asked";
}

TEST_F(BagTest, a_sort_on_a_slow_line_is_never_without_a_word) {
    fill("0,0 0,1 | 1,0 1,18");
    app.bag_sort.sort();
    wait(1);
    EXPECT_EQ(toast(), "กำลังจัดเรียงกระเป๋า…");
    app.notices.toast("");
    app.bag_sort.sort();
    EXPECT_EQ(toast(), "กำลังจัดเรียงกระเป๋า…") << "to the second press too";
}

TEST_F(BagTest, no_command_names_a_cell_until_a_sort_is_answered) {
    const Value drug{{"c", "drug"}, {"x", 0}, {"y", 0}}, rocket{{"c", "x44"}, {"hx", 0}, {"hy", 0}},
        letter{{"c", "postSend"}, {"item", {{"x", 0}, {"y", 0}}}};
    auto held = [&] {
        return std::ranges::count_if(std::array{&drug, &rocket, &letter}, [](auto* one) { return !net().send(*one); });
    };
    for (const char* answer : {R"({"t":"invSortEnd"})", R"({"t":"invSortFail"})", R"({"t":"inven","list":[]})"}) {
        fill("0,0 0,1 | 1,0 1,18");
        EXPECT_EQ(held(), 0);
        app.bag_sort.sort();
        EXPECT_EQ(held(), 3);
        EXPECT_TRUE(net().send({{"c", "postSend"}, {"item", nullptr}}));
        EXPECT_TRUE(net().send({{"c", "move"}, {"from", {1, 2}}, {"to", {3, 4}}}));
        wait(5);
        EXPECT_EQ(held(), 3);
        take(answer);
        EXPECT_EQ(held(), 0) << answer;
    }
}

TEST_F(BagTest, a_sort_that_nobody_answers_opens_the_bag_again) {
    const Value drug{{"c", "drug"}, {"x", 0}, {"y", 0}};
    fill("0,0 0,1 | 1,0 1,18");
    app.bag_sort.sort();
    wait(5.9);
    EXPECT_FALSE(net().send(drug));
    take_lines();
    wait(0.2);
    EXPECT_THAT(take_lines(), ElementsAre("เรียงไอเทมไม่สำเร็จ (เซิร์ฟเวอร์ไม่ตอบ)"));
    EXPECT_TRUE(net().send(drug));
    take(R"({"t":"invSortEnd"})");
    EXPECT_EQ(shown(), "0,0 0,1 1 | 1,0 1,18 1");
    sent.clear();
    app.bag_sort.sort();
    EXPECT_EQ(sent.size(), 1u);
}

TEST_F(BagTest, what_is_found_where_something_else_should_go_keeps_nobody_waiting) {
    fill("1,0 1,18 | 2,0 0,1");
    app.bag_sort.sort();
    add("0,0 0,14");
    take(R"({"t":"invSortEnd","pile":false})");
    EXPECT_EQ(shown(), "0,0 1,18 1 | 1,0 0,1 1");
    EXPECT_TRUE(net().send({{"c", "drug"}, {"x", 0}, {"y", 0}}));
}

TEST_F(BagTest, stacks_close_up_when_they_are_put_together) {
    fill("0,0 1,40 9 | 1,0 1,40 9 | 2,0 1,40 9 | 3,0 310,1");
    BagSpot last(bag, {0, 2}), letter(bag, {0, 3});
    app.bag_sort.sort();
    take(R"({"t":"invSortEnd","pile":true})");
    EXPECT_EQ(shown(), "0,0 1,40 20 | 1,0 1,40 7 | 2,0 310,1 1");
    EXPECT_EQ(cell(last) + " " + cell(letter), "gone 2,0");
}

}  // namespace
}  // namespace velkor
