/*
 * Takes models through the GLB format and into the scene: parts are written to bytes, read back,
 * made into a Model and instantiated as nodes in a world. The first tests use a figure built in
 * code and compare what returns with what went in. Those after them assemble JSON and a binary
 * block by hand, as other programs might write them, and look at the resulting poses, names and
 * surfaces. The last ones feed damaged or excessive input, where a file may be refused or read,
 * but what was read must also survive being instantiated.
 */
#include "engine/scene/model.h"
#include "engine/base/text.h"
#include "engine/scene/animation_player.h"
#include "engine/scene/bone_follower.h"
#include "engine/scene/glb_format.h"
#include "engine/scene/glb_reader.h"
#include "engine/scene/glb_writer.h"
#include "stand.h"

#include <cstring>
#include <filesystem>
#include <fstream>

namespace engine {
namespace {

// A figure with a lantern in its hand, between two trees.
ModelParts scene() {
    // Adding returns the index of the new part, and parts refer to one another by it, so whatever
    // is referred to has to be added first. The tests count on this order: material 0 is the glow
    // and 1 the bark; nodes 0 to 6 are scene, Skeleton, body, lantern, light, trees and
    // AnimationPlayer.
    ModelParts parts;
    // No real picture, and it needn't be one: the bytes are carried along without being decoded
    // and are compared as they are.
    parts.add(ModelPicture{"bark", std::make_shared<std::string>("\x89PNG, or so")});
    int glow = parts.add(ModelMaterial{.look = {.name = "glow", .blending = Blending::ADD, .priority = 1}});
    parts.add(ModelMaterial{
        .look = {.name = "bark", .family = "flow", .transparency = Transparency::CUT, .base_color = {0.1f, 0.2f, 0.3f}},
        .features = {"LIGHTMAP"},
        .values = {{"speed", {0.1f, 2, 0, 0}}},
        .textures = {{"base_texture", {0, TextureOptions::values(Filter::NEAREST, Wrap::CLAMP)}}, {"mask", {0}}},
        .next_pass = glow,
        .tags = {{"source", "a"}}});

    MeshArrays arrays = capsule_shape(4, 18);
    // Every vertex gets the same pair: three quarters to bind 1 of the skin and one quarter to
    // bind 0.
    arrays.weights.assign(arrays.positions.size(), {{1, 0, 0, 0}, {0.75f, 0.25f, 0, 0}});
    arrays.colors.assign(arrays.positions.size(), {1, 0, 0.2f, 1});
    MeshPtr body = make_mesh(arrays);
    // The first bind undoes the bone's rest at height 9. The second names a bone that this
    // skeleton lacks, so binds have to be written by name and not as indices of the bones here.
    body->skin = std::make_shared<Skin>(Skin{{{"hips", Placement::moved({0, -9, 0})}, {"of another file", {}}}});
    // A strip without an index list, so that the writer has to keep the kind of primitive and do
    // without indices.
    MeshPtr tree =
        make_mesh({.positions = {{0, 0, 0}, {1, 0, 0}, {0, 9, 0}, {1, 9, 0}}, .primitive = Primitive::STRIP});
    parts.add(ModelMesh{body, {1}});
    parts.add(ModelMesh{tree, {-1}});

    auto clip = std::make_shared<Clip>(Clip{.name = "m_stay", .length = 2, .loops = true});
    // The second key, with y = 1 and w = 0, is half a turn around the vertical axis, reached after
    // two seconds.
    clip->tracks.push_back({.path = "Skeleton:hips", .turns = keys<Quat>({0, 2}, {{}, {0, 1, 0, 0}})});
    // No node or bone answers to this path. Such a track has to be carried along and must not stop
    // the clip from playing.
    clip->tracks.push_back({.path = "Skeleton:unknown", .sizes = keys<Vec3>({0}, {{1, 2, 3}})});
    auto clips = std::make_shared<ClipLibrary>();
    clips->add("stay", clip);

    // The determinant is -2, so this mirrors, and the first and third axes aren't at right angles.
    // A move, a turn and a scale can't express that together; it takes a full matrix to come back
    // unchanged.
    const Placement mirrored{{-1, 0, 0.1f}, {0, 2, 0}, {0, 0.3f, 1}, {7, 0, 0}};
    int root = parts.add(ModelNode{.name = "scene", .tags = {{"counts", List{1, 2}}}});
    int skeleton = parts.add(ModelNode{.name = "Skeleton",
                                       .parent = root,
                                       .placement = mirrored,
                                       .bones = {{"hips", -1, Placement::moved({0, 9, 0})}, {"hand", 0, mirrored}}});
    parts.add(ModelNode{.name = "body", .parent = skeleton, .mesh = 0, .skeleton = skeleton});
    int lantern = parts.add(ModelNode{.name = "lantern", .parent = skeleton, .follows = "hand"});
    parts.add(ModelNode{.name = "light", .parent = lantern, .visible = false});
    parts.add(ModelNode{.name = "trees", .parent = root, .mesh = 1, .copies = {mirrored, {}}, .range = 520});
    // The clip's own name is m_stay while the library calls it stay; autoplay goes by the name in
    // the library.
    parts.add(ModelNode{.name = "AnimationPlayer", .parent = root, .clips = clips, .autoplay = "stay"});
    return parts;
}

class ModelTest : public StandTest {};

TEST_F(ModelTest, FilesGiveBackWhatWasWritten) {
    std::string file = write_glb(scene());
    std::optional<ModelParts> parts = read_glb(file);
    ASSERT_TRUE(parts);
    // Byte for byte the same, so the writer must put things in a fixed order and nothing may drift
    // by rounding on the way through the reader.
    EXPECT_EQ(write_glb(*parts), file);

    // So that nothing was lost on both ways.
    ModelParts wanted = scene();
    // An assertion that ends the test, because the lines below reach into the nodes by index.
    ASSERT_EQ(parts->nodes.size(), wanted.nodes.size());
    EXPECT_EQ(parts->nodes[1].bones, wanted.nodes[1].bones);
    EXPECT_EQ(parts->nodes[1].placement, wanted.nodes[1].placement);
    EXPECT_EQ(parts->nodes[2].skeleton, 1);
    EXPECT_EQ(parts->nodes[5].copies, wanted.nodes[5].copies);
    EXPECT_EQ(parts->nodes[5].range, 520);
    EXPECT_EQ(parts->nodes[0].tags, wanted.nodes[0].tags);
    EXPECT_EQ(parts->meshes[0].mesh->surface(0).vertices, wanted.meshes[0].mesh->surface(0).vertices);
    EXPECT_EQ(parts->meshes[0].mesh->surface(0).indices, wanted.meshes[0].mesh->surface(0).indices);
    EXPECT_EQ(*parts->meshes[0].mesh->skin, *wanted.meshes[0].mesh->skin);
    EXPECT_EQ(parts->meshes[1].mesh->surface(0).primitive, Primitive::STRIP);
    EXPECT_EQ(parts->materials[1].look, wanted.materials[1].look);
    EXPECT_EQ(parts->materials[1].features, wanted.materials[1].features);
    EXPECT_EQ(parts->materials[1].values, wanted.materials[1].values);
    EXPECT_EQ(parts->materials[1].textures, wanted.materials[1].textures);
    EXPECT_EQ(parts->materials[1].next_pass, 0);
    // The picture is fetched from the file itself by its index, apart from the parts read before.
    EXPECT_EQ(read_glb_picture(file, 0), *wanted.pictures[0].bytes);
    const Clip& clip = *parts->nodes[6].clips->find("stay");
    EXPECT_TRUE(clip.loops);
    EXPECT_EQ(clip.length, 2);
    // The stars compare the keys themselves and not the pointers, which differ between two scenes.
    // The temporary scene lives until the end of this statement, long enough for the comparison.
    EXPECT_EQ(*clip.tracks[0].turns.values, *scene().nodes[6].clips->find("stay")->tracks[0].turns.values);
}

TEST_F(ModelTest, InstancesShareAllButTheirNodes) {
    Model model(std::move(*read_glb(write_glb(scene()))));
    Node3D& first = world.add(model.instantiate());
    Node3D& second = world.add(model.instantiate());
    auto& body = dynamic_cast<MeshNode&>(*first.find("body"));
    auto& same_body = dynamic_cast<MeshNode&>(*second.find("body"));
    // The same pointer, so a mesh exists once for however many instances.
    EXPECT_EQ(body.mesh(), same_body.mesh());
    EXPECT_EQ(body.shown_material(0)->name, "bark");
    EXPECT_EQ(body.shown_material(0)->next_pass->blending, Blending::ADD);
    EXPECT_TRUE(body.shown_material(0)->features.has("LIGHTMAP"));
    EXPECT_TRUE(body.shown_material(0)->parameters.texture("mask"));
    EXPECT_EQ(body.skeleton(), first.first<Skeleton>());
    // The link from mesh to skeleton has to be led over to the nodes of the same instance; a link
    // kept from the first would let one figure bend the other.
    EXPECT_EQ(same_body.skeleton(), second.first<Skeleton>());
    first.first<Skeleton>()->add_bone("horn", 0, {});
    EXPECT_EQ(second.first<Skeleton>()->find_bone("horn"), -1);

    frame(0.5);
    EXPECT_EQ(first.first<AnimationPlayer>()->current(), "stay");
    EXPECT_EQ(first.first<AnimationPlayer>()->current_clip(), model.first_clip());
    // Half a second into a clip of two, autoplay has turned the hips by a quarter of the half
    // turn, 45 degrees. The second instance moves as well, though the lines above ask the first.
    EXPECT_NE(second.first<Skeleton>()->local_pose(0), Placement::moved({0, 9, 0}));
    EXPECT_FALSE(first.find("light")->visible());
    EXPECT_EQ(dynamic_cast<BoneFollower&>(*first.find("lantern")).bone(), "hand");
}

// ---- files of other programs

template <class T>
void append(std::string& to, std::initializer_list<T> numbers) {
    for (T number : numbers) {
        // The bytes go in as they lie in memory. GLB wants the low byte first, so this holds on
        // machines that store numbers that way.
        to.append(reinterpret_cast<const char*>(&number), sizeof number);
    }
}

std::string foreign(std::string_view json, const std::string& binary = {}) {
    std::optional<Value> value = parse_json(json);
    // The texts must parse even where what they say is nonsense. A slip in one shows up here
    // together with the text, and the test goes on with an empty value.
    EXPECT_TRUE(value) << json;
    return join_glb(value.value_or(Value()), binary);
}

// Bones without marks or names, a hat on one of them, a curve, bytes for colours, and corners listed apart.
TEST_F(ModelTest, FilesOfOtherPrograms) {
    std::string binary;
    append<float>(binary, {0, 0, 0, 1, 0, 0, 0, 1, 0});                             // 0: corners
    // Three bytes for each colour and one to fill up, which the stride of 4 in the second buffer
    // view skips.
    append<uint8_t>(binary, {255, 0, 0, 0, 0, 255, 0, 0, 0, 0, 255, 0});            // 36: colours
    // The second number is padding: 48 + 2 * 2 = 52, a multiple of four, as the floats that follow
    // need. The first says that corner 1 is replaced, so it moves from (1, 0, 0) to (5, 0, 0).
    append<uint16_t>(binary, {1, 0});                                               // 48: which corner is another...
    append<float>(binary, {5, 0, 0});                                               // 52: ... and where it is
    append<float>(binary, {0, 1});                                                  // 64: times
    // In a cubic spline each key has three vectors: the slope coming in, the value, the slope
    // going out. Two keys make 6 vectors or 18 floats, and the 8 is the height of the second
    // value. With slopes of zero the curve passes 4 at half time.
    append<float>(binary, {0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 8, 0, 0, 0, 0});  // 72: a curve
    std::optional<ModelParts> parts = read_glb(foreign(R"({
        "asset": {"version": "2.0"}, "scene": 0, "scenes": [{"nodes": [0]}],
        "nodes": [
            {"name": "Armature", "translation": [0, 1, 0], "children": [1, 5]},
            {"name": "hips", "rotation": [0, 0, 0.70710678, 0.70710678], "children": [2]},
            {"name": "between", "children": [3]},
            {"children": [4]},
            {"name": "hat", "mesh": 0, "scale": [2, 2, 2]},
            {"name": "body", "mesh": 0, "skin": 0}],
        "skins": [{"joints": [3, 1]}],
        "meshes": [{"primitives": [{"attributes": {"POSITION": 0, "COLOR_0": 1}, "material": 0}]}],
        "materials": [{"name": "red", "pbrMetallicRoughness": {"baseColorFactor": [0.2140411, 0, 0, 1]}}],
        "animations": [{"name": "nod", "channels": [{"sampler": 0, "target": {"node": 3, "path": "translation"}}],
            "samplers": [{"input": 2, "output": 3, "interpolation": "CUBICSPLINE"}]}],
        "accessors": [
            {"bufferView": 0, "componentType": 5126, "count": 3, "type": "VEC3", "sparse": {"count": 1,
                "indices": {"bufferView": 0, "byteOffset": 48, "componentType": 5123},
                "values": {"bufferView": 0, "byteOffset": 52}}},
            {"bufferView": 1, "componentType": 5121, "count": 3, "type": "VEC3", "normalized": true},
            {"bufferView": 0, "byteOffset": 64, "componentType": 5126, "count": 2, "type": "SCALAR"},
            {"bufferView": 0, "byteOffset": 72, "componentType": 5126, "count": 6, "type": "VEC3"}],
        "bufferViews": [{"buffer": 0, "byteLength": 144}, {"buffer": 0, "byteOffset": 36, "byteLength": 12, "byteStride": 4}],
        "buffers": [{"byteLength": 144}]})",
                                                       binary));
    ASSERT_TRUE(parts);
    Model model(std::move(*parts));
    Node3D& root = world.add(model.instantiate());
    auto* skeleton = root.first<Skeleton>();
    ASSERT_TRUE(skeleton);
    // The skin lists just two joints, but the node between them has to become a bone as well, or
    // the chain from the hips to the nameless bone would break.
    EXPECT_EQ(skeleton->bone_count(), 3);
    EXPECT_EQ(skeleton->bone(skeleton->find_bone("between")).parent, skeleton->find_bone("hips"));
    auto& body = dynamic_cast<MeshNode&>(*root.find("body"));
    EXPECT_EQ(body.skeleton(), skeleton);
    // Binds follow the order of the joints in the skin, 3 and then 1, not that of the nodes.
    EXPECT_EQ(body.skin()->binds[1].bone, "hips");
    MeshArrays arrays = body.mesh()->surface(0).arrays();
    EXPECT_EQ(arrays.positions[1], Vec3(5, 0, 0));
    EXPECT_EQ(arrays.colors[1], Color(0, 1, 0, 1));
    // The file's factor is linear light, while the material holds the colour as it is shown:
    // 0.2140411 becomes 0.5.
    EXPECT_NEAR(body.shown_material(0)->base_color.r, 0.5f, 1e-4f);

