// What lifts people off the ground: wings of folded paper, and a leaf to stand on.
#include "assets/kit/forms.h"
#include "assets/kit/light.h"
#include "assets/kit/motion.h"
#include "assets/kit/source_model.h"
#include "assets/people/colors.h"
#include "assets/people/tailor.h"
#include "assets/people/things.h"

namespace assets {
namespace {

// ---- wings

const Vec3 ROOT{0.5f, 11, -1.5f};  // of the left one
// Joint of the outer half. It lies about 3.1 from ROOT, within the zone from 2.4 to 3.4 where
// wing() hands the paper over to the tip; whoever moves it should move that zone too.
const Vec3 ELBOW{3.3f, 12, -2.3f};

Rig wing_rig() {
    Rig rig;
    // The body has motions of its own.
    const Rig& bones = body(Sex::MAN).bones;
    for (std::string_view bone : {"root", "Bip01", "Bip01_Pelvis", "Bip01_Spine", "Bip01_Spine1", "Bip01_Spine2"}) {
        // Each bone hangs on the one before it, the first on none, so the list has to run from the
        // root upwards. The places come from the man's skeleton.
        rig.add_sheath(std::string(bone), rig.joints.empty() ? "" : rig.joints.back().name, bones.place(bone), {});
    }
    // Sits at x = 0, so both wings can hang on it.
    rig.add("vk_att", "Bip01_Spine2", {0, ROOT.y, ROOT.z});
    rig.add("vkA_wing_L", "vk_att", ROOT);
    rig.add("vkA_tip_L", "vkA_wing_L", ELBOW);
    // Comes after the bones of the left wing, since it makes the right ones from them.
    rig.mirror();
    return rig;
}

// Pleats like those of a fan, and a second fold across them.
Shape wing(const Rig& rig) {
    constexpr int RIBS = 7;
    std::vector<std::vector<Vec3>> ribs;
    for (int i = 0; i < RIBS; ++i) {
        // Spreads the ribs evenly from 52 degrees above the horizontal to 58 below, about 18
        // apart.
        float along = float(i) / (RIBS - 1), angle = radians(mix(52.f, -58.f, along));
        // Even ribs come forward and odd ones go back by 0.16, which makes the pleats. The factors
        // below deepen them towards the rim, where it is about 0.35.
        Vec3 way{std::cos(angle), std::sin(angle), 0}, fold{0, 0, i % 2 == 0 ? 0.16f : -0.16f};
        // The top rib is 7.4 long and the bottom one 3.2. The cross fold lies at 3.1 at most; on
        // the bottom rib 55 percent of the length puts it at 1.76.
        float far = mix(7.4f, 3.2f, std::pow(along, 0.8f));
        Vec3 inner = ROOT + way * 0.35f,
             middle = ROOT + way * std::min(3.1f, far * 0.55f) + Vec3{0, 0, -0.75f} + fold * 1.6f;
        Vec3 outer = ROOT + way * far + Vec3{0, -0.25f, -0.75f - far * 0.13f} + fold * 2.2f;
        // The extra point at 82 percent of the outer half exists for the sake of the coloured
        // border, which fills the strip beyond it.
        ribs.push_back({inner, middle, mix(middle, outer, 0.82f), outer});
    }
    Shape paper;
    for (const auto& rib : ribs) {
        for (Vec3 at : rib) {
            paper.add_point(at);
        }
    }
    int places = int(ribs[0].size());
    for (int i = 0; i + 1 < RIBS; ++i) {
        for (int k = 0; k + 1 < places; ++k) {
            // Points were added rib by rib with four on each, so rib 2 at place 1 has number 9,
            // and the face joins 9, 13, 14 and 10.
            int a = i * places + k;
            Face& face = paper.add_face(a, a + places, a + places + 1, a + 1);
            face.paint = k + 2 == places ? Paint(cloth(color::BRICK)) : Paint("#e6d3b4"_color, "#fffaf0"_color);
            face.crease = 12;
        }
    }
    // Before the binding, so that both sides of the paper get their bones.
    paper.thicken(0.07f);
    bind(paper, rig, "vkA_wing_L");
    // Near the root everything follows the wing bone; the share of the tip grows from 0 at a
    // distance of 2.4 to a half at 2.9 and 1 at 3.4, which bends the paper softly.
    pull(paper, rig, "vkA_tip_L", [](Vec3 at) { return smooth_step(2.4f, 3.4f, distance(at, ROOT)); });
    mirror(paper, rig);
    return paper;
}

ClipPtr flap(const Rig& rig) {
    return animate(rig, {.name = "wings_idle", .length = 3, .loops = true}, [](Pose& pose, float t) {
        // Down faster than up; the tips come late.
        float beat = wave(t - 0.04f * wave(t)), late = wave(t, 0.14f);
        // The wing swings between 3 and 21 degrees around y, and 7 either way around z. The tip
        // adds its own turns to these, as it hangs on the wing.
        pose.turn_both("vkA_wing_L", {0, 12 + 9 * beat, 7 * beat});
        pose.turn_both("vkA_tip_L", {0, 8 * late, 10 * late});
    });
}

// ---- board

// A lotus leaf with its rim turned up and its tip curled.
Shape leaf() {
    constexpr int AROUND = 20;
    auto ring = [](float size, float height) {
        std::vector<Vec3> points;
        for (int i = 0; i < AROUND; ++i) {
            float angle = TAU * float(i) / AROUND;
            Vec3 at{std::sin(angle) * 2.7f * size, height, std::cos(angle) * 4.7f * size};
            // Narrows towards the tip: at z = 4.7 the width is multiplied by 0.67, at the stem's
            // end by 1.33.
            at.x *= 1 - 0.07f * at.z;
            // Five waves around the rim. The size counts twice, so they reach 0.16 outside but
            // almost nothing near the middle.
            at.y += 0.16f * size * std::cos(angle * 5) * size;
            points.push_back(at);
        }
        return points;
    };
    // From the underside outwards, over the rim at 0.42 and back in along the top, nearly closing
    // in the middle.
    Shape leaf = loft({ring(0.3f, -0.3f), ring(0.75f, -0.22f), ring(0.98f, 0.16f), ring(1.02f, 0.42f),
                       ring(0.95f, 0.4f), ring(0.8f, 0.16f), ring(0.4f, 0.12f), ring(0.06f, 0.1f)});
    // Bluer than grass, with the red rim of a young leaf, or nobody would see it on a meadow.
    leaf.crease(75).paint({"#2c7f78"_color, "#86d6ba"_color});
    leaf.paint({"#8c3f58"_color, "#c7708a"_color}, below(-0.02f));
    // Both paints go by height and so must come before the tip is rolled up, or the lifted tip
    // would count as rim. Veins and stem are added later and keep their own colours.
    leaf.paint({"#c4587c"_color, "#ffb9c8"_color}, above(0.27f));
    // Veins.
    Shape veins;
    for (int i = 0; i < 9; ++i) {
        // The half step leaves no vein pointing at the tip, while the fifth one runs straight back
        // towards the stem.
        float angle = TAU * (float(i) + 0.5f) / 9;
        Vec3 end{std::sin(angle) * 2.2f, 0.2f, std::cos(angle) * 3.9f};
        veins.add(tube({{0, 0.1f, 0}, end}, {0.13f, 0.05f}, 4));
    }
    leaf.add(veins.paint({"#d9f2d0"_color}));
    std::vector<Vec3> stem{{0, -0.3f, 0},    {0, -0.9f, -1.8f}, {0, -0.6f, -4},
                           {0, 0.4f, -5.4f}, {0, 1.1f, -5.1f},  {0, 1, -4.5f}};
    leaf.add(tube(curve(stem, 10), {0.26f, 0.2f, 0.16f, 0.12f}, 5).crease(180).paint(cloth("#6f8f4a"_color)));
    // The tip rolls up.
    leaf.form([](Vec3 p) {
        // Bends what lies beyond z = 2.6 around a circle with its centre at height 1.6. With 0.62
        // radians per unit, close to 1 / 1.6, the length is about kept. One unit beyond, a point
        // at height 0 ends at z = 3.53 and height 0.3.
        float over = std::max(0.f, p.z - 2.6f), turn = over * 0.62f;
        return over > 0
                   ? Vec3{p.x, p.y * std::cos(turn) + 1.6f * (1 - std::cos(turn)), 2.6f + (1.6f - p.y) * std::sin(turn)}
                   : p;
    });
    return leaf.move({0, -0.1f, 0.5f});
}

}  // namespace

void make_wings(const Folder& folder) {
    Rig rig = wing_rig();
    Shape paper = wing(rig);
    // The sign of x flips the sideways part, so the two wings are shaded as mirror images.
    paper.tone([](Vec3 at, Vec3 normal) { return 0.5f + 0.25f * normal.y + 0.3f * normal.x * (at.x > 0 ? 1 : -1); });
    // The man's shadow takes part although he isn't in the model: the paper is darker where his
    // back would be near.
    light(paper, {.reach = 2.5f, .corners = 0.7f, .ground = false}, body(Sex::MAN).shadow);
    SourceModel model("at_paperwings");
    model.set_rig(rig);
    model.skin("at_paperwings", paper);
    model.add(flap(rig));
    model.save(folder / "data/pc/parts/at_paperwings.glb");
}

void make_board(const Folder& folder) {
    Rig rig;
    rig.add_holder("root", "", {});
    rig.add_holder("board_slot", "root", {});
    Shape board = leaf();
    board.tone([](Vec3 at, Vec3 normal) { return 0.35f + 0.3f * normal.y + 0.06f * at.z; });
    light(board, {.reach = 2.5f, .ground = false});
    // One bone for all of it: the leaf stays stiff and moves only as a whole.
    bind(board, rig, "board_slot");
    SourceModel model("bd_leaf");
    model.set_rig(rig);
    model.skin("bd_leaf", board);
    model.save(folder / "data/pc/parts/bd_leaf.glb");
}

}  // namespace assets
