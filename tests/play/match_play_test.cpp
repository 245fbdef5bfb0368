// Being in a match, and how it ended.
#include "../app/on_the_green.h"
#include "engine/base/text.h"
#include "engine/os/fake_device.h"
#include "event_game.h"
#include "hud/hud_actions.h"
#include "hud/phone.h"
#include "play/events/club_arena/arena_rank_window.h"
#include "play/events/club_arena/club_arena.h"
#include "play/events/comp_tab.h"
#include "play/events/land_war/land_war.h"
#include "play/events/match/match_results.h"
#include "play/events/match/team_match.h"
#include "play/events/score_board.h"
#include "world/movement.h"
#include "world/targeting.h"

namespace velkor {
namespace {

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

struct MatchPlayTest : EventGame {
    MatchPlayTest() { be(190); }

    void be(int map) { app.own_character.write({{"id", 7}, {"gaea", 70}, {"name", "ลม"}, {"map", {map, 0}}}); }
    void go_to(int map) {
        be(map);
        app.now.left();
    }
    void contents(const ByteRecord& bytes, Way way = LIVE) { packet("NET_MSG_GCTRL_INSTANCE_CONTENTS", bytes, way); }
    void contents(std::string_view values, Way way = LIVE) {
        packet("NET_MSG_GCTRL_INSTANCE_CONTENTS_MSGPACK", values, way);
    }
    void field(int which, std::string_view words, double number, Way way = LIVE) {
        packet("NET_MSG_GCTRL_MATCHING_MSGPACK_SYSTEM",
               format(R"([59, 0, %d, "%s", 0, %g, false])", which, words, number), way);
    }
    std::string board(Scores::Order which) {
        auto found = std::ranges::find(Scores::all(), which, &Scores::order);
        return (*found)->write(app).value_or("none");
    }
};

TEST_F(MatchPlayTest, the_board_shows_both_teams_and_the_way_to_the_flag) {
    EXPECT_EQ(board(Scores::FLAG), "none");
    field(1, "", 90);
    field(2, "[b]แดง", 0);
    field(6, "", 2);
    field(9, "flag", 0);
    EXPECT_THAT(board(Scores::FLAG),
                AllOf(HasSubstr("1:29"), HasSubstr("[lb]b]แดง 2["), HasSubstr("ทีมน้ำเงิน 0 🏳["), Not(HasSubstr("➤"))));
    auto flag = [](uint32_t object, uint32_t carrier, float x, int event) {
        return ByteRecord(37).u32(8, 12).u32(12, object).u32(16, carrier).f32(20, x).u32(32, event);
    };
    constexpr uint32_t NOBODY = UINT32_MAX;
    contents(flag(0, 71, 0, 5));
    EXPECT_THAT(board(Scores::FLAG), HasSubstr("➤ ตามผู้ถือธง"));
    contents(flag(7, NOBODY, 0, 5));
    EXPECT_THAT(board(Scores::FLAG), Not(HasSubstr("➤")));
    contents(flag(7, NOBODY, 30, 5));
    EXPECT_THAT(board(Scores::FLAG), HasSubstr("➤ ไปยังธง"));
    World& world = enter_green(app);
    (*std::ranges::find(Scores::all(), Scores::FLAG, &Scores::order))->tapped(app);
    ASSERT_FALSE(world.movement.path().empty());
    EXPECT_NEAR(world.movement.path().back().x, 30, 1);
    contents(flag(0, 70, 1, 5));
    EXPECT_THAT(board(Scores::FLAG), HasSubstr("➤ ธงอยู่กับคุณ พาไปส่งที่ธงฝ่ายเรา"));
    (*std::ranges::find(Scores::all(), Scores::FLAG, &Scores::order))->tapped(app);
    EXPECT_EQ(toast(), "ธงอยู่กับคุณ พาไปส่งที่ธงฝ่ายเรา");
    field(0, "", 0);
    EXPECT_EQ(board(Scores::FLAG), "none");

    field(0, "", 1);
    EXPECT_THAT(board(Scores::FLAG), AllOf(HasSubstr("แดง 2["), Not(HasSubstr("➤")))) << "its script shows it again";
    packet("NET_MSG_GCTRL_MATCHING_SYSTEM", ByteRecord(12).u32(8, 52));
    packet("NET_MSG_GCTRL_MATCHING_SYSTEM", ByteRecord(12).u32(8, 49));
    EXPECT_EQ(board(Scores::FLAG), "none");
    field(2, "โคม", 0);
    EXPECT_EQ(board(Scores::FLAG), "none");
    go_to(40);
    field(1, "", 90);
    EXPECT_THAT(board(Scores::FLAG), AllOf(HasSubstr("โคม 0["), HasSubstr("ทีมน้ำเงิน 0["))) << "of the next one";
}

TEST_F(MatchPlayTest, a_board_belongs_to_the_match_that_is_played_here) {
    field(1, "", 900);
    field(6, "", 2);
    step_clock(120);
    field(1, "", 840);
    EXPECT_THAT(board(Scores::FLAG), AllOf(HasSubstr("13:5"), HasSubstr("ทีมแดง 2[")));
    go_to(1);
    EXPECT_EQ(board(Scores::FLAG), "none") << "one is home, though it was spoken of a moment ago";

    step_clock(600);
    field(2, "โคม", 0);
    step_clock(45);
    go_to(40);
    field(1, "", 900);
    step_clock(100);
    EXPECT_THAT(board(Scores::FLAG), AllOf(HasSubstr("13:"), HasSubstr("โคม 0["))) << "told while they were gathered";

    lose_line();
    EXPECT_THAT(board(Scores::FLAG), HasSubstr("โคม 0[")) << "he comes back to it";
    go_to(1);
    EXPECT_EQ(board(Scores::FLAG), "none") << "nobody says how it ended";
    field(1, "", 900, REPLAYED);
    EXPECT_EQ(board(Scores::FLAG), "none");
}

TEST_F(MatchPlayTest, results_that_were_cut_off_are_no_part_of_the_next) {
    constexpr const char* TABLE = R"([13, 1, ["ทีม", 0, 0, 0, [[[2, "ชื่อ"]]]]])";
    contents(TABLE);
    net().ended();
    contents(TABLE);
    contents("[15, 0, 30, 0]");
    net().ended();
    EXPECT_EQ(app.part<MatchResults>().last->tables.size(), 1u);
}

TEST_F(MatchPlayTest, the_arena_counts_the_points_of_all_clubs) {
    auto points = [](size_t width, uint32_t count, int with) {
        ByteRecord packet(28 + width * size_t(with));
        packet.u32(16, 2).u32(24, count);
        for (int i = 0; i < with; ++i) {
            size_t at = 28 + width * size_t(i);
            packet.u32(at + 4, 100 + i).u32(at + 8, 80 + i).text(at + 12, 33, "คลับ" + std::to_string(i));
        }
        return packet;
    };
    const auto& clubs = app.part<ClubArena>().clubs;
    contents(points(45, 3, 3));
    EXPECT_EQ(clubs.size(), 3u);
    EXPECT_THAT(board(Scores::ARENA), AllOf(HasSubstr("1:59"), HasSubstr("1. คลับ2  [b]82[/b]")));
    contents(points(48, 100, 100));
    EXPECT_EQ(clubs.size(), 64u);
    EXPECT_EQ(clubs[63].name, "คลับ63");
    contents(points(45, 4'000'000'000, 2));
    contents(points(48, 0, 0));
    EXPECT_EQ(clubs.size(), 2u);
    contents("[10, 1]");
    EXPECT_THAT(board(Scores::ARENA), HasSubstr("x2 POINT"));

    contents("[2, [2, 0, 101, \"คลับ1\", \"ดาว\", 90, 4, 1, 0]]");
    contents("[2, [1, 0, 100, \"คลับ0\", \"ลม\", 95, 5, 0, 0]]");
    contents("[2, [1, 0, 102]]");
    take_lines();
    contents(ByteRecord(80).u32(8, 1).text(20, 33, "คลับ0").u32(56, 95).u32(60, 2).u32(64, 90));
    EXPECT_THAT(take_lines(), ElementsAre(AllOf(HasSubstr("คลับ0 (95 แต้ม)"), HasSubstr("อันดับ 2 (90 แต้ม)"))));
    EXPECT_EQ(board(Scores::ARENA), "none");
    contents(ByteRecord(12).u32(8, 3));
    EXPECT_TRUE(is_open("evrank"));
    EXPECT_LT(screen().find("ลม"), screen().find("ดาว"));
    // The next one begins anew.
    contents(points(48, 1, 1));
    EXPECT_THAT(app.part<ClubArena>().places(), IsEmpty());
    EXPECT_THAT(board(Scores::ARENA), Not(HasSubstr("x2 POINT")));
    contents("[2, [1, 0, 100, \"คลับ0\", \"ลม\", 95, 5, 0, 0]]");
    packet("NET_MSG_GCTRL_CLUB_ARENA_START_BRD", ByteRecord(45).u32(8, 1));
    EXPECT_THAT(app.part<ClubArena>().places(), IsEmpty()) << "nor does who only reads its news see the old ones";
}

TEST_F(MatchPlayTest, the_arena_begins_above_no_window_and_its_ranks_wait_for_no_fight) {
    World& world = enter_green(app);
    be(180);
    app.hud_actions.open("COMP");
    EXPECT_TRUE(app.winl.is_open());
    contents(ByteRecord(12).u32(8, 7));
    EXPECT_FALSE(app.winl.is_open());
    world.targeting.auto_attack = true;
    contents(ByteRecord(12).u32(8, 3));
    EXPECT_TRUE(is_open("evrank"));
}

TEST_F(MatchPlayTest, everybody_hears_how_the_arena_goes) {
    FakeDevice tablet;
    tablet.phone = true;
    tablet.dots_per_inch = 264;
    tablet.screen = {2048, 1536};
    Ui::main().resize(tablet.screen);
    packet("NET_MSG_GCTRL_CLUB_ARENA_REMAIN_BRD", "[600]");
    ByteRecord ranks(12 + 3 * 20);
    ranks.u16(8, 3);
    for (int i = 0; i < 3; ++i) {
        ranks.u16(size_t(16 + 20 * i), uint32_t((i + 2) % 3 + 1))
            .text(size_t(18 + 20 * i), 14, std::string(1, char('a' + i)));
    }
    packet("NET_MSG_GCTRL_CLUB_ARENA_RANKING_UPDATE", ranks);
    EXPECT_THAT(board(Scores::ARENA_NEWS), HasSubstr("\n1. b\n2. c\n3. a"));
    packet("NET_MSG_GCTRL_CLUB_ARENA_MYRANK_UPDATE", ByteRecord(14).u16(8, 4).u16(10, 5).u16(12, 6));
    EXPECT_THAT(board(Scores::ARENA_NEWS), HasSubstr("คลับฉันอันดับ 4 · ฆ่า 5 · ตาย 6"));
    app.winl.open(app.part<ArenaRankWindow>());
    wait(0.05);
    EXPECT_THAT(screen(), HasSubstr("คลับฉันอันดับ 4 · ฆ่า 5 · ตาย 6\nอันดับ\nคลับ\n1\nb\n2\nc"))
        << "low screens have it only here";
    app.winl.close();
    step_clock(601);
    EXPECT_EQ(board(Scores::ARENA_NEWS), "none") << "nobody tells those who were away that it has ended";
    packet("NET_MSG_GCTRL_CLUB_ARENA_RANKING_UPDATE", ranks);
    EXPECT_THAT(board(Scores::ARENA_NEWS), HasSubstr("--:--")) << "it takes longer";
}

// Who isn't in it still looks for his way, and without a club it doesn't concern him.
TEST_F(MatchPlayTest, news_of_others_leave_the_quests_free) {
    FakeDevice device;
    device.phone = true;
    device.dots_per_inch = 292;
    device.screen = {1600, 720};
    Ui::main().resize(device.screen);
    app.phone->quests.set_text("หมอนใบใหม่ของป้าไหม");
    packet("NET_MSG_GCTRL_CLUB_ARENA_REMAIN_BRD", "[600]");
    packet("NET_MSG_GCTRL_CLUB_ARENA_RANKING_UPDATE", ByteRecord(12 + 3 * 20).u16(8, 3));
    wait(1.1);
    EXPECT_FALSE(Ui::main().root().find("scores"));
    take(R"({"t":"club","id":3,"name":"ดาว"})");
    wait(1.1);
    Tree::main().update(0);
    Ui::main().lay_out();
    const Control& quest = *app.phone->quests.hits().front().control;
    const auto& board = *static_cast<Control*>(Ui::main().root().find("scores"));
    EXPECT_TRUE(board.visible_in_tree() && quest.visible_in_tree());
    EXPECT_FALSE(board.screen_rect().overlaps(quest.screen_rect()));
    EXPECT_LT(board.size().y, 30) << "nor do they cover the field";
}

TEST_F(MatchPlayTest, results_come_in_pieces) {
    World& world = enter_green(app);
    world.targeting.auto_attack = true;
    contents(R"([14, 0, 0, [1, [], []]])");
    contents(R"([13, 1, ["ผู้เล่น", 2, 1, 2, [[[2, "ชื่อ"], [0, "แต้ม"], [6, "ผล"], [4096, "รางวัล"], 5]]]])");
    auto row = [this](int key, const char* name, int points) {
        contents(format(R"([14, 1, 0, [%d, [["%s", 0, 0], ["", %d, 0], ["", 1, 0]], [["3", "0", "1200"]]]])", key, name,
                        points));
    };
    row(70, "ลม", 1000);
    row(71, "ดาว", 2500);
    row(70, "ลม", 3000);
    contents(R"([14, 1, 5, [1, [], []]])");
    EXPECT_FALSE(is_open("evres"));
    field(6, "", 3);
    field(7, "", 1);
    packet("NET_MSG_GCTRL_MATCHING_SYSTEM", ByteRecord(12).u32(8, 52));
    contents("[15, 0, 30, 9]");
    EXPECT_TRUE(is_open("evres"));
    EXPECT_THAT(screen(), HasSubstr("ทีมของเราชนะ!  ทีมแดง 3 : 1 ทีมน้ำเงิน")) << "the banner lies below it";
    EXPECT_THAT(screen(), AllOf(HasSubstr("ผลของเรา: ชื่อ ลม · แต้ม 3,000 · ผล ชนะ"), HasSubstr("แต้มผลงาน 3 · 1200 เงิน"),
                                HasSubstr("ออกจากสนามอัตโนมัติใน 0:2")));
    EXPECT_LT(screen().find("3,000"), screen().find("2,500"));
    take_sent();
    press("ออกจากสนาม");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"timerBox","dest":1,"inst":0,"p1":9,"p2":0,"ans":0})"));
    EXPECT_FALSE(is_open("evres"));

    const auto& results = app.part<MatchResults>();
    EXPECT_TRUE(results.has(MatchResults::FLAG) && !results.has(MatchResults::ARENA));
    contents(R"([13, 0, ["", 0, 0, 0]])");
    EXPECT_THAT(results.last->tables[0].rows, IsEmpty());
}

TEST_F(MatchPlayTest, who_is_asked_something_hears_how_it_ended_and_sees_the_results_later) {
    field(6, "", 3);
    field(7, "", 1);
    app.winl.confirm("ทิ้งของ?", {{"ทิ้ง", [] {}}});
    take_lines();
    packet("NET_MSG_GCTRL_MATCHING_SYSTEM", ByteRecord(12).u32(8, 53));
    EXPECT_THAT(take_lines(), ElementsAre(HasSubstr("ทีมของเราแพ้  ทีมแดง 3 : 1 ทีมน้ำเงิน")));
    EXPECT_THAT(toast(), HasSubstr("ทีมของเราแพ้"));
    contents(R"([13, 1, ["ผู้เล่น", 2, 1, 2, [[[2, "ชื่อ"]]]]])");
    contents("[15, 0, 30, 9]");
    app.now.left();
    wait(2);
    EXPECT_FALSE(is_open("evres"));
    app.winl.end_question();
    wait(0.1);
    ASSERT_TRUE(is_open("evres"));
    EXPECT_THAT(screen(), AllOf(HasSubstr("ทีมของเราแพ้"), Not(HasSubstr("ออกจากสนาม")))) << "he is home";

    // Only once, and not after the line has ended.
    app.now.left();
    EXPECT_FALSE(app.winl.is_open()) << "he wants to see where he is";
    app.hud_actions.open("COMP");
    app.now.left();
    EXPECT_TRUE(app.winl.is_open()) << "that belongs to no place";
    app.winl.close();
    wait(2);
    EXPECT_FALSE(app.winl.is_open());
    app.winl.confirm("ทิ้งของ?", {{"ทิ้ง", [] {}}});
    contents("[15, 0, 30, 9]");
    lose_line();
    app.winl.close();
    wait(2);
    EXPECT_FALSE(app.winl.is_open());
}

TEST_F(MatchPlayTest, the_war_for_land_is_told_while_it_runs) {
    auto start = [](int minutes) { return ByteRecord(45).u32(8, minutes).text(12, 33, "ตลาด"); };
    packet("NET_MSG_GCTRL_CLUB_GUID_BATTLE_START_BRD", start(0), REPLAYED);
    EXPECT_EQ(board(Scores::CLUB_WAR), "none");
    packet("NET_MSG_GCTRL_CLUB_GUID_BATTLE_START_BRD", start(5));
    packet("NET_MSG_GCTRL_CLUB_GUID_BATTLE_START_BRD", start(0));
    EXPECT_THAT(take_lines(), ElementsAre(HasSubstr("ตลาด จะเริ่มในอีก 5 นาที"), HasSubstr("ตลาด เริ่มแล้ว!")));
    EXPECT_EQ(board(Scores::CLUB_WAR), "");
    packet("NET_MSG_GCTRL_CLUB_GUID_BATTLE_REMAIN_BRD", R"([[["ตลาด", 60], ["สวน", 0], [1]]])");
    packet("NET_MSG_CLUB_CD_CERTIFY_ING_BRD", R"([1, "ตลาด", "ลม", "[b]"])");
    EXPECT_THAT(take_lines(), ElementsAre("🏰 ลม (คลับ [b]) กำลังเสียบแผ่นยืนยัน ที่ ตลาด"));
    EXPECT_THAT(board(Scores::CLUB_WAR),
                AllOf(HasSubstr("ตลาด 0:59"), Not(HasSubstr("สวน")), HasSubstr("[lb]b] กำลัง")));
    for (auto [code, says] : {std::pair(16, "เสียบแผ่นสำเร็จ!"), {9, "ไม่มีแผ่น CD ยืนยันในกระเป๋า"}, {20, "เสียบแผ่น (20)"}}) {
        packet("NET_MSG_GCTRL_CLUB_CD_CERTIFY_FB", ByteRecord(12).u32(8, code));
        EXPECT_EQ(toast() == std::string("🏰 ") + says, code != 16);
    }
    packet("NET_MSG_GCTRL_CLUB_GUID_BATTLE_REMAIN_BRD", R"([[["ตลาด", 0]]])");
    EXPECT_EQ(board(Scores::CLUB_WAR), "none");
}

// Or it would hide the boards of all that is less pressing from then on.
TEST_F(MatchPlayTest, the_war_for_land_also_ends_while_one_is_away) {
    packet("NET_MSG_GCTRL_CLUB_GUID_BATTLE_REMAIN_BRD", R"([[["ตลาด", 60]]])");
    net().ended();
    step_clock(61);
    EXPECT_EQ(board(Scores::CLUB_WAR), "");
}

TEST_F(MatchPlayTest, a_high_board_leaves_the_own_character_free) {
    FakeDevice device;
    device.phone = true;
    device.dots_per_inch = 320;
    // Those of a pet and of the bonus time, which are there most of the time.
    for (auto [box, place] :
         {std::pair(UpperEdge::BUFFS, Rect{236, 8, 150, 34}), {UpperEdge::EVENTS, {476, 84, 170, 40}}}) {
        auto& control = app.phone->add<Control>();
        control.set_rect(place);
        app.phone->edge.add(box, control, [place](Vec2, Vec2) { return place.position(); });
    }
    for (Vec2 pixels : {Vec2{1280, 720}, Vec2{1520, 720}}) {
        device.screen = pixels;
        Ui::main().resize(pixels);
        ByteRecord points(28 + 5 * 48);
        points.u32(16, 2).u32(24, 5);
        for (size_t i = 0; i < 5; ++i) {
            points.u32(32 + 48 * i, uint32_t(i)).u32(36 + 48 * i, 80).text(40 + 48 * i, 33, "ชมรมคนนอนดึก");
        }
        contents(points);
        Tree::main().update(0);
        wait(1.1);
        Rect board = static_cast<Control*>(Ui::main().root().find("scores"))->screen_rect();
        EXPECT_FALSE(board.overlaps(Rect{pixels.x / 2, pixels.y / 2, 1, 1}.grown(0.1f * pixels.y))) << board.bottom();
    }
}

}  // namespace
}  // namespace velkor