    auto& player = *root.first<AnimationPlayer>();
    ASSERT_TRUE(player.play("nod"));
    player.advance(0.5);
    auto& hat = dynamic_cast<Node3D&>(*root.find("hat"));
    // At half time the nameless bone is 4 up within the hips. Their quarter turn around z makes
    // that (-4, 0, 0), and the armature adds 1 in height. The hat's own scale doesn't move its
    // origin.
    EXPECT_THAT(hat.global_position(), Near(Vec3{-4, 1, 0}));
}

// Bones named with a colon, neighbours and clips without names of their own: all of them move.
TEST_F(ModelTest, NamesOfOtherPrograms) {
    std::string binary;
    append<float>(binary, {0, 0, 0, 0, 7, 0});  // a time, and from 12 on where a thing is then
    std::optional<ModelParts> parts = read_glb(foreign(R"({
        "scenes": [{"nodes": [0, 2, 3]}], "skins": [{"joints": [1]}],
        "nodes": [{"name": "Armature", "children": [1]}, {"name": "rig:hips"}, {"name": "door"}, {"name": "door"}],
        "animations": [{"channels": [{"sampler": 0, "target": {"node": 1, "path": "translation"}}],
                        "samplers": [{"input": 0, "output": 1}]},
                       {"channels": [{"sampler": 0, "target": {"node": 3, "path": "translation"}}],
                        "samplers": [{"input": 0, "output": 1}]}],
        "accessors": [{"bufferView": 0, "componentType": 5126, "count": 1, "type": "SCALAR"},
                      {"bufferView": 0, "byteOffset": 12, "componentType": 5126, "count": 1, "type": "VEC3"}],
        "bufferViews": [{"buffer": 0, "byteLength": 24}]})",
                                                       binary));
    ASSERT_TRUE(parts);
    // The Model is gone after this line, so the instance has to keep alive by itself whatever it
    // shares with it.
    Node3D& root = world.add(Model(std::move(*parts)).instantiate());
    auto& player = *root.first<AnimationPlayer>();
    // Neither animation has a name, so the reader must invent two different ones; with the same
    // name for both, one clip couldn't be reached.
    ASSERT_EQ(player.library()->entries().size(), 2u);
    for (const ClipLibrary::Entry& entry : player.library()->entries()) {
        ASSERT_TRUE(player.play(entry.name));
        player.advance(0);
    }
    // A colon also separates the node from the bone in the path of a track, so a bone called
    // rig:hips must still be found.
    EXPECT_THAT(root.first<Skeleton>()->local_pose(0).origin, Near(Vec3{0, 7, 0}));
    std::vector<float> doors;
    for (Node3D* node : root.all<Node3D>()) {
        // Only the beginning is compared, which leaves the reader free to tell the two doors apart
        // by changing a name.
        if (node->name.starts_with("door")) {
            doors.push_back(node->position().y);
        }
    }
    // The clip aims at node 3, the second door. A path made of the bare name would meet the first
    // one and give 7, 0.
    EXPECT_EQ(doors, (std::vector<float>{0, 7}));
}

