#include "core/bag.h"
#include "../app/on_the_green.h"
#include "engine/base/text.h"
#include "hud/hud_actions.h"
#include "items/item_grid.h"
#include "play/bag/wish_list.h"
#include "play/trade/trade.h"
#include "windows/item_actions.h"
#include "windows/used_up.h"
#include "windows/win_layer.h"
#include "world/actors.h"
#include "world/world.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

constexpr Id UNKNOWN{999, 9}, SWORD{0, 1}, POTION{1, 18}, BIG_POTION{1, 19}, RARE{0, 14}, QBOX{9, 1}, WOOL{300, 1};

struct BagWindowTest : Played {
    BagWindowTest() { take(R"({"t":"me","gaea":7,"name":"น้ำผึ้ง","level":40,"hp":[50,50],"money":1234,"invLine":0})"); }

    struct Piece {
        Id id;
        int64_t n = 1;
        int grade = 0;
        Id costume = {};
    };
    static Value record_of(const Piece& piece, size_t cell) {
        Record record{{"x", cell % 6}, {"y", cell / 6}, {"id", piece.id.pair()}, {"n", piece.n}, {"dmg", piece.grade}};
        if (piece.costume) {
            set(record, "dis", piece.costume.pair());
        }
        return record;
    }
    void fill(const std::vector<Piece>& pieces) {
        List all;
        for (const Piece& piece : pieces) {
            all.push_back(record_of(piece, all.size()));
        }
        app.dispatcher.take({{"t", "inven"}, {"list", std::move(all)}});
        wait(0.05);
    }
    void open() {
        app.hud_actions.open("MENU_INVENTORY_BUTTON");
        wait(0.05);
    }
    static ItemGrid& grid() { return *Ui::main().root().all<ItemGrid>().front(); }
    void choose(int index) {
        grid().tapped(index);
        wait(0.05);
    }
    static void press_one(std::string_view label) {
        for (Button* button : Ui::main().root().all<Button>()) {
            if (button->visible_in_tree() && button->text() == label) {
                button->press();
                return wait(0.05);
            }
        }
        FAIL() << label << " isn't there:\n" << Hand::screen_text();
    }
    // What the server hears, or else the player.
    std::string use(Id kind) {
        fill({{kind}});
        sent.clear();
        lines.clear();
        use_item(app, BagSpot(app.bag, {}));
        return !sent.empty() ? write_json(sent[0]) : !lines.empty() ? lines[0] : "";
    }
};

TEST_F(BagWindowTest, using_an_item_does_what_its_kind_is_for) {
    EXPECT_EQ(use(SWORD), R"({"c":"equip","slot":5,"x":0,"y":0})");
    EXPECT_EQ(use(UNKNOWN), R"({"c":"drug","x":0,"y":0})");
    EXPECT_EQ(use({200, 90}), R"({"c":"invUse","kind":"expcard","x":0,"y":0})");
    EXPECT_EQ(use({200, 69}), R"({"c":"productLearn","id":4522184,"x":0,"y":0})");
    EXPECT_EQ(use(WOOL), "ปุยนุ่นฟูๆ: ไอเทมนี้ใช้งานจากช่องเก็บของโดยตรงไม่ได้");
    EXPECT_THAT(use({1, 40}), HasSubstr("lunchbox"));
    take(R"({"t":"me","gaea":7,"level":5})");
    EXPECT_EQ(use({1, 19}), "น้ำแดงขวดใหญ่: ต้องการเลเวล 10");
    take(R"({"t":"me","gaea":7,"level":5,"cls":2})");
    EXPECT_EQ(use(SWORD), R"({"c":"equip","slot":5,"x":0,"y":0})");
    EXPECT_EQ(use({11, 1}), "ธนูไม้ฝรั่ง: อาชีพของคุณใช้ไม่ได้");
}

