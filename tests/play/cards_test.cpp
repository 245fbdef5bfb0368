/*
 * Plays through the cards and other special items of the bag, from the choice of a target to the
 * server's answer. A test fills the bag, uses a piece by its column, presses what the windows
 * offer and compares the commands sent; then it answers as the server would and looks at the bag,
 * the character or the toast. What the client changes by itself after an answer depends on which
 * order that answer belongs to, so several tests turn on the order of sending, answering and
 * losing the line. Bag spots are written as row and column, whereas commands, targets and bag keys
 * have the column first.
 */
#include "../app/on_the_green.h"
#include "core/bag.h"
#include "engine/base/text.h"
#include "engine/ui/text_area.h"
#include "engine/ui/text_field.h"
#include "hud/hud_actions.h"
#include "play/cards/card_orders.h"
#include "play/cards/stat_rent.h"
#include "windows/item_actions.h"
#include "windows/win_layer.h"
#include "world/actors.h"
#include "world/world.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// 200,N is used as type N.
constexpr Id card(int type) { return {200, uint16_t(type)}; }
// The first number is the kind and decides what goes together: both shirts have 51, so the costume
// fits the shirt but not the trousers with 54.
constexpr Id SHIRT{51, 4}, TROUSERS{54, 4}, SHIRT_COSTUME{51, 5}, HAT_COSTUME{30, 3}, SCOOTER{1, 1}, SWORD{0, 1},
    PET_CARD{142, 3}, POTION{1, 18};

// The values of this character are used further down: 900 of money is too little for a price of
// 950, the stats are what the potions take from, and of what can be dyed he wears a hat in place 0
// and a vehicle in 13.
struct CardsTest : Played {
    CardsTest() {
        take(R"({"t":"me","gaea":7,"name":"น้ำผึ้ง","level":40,"hp":[50,50],"money":900,"school":1,"map":[1,0],
                 "stats":[30,3,0,10,0,7],"statPoint":2,"puton":{"0":[30,1],"13":[1,1]}})");
        Ui::main().resize({1600, 2400});  // all of it is in view
    }

    struct Piece {
        Id id;
        Record more = {};
    };
    // In a row, from the first cell on.
    void fill(const std::vector<Piece>& pieces) {
        List all;
        for (const Piece& piece : pieces) {
            // The size before the piece is added is its column: 0, 1, 2 and so on. The message
            // carries the whole bag, so a second fill() replaces the first.
            Record item{{"x", all.size()}, {"y", 0}, {"id", piece.id.pair()}};
            for (const auto& [key, value] : piece.more) {
                set(item, key, value);
            }
            all.push_back(std::move(item));
        }
        app.dispatcher.take({{"t", "inven"}, {"list", std::move(all)}});
        wait(0.05);
    }
    void use(int column = 0) {
        use_item(app, BagSpot(app.bag, {0, column}));
        wait(0.05);
    }
    // Looks among the actions offered for this piece and runs the one with that label. FAIL()
    // leaves this function but not the test that called it, so the steps after it still run.
    void act(std::string_view label, int column) {
        BagSpot spot(app.bag, {0, column});
        for (const ItemAction* action : ItemAction::of(app, spot.item())) {
            if (action->label == label) {
                action->deed(app, spot);
                return wait(0.05);
            }
        }
        FAIL() << "nobody offers " << label;
    }
    void answer(std::string_view message) {
        take(message);
        wait(0.05);
    }
    // Empties sent and gives it back as one JSON text per line, so a comparison with the whole
    // result also proves that nothing else was sent since the last call.
    std::string take_sent() {
        std::vector<std::string> all;
        for (const Value& command : std::exchange(sent, {})) {
            // How the character stands there is no business of cards.
            if (text(command, "c") != "actState") {
                all.push_back(write_json(command));
            }
        }
        return join(all, "\n");
    }
    static bool shows(std::string_view text) { return Hand::find(text) != nullptr; }
    static void write(std::string_view field, std::string_view text) {
        // The cast gives null both when there is no such field and when it is something other than
        // a text input; either way the screen is printed.
        auto* input = dynamic_cast<TextInput*>(Hand::find(field));
        ASSERT_TRUE(input) << Hand::screen_text();
        input->select_all();
        input->insert(text);
        // Passes on the text that the field holds after the insert, which may be shorter than what
        // was given: of 120 letters the announcement keeps 90.
        input->changed(input->text());
    }
    Id costume_at(int column) { return app.bag.item({0, column}).dis; }
};

