// Plays the effects of the 3D world: what flashes, flies, rises and bursts. One for each world.
//
//     Fx& fx = world.add<Fx>();
//     fx.ground_cb = [&](float x, float z, float y) { return map.ground_y(-x, z, y); };
//     fx.play_sound = [&](const std::string& path, std::optional<Vec3> place, float volume) {
//         sounds.play(path, {volume, place});
//     };
//     Ref<FxInst> ring = fx.play("target_ring.egp", {.pos = g2w(wolf.position())});
//     fx.stop(ring);                                   // also when it ended long ago
//
// Places are in effect space (fx_space.h). All quads of a texture and a way of blending are one drawing call; others
// may add theirs to the same batches, after this node had its turn in a frame.
#pragma once

#include "models/effects/fx_batch.h"
#include "models/effects/fx_inst.h"

#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace velkor {

class Fx : public Node3D {
public:
    Fx();
    ~Fx() override;

    // ---- what it asks of its world; all of it may be missing
    // The height of the ground below or near a point.
    std::function<std::optional<float>(float x, float z, float y)> ground_cb;
    // Where the own character stands, in the scene.
    std::function<std::optional<Vec3>()> listener;
    // A file, a place in the scene or none for one's own ears, and a factor for its loudness.
    std::function<void(const std::string& path, std::optional<Vec3> place, float volume)> play_sound;
    std::function<void(const std::string& path)> prepare_sound;

    // ---- how much of it: by the player's settings
    float quality = 1;   // how many sparks
    int max_live = 160;  // effects at once; blows don't count those that loop
    float max_dist = 0;  // units from the camera; 0: anywhere

    // Null when there is no such effect, or no room for it.
    Ref<FxInst> play(std::string_view name, FxOptions options);
    // Whether one would play there now, by the limits above. Who wants one that stays asks first, and comes again.
    bool has_room(const FxOptions& options) const { return !is_full(options.loop) && !too_far(options); }
    void stop(const Ref<FxInst>& effect);
    // `id` is a file of data/fx/sfx.
    void sound(std::string_view id, std::optional<Vec3> pos = {}, float vol = 0.85f);
    // So that nothing loads when it is first seen: files, pictures, meshes and shaders, also of what it leads to.
    // Whoever wants to wait for them asks fx_files().complete().
    void prepare(std::string_view name);
    void prepare_sound_of(std::string_view id) const;

    size_t live() const { return _live.size(); }
    int played() const { return _played; }
    // In the last frame.
    size_t quads() const;
    size_t batches() const { return _batches.size(); }
    // Of those that play, the oldest first.
    std::vector<std::string> names() const;
    // How often each sound was wanted.
    const std::map<std::string, int>& sounds() const { return _sounds; }

    // ---- for parts of effects, and for others that glow. They last as long as this node.
    FxBatch& batch(std::string_view texture, const FxBlend& blend);
    // The same by the path of the picture.
    FxBatch& batch_of(const std::string& picture, const FxBlend& blend);
    Ref<FxInst> play_next(std::string_view name, FxOptions options, const FxInst& after);

protected:
    void update(double seconds) override;

private:
    using BatchKey = std::tuple<std::string, FxBlend::Mode, float, float, bool>;

    Ref<FxInst> start(std::string_view name, FxOptions options, int generation);
    void prepare_all(std::string_view name, std::set<std::string>& known);
    static void prepare_mesh(std::string_view name, const FxBlend& blend);
    void start_sounds(std::string_view name, const FxOptions& options);
    void play_file(const std::string& path, std::optional<Vec3> pos, float vol);
    bool is_full(bool for_loop) const;
    bool too_far(const FxOptions& options) const;
    void sweep();
    void look_for_textures();

    std::vector<std::unique_ptr<FxInst>> _live;  // in the order in which they started
    std::map<BatchKey, FxBatch*> _batches;
    std::map<std::string, int> _sounds;
    int _played = 0;
    int _mounts = 0;
    bool _busy = false;  // somebody walks through `_live`
};

}  // namespace velkor