TEST_F(BagWindowTest, shows_what_is_in_it_and_keeps_the_choice_while_the_bag_changes) {
    fill({{SWORD}, {POTION, 5}, {WOOL, 9}});
    open();
    EXPECT_TRUE(Hand::find("3 / 42"));
    EXPECT_TRUE(Hand::find("💰 1,234"));
    press("drug");
    EXPECT_EQ(grid().cells().size(), 1);
    choose(0);
    EXPECT_TRUE(Hand::find("น้ำแดงขวดเล็ก ×5"));
    take(R"({"t":"invnum","x":1,"y":0,"n":4})");
    wait(0.05);
    EXPECT_TRUE(Hand::find("น้ำแดงขวดเล็ก ×4"));
    press_one("ใช้");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"drug","x":1,"y":0})"));
    take(R"({"t":"invdel","x":1,"y":0})");
    wait(0.05);
    EXPECT_TRUE(grid().cells().empty());
    EXPECT_FALSE(Hand::find("ใช้")) << "what is gone can't be used";
    open();
    EXPECT_FALSE(app.winl.cur()) << "the same button closes it";
}

TEST_F(BagWindowTest, what_comes_of_a_card_is_told_where_the_window_hides_the_chat) {
    constexpr Id MORE_ROOM{200, 17};
    fill({{MORE_ROOM}});
    open();
    auto receive = [](Played& played, int cell) {
        played.take(format(R"({"t":"invadd","isNew":true,"item":{"x":%d,"y":1,"id":[1,18],"n":2}})", cell));
        wait(0.1);
    };
    receive(*this, 0);
    EXPECT_EQ(toast(), "") << "it came by itself";
    Ui::main().take_input({Touch{.phase = Touch::PRESS, .position = {640, 700}}, now()});
    Ui::main().take_input({Touch{.phase = Touch::RELEASE, .position = {640, 700}}, now()});
    receive(*this, 1);
    EXPECT_EQ(toast(), "ได้รับ น้ำแดงขวดเล็ก x2");

    use_item(app, BagSpot(app.bag, {}));
    wait(1);
    EXPECT_EQ(toast(), "ได้รับ น้ำแดงขวดเล็ก x2") << "the server hasn't taken it";
    take(R"({"t":"invdel","x":0,"y":0})");
    wait(1);
    EXPECT_EQ(toast(), "ใช้ การ์ดเพิ่มแถวกระเป๋า แล้ว");

    fill({{MORE_ROOM}, {MORE_ROOM}});
    use_item(app, BagSpot(app.bag, {0, 0}));
    wait(1);
    use_item(app, BagSpot(app.bag, {0, 1}));
    take(R"({"t":"invdel","x":0,"y":0})");
    wait(9);
    EXPECT_THAT(toast(), HasSubstr("ยังไม่ตอบ")) << "only one of them was taken";

    fill({{MORE_ROOM, 5}});
    take_lines();
    for (int left : {4, 3}) {
        use_item(app, BagSpot(app.bag, {}));
        wait(0.1);
        take(format(R"({"t":"invnum","x":0,"y":0,"n":%d})", left));
        wait(0.42);
    }
    wait(9);
    EXPECT_THAT(take_lines(), IsEmpty()) << "both were taken";
}

TEST_F(BagWindowTest, a_box_says_what_fell_onto_piles_or_that_there_is_no_room) {
    constexpr Id BOX{8, 1};
    fill({{BOX}, {POTION, 12}});
    use_item(app, BagSpot(app.bag, {}));
    take_lines();
    take(R"({"t":"invdel","x":0,"y":0})");
    take(R"({"t":"invnum","x":1,"y":0,"n":32})");
    EXPECT_THAT(take_lines(), ElementsAre("ได้รับ น้ำแดงขวดเล็ก x20"));

    std::vector<Piece> pieces{{BOX}};
    pieces.resize(size_t(app.bag.rows() * BagCell::COLUMNS), {SWORD});
    fill(pieces);
    wait(0.5);
    use_item(app, BagSpot(app.bag, {}));
    wait(4.1);
    EXPECT_THAT(toast(), HasSubstr("กระเป๋าเต็ม"));
}

