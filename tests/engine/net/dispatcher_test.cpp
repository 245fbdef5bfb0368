#include "engine/net/dispatcher.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(Dispatcher, asks_the_handlers_or_else_the_chain_and_tells_who_watches) {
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
    dispatcher.watch("petFail", write("watching"));
    dispatcher.watch("petMe", write("watching"));
    dispatcher.watch(*short_life, "petMe", write("gone"));
    short_life.reset();

    auto take = [&](std::string_view json) {
        log.clear();
        return dispatcher.take(*parse_json(json));
    };
    EXPECT_TRUE(take(R"({"t":"petFail"})"));
    EXPECT_EQ(log, "one two watching ");
    EXPECT_FALSE(take(R"({"t":"petMe"})"));
    EXPECT_EQ(log, "a b c watching ");
    EXPECT_FALSE(take(R"({"t":"petMeal"})")) << "its type only begins like one that is watched";
    EXPECT_EQ(log, "a b c ");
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
