#include "hud/map_marks.h"

#include "core/current_world.h"
#include "engine/base/event.h"
#include "engine/base/flow.h"
#include "engine/base/timers.h"
#include "hud/phone.h"

namespace velkor {
namespace {

class Marker {
public:
    explicit Marker(GameHost& game) { _life.start(keep_up(game)); }

private:
    static Task<> keep_up(GameHost& game) {
        constexpr double PAUSE = 0.5;
        while (true) {
            co_await seconds(PAUSE);
            if (game.now.shown()) {
                game.phone->minimap.set_marks(marks(game));
            }
        }
    }

    static std::vector<MapMark> marks(GameHost& game) {
        std::vector<MapMark> all;
        for (const MapMarks* some : MapMarks::all()) {
            std::ranges::move(some->find(game), std::back_inserter(all));
        }
        return all;
    }

    Life _life;
};

const GamePart<Marker> MADE;

}  // namespace
}  // namespace velkor
