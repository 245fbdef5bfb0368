#include "play/bot/hunt_ring.h"

#include "../app/on_the_green.h"
#include "hud/phone.h"
#include "play/bot/bot.h"
#include "play/bot/bot_window.h"
#include "windows/win_layer.h"

namespace velkor {
namespace {

struct HuntRingTest : OnTheGreen {
    // What lies on the ground.
    const MeshNode* ring() const {
        for (const Node* node : world.children()) {
            const auto* mesh = dynamic_cast<const MeshNode*>(node);
            if (mesh && mesh->mesh() && mesh->mesh()->surface(0).primitive == Primitive::STRIP) {
                return mesh;
            }
        }
        return nullptr;
    }
    size_t pieces() const { return ring()->mesh()->surface(0).vertex_count() / 2 - 1; }
};

TEST_F(HuntRingTest, lies_around_the_player_who_chooses_and_then_where_the_bot_began) {
    auto& bot = app.part<Bot>();
    auto& window = app.part<BotWindow>();
    bot.s.radius = 100;
    wait(0.6);
    EXPECT_FALSE(ring());

    window.bot_tab = "hunt";
    app.winl.open(window);
    player().set_position({50, 0, 0});
    wait(0.6);
    ASSERT_TRUE(ring());
    EXPECT_EQ(ring()->position().x, 50);
    EXPECT_EQ(pieces(), 48);
    bot.s.radius = 400;
    wait(0.6);
    EXPECT_EQ(pieces(), 100);
    EXPECT_THAT(app.phone->minimap.view().marks, testing::Contains(testing::Field(&MapMark::radius, 400)));

    app.winl.close();
    wait(0.6);
    EXPECT_FALSE(ring()->visible());
    bot.toggle_run(true);
    player().set_position({90, 0, 0});
    wait(0.6);
    EXPECT_TRUE(ring()->visible());
    EXPECT_EQ(ring()->position().x, 50) << "it began there";
}

}  // namespace
}  // namespace velkor
