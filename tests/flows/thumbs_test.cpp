#include "engine/files/folder.h"
#include "engine/ui/finger.h"
#include "hud/phone.h"
#include "player.h"
#include "world/actors.h"
#include "world/camera_rig.h"

namespace velkor {
namespace {

struct ThumbsTest : Player {
    static void push(InputEvent::What what) { Ui::main().take_input({std::move(what), now()}); }
    Finger left{push, 0}, right{push, 1};

    ThumbsTest() { stand_on_meadow(); }

    const WalkStick& stick() const { return app->phone->stick; }
    Vec3 place() const { return world().actors.player->position(); }

    void hold_stick(Vec2 way) {
        left.press(stick().centre_on_screen());
        left.move(way * stick().radius_on_screen());
    }
    // How far the character gets in a second.
    Task<float> way_in_a_second() {
        Vec3 before = place();
        co_await seconds(1);
        co_return distance(before, place());
    }
    // Of the HUD, with the right thumb.
    Task<> press(std::string action) {
        for (const HudPart* part : app->phone->all<HudPart>()) {
            for (const HudHit& hit : part->hits()) {
                if (hit.action == action && hit.control->visible_in_tree()) {
                    right.press(hit.control->screen_rect().centre());
                    co_await frames(2);
                    right.lift();
                    co_await frames(2);
                    co_return;
                }
            }
        }
        ADD_FAILURE() << "no button for " << action;
    }

    // The program is left and started again.
    void restart() {
        Tree::main().clear();
        app = &Tree::main().root().add<App>(program);
        app->start();
        Ui::main().lay_out();
    }
};

TEST_F(ThumbsTest, one_walks_while_the_other_turns_and_strikes) {
    play([](ThumbsTest& t) -> Task<> {
        co_await t.enter();
        CameraRig& camera = t.world().camera;
        float yaw = camera.cam_yaw;
        t.hold_stick({0, -1});
        t.right.press(Ui::main().root().size() / 2);
        for (int i = 0; i < 10; ++i) {
            t.right.move({15, 0});
            co_await next_frame();
        }
        EXPECT_GT(co_await t.way_in_a_second(), 20);
        EXPECT_NEAR(yaw - camera.cam_yaw, 150 / t.app->phone->k / 225, 0.01f);
        t.right.lift();
        EXPECT_GT(co_await t.way_in_a_second(), 20) << "the left one is still there";
        t.left.lift();
        co_await frames(2);
        EXPECT_LT(co_await t.way_in_a_second(), 0.1f);

        Life listening;
        int hits = 0;
        t.world().signals.floated.connect(listening,
                                          [&](Vec3, const Floating& what) { hits += what.kind == FloatKind::OUT; });
        for (double end = now() + 60; hits == 0 && now() < end; co_await seconds(1)) {
            co_await t.press("attack");
        }
        EXPECT_GT(hits, 0);
    }(*this));
}

TEST_F(ThumbsTest, buttons_stay_where_the_player_put_them) {
    Ui::main().lay_out();
    Rect usual = stick().screen_rect(), moved;
    play([](ThumbsTest& t, Rect& stick_moved) -> Task<> {
        co_await t.enter();
        co_await t.press("menu_sheet");
        co_await t.hand.press("HUDEDIT");
        t.left.press(t.stick().centre_on_screen());
        t.left.move({150, -60});
        t.left.lift();
        co_await t.hand.press("ขยาย");
        co_await t.hand.press("✓ เสร็จ");
        co_await t.hand.see("บันทึกตำแหน่งปุ่มแล้ว");
        stick_moved = t.stick().screen_rect();
        t.hold_stick({0, -1});
        EXPECT_GT(co_await t.way_in_a_second(), 20) << "it works at its new place";
        t.left.lift();
    }(*this, moved));
    EXPECT_GT(moved.x, usual.x + 100);
    EXPECT_GT(moved.w, usual.w);

    restart();
    EXPECT_EQ(stick().screen_rect(), moved);
    for (const char* broken : {"", "{\"stick\": {\"x\": 40", "[1, 2]", "{\"stick\": [], \"wheel\": null}"}) {
        user_files().write("hud.json", broken);
        restart();
        EXPECT_EQ(stick().screen_rect(), usual) << broken;
    }
}

}  // namespace
}  // namespace velkor
