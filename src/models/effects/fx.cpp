#include "models/effects/fx.h"

#include "engine/base/log.h"
#include "engine/base/prof.h"
#include "engine/base/text.h"
#include "engine/files/resources.h"
#include "engine/render/shader.h"
#include "engine/scene/camera_node.h"
#include "engine/scene/stage.h"
#include "models/effects/fx_files.h"
#include "models/effects/nodes/n_mesh.h"

namespace velkor {
namespace {

// An effect may start others; a chain this long leads back to itself.
constexpr int MOST_GENERATIONS = 8;

FxView view_of(const CameraNode& camera, float dt) {
    return {dt, g2w(camera.right()), g2w(camera.up()), g2w(camera.forward()), g2w(camera.global_position())};
}

std::string sound_path(std::string_view id) { return "data/fx/sfx/" + file_name(id) + ".mp3"; }

}  // namespace

Fx::Fx() {
    name = "fx";
    set_world_fixed(true);
    set_updating(true);
}

// Effects that end now stop those that they had started; by then there is nothing left to sweep.
Fx::~Fx() { _busy = true; }

// ---- starting and ending

Ref<FxInst> Fx::play(std::string_view effect, FxOptions options) { return start(effect, std::move(options), 0); }

Ref<FxInst> Fx::play_next(std::string_view effect, FxOptions options, const FxInst& after) {
    if (after.generation + 1 >= MOST_GENERATIONS) {
        static std::set<std::string, std::less<>> told;
        if (told.emplace(effect).second) {
            log_warn("the effect " + std::string(effect) + " starts itself again and again");
        }
        return nullptr;
    }
    return start(effect, std::move(options), after.generation + 1);
}

Ref<FxInst> Fx::start(std::string_view effect, FxOptions options, int generation) {
    if (effect.empty() || effect == "null") {
        return nullptr;
    }
    start_sounds(effect, options);
    std::shared_ptr<const EffectFile> file = fx_files().load_def(effect);
    if (!file || !has_room(options)) {
        return nullptr;
    }
    ++_played;
    auto& started = _live.emplace_back(std::make_unique<FxInst>(*this, file, std::move(options), generation));
    started->name = effect_key(effect);
    return started.get();
}

// What goes on for as long as a crowd wears it takes no place from blows.
bool Fx::is_full(bool for_loop) const {
    return std::ranges::count_if(_live, [for_loop](const auto& other) {
               return !other->disposed && (for_loop || !other->o.loop);
           }) > max_live;
}

bool Fx::too_far(const FxOptions& options) const {
    const CameraNode* camera = max_dist > 0 ? stage().camera() : nullptr;
    std::optional<Vec3> at = camera ? options.pos() : std::nullopt;
    return at && distance(w2g(*at), camera->global_position()) > max_dist + 300;
}

void Fx::stop(const Ref<FxInst>& effect) {
    if (effect) {
        effect->dispose();
        sweep();
    }
}

// What ends stops what it had started, which comes back here.
void Fx::sweep() {
    if (_busy) {
        return;
    }
    std::vector<std::unique_ptr<FxInst>> ended;
    for (auto& effect : _live) {
        if (effect->disposed) {
            ended.push_back(std::move(effect));
        }
    }
    std::erase(_live, nullptr);
}

// ---- a frame

void Fx::update(double seconds) {
    Prof::Span span("fx");
    look_for_textures();
    for (auto& [key, batch] : _batches) {
        batch->clear();
    }
    const CameraNode* camera = stage().camera();
    if (!camera) {
        return;
    }
    FxView view = view_of(*camera, float(std::min(seconds, 0.1)));
    _busy = true;
    // Those that start meanwhile have their first turn in the next frame.
    for (size_t i = _live.size(); i > 0; --i) {
        FxInst& effect = *_live[i - 1];
        if (!effect.update(view)) {
            effect.dispose();
        }
    }
    _busy = false;
    sweep();
}

std::vector<std::string> Fx::names() const {
    std::vector<std::string> names;
    for (const auto& effect : _live) {
        if (!effect->disposed) {
            names.push_back(effect->name);
        }
    }
    return names;
}

size_t Fx::quads() const {
    size_t sum = 0;
    for (const auto& [key, batch] : _batches) {
        sum += batch->size();
    }
    return sum;
}

// ---- what is drawn

FxBatch& Fx::batch(std::string_view texture, const FxBlend& blend) {
    return batch_of(FxFiles::picture_path(texture), blend);
}

FxBatch& Fx::batch_of(const std::string& picture, const FxBlend& blend) {
    BatchKey key{picture, blend.mode, blend.gain, blend.cut, blend.fog};
    FxBatch*& batch = _batches[key];
    if (!batch) {
        auto material = std::make_shared<Material>(fx_material(fx_files().picture(picture), blend));
        prepare_shader(*material);
        batch = &add<FxBatch>(std::move(material));
    }
    return *batch;
}

// A pack may have brought what was missing.
void Fx::look_for_textures() {
    int mounts = resources().mounts();
    if (std::exchange(_mounts, mounts) == mounts) {
        return;
    }
    for (auto& [key, batch] : _batches) {
        TexturePtr texture = batch->material()->base_texture;
        if (texture && texture->failed()) {
            auto material = std::make_shared<Material>(*batch->material());
            material->base_texture = fx_files().picture(std::get<std::string>(key));
            batch->set_material(std::move(material));
        }
    }
}

// ---- before it is seen

void Fx::prepare(std::string_view effect) {
    std::set<std::string> known;
    prepare_all(effect, known);
}

void Fx::prepare_all(std::string_view effect, std::set<std::string>& known) {
    if (effect.empty() || !known.insert(effect_key(effect)).second) {
        return;
    }
    for (const std::string& path : fx_files().sounds_of(effect)) {
        prepare_sound ? prepare_sound(path) : void();
    }
    std::shared_ptr<const EffectFile> file = fx_files().load_def(effect);
    if (!file) {
        return;
    }
    // It makes the batches.
    FxInst never_plays(*this, file, {}, 0);
    for (const EffectPart& part : file->parts) {
        if (const auto* emitter = std::get_if<EmitterDef>(&part.what)) {
            prepare_mesh(emitter->mesh, pu(emitter->blend, emitter->gain));
            prepare_all(emitter->effect, known);
        } else if (const auto* solid = std::get_if<SolidDef>(&part.what)) {
            prepare_mesh(solid->mesh, pu(solid->blend, solid->gain));
        } else if (const auto* arrival = std::get_if<ArrivalDef>(&part.what)) {
            prepare_all(arrival->effect, known);
        }
    }
}

void Fx::prepare_mesh(std::string_view mesh, const FxBlend& blend) {
    if (!mesh.empty()) {
        fx_files().mesh_scene(mesh);
        FxMeshCopy::prepare(blend);
    }
}

// ---- sounds

void Fx::start_sounds(std::string_view effect, const FxOptions& options) {
    std::vector<std::string> paths = fx_files().sounds_of(effect);
    if (paths.empty()) {
        return;
    }
    std::optional<Vec3> at = options.pos();
    Vec3 ears = listener ? listener().value_or(Vec3{}) : Vec3{};
    if (at && distance(w2g(*at), ears) <= 1) {
        at.reset();
    }
    for (const std::string& path : paths) {
        play_file(path, at, 0.85f);
    }
}

void Fx::sound(std::string_view id, std::optional<Vec3> pos, float vol) { play_file(sound_path(id), pos, vol); }

void Fx::prepare_sound_of(std::string_view id) const { prepare_sound ? prepare_sound(sound_path(id)) : void(); }

void Fx::play_file(const std::string& path, std::optional<Vec3> pos, float vol) {
    constexpr float BASE = 0.794f;  // -2 dB
    ++_sounds[path.substr(path.rfind('/') + 1)];
    if (play_sound) {
        play_sound(path, pos ? std::optional(w2g(*pos)) : std::nullopt, BASE * vol);
    }
}

}  // namespace velkor
