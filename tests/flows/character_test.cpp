#include "core/bag.h"
#include "core/own_character.h"
#include "engine/ui/scroll.h"
#include "hud/hud_actions.h"
#include "models/turntable.h"
#include "player.h"
#include "windows/item_actions.h"
#include "windows/win_layer.h"
#include "world/actors.h"

namespace velkor {
namespace {

struct CharacterFlowTest : Player {
    static constexpr Id SHIRT{51, 4};

    static Turntable& figure() { return *Ui::main().root().all<Turntable>().front(); }
    static float turned() { return figure().all<Node3D>()[1]->global().x.z; }

    template <class Condition>
    static Task<> until(Condition is_so) {
        for (double end = now() + 10; !is_so() && now() < end; co_await next_frame()) {
        }
        EXPECT_TRUE(is_so());
    }
};

TEST_F(CharacterFlowTest, the_figure_turns_with_the_finger_and_wears_what_was_put_on) {
    play([](CharacterFlowTest& t) -> Task<> {
        co_await t.enter();
        t.app->hud_actions.act("char", nullptr);
        co_await frames(2);
        auto shirt_on = [&t] { return t.app->own_character.worn()[Slot::TOP] == SHIRT; };
        EXPECT_TRUE(shirt_on());
        Node* dressed = t.app->now.world->actors.player->model.get();

        float before = turned();
        co_await t.hand.drag("figure", {60, 90}, 0.5);
        EXPECT_GT(std::abs(turned() - before), 0.2f);
        for (ScrollArea* area : Ui::main().root().all<ScrollArea>()) {
            EXPECT_EQ(area->offset().y, 0) << area->name;
        }

        float now_turned = turned();
        co_await t.hand.press("slot 1");
        co_await t.hand.press("ถอด");
        co_await until([&t, dressed] { return t.app->now.world->actors.player->model.get() != dressed; });
        co_await frames(2);
        EXPECT_FALSE(shirt_on());
        EXPECT_FLOAT_EQ(turned(), now_turned);
        std::optional<BagCell> cell = t.app->bag.find(SHIRT);
        EXPECT_TRUE(cell);
        use_item(*t.app, BagSpot(t.app->bag, cell.value_or(BagCell())));
        co_await until(shirt_on);
    }(*this));
}

TEST_F(CharacterFlowTest, what_was_learned_lights_up) {
    play([](CharacterFlowTest& t) -> Task<> {
        co_await t.enter();
        t.app->dispatcher.take({{"t", "skillupFb"}, {"check", 0}, {"id", {1, 3}}, {"lv", 1}});
        t.app->dispatcher.take({{"t", "invFb"}, {"kind", "skill"}, {"fb", 0}, {"skill", {1, 3}}});
        co_await frames(2);
        std::vector<std::string> playing = t.world().wfx.fx.names();
        EXPECT_EQ(std::ranges::count(playing, "skill_up"), 1);
        EXPECT_EQ(std::ranges::count(playing, "skill_learn"), 1);
    }(*this));
}

}  // namespace
}  // namespace velkor
