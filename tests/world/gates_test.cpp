#include "world/gates.h"
#include "green.h"
#include "world/movement.h"
#include "world/world_map.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class GatesTest : public GreenTest {
protected:
    GatesTest() {
        world.tables.gates = {gate(7, {100, 0, 50}, {200, 30, -50}, 2), gate(8, {150, 0, -50}, {300, 30, 50}, 2),
                              gate(9, {-200, 0, -50}, {-100, 30, 50}, 1), "no gate"};
        world.tables.gates.as_array().push_back(
            {{"id", 10}, {"flags", 2}, {"min", {-99, 0, -9}}, {"max", {-80, 0, 9}}});
        world.signals.gate_enter.connect(
            [this](const Value& gate) { events.push_back("into " + value_text(at(gate, "id"))); });
        world.signals.gate_leave.connect([this] { events.push_back("out"); });
    }

    static Value gate(int64_t id, List min, List max, int flags) {
        return {{"id", id}, {"flags", flags}, {"min", min}, {"max", max}, {"dests", {{{"mid", 2}, {"sid", 0}}}}};
    }
    void stand_at(Vec3 place) {
        player().snap(place);
        pass(0.5);
    }

    std::vector<std::string> events;
};

TEST_F(GatesTest, AskOnceWhoeverStepsIn) {
    stand_at({120, 0, 20});
    stand_at({130, 39, 20});
    stand_at({220, 0, 0});
    stand_at({350, 0, 0});
    for (float x : {-150.f, -90.f}) {
        stand_at({x, 0, 0});
    }
    EXPECT_THAT(events, ElementsAre("into 7", "into 8", "out"));

    world.map.yoff = 60;
    stand_at({120, 0, 0});
    EXPECT_EQ(events.size(), 4u) << "60 is still within the gate's height";
    stand_at({120, 20, 0});
    EXPECT_EQ(events.back(), "out");
    world.gates.gate_around_me = 7;
    world.map.yoff = 0;
    stand_at({120, 0, 0});
    EXPECT_EQ(events.size(), 5u);
}

TEST_F(GatesTest, LeadAwayAfterTheCharacterStopped) {
    world.movement.walk_to({300, 0, 0});
    pass(0.2);
    sent.clear();
    world.gates.gate_go(7, 0);
    pass(0.3);
    EXPECT_FALSE(player().moving());
    EXPECT_THAT(commands("gate", {"id"}), IsEmpty());
    pass(0.3);
    EXPECT_THAT(commands("gate", {"id", "index"}), ElementsAre("7 0"));
    EXPECT_EQ(said.size(), 1u);

    world.host.gate_old = [](const Value& place) { return integer(place, "mid") == 2; };
    for (int64_t index : {0, 5, -1}) {
        world.gates.gate_go(7, index);
    }
    pass(0.6);
    std::vector<Value> all = sent;
    EXPECT_THAT(commands("instMap", {"id", "index"}), ElementsAre("7 0"));
    sent = all;
    EXPECT_THAT(commands("gate", {"id", "index"}), ElementsAre("7 5", "7 -1"));
}

}  // namespace
}  // namespace velkor
