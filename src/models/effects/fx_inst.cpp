#include "models/effects/fx_inst.h"

#include "models/effects/fx.h"

namespace velkor {
namespace {

float cubed(float n) { return n * n * n; }

}  // namespace

FxInst::FxInst(Fx& player, std::shared_ptr<const EffectFile> file, FxOptions options, int its_generation)
    : mgr(player), def(std::move(file)), o(std::move(options)), generation(its_generation) {
    find_times();
    place();
    start = now = mat_world.origin;
    target_pos = o.target();
    for (const EffectPart& part : def->parts) {
        _nodes.push_back(FxNode::make(part, *this));
    }
    _frames.resize(_nodes.size());
}

void FxInst::find_times() {
    for (const EffectPart& part : def->parts) {
        if (never_die()) {
            g_begin = std::min(g_begin, part.begin);
            g_life = std::max(g_life, part.life);
        }
        if (part.moving) {
            g_begin = part.begin;
            g_life = part.life;
        }
        loop_len = std::max(loop_len, part.begin + part.life);
    }
}

bool FxInst::place() {
    std::optional<Vec3> at = o.pos();
    float turn = o.rot_y.given() ? o.rot_y().value_or(0) : o.yaw().value_or(0) + PI;
    mat_world = (m_ry(turn) * m_s(o.scale)).at(at.value_or(Vec3{}));
    return at || !o.pos.changes();
}

Vec3 FxInst::travel(Vec3 to) {
    float time = std::max(0.001f, g_life);
    if (def->flags & EffectFile::SLOWFAST) {
        delta = to - start;
        return start + delta * cubed(g_age / time);
    }
    if (def->flags & EffectFile::FASTSLOW) {
        delta = to - start;
        return start + delta * (1 - cubed((time - g_age) / time));
    }
    delta = (to - mat_world.origin) / time;
    return mat_world.origin + delta * (g_age - g_begin);
}

Vec3 FxInst::current_place() {
    if (def->flags & EffectFile::TARGETPOS) {
        bool travelling = g_age > g_begin && g_age < g_begin + g_life;
        std::optional<Vec3> to = travelling ? target() : std::nullopt;
        return to ? travel(*to) : mat_world.origin;
    }
    if (std::optional<Vec3> followed = o.target_id()) {
        return *followed;
    }
    std::optional<Vec3> to = def->flags & EffectFile::TARGETID ? target() : std::nullopt;
    return to.value_or(mat_world.origin);
}

Placement FxInst::root_frame() const {
    Placement frame = mat_world;
    if (def->flags & EffectFile::TARGETPOS) {
        frame = m_s(o.scale).at(now);
    } else if (def->flags & EffectFile::TARGETID) {
        frame.origin = now;
    }
    frame.origin.y += def->height;
    return frame;
}

bool FxInst::update(const FxView& view) {
    bool moves = o.pos.changes() || o.yaw.changes() || o.rot_y.changes();
    if (disposed || (moves && !place())) {
        return false;
    }
    g_age += view.dt;
    now = current_place();
    for (const auto& node : _nodes) {
        node->frame_move(view.dt);
    }
    if (o.on_arrive && g_age >= g_begin + g_life && !std::exchange(_arrived, true)) {
        o.on_arrive();
    }
    if (disposed) {
        return false;
    }
    render = root_frame();
    for (size_t i = 0; i < _nodes.size(); ++i) {
        int above = def->parts[i].above;
        _frames[i] = _nodes[i]->draw(view, above < 0 ? render : _frames[size_t(above)]);
    }
    if (never_die() || alive()) {
        return true;
    }
    if (o.loop) {
        for (const auto& node : _nodes) {
            node->restart();
        }
        g_age = 0;
    }
    return o.loop;
}

bool FxInst::alive() const {
    return std::ranges::any_of(_nodes, [](const auto& node) { return !node->ended(); });
}

Ref<FxInst> FxInst::follow_up(const std::string& effect, FxOptions options) {
    return disposed ? nullptr : mgr.play_next(effect, std::move(options), *this);
}

}  // namespace velkor
