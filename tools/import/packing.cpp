/*
 * Merges, reorders and simplifies the triangles of models with meshoptimizer, and renumbers and
 * compresses their pictures. What reduces triangles goes through change_surfaces, which runs
 * optimize first, because simplified reads the indices as plain triangles. The reduction changes
 * only indices; vertices that nobody uses afterwards stay until optimize_meshes goes over the
 * surfaces again. packing_of finds pictures by number, so after drop_unused_pictures it has to be
 * asked with the new numbers.
 */
#include "import/packing.h"

#include "models/map_tags.h"

#include <meshoptimizer.h>
#include <functional>
#include <map>

namespace packaging {
namespace {

// In pixels. The smaller a picture is, the more each of them counts: small ones get fine blocks, tiny ones are not
// compressed.
constexpr int SMALL_PICTURE = 512 * 512;
constexpr int TINY_PICTURE = 128 * 128;
constexpr int FINE_BLOCK = 4;

void optimize(Surface& surface) {
    std::vector<uint32_t> corners = surface.triangles();
    std::vector<uint32_t>& coarse = surface.coarse;
    size_t fine = corners.size(), size = surface.format.size(), before = surface.vertex_count();
    // Both sets of triangles share one list of vertices and are renumbered together: 300 fine
    // indices and 60 coarse ones make 360, and `fine` marks where to part them again.
    corners.insert(corners.end(), coarse.begin(), coarse.end());

    std::vector<uint32_t> remap(before);
    size_t count = meshopt_generateVertexRemap(remap.data(), corners.data(), corners.size(), surface.vertices.data(),
                                               before, size);
    std::vector<std::byte> vertices(count * size);
    meshopt_remapVertexBuffer(vertices.data(), surface.vertices.data(), before, size, remap.data());
    meshopt_remapIndexBuffer(corners.data(), corners.data(), corners.size(), remap.data());

    // Each set is ordered by itself, so that no coarse triangle ends up among the fine ones.
    meshopt_optimizeVertexCache(corners.data(), corners.data(), fine, count);
    meshopt_optimizeVertexCache(corners.data() + fine, corners.data() + fine, coarse.size(), count);
    // In the order in which they are first used, what is needed from far away before all else; those that nobody uses
    // go.
    std::vector<uint32_t> order(count), far_first(corners.begin() + std::ptrdiff_t(fine), corners.end());
    far_first.insert(far_first.end(), corners.begin(), corners.begin() + std::ptrdiff_t(fine));
    size_t used = meshopt_optimizeVertexFetchRemap(order.data(), far_first.data(), far_first.size(), count);
    meshopt_remapVertexBuffer(vertices.data(), std::vector(vertices).data(), count, size, order.data());
    meshopt_remapIndexBuffer(corners.data(), corners.data(), corners.size(), order.data());
    vertices.resize(used * size);
    coarse.assign(corners.begin() + std::ptrdiff_t(fine), corners.end());
    corners.resize(fine);
    surface.vertices = std::move(vertices);
    surface.indices = std::move(corners);
    surface.primitive = Primitive::TRIANGLES;
}

// Places with their colours as a relief on them: what is flat but painted keeps the corners that its picture needs. All
// vertices of one place stay together.
std::vector<Vec3> painted_relief(const MeshArrays& arrays) {
    constexpr float PAINT = 2.2f, LIGHT = 1.5f;
    struct Corner {
        Vec3 normal;
        float height = 0, count = 0;
    };
    std::map<std::array<float, 3>, Corner> corners;
    auto corner = [&](size_t i) -> Corner& {
        Vec3 at = arrays.positions[i];
        return corners[{at.x, at.y, at.z}];
    };
    for (size_t i = 0; i < arrays.positions.size(); ++i) {
        Corner& here = corner(i);
        here.normal += arrays.normals.empty() ? Vec3{0, 1, 0} : arrays.normals[i];
        // Texture places (0.5, 0.5) lift a corner by 2.2 * (0.5 + 0.8) = 2.86. The factor 1.6
        // keeps (1, 0) and (0, 1) apart, at 2.2 and 3.52.
        here.height += arrays.uv.empty() ? 0 : PAINT * (arrays.uv[i].x + 1.6f * arrays.uv[i].y);
        here.height += arrays.uv2.empty() ? 0 : LIGHT * (arrays.uv2[i].x + arrays.uv2[i].y);
        ++here.count;
    }
    std::vector<Vec3> relief = arrays.positions;
    for (size_t i = 0; i < relief.size(); ++i) {
        const Corner& here = corner(i);
        // The mean height moves all vertices of one place alike: 0 and 2.2 on the two sides of a
        // seam both become 1.1, and no gap opens.
        relief[i] += normalized(here.normal) * (here.height / here.count);
    }
    return relief;
}

std::vector<uint32_t> simplified(const Surface& surface, float error, uint32_t options) {
    std::vector<Vec3> relief = painted_relief(surface.arrays());
    const std::vector<uint32_t>& corners = surface.indices;
    std::vector<uint32_t> simpler(corners.size());
    // meshoptimizer takes the error as a share of the extent of the mesh: 0.5 units at an extent
    // of 100 are 0.005. The goal of 0 indices leaves the error as the only limit. The result fits
    // the vertices of the surface, as the relief has the same numbering.
    float scale = meshopt_simplifyScale(&relief[0].x, relief.size(), sizeof(Vec3));
    simpler.resize(meshopt_simplify(simpler.data(), corners.data(), corners.size(), &relief[0].x, relief.size(),
                                    sizeof(Vec3), 0, error / scale, options, nullptr));
    return simpler;
}

// Without the ground of maps, whose pictures don't lie on its corners.
void change_surfaces(ModelParts& parts, const std::function<void(Surface& surface)>& change) {
    for (ModelMesh& mesh : parts.meshes) {
        for (size_t i = 0; i < mesh.mesh->surfaces().size(); ++i) {
            int material = mesh.materials[i];
            // Surfaces without a material have a negative number and are changed too; this test
            // comes first, before the number serves as an index.
            if (material < 0 || parts.materials[size_t(material)].look.family != velkor::MAP_FAMILY) {
                Surface surface = mesh.mesh->surface(i);
                optimize(surface);
                change(surface);
                mesh.mesh->replace(i, std::move(surface));
            }
        }
    }
}

}  // namespace

void simplify_meshes(ModelParts& parts, float error) {
    change_surfaces(parts, [=](Surface& surface) { surface.indices = simplified(surface, error, 0); });
}

void add_coarse_meshes(ModelParts& parts, float error, bool locked) {
    uint32_t options = locked ? meshopt_SimplifyLockBorder : 0;
    change_surfaces(parts, [=](Surface& surface) { surface.coarse = simplified(surface, error, options); });
}

// This takes the ground of maps too, since it changes only the order of triangles and the
// numbering of vertices, not the shape.
void optimize_meshes(ModelParts& parts) {
    for (ModelMesh& mesh : parts.meshes) {
        for (size_t i = 0; i < mesh.mesh->surfaces().size(); ++i) {
            Surface surface = mesh.mesh->surface(i);
            optimize(surface);
            mesh.mesh->replace(i, std::move(surface));
        }
    }
}

void drop_unused_pictures(ModelParts& parts) {
    std::vector<int> numbers(parts.pictures.size(), -1);
    std::vector<ModelPicture> used;
    for (ModelMaterial& material : parts.materials) {
        for (auto& [name, texture] : material.textures) {
            int& number = numbers[size_t(texture.picture)];
            // Numbers follow the first use: textures with the pictures 4, 2, 4 get 0, 1, 0, and
            // the new list holds 4 and 2.
            if (number < 0) {
                number = int(used.size());
                used.push_back(parts.pictures[size_t(texture.picture)]);
            }
            texture.picture = number;
        }
    }
    parts.pictures = std::move(used);
}

AstcOptions packing_of(const ModelParts& parts, int picture) {
    AstcOptions options{.surface = false, .mipmaps = false};
    for (const ModelMaterial& material : parts.materials) {
        for (const auto& [name, texture] : material.textures) {
            if (texture.picture != picture) {
                continue;
            }
            const TextureOptions& use = texture.options;
            // One use is enough: a picture that two materials share gets mipmaps if either of them
            // asks for these.
            options.surface |= use.use == TextureUse::SURFACE;
            options.mipmaps |= use.filter == Filter::MIPMAPS || use.filter == Filter::ANISOTROPIC;
            if (name == "lm") {
                options.block = FINE_BLOCK;  // brightened later, and so would be its flaws
            }
        }
    }
    return options;
}

std::string compressed(const std::string& bytes, AstcOptions options) {
    // What is packed already or can't be decoded counts as 0 pixels and leaves with the tiny ones,
    // so `image` is set further down.
    std::optional<Image> image = is_astc(bytes) ? std::nullopt : decode_image(bytes);
    int pixels = image ? image->width * image->height : 0;
    if (pixels <= TINY_PICTURE) {
        return bytes;
    }
    // 512 x 512 pixels get fine blocks whatever the options say, 1024 x 1024 keep the block of the
    // options.
    options.block = pixels <= SMALL_PICTURE ? FINE_BLOCK : options.block;
    std::string packed = encode_astc(*image, options);
    // If encoding gives nothing, the picture stays as it was.
    return packed.empty() ? bytes : packed;
}

}  // namespace packaging