TEST_F(BagWindowTest, potions_are_drunk_as_quickly_as_one_taps_and_nothing_that_takes_their_place) {
    constexpr Id EXP{200, 90};
    fill({{POTION, 12}, {EXP, 12}, {POTION, 3}});
    open();
    app.winl.tick();
    Vec2 place;
    // Quicker than the server answers.
    auto hammers = [&](int times) {
        sent.clear();
        for (int i = 0; i < times; ++i) {
            for (Touch::Phase phase : {Touch::PRESS, Touch::RELEASE}) {
                Ui::main().take_input({Touch{.phase = phase, .position = place}, now()});
                for (int frame = 0; frame < 4; ++frame) {
                    app.winl.tick();
                    wait(1.0 / 60);
                }
            }
        }
        return take_sent().size();
    };
    wait(1);
    place = grid().cell_on_screen(0).centre() + Vec2{grid().cell_on_screen(0).w / 2 - 1, 0};
    hammers(1);
    place.x = grid().cell_on_screen(1).x + 1;
    EXPECT_EQ(hammers(1), 0u) << "one tap on each of two things";

    auto show_use = [&](int cell) {
        wait(1);
        choose(cell);
        place = Hand::find("ใช้ " + app.bag.item({0, cell}).id.key())->screen_rect().centre();
        wait(0.4);
    };
    show_use(0);
    EXPECT_EQ(hammers(6), 6u);
    show_use(1);
    EXPECT_EQ(hammers(6), 1u) << "a card";

    show_use(2);
    EXPECT_EQ(hammers(2), 2u);
    take(R"({"t":"invdel","x":2,"y":0})");
    take(R"({"t":"invadd","item":{"x":2,"y":0,"id":[1,19],"n":9}})");
    EXPECT_EQ(hammers(2), 0u);

    wait(1);
    place = grid().cell_on_screen(0).centre();
    EXPECT_GT(hammers(6), 0u) << "two taps drink one";
    fill({{BIG_POTION, 12}, {EXP, 12}});
    EXPECT_EQ(hammers(2), 0u);
}

// On a slow line nobody uses up another one, wherever he taps.
TEST_F(BagWindowTest, what_is_used_up_goes_out_once) {
    constexpr Id WAY_HOME{200, 51}, EXP{200, 90};
    enter_green(app);
    fill({{WAY_HOME, 5}, {EXP, 5}, {UNKNOWN, 5}});
    take(R"({"t":"aqFb","slot":0,"act":0,"item":[200,51]})");
    open();
    struct Way {
        std::string what;
        int cell;
        std::function<void()> tap;
    };
    for (const Way& way : {Way{"a potion slot", 0, [this] { app.hud_actions.act("potion", 0); }},
                           Way{"the bag", 1, [] { grid().double_tapped(1); }},
                           Way{"a thing that nobody knows", 2, [] { grid().double_tapped(2); }}}) {
        SCOPED_TRACE(way.what);
        auto uses = [&] {
            sent.clear();
            way.tap();
            wait(0.05);
            return take_sent().size();
        };
        EXPECT_EQ(uses(), 1u);
        tell(format(R"({"t":"invnum","x":%d,"y":0,"n":4})", way.cell));
        wait(0.5);
        EXPECT_EQ(uses(), 1u);
        take_lines();
        for (int i = 0; i < 2; ++i) {
            wait(3.5);
            EXPECT_EQ(uses(), 0u);
            EXPECT_THAT(toast(), HasSubstr("ยังรอคำตอบ"));
        }
        wait(2);
        EXPECT_THAT(take_lines(), ElementsAre(HasSubstr("ยังไม่ตอบ")));
        EXPECT_EQ(uses(), 1u);
        take(format(R"({"t":"invnum","x":%d,"y":0,"n":2})", way.cell));
    }
}

TEST_F(BagWindowTest, a_second_press_on_a_slow_line_puts_the_old_sword_on_no_more) {
    fill({{SWORD}});
    for (int presses = 0; presses < 2; ++presses) {
        use_item(app, BagSpot(app.bag, {}));
        wait(0.7);
    }
    EXPECT_EQ(take_sent().size(), 1u);
}

TEST_F(BagWindowTest, what_the_server_refuses_can_be_tried_again_soon) {
    constexpr Id WAY_HOME{200, 51};
    fill({{WAY_HOME, 5}});
    auto uses = [this] {
        sent.clear();
        use_item(app, BagSpot(app.bag, {}));
        return take_sent().size();
    };
    EXPECT_EQ(uses(), 1u);
    ++net().in_msgs;  // about something else
    wait(2.2);
    EXPECT_THAT(toast(), HasSubstr("ยังอยู่ในกระเป๋า"));
    EXPECT_EQ(uses(), 1u);
    ++net().in_msgs;
    wait(1);
    EXPECT_EQ(uses(), 0u);
    app.notices.toast("เลเวลไม่ถึง");
    wait(1.2);
    EXPECT_EQ(toast(), "เลเวลไม่ถึง") << "he knows it already";
    EXPECT_EQ(uses(), 1u);
}