// ---- on another piece

TEST_F(CardsTest, offer_only_what_they_can_be_used_on) {
    // type is the card, targets the columns where it may be used, and op the name under which the
    // server knows the order.
    struct Case {
        int type;
        std::vector<int> targets;  // columns
        std::string op;
    };
    const Case cases[] = {{13, {2}, "cleanser"},   {23, {2}, "disjunction"}, {80, {4}, "lockkey"}, {46, {3}, "battery"},
                          {94, {1, 2}, "tlGrind"}, {81, {1, 2, 4}, "wrap"},  {89, {1}, "csrel"}};
    Record costume{{"dis", SHIRT_COSTUME.pair()}}, rented{{"cs", {{"l", {{9, 5}}}, {"end", 5}}}};
    for (const Case& c : cases) {
        SCOPED_TRACE(c.op);
        // One piece for each reason: rented stats in column 1, a costume in 2, a vehicle in 3, a
        // locked box in 4. The pet card in 5 suits none of the cards, and neither does the card
        // itself in 0.
        fill({{card(c.type)}, {TROUSERS, rented}, {SHIRT, costume}, {SCOOTER, {{"tl", 1}}}, {card(79)}, {PET_CARD}});
        use();
        std::vector<int> offered;
        // Goes through the whole row, so a target too many is noticed as well as one that is
        // missing.
        for (int column = 0; column < BagCell::COLUMNS; ++column) {
            if (shows(format("target %d,0", column))) {
                offered.push_back(column);
            }
        }
        EXPECT_EQ(offered, c.targets);
        // Nothing is chosen yet, so this must send nothing; take_sent() below would show it.
        press("ยืนยัน");
        EXPECT_EQ(toast(), "เลือกไอเทมเป้าหมายก่อน");
        press(format("target %d,0", c.targets.front()));
        press("ยืนยัน");
        // Taking off stats asks once more before the order goes out.
        if (shows("ลบสเตตัส")) {
            press("ลบสเตตัส");
        }
        EXPECT_EQ(take_sent(), format(R"({"c":"x44","op":"%s","x":%d,"y":0,"hx":0,"hy":0})", c.op, c.targets.front()));
        EXPECT_FALSE(app.winl.is_open());
    }
}

TEST_F(CardsTest, never_touch_another_piece_than_the_one_that_was_chosen) {
    fill({{card(13)}, {SHIRT, {{"dis", SHIRT_COSTUME.pair()}}}});
    use();
    press("target 1,0");
    // Same cell, same garment, same costume, but def is new. That is enough to make it another
    // piece, so the order is held back.
    fill({{card(13)}, {SHIRT, {{"dis", SHIRT_COSTUME.pair()}, {"def", 9}}}});
    press("ยืนยัน");
    EXPECT_EQ(take_sent(), "");
    EXPECT_EQ(toast(), "ไอเทมนี้ไม่อยู่ในกระเป๋าแล้ว");
    EXPECT_TRUE(app.winl.is_open()) << "he may choose another one";
    fill({{POTION}});
    press("ยืนยัน");
    EXPECT_EQ(take_sent(), "");
    EXPECT_FALSE(app.winl.is_open()) << "the card is gone";
}

