/*
 * Lets lightning flash along the limbs that wear gear of a high level. The slots from wanted go to
 * setup, which turns them into pairs of bones and makes one particle source for each layer. From
 * then on update spreads the points where flashes may start along these bones in each frame, so
 * that the lightning follows the animation. A copied aura points to the original's skeleton and
 * sources until relink has run.
 */
#include "models/gear/aura.h"

#include "engine/base/prof.h"
#include "models/actor.h"
#include "models/effects/fx_batch.h"
#include "models/effects/fx_files.h"
#include "models/gear/glow_level.h"

#include <string_view>

namespace velkor {
namespace {

constexpr int LEAST_LEVEL = 7;

struct Limb {
    Slot slot;
    std::string_view from, to;
};
// Each limb is the line between two bones and belongs to the slot whose gear makes it flash.
constexpr Limb LIMBS[] = {
    {Slot::TOP, "Bip01_R_Forearm", "Bip01_R_UpperArm"}, {Slot::TOP, "Bip01_R_UpperArm", "Bip01_L_UpperArm"},
    {Slot::TOP, "Bip01_L_Forearm", "Bip01_L_UpperArm"}, {Slot::TOP, "Bip01_Spine", "Bip01_Neck"},
    {Slot::TROUSERS, "Bip01_R_Foot", "Bip01_R_Calf"},   {Slot::TROUSERS, "Bip01_R_Calf", "Bip01_R_Thigh"},
    {Slot::TROUSERS, "Bip01_L_Foot", "Bip01_L_Calf"},   {Slot::TROUSERS, "Bip01_L_Calf", "Bip01_L_Thigh"},
    {Slot::GLOVES, "Bip01_R_Finger2", "Bip01_R_Hand"},  {Slot::GLOVES, "Bip01_R_Hand", "Bip01_R_Forearm"},
    {Slot::GLOVES, "Bip01_L_Finger2", "Bip01_L_Hand"},  {Slot::GLOVES, "Bip01_L_Hand", "Bip01_L_Forearm"},
    {Slot::SHOES, "Bip01_L_Toe0", "Bip01_L_Foot"},      {Slot::SHOES, "Bip01_R_Toe0", "Bip01_R_Foot"},
};

// Two layers of lightning lie over each other.
struct Layer {
    std::string_view texture;
    int grid;    // frames a side
    int a_limb;  // flashes at once
    float opacity, size;
};
constexpr Layer LAYERS[] = {{"lightning_new03", 4, 5, 1, 2.24f}, {"eff_lightning11", 3, 14, 0.47f, 3.85f}};

// One for each texture, so that all lightning of a crowd is drawn together.
MaterialPtr material_of(const Layer& layer) {
    // Never freed, so the materials don't depend on the order in which statics are destroyed at
    // exit. The keys are views of literals and stay valid.
    static auto& all = *new std::map<std::string_view, MaterialPtr>;
    MaterialPtr& material = all[layer.texture];
    // A picture that failed is asked for again the next time, with a new material in place of the
    // old one.
    if (!material || material->base_texture->failed()) {
        std::string path = "data/fx/efftex/" + std::string(layer.texture) + ".webp";
        material = std::make_shared<Material>(fx_material(fx_files().picture(path), {.mode = FxBlend::ADD}));
    }
    return material;
}

ParticleSettings settings_of(const Layer& layer, size_t limbs) {
    // The number grows with the limbs, so that each is equally dense: with all 14, the first layer
    // has 70 flashes and the second 196.
    ParticleSettings settings{.amount = layer.a_limb * int(limbs),
                              .life = 0.5f,
                              .material = material_of(layer),
                              .size = {layer.size, layer.size},
                              .color = {0, to_srgb(0.4f), 1, layer.opacity},
                              .ramp = {{0, {}}, {1, {1, 1, 1, 0}}},
                              .columns = layer.grid,
                              .rows = layer.grid};
    settings.direction = {0, 1, 0};
    settings.spread = PI;
    settings.speed_high = 1.5f;
    return settings;
}

Skeleton* skeleton_of(const Node3D& model) {
    auto* named = dynamic_cast<Skeleton*>(model.find(Skeleton::DEFAULT_NAME));
    // A model whose skeleton goes by another name still gets its aura, from the first one found.
    return named ? named : model.first<Skeleton>();
}

}  // namespace

std::vector<Slot> Aura::wanted(const Look& look) {
    std::vector<Slot> slots;
    for (Slot slot : {Slot::TOP, Slot::TROUSERS, Slot::GLOVES, Slot::SHOES}) {
        if (glow_level(look.grade[size_t(slot)]) >= LEAST_LEVEL) {
            slots.push_back(slot);
        }
    }
    return slots;
}

// To be called once, as pairs are added to those already there. On false there are no sources, and
// update counts on them.
bool Aura::setup(const Node3D& model, std::span<const Slot> slots) {
    _skeleton = skeleton_of(model);
    if (!_skeleton) {
        return false;
    }
    for (const Limb& limb : LIMBS) {
        Pair pair{_skeleton->find_bone(limb.from), _skeleton->find_bone(limb.to)};
        // A limb is left out when either bone is missing, so models with fewer bones get a smaller
        // aura.
        if (std::ranges::find(slots, limb.slot) != slots.end() && pair[0] >= 0 && pair[1] >= 0) {
            _pairs.push_back(pair);
        }
    }
    for (size_t i = 0; i < std::size(LAYERS) && !_pairs.empty(); ++i) {
        _sources[i] = &add<ParticleSource>(settings_of(LAYERS[i], _pairs.size()));
        _sources[i]->set_world_fixed(true);
    }
    return !_pairs.empty();
}

// Before the sources, which hang below, have their turn.
void Aura::update(double) {
    Prof::Span span("aura");
    if (!_skeleton || !visible_in_tree()) {
        return;
    }
    // From far away, where limbs don't move either, it would only be a blue spot.
    constexpr int STILL = 2;
    const Actor* wearer = above<Actor>();
    // Without a wearer the aura counts as near, and the player's own figure does at any level of
    // detail. Others need a level of 0 or 1.
    bool near = !wearer || wearer->own || wearer->lod < STILL;
    for (const Ref<ParticleSource>& source : _sources) {
        // Set in each frame, so that lightning starts again when the wearer comes closer.
        source->set_emitting(near);
    }
    if (!near) {
        return;
    }
    // At five points of each limb.
    constexpr int STEPS = 4;
    std::vector<Vec3> points;
    points.reserve(_pairs.size() * (STEPS + 1));
    for (const auto& [from, to] : _pairs) {
        Vec3 start = _skeleton->global_pose(from).origin, end = _skeleton->global_pose(to).origin;
        for (int i = 0; i <= STEPS; ++i) {
            // With 4 steps the points lie at 0, a quarter, half, three quarters and the whole way,
            // so both bones are included.
            points.push_back(start + (end - start) * (float(i) / STEPS));
        }
    }
    for (const Ref<ParticleSource>& source : _sources) {
        source->set_points(points);
    }
}

// The sources are copied with all that hangs below.
Own<Node> Aura::copy_self() const {
    auto copy = make<Aura>();
    copy->copy_placement(*this);
    // These still belong to the original. The bone numbers in _pairs can stay, as they are no
    // pointers.
    copy->_skeleton = _skeleton;
    copy->_pairs = _pairs;
    copy->_sources = _sources;
    return copy;
}

void Aura::relink(const Copies& copies) {
    // Without this the copy would read the original's bones and move the original's flashes.
    _skeleton = copies.of(_skeleton.get());
    for (Ref<ParticleSource>& source : _sources) {
        source = copies.of(source.get());
    }
}

}  // namespace velkor