TEST_F(BagWindowTest, stays_where_it_was_scrolled_to) {
    fill(std::vector<Piece>(200, Piece{SWORD}));
    open();
    grid().set_offset({0, 900});
    choose(100);
    EXPECT_EQ(grid().offset().y, 900);
}

TEST_F(BagWindowTest, dear_pieces_go_only_after_a_question_and_never_another_one) {
    enter_green(app);
    open();
    struct Case {
        Piece piece;
        bool asks;
    };
    for (const Case& one : {Case{{SWORD}, false}, Case{{SWORD, 1, 3}, true}, Case{{RARE}, true}, Case{{QBOX}, false}}) {
        fill({one.piece});
        choose(0);
        press_one("วางลงพื้น");
        EXPECT_EQ(take_sent().empty(), one.asks) << one.piece.id.key() << " +" << one.piece.grade;
        app.winl.end_question();
    }
    fill({{SWORD, 1, 3}});
    choose(0);
    press_one("วางลงพื้น");
    EXPECT_TRUE(Hand::find("แน่ใจหรือว่าต้องการทิ้งไอเท็มนี้ — ดาบไม้ไผ่ +3"));
    fill({{SWORD, 1, 9}});
    press_one("ยืนยันทิ้ง");
    EXPECT_THAT(take_sent(), IsEmpty()) << "another piece lies there now";
    choose(0);
    press_one("ทิ้งไอเทม (ทำลาย)");
    press_one("ยืนยันทิ้ง");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"garbage","x":0,"y":0})"));

    fill({{SWORD, 1, 0, {310, 1}}});
    choose(0);
    press_one("วางลงพื้น");
    EXPECT_THAT(take_sent(), IsEmpty());
    EXPECT_THAT(lines.back(), HasSubstr("ไอเทมนี้ทิ้งลงพื้นไม่ได้")) << "for its costume";
}

TEST_F(BagWindowTest, what_is_destroyed_is_what_he_was_asked_about_and_goes_out_once) {
    fill({{SWORD}, {POTION, 3}});
    open();
    auto destroy = [this](int cell) {
        choose(cell);
        press_one("ทิ้งไอเทม (ทำลาย)");
        press_one("ยืนยันทิ้ง");
        return take_sent().size();
    };
    EXPECT_EQ(destroy(0), 1u);
    wait(3);
    EXPECT_EQ(destroy(0), 0u) << "on a slow line something else may lie there by now";
    take(R"({"t":"garbageFb","fb":1})");
    take(R"({"t":"invdel","x":0,"y":0})");
    wait(0.6);

    choose(0);
    press_one("ทิ้งไอเทม (ทำลาย)");
    take(R"({"t":"invnum","x":1,"y":0,"n":90})");
    press_one("ยืนยันทิ้ง");
    EXPECT_THAT(take_sent(), IsEmpty()) << "he was asked about three of them";
    EXPECT_EQ(destroy(0), 1u);
}

// The server would give away whatever has come to lie there.
TEST_F(BagWindowTest, what_lies_on_a_table_or_in_a_stall_keeps_its_cell) {
    constexpr Id STALL_CARD{200, 21};
    auto tries = [this] {
        sent.clear();
        open();
        choose(1);
        press_one("สวมใส่");
        press_one("⇅ จัดเรียง");
        app.winl.close();
        wait(3);
        return join(take_sent(), " ");
    };
    fill({{POTION}, {SWORD, 1, 3}, {STALL_CARD}, {POTION}});
    take(R"({"t":"tradeFb","ans":0,"tar":9,"name":"ต้นกล้า"})");
    app.part<Trade>().put(BagSpot(app.bag, {0, 1}));
    take(R"({"t":"tradeItem","gaea":7,"x":0,"y":0,"id":[0,1],"dmg":3})");
    EXPECT_EQ(tries(), "");
    take(R"({"t":"tradeCancel","why":0})");

    take(R"({"t":"pmReg","fb":1,"x":1,"y":0,"sale":[0,0],"price":5,"num":1})");
    take(R"({"t":"pmOpenFb","fb":1})");
    EXPECT_EQ(tries(), "");
    take(R"({"t":"pmCloseFb"})");
    EXPECT_THAT(tries(), testing::AllOf(HasSubstr("equip"), HasSubstr("invSort")));
}

