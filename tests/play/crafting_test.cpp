#include "../app/played.h"
#include "core/bag.h"
#include "core/players.h"
#include "core/tables.h"
#include "engine/base/text.h"
#include "engine/ui/text_field.h"
#include "hud/hud_actions.h"
#include "play/crafting/rebuild.h"
#include "windows/item_actions.h"
#include "windows/paying.h"
#include "windows/win_layer.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

constexpr Id SWORD{0, 1}, STONE{6, 1}, REBUILD{200, 44}, STAMP{200, 73}, BIN{200, 50}, TO_A_FRIEND{200, 28};

struct PieceCardsTest : Played {
    PieceCardsTest() { take(R"({"t":"me","gaea":7,"name":"น้ำผึ้ง","level":40,"hp":[50,50],"money":9000,"hair":3})"); }

    struct Piece {
        Id id;
        int grade = 0;
        std::vector<int> options = {};
    };
    void fill(const std::vector<Piece>& pieces) {
        List all;
        for (const Piece& piece : pieces) {
            List options;
            for (int type : piece.options) {
                options.push_back({type, 5});
            }
            all.push_back(
                {{"x", all.size()}, {"y", 0}, {"id", piece.id.pair()}, {"dmg", piece.grade}, {"ro", options}});
        }
        app.dispatcher.take({{"t", "inven"}, {"list", std::move(all)}});
        wait(0.05);
    }
    void use(Id card) {
        fill({{card}});
        use_item(app, BagSpot(app.bag, {}));
        wait(0.05);
    }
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
    static bool shows(std::string_view text) { return Hand::find(text) != nullptr; }
};

TEST_F(PieceCardsTest, stones_ask_which_piece_and_say_how_it_went) {
    fill({{STONE}});
    act("ตีบวกไอเทม…", 0);
    EXPECT_EQ(toast(), "ไม่มีอุปกรณ์ในกระเป๋าสำหรับตีบวก");
    fill({{STONE}, {SWORD}, {SWORD, 7}});
    act("ตีบวกไอเทม…", 0);
    press("1");
    EXPECT_TRUE(shows("ตีบวก ดาบไม้ไผ่ +7 ?"));
    press("ยืนยันตีบวก");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"grind","x":2,"y":0,"sx":0,"sy":0})"));
    act("ตีบวกไอเทม…", 0);
    press("1");
    fill({{STONE}, {SWORD}, {SWORD, 9}});
    press("ยืนยันตีบวก");
    EXPECT_THAT(take_sent(), IsEmpty()) << "another piece lies there now";

    take_lines();
    answer(R"({"t":"grindFb","fb":1,"prev":7,"cur":8})");
    answer(R"({"t":"grindFb","fb":0,"term":true})");
    answer(R"({"t":"grindFb","fb":0,"reset":true,"prev":7})");
    answer(R"({"t":"grindFb","fb":0,"prev":7,"cur":6})");
    answer(R"({"t":"grindFb","fb":0,"prev":7,"cur":7})");
    EXPECT_THAT(take_lines(),
                ElementsAre("ตีบวกสำเร็จ! ดาบไม้ไผ่ +8", "ตีบวกล้มเหลว ดาบไม้ไผ่ แตกหาย", "ตีบวกล้มเหลว ดาบไม้ไผ่ รีเซ็ตเป็น +0",
                            "ตีบวกไม่สำเร็จ ดาบไม้ไผ่ (+7 → +6)", "ตีบวกไม่สำเร็จ ดาบไม้ไผ่"));

    // The server takes its time, and the player doesn't.
    fill({{STONE}, {SWORD}, {{0, 14}}});
    take_sent();
    for (const char* piece : {"1", "0"}) {
        act("ตีบวกไอเทม…", 0);
        press(piece);
        press("ยืนยันตีบวก");
    }
    EXPECT_EQ(take_sent().size(), 1u);
    EXPECT_THAT(toast(), HasSubstr("ยังรอคำตอบ"));
    answer(R"({"t":"grindFb","fb":1,"prev":0,"cur":1})");
    EXPECT_THAT(take_lines(), testing::Contains("ตีบวกสำเร็จ! ดาบจันทร์ทอแสง +1"));
}

