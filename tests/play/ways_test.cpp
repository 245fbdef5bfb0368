// Many want the one character: each wish is run against whatever may come while it is on its way.
#include "../app/on_the_green.h"
#include "engine/base/text.h"
#include "hud/hud_actions.h"
#include "lobby/session.h"
#include "play/bot/bot.h"
#include "play/crafting/batch.h"
#include "play/guide/guide.h"
#include "play/market/own_stall.h"
#include "windows/item_actions.h"
#include "world/actors.h"
#include "world/combat.h"
#include "world/drops.h"
#include "world/gates.h"
#include "world/movement.h"
#include "world/npc_talk.h"
#include "world/skills.h"
#include "world/targeting.h"

namespace velkor {
namespace {

// In the scene, each in a direction of its own.
constexpr Vec3 VILLAGER{80, 0, 0}, THING{0, 0, 70}, WOLF{-70, 0, 0}, PLACE{0, 0, -70}, GOAL{50, 0, 50},
    AWAY{-60, 0, -60}, OTHER{60, 0, -60};

struct WaysTest : OnTheGreen {
    Guide& guide = app.part<Guide>();
    Bot& bot = app.part<Bot>();
    std::string now_running;     // for messages
    std::set<std::string> done;  // of all that follows, since the last question

    WaysTest() {
        world.set_updating(true);
        take(R"({"t":"skills","list":[[0,0,0],[1,1,0]]})");
        app.own_character.write({{"sp", {900, 900}}, {"mp", {900, 900}}});
        bot.s.pick_item = bot.s.pick_money = bot.s.pick_q = false;
        net().test_sink = [this](const Value& command) { take_command(command); };
    }

    // The server's side. Whatever needs the character to stand, or to be near, finds it so.
    void take_command(const Value& command) {
        std::string_view what = text(command, "c");
        auto near = [&](Vec3 place, float most) {
            EXPECT_LE(flat(player().position(), place), most) << now_running << ": " << what << " from afar";
            EXPECT_FALSE(player().moving()) << now_running << ": " << what << " in full run";
        };
        if (what == "npc") {
            near(VILLAGER, 31);
            done.insert("talk");
        } else if (what == "pickup") {
            near(THING, 12);
            done.insert("loot");
        } else if (what == "attack") {
            bool is_wolf = integer(command, "id") == 5;
            near(is_wolf ? WOLF : OTHER, 16);
            done.insert(is_wolf ? "fight" : "other");
            _wolf_dies_at = is_wolf ? now() + 0.5 : 1e9;
        } else if (what == "skill") {
            bool on_wolf = integer(command, "tcrow") == Actor::MOB;
            near(on_wolf ? WOLF : player().position(), 16);
            done.insert(on_wolf ? "skill" : "buff");
            _answer = format(R"({"t":"skillfb","skill":[%d,%d],"fb":0,"lv":0})", integer(command, "mid"),
                             integer(command, "sid"));
        } else if (what == "gate") {
            done.insert("gate");
        }
    }

    void pass(double seconds) {
        for (double end = now() + seconds; now() < end;) {
            Tree::main().update(1.0 / 30);
            step_clock(1.0 / 60);  // the other half of the picture's time
            wait(1.0 / 60);
            for (auto [place, wish] : {std::pair{PLACE, "place"}, {GOAL, "guide"}, {AWAY, "led"}}) {
                if (flat(player().position(), place) < 12) {
                    done.insert(wish);
                }
            }
            if (now() > _wolf_dies_at) {
                _wolf_dies_at = 1e9;
                take(R"({"t":"chp","gid":5,"hp":0,"action":11})");
                take(R"({"t":"out","ids":[[2,5]]})");
                add_wolf();
            }
            if (!_answer.empty()) {
                take(std::exchange(_answer, {}));
            }
        }
    }
    void add_wolf() { take(format(R"({"t":"crow","gid":5,"cid":[0,1],"pos":[%d,0,0],"hp":5})", int(WOLF.x))); }

