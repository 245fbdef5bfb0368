/*
 * Carries out what the handles of a space ask for: a handle holds a number into one of the space's
 * arrays and writes straight into the thing there. Meshes also keep two results ready: a box in
 * their own space, measured again when the mesh, palette or copies change, and bounds in the
 * world, made again when that box, the placement or the Showing changes. The other kinds have
 * nothing to recompute. When a handle dies, its place is freed for a later one.
 */
#include "engine/render/space_arrays.h"

#include <utility>

namespace engine {
namespace {

// A light that was removed, or never there.
constexpr Light DARK{.energy = 0};

// surface_material returns a reference, so its answer for "no override" has to outlive the call.
const MaterialPtr NO_MATERIAL;

}  // namespace

SpacePtr make_space() { return std::make_shared<SpaceArrays>(); }

// A sphere around the box: 6 x 8 x 0 with a margin of 1 gives a radius of 10 / 2 + 1 = 6. A hidden
// thing or an empty box gets no layers, so it shares none with a camera.
SpaceArrays::Bounds::Bounds(const Box& box, const Showing& showing)
    : centre(box.centre()),
      radius(length(box.size()) / 2 + showing.margin),
      range(showing.range),
      layers(showing.visible && !box.empty() ? showing.layers : 0) {}

void SpaceArrays::MeshThing::measure() {
    mesh_version = mesh->version();
    box = mesh->box();
    if (palette && !box.empty()) {
        // Bones carry the mesh beyond its box at rest.
        Vec3 size = box.size();
        // A box of 1 x 2 x 4 grows by 2. The bones themselves are not looked at, so moving them
        // needs no new measuring.
        box = box.grown(std::max({size.x, size.y, size.z}) / 2);
    }
    copies_mirrored = false;
    if (copies) {
        // Starts again from an empty box and adds the mesh's own box once for each copy. An empty
        // list leaves it empty, and the bounds then get no layers.
        Box own = std::exchange(box, {});
        for (const Placement& copy : *copies) {
            box.add(own.placed(copy));
            copies_mirrored = copies_mirrored || copy.determinant() < 0;
        }
    }
}

const MaterialPtr& SpaceArrays::MeshThing::material_of(size_t surface) const {
    // The list may be shorter than the number of surfaces, and a null entry is no override.
    if (surface < surface_materials.size() && surface_materials[surface]) {
        return surface_materials[surface];
    }
    return material ? material : mesh->surface(surface).material;
}

void SpaceArrays::update_bounds(int number) {
    MeshThing& thing = meshes[number];
    thing.mirrored = thing.placement.determinant() < 0;
    // Bounds share their numbers with the meshes, whose array never shrinks.
    mesh_bounds.resize(meshes.size());
    Box box = thing.box.empty() ? Box{} : thing.box.placed(thing.placement);
    mesh_bounds[size_t(number)] = Bounds(box, thing.showing);
}

// ---- handles

SpaceSlot& SpaceSlot::operator=(SpaceSlot&& o) noexcept {
    // The old place is freed with `o`.
    std::swap(_space, o._space);
    std::swap(_kind, o._kind);
    std::swap(_number, o._number);
    return *this;
}

SpaceSlot::~SpaceSlot() {
    // A handle that is empty or was moved from owns no place.
    if (!_space) {
        return;
    }
    switch (_kind) {
        case MESH:
            _space->meshes.remove(_number);
            // The freed place stays in the array; without layers it matches no camera.
            _space->mesh_bounds[size_t(_number)] = {};
            break;
        case QUADS:
            _space->quads.remove(_number);
            break;
        case SPRITES:
            _space->sprites.remove(_number);
            break;
        case LIGHT:
            _space->lights.remove(_number);
            // remove leaves a default Light behind, which has an energy of 1 and would shine.
            _space->lights[_number] = DARK;
            break;
    }
}

Showing& Visible::showing() const {
    switch (_kind) {
        case QUADS:
            return _space->quads[_number]->showing;
        case SPRITES:
            return _space->sprites[_number]->showing;
        default:
            return _space->meshes[_number].showing;
    }
}

void Visible::changed() {
    if (_kind == MESH) {
        _space->update_bounds(_number);
    }
}

void Visible::set_visible(bool on) {
    showing().visible = on;
    changed();
}

void Visible::set_layers(uint32_t layers) {
    showing().layers = layers;
    changed();
}

void Visible::set_range(float range) {
    showing().range = range;
    changed();
}

void Visible::set_margin(float margin) {
    showing().margin = margin;
    changed();
}

bool Visible::visible() const { return showing().visible; }

MeshInstance::MeshInstance(SpacePtr space, MeshPtr mesh) : Visible(std::move(space), MESH, 0) {
    // A place can only be taken once the base holds the space. set_mesh then also creates the
    // entry in mesh_bounds that the destructor writes to.
    _number = _space->meshes.add({});
    set_mesh(std::move(mesh));
}

void MeshInstance::place(const Placement& placement) {
    // The box is kept unplaced, so moving needs new bounds but no new measuring.
    _space->meshes[_number].placement = placement;
    changed();
}

void MeshInstance::measure() {
    SpaceArrays::MeshThing& thing = _space->meshes[_number];
    if (thing.mesh) {
        thing.measure();
    } else {
        thing.box = {};
    }
    changed();
}

void MeshInstance::set_mesh(MeshPtr mesh) {
    _space->meshes[_number].mesh = std::move(mesh);
    measure();
}

void MeshInstance::set_palette(PalettePtr palette) {
    _space->meshes[_number].palette = std::move(palette);
    measure();
}

void MeshInstance::set_copies(Placements copies) {
    _space->meshes[_number].copies = std::move(copies);
    measure();
}

void MeshInstance::set_surface_material(size_t surface, MaterialPtr material) {
    auto& materials = _space->meshes[_number].surface_materials;
    if (materials.size() <= surface) {
        materials.resize(surface + 1);
    }
    materials[surface] = std::move(material);
}

void MeshInstance::set_material(MaterialPtr material) { _space->meshes[_number].material = std::move(material); }
void MeshInstance::set_overlay(MaterialPtr material) { _space->meshes[_number].overlay = std::move(material); }
void MeshInstance::set_numbers(Vec3 numbers) { _space->meshes[_number].numbers = numbers; }

const Placement& MeshInstance::placement() const { return _space->meshes[_number].placement; }
const MeshPtr& MeshInstance::mesh() const { return _space->meshes[_number].mesh; }
const PalettePtr& MeshInstance::palette() const { return _space->meshes[_number].palette; }

const MaterialPtr& MeshInstance::surface_material(size_t surface) const {
    const auto& materials = _space->meshes[_number].surface_materials;
    return surface < materials.size() ? materials[surface] : NO_MATERIAL;
}

Quads::Quads(SpacePtr space, MaterialPtr material) : Visible(std::move(space), QUADS, 0) {
    _number = _space->quads.add(std::make_unique<SpaceArrays::QuadsThing>());
    // Stays valid when the array grows, because the array holds only pointers to the things.
    _list = &_space->quads[_number]->list;
    set_material(std::move(material));
}

void Quads::set_material(MaterialPtr material) { _space->quads[_number]->material = std::move(material); }

Sprites::Sprites(SpacePtr space, MaterialPtr material, Facing facing) : Visible(std::move(space), SPRITES, 0) {
    _number = _space->sprites.add(std::make_unique<SpaceArrays::SpritesThing>());
    _space->sprites[_number]->facing = facing;
    set_material(std::move(material));
}

std::vector<Sprite>& Sprites::sprites() { return _space->sprites[_number]->sprites; }
void Sprites::place(Vec3 origin) { _space->sprites[_number]->origin = origin; }
void Sprites::set_material(MaterialPtr material) { _space->sprites[_number]->material = std::move(material); }

LightInstance::LightInstance(SpacePtr space, const Light& light) : SpaceSlot(std::move(space), LIGHT, 0) {
    _number = _space->lights.add(light);
}

void LightInstance::set(const Light& light) { _space->lights[_number] = light; }

}  // namespace engine
