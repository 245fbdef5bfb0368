#include "engine/base/bytes.h"
#include "engine/base/calendar.h"
#include "engine/base/random.h"
#include "engine/base/text.h"

#include <gtest/gtest.h>

#include <cmath>
#include <cstdlib>

namespace engine {
namespace {

TEST(Bytes, read_zero_past_the_end) {
    std::string bytes = from_hex("ff0102fe0000803fffffffffffffff7f");
    EXPECT_EQ(u8_at(bytes, 0), 255);
    EXPECT_EQ(u16_at(bytes, 0), 0x01FF);
    EXPECT_EQ(u32_at(bytes, 0), 0xFE0201FFu);
    EXPECT_EQ(s32_at(bytes, 0), int32_t(0xFE0201FF));
    EXPECT_EQ(f32_at(bytes, 4), 1.f);
    EXPECT_EQ(s64_at(bytes, 8), INT64_MAX);
    EXPECT_EQ(s64_at(bytes, 9), 0);
    EXPECT_EQ(u16_at(bytes, 15), 0);
    EXPECT_EQ(u8_at(bytes, 16), 0);
    EXPECT_EQ(u32_at(bytes, size_t(-2)), 0u);
    EXPECT_EQ(to_hex(u32_bytes(uint32_t(-2))), "feffffff");
}

TEST(Bytes, survive_their_texts) {
    std::string bytes;
    for (int length = 0; length < 300; ++length) {
        EXPECT_EQ(from_base64(to_base64(bytes)), bytes);
        EXPECT_EQ(from_hex(to_hex(bytes)), bytes);
        EXPECT_EQ(percent_decoded(percent_encoded(bytes)), bytes);
        bytes += char(length * 7);
    }
    EXPECT_EQ(to_base64("Man"), "TWFu");
    EXPECT_EQ(to_base64("Ma"), "TWE=");
    EXPECT_EQ(to_base64("M"), "TQ==");
    EXPECT_EQ(to_base64(std::string(704, 'x')).size(), 940u);
    EXPECT_EQ(from_base64("TWFu!TWFu"), "Man");
    EXPECT_EQ(from_base64("T"), "");
    EXPECT_EQ(from_hex("4D6g61"), "M");
    EXPECT_EQ(from_hex("4"), "");
    EXPECT_EQ(percent_encoded("a+b/ก"), "a%2Bb%2F%E0%B8%81");
    EXPECT_EQ(percent_decoded("%E0%b8%81%+%4"), "ก%+%4");
}

TEST(Bytes, hold_thai_letters) {
    EXPECT_EQ(to_hex(to_tis620("abกé๛")), "6162a13ffb");
    EXPECT_EQ(from_tis620(from_hex("41a1fbfc0041")), "Aก๛\u00FC");
}

TEST(Calendar, names_moments) {
    EXPECT_EQ(date_at(0, 420), (Date{1970, 1, 1, 7, 0, 0, 4}));
    EXPECT_EQ(date_at(1709251199.9), (Date{2024, 2, 29, 23, 59, 59, 4}));
    EXPECT_EQ(date_at(-0.5), (Date{1969, 12, 31, 23, 59, 59, 3}));
    EXPECT_EQ(web_date(1709251199), "Thu, 29 Feb 2024 23:59:59 GMT");
    EXPECT_EQ(read_web_date("Thu, 29 Feb 2024 23:59:59 GMT"), 1709251199);
    for (const char* no_date : {"", "Thu, 30 Feb 2024 23:59:59 GMT", "Thu, 29 anF 2024 23:59:59 GMT", "2024-02-29"}) {
        EXPECT_FALSE(read_web_date(no_date)) << no_date;
    }
    for (double odd : {1e300, -1e300, double(NAN), double(INFINITY)}) {
        EXPECT_LT(date_at(odd).year, 10001);
    }
    setenv("TZ", "UTC-9:30", 1);
    tzset();
    EXPECT_EQ(utc_offset_minutes(0), 570);
    EXPECT_EQ(local_date(0).minute, 30);
    unsetenv("TZ");
    tzset();
}

TEST(Calendar, reads_moments) {
    EXPECT_EQ(read_utc("2024-02-29T23:59:59Z"), 1709251199);
    EXPECT_EQ(read_utc("2024-02-29 23:59"), 1709251140);
    for (const char* broken : {"", "2024-02-29", "2023-02-29T00:00:00Z", "2024-13-01T00:00:00Z", "2024-01-01T24:00:00Z",
                               "2024-01-01T00:0x:00Z", "-024-01-01T00:00:00Z", "2024-01-01T00:00:0"}) {
        EXPECT_FALSE(read_utc(broken)) << broken;
    }
}

TEST(Random, reaches_both_ends_and_nothing_beyond) {
    int seen[4] = {};
    for (int i = 0; i < 1000; ++i) {
        int64_t n = random_integer(-1, 2);
        ASSERT_TRUE(n >= -1 && n <= 2);
        ++seen[n + 1];
        double r = random_real(2, 3);
        ASSERT_TRUE(r >= 2 && r < 3);
    }
    for (int count : seen) {
        EXPECT_GT(count, 100);
    }
    EXPECT_EQ(random_integer(5, 1), 5);
    random_integer(INT64_MIN, INT64_MAX);
}

}  // namespace
}  // namespace engine