    void begin(const std::string& wish) {
        Actor* wolf = world.actors.crows.find(5);
        if (wish == "talk") {
            world.talk.talk_npc(*world.actors.crows.find(3));
        } else if (wish == "loot") {
            world.drops.pickup(9);
        } else if (wish == "fight") {
            world.targeting.set_target(wolf);
            world.combat.start_attack();
        } else if (wish == "skill") {
            world.targeting.set_target(wolf);
            world.skills.use_skill("0,0");
        } else if (wish == "buff") {
            world.skills.use_skill("1,1");
        } else if (wish == "place") {
            world.movement.send_to(PLACE);
        } else if (wish == "gate") {
            world.gates.gate_go(1, 0);
        } else if (wish == "guide") {
            guide.lead_to({.label = "ทุ่ง", .places = {{Id{1, 0}, {{GOAL.x, -GOAL.z}}}}, .near = 10});
        } else if (wish == "bot") {
            bot.toggle_run(true);
        } else if (wish == "other") {
            take(format(R"({"t":"crow","gid":6,"cid":[0,1],"pos":[%d,0,%d],"hp":5})", int(OTHER.x), int(-OTHER.z)));
            world.targeting.set_target(world.actors.crows.find(6));
            world.combat.start_attack();
        } else if (wish == "drink") {
            take(R"({"t":"invadd","item":{"x":0,"y":0,"id":[1,18],"n":5}})");
            use_item(app, BagSpot(app.bag, {}));
        } else if (wish == "mount") {
            take(R"({"t":"vehicleFb","fb":1,"on":true})");
        } else if (wish == "window") {
            app.hud_actions.open("MENU_INVENTORY_BUTTON");
        } else if (wish == "stick") {
            world.movement.joy = {0.6f, 0.6f};
            pass(0.3);
            world.movement.joy = {};
        } else if (wish == "stun") {
            take(R"({"t":"blow","blow":2,"crow":0,"id":7,"age":1})");
        } else if (wish == "push") {
            take(R"({"t":"pushpull","crow":0,"id":7,"pos":[5,0,5]})");
        } else if (wish == "nudge") {
            take(R"({"t":"jump","gaea":7,"pos":[5,0,5]})");
        } else if (wish == "stuck") {
            for (int i = 0; i < 3; ++i) {
                take(R"({"t":"jump","gaea":7,"pos":[5,0,5]})");
                pass(0.9);
            }
        } else if (wish == "taken") {
            take(R"({"t":"jump","gaea":7,"pos":[-60,0,-60]})");
        } else if (wish == "led") {
            take(R"({"t":"mygoto","tar":[-60,0,60]})");
        } else if (wish == "death") {
            take(R"({"t":"action","crow":0,"id":7,"action":11})");
            pass(1);
            take(R"({"t":"resurrect","pos":[0,0,0],"hp":50})");
        } else if (wish == "stall") {
            take(R"({"t":"pmOpenFb","fb":1})");
        } else if (wish == "trade") {
            take(R"({"t":"tradeFb","ans":0,"name":"ฝน"})");
        } else if (wish == "craft") {
            Recipe recipe;
            recipe.key = 5;
            recipe.delay = 60;
            app.part<Batch>().start(recipe, 3);
            pass(0.2);
            take(R"({"t":"productFb","st":13,"key":5})");
        }
    }

