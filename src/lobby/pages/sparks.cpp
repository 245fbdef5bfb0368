/*
 * Lets glowing sparks and petals drift upwards across the control. They live in a room 390 units
 * high and as wide as the control's proportions ask, so their speed doesn't depend on its size;
 * only draw() scales them. update() fills up the list, moves each spark and replaces those that
 * have left the room.
 */
#include "lobby/pages/sparks.h"

#include "engine/render/image.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace velkor {
namespace {

constexpr float HEIGHT = 390;
constexpr float LONGEST_STEP = 0.05f;

constexpr std::array COLORS{"#ffc861"_color, "#ffe2a0"_color, "#ff9a5a"_color,
                            "#f07a4e"_color, "#ffd0c0"_color, "#fff0c6"_color};

// Bright in the middle, nothing at the edge.
const TexturePtr& glow_picture() {
    // Made at the first use and then shared by all sparks, which tint it.
    static const TexturePtr PICTURE = [] {
        constexpr int SIDE = 64;
        Image image(SIDE, SIDE);
        for (int y = 0; y < SIDE; ++y) {
            for (int x = 0; x < SIDE; ++x) {
                Vec2 off{(float(x) + 0.5f) / SIDE * 2 - 1, (float(y) + 0.5f) / SIDE * 2 - 1};
                float light = std::max(0.f, 1 - length(off));
                // The cube makes the glow fall off quickly: halfway out it is 0.125. Within 0.28
                // of the middle 0.35 is added for a bright core.
                image.set(x, y, {1, 1, 1, light * light * light + (light > 0.72f ? 0.35f : 0)});
            }
        }
        return make_texture(std::move(image));
    }();
    return PICTURE;
}

}  // namespace

RisingSparks::RisingSparks() {
    set_pointer_mode(PointerMode::IGNORE);
    set_updating(true);
}

RisingSparks::Spark RisingSparks::new_spark(Vec2 room) const {
    // Starts 4 to 60 units below the lower edge, so sparks replaced together don't come up in one
    // line.
    return {.at = {float(random_real(0, room.x)), room.y + float(random_real(4, 60))},
            .depth = float(random_real(0, 1)),
            .phase = float(random_real(0, 10)),
            .color = COLORS[size_t(random_integer(0, COLORS.size() - 1))],
            .petal = random_real(0, 1) < 0.2};
}

void RisingSparks::update(double seconds) {
    if (size().x < 10 || !visible_in_tree()) {
        return;
    }
    // After a stall the sparks go on by 0.05 seconds at most instead of jumping.
    auto step = std::min(float(seconds), LONGEST_STEP);
    _time += step;
    Vec2 room{size().x / size().y * HEIGHT, HEIGHT};
    // A room 1560 wide gives 55 sparks; one 780 wide would give 27 and is raised to 36. The list
    // only grows, also when the room gets narrower.
    auto wanted = size_t(std::clamp(room.x * room.y / 11000, 36.f, 110.f));
    while (_sparks.size() < wanted) {
        Spark spark = new_spark(room);
        // Spread over the whole height, or the page would begin empty while the first sparks climb
        // in.
        spark.at.y = float(random_real(0, room.y));
        _sparks.push_back(spark);
    }
    for (Spark& spark : _sparks) {
        // Depth ties things together: sparks with more of it are faster here, and larger and
        // brighter in draw_spark().
        float speed = mix(7, 24, spark.depth);
        spark.at.y -= speed * step;
        spark.at.x += std::sin(_time * 0.7f + spark.phase) * speed * 0.5f * step;
        if (spark.at.y < -12 || spark.at.x < -12 || spark.at.x > room.x + 12) {
            spark = new_spark(room);
        }
    }
    redraw();
}

void RisingSparks::draw(Canvas& canvas) {
    canvas.set_additive(true);
    for (const Spark& spark : _sparks) {
        draw_spark(canvas, spark, size().y / HEIGHT);
    }
}

void RisingSparks::draw_spark(Canvas& canvas, const Spark& spark, float scale) const {
    float twinkle = 0.55f + 0.45f * std::sin(_time * 2.1f + spark.phase * 3);
    // Fades in over the lowest 60 units: nothing at 390, half at 360, full from 330 upwards.
    float rising = std::clamp((HEIGHT - spark.at.y) / 60, 0.f, 1.f);
    Color color = spark.color.faded(twinkle * rising * mix(0.4f, 0.95f, spark.depth));
    // Squaring the depth keeps many sparks small: a depth of 0.5 gives a radius of 2.45, not 3.3.
    float radius = mix(1.6f, 5, spark.depth * spark.depth) * scale;
    if (!spark.petal) {
        canvas.picture({glow_picture()}, Rect{spark.at.x * scale, spark.at.y * scale, 0, 0}.grown(radius), color);
        return;
    }
    // A petal turns over and over.
    float tumble = 0.35f + 0.65f * std::abs(std::sin(_time * 1.3f + spark.phase * 2));
    // The rectangle below lies around the origin, so moving there and then turning spins the petal
    // about its own middle.
    canvas.push(Placement2::moved(spark.at * scale) * Placement2::turned(_time * 0.6f + spark.phase));
    canvas.picture({glow_picture()}, {-radius * 1.5f, -radius * tumble, radius * 3, radius * 2 * tumble}, color);
    canvas.pop();
}

}  // namespace velkor
