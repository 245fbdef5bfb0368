/*
 * Opens the certifying machine as an NPC in a world and compares its words and the order it sends.
 */
#include "../app/on_the_green.h"
#include "engine/base/text.h"
#include "event_game.h"
#include "world/world.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

struct CertifierTest : EventGame {
    World& world = enter_green(app);
};

TEST_F(CertifierTest, the_machine_says_whether_it_is_time_and_takes_a_disc) {
    Actor machine(Actor::NPC, 31);
    machine.cid = "9,54";
    world.host.cd_open(machine);
    wait(0.05);
    EXPECT_THAT(screen(), HasSubstr("ตอนนี้ยังไม่ใช่เวลาสงคราม"));
    // Outside the hours of war the disc is sent all the same, with the machine's id.
    press("เสียบแผ่นยืนยัน");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"cdCertify","npc":31})"));
}

}  // namespace
}  // namespace velkor
