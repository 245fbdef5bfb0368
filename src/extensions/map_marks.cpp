// What the maps mark besides those who are there: where the bot hunts, and who has quests for the player.
#include "app_core/current_world.h"
#include "app_core/own_character.h"
#include "extensions/bot/hunt_ring.h"
#include "extensions/guide/givers.h"
#include "hud/phone.h"
#include "world/world.h"

namespace velkor {
namespace {

class MapMarks {
public:
    explicit MapMarks(GameHost& game) : _game(game) { _life.start(keep_up()); }

private:
    Task<> keep_up() {
        constexpr double PAUSE = 0.5;
        while (true) {
            co_await seconds(PAUSE);
            if (const World* world = _game.now.shown()) {
                _game.phone->minimap.set_marks(marks(*world));
            }
        }
    }

    std::vector<MapMark> marks(const World& world) {
        std::vector<MapMark> all;
        if (std::optional<HuntArea> area = _game.part<HuntRing>().area()) {
            all.push_back({.place = area->middle, .radius = area->radius});
        }
        if (!world.tables.move_ok) {
            return all;
        }
        for (const Giver& giver : _game.part<Givers>().on_map(Id::from(at(_game.own_character.me, "map")))) {
            all.push_back({.place = {giver.place.x, 0, -giver.place.y},
                           .color = giver.color(),
                           .ring = true,
                           .glyph = std::string(giver.sign())});
        }
        return all;
    }

    GameHost& _game;
    Life _life;
};

const GamePart<MapMarks> MADE;

}  // namespace
}  // namespace velkor
