#include "engine/base/value.h"
#include "engine/base/deep_json.h"
#include "engine/base/event.h"
#include "engine/base/message_memory.h"
#include "engine/base/random.h"
#include "engine/base/time.h"
#include "engine/base/timers.h"

#include <gtest/gtest.h>

#include <cmath>

namespace engine {
namespace {

Value json(std::string_view s) {
    auto v = parse_json(s);
    EXPECT_TRUE(v) << s;
    return v.value_or(nullptr);
}

TEST(Values, readers_give_the_default_for_everything_that_does_not_fit) {
    Value m = json(
        R"({"i": 7, "whole": 7.0, "real": -7.9, "big": 1e19, "max": 18446744073709551615, "far": -9223372036854775808,
                       "exact": -9000000000000000, "huge": 1e999,
                       "text": "7", "yes": true, "none": null, "list": [1, [2]], "record": {"i": 8}})");
    struct Case {
        const char* key;
        int64_t integer;
        double real;
    };
    for (const Case& c :
         {Case{"i", 7, 7}, Case{"whole", 7, 7}, Case{"real", -7, -7.9}, Case{"big", -1, 1e19},
          Case{"max", -1, 18446744073709551615.0}, Case{"far", -9000000000000000, -9223372036854775808.0},
          Case{"exact", -9000000000000000, -9e15}, Case{"huge", -1, -1}, Case{"text", -1, -1}, Case{"yes", -1, -1},
          Case{"none", -1, -1}, Case{"list", -1, -1}, Case{"missing", -1, -1}}) {
        EXPECT_EQ(integer(m, c.key, -1), c.integer) << c.key;
        EXPECT_EQ(real(m, c.key, -1), c.real) << c.key;
    }
    EXPECT_EQ(text(m, "text"), "7");
    EXPECT_EQ(text(m, "i", "?"), "?");
    EXPECT_TRUE(truth(m, "yes"));
    EXPECT_TRUE(truth(m, "i", true));
    EXPECT_EQ(integer(record(m, "record"), "i"), 8);
    EXPECT_TRUE(record(m, "list").empty());
    EXPECT_TRUE(list(m, "record").empty());
    EXPECT_EQ(as_integer(at(at(at(m, "list"), 1), 0)), 2);
    EXPECT_TRUE(at(at(m, "list"), 99).is_null());
    EXPECT_TRUE(at(at(m, "i"), "i").is_null());
    EXPECT_EQ(as_integer(Value(std::nan("")), 5), 5);
}

TEST(Values, broken_json_is_told_apart_from_odd_json) {
    for (const char* good : {"7", " [] ", "null", "\"\"", "\xEF\xBB\xBF{}", "123456789012345678901234567890"}) {
        EXPECT_TRUE(parse_json(good)) << good;
    }
    std::string deep(100'000, '['), nested = std::string(60, '[') + std::string(60, ']');
    EXPECT_TRUE(parse_json(nested));
    std::string chain = std::string(1000, '[') + std::string(1000, ']');
    EXPECT_FALSE(parse_json(chain));
    EXPECT_TRUE(parse_json(chain, 1024));
    for (std::string_view bad :
         {std::string_view(""), std::string_view("{"), std::string_view("[1,]"), std::string_view("{} x"),
          std::string_view("\"\xFF\""), std::string_view("\"\xE0\xB8\""), std::string_view("nan"),
          std::string_view("1\0", 2), std::string_view(deep)}) {
        EXPECT_FALSE(parse_json(bad)) << bad.substr(0, 20);
    }
}

TEST(Values, records_keep_their_order) {
    Record m = as_record(json(R"({"z": 1, "a": 2, "m": 3})"));
    set(m, "z", 9);
    EXPECT_EQ(write_json(m), R"({"z":9,"a":2,"m":3})");
    EXPECT_TRUE(remove(m, "z"));
    EXPECT_FALSE(remove(m, "z"));
    set(m, "z", 1);
    EXPECT_EQ(write_json(m), R"({"a":2,"m":3,"z":1})");
    EXPECT_EQ(write_json(json(R"({"b": {"y": 1, "x": []}, "a": {}})"), JsonStyle::SORTED),
              R"({"a":{},"b":{"x":[],"y":1}})");
}

TEST(Values, equal_values_have_equal_texts) {
    struct Case {
        const char *a, *b, *text;
    };
    for (const Case& c :
         {Case{"3", "3.0", "3"}, Case{"0", "-0.0", "0"}, Case{"10000000000000000", "1e16", "10000000000000000"},
          Case{"10000000000000000000", "1e19", "10000000000000000000"}, Case{"0.5", "5e-1", "0.5"},
          Case{"[1, {\"a\": 2}]", "[1.0, {\"a\": 2.0}]", "[1,{\"a\":2}]"}, Case{"\"x\"", "\"\\u0078\"", "x"}}) {
        EXPECT_TRUE(same(json(c.a), json(c.b))) << c.a;
        EXPECT_EQ(value_text(json(c.a)), c.text);
        EXPECT_EQ(value_text(json(c.b)), c.text);
    }
    for (const Case& c : {Case{"3", "3.5"}, Case{"3", "\"3\""}, Case{"9007199254740993", "9007199254740992.0"},
                          Case{"1", "true"}, Case{"[1]", "[1, 2]"}, Case{"{\"a\":1,\"b\":2}", "{\"b\":2,\"a\":1}"}}) {
        EXPECT_FALSE(same(json(c.a), json(c.b))) << c.a;
    }
}

TEST(Values, written_json_reads_back_the_same) {
    Record m{{"text", "ก \"้\\\n\x01"}, {"third", 1.0 / 3}, {"small", 5e-324}, {"low", INT64_MIN}, {"none", nullptr}};
    for (JsonStyle style : {JsonStyle::LINE, JsonStyle::INDENTED}) {
        EXPECT_TRUE(same(json(write_json(m, style)), m)) << write_json(m, style);
    }
    for (int i = 0; i < 10'000; ++i) {
        Value r = random_real(-1, 1) * std::pow(10, random_integer(-300, 300));
        ASSERT_EQ(as_real(json(write_json(r))), as_real(r));
    }
    EXPECT_EQ(write_json(List{std::nan(""), INFINITY}), "[null,null]");
    // A text that was cut in the middle of a letter.
    EXPECT_TRUE(parse_json(write_json(Value("\xE0\xB8"))));
}

TEST(Values, whole_reals_become_integers_in_new_containers) {
    Value v = json(R"([1.0, {"a": 2.0, "b": 2.5, "c": 1e16}])");
    Value w = with_integers(v);
    EXPECT_TRUE(w.at(0).is_int64());
    EXPECT_TRUE(at(w.at(1), "a").is_int64());
    EXPECT_TRUE(at(w.at(1), "b").is_double());
    EXPECT_TRUE(at(w.at(1), "c").is_double());
    EXPECT_TRUE(v.at(0).is_double());
}

TEST(MessageMemory, kept_parts_outlive_the_frame) {
    MessageMemory memory;
    Value kept;
    for (int frame = 0; frame < 2000; ++frame) {
        memory.clear();
        // Now and then a burst that needs several blocks.
        int messages = frame % 900 == 0 ? 3000 : 3;
        for (int i = 0; i < messages; ++i) {
            auto m =
                memory.parse(R"({"t": "pc", "name": "a name that is too long to be stored in place", "at": [1, 2.5]})");
            ASSERT_TRUE(m);
            ASSERT_EQ(real(*m, "missing") + as_real(at(at(*m, "at"), 1)), 2.5);
            kept = keep(at(*m, "name"));
        }
    }
    memory.clear();
    EXPECT_EQ(as_text(kept), "a name that is too long to be stored in place");
    EXPECT_FALSE(memory.parse("{"));
}

TEST(MessageMemory, flows_keep_what_they_hear) {
    MessageMemory memory;
    Event<const Value&> arrived;
    Life life;
    std::string name;
    life.start([](Event<const Value&>& event, std::string& out) -> Task<> {
        Value m = co_await event;
        co_await next_frame();
        out = text(m, "name");
    }(arrived, name));
    arrived(*memory.parse(R"({"name": "a name that is too long to be stored in place"})"));
    memory.clear();
    step_clock(0.01);
    Timers::main().run();
    EXPECT_EQ(name, "a name that is too long to be stored in place");
}

}  // namespace
}  // namespace engine
