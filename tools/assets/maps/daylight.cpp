#include "assets/maps/daylight.h"

#include "assets/kit/painting.h"
#include "import/parallel.h"

#include <map>
#include <tuple>

namespace maps {
namespace {

constexpr float FULL_LIGHT = 4.59f;   // as much as white in a picture of light
constexpr float AROUND = 45;          // how far things hide the sky from each other
constexpr float TALLEST = 160;        // nothing throws longer shadows
constexpr float SOFT = 0.07f;         // how much the sun's rays differ
constexpr float FROM_GROUND = 0.62f;  // what the ground throws back
constexpr int GRADIENT = 64;
constexpr int GLOWING = 8;  // lines of it below that are for what shines by itself

Color scaled_light(Color light) {
    auto channel = [](float value) { return to_srgb(std::clamp(value / FULL_LIGHT, 0.f, 1.f)); };
    return {channel(light.r), channel(light.g), channel(light.b)};
}

// Where the colour of so much light stands.
Vec2 in_gradient(Arriving light) {
    Vec2 place{std::clamp(light.sun, 0.f, 1.f), std::clamp(light.sky, 0.f, 1.f)};
    place = place * (GRADIENT - 1) + Vec2{0.5f, 0.5f};
    return {place.x / GRADIENT, place.y / (GRADIENT + GLOWING)};
}

}  // namespace

Color Mood::light(float sun_share, float sky_share) const {
    float at = std::clamp(sky_share, 0.f, 1.f) * float(shade.size() - 1);
    size_t low = std::min(size_t(at), shade.size() - 2);
    Color from_sky = mix(shade[low], shade[low + 1], at - float(low));
    return {from_sky.r + sun.r * sun_share, from_sky.g + sun.g * sun_share, from_sky.b + sun.b * sun_share};
}

Daylight::Daylight(const Land& land, const Shape& things, const Mood& mood, std::vector<Lamp> lamps)
    : _land(land), _things(things), _mood(mood), _lamps(std::move(lamps)) {
    for (Vec3 way : sky_directions(mood.to_sun, 16)) {
        _sun_ways.push_back(normalized(normalized(mood.to_sun) + way * SOFT));
    }
}

float Daylight::sun(Vec3 place, Vec3 normal, int rays) const {
    float facing = std::max(0.f, dot(normal, normalized(_mood.to_sun)));
    int arrives = 0;
    for (int i = 0; i < rays && facing > 0; ++i) {
        arrives += !_things.blocked(place, _sun_ways[size_t(i * 16 / rays)], TALLEST);
    }
    return _mood.direct * facing * float(arrives) / float(rays);
}

float Daylight::lamps(Vec3 place, Vec3 normal, bool cold) const {
    float sum = 0;
    for (const Lamp& lamp : _lamps) {
        Vec3 way = lamp.at - place;
        if (float far = dot(way, way); lamp.cold == cold && far < lamp.reach * lamp.reach) {
            far = std::max(std::sqrt(far), 0.1f);
            float fade = 1 - far / lamp.reach;
            sum += lamp.strength * fade * fade * (0.4f + 0.6f * std::max(0.f, dot(normal, way / far)));
        }
    }
    return sum;
}

float Daylight::sky(Vec3 place, Vec3 normal, int rays) const {
    float sum = 0;
    float above = place.y - _land.height({place.x, place.z});
    for (Vec3 way : sky_directions(normal, rays)) {
        float far = _things.hit(place, way, AROUND).far;
        float seen = far < 0 ? 1 : 0.75f * far / AROUND;
        float ground = way.y < -0.01f ? std::max(above, 0.f) / -way.y : 1e9f;
        if (ground < AROUND * 4 && (far < 0 || ground < far)) {
            seen = FROM_GROUND * (0.55f + 0.45f * std::min(ground / 25, 1.f));
        }
        sum += seen;
    }
    return sum / float(rays);
}

Arriving Daylight::at(Vec3 place, Vec3 normal) const {
    place += normal * 0.3f;
    return {sun(place, normal, 8) + lamps(place, normal, false), sky(place, normal, 40)};
}

void Daylight::fall_on(Shape& shape) const {
    struct Sum {
        Vec3 at, normal;
        int count = 0;
        Arriving light;
    };
    // Corners that are smooth with each other get the same light. It is measured a bit towards the middle of their
    // faces, because the points themselves often stick in something.
    std::map<std::tuple<int, int, int, int>, Sum> sums;
    std::vector<Sum*> list;
    std::vector<std::array<Sum*, 4>> corners(shape.faces.size());
    auto normals = shape.corner_normals();
    for (size_t f = 0; f < shape.faces.size(); ++f) {
        const Face& face = shape.faces[f];
        Vec3 middle = shape.middle(face);
        for (size_t i = 0; i < size_t(face.size()); ++i) {
            Vec3 n = normals[f][i] * 100;
            Sum& sum = sums[{face.point(int(i)), int(n.x), int(n.y), int(n.z)}];
            if (sum.count++ == 0) {
                list.push_back(&sum);
            }
            sum.at += mix(shape.points[size_t(face.point(int(i)))].at, middle, 0.12f);
            sum.normal = normals[f][i];
            corners[f][i] = &sum;
        }
    }
    constexpr size_t BATCH = 256;
    packaging::in_parallel((list.size() + BATCH - 1) / BATCH, [&](size_t batch) {
        for (size_t i = batch * BATCH; i < std::min(list.size(), (batch + 1) * BATCH); ++i) {
            list[i]->light = at(list[i]->at / float(list[i]->count), list[i]->normal);
        }
    });
    for (size_t f = 0; f < shape.faces.size(); ++f) {
        for (size_t i = 0; i < size_t(shape.faces[f].size()); ++i) {
            shape.faces[f].corners[i].uv2 = in_gradient(corners[f][i]->light);
        }
    }
}

void Daylight::brush(Shape& shape) const {
    auto normals = shape.corner_normals();
    for (size_t f = 0; f < shape.faces.size(); ++f) {
        for (size_t i = 0; i < size_t(shape.faces[f].size()); ++i) {
            Vec3 normal = normals[f][i];
            float tone = shape.points[size_t(shape.faces[f].corners[i].point)].tone;
            float sun = std::max(0.f, dot(normal, normalized(_mood.to_sun)));
            Arriving light{sun * smooth_step(0, 0.5f, tone), 0.45f + 0.35f * tone + 0.25f * normal.y};
            shape.faces[f].corners[i].uv2 = in_gradient(light);
        }
    }
}

void Daylight::shine(Shape& shape) {
    for (Face& face : shape.faces) {
        for (Corner& corner : face.corners) {
            corner.uv2 = {0.5f, 1 - GLOWING / 2.f / (GRADIENT + GLOWING)};
        }
    }
}

void Daylight::light_up(Shape& shape) {
    auto normals = shape.corner_normals();
    for (size_t f = 0; f < shape.faces.size(); ++f) {
        for (size_t i = 0; i < size_t(shape.faces[f].size()); ++i) {
            shape.faces[f].corners[i].uv2 = in_gradient({0.3f + 0.2f * normals[f][i].y, 0.75f});
        }
    }
}

Image Daylight::gradient() const {
    Image image(GRADIENT, GRADIENT + GLOWING);
    for (int y = 0; y < image.height; ++y) {
        for (int x = 0; x < GRADIENT; ++x) {
            float sun = float(x) / (GRADIENT - 1), sky = float(y) / (GRADIENT - 1);
            image.set(x, y, scaled_light(y < GRADIENT ? _mood.light(sun, sky) : GLOW));
        }
    }
    return image;
}

Image ground_picture(const Daylight& daylight, const Mood& mood, const Land& land, Vec2 middle, float width, int size,
                     const std::function<Cover(Vec2)>& cover) {
    // The sky changes slowly from place to place: a quarter of the pixels in each direction is enough.
    int coarse = size / 4;
    Painting open(coarse, coarse), bright(size, size);
    auto place = [&](float x, float y, int of) {
        return middle + (Vec2{x + 0.5f, y + 0.5f} / float(of) - Vec2{0.5f, 0.5f}) * width;
    };
    packaging::in_parallel(size_t(coarse), [&](size_t y) {
        for (int x = 0; x < coarse; ++x) {
            Vec2 at = place(float(x), float(y), coarse);
            float sky = daylight.sky(land.place(at, 0.7f), land.normal(at), 32);
            open.pixel(x, int(y)) = {sky, sky, sky};
        }
    });
    packaging::in_parallel(size_t(size), [&](size_t y) {
        for (int x = 0; x < size; ++x) {
            Vec2 at = place(float(x), float(y), size);
            Vec3 ground = land.place(at, 0.7f), normal = land.normal(at);
            float warm = daylight.sun(ground, normal, 4) + daylight.lamps(ground, normal, false);
            bright.pixel(x, int(y)) = {warm, daylight.lamps(ground, normal, true), 0};
        }
    });
    open.blur(1.f / float(coarse));
    bright.blur(0.8f / float(size));
    Image image(size, size);
    packaging::in_parallel(size_t(size), [&](size_t y) {
        for (int x = 0; x < size; ++x) {
            Vec2 share = Vec2{float(x) + 0.5f, float(y) + 0.5f} / float(size);
            Cover covered = cover(place(float(x), float(y), size));
            Color direct = bright.pixel(x, int(y)), light = mood.light(direct.r, open.at(share).r);
            light = {light.r + mood.cold.r * direct.g, light.g + mood.cold.g * direct.g,
                     light.b + mood.cold.b * direct.g};
            image.set(x, int(y), scaled_light(light * covered.tint).with_alpha(mix(0.15f, 0.85f, covered.path)));
        }
    });
    return image;
}

}  // namespace maps
