#include "../app/on_the_green.h"
#include "core/bag.h"
#include "engine/base/text.h"
#include "play/villagers/bus_window.h"
#include "play/villagers/exchange_window.h"
#include "windows/win_layer.h"
#include "world/actors.h"
#include "world/world.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

struct ServicesTest : OnTheGreen {
    ServicesTest() {
        take(R"({"t":"me","gaea":7,"name":"น้ำผึ้ง","level":40,"money":1000,"pos":[0,0,0]})");
        villager.info = {{"name", "ลุงเบ็ด"}};
    }
    Actor& villager = world.actors.make_actor(Actor::NPC, 77);

    void hold(std::string_view items) { tell(format(R"({"t":"inven","list":%s})", items)); }
    Asked ask(std::string set, Value answer) {
        return {{&villager, {8, 7}}, std::move(set), 1, 0, std::move(answer), 3};
    }
};

struct ExchangeWindowTest : ServicesTest {
    // Three fish for a jar of honey.
    void open(int64_t fish) {
        hold(format(R"([{"x":0,"y":0,"id":[303,32],"n":%d}])", fish));
        app.part<ExchangeWindow>().ex_open(ask("fisher", {{"n", 3}}));
        wait(0.05);
    }
    void answer(int64_t fb) {
        take(format(R"({"t":"npcTradeFb","fb":%d})", fb));
        wait(0.4);
    }
};

TEST_F(ExchangeWindowTest, repeats_until_something_is_refused) {
    open(2);
    EXPECT_THAT(screen(), HasSubstr("มี 2 / ต้องใช้ 3"));
    press("แลก");
    EXPECT_THAT(take_sent(), IsEmpty());
    open(10);
    EXPECT_THAT(screen(), HasSubstr("แลกได้สูงสุด 3 ครั้ง"));
    for (int i = 0; i < 5; ++i) {
        press("+");
    }
    EXPECT_THAT(screen(), HasSubstr("× 3"));
    press("แลก");
    press("แลก");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"npcTrade","npc":77,"talk":3})"));
    answer(0);
    EXPECT_THAT(take_sent(), SizeIs(1));
    answer(2);
    EXPECT_THAT(take_sent(), IsEmpty());
    EXPECT_EQ(toast(), "แลกได้ 1 ครั้ง แล้วหยุด: ของที่ต้องใช้ไม่ครบ");
}

TEST_F(ExchangeWindowTest, spends_nothing_after_the_player_has_left) {
    open(10);
    press("+");
    press("แลก");
    take(R"({"t":"npcTradeFb","fb":0})");
    app.winl.close();
    sent.clear();
    wait(1);
    EXPECT_THAT(take_sent(), IsEmpty());
    EXPECT_EQ(toast(), "แลกไอเทมสำเร็จ");
}

TEST_F(ExchangeWindowTest, the_last_possible_one_puts_the_button_to_sleep) {
    open(3);
    press("แลก");
    wait(0.3);  // the answer lets him wait, so the button sleeps a moment longer than the deed
    take(R"({"t":"invnum","x":0,"y":0,"n":1})");
    answer(0);
    wait(1);
    EXPECT_TRUE(dynamic_cast<Button*>(Hand::find("แลก"))->disabled());
}

struct BusTest : ServicesTest {
    void open() {
        app.part<BusWindow>().bus_open(ask("guard", {{"n", 1}}));
        wait(0.05);
    }
};

TEST_F(BusTest, takes_a_ticket_that_is_there) {
    open();
    EXPECT_THAT(screen(), HasSubstr("ไม่มีตั๋วรถ"));
    press("ลานโคม");
    EXPECT_THAT(toast(), HasSubstr("ไม่มีตั๋วรถในกระเป๋า"));
    hold(R"([{"x":0,"y":0,"id":[1,18],"n":3},{"x":4,"y":1,"id":[2,2],"n":3}])");
    EXPECT_THAT(screen(), HasSubstr("ตั๋วรถ 3 ใบ"));
    press("ปากทางป่า");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"bus","x":4,"y":1,"npc":77,"station":4})"));
    EXPECT_FALSE(app.winl.is_open());
}

}  // namespace
}  // namespace velkor