    void begin_anew() {
        bot.toggle_run(false);
        guide.stop();
        take(R"({"t":"pmCloseFb","fb":1})");
        take(R"({"t":"tradeCancel","why":0})");
        take(R"({"t":"productFb","st":16,"key":5})");
        take(R"({"t":"blowCure","crow":0,"id":7})");
        take(R"({"t":"vehicleFb","fb":1,"on":false})");
        app.winl.close();
        take(R"({"t":"out","ids":[[2,5],[2,6],[3,9]]})");
        world.movement.steered();
        world.movement.halt();
        world.targeting.set_target(nullptr);
        pass(2);
        world.skills.cooldown.clear();
        player().snap({});
        add_wolf();
        take(format(R"({"t":"crow","gid":3,"cid":[8,1],"pos":[%d,0,0]})", int(VILLAGER.x)));
        take(format(R"({"t":"drop","gid":9,"kind":"money","amount":3,"pos":[0,0,%d]})", int(-THING.z)));
        _wolf_dies_at = 1e9;
        done.clear();
    }

private:
    double _wolf_dies_at = 1e9;
    std::string _answer;
};

// Where a + stands, the character goes on with the wish to the left once what stands above is over. What the player
// wants is always done, and where the server leads it, it goes and forgets the rest.
TEST_F(WaysTest, the_last_wish_counts_and_what_passes_ends_none) {
    const std::vector<std::string> wishes{"talk", "loot", "fight", "skill", "buff", "place", "gate", "guide", "bot"};
    const std::vector<std::string> happens{"stick", "stun",  "push",  "nudge", "stuck", "taken", "led",   "death",
                                           "stall", "trade", "craft", "other", "drink", "mount", "window"};
    const std::pair<std::string, std::string> table[] = {
        //          talk  fight buff  gate  bot      stun  nudge taken death trade other mount
        //             loot  skill place guide    stick push  stuck led   stall craft drink window
        {"talk", "  .  .  .  .  +  .  .  .  .     .  +  +  +  .  .  .  .  .  .  .  .  +  +  +"},
        {"loot", "  .  .  .  .  +  .  .  .  +     .  +  +  +  .  .  .  .  .  .  .  .  +  +  +"},
        {"fight", " .  +  .  +  +  .  .  .  +     .  .  .  +  .  +  .  .  .  .  .  .  +  +  +"},
        {"skill", " .  .  +  .  .  .  .  .  +     .  .  .  +  .  .  .  .  .  .  .  .  +  +  +"},
        {"place", " .  .  .  .  .  .  .  .  .     .  .  .  +  .  .  .  .  .  .  .  .  +  +  +"},
        {"guide", " .  +  +  +  +  .  .  .  .     .  +  +  +  +  +  .  .  .  .  .  .  +  +  +"},
        {"bot", "   +  +  +  +  +  +  +  .  .     +  +  +  +  +  +  +  +  .  .  .  .  +  +  +"},
    };
    for (const auto& [first, expected] : table) {
        std::string row;
        for (const std::vector<std::string>* columns : {&wishes, &happens}) {
            for (const std::string& then : *columns) {
                if (first == then) {
                    row += '.';
                    continue;
                }
                now_running = first + ", then " + then;
                begin_anew();
                begin(first);
                pass(0.5);
                done.clear();
                begin(then);
                pass(10);
                if ((columns == &wishes && then != "bot") || then == "led" || then == "other") {
                    EXPECT_TRUE(done.contains(then)) << now_running;
                }
                row += done.contains(first == "bot" ? "fight" : first) ? '+' : '.';
            }
        }
        std::string wanted = expected;
        std::erase(wanted, ' ');
        EXPECT_EQ(row, wanted) << first;
    }
}

// One that was pressed while another one is being cast waits for the end of that.
TEST_F(WaysTest, a_skill_that_waits_takes_nobody_back_who_has_left) {
    for (const std::string then : {"talk", "place", "guide", "stick", "stall", "craft"}) {
        now_running = "buff, skill, then " + then;
        begin_anew();
        for (const std::string& wish : {std::string("buff"), std::string("skill"), then}) {
            begin(wish);
            pass(0.2);
        }
        pass(8);
        EXPECT_FALSE(done.contains("skill")) << now_running;
        bool is_wish = then != "stick" && then != "stall" && then != "craft";
        EXPECT_EQ(done.contains(then), is_wish) << now_running;
    }
}

TEST_F(WaysTest, the_bot_waits_until_the_player_has_what_he_went_for) {
    for (const std::string wish : {"talk", "loot"}) {
        for (const std::string then : {"stun", "push", "buff"}) {
            now_running = "bot, " + wish + ", then " + then;
            begin_anew();
            begin("bot");
            pass(0.1);
            begin(wish);
            pass(0.6);
            begin(then);
            pass(10);
            EXPECT_TRUE(done.contains(wish)) << now_running;
            EXPECT_TRUE(done.contains("fight")) << now_running;
        }
    }
}

TEST_F(WaysTest, the_bot_stays_in_a_friends_car) {
    begin_anew();
    take(R"({"t":"pc","gaea":8,"id":108,"cls":1,"name":"ฝน","pos":[9,0,9]})");
    begin("bot");
    pass(0.5);
    take(R"({"t":"rideActive","on":true,"ids":[8,7]})");
    pass(5);
    EXPECT_THAT(world.movement.path(), testing::IsEmpty()) << "who walks gets off";
    EXPECT_FALSE(done.contains("fight"));
    take(R"({"t":"rideActive","on":false})");
    pass(5);
    EXPECT_TRUE(done.contains("fight"));
}

}  // namespace
}  // namespace velkor
