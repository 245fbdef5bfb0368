// Somebody in the village, and the one whom he fights in a war of clubs.
#pragma once

#include "player.h"
#include "world/actors.h"
#include "world/combat.h"
#include "world/targeting.h"
#include "world/world.h"

#include <functional>
#include <string>

namespace velkor {

struct Rivals : Player {
    explicit Rivals(std::string name_of_rival) : _name(std::move(name_of_rival)) {
        stand_in_village({50, 0, -30});
        character()["level"] = 30;
    }

    static Task<> until(std::function<bool()> done, double patience = 60) {
        for (double end = now() + patience; !done() && now() < end; co_await next_frame()) {
        }
        EXPECT_TRUE(done()) << Hand::screen_text();
    }
    Ref<Actor> rival() const {
        for (Actor* actor : world().actors.pcs.all()) {
            if (text(actor->info, "name") == _name) {
                return actor;
            }
        }
        return {};
    }
    // Goes on when he is out of reach, or away for a while.
    Task<> strike_until(std::function<bool()> done) {
        world().targeting.pk_on = true;
        for (double end = now() + 120; !done() && now() < end; co_await seconds(0.3)) {
            if (Ref<Actor> foe = rival(); foe && !world().targeting.auto_attack) {
                world().targeting.set_target(foe.get());
                world().combat.start_attack();
            }
        }
        EXPECT_TRUE(done()) << Hand::screen_text();
    }

private:
    std::string _name;
};

}  // namespace velkor