TEST_F(CardsTest, an_answer_changes_the_garment_that_it_is_about) {
    // Two costumes of the same kind and two shirts that differ by def, so that two orders can be
    // on their way at once and still be told apart.
    fill({{SHIRT_COSTUME}, {SHIRT}, {SHIRT, {{"def", 4}}}, {card(94)}, {TROUSERS}, {SHIRT_COSTUME}});
    for (auto [costume, column] : {std::pair{0, 1}, {5, 2}}) {
        act("👗 ใส่คอสตูมลงบนชุด…", costume);
        EXPECT_FALSE(shows("target 4,0")) << "these are trousers";
        press(format("target %d,0", column));
        press("ยืนยัน");
        wait(0.5);
    }
    EXPECT_EQ(take_sent(), R"({"c":"x44","op":"disguise","x":1,"y":0,"hx":0,"hy":0,"cid":[51,5]})"
                           "\n"
                           R"({"c":"x44","op":"disguise","x":2,"y":0,"hx":5,"hy":0,"cid":[51,5]})");
    // Answers name no cell. The first one belongs to the order sent first, for column 1, and the
    // second to the one for column 2; mixed up, the costume would land on the refused shirt.
    answer(R"({"t":"x44","k":"disguise","fb":6})");
    EXPECT_EQ(toast(), "ชุดนี้มีคอสตูมอยู่แล้ว");
    answer(R"({"t":"x44","k":"disguise","fb":1})");
    EXPECT_FALSE(costume_at(1)) << "this one was refused";
    EXPECT_EQ(costume_at(2), SHIRT_COSTUME);

    wait(0.5);
    act("👗 ใส่คอสตูมลงบนชุด…", 0);
    press("target 1,0");
    press("ยืนยัน");
    // Another kind of order goes out before the answer to the costume has come. The late answer
    // then changes nothing in the bag.
    use(3);
    press("target 4,0");
    press("ยืนยัน");
    answer(R"({"t":"x44","k":"disguise","fb":1})");
    EXPECT_FALSE(costume_at(1)) << "something else was done since";
}

TEST_F(CardsTest, answers_that_were_lost_with_the_connection_are_not_waited_for) {
    fill({{SHIRT_COSTUME}, {SHIRT}, {SHIRT, {{"def", 4}}}});
    for (int column : {1, 2}) {
        act("👗 ใส่คอสตูมลงบนชุด…", 0);
        press(format("target %d,0", column));
        press("ยืนยัน");
        if (column == 1) {
            // The order for column 1 is forgotten together with the line. If it were still waited
            // for, the answer below would be taken for it and dress the wrong shirt.
            lose_line();
        }
    }
    answer(R"({"t":"x44","k":"disguise","fb":1})");
    EXPECT_FALSE(costume_at(1));
    EXPECT_EQ(costume_at(2), SHIRT_COSTUME);
}

TEST_F(CardsTest, a_costume_that_is_taken_off_takes_its_time_along) {
    fill({{card(13)}, {SHIRT, {{"dis", SHIRT_COSTUME.pair()}, {"td", 1000}, {"pd", 60}}}});
    use();
    press("target 1,0");
    press("ยืนยัน");
    answer(R"({"t":"x44","k":"cleanser","fb":1})");
    // A copy, so the costume put back on it below doesn't touch the bag. With td and pd left
    // behind, end_of_garment() would reckon an end for the new costume from the old one's time.
    Record garment = record(app.bag.inv, "1,0");
    EXPECT_FALSE(garment.contains("dis"));
    set(garment, "dis", SHIRT_COSTUME.pair());
    EXPECT_EQ(end_of_garment(garment), 0) << "the next one has a time of its own";
}

