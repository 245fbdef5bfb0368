#include "world/roofs.h"

#include "models/gfx.h"

#include <algorithm>

namespace velkor {
namespace {

constexpr float FOOT = 9, SLICE = 8;  // what stays hides nobody

}  // namespace

Roofs::House::House(MeshNode& house) : node(&house) {
    const Mesh& mesh = *house.mesh();
    slices.resize(size_t(std::max(0.f, (mesh.box().high.y - FOOT) / SLICE)) + 1);
    for (const Surface& surface : mesh.surfaces()) {
        std::vector<uint32_t> corners = surface.triangles();
        for (size_t i = 0; i + 2 < corners.size(); i += 3) {
            Box triangle;
            for (size_t k = i; k < i + 3; ++k) {
                triangle.add(surface.position(corners[k]));
            }
            for (size_t slice = 0; slice < slices.size(); ++slice) {
                float low = FOOT + float(slice) * SLICE;
                Box part = triangle;
                part.low.y = std::max(part.low.y, low);
                part.high.y = std::min(part.high.y, low + SLICE);
                if (part.low.y < part.high.y) {
                    slices[slice].add(part);
                }
            }
        }
    }
}

void Roofs::watch(const std::vector<Ref<MeshNode>>& houses) {
    _houses.clear();
    for (const Ref<MeshNode>& house : houses) {
        _houses.emplace_back(*house);
    }
}

bool Roofs::House::hides(Vec3 eye, Vec3 place) const {
    Placement to_house = node->global().inverse();
    Vec3 from = to_house * eye, along = to_house * place - from;
    return std::ranges::any_of(slices, [&](const Box& slice) {
        float at = slice.empty() ? -1 : slice.hit(from, along);
        return at >= 0 && at < 1;
    });
}

// Where somebody is, and the ground around him where somebody else may come.
std::vector<Vec3> Roofs::wanted_places() const {
    constexpr float HEAD = 17, AROUND = 24;
    const Placement& view = _camera.cam.global();
    Vec3 right = view.x * AROUND, nearer = normalized(Vec3{view.z.x, 0, view.z.z}) * AROUND;
    std::vector<Vec3> places;
    for (const Actor* actor : {_actors.player.get(), _targeting.target.get()}) {
        if (actor) {
            Vec3 feet = actor->position();
            for (Vec3 off : {Vec3{0, HEAD, 0}, Vec3{}, right, -right, nearer}) {
                places.push_back(feet + off);
            }
        }
    }
    return places;
}

void Roofs::tick(double seconds) {
    constexpr float PER_SECOND = 4;
    std::vector<Vec3> places = wanted_places();
    Vec3 eye = _camera.cam.global().origin;
    for (House& house : _houses) {
        bool in_the_way = std::ranges::any_of(places, [&](Vec3 place) { return house.hides(eye, place); });
        float step = float(seconds) * PER_SECOND;
        float left = std::clamp(house.left + (in_the_way ? -step : step), 0.f, 1.f);
        if (left != house.left) {
            house.left = left;
            Gfx::lift_off(*house.node, left);
        }
    }
}

}  // namespace velkor
