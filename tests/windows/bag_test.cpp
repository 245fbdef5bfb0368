#include "app_core/bag.h"
#include "../app_core/played.h"
#include "engine/base/text.h"
#include "windows/bag/item_actions.h"

namespace velkor {
namespace {

using testing::ElementsAre;

struct BagTest : Played {
    BagTest() { take(R"({"t":"me","gaea":7,"name":"น้ำผึ้ง","level":40,"hp":[50,50],"invLine":0})"); }

    // All in the first line.
    void fill(std::initializer_list<Id> kinds) {
        List all;
        for (Id kind : kinds) {
            all.push_back({{"x", all.size()}, {"y", 0}, {"id", kind.pair()}});
        }
        app.dispatcher.take({{"t", "inven"}, {"list", std::move(all)}});
    }
    // What the server hears, or else the player.
    std::string use(Id kind) {
        fill({kind});
        sent.clear();
        lines.clear();
        use_item(app, BagSpot(app.bag, {}));
        return !sent.empty() ? write_json(sent[0]) : !lines.empty() ? lines[0] : "";
    }
};

constexpr Id UNKNOWN{999, 9};

TEST_F(BagTest, using_an_item_does_what_its_kind_is_for) {
    EXPECT_EQ(use({0, 1}), R"({"c":"equip","slot":5,"x":0,"y":0})");
    EXPECT_EQ(use(UNKNOWN), R"({"c":"drug","x":0,"y":0})");
}

}  // namespace
}  // namespace velkor