TEST_F(PieceCardsTest, the_bin_never_offers_its_own_card) {
    use(BIN);
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"garbageOpen","x":0,"y":0})"));
    answer(R"({"t":"garbageOpenFb","fb":1})");
    EXPECT_EQ(toast(), "ไม่มีไอเทมให้ทิ้ง");
    wait(0.5);
    fill({{BIN}, {SWORD, 7}});
    use_item(app, BagSpot(app.bag, {}));
    answer(R"({"t":"garbageOpenFb","fb":1})");
    take_sent();
    press("0");
    EXPECT_THAT(take_sent(), IsEmpty());
    press("ยืนยันทิ้ง");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"garbage","x":1,"y":0})"));
}

TEST_F(PieceCardsTest, what_was_ordered_is_ordered_again_only_after_its_answer) {
    auto buy = [this](const char* about = "") { return order(app, {{"c", "buy"}}, "buyFb", about); };
    EXPECT_TRUE(buy());
    EXPECT_FALSE(buy());
    EXPECT_THAT(toast(), HasSubstr("ยังรอคำตอบ"));
    EXPECT_TRUE(buy("something else"));
    answer(R"({"t":"buyFb"})");
    wait(0.4);
    EXPECT_TRUE(buy());
    take_lines();
    wait(8.5);
    EXPECT_THAT(take_lines(), ElementsAre(HasSubstr("ยังไม่ตอบ")));
    EXPECT_TRUE(buy());
}

struct RebuildTest : PieceCardsTest {
    Rebuild& rebuild = app.part<Rebuild>();

    void begin(const std::vector<Piece>& pieces) {
        fill(pieces);
        use_item(app, BagSpot(app.bag, {}));
        answer(R"({"t":"remodelFb","fb":1})");
    }
    void put(std::string_view piece) {
        press(piece);
        answer(R"({"t":"rebuildMove","x":1,"y":0})");
        answer(R"({"t":"rebuildCost","cost":2500})");
    }
    std::vector<int> before() const {
        std::vector<int> types;
        for (const OwnedItem::Random& option : rebuild.before()) {
            types.push_back(option.type);
        }
        return types;
    }
};

TEST_F(RebuildTest, options_are_thrown_anew_and_taken_back) {
    begin({{REBUILD}, {SWORD, 7, {1, 2, 3}}, {SWORD}});
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"remodelOpen","x":0,"y":0})", R"({"c":"rebuildResult","result":1})"));
    EXPECT_TRUE(shows("3 ค่าออปชั่น"));
    EXPECT_FALSE(shows("piece 0,1 2,0 เลือก")) << "it has none, and isn't listed";
    put("piece 0,1 1,0 เลือก");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"rebuildMove","x":1,"y":0})", R"({"c":"rebuildInput","v":2500})"));
    EXPECT_TRUE(shows("ค่าปรับ 2,500 · เงินที่มี 9,000"));

    press("ปรับเรท");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"rebuildResult","result":6,"fix":[]})"));
    EXPECT_TRUE(shows("กำลังปรับ…"));
    answer(R"({"t":"rebuildResult","result":2,"item":{"id":[0,1],"ro":[[4,1],[5,1]]}})");
    EXPECT_THAT(before(), ElementsAre(1, 2, 3));
    press("ปรับเรท");
    EXPECT_TRUE(static_cast<Button*>(Hand::find("ใช้ค่าเดิม"))->disabled()) << "the answer brings other old ones";
    answer(R"({"t":"rebuildResult","result":18,"item":{"id":[0,1],"ro":[[6,1]]}})");
    EXPECT_THAT(before(), ElementsAre(4, 5)) << "this is what one goes back to";
    take_sent();
    press("ใช้ค่าเดิม");
    press("ยืนยัน");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"rebuildResult","result":15})"));

    answer(R"({"t":"rebuildResult","result":14,"item":{"id":[0,1],"ro":[[4,1],[5,1]]}})");
    press("ปรับเรท");
    wait(0.8);
    answer(R"({"t":"rebuildResult","result":2,"item":{"id":[0,1],"ro":[[7,1]]}})");
    take_sent();
    touch("ปรับเรท");
    EXPECT_THAT(take_sent(), IsEmpty()) << "he hasn't seen yet what the slow answer gave him";
    wait(0.5);

    take_lines();
    press("ปรับเรท");
    wait(7);
    EXPECT_FALSE(shows("กำลังปรับ…")) << "nobody answers";
    EXPECT_THAT(take_lines(), ElementsAre(HasSubstr("ยังไม่ตอบ"))) << "it may have been done";
    answer(R"({"t":"rebuildResult","result":0})");
    EXPECT_EQ(toast(), "ปรับเรทไม่สำเร็จ");
    answer(R"({"t":"invdel","x":0,"y":0})");
    answer(R"({"t":"rebuildResult","result":0})");
    EXPECT_EQ(toast(), "บัตรปรับเรทหมดแล้ว");
    tell(R"({"t":"money","money":100})");
    take_sent();
    press("ปรับเรท");
    EXPECT_THAT(take_sent(), IsEmpty()) << "too dear";
}