TEST_F(ModelTest, ManySurfacesInOneRowOfVertices) {
    constexpr int SURFACES = 100, VERTICES = 100'000;
    std::string binary(VERTICES * 12, 0), primitives, accessors;
    for (int i = 0; i < SURFACES; ++i) {
        // Each surface is a single triangle of two neighbours near the start and the very last
        // vertex, so the range it spans is nearly the whole row although it uses three.
        append<uint32_t>(binary, {uint32_t(i), uint32_t(i) + 1, VERTICES - 1});
        // Accessor 0 holds the positions that all surfaces share, so the indices of surface i are
        // in accessor i + 1.
        primitives += format(R"(%s{"attributes": {"POSITION": 0}, "indices": %d})", i > 0 ? "," : "", i + 1);
        accessors +=
            format(R"(,{"bufferView": 0, "byteOffset": %d, "componentType": 5125, "count": 3, "type": "SCALAR"})",
                   VERTICES * 12 + i * 12);
    }
    float height = 5;
    // Sets y of the last vertex: 12 bytes for each vertex before it and 4 for its x.
    std::memcpy(&binary[(VERTICES - 1) * 12 + 4], &height, sizeof height);
    std::optional<ModelParts> parts = read_glb(
        foreign(format(R"({"scenes": [{"nodes": [0]}], "nodes": [{"mesh": 0}], "meshes": [{"primitives": [%s]}],
            "accessors": [{"bufferView": 0, "componentType": 5126, "count": %d, "type": "VEC3"}%s],
            "bufferViews": [{"buffer": 0, "byteLength": %d}]})",
                       primitives, VERTICES, accessors, int(binary.size())),
                binary));
    ASSERT_TRUE(parts);
    std::span<const Surface> surfaces = parts->meshes[0].mesh->surfaces();
    ASSERT_EQ(surfaces.size(), size_t(SURFACES));
    // Only the vertices in use may remain. Full copies would take 100 * 1200000 bytes, or 120 MB.
    // The last surface has vertices 99, 100 and 99999, and just the last of them was raised.
    EXPECT_EQ(surfaces.back().arrays().positions, (std::vector<Vec3>{{}, {}, {0, 5, 0}}));
}