TEST_F(BagWindowTest, what_lies_on_a_table_can_be_shown_and_another_potion_be_drunk) {
    fill({{POTION, 12}, {SWORD, 1, 3}, {POTION, 5}});
    app.own_character.write({{"hp", {10, 50}}, {"actionQuick", {{{"item", POTION.pair()}}}}});
    enter_green(app).set_updating(false);
    take(R"({"t":"tradeFb","ans":0,"tar":9,"name":"ต้นกล้า"})");
    for (int x : {0, 1}) {
        app.part<Trade>().put(BagSpot(app.bag, {0, x}));
        take(format(R"({"t":"tradeItem","gaea":7,"x":%d,"y":0,"id":[0,1]})", x));
    }
    open();
    choose(1);
    press_one("👁 ดูตัวอย่าง (ลองสวม)");
    EXPECT_TRUE(Hand::find("fitting room"));
    press_one("ปิด");
    choose(1);
    press_one("🔗 ลิงก์ในแชท");
    EXPECT_THAT(toast(), HasSubstr("ใส่ลิงก์"));

    auto drinks = [this](const std::function<void()>& tap) {
        sent.clear();
        tap();
        wait(3);
        return join(take_sent(), " ");
    };
    auto by_hud = [this] { app.hud_actions.act("potion", 0); };
    auto in_the_bag = [this] {
        open();
        grid().double_tapped(0);
    };
    EXPECT_EQ(drinks(by_hud), R"({"c":"drug","x":2,"y":0})");
    EXPECT_EQ(drinks(in_the_bag), R"({"c":"drug","x":2,"y":0})");
    take(R"({"t":"invdel","x":2,"y":0})");
    EXPECT_EQ(drinks(by_hud), "");
    EXPECT_FALSE(use_up(app, BagSpot(app.bag, {0, 0}))) << "whoever asks for it";
    EXPECT_EQ(toast(), "ไอเทมนี้อยู่ในช่องเทรดแล้ว");
}

TEST_F(BagWindowTest, a_stack_is_split_and_that_is_told_once_it_has_happened) {
    fill({{POTION, 12}});
    open();
    choose(0);
    press_one("แยกกอง");
    press_one("-1");
    EXPECT_TRUE(Hand::find("กองเดิม 7   ⇄   กองใหม่ 5"));
    press_one("+10");
    press_one("-10");
    EXPECT_TRUE(Hand::find("กองเดิม 11   ⇄   กองใหม่ 1"));
    lines.clear();
    Hand::find("split")->all<Button>().back()->press();
    wait(0.05);
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"x42","op":"split","x":0,"y":0,"n":1})"));
    EXPECT_THAT(lines, IsEmpty());
    take(R"({"t":"invnum","x":0,"y":0,"n":11})");
    EXPECT_THAT(lines, ElementsAre("แยก น้ำแดงขวดเล็ก 1 ชิ้น"));
}

TEST_F(BagWindowTest, potion_slots_are_set_and_cleared) {
    fill({{POTION, 12}});
    open();
    choose(0);
    press("ตั้งเป็นปุ่มด่วน W");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"aqSet","slot":1,"x":0,"y":0})"));
    take(R"({"t":"aqFb","slot":1,"act":0,"item":[1,18]})");
    wait(0.05);
    press("ล้างปุ่มด่วน W");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"aqReset","slot":1})"));
    EXPECT_FALSE(Hand::find("ล้างปุ่มด่วน W"));
}

