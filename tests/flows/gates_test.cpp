/*
 * Walks into map gates with a thumb on the walking stick and goes through them by the card that
 * appears. The first gate is entered with two quick taps; the second gets another destination, so
 * that the player has to choose. Each passage is followed through the loading screen before the
 * new map is checked.
 */
#include "hud/phone.h"
#include "player.h"
#include "world/movement.h"

namespace velkor {
namespace {

struct GatesTest : Player {
    std::string map() const { return std::string(text(world().tables.map_info, "id")); }

    void touch(Touch::Phase phase, Vec2 place) {
        Ui::main().take_input({Touch{.phase = phase, .position = place}, now()});
    }

    // With the thumb on the stick, until somebody asks where to go.
    Task<> walk_into_gate(Vec2 way) {
        const WalkStick& stick = app->phone->stick;
        Vec2 centre = stick.centre_on_screen();
        touch(Touch::PRESS, centre);
        // A way of length 1 moves the thumb to the rim of the stick: {0, -1} is straight up on the
        // screen, {0, 1} straight down.
        touch(Touch::DRAG, centre + way * stick.radius_on_screen());
        co_await hand.see("เข้าสู่แผนที่ ›");
        co_await seconds(3);
        // The thumb still pushes during these three seconds, and the card must not vanish.
        EXPECT_TRUE(Hand::find("เข้าสู่แผนที่ ›")) << "one runs past the gate";
        touch(Touch::RELEASE, centre);
    }
    Task<> arrive() {
        // The game screen is still shown when this begins, so waiting for it alone could end
        // before the journey starts.
        co_await wait_for(Screen::LOADING);
        co_await wait_for(Screen::GAME);
        co_await seconds(1);
    }
};

TEST_F(GatesTest, a_thumb_goes_through_one_and_picks_where_to_at_the_other) {
    stand_in_village({900, 20, 925});
    play([](GatesTest& t) -> Task<> {
        co_await t.enter();
        co_await t.walk_into_gate({0, -1});
        co_await t.hand.see("ป่าตะเกียง");
        // Kept before the first tap, since the button may be gone by the second, which then lands
        // on whatever lies there.
        Vec2 button = Hand::find("เข้าสู่แผนที่ ›")->screen_rect().centre();
        co_await t.tap(button);
        co_await t.tap(button);
        EXPECT_TRUE(t.world().movement.path().empty()) << "the second tap leads out of the gate again";
        co_await t.arrive();
        EXPECT_EQ(t.map(), "forest");
        EXPECT_FALSE(Hand::find("gate_card"));

        // One of its destinations is a map that this app doesn't have.
        Value& gate = t.world().tables.gates.as_array().front();
        // Makes two destinations of one, which brings up the choice; the card says so with its 2.
        gate.as_object()["dests"].as_array().push_back({{"mid", 999}, {"sid", 0}});
        co_await t.walk_into_gate({0, 1});
        co_await t.hand.see("เลือกปลายทาง (2 แห่ง)");
        co_await t.hand.press("เข้าสู่แผนที่ ›");
        co_await t.hand.press("999-0 (ยังไม่เปิดในแอป)");
        co_await t.hand.see("แผนที่นี้ยังไม่เปิดในแอป");
        co_await t.hand.press("เข้าสู่แผนที่ ›");
        co_await t.hand.press("หมู่บ้านลมทอง");
        co_await t.arrive();
        EXPECT_EQ(t.map(), "village");
    }(*this));
}

}  // namespace
}  // namespace velkor
