// Bodies, parts, clips and tables for characters, made within the tests.
#pragma once

#include "engine/base/workers.h"
#include "engine/files/tables.h"
#include "engine/scene/glb_writer.h"
#include "engine/tree/tree.h"
#include "items/item_db.h"
#include "models/pc_model.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <map>
#include <string>

namespace velkor {

class FilesInMemory final : public PackagedFiles {
public:
    static std::map<std::string, std::string, std::less<>>& all() {
        static std::map<std::string, std::string, std::less<>> files;
        return files;
    }

    bool exists(std::string_view path) const override { return all().contains(path); }
    std::optional<std::string> read(std::string_view path) const override {
        auto file = all().find(path);
        return file == all().end() ? std::nullopt : std::optional(file->second);
    }
    std::vector<std::string> list(std::string_view) const override { return {}; }
};

class WardrobeTest : public testing::Test {
protected:
    static void SetUpTestSuite() {
        static bool added = false;
        if (!std::exchange(added, true)) {
            resources().add_packaged(std::make_unique<FilesInMemory>());
        }
    }

    WardrobeTest() {
        FilesInMemory::all().clear();
        for (const char* empty : {"pc/itemwear", "pc/itemwearex", "pc/headhair", "pc/partpack", "items"}) {
            table(empty, "{}");
        }
        table("pc/classanim", R"({"0": {"a": {"0,0": ["M_Stay"]}}})");
        clip("m_stay", "Bip01_Head");
        const Bone body{"Bip01", -1, Placement::moved({0, 9, 0})}, head{"Bip01_Head", 0, Placement::moved({0, 5, 0})};
        model("host_m", {body, head});
        for (const char* part : {"m_bs_body", "m_bs_leg", "m_bs_hand", "m_bs_foot", "m_hair00", "m_face00"}) {
            model(std::string("parts/") + part, {body, head});
        }
    }
    ~WardrobeTest() override {
        finish_background_work();
        Tree::main().clear();
    }

    static void table(const std::string& name, std::string json) {
        FilesInMemory::all()["data/" + name + ".json"] = std::move(json);
        tables().forget();
    }

    // One triangle that hangs on all its bones, in a colour of its own.
    static void model(const std::string& name, std::vector<Bone> bones, ClipPtr moves = nullptr) {
        Skin skin;
        for (const Bone& bone : bones) {
            skin.binds.push_back({bone.name, {}});
        }
        MeshPtr mesh = make_mesh({.positions = {{0, 0, 0}, {1, 0, 0}, {0, 1, 0}}, .weights = {{}, {}, {}}});
        mesh->skin = std::make_shared<Skin>(std::move(skin));

        ModelParts parts;
        int material = parts.add(ModelMaterial{.look = {.base_color = {0.5f, 0.4f, 0.3f}, .lit = false}});
        parts.add(ModelMesh{mesh, {material}});
        int root = parts.add(ModelNode{.name = name});
        int skeleton = parts.add(
            ModelNode{.name = std::string(Skeleton::DEFAULT_NAME), .parent = root, .bones = std::move(bones)});
        parts.add(ModelNode{.name = "mesh", .parent = skeleton, .mesh = 0, .skeleton = skeleton});
        if (moves) {
            auto clips = std::make_shared<ClipLibrary>();
            clips->add(moves->name, moves);
            parts.add(ModelNode{.name = "player", .parent = root, .clips = clips});
        }
        FilesInMemory::all()["data/pc/" + name + ".glb"] = write_glb(parts);
    }

    // Lifts a bone to a height of its own.
    static ClipPtr lift(std::string_view bone, float height, std::string name = "idle") {
        Clip clip{.name = std::move(name), .length = 1, .loops = true};
        clip.tracks.push_back(
            {.path = "Skeleton:" + std::string(bone), .positions = keys<Vec3>({0}, {{0, height, 0}})});
        return std::make_shared<Clip>(std::move(clip));
    }

    static void clip(const std::string& name, std::string_view bone, float height = 1) {
        auto clips = std::make_shared<ClipLibrary>();
        clips->add(name, lift(bone, height, "as drawn"));
        ModelParts parts;
        parts.add(ModelNode{.name = name});
        parts.add(ModelNode{.name = "player", .parent = 0, .clips = clips});
        FilesInMemory::all()["data/pc/anim/" + name + ".glb"] = write_glb(parts);
    }

    Own<Node3D> dress(const Look& look) {
        while (!models.ready(look)) {
            finish_background_work();
        }
        return models.build(look);
    }

    static std::vector<std::string> part_names(const Node3D& character) {
        std::vector<std::string> names;
        for (const MeshNode* mesh : character.all<MeshNode>()) {
            if (mesh->visible()) {
                names.emplace_back(text(mesh->tags(), "part"));
            }
        }
        return names;
    }
    static MeshNode* mesh_of(const Node& character, std::string_view part) {
        for (MeshNode* mesh : character.all<MeshNode>()) {
            if (text(mesh->tags(), "part") == part) {
                return mesh;
            }
        }
        return nullptr;
    }

    PcModel models;
};

}  // namespace velkor
