#include "assets/kit/forms.h"
#include "assets/kit/motion.h"
#include "assets/kit/solid.h"
#include "assets/kit/source_model.h"
#include "engine/scene/glb_reader.h"

#include <gtest/gtest.h>

#include <fstream>
#include <iterator>

namespace assets {
namespace {

Rig legs() {
    Rig rig;
    rig.add("hips", "", {0, 8, 0}, Vec3{0, 10, 0});
    rig.add("thigh_L", "hips", {1.2f, 7.6f, 0});
    rig.add("calf_L", "thigh_L", {1.2f, 4.2f, 0});
    rig.add("foot_L", "calf_L", {1.2f, 0.8f, 0}, Vec3{1.2f, 0.4f, 1.5f});
    rig.mirror();
    return rig;
}

Shape trousers() {
    Solid leg = Solid::limb({1.2f, 7.6f, 0}, {1.2f, 0.8f, 0}, 1, 0.7f);
    return surface(Solid::egg({0, 8.6f, 0}, {2.2f, 1.8f, 1.5f}).blend(leg.mirrored(), 0.5f), {.edge = 0.8f});
}

float share(const Rig& rig, const BoneWeights& weights, std::string_view bone) {
    float sum = 0;
    for (size_t i = 0; i < 4; ++i) {
        sum += weights.binds[i] == rig.at(bone) ? weights.weights[i] : 0;
    }
    return sum;
}

TEST(Rig, BothSidesHaveTheirOwnNames) {
    Rig rig = legs();
    ASSERT_GE(rig.find("calf_R"), 0);
    EXPECT_EQ(rig.place("calf_R"), (Vec3{-1.2f, 4.2f, 0}));
    EXPECT_EQ(rig.joints[size_t(rig.at("calf_R"))].parent, rig.at("thigh_R"));
    EXPECT_EQ(Rig::other_side("Bip01_L_Hand"), "Bip01_R_Hand");
    EXPECT_EQ(Rig::other_side("Bip01_Left"), "Bip01_Left");
}

TEST(Rig, ShapesOfTheLeftHangOnTheBonesOfTheRightToo) {
    Rig rig = legs();
    Shape boot = box({1, 1, 2}).move({1.2f, 0.5f, 0.5f});
    bind(boot, rig, "foot_L");
    mirror(boot, rig);
    for (const Point& point : boot.points) {
        EXPECT_EQ(share(rig, point.weights, point.at.x > 0 ? "foot_L" : "foot_R"), 1);
    }
    EXPECT_TRUE(boot.closed());
    EXPECT_GT(dot(boot.normal(boot.faces.back()), boot.middle(boot.faces.back()) - Vec3{-1.2f, 0.5f, 0.5f}), 0);
}

TEST(Rig, SheathsKeepTheirTurnAndNoClipMovesThem) {
    Rig rig = legs();
    rig.add_sheath("sheath", "hips", {2, 8, 0}, Quat::around({1, 0, 0}, PI / 2));
    ClipPtr clip = animate(rig, {.name = "stay"}, [](Pose& pose, float) { pose.turn("hips", {20, 0, 0}); });
    EXPECT_EQ(clip->tracks.size() + 1, rig.joints.size());
    SourceModel model("legs");
    model.set_rig(rig);
    const Bone& bone = model.parts.nodes.back().bones.back();
    EXPECT_LT(distance(bone.rest * Vec3{0, 0, 1}, {2, -1, 0}), 1e-5f);
}

TEST(Flesh, FollowsTheNearestBoneThroughTheBody) {
    Rig rig = legs();
    Flesh flesh(rig, trousers(), {.softness = 1});
    EXPECT_GT(share(rig, flesh.at({1.2f, 2.4f, 0.6f}), "calf_L"), 0.95f);
    EXPECT_NEAR(share(rig, flesh.at({1.2f, 4.2f, 0.6f}), "calf_L"), 0.5f, 0.15f);
    // The inside of a thigh is near the other one, but only through the air.
    EXPECT_LT(share(rig, flesh.at({0.35f, 4.9f, 0}), "thigh_R"), 0.02f);
    // So does what is worn over it.
    EXPECT_GT(share(rig, flesh.at({1.2f, 2.4f, 1.6f}), "calf_L"), 0.95f);
    for (Vec3 at : {Vec3{0, 8, 0}, {1, 7, 1}, {-1.2f, 4, 0}, {90, 90, 90}}) {
        BoneWeights w = flesh.at(at);
        EXPECT_NEAR(w.weights[0] + w.weights[1] + w.weights[2] + w.weights[3], 1, 1e-4f);
    }
}

TEST(Pose, LegsReachTheGroundWithTheKneesInFront) {
    Rig rig = legs();
    Pose pose(rig);
    pose.move("hips", {0, -1.5f, 0});
    pose.turn("hips", {20, 30, 0});
    for (const char* foot : {"foot_L", "foot_R"}) {
        pose.reach(foot, rig.place(foot), Vec3{0, 0, 1});
        pose.stand(foot, {0, 0, 0});
        EXPECT_LT(distance(pose.at(foot), rig.place(foot)), 0.01f) << foot;
        EXPECT_LT(distance(pose.at(foot, {0, 0, 1}), rig.place(foot) + Vec3{0, 0, 1}), 0.01f) << foot;
    }
    EXPECT_GT(pose.at("calf_L").z, 0.8f);
    EXPECT_LT(distance(pose.mirrored().at("calf_R"), {-pose.at("calf_L").x, pose.at("calf_L").y, pose.at("calf_L").z}),
              0.01f);
}

TEST(Stride, FeetStandStillOnTheGroundThatPasses) {
    Stride stride{.length = 10, .lift = 1, .ground = 0.6f, .roll = 0};
    for (float t = 0.01f; t < 0.58f; t += 0.05f) {
        Vec3 now = stride.at(t).move, later = stride.at(t + 0.01f).move;
        EXPECT_NEAR(now.z - later.z, 0.1f, 0.001f);
        EXPECT_NEAR(now.y, 0, 0.001f);
    }
    EXPECT_LT(distance(stride.at(0.9999f).move, stride.at(0).move), 0.05f);
    EXPECT_NEAR(stride.at(0.8f).move.y, 1, 0.01f);
}

TEST(Keyframes, PassTheirKeysInTheirOwnWay) {
    Rig rig = legs();
    Keyframes keys;
    keys.add(0, {{"hips", {0, 0, 0}}}).add(0.5f, {{"hips", {0, 40, 0}}}, Ease::SHARP);
    keys.change(1, {{"thigh_L", {10, 0, 0}}}, Ease::HOLD);
    auto facing = [&](float t) {
        Pose pose(rig);
        keys.apply(pose, t);
        Vec3 forward = pose.at("hips", {0, 0, 1}) - pose.at("hips");
        return degrees(std::atan2(forward.x, forward.z));
    };
    EXPECT_NEAR(facing(0), 0, 0.01f);
    EXPECT_LT(facing(0.25f), 10);
    EXPECT_NEAR(facing(0.5f), 40, 0.01f);
    EXPECT_NEAR(facing(0.9f), 40, 0.01f);
}

TEST(SourceModel, AFigureComesBackFromItsFile) {
    Rig rig = legs();
    Shape shape = trousers().paint({"#203040"_color, "#8090a0"_color});
    Flesh(rig, shape).bind(shape);
    SourceModel model("trousers");
    model.set_rig(rig);
    model.skin("cloth", shape);
    model.add(animate(rig, {.name = "walk", .length = 1, .loops = true},
                      [&](Pose& pose, float t) { pose.turn("thigh_L", {30 * wave(t), 0, 0}); }));
    auto path = std::filesystem::temp_directory_path() /
                ("trousers_" + std::to_string(std::hash<std::string>()(testing::TempDir())) + ".glb");
    model.save(path);
    std::ifstream file(path, std::ios::binary);
    std::optional<ModelParts> parts = read_glb(std::string(std::istreambuf_iterator<char>(file), {}));
    std::filesystem::remove(path);
    ASSERT_TRUE(parts);
    ASSERT_EQ(parts->meshes.size(), 1u);
    const Mesh& mesh = *parts->meshes[0].mesh;
    EXPECT_EQ(int(mesh.surface(0).indices.size()), shape.triangle_count() * 3);
    EXPECT_EQ(mesh.skin->binds.size(), rig.joints.size());
    auto player =
        std::find_if(parts->nodes.begin(), parts->nodes.end(), [](const ModelNode& node) { return node.clips; });
    ASSERT_NE(player, parts->nodes.end());
    ClipPtr walk = player->clips->find("walk");
    ASSERT_TRUE(walk);
    EXPECT_TRUE(walk->loops);
    auto track = std::find_if(walk->tracks.begin(), walk->tracks.end(),
                              [](const Track& t) { return t.path == "Skeleton:thigh_L"; });
    ASSERT_NE(track, walk->tracks.end());
    EXPECT_EQ(track->turns.values->front(), track->turns.values->back());
    EXPECT_FALSE(track->positions);  // those of whoever wears it
}

}  // namespace
}  // namespace assets
