#include "engine/files/folder.h"
#include "engine/tree/tree.h"
#include "engine/ui/label.h"
#include "engine/ui/picture_box.h"
#include "engine/ui/scroll.h"
#include "engine/ui/ui.h"
#include "harness/snap.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace velkor {
namespace {

using testing::ElementsAre;

struct UiAudit : testing::Test {
    Control& root = Ui::main().root();

    UiAudit() {
        std::string bytes = Folder(BUILT_ASSETS).read("fonts/thai.woff2").value_or("");
        set_default_font(Font::load({{bytes}}), 16);
        Ui::main().resize({400, 300});
    }
    ~UiAudit() { Tree::main().clear(); }

    template <class T, class... A>
    static T& add(Control& to, std::string name, Rect rect, A&&... arguments) {
        T& control = to.add<T>(std::forward<A>(arguments)...);
        control.name = std::move(name);
        control.set_rect(rect);
        return control;
    }
    // "why name" of each finding.
    static std::vector<std::string> found() {
        Ui::main().lay_out();
        std::vector<std::string> all;
        for (const Value& f : ui_audit()) {
            all.push_back(value_text(f.at(0)) + " " + value_text(f.at(2)));
        }
        return all;
    }
};

TEST_F(UiAudit, what_leaves_the_screen) {
    add<ColorBox>(root, "by two", {10, 10, 392, 20}, Color());
    auto& outer = add<ColorBox>(root, "by three", {10, 40, 393, 20}, Color());
    add<ColorBox>(outer, "on it", {300, 0, 200, 20}, Color());
    add<ColorBox>(root, "hidden", {390, 90, 50, 20}, Color()).hide();
    add<ColorBox>(root, "clear", {390, 90, 50, 20}, Color()).set_opacity(0.04f);
    EXPECT_THAT(found(), ElementsAre("screen by three"));
}

TEST_F(UiAudit, letters_are_where_the_label_shows_them) {
    auto& card = add<Control>(root, "card", {50, 50, 100, 60});
    add<Label>(card, "at the top", {0, 0, 100, 120}, "ก", 16.f).set_align(TextAlign::LEFT, Fit::START);
    add<Label>(card, "at the bottom", {0, -60, 100, 120}, "ก", 16.f).set_align(TextAlign::LEFT, Fit::END);
    EXPECT_THAT(found(), ElementsAre());
    add<Label>(card, "below", {0, 0, 100, 120}, "ก", 16.f).set_align(TextAlign::LEFT, Fit::END);
    EXPECT_THAT(found(), ElementsAre("box:card below"));
}

TEST_F(UiAudit, what_leaves_the_box_around_it) {
    auto& card = add<Control>(root, "card", {50, 50, 100, 60});
    add<ColorBox>(card, "fits", {0, 0, 103, 20}, Color());
    add<ColorBox>(card, "icon", {60, 20, 50, 20}, Color());
    auto& text = add<Label>(card, "text", {0, 0, 100, 20}, "ข้อความนี้ยาวเกินกว่าที่การ์ดจะรับได้", 16.f);
    EXPECT_THAT(found(), ElementsAre("box:card icon", "box:card text"));
    text.set_wrap(true);
    text.set_font_size(9);
    card.set_clips(true);
    EXPECT_THAT(found(), ElementsAre()) << "pictures may be cut off where that is meant";

    add<ScrollArea>(card, "list", {0, 0, 100, 60}).add<Label>("ข้อความนี้ยาวเกินกว่าที่การ์ดจะรับได้", 16.f);
    EXPECT_THAT(found(), ElementsAre()) << "lists scroll";
}

}  // namespace
}  // namespace velkor