TEST_F(BagWindowTest, wishes_belong_to_a_character_and_say_what_is_missing) {
    auto& wishes = app.part<WishList>();
    fill({{POTION, 12}});
    wishes.toggle(POTION, 5000, "ร้าน NPC");
    wishes.toggle(SWORD, {}, "");
    wishes.toggle(WOOL, 1000, "");
    wishes.toggle(WOOL, 1000, "");
    open();
    press("BAG_WISHES");
    EXPECT_TRUE(Hand::find("ร้าน NPC · มีในกระเป๋า 12"));
    EXPECT_TRUE(Hand::find("5,000\nขาด 3,766"));
    EXPECT_TRUE(Hand::find("บันทึกไว้"));
    EXPECT_FALSE(Hand::find("ปุยนุ่นฟูๆ"));
    take(R"({"t":"money","money":5000})");
    wait(0.05);
    EXPECT_TRUE(Hand::find("5,000\nเงินพอ"));
    press("wish 0,1 ✕");
    EXPECT_FALSE(wishes.has(SWORD));

    take(R"({"t":"me","gaea":8,"name":"สายฝน"})");
    EXPECT_FALSE(wishes.has(POTION));
    take(R"({"t":"me","gaea":7,"name":"น้ำผึ้ง"})");
    app.hud_actions.open("BAG_WISHES");
    wait(0.05);
    EXPECT_TRUE(Hand::find("wish 1,18 ✕")) << "read from its file again";
    for (int i = 0; i < 80; ++i) {
        wishes.toggle({500, uint16_t(i)}, {}, "");
    }
    EXPECT_FALSE(wishes.has(POTION)) << "the oldest goes";
}

TEST_F(BagWindowTest, the_locker_is_reached_by_the_nearest_way) {
    constexpr Id LOCKER_CARD{200, 19}, BAG_CARD{200, 17};
    fill({{POTION}, {LOCKER_CARD, 2}, {LOCKER_CARD, 5}, {BAG_CARD}});
    World& world = enter_green(app);
    auto keeper_at = [&](double metres) {
        world.on_event({{"t", "crow"}, {"gid", 9}, {"cid", {8, 10}}, {"pos", {metres * 10, 0, 0}}});
        world.actors.crows.all().front()->set_position({float(metres) * 10, 0, 0});
    };
    keeper_at(7);
    open();
    press("BAG_LOCKER");
    EXPECT_TRUE(Hand::find("เดินไปหา น้าตู้ ล็อกเกอร์ (7 ม.)"));
    press("ใช้ การ์ดเปิดล็อกเกอร์ระยะไกล (เหลือ 7)");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"invUse","kind":"storagecard","x":1,"y":0})"));
    press("BAG_GROW");
    press("ใช้ การ์ดเพิ่มแถวกระเป๋า");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"invUse","kind":"invenline","x":3,"y":0})"));
    keeper_at(5.9);
    press("BAG_LOCKER");
    EXPECT_FALSE(app.winl.is_open()) << "he is so near that one goes there at once";
}

TEST_F(BagWindowTest, nothing_is_destroyed_or_used_in_another_ones_place_while_the_bag_is_sorted) {
    fill({{SWORD}, {POTION, 5}, {UNKNOWN, 5}});
    open();
    choose(0);
    press_one("⇅ จัดเรียง");
    EXPECT_EQ(take_sent().size(), 1u);
    // The potion lies in the sword's cell by now, but only the server knows.
    press_one("ทิ้งไอเทม (ทำลาย)");
    press_one("ยืนยันทิ้ง");
    EXPECT_EQ(toast(), "") << "no finger has wanted it";
    Ui::main().take_input({KeyPress{.key = Key::SHIFT}, now()});
    grid().double_tapped(1);
    grid().double_tapped(2);
    wait(0.05);
    EXPECT_THAT(take_sent(), IsEmpty());
    EXPECT_EQ(toast(), "กำลังจัดเรียงกระเป๋า รอสักครู่แล้วลองใหม่");
    take(R"({"t":"invSortEnd","pile":false})");
    wait(0.05);
    grid().double_tapped(2);
    EXPECT_EQ(take_sent().size(), 1u) << "nothing was on its way";
    choose(1);
    press_one("ทิ้งไอเทม (ทำลาย)");
    press_one("ยืนยันทิ้ง");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"garbage","x":1,"y":0})"));
}

}  // namespace
}  // namespace velkor
