#include "updates/store_rules.h"

#include <gtest/gtest.h>

#include <cstdlib>

namespace velkor {
namespace {

TEST(StoreRules, payment_is_found_however_it_is_written) {
    for (const char* text : {"Buy CASH now", "กดเติมเงินที่นี่", "https://x.example/pay/1", "รับแคชฟรี", "TrueMoney"}) {
        EXPECT_TRUE(pay_text(text)) << text;
    }
    EXPECT_FALSE(pay_text("กิจกรรมประจำสัปดาห์"));
}

TEST(StoreRules, only_the_store_build_minds) {
    const char* link = "https://x.example/%E0%B9%80%E0%B8%95%E0%B8%B4%E0%B8%A1%E0%B9%80%E0%B8%87%E0%B8%B4%E0%B8%99";
    EXPECT_TRUE(link_ok(link));
    setenv("VK_PLAY", "1", 1);
    EXPECT_FALSE(link_ok(link));
    EXPECT_TRUE(link_ok("https://x.example/guide"));
    unsetenv("VK_PLAY");
}

}  // namespace
}  // namespace velkor
