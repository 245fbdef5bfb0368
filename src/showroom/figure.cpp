/*
 * Builds a small walking person from capsules, without any model file. make_figure() sets up the
 * bones from BODY, hangs a skinned body and perhaps a hat on them, and starts a walk that all
 * figures share. Meshes are laid out in world coordinates at rest, and skins tie them to the bones
 * by name. Numbers in the weights count within a mesh's own skin, so body and hat number their
 * bones differently.
 */
#include "showroom/figure.h"

#include "engine/scene/animation_player.h"
#include "engine/scene/mesh_node.h"
#include "engine/scene/skeleton.h"

#include <initializer_list>

namespace showroom {

using namespace engine;

namespace {

constexpr Color SKIN = "#f2c9a1"_color;
constexpr Color DARK = "#4a3f55"_color;

struct Joint {
    const char* name;
    int parent;
    Vec3 place;  // in the world at rest
};
// The order matters: `parent` and the bone numbers in body_mesh() are indices into this table, and
// a parent stands before its children, so that its bone exists when theirs are added.
constexpr Joint BODY[] = {
    {"hips", -1, {0, 7, 0}},         {"chest", 0, {0, 9, 0}},          {"head", 1, {0, 13, 0}},
    {"arm_left", 1, {2.6f, 12, 0}},  {"arm_right", 1, {-2.6f, 12, 0}}, {"leg_left", 0, {1.2f, 7, 0}},
    {"leg_right", 0, {-1.2f, 7, 0}},
};

// Adds a shape that one bone moves.
void add_part(MeshArrays& mesh, const MeshArrays& shape, const Placement& at, uint8_t bone, Color color) {
    // A shape counts its indices from 0, so they are shifted by what the mesh already holds: with
    // 100 positions present, index 3 becomes 103.
    auto first = uint32_t(mesh.positions.size());
    for (size_t i = 0; i < shape.positions.size(); ++i) {
        mesh.positions.push_back(at * shape.positions[i]);
        // A placement may scale, as the hat's does, so the normal is brought back to length 1.
        mesh.normals.push_back(normalized(at.direction(shape.normals[i])));
        mesh.colors.push_back(color);
        mesh.weights.push_back({{bone}, {1}});
    }
    for (uint32_t index : shape.indices) {
        mesh.indices.push_back(first + index);
    }
}

// A bind takes a point from the world at rest into the space of its joint, hence the minus: with
// the head at y = 13, a point at 15 becomes 2. The order of the joints gives the numbers that
// add_part() writes as bones.
SkinPtr skin_of(std::initializer_list<Joint> joints) {
    Skin skin;
    for (const Joint& joint : joints) {
        skin.binds.push_back({joint.name, Placement::moved(-joint.place)});
    }
    return std::make_shared<const Skin>(std::move(skin));
}

// Colours are in the vertices, so one material serves every coat and hat.
MaterialPtr painted() {
    static const auto material = [] {
        auto m = std::make_shared<Material>();
        m->vertex_colors = true;
        return m;
    }();
    return material;
}

MeshPtr body_mesh(Color coat) {
    MeshArrays mesh;
    auto limb = [&](float radius, float height, Vec3 middle, uint8_t bone, Color color) {
        add_part(mesh, capsule_shape(radius, height, 16, 6), Placement::moved(middle), bone, color);
    };
    limb(2.2f, 6.5f, {0, 9.3f, 0}, 1, coat);
    limb(2.3f, 4.8f, {0, 15, 0}, 2, SKIN);
    limb(0.75f, 5.5f, {3, 9.8f, 0}, 3, coat.darkened(0.12f));
    limb(0.75f, 5.5f, {-3, 9.8f, 0}, 4, coat.darkened(0.12f));
    limb(0.95f, 7, {1.2f, 3.5f, 0}, 5, DARK);
    limb(0.95f, 7, {-1.2f, 3.5f, 0}, 6, DARK);
    limb(0.3f, 0.7f, {0.85f, 15.3f, 2.15f}, 2, DARK);
    limb(0.3f, 0.7f, {-0.85f, 15.3f, 2.15f}, 2, DARK);
    MeshPtr result = make_mesh(mesh, painted());
    result->skin = skin_of({BODY[0], BODY[1], BODY[2], BODY[3], BODY[4], BODY[5], BODY[6]});
    return result;
}

// The hat knows the head by its name, and brings a bone for its tip.
constexpr Joint HAT_TIP{"hat_tip", -1, {0, 18.6f, 0}};

// Here bone 0 is the head and bone 1 the tip, as listed for skin_of() below, not as in BODY.
MeshPtr hat_mesh(Color color) {
    MeshArrays mesh;
    add_part(mesh, capsule_shape(2.5f, 5.1f, 18, 6), Placement::sized({1, 0.55f, 1}).at({0, 16.9f, 0}), 0, color);
    add_part(mesh, capsule_shape(0.9f, 2.4f, 12, 5), Placement::moved({0, 19.3f, 0}), 1, color.lightened(0.35f));
    MeshPtr result = make_mesh(mesh, painted());
    result->skin = skin_of({BODY[2], HAT_TIP});
    return result;
}

// Spreads the angles evenly over 0.9 seconds: five fall on 0, 0.225, 0.45, 0.675 and 0.9. It takes
// at least two, as one would divide by zero.
Track swing(const char* bone, Vec3 axis, std::vector<float> angles) {
    std::vector<float> times;
    std::vector<Quat> turns;
    for (float angle : angles) {
        times.push_back(float(times.size()) * 0.9f / float(angles.size() - 1));
        turns.push_back(Quat::around(axis, radians(angle)));
    }
    return {.path = std::string("Skeleton:") + bone, .turns = keys<Quat>(std::move(times), std::move(turns))};
}

ClipLibraryPtr walk_library() {
    static const auto library = [] {
        auto walk = std::make_shared<Clip>();
        walk->name = "walk";
        // The same 0.9 as in swing(); change both together.
        walk->length = 0.9;
        walk->loops = true;
        constexpr Vec3 side{1, 0, 0}, forward{0, 0, 1};
        // First and last angles are equal, so the loop closes without a jump. An arm swings
        // against the leg on its own side. The library is shared, so it names hat_tip even for
        // figures without a hat.
        walk->tracks = {
            swing("leg_left", side, {28, 0, -28, 0, 28}),       swing("leg_right", side, {-28, 0, 28, 0, -28}),
            swing("arm_left", side, {-24, 0, 24, 0, -24}),      swing("arm_right", side, {24, 0, -24, 0, 24}),
            swing("chest", forward, {2.5f, 0, -2.5f, 0, 2.5f}), swing("hat_tip", forward, {-14, 6, 14, -6, -14}),
        };
        auto clips = std::make_shared<ClipLibrary>();
        clips->add("walk", walk);
        return clips;
    }();
    return library;
}

}  // namespace

Own<Node3D> make_figure(const FigureLook& look) {
    auto figure = make<Node3D>();
    auto& skeleton = figure->add<Skeleton>();
    // The tracks reach their bones by a path that begins with the skeleton's name.
    skeleton.name = Skeleton::DEFAULT_NAME;
    for (const Joint& joint : BODY) {
        Vec3 from = joint.parent < 0 ? Vec3{} : BODY[joint.parent].place;
        // BODY holds world positions, but a bone rests relative to its parent: the head at 13 is 4
        // above the chest at 9.
        skeleton.add_bone(joint.name, joint.parent, Placement::moved(joint.place - from));
    }
    skeleton.add<MeshNode>(body_mesh(look.coat)).set_skeleton(&skeleton);
    // An alpha of 0 means no hat. The tip's bone is added before the mesh, whose skin refers to it
    // by name, and rests 5.6 above the head.
    if (look.hat.a > 0) {
        int head = skeleton.find_bone("head");
        skeleton.add_bone(HAT_TIP.name, head, Placement::moved(HAT_TIP.place - BODY[2].place));
        skeleton.add<MeshNode>(hat_mesh(look.hat)).set_skeleton(&skeleton);
    }
    auto& player = figure->add<AnimationPlayer>();
    player.set_library(walk_library());
    player.play("walk");
    // Moves into the walk after it has started, so figures with different phases don't step
    // together.
    player.advance(look.phase);
    return figure;
}

}  // namespace showroom