TEST_F(CardsTest, answers_have_their_words) {
    take_lines();
    // The same fb means different things by kind: 1 puts a costume on but is a failure for the
    // battery, and 6 refuses a costume but opens a box.
    answer(R"({"t":"x44","k":"battery","fb":1})");
    EXPECT_EQ(toast(), "เติมแบตไม่สำเร็จ (1)");
    // The toast of the battery is still there because this answer brings none of its own.
    answer(R"({"t":"x44","k":"cstat","fb":8})");
    EXPECT_EQ(toast(), "เติมแบตไม่สำเร็จ (1)") << "nothing is said";
    EXPECT_THAT(take_lines(), IsEmpty());
    answer(R"({"t":"x44","k":"lockbox","fb":6})");
    EXPECT_THAT(take_lines(), ElementsAre("เปิดกล่องแล้ว 🎉"));
}

// ---- by themselves

TEST_F(CardsTest, a_school_is_left_when_the_server_says_so) {
    // 84 leads to the school he is in already and is refused without asking the server; 85 leads
    // to the other one.
    fill({{card(84)}, {card(85)}});
    use();
    EXPECT_EQ(toast(), "คุณอยู่สถาบัน ตะวัน อยู่แล้ว");
    use(1);
    EXPECT_TRUE(shows("สถาบันตะวัน  ➜  สถาบันจันทรา"));
    press("เปลี่ยนสถาบัน");
    EXPECT_EQ(take_sent(), R"({"c":"x44","op":"school","x":1,"y":0,"school":2})");
    // Sending changes nothing yet. The school moves from 1 to 2 with the answer.
    EXPECT_EQ(app.own_character.school(), 1);
    answer(R"({"t":"x44","k":"school","fb":1})");
    EXPECT_EQ(app.own_character.school(), 2);
}

TEST_F(CardsTest, colours_are_for_what_is_worn) {
    fill({{card(65)}, {card(62)}});
    use();
    // He wears a hat but no shirt, so the hat alone is offered.
    EXPECT_TRUE(shows("หมวก"));
    EXPECT_FALSE(shows("เสื้อ"));
    press("swatch 0");
    press("ย้อมสี");
    EXPECT_EQ(take_sent(),
              R"({"c":"x44","op":"costumeColor","x":0,"y":0,"slot":0,"main":4290012250,"sub":4288716960})");
    use(1);
    // The vehicle is changed while the window is open, so the colour must not go to the new one.
    // The write also leaves him without his hat, which is why the first card finds nothing to dye
    // afterwards.
    app.own_character.write({{"puton", {{"13", {703, 658}}}}});
    press("ย้อมสี");
    EXPECT_EQ(take_sent(), "") << "another vehicle than the one that was asked about";
    use(0);
    EXPECT_EQ(toast(), "ต้องสวมชุดที่ย้อมสีได้ก่อน");
}

TEST_F(CardsTest, rockets_go_off_ahead) {
    fill({{card(15)}});
    use();
    EXPECT_EQ(take_sent(), "") << "there is no world";
    World& world = enter_green(app);
    use();
    ASSERT_EQ(sent.size(), 1U);
    // Brings the place that was sent back into the coordinates of the world. Height is left out,
    // and the distance over the ground has to be 15.
    Vec3 place = WorldMap::g2v(at(sent[0], "pos")) - world.actors.player->position();
    EXPECT_NEAR(std::hypot(place.x, place.z), 15, 0.1);
}

