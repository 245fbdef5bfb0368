/*
 * Drives a ModelView through its life: it is given a look, loads the parts in the background, and
 * swaps the figure in when it is complete. The tests step this by hand with wait(), so what is
 * checked before that call is the state while loading. Touches go through the shared Ui, and the
 * model cache is shared too, so the destructor replaces it.
 */
#include "models/model_view.h"

#include "engine/files/pack_writer.h"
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

    // Several rounds, because an update may pick up what has been loaded and ask for more, which
    // then needs another round.
    void wait() {
        for (int i = 0; i < 3; ++i) {
            finish_background_work();
            Tree::main().update(0.1);
        }
        Tree::main().end_frame();
    }
    // The skeleton's parent is the root of the character; null means that no figure is shown.
    Node* shown() const { return view.first<Skeleton>() ? view.first<Skeleton>()->parent() : nullptr; }
    // The turn about the y axis: a figure facing +z gives 0, one facing +x gives pi/2. A figure
    // has to be shown, as the skeleton is not checked for null.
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
    // Asking for the same look again must keep the node and not build a new one.
    EXPECT_EQ(shown(), first.get());

    // The old one stays until the new one is there.
    FilesInMemory::all()["data/pc/parts/m_hair02.glb"] = FilesInMemory::all()["data/pc/parts/m_hair00.glb"];
    view.show_char({.cls = 1, .hair = 2});
    EXPECT_EQ(shown(), first.get());
    wait();
    EXPECT_NE(shown(), nullptr);
    // A Ref becomes empty when its node is gone, which proves that the old figure was deleted.
    EXPECT_FALSE(first);

    // A look without a class clears the view at once, with no loading.
    view.show_char({});
    EXPECT_EQ(shown(), nullptr);
}

// A window that is built anew, in the middle of a change of clothes.
TEST_F(ModelViewTest, ItsHeirShowsTheLastFigureUntilTheNextIsLoaded) {
    view.name = "figure";
    view.show_char({.cls = 1});
    wait();
    view.free();
    auto& heir = Ui::main().root().add<ModelView>();
    // The heir bears the name of the view that it replaces.
    heir.name = "figure";
    FilesInMemory::all()["data/pc/parts/m_hair02.glb"] = FilesInMemory::all()["data/pc/parts/m_hair00.glb"];
    heir.show_char({.cls = 1, .hair = 2});
    EXPECT_TRUE(heir.empty());
    // There is no wait() here, so the figure with m_hair00 must be the old view's and not the look
    // asked for.
    Ui::main().lay_out();
    Tree::main().end_frame();
    ASSERT_FALSE(heir.empty());
    EXPECT_TRUE(mesh_of(heir, "m_hair00"));
    wait();
    EXPECT_TRUE(mesh_of(heir, "m_hair02"));
    EXPECT_FALSE(mesh_of(heir, "m_hair00"));
}

TEST_F(ModelViewTest, ClothesThatComeLateArePutOn) {
    table("pc/itemwear", R"({"50,1": ["robe"]})");
    table("pc/partpack", R"({"robe": "pc7"})");
    Look look{.cls = 1};
    look.puton[Slot::TOP] = {50, 1};
    // The pack holds a dummy; what matters is that something is mounted, which makes the view look
    // again for missing parts. A failed ASSERT leaves just this lambda, not the test.
    auto mount_something = [] {
        std::string file = testing::TempDir() + "clothes.pck";
        PackWriter pack(file);
        ASSERT_TRUE(pack.add("any", "thing") && pack.finish());
        ASSERT_TRUE(resources().mount(file, Mount::KEEP));
    };
    view.show_char(look);
    wait();
    Ref<Node> bare = shown();
    ASSERT_TRUE(bare);
    mount_something();
    wait();
    EXPECT_EQ(shown(), bare.get()) << "that was for somebody else";

    // Now the robe's file exists, so the next mount must lead to a new figure that wears it.
    model("parts/robe", {{"Bip01", -1, {}}});
    mount_something();
    wait();
    ASSERT_TRUE(shown());
    EXPECT_TRUE(mesh_of(view, "robe"));
}

TEST_F(ModelViewTest, TheFingerTurnsIt) {
    view.show_char({.cls = 1});
    wait();
    EXPECT_NEAR(yaw(), 0.35f, 1e-4f);
    input(Touch{Touch::PRESS, 0, {20, 100}});
    input(Touch{Touch::DRAG, 0, {120, 20}, {100, -80}});
    input(Touch{Touch::RELEASE, 0, {120, 20}});
    // The drag moves 100 to the right and turns by 1.2, thus 0.012 per unit: 0.35 + 1.2 = 1.55.
    // Its movement of -80 in y does not count.
    EXPECT_NEAR(yaw(), 1.55f, 1e-4f);
    // Moving the mouse without a press must not turn the figure.
    input(MouseMotion{{20, 100}, {-100, 0}});
    EXPECT_NEAR(yaw(), 1.55f, 1e-4f);

    // The next one stands as the player left it.
    view.show_char({.cls = 1, .hc = 5});
    wait();
    EXPECT_NEAR(yaw(), 1.55f, 1e-4f);
}

}  // namespace
}  // namespace velkor
