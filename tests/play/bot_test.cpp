// The bot, on a green with nobody else: what it does, and that whatever ends it is told.
#include "play/bot/bot.h"
#include "../app/on_the_green.h"
#include "core/bag.h"
#include "core/settings.h"
#include "engine/files/folder.h"
#include "engine/os/fake_device.h"
#include "engine/scene/stage.h"
#include "engine/ui/finger.h"
#include "hud/hud_actions.h"
#include "hud/phone.h"
#include "lobby/session.h"
#include "play/bot/battery_saver.h"
#include "play/bot/q_boxes.h"
#include "play/trade/trade.h"
#include "world/actors.h"
#include "world/drops.h"
#include "world/errands.h"
#include "world/fight_events.h"
#include "world/movement.h"
#include "world/npc_talk.h"
#include "world/skills.h"
#include "world/targeting.h"
#include "world/world.h"

namespace velkor {
namespace {

using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

struct BotTest : Played {
    FakeDevice device;
    Bot& bot = app.part<Bot>();
    Ref<World> world;

    BotTest() {
        app.own_character.write(
            {{"gaea", 7}, {"cls", 2}, {"map", {1, 0}}, {"hp", {90, 90}}, {"name", "ส้มโอ"}, {"level", 9}});
        enter();
    }

    void enter() {
        app.now.in_world = true;
        world = &play_on_green(app);
    }
    void leave() {
        app.now.in_world = false;
        world->free();
        app.now.left();
        pass(0.1);
    }
    void start() {
        bot.toggle_run(true);
        ASSERT_TRUE(bot.on());
        take_lines();
    }
    // A ball of fluff, in the scene's units.
    Actor& monster(int64_t id, float x, float z = 0) {
        app.dispatcher.take({{"t", "crow"}, {"gid", id}, {"cid", {0, 1}}, {"hp", {50, 50}}, {"pos", {x, 0, -z}}});
        return *world->actors.crows.find(id);
    }
    void drop(int64_t id, Id item, float x) {
        app.dispatcher.take({{"t", "drop"}, {"gid", id}, {"kind", "item"}, {"id", item.pair()}, {"pos", {x, 0, 0}}});
    }
    int64_t target() const { return world->targeting.target ? world->targeting.target->id : 0; }
    void die() { world->actors.player->kill(); }
    void live() { world->actors.player->revive(); }
    // How many commands of a kind, since the last question.
    int count(std::string_view command) {
        auto n = std::ranges::count(sent, command, [](const Value& c) { return text(c, "c"); });
        sent.clear();
        return int(n);
    }
};

// ---- on and off

TEST_F(BotTest, its_button_opens_the_settings_first_and_then_switches) {
    app.hud_actions.act("bot", nullptr);
    EXPECT_FALSE(bot.on());
    press("▶ เริ่มบอท");
    EXPECT_TRUE(bot.on());
    EXPECT_THAT(lines, ElementsAre("เริ่มบอท — ล่ามอนในรัศมี 150 รอบจุดนี้"));
    app.hud_actions.act("bot", nullptr);
    app.hud_actions.act("bot", nullptr);
    EXPECT_TRUE(bot.on());
}

TEST_F(BotTest, its_window_follows_what_it_does) {
    pass(0.1);
    start();
    app.hud_actions.open("AUTOPLAY");
    pass(0.1);
    EXPECT_THAT(Hand::screen_text(), HasSubstr("กำลังทำงาน · 0:00:00"));
    pass(3);
    EXPECT_THAT(Hand::screen_text(), Not(HasSubstr("0:00:00")));
    press("สกิล");
    press("F4");
    EXPECT_EQ(bot.s.atk_tab, 3);
}

TEST_F(BotTest, whatever_stops_it_is_told) {
    struct Night {
        const char* told;
        std::function<void(BotTest&)> happens;
    };
    const Night NIGHTS[] = {
        {"เปลี่ยนแผนที่", [](BotTest& t) { t.app.own_character.write({{"map", {2, 0}}}); }},
        {"ครบเวลา",
         [](BotTest& t) {
             t.bot.s.hours = 1;
             step_clock(3601);
         }},
        {"ผู้ดูแลปิดระบบ", [](BotTest& t) { t.take(R"({"t":"features","autoplay":0})"); }},
        {"หลุดการเชื่อมต่อ", [](BotTest& t) { t.app.session.lost(); }},
        {"หยุดบอท (", [](BotTest& t) { t.app.session.leaving(); }},
        {"เปลี่ยนตัวละคร", [](BotTest& t) { t.app.own_character.replaced(); }},
        {"ตัวละครล้ม",
         [](BotTest& t) {
             t.bot.s.death = BotSettings::STOP;
             t.die();
         }},
    };
    for (const Night& night : NIGHTS) {
        bot.s = {};
        app.own_character.write({{"map", {1, 0}}});
        take(R"({"t":"features"})");
        start();
        night.happens(*this);
        pass(0.6);
        EXPECT_FALSE(bot.on()) << night.told;
        EXPECT_THAT(lines, Contains(HasSubstr(night.told)));
    }
}

TEST_F(BotTest, a_lost_connection_interrupts_it_only) {
    start();
    leave();
    pass(5);
    EXPECT_TRUE(bot.on());
    enter();
    EXPECT_THAT(take_lines(), ElementsAre("เชื่อมต่อใหม่แล้ว — บอทเล่นต่อจากจุดเริ่มเดิม"));
    monster(5, 60);
    pass(0.6);
    EXPECT_EQ(target(), 5);
}

TEST_F(BotTest, another_players_blow_stops_it) {
    take(R"({"t":"pc","gaea":8,"cls":1,"name":"โจร","pos":[10,0,0]})");
    auto hit = [this](int64_t by, int64_t at) {
        app.dispatcher.take({{"t", "dmg"}, {"gaea", by}, {"tcrow", 0}, {"tid", at}, {"dmg", 1}});
    };
    start();
    world->targeting.duel_tar = 8;
    hit(8, 7);
    world->targeting.duel_tar = -1;
    hit(8, 8);
    hit(99, 7);
    EXPECT_TRUE(bot.on());
    hit(8, 7);
    EXPECT_FALSE(bot.on());
    EXPECT_THAT(lines, Contains("⚠ ถูก โจร โจมตี — หยุดบอท"));

    take(R"({"t":"invadd","item":{"x":2,"y":0,"id":[2,1],"n":1}})");
    bot.s.pvp = BotSettings::GO_TO_TOWN;
    start();
    hit(8, 7);
    EXPECT_EQ(count("invUse"), 1);
    EXPECT_THAT(lines, Not(Contains("ใช้บัตรกลับเมืองแล้ว"))) << "the server hasn't agreed yet";
    take(R"({"t":"invdel","x":2,"y":0})");
    pass(0.1);
    EXPECT_THAT(lines, Contains("ใช้บัตรกลับเมืองแล้ว"));
}

// ---- death

TEST_F(BotTest, gets_up_and_goes_back) {
    start();
    world->actors.player->snap({100, 0, 0});
    die();
    pass(4.5);
    EXPECT_EQ(count("resurrect"), 0);
    pass(60);
    EXPECT_EQ(count("resurrect"), 1) << "it asks once";
    live();
    pass(0.6);
    EXPECT_THAT(take_lines(),
                ElementsAre("ตัวละครล้ม — บอทจะขอฟื้นใน 5 วินาที", "ฟื้นที่จุดเกิด แล้วเดินกลับไปล่าต่อ", "ฟื้นแล้ว — เดินกลับไปล่าต่อ"));
    pass(12);
    EXPECT_LT(flat(world->actors.player->position(), bot.anchor()), 5);

    die();
    pass(182);
    EXPECT_FALSE(bot.on()) << "nobody lets it get up";
}

TEST_F(BotTest, asks_again_after_a_connection_that_broke) {
    start();
    die();
    pass(7);
    EXPECT_EQ(count("resurrect"), 1);
    leave();
    pass(200);
    enter();
    pass(1);
    EXPECT_THAT(lines, Not(Contains(HasSubstr("ฟื้นแล้ว")))) << "he is about to lie down again";
    die();
    pass(7);
    EXPECT_EQ(count("resurrect"), 1);
    EXPECT_TRUE(bot.on());
}

TEST_F(BotTest, a_place_that_is_too_dangerous_is_left) {
    bot.s.death_cap = 0;
    start();
    for (int death = 1; death <= 3; ++death) {
        EXPECT_TRUE(bot.on());
        die();
        pass(0.6);
        if (bot.on()) {
            live();
            pass(0.6);
        }
    }
    EXPECT_FALSE(bot.on());
    EXPECT_THAT(lines, Contains(HasSubstr("ตัวละครล้ม 3 ครั้งใน 10 นาที")));
    EXPECT_EQ(count("resurrect"), 0);
}

TEST_F(BotTest, on_another_map_it_needs_somebody_who_knows_the_way) {
    bot.guide = {};
    start();
    die();
    pass(0.6);
    app.own_character.write({{"map", {2, 0}}});
    live();
    pass(0.6);
    EXPECT_FALSE(bot.on());

    bool leads = false;
    bot.guide = {[&](const std::string&, Vec3) { leads = true; }, [&] { return leads; }, [&] { leads = false; }};
    start();
    die();
    pass(0.6);
    app.own_character.write({{"map", {3, 0}}});
    live();
    pass(1);
    EXPECT_TRUE(leads && bot.on());
    app.own_character.write({{"map", {2, 0}}});
    leads = false;
    pass(0.6);
    EXPECT_TRUE(bot.on());
    EXPECT_THAT(lines, Contains("กลับถึงจุดล่ามอนแล้ว — ล่าต่อ"));

    // Somebody lies in wait shortly before the place.
    die();
    pass(0.6);
    app.own_character.write({{"map", {3, 0}}});
    live();
    pass(1);
    app.own_character.write({{"map", {2, 0}}});
    world->actors.player->snap({400, 0, 0});
    leads = false;
    die();
    pass(0.6);
    live();
    pass(1);
    EXPECT_TRUE(bot.on()) << "it goes the rest of the way by itself";
}

// ---- hunting

TEST_F(BotTest, takes_the_nearest_monster_of_its_circle) {
    monster(1, 300);
    monster(2, 120);
    start();
    pass(0.3);
    EXPECT_EQ(target(), 2);
    monster(3, 20);
    pass(0.3);
    EXPECT_EQ(target(), 2) << "it stays with the one that it has";
}

TEST_F(BotTest, defends_itself_outside_its_circle_without_trembling) {
    Actor& far = monster(1, 240);
    start();
    pass(0.3);
    EXPECT_EQ(target(), 0);
    int changes = 0;
    Life life;
    world->signals.target_changed.connect(life, [&](Actor*) { ++changes; });
    for (int i = 0; i < 8; ++i) {
        world->fights.hit_me_by[far.id] = now();
        pass(0.5);
    }
    EXPECT_EQ(target(), 1);
    EXPECT_EQ(changes, 1);
}

TEST_F(BotTest, gives_up_on_what_it_cannot_hurt) {
    monster(1, 30);
    start();
    pass(9);
    EXPECT_EQ(target(), 1);
    pass(2);
    EXPECT_EQ(target(), 0);
    EXPECT_EQ(bot.status(), "ไม่มีมอนในรัศมี");
    pass(31);
    EXPECT_EQ(target(), 1) << "it tries again later";
}

TEST_F(BotTest, strikes_when_the_server_refuses_its_skill) {
    take(R"({"t":"skills","list":[[4,0,0]]})");
    app.own_character.write({{"skillQuick", {{4, 0}}}});
    monster(1, 10);
    start();
    sent.clear();
    int casts = 0;
    for (int i = 0; i < 80; ++i) {
        pass(0.1);
        for (; casts < std::ranges::count(sent, "skill", [](const Value& c) { return text(c, "c"); }); ++casts) {
            take(R"({"t":"skillfb","skill":[4,0],"fb":3})");
        }
    }
    EXPECT_EQ(casts, 1);
    EXPECT_GT(count("attack"), 3);
}

TEST_F(BotTest, keeps_up_all_that_strengthens_also_after_a_death) {
    take(R"({"t":"skills","list":[[1,1,0],[6,0,0],[10,0,0]]})");
    app.own_character.write({{"skillQuick", {{1, 1}, {6, 0}, {10, 0}}}});
    for (int i = 0; i < 3; ++i) {
        bot.s.buffs[size_t(i)] = {true, i};
    }
    auto casts = [this] {
        std::set<int64_t> skills;
        for (const Value& command : std::exchange(sent, {})) {
            if (text(command, "c") == "skill") {
                skills.insert(integer(command, "mid"));
            }
        }
        return skills;
    };
    start();
    pass(8);
    EXPECT_THAT(casts(), ElementsAre(1, 6, 10));
    die();
    pass(0.6);
    live();
    world->skills.cooldown.clear();
    pass(8);
    EXPECT_THAT(casts(), ElementsAre(1, 6, 10)) << "it has lost them all";
}

TEST_F(BotTest, leaves_the_character_where_it_stands) {
    monster(1, 100);
    start();
    pass(1);
    bot.toggle_run(false);
    Vec3 here = world->actors.player->position();
    pass(3);
    EXPECT_EQ(world->actors.player->position(), here);
    EXPECT_FALSE(world->targeting.auto_attack);
}

TEST_F(BotTest, leaves_the_stick_to_the_player) {
    monster(1, 40);
    start();
    world->movement.joy = {-1, 0};
    pass(0.5);
    count("");
    for (int i = 0; i < 6; ++i) {
        world->movement.joy = {i % 2 ? -1.f : 1.f, 0};
        pass(0.5);
        EXPECT_EQ(target(), 0);
    }
    EXPECT_EQ(count("attack"), 0);
    world->movement.joy = {};
    pass(2);
    EXPECT_EQ(target(), 1) << "and hunts on";
}

TEST_F(BotTest, does_first_what_the_player_asked_for) {
    monster(1, 100);
    app.dispatcher.take({{"t", "crow"}, {"gid", 3}, {"cid", {8, 2}}, {"pos", {-60, 0, 0}}});
    start();
    world->talk.talk_npc(*world->actors.crows.find(3));
    pass(0.5);
    take(R"({"t":"blow","blow":2,"crow":0,"id":7,"age":2})");
    pass(6);
    EXPECT_EQ(count("npc"), 1) << "a stun on the way ends nothing";
    pass(6);
    EXPECT_EQ(target(), 1);
    app.dispatcher.take({{"t", "pc"}, {"gaea", 8}, {"pos", {0, 0, 9}}});
    take(R"({"t":"rideActive","on":true,"ids":[8,7]})");
    count("");
    pass(5);
    EXPECT_EQ(count("move"), 0) << "who rides along stays where he sits";
}

TEST_F(BotTest, takes_nobody_away_from_a_conversation) {
    monster(1, 100);
    app.dispatcher.take({{"t", "crow"}, {"gid", 3}, {"cid", {8, 2}}, {"pos", {-60, 0, 0}}});
    start();
    pass(0.5);
    world->talk.talk_npc(*world->actors.crows.find(3));
    pass(4);
    Vec3 here = world->actors.player->position();
    EXPECT_EQ(count("npc"), 1);
    take(R"({"t":"npcfb","fb":1,"npc":[8,2]})");
    pass(20);
    EXPECT_TRUE(app.winl.is_open());
    EXPECT_EQ(world->actors.player->position(), here);
    pass(80);
    EXPECT_GT(count("attack"), 0) << "he has put the phone down";

    monster(2, 100);  // it has given up on the other one
    world->talk.talk_npc(*world->actors.crows.find(3));
    pass(4);
    count("attack");
    app.winl.close();
    pass(10);
    EXPECT_GT(count("attack"), 0);
}

// A phone's keyboard sends no touches.
TEST_F(BotTest, who_writes_is_here) {
    device.touch = device.phone = true;
    start();
    monster(1, 100);
    app.hud_actions.open("POSTBOX");
    world->errands.reached();
    pass(1);
    press("เขียนจดหมาย");
    Hand::find("ข้อความ")->grab_focus();
    count("attack");
    for (int i = 0; i < 110; ++i) {
        Ui::main().take_input({TypedText{"a"}, now()});
        pass(1);
    }
    EXPECT_EQ(count("attack"), 0);
    EXPECT_FALSE(app.part<BatterySaver>().shown());
    pass(95);
    EXPECT_GT(count("attack"), 0) << "he has put the phone down";
    EXPECT_TRUE(app.part<BatterySaver>().shown());
}

TEST_F(BotTest, hunts_on_while_the_player_looks_into_his_bag_after_a_conversation) {
    Finger thumb{[](InputEvent::What what) { Ui::main().take_input({std::move(what), now()}); }};
    auto touch = [&](Vec2 place) {
        thumb.press(place);
        pass(0.05);
        thumb.lift();
        pass(0.05);
    };
    app.dispatcher.take({{"t", "crow"}, {"gid", 3}, {"cid", {8, 2}}, {"pos", {-20, 0, 0}}});
    start();
    monster(1, 100);
    world->talk.talk_npc(*world->actors.crows.find(3));
    take(R"({"t":"npcfb","fb":1,"npc":[8,2]})");
    pass(6);
    ASSERT_TRUE(is_open("talk"));
    EXPECT_EQ(count("attack"), 0);
    touch(Hand::find("ปิด")->screen_rect().centre());
    ASSERT_FALSE(app.winl.is_open());
    pass(1);
    auto bag = std::ranges::find(app.phone->top.hits(), Value("MENU_INVENTORY_BUTTON"), &HudHit::argument);
    touch(bag->control->screen_rect().centre());
    ASSERT_TRUE(is_open("inv"));
    for (int i = 0; i < 3; ++i) {
        touch({800, 700});
        pass(3);
    }
    EXPECT_GT(count("attack"), 0);
    EXPECT_TRUE(is_open("inv"));
}

TEST_F(BotTest, comes_back_from_where_it_was_put) {
    bot.s.home = false;
    start();
    world->actors.player->snap({200, 0, 0});
    pass(2);
    EXPECT_EQ(world->actors.player->position().x, 200);
    world->actors.player->snap({500, 0, 0});
    pass(20);
    EXPECT_LT(flat(world->actors.player->position(), bot.anchor()), 5);
}

TEST_F(BotTest, drinks_in_time_and_says_once_that_nothing_is_left) {
    bot.s.hunt = false;
    app.own_character.write({{"hp", {40, 90}}});
    app.own_character.write({{"actionQuick", {{{"item", {1, 18}}}}}});
    take(R"({"t":"invadd","item":{"x":3,"y":0,"id":[1,18],"n":5}})");
    start();
    sent.clear();
    pass(3);
    int drunk = count("drug");
    EXPECT_GE(drunk, 3);
    EXPECT_LE(drunk, 5);
    // The first pile lies on a trade's table.
    take(R"({"t":"invadd","item":{"x":4,"y":0,"id":[1,18],"n":5}})");
    take(R"({"t":"tradeFb","ans":0,"tar":9,"name":"ต้นกล้า"})");
    app.part<Trade>().put(BagSpot(app.bag, {0, 3}));
    take(R"({"t":"tradeItem","gaea":7,"x":0,"y":0,"id":[1,18],"n":5})");
    sent.clear();
    take_lines();
    pass(2);
    EXPECT_THAT(take_sent(),
                AllOf(Contains(R"({"c":"drug","x":4,"y":0})"), Not(Contains(R"({"c":"drug","x":3,"y":0})"))));
    app.own_character.write({{"actionQuick", {{{"item", {1, 19}}}}}});
    pass(5);
    EXPECT_EQ(count("drug"), 0);
    EXPECT_THAT(take_lines(), ElementsAre("ยาHP ช่องที่ 1 หมดแล้ว"));
}

TEST_F(BotTest, a_full_bag_is_told_once_and_left_in_peace) {
    bot.s.hunt = false;
    start();
    world->drops.put_down({1, 18});
    drop(1, {1, 18}, 5);
    pass(0.6);
    EXPECT_EQ(count("pickup"), 0) << "the player has just put it down";
    drop(2, {1, 18}, 5);
    pass(0.6);
    EXPECT_GT(count("pickup"), 0);
    take(R"({"t":"takeFb","fb":2})");
    EXPECT_THAT(toast(), HasSubstr("กระเป๋าเต็ม — บอทจะข้ามไอเทม 1 นาที"));
    app.notices.toast("");
    take(R"({"t":"takeFb","fb":2})");
    EXPECT_EQ(toast(), "");
    pass(20);
    EXPECT_EQ(count("pickup"), 0);
    bot.toggle_run(false);
    take(R"({"t":"takeFb","fb":2})");
    EXPECT_THAT(toast(), HasSubstr("ช่องเก็บของเต็ม"));
}

TEST_F(BotTest, walks_past_no_box_with_a_surprise) {
    constexpr Id SPEED{9, 1}, BOMB{9, 7};
    bot.s.hunt = false;
    start();
    drop(1, BOMB, 10);
    drop(2, {1, 18}, 20);
    drop(3, SPEED, 85);
    sent.clear();
    pass(1);
    EXPECT_LE(count("move"), 1) << "one way is enough";
    pass(4);
    auto first = std::ranges::find(sent, "pickup", [](const Value& c) { return text(c, "c"); });
    ASSERT_NE(first, sent.end());
    EXPECT_EQ(integer(*first, "id"), 3);
}

TEST_F(BotTest, chooses_among_surprises_by_their_groups) {
    const std::vector<std::string> off{"bomb", "mob"};
    EXPECT_TRUE(q_box_ok(off, {9, 12}));
    EXPECT_FALSE(q_box_ok(off, {9, 7}));
    EXPECT_FALSE(q_box_ok(off, {9, 0})) << "no group has it";
    EXPECT_TRUE(q_box_ok(off, {1, 18})) << "it is none";
    EXPECT_TRUE(q_box_ok({}, {9, 7}));
}

// ---- its settings

TEST_F(BotTest, settings_survive_damage_and_later_versions) {
    struct Case {
        const char* file;
        int radius;
    };
    for (const Case& one : {Case{R"({"radius":200.0,"later":[1]})", 200}, Case{"[1,2]", 150}, Case{"{", 150},
                            Case{R"({"radius":"x","pot":[{"slot":99}],"buffs":3,"death_cap":-5})", 150}}) {
        user_files().write("bot.json", one.file);
        bot.s.load();
        EXPECT_EQ(bot.s.radius, one.radius) << one.file;
        start();
        bot.toggle_run(false);
    }
    user_files().write("bot.json", R"({"later":[1]})");
    bot.s.load();
    bot.s.save();
    EXPECT_THAT(user_files().read("bot.json").value_or(""), HasSubstr("later"));
    EXPECT_THAT(user_files().read("bot.json").value_or(""), Not(HasSubstr("q_off")));
}

// ---- the dark screen

struct SaverTest : BotTest {
    BatterySaver& saver = app.part<BatterySaver>();
    Finger thumb{[](InputEvent::What what) { Ui::main().take_input({std::move(what), now()}); }};

