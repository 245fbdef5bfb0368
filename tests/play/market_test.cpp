#include "../app/on_the_green.h"
#include "core/bag.h"
#include "engine/base/text.h"
#include "engine/os/fake_device.h"
#include "engine/ui/text_field.h"
#include "engine/ui/ui.h"
#include "hud/hud_actions.h"
#include "play/market/market_search.h"
#include "windows/item_actions.h"
#include "windows/win_layer.h"
#include "world/actors.h"
#include "world/world.h"

namespace velkor {
namespace {

using testing::HasSubstr;
using testing::Not;

struct MarketTest : OnTheGreen {
    MarketTest() {
        take(R"({"t":"me","gaea":7,"name":"น้ำผึ้ง","level":40,"hp":[50,50],"money":900,"map":[1,0]})");
        take(R"({"t":"inven","list":[{"x":0,"y":0,"id":[200,71]}]})");
        Ui::main().resize({1600, 2400});
    }
    void go_to(int map) { app.own_character.write({{"map", List{map, 0}}}); }
    void unlock() {
        take(R"({"t":"x42","k":"pmCard","fb":3})");
        wait(0.05);
    }
    void find(int page_of, int total) {
        take(format(R"({"t":"x42","k":"pmTotal","n":%d})", total));
        take(format(R"({"t":"x42","k":"pmNum","n":%d})", page_of));
        for (int i = 0; i < page_of; ++i) {
            take(format(R"({"t":"x42","k":"pmItem","guid":"g%d","id":[0,1],"dmg":7,"price":1200,"sellType":%d,
                            "name":"[b]ใบเตย[/b]","map":65538,"n":%d})",
                        i, i == 1 ? 4 : 1, i == 2 ? 1 : 20));
        }
        take(R"({"t":"x42","k":"pmEnd"})");
        wait(0.05);
    }
    std::string last_sent() const { return sent.empty() ? "" : write_json(sent.back()); }
};

TEST_F(MarketTest, opens_with_a_card_where_there_are_markets) {
    app.hud_actions.open("PMSEARCH");
    wait(0.05);
    EXPECT_THAT(screen(), HasSubstr("ต้องใช้บัตรหาของในร้านค้า"));
    go_to(2);
    use_item(app, BagSpot(app.bag, {0, 0}));
    EXPECT_EQ(toast(), "ใช้บัตรหาของได้เฉพาะในเมือง/แผนที่ที่มีตลาด");
    go_to(1);
    sent.clear();
    use_item(app, BagSpot(app.bag, {0, 0}));
    use_item(app, BagSpot(app.bag, {0, 0}));
    EXPECT_EQ(last_sent(), R"({"c":"x42","op":"pmCard","x":0,"y":0})");
    EXPECT_EQ(sent.size(), 1U) << "a second tap costs no second card";
    take(R"({"t":"x42","k":"pmCard","fb":2})");
    EXPECT_EQ(toast(), "ไม่พบบัตรหาของ");
    EXPECT_FALSE(app.part<MarketSearch>().unlocked());
    app.winl.close();
    unlock();
    EXPECT_THAT(screen(), HasSubstr("พิมพ์ชื่อไอเทมแล้วกดค้นหา")) << "it opens by itself";
}

TEST_F(MarketTest, finds_goods_page_by_page) {
    unlock();
    auto* field = dynamic_cast<TextField*>(Hand::find("market name"));
    ASSERT_TRUE(field);
    sent.clear();
    FakeDevice device;
    Ui::main().set_focus(field);
    field->insert("ดาบ");
    field->changed(field->text());
    EXPECT_EQ(last_sent(), "") << "typing searches nothing";
    press("ค้นหา");
    EXPECT_TRUE(Ui::main().typing()) << "he may look for something else, and his keys move nobody";
    device.phone = true;
    press("ค้นหา");
    EXPECT_FALSE(Ui::main().typing()) << "the keyboard leaves what is found its place";
    EXPECT_EQ(last_sent(),
              R"({"c":"x42","op":"pmSearch","q":{"name":"ดาบ","type":0,"money":0,"sort":0,"dir":0,"page":1}})");
    wait(0.05);
    EXPECT_THAT(screen(), HasSubstr("กำลังค้นหา…"));
    find(8, 17);
    EXPECT_THAT(screen(), HasSubstr("พบ 17 รายการ · หน้า 1/3"));
    EXPECT_THAT(screen(), HasSubstr("1,200 ทอง · [b]ใบเตย[/b] · ")) << "names are no markup";
    EXPECT_THAT(screen(), HasSubstr("+7"));
    EXPECT_TRUE(dynamic_cast<Button*>(Hand::find("◀"))->disabled());
    press("▶");
    EXPECT_THAT(last_sent(), HasSubstr(R"("page":2)"));
    press("dearest");
    EXPECT_THAT(last_sent(), HasSubstr(R"("sort":1,"dir":1,"page":1)"));
    take(R"({"t":"x42","k":"pmWait","ms":1200})");
    wait(0.05);
    EXPECT_THAT(screen(), HasSubstr("ค้นหาถี่เกินไป รอ 2 วินาที"));
    sent.clear();
    wait(2.1);
    EXPECT_THAT(last_sent(), HasSubstr(R"("sort":1,"dir":1,"page":1)")) << "two quick taps lose nothing";
    take(R"({"t":"x42","k":"pmWait","ms":1200})");
    sent.clear();
    wait(2.1);
    EXPECT_EQ(last_sent(), "") << "but it doesn't pester the server";
    press("ค้นหา");
    find(0, 0);
    EXPECT_THAT(screen(), HasSubstr("ไม่พบสินค้า ลองคำค้นอื่น"));
    press("ค้นหา");
    wait(4);
    press("ค้นหา");
    wait(3);
    EXPECT_THAT(screen(), HasSubstr("กำลังค้นหา…")) << "each search has its own time";
    wait(3.2);
    EXPECT_THAT(screen(), HasSubstr("เซิร์ฟเวอร์ไม่ตอบ ลองใหม่อีกครั้ง"));
}

TEST_F(MarketTest, buys_as_many_as_wanted) {
    unlock();
    find(3, 3);
    press("offer g0");
    press("+10");
    EXPECT_THAT(screen(), HasSubstr("รวม 13,200 ทอง"));
    EXPECT_THAT(screen(), HasSubstr("เงินติดตัว 900 ทอง"));
    press("ซื้อเลย");
    EXPECT_EQ(last_sent(), R"({"c":"x42","op":"pmBuy","guid":"g0","n":11,"price":1200,"sellType":1})");
    press("offer g1");
    EXPECT_THAT(screen(), HasSubstr("รวม 1,200 Point"));
    press("ยกเลิก");
    press("offer g2");
    EXPECT_FALSE(Hand::find("+10")) << "there is only one";
    press("ซื้อเลย");
    take(R"({"t":"x42","k":"pmFb","fb":310})");
    EXPECT_EQ(toast(), "ซื้อไม่สำเร็จ: เงินไม่พอ");
    take(R"({"t":"x42","k":"pmFb","fb":300})");
    EXPECT_THAT(last_sent(), HasSubstr("pmSearch")) << "others show what is left";
    go_to(2);
    find(3, 3);
    press("offer g0");
    EXPECT_EQ(toast(), "ซื้อได้เฉพาะในเมือง/แผนที่ที่มีตลาด");
    EXPECT_FALSE(Hand::find("ซื้อเลย"));
}

}  // namespace
}  // namespace velkor
