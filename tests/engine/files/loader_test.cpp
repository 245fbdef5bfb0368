#include "engine/files/loader.h"

#include "temporary_folder.h"

#include <latch>

namespace engine {
namespace {

class LoaderTest : public WithFolder {
protected:
    LoaderTest() { tree.add_packaged(std::make_unique<PackagedFolder>(root)); }
    ~LoaderTest() override { finish_background_work(); }

    std::optional<std::string> decode(std::string bytes) {
        ++decoded;
        return bytes == "broken" ? std::nullopt : std::optional(bytes + "!");
    }

    Resources tree;
    std::atomic<int> decoded = 0;
    Loader<std::string> loader{[this](std::string bytes) { return decode(std::move(bytes)); }, tree};
};

TEST_F(LoaderTest, reads_a_path_once_for_all_who_ask) {
    files.write("a", "a");
    Loading<std::string> nothing, one = loader.load("a"), two = loader.load("a");
    EXPECT_EQ(nothing.state(), LoadState::INVALID);
    EXPECT_EQ(one.state(), LoadState::IN_PROGRESS);
    EXPECT_FALSE(one.result());
    finish_background_work();
    EXPECT_EQ(one.state(), LoadState::LOADED);
    EXPECT_EQ(one.fraction(), 1);
    EXPECT_EQ(*two.result(), "a!");

    // The result alone keeps it shared; with its last user it goes.
    std::shared_ptr<const std::string> result = one.result();
    one = two = nothing;
    EXPECT_EQ(loader.load("a").result(), result);
    EXPECT_EQ(decoded, 1);
    result.reset();
    EXPECT_TRUE(loader.load("a").in_progress());
}

TEST_F(LoaderTest, tries_again_after_a_failure) {
    files.write("a", "broken");
    Loading<std::string> first = loader.load("a"), missing = loader.load("missing");
    finish_background_work();
    EXPECT_EQ(first.state(), LoadState::FAILED);
    EXPECT_EQ(missing.state(), LoadState::FAILED);
    EXPECT_FALSE(first.result());
    files.write("a", "whole");
    Loading<std::string> second = loader.load("a");
    finish_background_work();
    EXPECT_EQ(*second.result(), "whole!");
    EXPECT_EQ(first.state(), LoadState::FAILED);
}

TEST_F(LoaderTest, reads_nothing_that_nobody_waits_for) {
    files.write("a", "a");
    std::latch go(1);
    for (int i = 0; i < 8; ++i) {  // keeps all workers busy
        run_in_background([&] { return go.wait(), 0; }, [](int) {});
    }
    loader.load("a");
    go.count_down();
    finish_background_work();
    EXPECT_EQ(decoded, 0);
}

TEST_F(LoaderTest, flows_wait_for_it) {
    files.write("a", "a");
    files.write("b", "b");
    std::string got;
    Life life, ended;
    auto flow = [](Loader<std::string>& from, std::string& to) -> Task<> {
        Loading<std::string> a = from.load("a"), b = from.load("b");
        to += *co_await b;
        to += *co_await a;
        to += *co_await from.load("a");
        to += co_await from.load("missing") ? "found" : "missing";
    };
    life.start(flow(loader, got));
    ended.start(flow(loader, got));
    ended.end();
    EXPECT_EQ(got, "");
    finish_background_work();
    EXPECT_EQ(got, "b!a!a!missing");
}

}  // namespace
}  // namespace engine