TEST_F(RebuildTest, a_good_throw_is_told_as_one) {
    begin({{REBUILD}, {SWORD, 7, {4}}});
    put("piece 0,1 1,0 เลือก");
    for (int result : {2, 8, 14, 18}) {
        app.notices.toast("-");
        answer(format(R"({"t":"rebuildResult","result":%d,"item":{"id":[0,1],"ro":[[4,5]]}})", result));
        wait(0.3);
        EXPECT_THAT(toast(), testing::StartsWith("ปรับเรทแล้ว: ")) << result;
    }
}

TEST_F(RebuildTest, each_fee_is_agreed_to_as_far_as_the_money_goes) {
    begin({{REBUILD}, {SWORD, 7, {1, 2, 3}}});
    put("piece 0,1 1,0 เลือก");
    take_sent();
    for (int cost : {7000, 7000, 90000}) {
        answer(format(R"({"t":"rebuildCost","cost":%d})", cost));
    }
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"rebuildInput","v":7000})", R"({"c":"rebuildInput","v":7000})"))
        << "the server asks before each throw, be it for as much";
}

TEST_F(RebuildTest, a_stamp_keeps_as_many_as_its_name_says) {
    begin({{REBUILD}, {SWORD, 7, {1, 2, 3}}, {STAMP}});
    put("piece 0,1 1,0 เลือก");
    take_sent();
    press("ใส่บัตรล็อคเรท");
    answer(R"({"t":"rebuildMove","x":2,"y":0,"stamp":true})");
    answer(R"({"t":"rebuildCost","cost":2500})");
    EXPECT_THAT(take_sent(),
                ElementsAre(R"({"c":"rebuildMove","x":2,"y":0,"stamp":true})", R"({"c":"rebuildInput","v":2500})"))
        << "the server asks anew, be it for as much";
    press("lock 1");
    press("ปรับเรท");
    EXPECT_EQ(toast(), "บัตรใบนี้ต้องล็อคให้ครบ 2 ค่า (ล็อคแล้ว 1)");
    press("lock 3");
    press("lock 2");
    EXPECT_EQ(toast(), "บัตรใบนี้ล็อคได้ 2 ค่า");
    press("ปรับเรท");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"rebuildResult","result":6,"fix":[1,3]})"));
    take_lines();
    answer(R"({"t":"rebuildResult","result":2,"stamp":true,"item":{"id":[0,1],"ro":[[1,5],[9,1]]}})");
    EXPECT_EQ(take_lines().front(), "ล็อคค่าไว้ 2 ค่า (ใช้บัตรล็อคเรท 1 ใบ)");
    press("ปรับเรท");
    EXPECT_EQ(toast(), "บัตรใบนี้ต้องล็อคให้ครบ 2 ค่า (ล็อคแล้ว 1)") << "the other one is gone";
    answer(R"({"t":"rebuildMove","x":65535,"y":65535,"stamp":true})");
    EXPECT_THAT(rebuild.locks(), IsEmpty());
}

TEST_F(RebuildTest, ends_with_its_window_but_not_for_the_bag) {
    const std::string LEAVES = R"({"c":"rebuildResult","result":5})";
    std::vector<Piece> bag{{REBUILD}, {SWORD, 7, {1}}};
    begin(bag);
    take_sent();
    app.hud_actions.open("MENU_INVENTORY_BUTTON");
    wait(0.1);
    EXPECT_TRUE(rebuild.is_open());
    act("ใส่ช่องปรับเรท", 1);
    EXPECT_EQ(app.winl.cur()->name(), "rb");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"rebuildMove","x":1,"y":0})"));
    app.hud_actions.open("MENU_INVENTORY_BUTTON");
    wait(0.1);
    app.winl.close();
    wait(0.1);
    EXPECT_THAT(take_sent(), ElementsAre(LEAVES));

    begin(bag);
    take_sent();
    app.hud_actions.open("RANK");
    EXPECT_EQ(take_sent().front(), LEAVES) << "another window";
    app.winl.close();
    begin(bag);
    take_sent();
    answer(R"({"t":"rebuildResult","result":5})");
    EXPECT_FALSE(app.winl.cur());
    begin(bag);
    take_sent();
    app.now.left();
    EXPECT_FALSE(app.winl.cur());
    EXPECT_EQ(take_sent().front(), LEAVES) << "on another map";
}

