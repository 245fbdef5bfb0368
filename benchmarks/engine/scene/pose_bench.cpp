// What moving figures cost, without drawing them, and what a whole frame in a busy place does. Run with
// GALLIUM_NOOP=true GALLIUM_THREAD=0: then the card costs nothing, and what remains is our own work.
#include "engine/base/random.h"
#include "engine/os/window.h"
#include "engine/render/graphics.h"
#include "engine/scene/animation_player.h"
#include "engine/scene/camera_node.h"
#include "engine/scene/mesh_node.h"
#include "engine/scene/skeleton.h"
#include "engine/scene/stage.h"
#include "engine/tree/tree.h"

#include <benchmark/benchmark.h>

namespace engine {
namespace {

// 31 keys span 30 steps, as the first and the last key both count.
constexpr int BONES = 70, KEYS = 31;
constexpr int ACTORS = 90, POSED = 16, PARTS = 6;

// Five limbs of 14 bones each.
BoneListPtr bones() {
    // Made once and shared by all figures.
    static const BoneListPtr BONE_LIST = [] {
        std::vector<Bone> list;
        for (int i = 0; i < BONES; ++i) {
            // Bone 0 has no parent, the first bone of each further limb hangs on bone 0, and the
            // rest follow the one before: 13 hangs on 12, 14 on 0, 15 on 14. A parent thus comes
            // before its children in the list.
            int parent = i % 14 ? i - 1 : i ? 0 : -1;
            list.push_back({"bone" + std::to_string(i), parent, Placement::moved({0, 1, 0})});
        }
        return std::make_shared<BoneList>(std::move(list));
    }();
    return BONE_LIST;
}

// Every bone turns and moves, recorded 30 times a second.
ClipLibraryPtr clips() {
    auto clip = std::make_shared<Clip>();
    clip->length = 1;
    clip->loops = true;
    std::vector<float> times;
    for (int i = 0; i < KEYS; ++i) {
        // Runs from 0 to 1, which is the length of the clip: key 15 lies at 0.5.
        times.push_back(float(i) / (KEYS - 1));
    }
    // One list of times serves all tracks, for positions as well as turns.
    auto shared_times = std::make_shared<std::vector<float>>(times);
    for (int i = 0; i < BONES; ++i) {
        std::vector<Quat> turns;
        std::vector<Vec3> positions;
        for (int key = 0; key < KEYS; ++key) {
            turns.push_back(Quat::around({1, 0, 0}, float(random_real(-0.5, 0.5))));
            // Varies around 1, the distance at which `bones` puts each bone from its parent.
            positions.push_back({0, float(random_real(0.9, 1.1)), 0});
        }
        // The part after the colon has to be a name from `bones`, or the track has no bone to
        // move.
        clip->tracks.push_back({.path = "Skeleton:bone" + std::to_string(i),
                                .positions = {shared_times, std::make_shared<std::vector<Vec3>>(positions)},
                                .turns = {shared_times, std::make_shared<std::vector<Quat>>(turns)}});
    }
    auto library = std::make_shared<ClipLibrary>();
    library->add("walk", clip);
    return library;
}

SkinPtr skin() {
    auto skin = std::make_shared<Skin>();
    for (int i = 0; i < BONES; ++i) {
        // Binds go by the name of the bone, so these names must agree with `bones` too.
        skin->binds.push_back({"bone" + std::to_string(i), Placement::moved({0, -float(i), 0})});
    }
    return skin;
}

// A node with a skeleton and a player below it. The struct holds mere references: the nodes belong
// to the tree, and after `Tree::main().clear()` none of them may be used. That also lets a vector
// of figures grow without touching the nodes.
struct Figure {
    // Must be declared first, as the other two are added below it during initialization.
    Node3D& root;
    Skeleton& skeleton;
    AnimationPlayer& player;

