// A sign over the heads of those with whom a word settles a step of a quest now.
#include "core/current_world.h"
#include "core/quests.h"
#include "models/effects/fx_space.h"
#include "play/guide/givers.h"
#include "world/actors.h"
#include "world/world.h"

namespace velkor {
namespace {

class QuestSigns {
public:
    explicit QuestSigns(GameHost& game) : _game(game) { _life.start(keep_up()); }

private:
    // On a villager.
    struct Waits {
        Ref<FxInst> effect;
    };

    Task<> keep_up() {
        constexpr double PAUSE = 1.5;
        while (true) {
            co_await seconds(PAUSE);
            if (World* world = _game.now.shown()) {
                show(*world);
            }
        }
    }

    void show(World& world) {
        constexpr int FAR = 3;
        for (Actor* crow : world.actors.crows.all()) {
            if (crow->kind != Actor::NPC) {
                continue;
            }
            bool waits = !_game.quests.q_prog.empty() && !crow->dead && crow->lod < FAR &&
                         can_report(_game, Id::from_key(crow->cid));
            auto& sign = crow->attached<Waits>();
            if (!waits) {
                world.wfx.fx.stop(std::exchange(sign.effect, {}));
            } else if (!sign.effect) {
                sign.effect = play_over(world, *crow);
            }
        }
    }

    static Ref<FxInst> play_over(World& world, Actor& villager) {
        constexpr float ABOVE_HEAD = 8;  // and above the name
        auto place = [actor = Ref<Actor>(&villager)]() -> std::optional<Vec3> {
            if (!actor || actor->dead) {
                return std::nullopt;
            }
            return g2w(actor->position() + Vec3{0, actor->height + ABOVE_HEAD, 0});
        };
        return world.wfx.play("clearquest.egp", {.pos = place, .loop = true});
    }

    GameHost& _game;
    Life _life;
};

const GamePart<QuestSigns> MADE;

}  // namespace
}  // namespace velkor