TEST_F(PieceCardsTest, looks_are_asked_for_and_changed) {
    struct Case {
        int type;
        std::string choice, sent;
    };
    for (const Case& one : {Case{24, "ยืนยัน", R"("kind":"hair","x":0,"y":0,"a":0,"b":0,"name":"")"},
                            {25, "ยืนยัน", R"("kind":"face","x":0,"y":0,"a":0,"b":0,"name":"")"},
                            {49, "ยืนยัน", R"("kind":"gender","x":0,"y":0,"a":0,"b":0,"name":"")"},
                            {32, "ทรงผมแบบ 4 (ปัจจุบัน)", R"("kind":"hairstyle","x":0,"y":0,"a":3,"b":0,"name":"")"},
                            {53, "หน้าแบบ 8", R"("kind":"facestyle","x":0,"y":0,"a":7,"b":0,"name":"")"},
                            {33, "สีที่ 10", R"("kind":"haircolor","x":0,"y":0,"a":21140,"b":0,"name":"")"}}) {
        use({200, uint16_t(one.type)});
        press(one.choice);
        EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"lookCard",)" + one.sent + "}"));
        EXPECT_FALSE(app.winl.is_open());
    }
}

TEST_F(PieceCardsTest, names_keep_to_the_rules) {
    constexpr std::string_view SIGNS = "ชื่อมีตัวอักษรที่ใช้ไม่ได้ (ห้ามเว้นวรรค/สัญลักษณ์)";
    use({200, 31});
    auto wish = [](std::string_view name) {
        auto& field = *static_cast<TextField*>(Ui::main().root().find("new name"));
        field.set_text(std::string(name));
        field.changed(std::string(name));
        press("ยืนยัน");
    };
    for (auto [name, problem] : {std::pair<std::string_view, std::string_view>{"", SIGNS},
                                 {"น้ำ ผึ้ง", SIGNS},
                                 {"bee-1", SIGNS},
                                 {"bee🐝", SIGNS},
                                 {"bee", "ชื่อสั้นเกินไป"},
                                 {"กกกกกกกกกกก", "ชื่อยาวเกินไป (ภาษาไทยได้ไม่เกิน 10 ตัวอักษร)"}}) {
        wish(name);
        EXPECT_EQ(toast(), problem) << name;
    }
    EXPECT_THAT(take_sent(), IsEmpty());
    wish(" กกกกกกกกกก ");
    EXPECT_THAT(take_sent(),
                ElementsAre(R"({"c":"lookCard","kind":"rename","x":0,"y":0,"a":0,"b":0,"name":"กกกกกกกกกก"})"));
    EXPECT_FALSE(app.winl.is_open());
}

TEST_F(PieceCardsTest, friends_who_are_there_can_be_visited) {
    constexpr char GONE_ON[] = R"({"t":"friends","list":[{"name":"ฟ้า","online":false},
        {"name":"ดิน","online":true,"flag":-1},{"name":"สายฝน","online":true,"map":[1,0]}]})";
    answer(R"({"t":"friends","list":[{"name":"สายฝน","online":true,"map":[0,0]}]})");
    use(TO_A_FRIEND);
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"friendList"})"));
    answer(GONE_ON);
    EXPECT_FALSE(shows("ดิน"));
    EXPECT_TRUE(shows("สายฝน · " + app.tables.map_name({1, 0}))) << "where he is, not where he was";
    press("0");
    EXPECT_THAT(take_sent(),
                ElementsAre(R"({"c":"x42","op":"friendWarp","name":"สายฝน","x":0,"y":0,"mid":200,"sid":28})"));
    use(TO_A_FRIEND);
    answer(GONE_ON);
    fill({});
    take_sent();
    press("0");
    EXPECT_THAT(take_sent(), IsEmpty()) << "the card has gone";
    use(TO_A_FRIEND);
    answer(R"({"t":"friends","list":[{"name":"สายฝน","online":false}]})");
    EXPECT_EQ(toast(), "ไม่มีเพื่อนที่ออนไลน์อยู่");
}

}  // namespace
}  // namespace velkor
