/*
 * Turns motions, given as functions of time, into clips and writes each into a model file of its
 * own. A motion is sampled into a row of poses, 30 a second; then the whole row goes through the
 * swinging, which needs all of them at once, and is handed to the clip by index.
 */
#include "assets/people/moves.h"

#include "assets/kit/source_model.h"
#include "assets/people/skeletons.h"
#include "assets/people/swinging.h"

namespace assets {

ClipPtr make_clip(const Body& body, const Move& move) {
    constexpr int RATE = 30;
    const Rig& rig = moving_rig(body);
    // A length of 0.87 gives 26 steps and thus 27 poses, as both ends count. There has to be at
    // least one step, since the time is divided by their number.
    int steps = int(std::lround(move.length * RATE));
    std::vector<Pose> poses;
    for (int i = 0; i <= steps; ++i) {
        // The last pose of a loop is asked for at 0 again, so that it meets the first without a
        // jump.
        float t = move.loops && i == steps ? 0 : float(i) / float(steps);
        bool second = move.half && t >= 0.5f;
        Pose& pose = poses.emplace_back(rig);
        Actor they(pose, body);
        // With half a motion, 0.75 is the pose of 0.25 with left and right changed. The slots are
        // turned after that, so each hand gets its own sign.
        move.pose(they, second ? t - 0.5f : t);
        if (second) {
            pose = pose.mirrored();
        }
        // The edge of what is held looks away from the arm.
        pose.turn("slot_lhand", {0, 0, 45});
        pose.turn("slot_rhand", {0, 0, -45});
    }
    swing(poses, body, {.length = move.length, .loops = move.loops, .speed = move.speed});
    ClipOptions options{
        .name = body.letter + "_" + move.name, .length = move.length, .loops = move.loops, .rate = RATE};
    // Rounding finds the sampled pose again, as the clip has the same rate.
    return animate(rig, options, [&](Pose& pose, float t) { pose = poses[size_t(std::lround(t * float(steps)))]; });
}

void make_clips(const std::filesystem::path& folder, const Body& body, const std::vector<Move>& moves) {
    for (const Move& move : moves) {
        std::string name = body.letter + "_" + move.name;
        SourceModel model(name);
        model.set_rig(moving_rig(body));
        model.add(make_clip(body, move));
        model.save(folder / "data/pc/anim" / (name + ".glb"));
    }
}

}  // namespace assets
