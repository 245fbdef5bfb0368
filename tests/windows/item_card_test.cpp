#include "windows/item_card.h"
#include "../app/played.h"
#include "windows/win_layer.h"

namespace velkor {
namespace {

using ItemCardTest = Played;

TEST_F(ItemCardTest, says_what_a_linked_piece_is) {
    item_card(app, {.id = {999, 9}});
    EXPECT_FALSE(app.winl.is_open()) << "nobody knows that one";
    app.winl.confirm("ออกจากปาร์ตี้?", {});
    item_card(app, {.id = {0, 14}, .dmg = 7, .dis = {30, 3}}, "ปลาทอง");
    wait(0.05);
    for (const char* text : {"+7", "วีรชน", "💬 ลิงก์จาก ปลาทอง", "ออกจากปาร์ตี้?"}) {
        EXPECT_TRUE(Hand::find(text)) << text << "\n" << Hand::screen_text();
    }
    EXPECT_THAT(Hand::screen_text(), testing::HasSubstr("👗 ชุดแฟชั่น: "));
    item_card(app, OwnedItem::from({{"id", List{1, 18}}, {"n", 5}, {"dis", List{0, 0}}}));
    wait(0.05);
    EXPECT_TRUE(Hand::find("ธรรมดา · x5"));
    EXPECT_THAT(Hand::screen_text(), testing::Not(testing::HasSubstr("👗")));
}

}  // namespace
}  // namespace velkor
