/*
 * Turns what stands in a space into sorted batches for one camera and draws them stage by stage.
 * The calls go gather, upload, and then draw for a stage. While gathering, things out of sight
 * drop out, the others become items with a 64-bit sort key, and their cost is taken from the
 * budget of the crowd rules. Figures are decided last, nearest first, and those that the budget no
 * longer covers go to the crowd. Placements are appended in the order of drawing, so that a batch
 * needs only its first thing and a count.
 */
#include "engine/render/draw_list.h"

#include "engine/render/crowd.h"

#include <bit>
#include <cstring>
#include <numeric>

namespace engine {
namespace {

// Stands in for a surface that has no material, see add_mesh.
const Material PLAIN;

// Distances as whole numbers that sort alike.
uint32_t near_first(float distance) { return std::bit_cast<uint32_t>(std::max(distance, 0.f)); }
// Inverted while still 32 bits wide, so the upper half stays zero and leaves room for the other
// fields of transparent_key. Distance 1 gives 0xC07FFFFF and distance 2 gives 0xBFFFFFFF: the
// farther one sorts first.
uint64_t far_first(float distance) { return ~near_first(distance); }

Box box_of(const SpaceArrays::SpritesThing& thing) {
    Box box;
    float reach = 0;
    for (const Sprite& s : thing.sprites) {
        box.add(thing.origin + s.place);
        // The offset and the larger side together reach at least as far as the sprite does,
        // whichever way it is turned.
        reach = std::max(reach, length(s.offset) + std::max(s.size.x, s.size.y));
    }
    return box.empty() ? box : box.grown(reach);
}

bool shows_plain_colors(const Material& material) {
    const Color& glow = material.emission;
    return !material.lit && material.transparency < Transparency::BLEND && material.blending == Blending::MIX &&
           glow.r + glow.g + glow.b == 0 && material.family == "standard";
}

// None for those that can't join it.
int triangles_in_crowd(const SpaceArrays::MeshThing& thing, bool coarse) {
    // A single unsuitable crowd surface keeps the whole thing out, since its surfaces must not be
    // split between both ways of drawing. The result is also 0 without bones or without a surface
    // in CROWD_FORMAT, so callers can take 0 as "draw it normally".
    size_t corners = 0;
    for (size_t i = 0; thing.palette && i < thing.mesh->surfaces().size(); ++i) {
        const Surface& surface = thing.mesh->surface(i);
        if (surface.format == CROWD_FORMAT) {
            const MaterialPtr& material = thing.material_of(i);
            if (!material || !shows_plain_colors(*material) || thing.copies || thing.overlay) {
                return 0;
            }
            corners += coarse ? surface.coarse.size() : surface.indices.size();
        }
    }
    return int(corners / 3);
}

}  // namespace

void DrawList::look_through(const Camera& camera, Vec2 size) {
    // A new number makes all that was remembered for the last view stale: the bones of a palette,
    // and what a surface was last shown with.
    ++_view;
    _camera = camera.placement;
    _layers = camera.layers;
    _coarse_from = camera.coarse_from;
    _subject = camera.placement * Vec3{0, 0, -camera.subject};
    Mat4 to_clip = camera.projection(size) * Mat4::from(camera.placement.inverse());
    auto row = [&](auto part) { return Vec4{part(to_clip.x), part(to_clip.y), part(to_clip.z), part(to_clip.w)}; };
    Vec4 x = row([](const Vec4& v) { return v.x; }), y = row([](const Vec4& v) { return v.y; });
    Vec4 z = row([](const Vec4& v) { return v.z; }), w = row([](const Vec4& v) { return v.w; });
    // What lies before the near plane also lies outside of the others, or close enough not to matter.
    Vec4 planes[] = {w + x, w - x, w + y, w - y, w - z};
    for (size_t i = 0; i < std::size(planes); ++i) {
        const Vec4& p = planes[i];
        // With a normal of length 1, a plane gives true distances, which in_sight compares with a
        // radius. A point is inside where x lies between -w and w, hence w + x and w - x must not
        // be negative; y works alike.
        _planes[i] = p * (1 / length(Vec3{p.x, p.y, p.z}));
    }
}

// Whom one wants to see is never drawn with fewer triangles.
bool DrawList::is_coarse(const SpaceArrays::MeshThing& thing, const SpaceArrays::Bounds& bounds) const {
    constexpr float AT_SUBJECT = 12;
    bool subject = thing.palette && distance(bounds.centre, _subject) < AT_SUBJECT;
    // Measured to the near side of the sphere around it, so that a large thing keeps its detail
    // for longer than a small one at the same place.
    return !subject && distance(bounds.centre, _camera.origin) - bounds.radius > _coarse_from;
}

bool DrawList::in_sight(const SpaceArrays::Bounds& bounds) const {
    if (!(bounds.layers & _layers)) {
        return false;
    }
    // A range of 0 means that there is no limit. Squares are compared to avoid a root for each
    // thing.
    if (bounds.range > 0) {
        Vec3 away = bounds.centre - _camera.origin;
        if (dot(away, away) > bounds.range * bounds.range) {
            return false;
        }
    }
    for (const Vec4& plane : _planes) {
        // Only a sphere wholly behind one plane is dropped. One that is near a corner of the view
        // may pass though nothing of it shows, which costs a little but loses nothing.
        if (dot(Vec3{plane.x, plane.y, plane.z}, bounds.centre) + plane.w < -bounds.radius) {
            return false;
        }
    }
    return true;
}

void DrawList::gather(SpaceArrays& space, const Camera& camera, Vec2 size) {
    look_through(camera, size);
    _items.clear();
    _order.clear();
    _figures.clear();
    _nearest.clear();
    _crowd.clear();
    _triangles_left = crowd_rules().triangles;
    _draw_calls_left = crowd_rules().draw_calls;
    _visible = 0;
    _placements.clear();
    // Quads and sprites pay first, and so do the meshes that can't join the crowd, because
    // add_figures spends whatever is left.
    gather_quads(space);
    gather_sprites(space);
    gather_meshes(space);
    sort(_order);
    make_batches();
}

// Byte by byte: comparing hundreds of them in each frame takes much longer. Equal ones stay in the order in which they
// came.
void DrawList::sort(std::vector<Order>& order) {
    uint64_t differs = 0;
    for (const Order& one : order) {
        differs |= one.key ^ order[0].key;
    }
    _half_sorted.resize(order.size());
    // From the lowest byte to the highest. This works only because each round keeps the order of
    // equal bytes; a byte that is the same in all keys needs no round.
    for (int shift = 0; shift < 64; shift += 8) {
        if ((differs >> shift & 0xFF) == 0) {
            continue;
        }
        // Counts are stored one place further, so that the sum gives where each byte value starts.
        // For the bytes 2, 0, 2 the value 0 starts at 0 and the value 2 at 1.
        uint32_t places[257] = {};
        for (const Order& one : order) {
            ++places[(one.key >> shift & 0xFF) + 1];
        }
        std::partial_sum(std::begin(places), std::end(places), std::begin(places));
        for (const Order& one : order) {
            _half_sorted[places[one.key >> shift & 0xFF]++] = one;
        }
        order.swap(_half_sorted);
    }
}

void DrawList::gather_meshes(SpaceArrays& space) {
    for (size_t i = 0; i < space.mesh_bounds.size(); ++i) {
        SpaceArrays::MeshThing& thing = space.meshes[int(i)];
        // The bounds must be fresh before in_sight looks at them, or a mesh that has grown could
        // be dropped by its old size. Hidden things wait until they are shown.
        if (thing.showing.visible && thing.mesh && thing.mesh_version != thing.mesh->version()) {
            thing.measure();
            space.update_bounds(int(i));
        }
        const SpaceArrays::Bounds& bounds = space.mesh_bounds[i];
        if (!in_sight(bounds)) {
            continue;
        }
        ++_visible;
        // Several meshes can share a palette, whose bones are then written once a view.
        if (thing.palette && thing.palette->view != _view) {
            thing.palette->view = _view;
            thing.palette->at = _placements.add_bones(thing.palette->bones);
        }
        // The coarse form is paid for at once, as the least that this figure will cost. The final
        // choice waits until all figures are known. What is stored here points into the space,
        // which must not change before add_figures is done.
        if (int triangles = triangles_in_crowd(thing, true)) {
            _nearest.push_back({near_first(distance_to_figure(thing.placement.origin)), uint32_t(_figures.size())});
            _figures.push_back({&thing, &bounds, triangles});
            spend(triangles, 0);
        } else {
            add_mesh(thing, bounds);
        }
    }
    add_figures();
}

void DrawList::spend(int triangles, int draw_calls) {
    _triangles_left -= triangles;
    _draw_calls_left -= draw_calls;
}

// Gives 0 for the wanted ones, which add_figures takes as "never in the crowd". Height is left out
// of the comparison, so a place above the feet matches too.
float DrawList::distance_to_figure(Vec3 place) const {
    constexpr float AT_FEET = 3;
    auto stands_here = [&](Vec3 at) { return length(Vec2{at.x - place.x, at.z - place.z}) < AT_FEET; };
    return std::ranges::any_of(crowd_rules().wanted, stands_here) ? 0 : distance(place, _camera.origin);
}

// The nearest ones are drawn as they are, for as long as the picture can afford it.
void DrawList::add_figures() {
    constexpr int FINER = 15;  // so many triangles has a figure, with all that shines on it, for each one in a crowd
    sort(_nearest);
    bool crowded = false;
    auto first = _nearest.begin();
    while (first != _nearest.end() && !crowded) {
        int triangles = 0;
        auto end = first;
        // Things with an equal key are decided together, so that the parts of one figure, which
        // share an origin, don't end up half in the crowd.
        for (; end != _nearest.end() && end->key == first->key; ++end) {
            triangles += _figures[end->item].triangles;
        }
        // Two parts with 200 coarse triangles each need 15 * 400 = 6000 triangles left, and more
        // than two draw calls. Once a group fails, it and all that are farther away join the
        // crowd, even a smaller one that would still fit.
        crowded = first->key > 0 && (_triangles_left < FINER * triangles || _draw_calls_left <= end - first);
        for (; first != end && !crowded; ++first) {
            add_mesh(*_figures[first->item].thing, *_figures[first->item].bounds);
        }
    }
    add_crowd({first, _nearest.end()});
}

void DrawList::add_crowd(std::span<const Order> crowd) {
    for (const Order& one : crowd) {
        FigurePart& part = _figures[one.item];
        part.joins = true;
        // Nearer ones come first and get the finer form while anything is left. The coarse one is
        // already paid for, so a figure with 500 fine and 200 coarse triangles costs 300 more. The
        // last one may push the budget below zero.
        part.coarse = _triangles_left <= 0;
        spend(part.coarse ? 0 : triangles_in_crowd(*part.thing, false) - part.triangles, 0);
    }
    // Always in the same order, wherever they go.
    _crowd_at = int(_placements.size());
    // _figures has the order of the space and not that of distance. So CrowdStore finds the same
    // parts at the same positions when only the camera moves, and needn't write them again.
    for (const FigurePart& part : _figures) {
        if (part.joins) {
            add_to_crowd(*part.thing, part.coarse);
        }
    }
}

void DrawList::add_to_crowd(const SpaceArrays::MeshThing& thing, bool coarse) {
    for (size_t i = 0; i < thing.mesh->surfaces().size(); ++i) {
        if (thing.mesh->surface(i).format == CROWD_FORMAT) {
            Color color = thing.material_of(i)->base_color;
            // One placement for each part, added in step: the corners of the crowd find theirs by
            // counting from _crowd_at. The material can't be null here, since triangles_in_crowd
            // turned such things away.
            _crowd.add(thing.mesh, i, coarse);
            _placements.add_thing(thing.placement, thing.palette->at, {color.r, color.g, color.b});
        }
    }
}

void DrawList::add_mesh(const SpaceArrays::MeshThing& thing, const SpaceArrays::Bounds& bounds) {
    bool far = is_coarse(thing, bounds);
    for (size_t i = 0; i < thing.mesh->surfaces().size(); ++i) {
        // This surface is a simpler likeness of the others; drawing it here would show the figure
        // twice.
        if (thing.mesh->surface(i).format == CROWD_FORMAT) {
            continue;
        }
        Item item{.mesh = &thing, .surface = Mesh::OnCard::surface(*thing.mesh, i), .far = far};
        if (!item.surface) {
            continue;
        }
        size_t before = _items.size();
        const MaterialPtr& material = thing.material_of(i);
        add_passes(material ? material.get() : &PLAIN, item, bounds.centre);
        add_passes(thing.overlay.get(), item, bounds.centre);
        int passes = int(_items.size() - before), copies = thing.copies ? int(thing.copies->size()) : 1;
        std::pair<uint64_t, const Material*> shown{_view, material.get()};
        // The same surface with the same material, seen again in this view, is expected to share a
        // batch and so costs triangles but no further call. This is an estimate made before
        // sorting; it steers only the budget.
        bool joins = std::exchange(item.surface->shown, shown) == shown;
        spend(item.surface->part(far).primitives * copies * passes, joins ? 0 : passes);
    }
}

void DrawList::gather_quads(SpaceArrays& space) {
    for (auto& thing : space.quads) {
        if (!thing || thing->list.count == 0) {
            continue;
        }
        // Wherever they are: a box around thousands of sparks costs more than drawing them.
        Vec3 middle = thing->list.corners[0].position;
        Box box;
        box.add(middle);
        SpaceArrays::Bounds bounds(box, thing->showing);
        // No plane can reject a sphere this large, so only the layers and the range count, the
        // latter measured from the first corner.
        bounds.radius = std::numeric_limits<float>::max();
        if (in_sight(bounds)) {
            ++_visible;
            spend(int(thing->list.count / 2), 1);
            add_passes(thing->material.get(), {.quads = thing.get()}, middle);
        }
    }
}

void DrawList::gather_sprites(SpaceArrays& space) {
    write_labels(space);
    for (auto& thing : space.sprites) {
        if (!thing || !thing->showing.visible || thing->sprites.empty()) {
            continue;
        }
        SpaceArrays::Bounds bounds(box_of(*thing), thing->showing);
        if (in_sight(bounds)) {
            ++_visible;
            spend(int(thing->sprites.size()) * 2, 1);
            add_passes(thing->material.get(), {.sprites = thing.get()}, bounds.centre);
        }
    }
}

void DrawList::add_passes(const Material* material, Item item, Vec3 middle) {
    // A chain that bites its own tail must not hold up the frame.
    constexpr int MOST_PASSES = 8;
    for (item.pass = 0; material && item.pass < MOST_PASSES; ++item.pass) {
        item.material = &Material::Prepared::of(*material, _view);
        // The first pass decides for the whole chain: what follows a solid one becomes a layer on
        // it, while a chain that starts transparent stays among the transparent things and sorts
        // by their rules.
        if (item.pass == 0) {
            item.stage = item.material->transparent() ? DrawPass::TRANSPARENT : DrawPass::LAYER;
        }
        if (item.material->ready()) {
            add(item, distance(middle, _camera.origin));
        }
        material = material->next_pass.get();
    }
}

void DrawList::add(const Item& item, float distance) {
    Item& added = _items.emplace_back(item);
    uint32_t number = uint32_t(_items.size()) - 1;
    if (!item.material->transparent()) {
        added.stage = DrawPass::SOLID;
        // A solid key has no stage in its upper two bits, so it sorts as stage 0.
        _order.push_back({solid_key(item), number});
        return;
    }
    // Nothing can come between a solid thing and what lies on it, so its distance doesn't matter.
    if (item.stage == DrawPass::LAYER) {
        // The pass takes bits 59 to 61, just above the 59 bits of a solid key, so all second
        // passes come after all first ones. Three bits hold 0 to 7, which is why MOST_PASSES can't
        // grow beyond 8 without moving the fields.
        _order.push_back({uint64_t(DrawPass::LAYER) << 62 | uint64_t(item.pass) << 59 | solid_key(item), number});
        return;
    }
    added.stage = DrawPass::TRANSPARENT;
    _order.push_back({uint64_t(DrawPass::TRANSPARENT) << 62 | transparent_key(item, distance), number});
    if (item.material->has_prepass()) {
        // Copied from the parameter and not from added, since push_back may move the items and
        // leave that reference dangling. Both entries draw the same shape: one fills in depth, the
        // other the colours.
        Item prepass = item;
        prepass.stage = DrawPass::PREPASS;
        _items.push_back(prepass);
        _order.push_back({uint64_t(DrawPass::PREPASS) << 62 | solid_key(item), number + 1});
    }
}

// Those of a higher priority come later. Among equal ones: what covers, the farthest first; loose quads, which lie
// everywhere and would change places from frame to frame; what takes light away; and at last what adds it. There the
// order makes no difference, so that equal ones can be drawn together.
uint64_t DrawList::transparent_key(const Item& item, float distance) {
    const MaterialData& material = item.material->data();
    // Priorities -128 to 127 become 0 to 255 and fill bits 54 to 61; the clamp keeps larger ones
    // out of the stage above. Below them two bits hold the kind: 0 what covers, 1 loose quads, 2
    // subtracting, 3 adding.
    uint64_t priority = uint64_t(std::clamp(material.priority, -128, 127) + 128);
    bool covers = material.blending != Blending::ADD && material.blending != Blending::SUBTRACT;
    if (covers) {
        return priority << 54 | (item.quads ? uint64_t(1) << 52 : far_first(distance));
    }
    uint64_t kind = material.blending == Blending::SUBTRACT ? 2 : 3;
    uint64_t surface = item.surface ? uint64_t(item.surface->number) & 0xFFFFFF : 0;
    return priority << 54 | kind << 52 | (uint64_t(item.material->number()) & 0x3FFFFF) << 24 | surface;
}

// What changes most on the card comes first: its program, its textures, its shape.
uint64_t DrawList::solid_key(const Item& item) {
    bool skinned = item.mesh && item.mesh->palette;
    // Program in bits 46 to 58, material in 24 to 45, surface in 1 to 23, and bit 0 for the far
    // form. The masks keep a large number from spilling into the field above it.
    uint64_t program = uint64_t(item.material->program(skinned, false).number()) & 0x1FFF;
    uint64_t material = uint64_t(item.material->number()) & 0x3FFFFF;
    uint64_t surface = item.surface ? uint64_t(item.surface->number) & 0x7FFFFF : 0;
    return program << 46 | material << 24 | surface << 1 | uint64_t(item.far);
}

DrawList::Batch DrawList::batch_of(const Item& item) const {
    bool skinned = item.mesh && item.mesh->palette;
    Batch batch;
    batch.material = item.material;
    batch.program = &item.material->program(skinned, item.stage == DrawPass::PREPASS);
    batch.surface = item.surface;
    batch.far = item.far;
    batch.stage = item.stage;
    // A mirrored placement turns the winding of the triangles around, so culling has to drop the
    // other side.
    batch.mirrored = item.mesh && item.mesh->mirrored;
    // Copies of which some are mirrored show whatever side they have.
    batch.two_sided = item.material->data().two_sided || !item.mesh || item.mesh->copies_mirrored;
    return batch;
}

void DrawList::make_batches() {
    _batches.clear();
    _quads.clear();
    _primitives = _crowd.triangles();
    if (_primitives > 0) {
        Material::Prepared& material = Material::Prepared::of(CrowdStore::material(), _view);
        // The count stays at its default and there is no surface; by this draw recognises the
        // crowd.
        _batches.push_back(
            {.material = &material, .program = &material.program(true, false), .two_sided = true, .first = _crowd_at});
    }
    for (const Order& order : _order) {
        const Item& item = _items[order.item];
        Batch batch = batch_of(item);
        if (item.mesh) {
            // Written here and not while gathering, because only now is the order final. Things of
            // neighbouring items thus lie next to each other, and a batch can take in the next one
            // by adding its count.
            batch.first = int(_placements.size());
            batch.count = add_things(*item.mesh);
            _primitives += item.surface->part(item.far).primitives * batch.count;
        } else {
            batch.first = _quads.size();
            batch.count = item.quads ? _quads.add(*item.quads) : _quads.add(*item.sprites);
            _primitives += batch.count * 2;
        }
        if (!_batches.empty() && _batches.back().continues(batch)) {
            _batches.back().count += batch.count;
        } else {
            _batches.push_back(batch);
        }
    }
}

int DrawList::add_things(const SpaceArrays::MeshThing& thing) {
    int bones = thing.palette ? thing.palette->at : 0;
    if (!thing.copies) {
        _placements.add_thing(thing.placement, bones, thing.numbers);
        return 1;
    }
    for (const Placement& copy : *thing.copies) {
        _placements.add_thing(thing.placement * copy, bones, thing.numbers);
    }
    return int(thing.copies->size());
}

void DrawList::write_blocks(std::span<const std::byte> view) {
    size_t alignment = size_t(gl::card().uniform_alignment);
    auto aligned = [&](size_t size) { return (size + alignment - 1) / alignment * alignment; };
    size_t size = aligned(view.size());
    for (const Batch& batch : _batches) {
        // A negative place means that the block has none yet, so a material used by several
        // batches gets room once. Places are rounded up to what the card can bind: with an
        // alignment of 256, a view of 100 bytes puts the first block at 256.
        if (batch.material->block_at < 0) {
            batch.material->block_at = int(size);
            size += aligned(batch.material->block().size());
        }
    }
    std::byte* to = _blocks.begin(size, alignment);
    std::memcpy(to, view.data(), view.size());
    for (const Batch& batch : _batches) {
        std::span<const std::byte> block = batch.material->block();
        std::memcpy(to + batch.material->block_at, block.data(), block.size());
    }
    _blocks_at = _blocks.end();
    glBindBufferRange(GL_UNIFORM_BUFFER, VIEW_BLOCK, _blocks.name(), GLintptr(_blocks_at), GLsizeiptr(view.size()));
}

void DrawList::upload(std::span<const std::byte> view) {
    // Sets _blocks_at, from which draw later finds the block of each material.
    write_blocks(view);
    _quads.upload(_camera);
    _crowd.upload();
    _placements.upload(PLACEMENTS_UNIT);
    gl::check("handing over a view");
}

void DrawList::set_state(const Batch& batch) const {
    const MaterialData& m = batch.material->data();
    bool prepass = batch.stage == DrawPass::PREPASS;
    // Transparent things and layers test depth but leave it alone, or they would hide what is
    // drawn behind them later. The prepass does the opposite and writes depth without colour.
    bool writes_depth = m.depth_write && (batch.stage == DrawPass::SOLID || prepass);
    gl::set_blend(prepass ? gl::Blend::NONE : batch.material->blend());
    gl::set_color_mask(!prepass);
    gl::set_depth(m.depth_test, writes_depth);
    gl::set_culling(!batch.two_sided, batch.mirrored);
}

void DrawList::draw(DrawPass stage) {
    const Material::Prepared* material = nullptr;
    for (const Batch& batch : _batches) {
        if (batch.stage != stage || !batch.program->use()) {
            continue;
        }
        set_state(batch);
        // Neighbouring batches often differ only in shape, so textures and block are bound again
        // only when the material changes.
        if (material != batch.material) {
            material = batch.material;
            material->bind_textures();
            glBindBufferRange(GL_UNIFORM_BUFFER, MATERIAL_BLOCK, _blocks.name(),
                              GLintptr(_blocks_at) + material->block_at, GLsizeiptr(material->block().size()));
        }
        if (batch.surface) {
            batch.program->set_first_thing(batch.first);
            batch.surface->bind();
            batch.surface->draw(batch.count, batch.far);
        } else if (batch.count == 0) {
            batch.program->set_first_thing(batch.first);
            _crowd.draw();
        } else {
            // Quads take their start from the call below instead, so a number left over from a
            // mesh must be cleared.
            batch.program->set_first_thing(0);
            _quads.draw(batch.first, batch.count);
        }
    }
    // A prepass leaves the colours masked, which would also hold for whatever is drawn or cleared
    // next.
    gl::set_color_mask(true);
    gl::check("drawing a view");
}

}  // namespace engine
