#include "models/model_view.h"

#include "engine/ui/ui.h"
#include "wardrobe.h"

namespace velkor {
namespace {

class ModelViewTest : public WardrobeTest {
protected:
    ModelViewTest() {
        Ui::main().resize({400, 400});
        view.set_rect({0, 0, 200, 200});
    }
    ~ModelViewTest() override { pc_model() = PcModel(); }

    void wait() {
        for (int i = 0; i < 3; ++i) {
            finish_background_work();
            Tree::main().update(0.1);
        }
        Tree::main().end_frame();
    }
    Node* shown() const { return view.first<Skeleton>() ? view.first<Skeleton>()->parent() : nullptr; }
    float yaw() const {
        Vec3 front = view.first<Skeleton>()->global().z;
        return std::atan2(front.x, front.z);
    }
    static void input(InputEvent::What what) { Ui::main().take_input({std::move(what)}); }

    ModelView& view = Ui::main().root().add<ModelView>();
};

TEST_F(ModelViewTest, ShowsALookOnceItIsLoaded) {
    view.show_char({.cls = 1});
    EXPECT_EQ(shown(), nullptr);
    wait();
    Ref<Node> first = shown();
    ASSERT_TRUE(first);
    EXPECT_TRUE(first->first<AnimationPlayer>()->playing());

    view.show_char({.cls = 1});
    wait();
    EXPECT_EQ(shown(), first.get());

    // The old one stays until the new one is there.
    FilesInMemory::all()["data/pc/parts/m_hair02.glb"] = FilesInMemory::all()["data/pc/parts/m_hair00.glb"];
    view.show_char({.cls = 1, .hair = 2});
    EXPECT_EQ(shown(), first.get());
    wait();
    EXPECT_NE(shown(), nullptr);
    EXPECT_FALSE(first);

    view.show_char({});
    EXPECT_EQ(shown(), nullptr);
}

TEST_F(ModelViewTest, TheFingerTurnsIt) {
    view.show_char({.cls = 1});
    wait();
    EXPECT_NEAR(yaw(), 0.35f, 1e-4f);
    input(Touch{Touch::PRESS, 0, {20, 100}});
    input(Touch{Touch::DRAG, 0, {120, 20}, {100, -80}});
    input(Touch{Touch::RELEASE, 0, {120, 20}});
    EXPECT_NEAR(yaw(), 1.55f, 1e-4f);
    input(MouseMotion{{20, 100}, {-100, 0}});
    EXPECT_NEAR(yaw(), 1.55f, 1e-4f);

    // The next one stands as the player left it.
    view.show_char({.cls = 1, .hc = 5});
    wait();
    EXPECT_NEAR(yaw(), 1.55f, 1e-4f);
}

}  // namespace
}  // namespace velkor