// On a slow line he believes that nothing has happened.
TEST_F(CardsTest, are_used_again_only_after_the_answer) {
    // choice is the button that sends the order, and answer is what frees the card again. For the
    // point card this is the new number of cards in the cell, not an answer of its own kind.
    struct Case {
        int type;
        std::string choice, answer;
    };
    for (const Case& c : {Case{93, "ใช้เลย", R"({"t":"x44","k":"expCapsule","fb":4})"},
                          Case{65, "ย้อมสี", R"({"t":"x44","k":"costumeColor","fb":5})"},
                          Case{18, "ล็อกเกอร์ 3", R"({"t":"x44","k":"storageCard","fb":1})"},
                          Case{67, "ใช้บัตร", R"({"t":"invnum","x":0,"y":0,"n":4})"}}) {
        SCOPED_TRACE(c.type);
        // A stack of five, so that the card is still there for the second and third attempt.
        fill({{card(c.type), {{"n", 5}}}});
        auto is_sent = [&] {
            // Clears what came in between. A point card is followed by psOpen a second later, and
            // that would otherwise pass for a second use.
            take_sent();
            use();
            press(c.choice);
            return take_sent() != "";
        };
        EXPECT_TRUE(is_sent());
        // Three seconds without an answer don't free the card; time alone is not enough.
        wait(3);
        EXPECT_FALSE(is_sent());
        EXPECT_THAT(toast(), testing::HasSubstr("ยังรอคำตอบ"));
        answer(c.answer);
        wait(0.5);
        EXPECT_TRUE(is_sent());
    }
}

// ---- stats

TEST_F(CardsTest, points_of_stats_are_taken_back_as_chosen) {
    fill({{card(64)}, {card(111)}});
    use();
    press("ใช้น้ำยา");
    EXPECT_EQ(toast(), "เลือกค่าที่จะลดอย่างน้อย 1 แต้ม");
    // stat 1 has 3 points, so +5 takes 3. stat 0 then gets 5, and of the next 5 just 2 fit under
    // the limit of 10. For stat 3 nothing is left, which gives [7,3,0,0,0,0].
    press("stat 1 +5");
    press("stat 0 +5");
    press("stat 0 +5");
    press("stat 3 +1");
    EXPECT_TRUE(shows("เลือกแล้ว 10 / 10"));
    press("ใช้น้ำยา");
    EXPECT_EQ(take_sent(), R"({"c":"x42","op":"reset","x":0,"y":0,"amount":10,"itemType":64,"stats":[7,3,0,0,0,0]})");
    answer(R"({"t":"x42","k":"reset","fb":1,"stats":10,"skills":4,"reset":[7,3,0,0,0,0]})");
    // 30 - 7 = 23 and 3 - 3 = 0, while the 10 points are added to the 2 that were free.
    EXPECT_EQ(write_json(at(app.own_character.me, "stats")), "[23,0,0,10,0,7]");
    EXPECT_EQ(integer(app.own_character.me, "statPoint"), 12);

    use(1);  // 30 of 40 points
    // Here nothing is chosen, and the window gives an estimate in proportion: 23 of the 40 points
    // are in stat 0, so it loses 30 * 23 / 40 = 17.25 and keeps 5.75, shown as 6. The order
    // carries zeros for all stats.
    EXPECT_TRUE(shows("→ ≈6"));
    press("ใช้น้ำยา");
    EXPECT_EQ(take_sent(), R"({"c":"x42","op":"reset","x":1,"y":0,"amount":30,"itemType":11,"stats":[0,0,0,0,0,0]})");
}

TEST(StatRentTest, keeps_to_what_goes_together) {
    // The id must be in the list, for the result of the search is used without a look at the end.
    auto stat = [](int id) -> const StatRent::Stat& {
        return *std::ranges::find(StatRent::stats(), id, &StatRent::Stat::id);
    };
    StatRent hat(0);
    hat.set(stat(1), 40);
    // A garment has 150 points to deal. 40 are gone, so the 1000 asked for are cut to 110.
    hat.set(stat(9), 1000);
    EXPECT_EQ(hat.points(9), 110) << "all that is left";
    EXPECT_FALSE(hat.can_have(stat(26))) << "hats don't offer it";

    StatRent gloves(3);
    gloves.set(stat(23), 99);
    // Here the limit of the stat itself cuts in, at 40, although more points are left.
    EXPECT_EQ(gloves.points(23), 40);
    for (int rival : {20, 21, 22}) {
        EXPECT_FALSE(gloves.can_have(stat(rival)));
    }
    // Setting a stat to 0 gives it up and lifts the bar on its rivals. The bar works both ways:
    // with 20 chosen, 23 is refused.
    gloves.set(stat(23), 0);
    gloves.set(stat(20), 5);
    EXPECT_FALSE(gloves.can_have(stat(23)));
    gloves.set(stat(1), 5);
    gloves.set(stat(2), 5);
    EXPECT_FALSE(gloves.can_have(stat(3))) << "two of this group";
    EXPECT_FALSE(gloves.can_have(stat(8))) << "the same as one that was chosen";
    // A stat that is chosen already can still be changed, even when its group is full.
    EXPECT_TRUE(gloves.can_have(stat(2)));
    // Both cost three points for one: 120 / 3 = 40 and 45 / 3 = 15.
    EXPECT_EQ(StatRent::written(stat(1), 120), "+40.00%");
    EXPECT_EQ(StatRent::written(stat(2), 45), "+15");
}

