/*
 * Answers a question for a model by moving its loading on: start the file, fetch the result, then
 * wait for the pictures of its materials. Nothing here runs by itself, so a path must be asked for
 * again until it is READY or MISSING. Places are never removed, which keeps the models in memory.
 */
#include "models/model_shelf.h"

#include "engine/files/resources.h"

namespace velkor {
namespace {

void add_textures(const Material* material, std::vector<TexturePtr>& to) {
    for (; material; material = material->next_pass.get()) {
        for (const TexturePtr& texture : {material->base_texture, material->emission_texture}) {
            if (texture) {
                to.push_back(texture);
            }
        }
        for (const Parameters::Entry& parameter : material->parameters.entries()) {
            if (parameter.texture) {
                to.push_back(parameter.texture);
            }
        }
    }
}

// They begin to load.
std::vector<TexturePtr> textures_of(const Model& model) {
    std::vector<TexturePtr> textures;
    model.prepare();
    for (const ModelMesh& part : model.parts().meshes) {
        for (const Surface& surface : part.mesh->surfaces()) {
            add_textures(surface.material.get(), textures);
        }
    }
    return textures;
}

}  // namespace

ModelShelf::State ModelShelf::ask(std::string_view path) {
    Place& place = _places[std::string(path)];
    if (!place.model && !load(place, path)) {
        return place.loading.in_progress() ? LOADING : MISSING;
    }
    // A failed picture counts as done; otherwise one broken file would keep the model at LOADING
    // for good.
    std::erase_if(place.awaited, [](const TexturePtr& texture) { return texture->ready() || texture->failed(); });
    return place.awaited.empty() ? READY : LOADING;
}

ModelPtr ModelShelf::get(std::string_view path) {
    return ask(path) == READY ? _places.find(std::string(path))->second.model : nullptr;
}

bool ModelShelf::load(Place& place, std::string_view path) {
    int mounts = resources().mounts();
    // A failure is remembered with the number of mounts, so the path is not tried again until that
    // number changes.
    if (place.missing_since == mounts) {
        return false;
    }
    if (place.loading.state() == LoadState::INVALID && resources().exists(path)) {
        place.loading = load_model(path);
    }
    if (place.loading.in_progress()) {
        return false;
    }
    // Emptying loading makes its state INVALID again, so that a later mount can start a new
    // attempt.
    place.model = std::exchange(place.loading, {}).result();
    if (!place.model) {
        place.missing_since = mounts;
        return false;
    }
    place.awaited = textures_of(*place.model);
    return true;
}

}  // namespace velkor
