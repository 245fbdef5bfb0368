#include "models/effects/fx_files.h"

#include "engine/base/log.h"
#include "engine/files/resources.h"
#include "engine/files/tables.h"

namespace velkor {
namespace {

std::shared_ptr<const EffectFile> read(const std::string& path) {
    std::optional<std::string> text = resources().read_text(path);
    if (!text) {
        return nullptr;
    }
    std::optional<EffectFile> effect = read_effect(*text);
    if (!effect) {
        log_warn("no effect in " + path);
        return nullptr;
    }
    return std::make_shared<const EffectFile>(std::move(*effect));
}

}  // namespace

std::shared_ptr<const EffectFile> FxFiles::load_def(std::string_view name) {
    std::string key = effect_key(name);
    Def& def = _defs[key];
    int mounts = resources().mounts();
    if (!def.file && std::exchange(def.looked_at, mounts) != mounts) {
        def.file = read("data/fx/eff/" + key + ".json");
    }
    return def.file;
}

std::string FxFiles::picture_path(std::string_view name) {
    return name.empty() ? "" : "data/fx/efftex/" + effect_texture_key(name) + ".webp";
}

TexturePtr FxFiles::picture(const std::string& path) {
    if (path.empty()) {
        return nullptr;
    }
    TexturePtr& texture = _textures[path];
    if (!texture || texture->failed()) {
        texture = load_texture(path, TextureOptions::values());
    }
    return texture;
}

ModelPtr FxFiles::mesh_scene(std::string_view name) {
    if (name.empty()) {
        return nullptr;
    }
    std::string path = "data/fx/effmesh/" + effect_mesh_key(name) + ".glb";
    _mesh_paths.insert(path);
    return _meshes.get(path);
}

bool FxFiles::complete() {
    auto settled = [](const auto& entry) { return entry.second->ready() || entry.second->failed(); };
    return std::ranges::all_of(_textures, settled) && std::ranges::none_of(_mesh_paths, [&](const std::string& path) {
               return _meshes.ask(path) == ModelShelf::LOADING;
           });
}

std::vector<std::string> FxFiles::sounds_of(std::string_view name) const {
    std::vector<std::string> paths;
    for (const Value& id : list(tables().record("data/fx/effsnd.json"), effect_key(name))) {
        // Names of files, and never ways to other folders.
        std::string file = value_text(id);
        if (!file.empty() && file.find_first_of("/\\") == std::string::npos) {
            paths.push_back("data/fx/sfx/" + file + ".mp3");
        }
    }
    return paths;
}

// Never freed: the graphics card may be gone by then.
FxFiles& fx_files() {
    static auto& files = *new FxFiles;
    return files;
}

}  // namespace velkor