TEST_F(CardsTest, garments_that_end_too_soon_take_no_rent) {
    constexpr int64_t NOW = 1'800'000'000, DAY = 86400;
    // Gives the short reason why a garment can't take the stats of card 87 at the moment NOW, or
    // an empty text when it can.
    auto why = [](Id id, Record more) {
        set(more, "id", id.pair());
        std::optional<NoRent> reason = why_no_rent(more, item_db().get_def(id), card(87), NOW);
        return reason ? reason->brief : "";
    };
    EXPECT_EQ(length_of_rent(card(87)), 30 * DAY) << "as its name says";
    EXPECT_EQ(why(SHIRT, {}), "ไม่ใช่ชุดแฟชั่น");
    EXPECT_EQ(why(SWORD, {}), "");
    EXPECT_EQ(why(HAT_COSTUME, {{"bt", NOW}}), "ชุดเหลือ 3 วัน");
    // This costume lasts 30 days from bt, as long as the rent. A shortfall of 599 seconds is let
    // pass and one of 600 is not; the rest of 29 days, 23 hours and 50 minutes is then told
    // without the minutes.
    EXPECT_EQ(why(SHIRT_COSTUME, {{"bt", NOW - 599}}), "");
    EXPECT_EQ(why(SHIRT_COSTUME, {{"bt", NOW - 600}}), "ชุดเหลือ 29 วัน 23 ชม.");
    // Rented stats stand in the way until their end: one second before it the garment is refused,
    // at the very second it is free again.
    Record dressed{{"dis", SHIRT_COSTUME.pair()}, {"cs", {{"l", {{9, 5}}}, {"end", NOW + 1}}}};
    EXPECT_EQ(why(SHIRT, dressed), "มีสเตตัสแล้ว");
    dressed["cs"].as_object()["end"] = NOW;
    EXPECT_EQ(why(SHIRT, dressed), "");
    // Less than a minute is told as one minute, and next to days and hours the minutes are
    // dropped: 86400 + 3660 seconds are a day and an hour.
    EXPECT_EQ(duration_text(59), "1 นาที");
    EXPECT_EQ(duration_text(DAY + 3660), "1 วัน 1 ชม.");
}

