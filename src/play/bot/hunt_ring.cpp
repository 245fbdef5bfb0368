#include "play/bot/hunt_ring.h"

#include "core/current_world.h"
#include "hud/map_marks.h"
#include "play/bot/bot.h"
#include "play/bot/bot_window.h"
#include "windows/win_layer.h"
#include "world/actors.h"
#include "world/world.h"
#include "world/world_map.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace velkor {
namespace {

const GamePart<HuntRing> MADE;
const MapMarks AREA{[](GameHost& game) -> std::vector<MapMark> {
    std::optional<HuntArea> area = game.part<HuntRing>().area();
    return area ? std::vector<MapMark>{{.place = area->middle, .radius = area->radius}} : std::vector<MapMark>();
}};

const MaterialPtr& gold() {
    static const MaterialPtr GOLD = [] {
        auto material = std::make_shared<Material>();
        material->base_color = {1, 0.82f, 0.25f, 0.75f};
        material->vertex_colors = true;
        material->transparency = Transparency::BLEND;
        material->two_sided = true;
        material->lit = false;
        return material;
    }();
    return GOLD;
}

// It follows the ground, but doesn't climb what is much higher or lower than its middle.
float height_at(const WorldMap& map, Vec3 middle, Vec3 outer) {
    constexpr float FROM_ABOVE = 30, MOST = 60, ABOVE_GROUND = 0.6f;
    std::optional<float> ground = map.ground_y(outer.x, outer.z, middle.y + FROM_ABOVE);
    bool belongs = ground && std::abs(*ground - middle.y) < MOST;
    return (belongs ? *ground - middle.y : 0) + ABOVE_GROUND;
}

MeshPtr ring_shape(const WorldMap& map, const HuntArea& area) {
    constexpr float TURN = 2 * std::numbers::pi_v<float>;
    float half = std::max(1.2f, area.radius * 0.012f) / 2;
    int pieces = std::clamp(int(area.radius / 4), 48, 160);
    MeshArrays band{.primitive = Primitive::STRIP};
    for (int i = 0; i <= pieces; ++i) {
        float angle = TURN * float(i) / float(pieces);
        Vec3 way{std::cos(angle), 0, std::sin(angle)};
        Vec3 up{0, height_at(map, area.middle, area.middle + way * (area.radius + half)), 0};
        band.positions.push_back(way * (area.radius + half) + up);
        band.positions.push_back(way * (area.radius - half) + up);
        band.colors.push_back({1, 0.82f, 0.25f, 0.95f});
        band.colors.push_back({1, 0.9f, 0.45f, 0.55f});
    }
    return make_mesh(band, gold());
}

}  // namespace

HuntRing::HuntRing(GameHost& game) : _game(game) { _life.start(keep_up()); }

std::optional<HuntArea> HuntRing::area() const {
    const World* world = _game.now.shown();
    if (!world || !world->actors.player) {
        return std::nullopt;
    }
    const Bot& bot = _game.part<Bot>();
    if (bot.on() && bot.s.hunt && bot.anchor_map() == bot.map_key()) {
        return HuntArea{bot.anchor(), float(bot.s.radius)};
    }
    const auto& window = _game.part<BotWindow>();
    if (_game.winl.cur() == &window && window.bot_tab == "hunt") {
        return HuntArea{world->actors.player->position(), float(bot.s.radius)};
    }
    return std::nullopt;
}

Task<> HuntRing::keep_up() {
    constexpr double PAUSE = 0.5;
    while (true) {
        co_await seconds(PAUSE);
        std::optional<HuntArea> shown = area();
        if (shown) {
            show(*_game.now.shown(), *shown);
        }
        if (_ring) {
            _ring->set_visible(shown.has_value());
        }
    }
}

// Small steps don't make it anew.
void HuntRing::show(World& world, const HuntArea& area) {
    constexpr float STEP = 4;
    std::array<int, 3> wanted{int(std::lround(area.middle.x / STEP)), int(std::lround(area.middle.z / STEP)),
                              int(area.radius)};
    if (!_ring) {
        _ring = &world.add<MeshNode>(nullptr);
        _built = {};
    }
    if (std::exchange(_built, wanted) != wanted) {
        _ring->set_mesh(ring_shape(world.map, area));
        _ring->set_position(area.middle);
    }
}

}  // namespace velkor
