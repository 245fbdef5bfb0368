#include "hud/performance.h"

#include "core/current_world.h"
#include "core/notices.h"
#include "core/settings.h"
#include "engine/app/app.h"
#include "engine/base/time.h"
#include "engine/os/fake_device.h"
#include "engine/scene/stage.h"
#include "engine/sound/sounds.h"
#include "engine/tree/tree.h"
#include "engine/ui/label.h"
#include "engine/ui/ui.h"
#include "hud/diagnostics.h"
#include "hud/phone.h"
#include "models/gfx.h"
#include "windows/win_layer.h"
#include "world/world.h"

#include <gtest/gtest.h>

namespace velkor {
namespace {

struct SomeWindow final : GameWindow {
    std::string_view name() const override { return "some"; }
    Heading heading() const override { return {"a", "b"}; }
    void build(Column&) override {}
};

// A phone that draws as many frames a second as a test says, whatever this machine can.
struct PerformanceTest : testing::Test {
    engine::App program{{.user_folder = testing::TempDir() + "performance_test", .headless = true}};
    FakeDevice device;
    Sounds sounds;
    Settings settings{program, sounds};
    Notices notices;
    WinLayer winl;
    CurrentWorld place;
    Diagnostics diagnostics{place, settings};
    Performance performance{{place, settings, notices, winl, diagnostics}};
    Record me;

    PerformanceTest() {
        Ui::main().resize({1600, 720});
        Control& root = Ui::main().root();
        auto& phone = root.add<Phone>();
        phone.setup();
        performance.build(root, phone);
        winl.build(root, phone);
        notices.build(root);
        place.world = &root.add<World>(me);
        place.in_world = true;
        choose(3, 60);
        performance.enter(0);
    }
    ~PerformanceTest() { Tree::main().clear(); }

    void choose(int tier, int fps) {
        set(settings.stg, "gq", tier);
        set(settings.stg, "fps", fps);
        set(settings.stg, "scale", 1.0);
        settings.cfg_apply();
    }
    void play(double fps, double seconds) {
        for (double end = now() + seconds; now() < end;) {
            step_clock(1 / fps);
            performance.tick(1 / fps);
        }
    }
    static float scale() { return Stage::main().view.render_scale; }
    static std::string toast() {
        return std::string(static_cast<Control*>(Ui::main().root().find("toast"))->shown_text());
    }
};

TEST_F(PerformanceTest, a_slow_device_gets_a_simpler_picture_step_by_step) {
    play(60, 20);
    EXPECT_EQ(settings.gq_eff(), 3);
    play(45, 6.5);
    EXPECT_EQ(settings.gq_eff(), 2);
    EXPECT_NE(toast().find("\"สวย\""), std::string::npos) << toast();
    play(45, 5.5);
    EXPECT_EQ(settings.gq_eff(), 1);
    EXPECT_FLOAT_EQ(scale(), Gfx::SCALE[1]);
    play(45, 6.5);
    EXPECT_FLOAT_EQ(scale(), Gfx::SCALE[1] - 0.1f);
    play(45, 13);
    EXPECT_FLOAT_EQ(scale(), 0.55f);
    EXPECT_EQ(settings.gq_eff(), 1);
    play(45, 9);
    EXPECT_EQ(settings.gq_eff(), 0);
    EXPECT_NE(toast().find("ประหยัด"), std::string::npos) << toast();

    play(60, 27);
    EXPECT_FLOAT_EQ(scale(), 0.6f);
    EXPECT_EQ(settings.gq_eff(), 0) << "the tier stays until the player chooses one";
    choose(2, 60);
    EXPECT_EQ(settings.gq_eff(), 2);
}

TEST_F(PerformanceTest, what_helped_is_enough) {
    play(30, 6.5);
    EXPECT_EQ(settings.gq_eff(), 2);
    play(60, 60);
    EXPECT_EQ(settings.gq_eff(), 2);
}

TEST_F(PerformanceTest, the_picture_stays_when_there_is_no_reason_to_change_it) {
    struct Case {
        const char* why;
        int cap;
        double slow, fast;  // taking turns, some seconds each
        bool automatic;
    };
    for (const Case& c : {Case{"short stutters", 60, 40, 60, true}, Case{"a bit less than wished", 60, 50, 50, true},
                          Case{"as slow as the player wants it", 30, 25, 30, true},
                          Case{"the player wants no help", 60, 20, 20, false}}) {
        choose(3, c.cap);
        set(settings.stg, "auto_q", c.automatic);
        for (int i = 0; i < 5; ++i) {
            play(c.slow, 3);
            play(c.fast, 3);
        }
        EXPECT_EQ(settings.gq_eff(), 3) << c.why;
        EXPECT_EQ(scale(), 1) << c.why;
    }
}

TEST_F(PerformanceTest, rare_frames_in_the_background_say_nothing) {
    performance.set_background(true);
    play(10, 60);
    performance.set_background(false);
    play(60, 10);
    EXPECT_EQ(settings.gq_eff(), 3);
}

TEST_F(PerformanceTest, behind_a_window_the_world_is_drawn_coarsely) {
    SomeWindow window;
    winl.open(window);
    play(20, 15);
    EXPECT_EQ(scale(), 0.5f);
    EXPECT_EQ(settings.gq_eff(), 3) << "it was slow behind a window only";
    winl.close();
    play(60, 1);
    EXPECT_EQ(scale(), 1);
}

TEST_F(PerformanceTest, tells_the_usual_rate_and_that_of_the_slow_frames) {
    for (int i = 0; i < 600; ++i) {
        performance.tick(i % 8 ? 0.01 : 0.05);
    }
    EXPECT_EQ(performance.fps_stats().fps, 67);
    EXPECT_EQ(performance.fps_stats().p10, 20);
}

TEST_F(PerformanceTest, its_lines_show_when_somebody_wants_them) {
    Node& lines = *Ui::main().root().find("perf");
    auto read = [&] { return std::string(lines.first<Label>()->text()); };
    performance.follow_settings();
    EXPECT_FALSE(lines.visible());
    performance.toggle_overlay();
    EXPECT_TRUE(lines.visible());
    EXPECT_NE(read().find("FPS 60"), std::string::npos) << read();
    EXPECT_NE(read().find("ตรวจระบบ"), std::string::npos) << read();
    performance.follow_settings();
    EXPECT_TRUE(lines.visible()) << "quality changed, and the player still looks";
    performance.toggle_overlay();
    EXPECT_FALSE(lines.visible());
}

}  // namespace
}  // namespace velkor
