// Gives birth to sparks and moves each by itself: quads, or copies of a mesh. Once its life is over it goes on until
// the last of them is gone.
#pragma once

#include "models/effects/fx_inst.h"
#include "models/effects/fx_node.h"
#include "models/effects/nodes/n_mesh.h"

#include <map>
#include <memory>
#include <vector>

namespace velkor {

class NPart : public FxNode {
public:
    NPart(const EffectPart& part, const EmitterDef& its_def, FxInst& its_effect);
    ~NPart() override;

    Placement draw(const FxView& view, const Placement& frame) override;
    void restart() override;

    size_t count() const { return _parts.size(); }

protected:
    void update(float dt) override;
    void mark_done() override { done = true; }
    bool empty() const override { return _parts.empty(); }

private:
    struct Particle {
        Vec3 loc, prev, vel;
        Vec3 force;  // a move in each frame that fades with age
        float age = 0, life = 1;
        float alpha = 1;
        Color c, dc;
        float size = 1, dsize = 0;
        float grav = 0, dgrav = 0;
        float rot_a = 0, rot_sum = 0;
        Vec2 ts, dts;    // factors of stretched ones
        float turn = 0;  // of a mesh
        int sprite = 0;
        bool fwd = false;
        uint32_t sub = 0;  // the number of the effect that it carries; 0: none
    };
    // An effect that follows one of them. The effect asks for the place, and ends when there is none.
    struct Follower {
        Ref<FxInst> effect;
        std::shared_ptr<std::optional<Vec3>> place;
    };
    struct Axes {
        Vec3 a, b;  // across and up
    };
    struct Birth {
        Placement frame;  // of the emitter
        Vec3 move;        // of the frame since the last picture
        float seconds;
        float fraction;  // of the picture's time
    };

    bool has(uint32_t flag) const { return _def.flags & flag; }
    void start_motion();

    // ---- moving
    void move_emitter(float dt);
    // False when it is over.
    bool move(Particle& p, float dt, Vec3 pull, bool next_frame);
    void bounce(Particle& p, float dt) const;
    void fade(Particle& p, float dt) const;
    void owe_births(float dt);

    // ---- being born
    void give_birth(const FxView& view, const Placement& frame);
    void add_particle(const Birth& birth);
    Vec3 birth_point() const;
    Vec3 within_area() const;
    Vec3 direction(Vec3 from, float life) const;
    void look_of(Particle& p) const;
    void start_effect(Particle& p);

    // ---- its effects
    bool carries_effect(const Particle& p) const;
    void drop_effect(Particle& p);
    void drop_all();

    // ---- drawing
    void draw_quads(const FxView& view, const Placement& frame);
    Axes axes_for(const Particle& p, Vec3 at, const Axes& usual) const;
    FxQuad quad_of(const Particle& p, Vec3 at, const Axes& axes) const;
    void draw_meshes(const Placement& frame);
    void hide_meshes(size_t from);

    const EmitterDef& _def;
    FxBatch* _batch = nullptr;
    std::vector<Particle> _parts;  // the oldest first
    std::map<uint32_t, Follower> _followers;
    uint32_t _last_follower = 0;

    float _nominal;  // the life that all changes are measured by
    float _opacity_1, _opacity_2;
    Slopes _opacity;

    float _residue = 0;  // parts of a particle
    int _created = 0;    // owed for this picture
    Vec3 _e_loc, _e_prev, _e_vel, _e_grav, _e_grav_d;
    float _seq_time = 0;
    std::optional<Vec3> _prev_comb;  // where its frame was
    Placement _mat_rotate;

    std::vector<FxMeshCopy> _mesh_pool;
};

}  // namespace velkor
