/*
 * Plays solid meshes as parts of effects. A copy of the model is put into the player's scene once
 * it can be had, with materials shared among copies that look alike; what differs between copies,
 * such as colour, opacity and texture shift, goes along as three packed numbers. In each frame the
 * node's clocks advance first, then drawing builds a placement from travel, size, spin and lift,
 * and hands it to the copy. The copy owns its scene node and frees it when it goes.
 */
#include "models/effects/nodes/n_mesh.h"

#include "engine/render/shader.h"
#include "models/effects/fx.h"
#include "models/effects/fx_files.h"
#include "models/effects/fx_inst.h"

namespace velkor {
namespace {

// Materials that say the same are one, so that copies are drawn together.
MaterialPtr shared_material(const TexturePtr& texture, const FxBlend& blend, const SheetDef& sheet) {
    // Weak, so that a material lives only as long as something uses it.
    static std::vector<std::weak_ptr<Material>> known;
    Material wanted = fx_material(texture, blend);
    wanted.features.set("COPIES");
    Rect frame = sheet_frame(sheet, 0);
    // The size of one frame, such as 0.25 by 0.5 on 4 columns and 2 rows. Which frame is seen
    // comes from each copy's own shift.
    wanted.parameters.set("uv_scale", frame.size());
    // Must come before the search, which uses what `lock` gives without asking whether it is null.
    std::erase_if(known, [](const auto& material) { return material.expired(); });
    for (const auto& weak : known) {
        MaterialPtr material = weak.lock();
        // Whatever can differ between two effect materials has to be compared here, or one effect
        // would get the looks of another.
        bool same = material->base_texture == texture && material->blending == wanted.blending &&
                    material->transparency == wanted.transparency && material->fog == wanted.fog &&
                    material->alpha_cut == wanted.alpha_cut && material->parameters.number("gain") == blend.gain &&
                    material->parameters.value("uv_scale") == wanted.parameters.value("uv_scale");
        if (same) {
            return material;
        }
    }
    auto material = std::make_shared<Material>(std::move(wanted));
    known.push_back(material);
    return material;
}

// The surface's own, or the one that its material is named after.
TexturePtr own_texture(const Material* material) {
    if (!material || material->base_texture) {
        return material ? material->base_texture : nullptr;
    }
    return material->name == "none" ? nullptr : fx_files().tex(material->name);
}

// What a copy brings along for the shader, see fx.glsl.
Vec3 packed(Color c, Vec2 shift) {
    // Three bytes fill 24 bits, the most that a float holds exactly: red 1, green 0.5 and blue 0
    // give 255 * 65536 + 128 * 256 = 16744448.
    auto byte = [](float v) { return std::round(std::clamp(v, 0.f, 1.f) * 255); };
    // Only the fraction counts, so scrolling wraps round: -0.25 becomes 0.75 and then 3071. Just
    // under 4096 as the factor keeps each part within 12 bits.
    auto part = [](float v) { return std::floor((v - std::floor(v)) * 4095.99f); };
    return {byte(c.r) * 65536 + byte(c.g) * 256 + byte(c.b), std::clamp(c.a, 0.f, 1.f),
            part(shift.x) * 4096 + part(shift.y)};
}

}  // namespace

// ---- copies

FxMeshCopy FxMeshCopy::make(Fx& player, const Model& scene, std::string_view texture, const FxBlend& blend,
                            const SheetDef& sheet) {
    FxMeshCopy copy;
    TexturePtr given = fx_files().tex(texture);
    auto& node = player.add<Node3D>();
    // Hidden until it is first shown, since it has no proper placement yet.
    node.hide();
    node.add(scene.instantiate());
    copy._node = &node;
    copy._meshes = node.all<MeshNode>();
    for (MeshNode* mesh : copy._meshes) {
        for (size_t i = 0; i < mesh->mesh()->surfaces().size(); ++i) {
            // A texture that was found by name covers all surfaces; otherwise each one keeps its
            // own.
            TexturePtr seen = given ? given : own_texture(mesh->shown_material(i).get());
            mesh->set_surface_material(i, shared_material(seen, blend, sheet));
        }
    }
    return copy;
}

// Hundreds of effects blend in the same few ways.
void FxMeshCopy::prepare(const FxBlend& blend) {
    static std::vector<FxBlend> known;
    if (std::ranges::find(known, blend) != known.end()) {
        return;
    }
    known.push_back(blend);
    // Both kinds of texture are gone through with the feature that `shared_material` sets too, so
    // that the shaders prepared are those that copies draw with.
    for (const TextureOptions& options : {TextureOptions::values(), TextureOptions::surface()}) {
        Material material = fx_material(make_texture(Image(1, 1), options), blend);
        material.features.set("COPIES");
        prepare_shader(material);
    }
}

// The old node passes to `o`, whose destructor frees it; so each node is freed once.
FxMeshCopy& FxMeshCopy::operator=(FxMeshCopy&& o) noexcept {
    std::swap(_node, o._node);
    std::swap(_meshes, o._meshes);
    return *this;
}

FxMeshCopy::~FxMeshCopy() {
    if (_node) {
        _node->free();
    }
}

void FxMeshCopy::set_visible(bool on) {
    if (_node) {
        _node->set_visible(on);
    }
}

// Mirroring x alone would turn the mesh inside out. With z negated as well, the plain placement
// comes out as half a turn about y, which keeps the mesh's handedness.
void FxMeshCopy::set_world(const Placement& m) {
    if (_node) {
        // Mirrored into the scene, after half a turn of the mesh.
        _node->set_placement({w2g(m.x), w2g(m.y), -w2g(m.z), w2g(m.origin)});
    }
}

void FxMeshCopy::set_params(Color color, Vec2 texture_shift) {
    if (_node) {
        Vec3 numbers = packed(color, texture_shift);
        std::ranges::for_each(_meshes, [&](MeshNode* mesh) { mesh->set_numbers(numbers); });
    }
}

// ---- one that is part of an effect

NMesh::NMesh(const EffectPart& part, const SolidDef& its_def, FxInst& its_effect) : FxShape(part, its_def, its_effect) {
    // Sets out from a fifth of the curve's start, while the slopes are those of the full curve:
    // from 10 to 20 it begins at 2, with slopes meant for a change of 10.
    _size = Kv(begin, life, _def.size, 1, 0.2f * _def.size.start);
    _alpha = Kv::opacity(begin, life, _def.opacity);
    _anim = Seq(_def.sheet, has(SolidDef::BACK_AND_FORTH));
    // From the effect's start, not from its own.
    _tint = FxTint(_def.color, _def.end_color, begin + life);
    _height = _def.lift;
}

void NMesh::on_loop() {
    FxShape::on_loop();
    _height = _def.lift;
}

// The angle and the scroll go back only here; `on_loop` leaves them, so they don't jump when a
// period ends.
void NMesh::restart() {
    FxShape::restart();
    _angle = _tex_t = 0;
}

void NMesh::update(float dt) {
    // Kept within one turn, so that a long-lived effect doesn't lose precision.
    _angle = std::fmod(_angle + _def.turn * dt, TAU);
    grow(dt);
    fade(dt);
    _tex_t += dt;
    // An even rise: from 0 to 3 in a life of 2 it is 1.5 a second.
    _height += (_def.end_lift - _def.lift) / life * dt;
    if (has(SolidDef::SHEET)) {
        _anim.tick();
    }
}

void NMesh::fetch() {
    // Asked again in every frame until there is a model, and not after that.
    if (ModelPtr scene = _copy ? nullptr : fx_files().mesh_scene(_def.mesh)) {
        std::string_view texture = has(SolidDef::OWN_TEXTURE) ? std::string_view(_def.texture) : std::string_view();
        SheetDef sheet = has(SolidDef::SHEET) ? _def.sheet : SheetDef();
        _copy = FxMeshCopy::make(player(), *scene, texture, pu(_def.blend, _def.gain), sheet);
    }
}

Placement NMesh::standing(const Placement& frame) const {
    Vec3 away = local.origin * g.o.scale;
    bool closes = has(SolidDef::CLOSING);
    // The offset shrinks to nothing over the life: with `begin` 0 and `life` 2 a quarter of it is
    // left at 1.5.
    Placement own = frame * local.at(closes ? away * ((begin + life - age) / life) : away);
    // A closing part moves back to the frame's origin, so it points against its offset; others
    // point along the effect's travel.
    return has(SolidDef::ALONG_MOTION) ? own * oo(closes ? -away : g.delta) : own;
}

Vec3 NMesh::size() const {
    if (has(SolidDef::SIZED)) {
        return Vec3{1, 1, 1} * (_size.v * g.o.scale);
    }
    // Without its own size curve it grows evenly from 1: towards an end size of 3 it is 2 at half
    // its life.
    Vec3 end = has(SolidDef::GROWING) ? _def.end_size : Vec3{1, 1, 1};
    return mix(Vec3{1, 1, 1}, end, part_of_life()) * g.o.scale;
}

std::optional<Placement> NMesh::spin() const {
    if (!has(SolidDef::TURNING)) {
        return {};
    }
    // An effect that doesn't travel counts as going up, as a vector without length can't be
    // normalized.
    Vec3 way = dot(g.delta, g.delta) <= 1e-8f ? Vec3{0, 1, 0} : normalized(g.delta);
    auto or_one = [](float n) { return n == 0 ? 1 : n; };
    Vec3 axis;
    switch (_def.axis) {
        case SolidDef::WAY:
            return m_raxis(way, _angle);
        case SolidDef::WAY_1:
            // A level axis at right angles to the way, so the mesh tumbles along it. For a way of
            // 0, 0, 1 the missing y counts as 1 and the axis is x; without that the product would
            // be zero. The next two do the same for z and x.
            axis = cross({way.x, or_one(way.y), way.z}, {way.x, 0, way.z});
            break;
        case SolidDef::WAY_2:
            axis = cross({way.x, way.y, or_one(way.z)}, {way.x, way.y, 0});
            break;
        case SolidDef::WAY_3:
            axis = cross({or_one(way.x), way.y, way.z}, {0, way.y, way.z});
            break;
        case SolidDef::X:
            return m_rx(_angle);
        case SolidDef::Y:
            return m_ry(_angle);
        default:
            return m_rz(_angle);
    }
    // A way straight up leaves `WAY_1` without an axis; then there is no spin.
    return axis == Vec3{} ? std::nullopt : std::optional(m_raxis(axis, _angle));
}

Placement NMesh::draw(const FxView&, const Placement& frame) {
    // Also while the part waits, so that the copy can be ready before it has to be seen.
    fetch();
    Placement own = standing(frame).scaled(size());
    if (std::optional<Placement> turn = spin()) {
        own = yr(*turn, own);
    }
    // Added after size and spin, so that the lift is neither scaled nor turned. Parts that hang in
    // the mesh are given all three.
    if (has(SolidDef::LIFTED)) {
        own.origin.y += _height;
    }
    show(own);
    return own;
}

void NMesh::show(const Placement& at) {
    _copy.set_visible(playing());
    if (!playing()) {
        return;
    }
    // The corner of the current frame; scrolling is added on top.
    Vec2 shift = has(SolidDef::SHEET) ? sheet_frame(_def.sheet, _anim.frame()).position() : Vec2{};
    shift += has(SolidDef::SCROLLING) ? _def.scroll * _tex_t : Vec2{};
    _copy.set_world(at);
    // The age is held at the end of life, so that the colour doesn't run past its last one.
    _copy.set_params(_tint.at(std::min(age, begin + life), _alpha.v), shift);
}

}  // namespace velkor
