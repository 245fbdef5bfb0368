#include "play/guide/route.h"

#include "../models/wardrobe.h"
#include "engine/base/text.h"

namespace velkor {
namespace {

struct RouteTest : WardrobeTest {
    RouteTest() {
        table("maps", R"({"maps": [{"mid": 1}, {"mid": 2}, {"mid": 3}, {"mid": 4}, {"mid": 5}, {"mid": 6}]})");
        table("gates", R"({
            "1,0": [{"id": 10, "flags": 0, "dests": [{"mid": 4}]},
                    {"id": 12, "flags": 2, "dests": [{"mid": 9}, {"mid": 2}]},
                    {"id": 13, "flags": 3, "dests": [{"mid": 3}, {"mid": 6}]}],
            "2,0": [{"id": 24, "flags": 2, "dests": [{"mid": 1}, {"mid": 4}]}],
            "3,0": [{"id": 34, "flags": 2, "dests": [{"mid": 4}]}, {"id": 35, "flags": 2, "dests": [{"mid": 5}]}],
            "4,0": [], "5,0": [], "9,0": []})");
    }
    // "12:1 24:1" are gates with the destination to choose.
    std::string route(std::set<uint16_t> to) {
        std::set<Id> maps;
        for (uint16_t map : to) {
            maps.insert({map, 0});
        }
        std::vector<std::string> steps;
        for (const RouteStep& step : find_route(known, {1, 0}, maps)) {
            steps.push_back(format("%d:%d", integer(*step.gate, "id"), step.destination));
        }
        return join(steps, " ");
    }
    Tables known;
};

TEST_F(RouteTest, fewest_gates_and_of_equals_the_first) {
    EXPECT_EQ(route({4}), "12:1 24:1") << "the direct gate is shut; the other way is as long but comes later";
    EXPECT_EQ(route({5}), "13:0 35:0");
    EXPECT_EQ(route({4, 3}), "13:0");
    EXPECT_EQ(route({9}), "") << "this app doesn't have that map";
    EXPECT_EQ(route({6}), "") << "nothing is known of its gates";
    EXPECT_EQ(route({1, 4}), "") << "here already";
    EXPECT_EQ(route({}), "");
}

}  // namespace
}  // namespace velkor