TEST_F(CardsTest, whoever_hesitates_keeps_the_points_that_he_dealt) {
    fill({{card(87)}, {SHIRT, {{"dis", SHIRT_COSTUME.pair()}}}, {TROUSERS}});
    use();
    // A garment that doesn't fit can be pressed to read why, but it doesn't count as chosen, as
    // the toast below shows.
    press("target 2,0");
    EXPECT_TRUE(shows("กางเกงออกเดินทาง — ใช้สำหรับชุดแฟชั่นเท่านั้น — ต้องเป็นชุดแฟชั่น (คอสตูม) หรือชุดที่ใส่คอสตูมทับไว้แล้ว"));
    press("ยืนยัน");
    EXPECT_EQ(toast(), "เลือกไอเทมเป้าหมายก่อน");
    press("target 1,0");
    press("ยืนยัน");
    press("ยืนยัน");
    EXPECT_EQ(toast(), "กรุณาเลือกสเตตัส");
    press("stat 9 +10");
    // The most that stat 1 takes is 120. With the 10 on stat 9 that makes 130 of 150, so 20 are
    // left over.
    press("stat 1 สุด");
    press("ยืนยัน");
    EXPECT_TRUE(shows("HP +10 · EXP +40.00%"));
    EXPECT_TRUE(shows("⚠ ยังเหลือแต้ม 20 แต้ม — แต้มที่เหลือจะหายไป"));
    // Going back from the last question must keep what was dealt. The next +10 then makes 20 on
    // stat 9 instead of starting again at 10.
    app.winl.go_back();
    wait(0.05);
    EXPECT_TRUE(shows("แต้มที่เหลือ 20 / 150"));
    press("stat 9 +10");
    press("ยืนยัน");
    press("ยืนยันเช่าสเตตัส");
    EXPECT_EQ(take_sent(), R"({"c":"x44","op":"cstat","x":1,"y":0,"hx":0,"hy":0,"inv":[[9,20],[1,120]]})");
    EXPECT_FALSE(app.winl.is_open());
    answer(R"({"t":"x44","k":"cstat","fb":1})");
    wait(2.1);
    // The client writes the stats down by itself after the answer, without an end, so that the
    // card that removes them finds something to remove.
    EXPECT_EQ(write_json(at(at(app.bag.inv, "1,0"), "cs")), R"({"l":[[9,20],[1,120]]})") << "or nobody could remove it";
}

// ---- boxes, words and ways

TEST_F(CardsTest, boxes_show_what_is_in_them) {
    fill({{card(91)}, {card(22)}});
    act("ดูของในกล่อง", 1);
    // The share lies close to the edge between two roundings, so both are accepted.
    EXPECT_TRUE(shows("48.2%") || shows("48.3%")) << Hand::screen_text();
    EXPECT_TRUE(shows("0.25%"));
    press("ปิด");
    use();
    press("รับไอเทม");
    EXPECT_EQ(toast(), "เลือกไอเทมก่อน");
    // The button is named after the id and the name from the item table, so the text is put
    // together the same way here.
    auto* second = dynamic_cast<Button*>(Hand::find("item 200,33 " + std::string(item_db().name_of({200, 33}))));
    ASSERT_TRUE(second);
    second->press();
    wait(0.05);
    press("รับไอเทม");
    // sel counts from 0, so the second item goes out as 1.
    EXPECT_EQ(take_sent(), R"({"c":"x42","op":"selbox","x":0,"y":0,"sel":1})");
}

TEST_F(CardsTest, everybody_hears_one_line) {
    app.hud_actions.open("LOUD");
    EXPECT_EQ(toast(), "ต้องมีโทรโข่งในกระเป๋า");
    fill({{POTION}, {card(14), {{"n", 3}}}});
    app.hud_actions.open("LOUD");
    wait(0.05);
    EXPECT_TRUE(shows("ใช้โทรโข่ง 1 ครั้งต่อข้อความ · มีอยู่ 3 ครั้ง"));
    // Blanks and line breaks alone count as no text.
    write("announcement", " \n ");
    press("📢 ประกาศ");
    EXPECT_EQ(toast(), "พิมพ์ข้อความก่อน");
    write("announcement", std::string(120, 'a'));
    EXPECT_TRUE(shows("90/90"));
    // The line break becomes a space and the blank at the end is cut off, so the announcement is a
    // single line.
    write("announcement", "ขายดาบ\nราคาถูก ");
    press("📢 ประกาศ");
    constexpr char SAID[] = R"({"c":"x42","op":"loud","x":1,"y":0,"text":"ขายดาบ ราคาถูก"})";
    EXPECT_EQ(take_sent(), SAID);

    // After a failure the text is kept for another try; after fb 1 the field is empty again.
    answer(R"({"t":"x42","k":"loud","fb":0})");
    wait(0.5);
    app.hud_actions.open("LOUD");
    wait(0.05);
    press("📢 ประกาศ");
    EXPECT_EQ(take_sent(), SAID) << "it needn't be written again";
    answer(R"({"t":"x42","k":"loud","fb":1})");
    app.hud_actions.open("LOUD");
    wait(0.05);
    EXPECT_TRUE(shows("0/90"));
}