    Figure(const ClipLibraryPtr& library, const MeshPtr& mesh, int parts)
        : root(Tree::main().root().add<Node3D>()),
          skeleton(root.add<Skeleton>(bones())),
          player(root.add<AnimationPlayer>()) {
        for (int i = 0; i < parts; ++i) {
            skeleton.add<MeshNode>(mesh).set_skeleton(&skeleton);
        }
        // From here on the clip moves only by `advance`, so a benchmark decides which figures are
        // posed and how often.
        player.set_self_running(false);
        player.set_library(library);
        player.play("walk");
        // A step of zero, with the clip at its start. In the crowds, figures beyond the first 16
        // get no other.
        player.advance(0);
    }
};

MeshPtr skinned_mesh() {
    MeshPtr mesh = make_mesh(box_shape({1, 1, 1}));
    mesh->skin = skin();
    return mesh;
}

// One figure: its clip sampled, its bones seen from the skeleton, and what its meshes need.
void pose_70(benchmark::State& state) {
    Figure figure(clips(), skinned_mesh(), 1);
    for (auto _ : state) {
        // One frame at 60 per second. With 30 keys per second, every other step falls between two
        // keys, and after 60 steps the clip starts over.
        figure.player.advance(1.0 / 60);
        settle_scenes();
    }
    // The tree is shared by the whole process; figures left in it would be counted in the next
    // benchmark.
    Tree::main().clear();
}
BENCHMARK(pose_70)->Unit(benchmark::kMicrosecond);

// The part of a crowded frame that comes before drawing: 90 figures of 6 meshes walk, 16 of them are posed.
void pose_crowd(benchmark::State& state) {
    ClipLibraryPtr library = clips();
    MeshPtr mesh = skinned_mesh();
    std::vector<Figure> figures;
    for (int i = 0; i < ACTORS; ++i) {
        // All figures share one library and one mesh, so only their nodes differ.
        figures.emplace_back(library, mesh, PARTS);
    }
    float way = 0;
    for (auto _ : state) {
        way += 0.1f;
        for (size_t i = 0; i < figures.size(); ++i) {
            // All 90 walk on in each frame, the ones that aren't posed included. As `way` keeps
            // growing, the new position differs from the last.
            figures[i].root.set_position({float(i), 0, way});
            if (i < POSED) {
                figures[i].player.advance(1.0 / 60);
            }
        }
        // Once per frame, after all moves and poses are done, so that it works on the final state.
        settle_scenes();
    }
    Tree::main().clear();
}
BENCHMARK(pose_crowd)->Unit(benchmark::kMicrosecond);

MaterialPtr textured(int seed) {
    Image image(4, 4);
    image.pixels.assign(image.pixels.size(), uint8_t(seed));
    auto material = std::make_shared<Material>();
    material->base_texture = make_texture(std::move(image), TextureOptions::surface());
    material->lit = false;
    return material;
}

// Spread over the ground in front of the camera.
Vec3 place_on_ground(int i, int count, float reach) {
    // Even density on a spiral. Number 0 has no distance from the middle and stands at z = -reach
    // / 2, that is -40 for a reach of 80.
    float turn = float(i) * 2.4f, away = reach * std::sqrt(float(i) / float(count));
    return {std::sin(turn) * away, 0, std::cos(turn) * away - reach / 2};
}

// 200 meshes of a map in 40 materials, and 90 figures of 6 meshes each, from 20 different ones for each part.
class Village {
public:
    static constexpr int MAP_MESHES = 200, MAP_MATERIALS = 40, LOOKS = 20;

    Village() {
        MeshArrays shape = capsule_shape(4, 18, 16, 4);
        std::vector<MaterialPtr> materials;
        for (int i = 0; i < MAP_MATERIALS; ++i) {
            materials.push_back(textured(i));
        }
        for (int i = 0; i < MAP_MESHES; ++i) {
            // Made while `shape` has no weights yet. They are added only after this loop, so the
            // map stays unskinned.
            MeshPtr mesh = make_mesh(shape, materials[size_t(i % MAP_MATERIALS)]);
            Tree::main().root().add<MeshNode>(mesh).set_position(place_on_ground(i, MAP_MESHES, 300));
        }
        shape.weights.assign(shape.positions.size(), {{0, 1, 2, 3}, {0.25f, 0.25f, 0.25f, 0.25f}});
        SkinPtr binds = skin();
        std::vector<MeshPtr> looks;
        for (int i = 0; i < PARTS * LOOKS; ++i) {
            looks.push_back(make_mesh(shape, textured(100 + i)));
            // One skin is enough for all 120 meshes, as they share the same bones.
            looks.back()->skin = binds;
        }
        ClipLibraryPtr library = clips();
        for (int i = 0; i < ACTORS; ++i) {
            // Starts without meshes, because each part gets a different one below. The reference
            // holds until the next figure is added.
            Figure& figure = figures.emplace_back(library, nullptr, 0);
            for (int part = 0; part < PARTS; ++part) {
                // The first term picks the part's group of 20 and the second the look within it:
                // part 5 of actor 10 gets 100 + 85 % 20 = 105.
                int look = part * LOOKS + (i * 7 + part * 3) % LOOKS;
                figure.skeleton.add<MeshNode>(looks[size_t(look)]).set_skeleton(&figure.skeleton);
            }
        }
        // The view belongs to the stage and not to this class, so these settings remain after the
        // village is gone.
        View& view = Stage::main().view;
        view.environment.background = Background::SKY;
        view.environment.fog = true;
        Tree::main().root().add<CameraNode>().look({0, 60, 95}, {});
    }
    // Removes the map, the figures and the camera together. The figures' references are dead from
    // then on, but nothing uses them any more.
    ~Village() { Tree::main().clear(); }

    void frame() {
        constexpr Vec2 SCREEN{1600, 720};
        way += 0.1f;
        for (int i = 0; i < ACTORS; ++i) {
            Figure& figure = figures[size_t(i)];
            // The sine keeps the reach between 79 and 81, so everyone moves in each frame while
            // the crowd stays in view of the same camera.
            figure.root.set_position(place_on_ground(i, ACTORS, 80 + std::sin(way)));
            if (i < POSED) {
                figure.player.advance(1.0 / 60);
            }
        }
        // Has to follow the moves and poses and precede the drawing, which would otherwise show
        // the state of the frame before.
        settle_scenes();
        prepare_graphics();
        begin_screen(SCREEN, true);
        draw_scenes({0, 0, SCREEN.x, SCREEN.y});
    }

    std::vector<Figure> figures;
    float way = 0;
};

void crowd_frame(benchmark::State& state) {
    // Window and graphics come before the village, whose constructor makes textures.
    static const std::unique_ptr<Window> WINDOW = Window::open({.title = "benchmark", .headless = true});
    start_graphics();
    Village village;
    for (auto _ : state) {
        village.frame();
    }
    // Taken from the shared stage after the loop, so the numbers are those of the last frame.
    const ViewStatistics& statistics = Stage::main().view.statistics();
    state.counters["visible"] = statistics.visible;
    state.counters["draw calls"] = statistics.draw_calls;
}
BENCHMARK(crowd_frame)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace engine
