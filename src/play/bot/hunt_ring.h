// Where the bot hunts: a golden ring on the ground around the place where it began. While the player sets how far that
// reaches, the ring lies around him.
//
//     if (std::optional<HuntArea> area = game.part<HuntRing>().area()) ...
#pragma once

#include "core/game_host.h"
#include "engine/base/event.h"
#include "engine/base/flow.h"
#include "engine/base/ref.h"
#include "engine/scene/mesh_node.h"

#include <optional>

namespace velkor {

class World;

struct HuntArea {
    Vec3 middle;
    float radius;
};

class HuntRing {
public:
    explicit HuntRing(GameHost& game);

    // None while the bot rests, and on other maps.
    std::optional<HuntArea> area() const;

private:
    Task<> keep_up();
    void show(World& world, const HuntArea& area);

    GameHost& _game;
    Ref<MeshNode> _ring;  // of the present world
    std::array<int, 3> _built{};
    Life _life;
};

}  // namespace velkor
