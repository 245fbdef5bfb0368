#include "../app/on_the_green.h"
#include "engine/base/text.h"
#include "hud/hud_actions.h"
#include "play/rides/boost.h"
#include "play/rides/ride_together.h"
#include "play/rides/vehicle_parts.h"
#include "world/actors.h"
#include "world/movement.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr const char* WISH = R"({"c":"x42","op":"boost"})";

struct RidesTest : OnTheGreen {
    RidesTest() {
        take(R"({"t":"pc","gaea":8,"id":108,"cls":1,"name":"ฝน","pos":[9,0,9]})");
        wear({1, 1});
        world.actors.player->riding = true;
    }
    void wear(const Value& vehicle) { app.own_character.write({{"puton", Record{{"13", vehicle}}}}); }
    std::vector<std::string> said() { return take_sent({"x42"}); }
    // What the player reads when he wants to be faster.
    std::string use() {
        app.hud_actions.open("BOOST");
        return toast();
    }
    static bool has_button() {
        wait(0.15);
        auto* button = static_cast<Control*>(Ui::main().root().find("boost"));
        return button && button->visible_in_tree();
    }
};

TEST_F(RidesTest, a_booster_hastens_and_rests) {
    EXPECT_TRUE(has_button());
    EXPECT_EQ(use(), "พาหนะนี้ยังไม่ได้ติดตั้งบูสเตอร์ (ใช้การ์ดบูสเตอร์ก่อน)");
    take(R"({"t":"boostLearn","fb":1,"id":3})");
    EXPECT_THAT(said(), IsEmpty());
    use();
    EXPECT_THAT(said(), ElementsAre(WISH));

    world.movement.update_speed();
    float usual = player().run_v;
    take(R"({"t":"boostFb","fb":1})");
    EXPECT_FLOAT_EQ(player().run_v, usual * 1.5f);
    EXPECT_EQ(use(), "กำลังบูสต์อยู่");
    wait(6.2);
    EXPECT_FLOAT_EQ(player().run_v, usual);
    take(R"({"t":"boostEnd","fb":0})");
    wait(16.8);
    EXPECT_EQ(use(), "บูสต์คูลดาวน์อีก 4 วินาที");
    EXPECT_THAT(said(), IsEmpty());
    take(R"({"t":"boostEnd","fb":1})");
    app.own_character.anew();
    use();
    EXPECT_THAT(said(), ElementsAre(WISH)) << "also after he has signed in once more";
    take(R"({"t":"boostFb","fb":5})");
    EXPECT_EQ(app.part<Boost>().boost_id, 0);

    wear({703, 658});
    EXPECT_FALSE(has_button());
    EXPECT_EQ(use(), "บอร์ดใช้บูสต์ไม่ได้ (ใช้ได้เฉพาะมอเตอร์ไซค์/รถ)");
}

TEST_F(RidesTest, who_taps_again_right_after_a_slow_answer_keeps_his_seat) {
    auto ride = [this] {
        app.hud_actions.open("VEHICLE");
        wait(0.8);
        return take_sent({"vehicle"});
    };
    EXPECT_THAT(ride(), ElementsAre(R"({"c":"vehicle","on":false})"));
    world.actors.player->riding = false;
    wait(0.1);
    EXPECT_THAT(ride(), IsEmpty()) << "he hasn't seen yet that he stands";
    EXPECT_THAT(ride(), ElementsAre(R"({"c":"vehicle","on":true})"));
}

