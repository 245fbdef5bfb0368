#include "engine/scene/stage.h"
#include "hud/phone.h"
#include "player.h"
#include "windows/win_layer.h"
#include "world/actors.h"

namespace velkor {
namespace {

struct MenuTest : Player {
    // A button of the HUD, no sooner than a player can who has just seen a window come or go.
    Task<> press(std::string action) {
        co_await seconds(0.4);
        for (const HudHit& hit : app->phone->top.hits()) {
            if (hit.action == action) {
                co_await tap(hit.control->screen_rect().centre());
                co_return;
            }
        }
    }
    Task<> choose(std::string tile) {
        co_await press("menu_sheet");
        co_await hand.press(tile);
        EXPECT_FALSE(app->winl.is_open());
    }
};

TEST_F(MenuTest, the_menu_leads_everywhere_and_out) {
    play([](MenuTest& t) -> Task<> {
        co_await t.enter();

        // Behind a window no finger reaches the world, and both ways back lead out of it.
        World& world = *t.app->now.world;
        Vec3 before = world.actors.player->position();
        co_await t.press("menu_sheet");
        co_await t.hand.see("เมนู");
        EXPECT_FALSE(t.app->phone->visible());
        co_await t.hand.drag("เมนู", {-100, 300}, 0.5);
        co_await t.hand.press_key(Key::ESCAPE);
        EXPECT_FALSE(t.app->winl.is_open());
        EXPECT_TRUE(t.app->phone->visible());
        EXPECT_LT(distance(before, world.actors.player->position()), 1);

        co_await t.press("menu_sheet");
        co_await t.hand.press("SETTINGS");
        co_await t.hand.press("70%");
        co_await t.hand.press_key(Key::ESCAPE);
        co_await frames(2);
        EXPECT_FLOAT_EQ(Stage::main().view.render_scale, 0.7f);

        co_await t.choose("VEHICLE");
        for (double end = now() + 10; !world.actors.riding() && now() < end; co_await next_frame()) {
        }
        EXPECT_TRUE(world.actors.riding());
        co_await t.choose("CHAT");
        EXPECT_TRUE(t.app->phone->sheet.is_open());
        co_await t.hand.press_key(Key::ESCAPE);
        co_await t.choose("HUDEDIT");
        EXPECT_TRUE(t.app->phone->editor.is_open());
        t.app->phone->editor.close();
        co_await t.choose("QUIT");
        co_await t.wait_for(Screen::LOGIN);
    }(*this));
}

}  // namespace
}  // namespace velkor
