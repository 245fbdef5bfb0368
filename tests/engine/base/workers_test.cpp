#include "engine/base/workers.h"

#include <gtest/gtest.h>

#include <numeric>
#include <thread>
#include <vector>

namespace engine {
namespace {

TEST(Workers, bring_every_result_back_to_the_main_thread) {
    auto main_thread = std::this_thread::get_id();
    std::vector<int> squares;
    bool elsewhere = true, here = true;
    for (int i = 0; i < 500; ++i) {
        run_in_background([=] { return std::pair(std::make_unique<int>(i * i), std::this_thread::get_id()); },
                          [&](std::pair<std::unique_ptr<int>, std::thread::id> result) {
                              elsewhere &= result.second != main_thread;
                              here &= std::this_thread::get_id() == main_thread;
                              squares.push_back(*result.first);
                              if (squares.size() == 500) {
                                  // Results may ask for more.
                                  run_in_background([] { return 7; }, [&](int n) { squares.push_back(n); });
                              }
                          });
    }
    EXPECT_TRUE(squares.empty());
    finish_background_work();
    EXPECT_TRUE(elsewhere);
    EXPECT_TRUE(here);
    EXPECT_EQ(squares.size(), 501u);
    EXPECT_EQ(std::accumulate(squares.begin(), squares.end(), 0), 499 * 500 * 999 / 6 + 7);
    EXPECT_TRUE(deliver_background_results());
}

}  // namespace
}  // namespace engine
