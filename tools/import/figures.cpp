#include "import/figures.h"

#include "engine/base/text.h"
#include "engine/scene/animation_player.h"
#include "engine/scene/skeleton.h"

namespace packaging {
namespace {

bool contains_one_of(std::string_view name, std::initializer_list<std::string_view> words) {
    return std::ranges::any_of(words, [&](std::string_view word) { return name.find(word) != name.npos; });
}

bool character_clip_loops(std::string_view name) {
    return contains_one_of(name, {"_stay", "_walk", "_run", "stemina", "_guard"});
}

bool actor_clip_loops(std::string_view name) {
    return name == "idle" || name == "shock" || name.starts_with("stay") || name.starts_with("walk") ||
           name.starts_with("run");
}

void set_loops(const ClipLibrary& clips, bool (*loops)(std::string_view name)) {
    for (const ClipLibrary::Entry& entry : clips.entries()) {
        entry.clip->loops = loops(lower_case(entry.name));
    }
}

// The colours of the textures as they are: cheap, and readable in any light.
void flatten_materials(ModelParts& parts) {
    for (ModelMaterial& material : parts.materials) {
        MaterialData& look = material.look;
        if (look.family != "standard") {
            continue;
        }
        look.lit = false;
        look.specular = 0;
        look.metallic = 0;
        std::erase_if(material.textures, [](const auto& texture) {
            return texture.first == "normal_texture" || texture.first == "occlusion_texture";
        });
        if (look.transparency == Transparency::BLEND && look.blending == Blending::MIX) {
            look.transparency = Transparency::CUT;
            look.alpha_cut = 0.5f;
        }
    }
}

// Tables write "shoot:2" where files say "shoot_2".
void name_clips(ModelParts& parts) {
    for (ModelNode& node : parts.nodes) {
        if (!node.clips) {
            continue;
        }
        auto renamed = std::make_shared<ClipLibrary>();
        for (const ClipLibrary::Entry& entry : node.clips->entries()) {
            renamed->add(replaced(entry.name, ":", "_"), entry.clip);
        }
        node.clips = std::move(renamed);
    }
}

// Tracks find their bones by name alone, on whatever skeleton the clips are played.
void point_at_bones(const ClipLibrary& clips) {
    for (const ClipLibrary::Entry& entry : clips.entries()) {
        for (Track& track : entry.clip->tracks) {
            track.path = std::string(Skeleton::DEFAULT_NAME) + ":" + std::string(track.target());
        }
    }
}

void keep_only_players(ModelParts& parts) {
    ModelParts kept;
    kept.add(ModelNode{.name = parts.nodes[0].name});
    for (ModelNode& node : parts.nodes) {
        if (node.clips) {
            point_at_bones(*node.clips);
            set_loops(*node.clips, character_clip_loops);
            node.parent = 0;
            kept.add(std::move(node));
        }
    }
    parts = std::move(kept);
}

}  // namespace

void import_character(ModelParts& parts) {
    name_clips(parts);
    auto has_mesh = [](const ModelNode& node) { return node.mesh >= 0; };
    auto has_clips = [](const ModelNode& node) { return node.clips != nullptr; };
    if (std::ranges::any_of(parts.nodes, has_clips) && std::ranges::none_of(parts.nodes, has_mesh)) {
        keep_only_players(parts);
    } else {
        flatten_materials(parts);
    }
}

void import_actor(ModelParts& parts) {
    name_clips(parts);
    flatten_materials(parts);
    for (const ModelNode& node : parts.nodes) {
        if (node.clips) {
            set_loops(*node.clips, actor_clip_loops);
            return;
        }
    }
}

}  // namespace packaging
