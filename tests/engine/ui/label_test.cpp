#include "engine/ui/label.h"
#include "engine/ui/rich_label.h"

#include "widgets.h"

namespace engine {
namespace {

using LabelTest = WidgetTest;

TEST_F(LabelTest, takes_the_room_that_its_text_needs) {
    constexpr const char* TEXT = "ขายดาบเหล็กกล้าราคาถูกมาก สนใจติดต่อได้ที่สะพาน";
    auto& column = root.add<Column>();
    column.set_rect({0, 0, 150, 0});
    auto& wrapped = column.add<Label>(TEXT, 12.f);
    wrapped.set_wrap(true);
    auto& three = column.add<Label>(TEXT, 12.f);
    three.set_wrap(true, 1);
    auto& cut = column.add<Label>(TEXT, 12.f);
    cut.set_overflow(Overflow::ELLIPSIS);
    frame();
    EXPECT_EQ(column.size().x, 150);
    EXPECT_EQ(wrapped.size().y, wrapped.layout().lines().size() * three.size().y);
    EXPECT_GE(wrapped.layout().lines().size(), 2u);
    EXPECT_TRUE(cut.layout().cut());
    EXPECT_LE(cut.layout().size().x, 150);

    // All in the frame of the change.
    float before = column.size().y;
    wrapped.set_text("สั้น");
    ui.lay_out();
    EXPECT_LT(wrapped.size().y, before / 2);
    auto& wide = column.add<Label>(TEXT, 12.f);
    ui.lay_out();
    EXPECT_GT(column.size().x, 150);
    EXPECT_EQ(wide.size().x, column.size().x);
}

TEST_F(LabelTest, links_tell_what_they_mean) {
    auto& below = root.add<Knob>("below", 400.f, 200.f);
    std::string from_player = "[url=evil]x[/url]";
    auto& label =
        root.add<RichLabel>(escape_markup(from_player) + " [url=cl:7][b]<ดาบ +7>[/b][/url]\n[url=web]เว็บ[/url]");
    label.set_rect({0, 0, 400, 50});
    std::vector<std::string> metas;
    label.link_pressed.connect([&](const std::string& meta) {
        metas.push_back(meta);
        label.set_markup("ไม่มีลิงก์แล้ว");
    });
    frame();
    EXPECT_EQ(label.shown_text(), from_player + " <ดาบ +7>\nเว็บ");
    std::vector<LinkArea> links = label.layout().links();
    ASSERT_EQ(links.size(), 2u);

    // Plain text lets the finger through, and one that slides off a link presses nothing.
    tap({5, 10});
    EXPECT_EQ(below.clicks, 1);
    press(links[0].area.centre());
    drag({390, 190});
    release();
    EXPECT_TRUE(metas.empty());
    // A little beside is near enough for a thumb.
    tap({links[1].area.right() + 5, links[1].area.centre().y});
    EXPECT_THAT(metas, testing::ElementsAre("web"));
    tap(links[0].area.centre());
    EXPECT_EQ(metas.size(), 1u);
    EXPECT_EQ(below.clicks, 2);
}

}  // namespace
}  // namespace engine
