// What effects are made of, for the whole run: files, textures and meshes, each loaded when it is first wanted. What is
// missing is looked for again after a pack was mounted.
#pragma once

#include "models/effects/file/effect_file.h"
#include "models/model_shelf.h"

#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <unordered_map>

namespace velkor {

class FxFiles {
public:
    // Null when there is none, or a broken one; that is one line in the log.
    std::shared_ptr<const EffectFile> load_def(std::string_view name);
    // Null for no name. White when the file is missing.
    TexturePtr tex(std::string_view name) { return picture(picture_path(name)); }
    // By its path, for things that name their pictures in another way.
    TexturePtr picture(const std::string& path);
    static std::string picture_path(std::string_view name);
    // Null until it is loaded.
    ModelPtr mesh_scene(std::string_view name);
    // Nothing that was asked for is still on its way.
    bool complete();
    // The sounds that an effect begins with.
    std::vector<std::string> sounds_of(std::string_view name) const;

private:
    struct Def {
        std::shared_ptr<const EffectFile> file;
        int looked_at = -1;  // how many packs were mounted then
    };

    std::unordered_map<std::string, Def> _defs;
    std::unordered_map<std::string, TexturePtr> _textures;
    ModelShelf _meshes;
    std::set<std::string> _mesh_paths;
};

FxFiles& fx_files();

}  // namespace velkor
