#include "dressed_world.h"

#include "engine/scene/glb_reader.h"

namespace velkor {
namespace {

constexpr float SEAT = 4, SEAT_RUNNING = 9;

class VehicleTest : public DressedWorldTest {
protected:
    VehicleTest() {
        table("vehicles", R"({
            "items": {"1,1": [1, 2], "1,2": [0, 0], "1,3": [2, 0], "1,4": "broken"},
            "vcf": {"scooter": {"glb": "scooter.glb", "bone": "seat", "scale": 2, "pos": [0, 2, 6], "rot": [0, 90, 0]}},
            "anim": {"m": {"1,17": "board_stay", "23,1": "bike_stay", "21,1": "other", "21,3": "bike_run"}}})");
        table("pc/itemwear", R"({"1,1": ["Scooter.VCF"], "1,2": ["bd_leaf"], "1,3": ["car.vcf"],
            "5,1": ["gold_Wheel.vps"], "5,2": ["gold_seat.vps"]})");
        clip("board_stay", "Bip01_Head", 30);
        clip("bike_stay", "Bip01_Head", 40);
        clip("bike_run", "Bip01_Head", 41);
        add_scooter();
        actors.make_player();
    }

    static void add_scooter() {
        model("scooter", {{"seat", -1, Placement::moved({0, 1, 0})}}, lift("seat", SEAT, "Scooter_Stay"));
        auto scooter = FilesInMemory::all().extract("data/pc/scooter.glb");
        ModelParts parts = *read_glb(scooter.mapped());
        parts.nodes.back().clips->add("Scooter_Run", lift("seat", SEAT_RUNNING, "Scooter_Run"));
        std::ranges::find(parts.nodes, "mesh", &ModelNode::name)->name = "Scooter_BS_wheel";
        FilesInMemory::all()["data/veh/scooter.glb"] = write_glb(parts);
    }

    void wear(List vehicle) { me["puton"] = Record{{"13", std::move(vehicle)}}; }
    void ride(bool on) { base.events.take({{"t", "vehicleFb"}, {"fb", 1}, {"on", on}}); }

    float head() {
        auto* skeleton = player().model->first<Skeleton>();
        return skeleton->local_pose(skeleton->find_bone("Bip01_Head")).origin.y;
    }
};

TEST_F(VehicleTest, ARiderSitsWhereTheSeatIsAndGetsDownAgain) {
    wear({1, 1});
    pass_frames();
    ASSERT_TRUE(player().model);
    EXPECT_FLOAT_EQ(head(), 1);
    ride(true);
    pass_frames();
    // Half as high as the table says, since the model is twice as large.
    EXPECT_EQ(player().model->position(), (Vec3{0, SEAT + 1, -3}));
    EXPECT_NEAR(player().model->placement().z.x, -1, 1e-5) << "turned to the side";
    EXPECT_FLOAT_EQ(head(), 40);

    player().move_to({}, Vec3{0, 0, 50}, true);
    pass_frames(20);
    EXPECT_EQ(player().model->position(), (Vec3{0, SEAT_RUNNING + 1, -3}));
    EXPECT_FLOAT_EQ(head(), 41);

    ride(false);
    player().snap({});
    pass_frames(20);
    EXPECT_EQ(player().model->placement(), Placement());
    EXPECT_FLOAT_EQ(head(), 1);
    EXPECT_EQ(player().first<Vehicle>(), nullptr);
}

TEST_F(VehicleTest, ABoardHangsOnTheRidersBonesAsSoonAsItIsThere) {
    wear({1, 2});
    ride(true);
    pass_frames(20);
    EXPECT_FLOAT_EQ(head(), 30);
    EXPECT_EQ(mesh_of(*player().model, "bd_leaf"), nullptr);

    model("parts/bd_leaf", {{"Bip01", -1, {}}, {"board", 0, {}}});
    arrive("data/pc/parts/bd_leaf.glb");
    pass_frames(150);
    EXPECT_NE(mesh_of(*player().model, "bd_leaf"), nullptr);

    ride(false);
    pass_frames(20);
    EXPECT_EQ(mesh_of(*player().model, "bd_leaf"), nullptr);
    EXPECT_FLOAT_EQ(head(), 1);
}

TEST_F(VehicleTest, NewPartsTakeThePlaceOfItsOwn) {
    model("parts/gold_seat", {{"seat", -1, {}}});
    Record built_in{{"5", {5, 2}}};
    base.host.veh_acc = [&](const Actor&) -> const Record& { return built_in; };
    wear({1, 1});
    ride(true);
    pass_frames();
    auto own_wheel = [this] { return static_cast<MeshNode*>(player().first<Vehicle>()->find("Scooter_BS_wheel")); };
    EXPECT_TRUE(own_wheel()->visible());
    EXPECT_NE(mesh_of(*player().first<Vehicle>(), "gold_seat"), nullptr);

    built_in["3"] = {5, 1};
    ride(false);
    ride(true);
    pass_frames();
    EXPECT_TRUE(own_wheel()->visible()) << "the new one is still in a pack that isn't here";
    model("parts/gold_wheel", {{"seat", -1, {}}});
    arrive("data/pc/parts/gold_wheel.glb");
    actors.refresh_looks();
    pass_frames();
    EXPECT_FALSE(own_wheel()->visible());
}

TEST_F(VehicleTest, WhoGetsNewClothesRidesOn) {
    wear({1, 1});
    ride(true);
    pass_frames();
    Ref<Node3D> before = player().model;
    me["hair"] = 5;
    looks.queue_look(player());
    pass_frames();
    EXPECT_FALSE(before);
    EXPECT_EQ(player().model->position(), (Vec3{0, SEAT + 1, -3}));
    EXPECT_EQ(player().all<Vehicle>().size(), 1u);
}

TEST_F(VehicleTest, WhatCantBeRiddenLeavesOneOnFoot) {
    for (int item : {3, 4, 5}) {
        wear({1, item});
        ride(true);
        pass_frames();
        EXPECT_EQ(player().first<Vehicle>(), nullptr) << item;
        EXPECT_FLOAT_EQ(head(), 1);
        ride(false);
    }
}

}  // namespace
}  // namespace velkor
