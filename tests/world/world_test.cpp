#include "world/world.h"
#include "world/actors.h"
#include "world/movement.h"

#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "engine/base/workers.h"
#include "engine/tree/tree.h"

#include <gtest/gtest.h>

namespace velkor {
namespace {

void pass_frame() {
    step_clock(1.0 / 60);
    finish_background_work();
    Timers::main().run();
    Tree::main().update(1.0 / 60);
    Tree::main().end_frame();
}

class WorldTest : public testing::Test {
protected:
    ~WorldTest() override { Tree::main().clear(); }

    Record me{{"gaea", 5}, {"name", "ปลาทอง"}, {"cls", 4}, {"pos", {10, 20, 30}}};
    Ref<World> world = &Tree::main().root().add<World>(me);
};

TEST_F(WorldTest, AMapWithoutFilesIsEnteredAllTheSame) {
    bool loaded = false;
    double progress = 0;
    world->signals.loaded.connect([&] { loaded = true; });
    world->signals.load_progress.connect([&](double now, std::string_view) {
        EXPECT_GE(now, progress);
        progress = now;
    });
    world->setup({{"id", "nowhere"}, {"crows", {"0,1", 7}}}, false, {});
    for (int i = 0; i < 100 && !loaded; ++i) {
        pass_frame();
    }
    ASSERT_TRUE(loaded);
    EXPECT_EQ(progress, 1);
    const Actor& player = *world->actors.player;
    EXPECT_EQ(player.position(), (Vec3{10, 20, -30}));
    EXPECT_EQ(player.run_v, 42);
    world->movement.joy = {1, 0};
    pass_frame();
    EXPECT_EQ(player.position(), (Vec3{10, 20, -30})) << "nobody steps where no ground is";
}

TEST_F(WorldTest, ThePlayerMayLeaveWhileItLoads) {
    world->setup({{"id", "nowhere"}}, false, {});
    pass_frame();
    world->free();
    pass_frame();
    pass_frame();
    EXPECT_FALSE(world);
}

}  // namespace
}  // namespace velkor