TEST_F(CardsTest, taxis_stop_where_they_are_in_service) {
    fill({{card(54)}});
    app.hud_actions.open("TAXI");
    wait(0.05);
    EXPECT_TRUE(shows("🚏 ป้าย 3 · 30"));
    EXPECT_FALSE(shows("stop 0 3")) << "out of service";
    press("stop 1 1");
    // Turning down the question leads back to the choice of stops and sends nothing.
    press("ยกเลิก");
    EXPECT_TRUE(shows("🚕 แท็กซี่ — เลือกจุดหมาย"));
    press("stop 1 1");
    press("ยืนยันเรียกแท็กซี่");
    EXPECT_EQ(take_sent(), R"({"c":"x42","op":"taxi","x":0,"y":0,"map":1,"stop":1})");
    EXPECT_FALSE(app.winl.is_open());
    // An answer without words of its own still gets a general one.
    answer(R"({"t":"x42","k":"taxi","fb":9})");
    EXPECT_EQ(toast(), "เรียกแท็กซี่ไม่สำเร็จ");
}

TEST_F(CardsTest, what_was_sold_is_bought_back) {
    app.hud_actions.open("REBUY");
    wait(0.05);
    EXPECT_EQ(take_sent(), R"({"c":"x45","op":"rebuyList"})");
    EXPECT_TRUE(shows("ยังไม่มีไอเทมให้ซื้อคืน"));
    answer(R"({"t":"x45","k":"rebuyList","list":[{"key":5,"id":[0,1],"price":950,"dmg":7}]})");
    // The same key comes twice and must make one entry; otherwise a rebuy 6 would still be there
    // after the purchase below.
    for (int i = 0; i < 2; ++i) {
        tell(R"({"t":"x45","k":"rebuyAdd","key":6,"id":[1,18],"price":40,"turn":3})");
    }
    EXPECT_TRUE(shows("จำนวน 3"));
    EXPECT_TRUE(shows("950 ทอง"));
    EXPECT_FALSE(shows("rebuy 5")) << "too dear";
    press("rebuy 6");
    // Pressed twice before any answer, but ordered once.
    press("rebuy 6");
    EXPECT_EQ(take_sent(), R"({"c":"x45","op":"rebuy","key":6})");
    tell(R"({"t":"x45","k":"rebuyFb","fb":3,"key":6})");
    // A failed purchase leaves the entry in the list; fb 1 takes it out.
    EXPECT_EQ(toast(), "กระเป๋าเต็ม");
    EXPECT_TRUE(shows("rebuy 6"));
    tell(R"({"t":"x45","k":"rebuyFb","fb":1,"key":6})");
    EXPECT_FALSE(shows("rebuy 6"));
    tell(R"({"t":"money","money":1000})");
    EXPECT_TRUE(shows("rebuy 5")) << "now it can be paid";
}

TEST_F(CardsTest, points_are_counted_a_moment_later) {
    fill({{card(67)}});
    use();
    EXPECT_TRUE(shows("เพิ่มแต้ม Point Shop 500 แต้ม"));
    press("ใช้บัตร");
    EXPECT_EQ(take_sent(), R"({"c":"x42","op":"pointCard","x":0,"y":0})");
    wait(1);
    // The points are asked for a second after the card was used, not together with it.
    EXPECT_EQ(take_sent(), R"({"c":"psOpen"})");
}

}  // namespace
}  // namespace velkor