    SaverTest() { device.touch = true; }
    void touch(Vec2 place) {
        thumb.press(place);
        pass(0.05);
        thumb.lift();
        pass(0.05);
    }
};

TEST_F(SaverTest, comes_by_itself_and_gives_back_the_picture) {
    int tier = app.settings.gq_eff();
    start();
    EXPECT_TRUE(device.screen_on);
    pass(60);
    touch({800, 300});
    pass(60);
    EXPECT_FALSE(saver.shown()) << "the screen was touched";
    pass(32);
    ASSERT_TRUE(saver.shown());
    EXPECT_FALSE(Stage::main().shown);
    EXPECT_LE(program.frame_cap(), 10);
    for (int i = 0; i < 8 * 60; ++i) {
        step_clock(1.0 / 8);
        Tree::main().update(1.0 / 8);
    }
    monster(1, 400);
    world->targeting.set_target(nullptr);
    touch(app.phone->stick.centre_on_screen());
    EXPECT_FALSE(saver.shown());
    EXPECT_TRUE(Stage::main().shown && bot.on());
    EXPECT_EQ(program.frame_cap(), 60);
    EXPECT_EQ(app.settings.gq_eff(), tier) << "few frames on purpose are no slow phone";
    EXPECT_EQ(world->movement.joy, Vec2{}) << "the touch only woke it";
}

TEST_F(SaverTest, in_the_dark_a_stick_is_let_go_and_the_way_back_only_wakes) {
    start();
    thumb.press(app.phone->stick.centre_on_screen());
    thumb.move({60, 0});
    EXPECT_NE(world->movement.joy, Vec2{});
    saver.saver_set(true);
    thumb.lift();
    EXPECT_EQ(world->movement.joy, Vec2{});
    saver.saver_set(false);

    auto go_back = [this] {
        engine::App::BackRequest request;
        program.back_requested(request);
        return request.taken;
    };
    for (bool by_key : {false, true}) {
        app.hud_actions.open("AUTOPLAY");
        pass(0.1);
        saver.saver_set(true);
        if (by_key) {
            Ui::main().take_input({KeyPress{.key = Key::ESCAPE}, now()});
        } else {
            EXPECT_TRUE(go_back());
        }
        EXPECT_FALSE(saver.shown());
        EXPECT_TRUE(app.winl.is_open()) << "what lies below stays";
        app.winl.close();
    }
}

TEST_F(SaverTest, tells_why_the_bot_stopped) {
    start();
    saver.saver_set(true);
    app.own_character.write({{"hp", {0, 90}}});
    bot.toggle_run(false);
    pass(0.1);
    EXPECT_TRUE(saver.shown());
    EXPECT_THAT(Hand::screen_text(), HasSubstr("■ บอทหยุดทำงานแล้ว — ตัวละครล้ม"));
    EXPECT_FALSE(device.screen_on);
    app.session.lost();
    EXPECT_FALSE(saver.shown()) << "the sign-in page is none for the dark";
}

TEST_F(SaverTest, can_be_sent_away_for_good) {
    start();
    saver.saver_set(true);
    pass(1.1);
    touch(Hand::find("ไม่ต้องพักจออัตโนมัติ")->screen_rect().centre());
    EXPECT_FALSE(saver.shown());
    pass(100);
    EXPECT_FALSE(saver.shown());
}

}  // namespace
}  // namespace velkor
