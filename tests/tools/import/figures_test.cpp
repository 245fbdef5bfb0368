#include "import/figures.h"

#include <gtest/gtest.h>

namespace packaging {
namespace {

ClipLibraryPtr clips(std::initializer_list<const char*> names) {
    auto library = std::make_shared<ClipLibrary>();
    for (const char* name : names) {
        auto clip = std::make_shared<Clip>(Clip{.name = name, .length = 1});
        clip->loops = !std::string_view(name).ends_with("1");  // whatever the file said
        clip->tracks.push_back({.path = "root/hips/Bip01_Head"});
        clip->tracks.push_back({.path = "Armature:Bip01_Neck"});
        library->add(name, clip);
    }
    return library;
}

std::string looping(const ModelNode& player) {
    std::string names;
    for (const ClipLibrary::Entry& entry : player.clips->entries()) {
        names += entry.clip->loops ? entry.name + " " : "";
    }
    return names;
}

ModelParts model_with(std::initializer_list<const char*> clip_names) {
    ModelParts parts;
    parts.add(ModelNode{.name = "someone"});
    parts.add(ModelNode{.name = "hips", .parent = 0});
    parts.add(ModelNode{.name = "AnimationPlayer", .parent = 1, .clips = clips(clip_names)});
    return parts;
}

void add_mesh(ModelParts& parts, std::vector<int> materials) {
    int mesh = parts.add(ModelMesh{make_mesh(box_shape({1, 1, 1})), std::move(materials)});
    parts.add(ModelNode{.name = "body", .parent = 0, .mesh = mesh});
}

TEST(FiguresTest, ClipFilesOfCharactersKeepOnlyTheirClipsForAnySkeleton) {
    ModelParts parts = model_with({"m_base_STAY", "stay", "xstemina1", "m_bow_run", "m_att01", "m_guard:2"});
    import_character(parts);
    ASSERT_EQ(parts.nodes.size(), 2u);
    EXPECT_EQ(parts.nodes[0].name, "someone");
    EXPECT_EQ(parts.nodes[1].parent, 0);
    EXPECT_EQ(looping(parts.nodes[1]), "m_base_STAY xstemina1 m_bow_run m_guard_2 ");
    const Clip& clip = *parts.nodes[1].clips->entries()[0].clip;
    EXPECT_EQ(clip.tracks[0].path, "Skeleton:Bip01_Head");
    EXPECT_EQ(clip.tracks[1].path, "Skeleton:Bip01_Neck");
}

TEST(FiguresTest, ModelsOfCharactersKeepTheirClipsAsTheyAre) {
    ModelParts parts = model_with({"wings_stay1", "wings"});
    add_mesh(parts, {-1});
    import_character(parts);
    ASSERT_EQ(parts.nodes.size(), 4u);
    EXPECT_EQ(looping(parts.nodes[2]), "wings ");
    EXPECT_EQ(parts.nodes[2].clips->entries()[0].clip->tracks[0].path, "root/hips/Bip01_Head");
}

TEST(FiguresTest, ActorsLoopWhatGoesOn) {
    ModelParts parts = model_with({"Walk_01", "run", "stay02", "shock", "idle", "att01", "idle2", "shock02", "die"});
    import_actor(parts);
    EXPECT_EQ(looping(parts.nodes[2]), "Walk_01 run stay02 shock idle ");
}

TEST(FiguresTest, MaterialsBecomeFlatAndSolid) {
    struct {
        MaterialData look;
        Transparency wanted;
        float cut;
    } const table[] = {
        {{.transparency = Transparency::BLEND, .alpha_cut = 0.1f}, Transparency::CUT, 0.5f},
        {{.transparency = Transparency::CUT, .alpha_cut = 0.3f}, Transparency::CUT, 0.3f},
        {{.transparency = Transparency::HASH}, Transparency::HASH, 0.5f},
        {{.transparency = Transparency::BLEND, .blending = Blending::ADD}, Transparency::BLEND, 0.5f},
        {{}, Transparency::OPAQUE, 0.5f},
    };
    for (auto import : {import_character, import_actor}) {
        ModelParts parts;
        parts.add(ModelNode{.name = "someone"});
        for (const auto& row : table) {
            ModelMaterial material{.look = row.look};
            material.look.specular = material.look.metallic = 0.5f;
            material.textures = {{"base_texture", {0}}, {"normal_texture", {1}}, {"occlusion_texture", {2}}};
            add_mesh(parts, {parts.add(material)});
        }
        import(parts);
        for (size_t i = 0; i < std::size(table); ++i) {
            const ModelMaterial& material = parts.materials[i];
            EXPECT_EQ(material.look.transparency, table[i].wanted) << i;
            EXPECT_EQ(material.look.alpha_cut, table[i].cut) << i;
            EXPECT_FALSE(material.look.lit);
            EXPECT_EQ(material.look.specular + material.look.metallic, 0);
            ASSERT_EQ(material.textures.size(), 1u);
            EXPECT_EQ(material.textures[0].first, "base_texture");
        }
    }
}

}  // namespace
}  // namespace packaging