// ---- files that mean harm, or were damaged

// Thousands of tracks below a hundred long names.
TEST_F(ModelTest, PathsDoNotEatTheMemory) {
    // Written out, a path to one leaf has 100 names of 200 letters and the separators, about 20
    // kB; for 8000 tracks that would be some 160 MB from a far smaller file.
    constexpr int DEPTH = 100, LEAVES = 8000;
    std::string name(200, 'n'), nodes, channels, leaves;
    for (int i = 0; i < LEAVES; ++i) {
        const char* comma = i > 0 ? "," : "";
        leaves += format("%s%d", comma, DEPTH + i);
        channels += format(R"(%s{"sampler": 0, "target": {"node": %d, "path": "translation"}})", comma, DEPTH + i);
    }
    for (int i = 0; i < DEPTH; ++i) {
        // The nodes form one long chain, and the last link has all the leaves as its children.
        // Their indices begin at DEPTH, after the chain.
        std::string children = i + 1 < DEPTH ? std::to_string(i + 1) : leaves;
        nodes += format(R"({"name": "%s", "children": [%s]},)", name, children);
    }
    for (int i = 0; i < LEAVES; ++i) {
        nodes += format(R"(%s{"name": "%d"})", i > 0 ? "," : "", i);
    }
    // Twelve zero bytes serve both as the one time and as the one position.
    std::string binary(12, 0);
    std::optional<ModelParts> parts = read_glb(foreign(format(R"({"scenes": [{"nodes": [0]}], "nodes": [%s],
            "animations": [{"channels": [%s], "samplers": [{"input": 0, "output": 1}]}],
            "accessors": [{"bufferView": 0, "componentType": 5126, "count": 1, "type": "SCALAR"},
                          {"bufferView": 0, "componentType": 5126, "count": 1, "type": "VEC3"}],
            "bufferViews": [{"buffer": 0, "byteLength": 12}]})",
                                                              nodes, channels),
                                                       binary));
    ASSERT_TRUE(parts);
    size_t size = 0;
    for (const Track& track : parts->nodes.back().clips->entries()[0].clip->tracks) {
        size += track.path.size();
    }
    // The limit is 20 MB, which leaves about 2600 bytes for each of the 8000 paths.
    EXPECT_LT(size, size_t(20 << 20));
}

