#include "engine/net/dispatcher.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(Dispatcher, asks_the_first_then_the_handlers_or_else_the_chain) {
    std::string log;
    auto write = [&log](const std::string& what) { return [&log, what](const Value&) { log += what + " "; }; };
    Dispatcher dispatcher("t");
    bool open = true;
    auto short_life = std::make_unique<Life>();
    dispatcher.chain(*short_life, [&](const Value&) { return log += "gone ", true; });
    dispatcher.on(*short_life, "hit", write("gone"));
    dispatcher.chain([&](const Value&) { return log += "a ", false; });
    dispatcher.chain([&](const Value& m) { return log += "b ", open && text(m, "t") == "fly"; });
    dispatcher.chain([&](const Value&) { return log += "c ", false; });
    dispatcher.on("petFail", write("one"));
    dispatcher.on("petFail", write("two"));
    dispatcher.first("pet", write("first"));
    short_life.reset();

    auto take = [&](std::string_view json) {
        log.clear();
        return dispatcher.take(*parse_json(json));
    };
    EXPECT_TRUE(take(R"({"t":"petFail"})"));
    EXPECT_EQ(log, "first one two ");
    EXPECT_FALSE(take(R"({"t":"petMe"})"));
    EXPECT_EQ(log, "first a b c ");
    EXPECT_TRUE(take(R"({"t":"fly"})"));
    EXPECT_EQ(log, "a b ");
    // A type whose handlers are gone goes to the chain again.
    EXPECT_FALSE(take(R"({"t":"hit"})"));
    EXPECT_EQ(log, "a b c ");
    for (std::string_view odd : {"{}", "7", R"({"t":7})", "[]"}) {
        EXPECT_FALSE(take(odd));
        EXPECT_EQ(log, "a b c ");
    }
}

}  // namespace
}  // namespace engine
