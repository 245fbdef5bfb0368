#include "hud/gate_card.h"

#include "../app/on_the_green.h"
#include "engine/base/text.h"
#include "engine/ui/button.h"
#include "engine/ui/hand.h"
#include "hud/phone.h"
#include "world/actors.h"
#include "world/gates.h"
#include "world/world.h"
#include "world/world_map.h"

namespace velkor {
namespace {

using testing::ElementsAre;

struct GateCardTest : Played {
    World& world = enter_green(app);

    void step_into(int id, std::vector<int> maps) {
        List places;
        for (int map : maps) {
            places.push_back({{"mid", map}, {"sid", 0}});
        }
        Value gate{{"id", id}, {"dests", places}};
        world.tables.gates = List{gate};
        world.signals.gate_enter(gate);
        wait(0.05);
    }
    static bool see(std::string_view text) { return Hand::screen_text().find(text) != std::string::npos; }
    void press(std::string_view button) {
        auto* there = dynamic_cast<Button*>(Hand::find(button));
        ASSERT_TRUE(there) << button << " in\n" << Hand::screen_text();
        there->press();
        wait(0.05);
    }
    std::vector<std::string> passed() {
        wait(1);
        std::vector<std::string> all;
        for (const Value& command : std::exchange(sent, {})) {
            if (text(command, "c") != "move") {
                all.push_back(write_json(command));
            }
        }
        return all;
    }
};

TEST_F(GateCardTest, leads_through_at_a_touch) {
    step_into(4, {2});
    EXPECT_TRUE(see("ป่าตะเกียง"));
    press("เข้าสู่แผนที่ ›");
    EXPECT_FALSE(see("ป่าตะเกียง"));
    EXPECT_THAT(passed(), ElementsAre(R"({"c":"gate","id":4,"index":0})"));
}

TEST_F(GateCardTest, comes_back_when_the_gate_stays_closed) {
    step_into(4, {2});
    world.gates.gate_around_me = 4;
    press("เข้าสู่แผนที่ ›");
    wait(7.5);
    EXPECT_FALSE(see("ป่าตะเกียง"));
    wait(1);
    EXPECT_TRUE(see("ป่าตะเกียง"));
    EXPECT_EQ(toast(), "ผ่านประตูไม่สำเร็จ ลองกดอีกครั้ง");
    press("เข้าสู่แผนที่ ›");
    take(R"({"t":"gateout","ok":false})");
    EXPECT_TRUE(see("ป่าตะเกียง")) << "some servers say so";
    press("เข้าสู่แผนที่ ›");
    take(R"({"t":"gateout"})");
    wait(9);
    EXPECT_FALSE(see("ป่าตะเกียง"));
}

TEST_F(GateCardTest, says_when_the_app_lacks_a_map) {
    step_into(4, {999});
    press("เข้าสู่แผนที่ ›");
    EXPECT_EQ(toast(), "แผนที่นี้ยังไม่เปิดในแอป");
    EXPECT_TRUE(see("999-0"));
    EXPECT_THAT(passed(), ElementsAre());
}

TEST_F(GateCardTest, shows_the_gate_in_which_one_stands) {
    step_into(4, {2});
    step_into(5, {1, 999});
    EXPECT_FALSE(see("ป่าตะเกียง"));
    EXPECT_TRUE(see("เลือกปลายทาง (2 แห่ง)"));
    step_into(6, {});
    EXPECT_FALSE(see("เข้าสู่แผนที่"));

    step_into(4, {2});
    app.phone->sheet.open();
    wait(0.05);
    Tree::main().update(0.01);
    EXPECT_FALSE(see("เข้าสู่แผนที่"));
    app.phone->sheet.close();
    Tree::main().update(0.01);
    EXPECT_TRUE(see("เข้าสู่แผนที่"));
    world.signals.gate_leave();
    EXPECT_FALSE(see("เข้าสู่แผนที่"));
}

TEST_F(GateCardTest, knows_maps_of_the_old_kind) {
    EXPECT_TRUE(GateCard::gate_old({{"mid", 245}, {"sid", 0}}));
    EXPECT_TRUE(GateCard::gate_old({{"mid", 299}}));
    EXPECT_FALSE(GateCard::gate_old({{"mid", 245}, {"sid", 1}}));
    EXPECT_FALSE(GateCard::gate_old({{"mid", 300}, {"sid", 0}}));
}

}  // namespace
}  // namespace velkor