TEST_F(RidesTest, two_ride_together) {
    world.signals.pc_tapped(*world.actors.pcs.find(8));
    press("ชวนนั่งรถ");
    EXPECT_EQ(toast(), "ชวน ฝน นั่งรถ");
    take(R"({"t":"rideActive","on":true,"ids":[0,7]})");
    EXPECT_TRUE(has_button()) << "the own character drives";
    for (const char* news : {R"({"t":"rideActive","on":true,"ids":[7,8]})", R"({"t":"rideActive","on":false})"}) {
        take(news);
        EXPECT_TRUE(has_button()) << "also with somebody behind";
        EXPECT_EQ(toast(), "ชวน ฝน นั่งรถ");
    }

    take(R"({"t":"rideAsk","master":8})");
    wait(1);
    EXPECT_THAT(screen(), testing::HasSubstr("ฝน ชวนคุณนั่งรถด้วยกัน"));
    press("ตกลง");
    EXPECT_THAT(said(), ElementsAre(R"({"c":"x42","op":"rideInvite","id":8})",
                                    R"({"c":"x42","op":"rideAns","master":8,"ok":true})"));
    world.movement.walk_to({90, 0, 0});
    world.movement.joy = {0, -1};
    take(R"({"t":"rideActive","on":true,"ids":[8,7]})");
    EXPECT_THAT(world.movement.path(), IsEmpty()) << "who walks gets off";
    world.set_updating(true);
    pass(2);
    EXPECT_EQ(app.part<RideTogether>().ride_driver, 8) << "his thumb was on the stick before";
    world.movement.joy = {};
    pass(0.1);
    world.movement.joy = {0, -1};
    pass(0.1);
    EXPECT_EQ(app.part<RideTogether>().ride_driver, 0) << "now he means it";
    world.movement.joy = {};
    world.set_updating(false);
    take(R"({"t":"rideActive","on":true,"ids":[8,7]})");
    EXPECT_EQ(toast(), "นั่งรถของ ฝน แล้ว");
    EXPECT_FALSE(has_button());
    Actor& driver = *world.actors.pcs.find(8);
    driver.snap({60, 0, 60});
    wait(0.05);
    EXPECT_EQ(player().position(), driver.position());
    world.movement.send_to({90, 0, 0});
    driver.snap({9, 0, 90});
    wait(0.05);
    EXPECT_NE(player().position(), driver.position()) << "who goes elsewhere gets off";
    EXPECT_TRUE(has_button());

    take(R"({"t":"rideActive","on":true,"ids":[8,7]})");
    EXPECT_FALSE(has_button());
    app.now.left();
    driver.snap({9, 0, 9});
    EXPECT_TRUE(has_button()) << "the ride ended with the map";
    EXPECT_NE(player().position(), driver.position());
}

TEST_F(RidesTest, parts_go_into_the_vehicle_and_back) {
    auto& parts = app.part<VehicleParts>();
    constexpr int WHEELS = 3;
    take(R"({"t":"invadd","item":{"x":2,"y":0,"id":[704,15],"n":1}})");
    app.hud_actions.open("VEHPARTS");
    wait(0.05);
    EXPECT_THAT(take_sent({"getVehicle"}), ElementsAre(R"({"c":"getVehicle","mid":1,"sid":1})")) << "or it looks empty";
    press("＋ ล้อ");
    press("0");
    wait(0.5);
    EXPECT_THAT(take_sent({"getVehicle", "x44"}), ElementsAre(R"({"c":"getVehicle","mid":1,"sid":1})",
                                                              R"({"c":"x44","op":"vehSlotTo","suit":15,"x":2,"y":0})"));
    take(R"({"t":"x44","k":"vehPart","fb":2,"suit":15})");
    EXPECT_EQ(toast(), "ชนิดชิ้นส่วนไม่ตรงกับช่องของยานพาหนะ");
    EXPECT_FALSE(parts.part_at(WHEELS));
    take(R"({"t":"x44","k":"vehPart","fb":1,"suit":15,"id":[704,15]})");
    EXPECT_EQ(parts.part_at(WHEELS), (Id{704, 15})) << "late, but done";

    parts.vpart_off(WHEELS);
    EXPECT_THAT(take_sent({"x44"}), ElementsAre(R"({"c":"x44","op":"vehSlotRm","suit":15})"));
    parts.vpart_put(BagSpot(app.bag, {0, 2}));
    EXPECT_EQ(toast(), "รอให้ชิ้นส่วนก่อนหน้าเสร็จก่อน");
    wait(4.1);
    EXPECT_EQ(toast(), "ถอดชิ้นส่วนไม่สำเร็จ — ลองใหม่อีกครั้ง");
    EXPECT_TRUE(parts.part_at(WHEELS));
    take(R"({"t":"x44","k":"vehPart","op":"rm","fb":1,"suit":15})");
    EXPECT_FALSE(parts.part_at(WHEELS));

    take(R"({"t":"x44","k":"vehPartBrd","gaea":8,"suit":19,"id":[704,15]})");
    take(R"({"t":"x44","k":"vehPartBrd","gaea":8,"suit":15,"id":[704,15]})");
    EXPECT_EQ(write_json(world.host.veh_acc(*world.actors.pcs.find(8))), R"({"3":[704,15]})");
    wear({703, 658});
    EXPECT_THAT(parts.vpart_why({704, 15}), testing::HasSubstr("ใส่ชิ้นส่วนไม่ได้"));
    take(R"({"t":"vehicleUnget","self":true})");
    EXPECT_FALSE(player().riding);
}

}  // namespace
}  // namespace velkor
