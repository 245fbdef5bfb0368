// What lights up above the own character when something went well: a new level, a quest begun or done, a skill.
#include "core/current_world.h"
#include "core/game_host.h"
#include "engine/net/dispatcher.h"
#include "world/actors.h"
#include "world/world.h"

namespace velkor {
namespace {

class GoodNews {
public:
    explicit GoodNews(GameHost& game) : _now(game.now) {
        game.dispatcher.watch(_life, "levelup", [this](const Value&) {
            World* world = _now.shown();
            if (world && world->actors.player) {
                world->wfx.level_up(*world->actors.player);
            }
        });
        game.dispatcher.watch(_life, "questStartFb", [this](const Value& m) {
            constexpr int STARTED = 0;
            integer(m, "fb", 1) == STARTED ? show("quest_in.egp", ABOVE_HEAD) : void();
        });
        game.dispatcher.watch(_life, "questComplete", [this](const Value& m) {
            constexpr int DONE = 1;
            integer(m, "fb") == DONE ? show("quest_solv.egp", ABOVE_HEAD) : void();
        });
        game.dispatcher.watch(_life, "skillupFb", [this](const Value& m) {
            constexpr int DONE = 0;
            bool improved = integer(m, "check", -1) == DONE && at(m, "id").is_array();
            improved ? show("skill_up.egp", {}, 3) : void();
        });
        game.dispatcher.watch(_life, "invFb", [this](const Value& m) {
            constexpr int DONE = 0;
            bool learned = text(m, "kind") == "skill" && integer(m, "fb", -1) == DONE;
            learned ? show("skill_learn.egp", {}, 3) : void();
        });
    }

private:
    static constexpr Vec3 ABOVE_HEAD{0, 22, 0};

    void show(std::string_view effect, Vec3 above_feet, double lasts = 4) const {
        World* world = _now.shown();
        if (world && world->actors.player) {
            world->wfx.play(effect, {.pos = g2w(world->actors.player->position() + above_feet)}, lasts);
        }
    }

    const CurrentWorld& _now;
    Life _life;
};

const GamePart<GoodNews> GOOD_NEWS;

}  // namespace
}  // namespace velkor
