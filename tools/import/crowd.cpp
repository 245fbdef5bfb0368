#include "import/crowd.h"

#include "import/packing.h"

#include <meshoptimizer.h>
#include <map>

namespace packaging {
namespace {

std::optional<Image> base_picture(const ModelParts& parts, int material) {
    if (material >= 0) {
        for (const auto& [name, texture] : parts.materials[size_t(material)].textures) {
            if (name == "base_texture") {
                return decode_image(*parts.pictures[size_t(texture.picture)].bytes);
            }
        }
    }
    return std::nullopt;
}

Color color_at(const Image& image, Vec2 uv) {
    auto pixel = [](float at, int size) { return std::clamp(int(at * float(size)), 0, size - 1); };
    const uint8_t* p = image.at(pixel(uv.x, image.width), pixel(uv.y, image.height));
    return {float(p[0]) / 255, float(p[1]) / 255, float(p[2]) / 255};
}

class CrowdShape {
public:
    CrowdShape(const MeshArrays& from, const std::optional<Image>& picture) {
        std::vector<uint32_t> numbers;
        numbers.reserve(from.positions.size());
        for (size_t i = 0; i < from.positions.size(); ++i) {
            numbers.push_back(add_vertex(from, i, picture ? color_at(*picture, from.uv[i]) : Color()));
        }
        for (uint32_t corner : from.indices) {
            _arrays.indices.push_back(numbers[corner]);
        }
    }

    Surface surface(float error) const {
        std::vector<Vec3> relief = painted_relief(error);
        Surface shape(_arrays, nullptr);
        shape.indices = simplified(relief, 0.3f, 0.4f * error);
        shape.coarse = simplified(relief, 0.12f, error);
        return shape;
    }

private:
    // Stops at a share of the triangles, because a face needs its eyes, and at an error, because hair needs its shape.
    std::vector<uint32_t> simplified(const std::vector<Vec3>& relief, float share, float error) const {
        const std::vector<uint32_t>& corners = _arrays.indices;
        std::vector<uint32_t> simpler(corners.size());
        float scale = meshopt_simplifyScale(&relief[0].x, relief.size(), sizeof(Vec3));
        simpler.resize(meshopt_simplify(simpler.data(), corners.data(), corners.size(), &relief[0].x, relief.size(),
                                        sizeof(Vec3), size_t(share * float(corners.size())), error / scale, 0,
                                        nullptr));
        return simpler;
    }

    struct Place {
        Vec3 normal;
        std::vector<uint32_t> vertices;
    };

    // Those of one place become the same where their colours are alike.
    uint32_t add_vertex(const MeshArrays& from, size_t i, Color color) {
        constexpr float ALIKE = 0.3f;
        Vec3 at = from.positions[i];
        Place& place = _places[{at.x, at.y, at.z}];
        place.normal += from.normals[i];
        for (uint32_t known : place.vertices) {
            Color c = _arrays.colors[known];
            if (std::abs(c.r - color.r) + std::abs(c.g - color.g) + std::abs(c.b - color.b) < ALIKE) {
                return known;
            }
        }
        place.vertices.push_back(uint32_t(_arrays.positions.size()));
        _arrays.positions.push_back(at);
        _arrays.colors.push_back(color);
        _arrays.weights.push_back(from.weights[i]);
        return place.vertices.back();
    }

    // Light colours stand out by so much, so that corners between two colours count as corners. All vertices of one
    // place stay together.
    std::vector<Vec3> painted_relief(float height) const {
        auto light = [](Color c) { return c.r + c.g + c.b / 2; };
        float usual = 0;
        for (Color color : _arrays.colors) {
            usual += light(color) / float(_arrays.colors.size());
        }
        std::vector<Vec3> relief = _arrays.positions;
        for (const auto& [at, place] : _places) {
            float here = 0;
            for (uint32_t vertex : place.vertices) {
                here += light(_arrays.colors[vertex]) / float(place.vertices.size());
            }
            for (uint32_t vertex : place.vertices) {
                relief[vertex] += normalized(place.normal) * ((here - usual) * height);
            }
        }
        return relief;
    }

    MeshArrays _arrays;
    std::map<std::array<float, 3>, Place> _places;
};

}  // namespace

void add_crowd_shapes(ModelParts& figure, float error) {
    for (ModelMesh& mesh : figure.meshes) {
        size_t count = mesh.mesh->skin ? mesh.mesh->surfaces().size() : 0;
        for (size_t i = 0; i < count; ++i) {
            MeshArrays arrays = mesh.mesh->surface(i).arrays();
            if (arrays.indices.empty() || arrays.weights.empty() || arrays.normals.empty()) {
                continue;
            }
            std::optional<Image> picture = arrays.uv.empty() ? std::nullopt : base_picture(figure, mesh.materials[i]);
            Surface shape = CrowdShape(arrays, picture).surface(error);
            if (!shape.coarse.empty()) {
                mesh.mesh->add(std::move(shape));
                mesh.materials.push_back(mesh.materials[i]);
            }
        }
    }
}

}  // namespace packaging