TEST_F(ModelTest, BrokenFilesDoNoHarm) {
    // In turn: children that form a circle, repeat or don't exist; a root listed twice, with a
    // mesh, skin and joint that aren't there and a number too large for a double; a count that
    // would take 48 GB without any bytes behind it; an offset of 2^64 - 1, which wraps round to a
    // small number once a length is added; and extras of the wrong shape, with a material that is
    // its own next pass.
    const char* const texts[] = {
        R"({"scenes": [{"nodes": [0]}], "nodes": [{"children": [1]}, {"children": [0, 1, 1, 7, -1]}]})",
        R"({"scenes": [{"nodes": [0, 0]}], "nodes": [{"mesh": 3, "skin": 9, "matrix": [1e999]}], "skins": [{"joints": [0, 5]}]})",
        R"({"scenes": [{"nodes": [0]}], "nodes": [{"mesh": 0}], "meshes": [{"primitives": [{"attributes": {"POSITION": 0}}]}],
            "accessors": [{"componentType": 5126, "count": 4000000000, "type": "VEC3"}]})",
        R"({"scenes": [{"nodes": [0]}], "nodes": [{"mesh": 0}], "meshes": [{"primitives": [{"attributes": {"POSITION": 0}}]}],
            "accessors": [{"bufferView": 0, "componentType": 5126, "count": 2, "type": "VEC3"}],
            "bufferViews": [{"byteOffset": 18446744073709551615, "byteLength": 99}]})",
        R"({"asset": {"extras": {"parts": 1}}, "scenes": [{"nodes": [0]}],
            "nodes": [{"mesh": 0, "extras": {"bones": [0, 0, 1], "clips": [["a", 5]], "follows": "b"}}, {}],
            "meshes": [{}], "materials": [{"extras": {"next_pass": 0, "transparency": "none", "textures": {"a": {}}}}]})",
    };
    for (const char* text : texts) {
        // Refusing a text is as good as reading it. What was read goes on into the world, because
        // a bad index or a circle may come to light only when nodes are made, or in the frame at
        // the end.
        if (std::optional<ModelParts> parts = read_glb(foreign(text))) {
            world.add(Model(std::move(*parts)).instantiate());
        }
    }
    std::string file = write_glb(scene());
    for (size_t size = 0; size < file.size(); size += 97) {
        // Cuts at every 97th byte fall into the header, the JSON and the binary block alike. No
        // result is expected, only that the reader stays within the bytes it was given.
        read_glb(std::string_view(file).substr(0, size));
    }
    EXPECT_FALSE(read_glb("glTF"));
    // A file that requires an extension can't be shown correctly without it, so a reader that
    // doesn't know it has to refuse the whole file.
    EXPECT_FALSE(read_glb(foreign(R"({"extensionsRequired": ["KHR_draco_mesh_compression"]})")));
    frame();
}

// What the fuzzer found.
TEST_F(ModelTest, FoundByTheFuzzer) {
    // Goes through whatever lies in that directory, so a new sample is covered by putting it
    // there. A missing directory throws and fails the test.
    for (const auto& entry : std::filesystem::directory_iterator(TEST_DATA "/scene/glb")) {
        std::ifstream in(entry.path(), std::ios::binary);
        std::string bytes(std::istreambuf_iterator<char>(in), {});
        if (std::optional<ModelParts> parts = read_glb(bytes)) {
            world.add(Model(std::move(*parts)).instantiate());
            // A frame for each file also lets autoplay and skeletons work on the damaged data.
            // Earlier instances stay in the world and are run again along with the new one.
            frame();
        }
    }
}

}  // namespace
}  // namespace engine
