/*
 * Collects placements as texels in main memory and sends them to the card as one float texture.
 * The numbers returned by `add_bones` and `add_thing` are texel positions in it. A round runs from
 * `clear` through the adding to `upload`, which pads the list, so the next round must start with
 * `clear` again.
 */
#include "engine/render/placement_store.h"

#include <cstring>

namespace engine {

static_assert(sizeof(Placement) == 3 * sizeof(Vec4));

void PlacementStore::clear() {
    _texels.clear();
    add_thing({}, 0);
}

int PlacementStore::add_bones(std::span<const Placement> bones) {
    size_t at = _texels.size();
    _texels.resize(at + bones.size() * 3);
    std::memcpy(&_texels[at], bones.data(), bones.size_bytes());
    return int(at);
}

int PlacementStore::add_thing(const Placement& placement, int bones, Vec3 numbers) {
    size_t at = _texels.size();
    _texels.resize(at + 4);
    std::memcpy(&_texels[at], &placement, sizeof placement);
    // A float holds whole numbers exactly up to 16777216, enough for the position of the bones.
    _texels[at + 3] = {float(bones), numbers.x, numbers.y, numbers.z};
    return int(at);
}

void PlacementStore::upload(int unit) {
    _round = (_round + 1) % ROUNDS;
    // One row more than needed: a mesh may name bones that its palette does not have.
    int rows = int(_texels.size()) / WIDTH + 2;
    if (rows > _rows[_round]) {
        grow(rows);
    }
    // Whole rows are sent, so without the padding the card would read past the end of the list.
    _texels.resize(size_t(rows) * WIDTH);
    gl::edit_texture(_textures[_round]);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, WIDTH, rows, GL_RGBA, GL_FLOAT, _texels.data());
    gl::use_texture(unit, _textures[_round]);
}

void PlacementStore::grow(int rows) {
    int wanted = 16;
    while (wanted < rows) {
        wanted *= 2;
    }
    gl::discard(gl::Thing::TEXTURE, _textures[_round]);
    glGenTextures(1, &_textures[_round]);
    gl::edit_texture(_textures[_round]);
    // This storage can't be resized, hence a new texture; 17 rows get 32.
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA32F, WIDTH, wanted);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
    _rows[_round] = wanted;
}

void PlacementStore::lost() {
    std::fill(std::begin(_textures), std::end(_textures), 0);
    std::fill(std::begin(_rows), std::end(_rows), 0);
}

}  // namespace engine
