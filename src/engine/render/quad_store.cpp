/*
 * Gathers the quads and sprites of a view and writes their corners into one stream, four to a
 * quad, in the order in which they were added. A view goes through `clear`, `add`, `upload` and
 * `draw`. Until the upload only pointers are held, because the corners of sprites depend on the
 * camera. One list of indices, which grows when needed, serves all quads.
 */
#include "engine/render/quad_store.h"

#include "engine/render/mesh_on_card.h"

#include <cstddef>
#include <cstring>

namespace engine {
namespace {

using Corner = Quads::Corner;

// The axes of the plane in which a sprite lies.
struct Plane {
    Vec3 right, up;
};

// Other than CAMERA, sprites stay upright and only turn about the vertical: with camera.z at (0,
// 0, 1), right becomes (1, 0, 0). A camera that looks straight up or down gives a cross product of
// zero.
Plane plane_for(Facing facing, const Placement& camera) {
    if (facing == Facing::CAMERA) {
        return {camera.x, camera.y};
    }
    Vec3 up{0, 1, 0};
    return {normalized(cross(up, camera.z)), up};
}

// Works from half sizes: a sprite of 2 by 4 has across (1, 0) and down (0, -2), so corner (-1, -1)
// lies at (-1, 2), the upper left, and gets the start of the uv rectangle. The order of the four
// corners must suit `make_indices`.
Corner* write_sprite(Corner* to, const Sprite& s, Vec3 origin, const Plane& plane) {
    Vec2 across{s.size.x / 2, 0}, down{0, -s.size.y / 2};
    if (s.turn != 0) {
        float sine = std::sin(s.turn), cosine = std::cos(s.turn);
        across = Vec2{cosine, sine} * across.x;
        down = Vec2{-sine, cosine} * down.y;
    }
    uint32_t color = Quads::bytes_of(s.color);
    auto corner = [&](float x, float y) {
        Vec2 at = s.offset + across * x + down * y;
        Vec2 uv{s.uv.x + s.uv.w * (x + 1) / 2, s.uv.y + s.uv.h * (y + 1) / 2};
        *to++ = {origin + plane.right * at.x + plane.up * at.y, uv, color};
    };
    corner(-1, -1);
    corner(1, -1);
    corner(-1, 1);
    corner(1, 1);
    return to;
}

}  // namespace

QuadStore::QuadStore()
    : _layout({{AT_POSITION, 3, GL_FLOAT, false, offsetof(Corner, position)},
               {AT_UV, 2, GL_FLOAT, false, offsetof(Corner, uv)},
               {AT_COLOR, 4, GL_UNSIGNED_BYTE, true, offsetof(Corner, color)}},
              sizeof(Corner)) {}

void QuadStore::clear() {
    _parts.clear();
    _count = 0;
}

// The list counts corners, so 12 of them are 3 quads. `upload` copies them all, so the count has
// to be a multiple of four.
int QuadStore::add(const SpaceArrays::QuadsThing& quads) {
    _parts.push_back({.quads = &quads});
    int count = int(quads.list.count / 4);
    _count += count;
    return count;
}

int QuadStore::add(const SpaceArrays::SpritesThing& sprites) {
    _parts.push_back({.sprites = &sprites});
    int count = int(sprites.sprites.size());
    _count += count;
    return count;
}

void QuadStore::upload(const Placement& camera) {
    if (_count == 0) {
        return;
    }
    make_indices(_count);
    Corner* to = _corners.begin<Corner>(size_t(_count) * 4);
    for (const Part& part : _parts) {
        if (part.quads) {
            const Quads::List& list = part.quads->list;
            std::memcpy(to, list.corners.data(), list.count * sizeof(Corner));
            to += list.count;
            continue;
        }
        Plane plane = plane_for(part.sprites->facing, camera);
        for (const Sprite& sprite : part.sprites->sprites) {
            to = write_sprite(to, sprite, part.sprites->origin + sprite.place, plane);
        }
    }
    _at = _corners.end();
}

// Makes twice what was asked, so that slow growth doesn't bring a new buffer each time: 20000
// quads give indices for 40000, 100 give the usual 16384.
void QuadStore::make_indices(int quads) {
    if (!_indices.empty() && quads <= _indexed) {
        return;
    }
    _indexed = std::max(USUAL, quads * 2);
    std::vector<uint32_t> indices;
    indices.reserve(size_t(_indexed) * 6);
    for (uint32_t i = 0; i < uint32_t(_indexed) * 4; i += 4) {
        indices.insert(indices.end(), {i, i + 2, i + 1, i + 2, i + 3, i + 1});
    }
    _indices.fill(indices.data(), indices.size() * sizeof indices[0]);
}

// `first` counts quads from the start of this upload. Each has six indices of 4 bytes, so quad 10
// begins at byte 240; `_at` leads to the corners.
void QuadStore::draw(int first, int count) {
    _layout.bind(_corners.name(), _indices.name(), _at);
    auto* from = reinterpret_cast<const void*>(size_t(first) * 6 * sizeof(uint32_t));
    glDrawElements(GL_TRIANGLES, count * 6, GL_UNSIGNED_INT, from);
}

}  // namespace engine
