#include "import/packing.h"

#include "models/map_marks.h"

#include <meshoptimizer.h>

namespace packaging {
namespace {

// In pixels. The smaller a picture is, the more each of them counts: small ones get fine blocks, tiny ones are not
// compressed.
constexpr int SMALL_PICTURE = 512 * 512;
constexpr int TINY_PICTURE = 128 * 128;
constexpr int FINE_BLOCK = 4;

void optimize(Surface& surface) {
    std::vector<uint32_t> corners = surface.triangles();
    size_t size = surface.format.size();
    size_t before = surface.vertex_count();

    std::vector<uint32_t> remap(before);
    size_t count = meshopt_generateVertexRemap(remap.data(), corners.data(), corners.size(), surface.vertices.data(),
                                               before, size);
    std::vector<std::byte> vertices(count * size);
    meshopt_remapVertexBuffer(vertices.data(), surface.vertices.data(), before, size, remap.data());
    meshopt_remapIndexBuffer(corners.data(), corners.data(), corners.size(), remap.data());

    meshopt_optimizeVertexCache(corners.data(), corners.data(), corners.size(), count);
    meshopt_optimizeVertexFetch(vertices.data(), corners.data(), corners.size(), vertices.data(), count, size);
    surface.vertices = std::move(vertices);
    surface.indices = std::move(corners);
    surface.primitive = Primitive::TRIANGLES;
}

}  // namespace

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
    std::optional<Image> image = is_astc(bytes) ? std::nullopt : decode_image(bytes);
    int pixels = image ? image->width * image->height : 0;
    if (pixels <= TINY_PICTURE) {
        return bytes;
    }
    options.block = pixels <= SMALL_PICTURE ? FINE_BLOCK : options.block;
    std::string packed = encode_astc(*image, options);
    return packed.empty() ? bytes : packed;
}

}  // namespace packaging
