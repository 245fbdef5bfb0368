#include "play/menu/menu_window.h"

#include "../app/played.h"
#include "engine/ui/text_field.h"

namespace velkor {
namespace {

using MenuWindowTest = Played;

TEST_F(MenuWindowTest, finds_what_its_field_suggests) {
    app.winl.open(app.part<MenuWindow>());
    wait(0.05);
    auto* field = dynamic_cast<TextField*>(Hand::find("menu search"));
    ASSERT_TRUE(field);
    for (auto [word, tile] : {std::pair("คลัง", "MENU_ITEMBANK_BUTTON"), {"อันดับ", "RANK"}, {" บอท", "AUTOPLAY"}}) {
        field->changed(word);
        wait(0.05);
        EXPECT_TRUE(Hand::find(tile)) << word;
        EXPECT_FALSE(Hand::find("SETTINGS")) << word;
    }
}

}  // namespace
}  // namespace velkor
