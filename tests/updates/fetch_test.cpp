#include "updates/fetch.h"

#include "../engine/files/temporary_folder.h"
#include "../engine/net/frames.h"
#include "engine/base/bytes.h"
#include "engine/base/text.h"
#include "engine/base/workers.h"
#include "engine/crypto/digest.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/resource.h>

#include <csignal>

namespace velkor {
namespace {

using testing::ElementsAre;

struct FetchTest : WithFolder {
    const std::string content = noise(600'000);
    Folder& folder = files;
    TestServer server;
    FileToFetch file{folder, "a.pck", server.address("https", "/a.pck"), int64_t(content.size()),
                     to_hex(sha256(content))};
    std::vector<std::string> ranges;  // what each call asked for
    std::function<void(HttpCall&, size_t turn)> answer;
    std::function<void()> every_ten_seconds;

    FetchTest() {
        folder.write("a.pck", "the older one");
        server.called.connect([this](const std::shared_ptr<HttpCall>& call) {
            ranges.emplace_back(call->header("Range"));
            answer ? answer(*call, ranges.size()) : call->answer_file(content);
        });
    }

    Fetched run() {
        ranges.clear();
        std::optional<Fetched> result;
        Life life;
        life.start([](FileToFetch file, std::optional<Fetched>& result) -> Task<> { result = co_await fetch(file); }(
                                                                            file, result));
        int frame = 0;
        for (double end = real_now() + 30; !result && real_now() < end;) {
            run_frame();
            if (every_ten_seconds && ++frame % 600 == 0) {
                every_ten_seconds();
            }
            finish_background_work();  // the frames are far ahead of the clock
            // Between two attempts nobody needs to wait.
            if (any_connection_open()) {
                std::this_thread::sleep_for(std::chrono::milliseconds(1));
            }
        }
        EXPECT_TRUE(result);
        return result.value_or(Fetched::FAILED);
    }
    void expect_whole() {
        EXPECT_TRUE(folder.read("a.pck") == content);
        EXPECT_FALSE(folder.exists("a.pck.part"));
    }
    void expect_older() { EXPECT_EQ(folder.read("a.pck"), "the older one"); }
};

TEST_F(FetchTest, goes_on_after_being_cut_off_at_any_byte) {
    std::vector<size_t> often;
    for (size_t cut = 40'000; cut < 600'000; cut += 40'000) {
        often.push_back(cut);
    }
    for (std::vector<size_t> cuts :
         {std::vector<size_t>{0, 1, 2, 262'143, 262'144}, {262'145, 0, 599'999, 600'000}, often}) {
        folder.write("a.pck", "the older one");
        answer = [&](HttpCall& call, size_t turn) {
            if (turn > cuts.size()) {
                return call.answer_file(content);
            }
            size_t from = size_t(whole_number(replaced(call.header("Range"), "bytes=", "")));
            size_t end = std::max(from, cuts[turn - 1]);
            call.write(format("HTTP/1.1 %d \r\nContent-Length: %d\r\n\r\n", from ? 206 : 200, content.size() - from) +
                       content.substr(from, end - from));
            call.cut();
            expect_older();
        };
        EXPECT_EQ(run(), Fetched::WHOLE);
        expect_whole();
    }
}

TEST_F(FetchTest, copes_with_every_answer) {
    struct Case {
        const char* name;
        std::string part;  // what an earlier run left
        std::function<void(HttpCall&, size_t)> answer;
        Fetched result;
        std::vector<std::string> ranges;
    };
    const std::string half = content.substr(0, 300'000);
    auto hotel = [](HttpCall& call) { call.answer(200, "<html>Welcome! Please sign in.</html>"); };
    const std::vector<std::string> six_halves(6, "bytes=300000-");
    for (const Case& c : std::vector<Case>{
             {"206", half, nullptr, Fetched::WHOLE, {"bytes=300000-"}},
             {"200 where 206 was due",
              "nonsense",
              [&](HttpCall& call, size_t) { call.answer(200, content); },
              Fetched::WHOLE,
              {"bytes=8-"}},
             {"a full part with other bytes", std::string(600'000, 'x'), nullptr, Fetched::WHOLE, {""}},
             {"a part that is too long", content + "x", nullptr, Fetched::WHOLE, {""}},
             {"all of it is here", content, nullptr, Fetched::WHOLE, {}},
             {"416",
              half,
              [&](HttpCall& call, size_t turn) { turn == 1 ? call.answer(416) : call.answer_file(content); },
              Fetched::WHOLE,
              {"bytes=300000-", ""}},
             {"a hotel's page, then the file",
              half,
              [&](HttpCall& call, size_t turn) { turn < 3 ? hotel(call) : call.answer_file(content); },
              Fetched::WHOLE,
              {"bytes=300000-", "bytes=300000-", "bytes=300000-"}},
             {"a hotel's page for good", half, [&](HttpCall& call, size_t) { hotel(call); }, Fetched::FAILED,
              six_halves},
             {"a page of unknown length", half,
              [](HttpCall& call, size_t) {
                  call.write("HTTP/1.1 200 \r\n\r\n<html>Welcome!</html>");
                  call.hang_up();
              },
              Fetched::FAILED, six_halves},
             {"the whole file in place of a range, of unknown length",
              half,
              [&](HttpCall& call, size_t) {
                  call.write("HTTP/1.1 200 \r\n\r\n" + content);
                  call.hang_up();
              },
              Fetched::WHOLE,
              {"bytes=300000-"}},
             {"416 from a stranger",
              half,
              [](HttpCall& call, size_t) { call.answer(416); },
              Fetched::FAILED,
              {"bytes=300000-", "", "bytes=300000-", "", "bytes=300000-", ""}},
             {"a redirect", half, [](HttpCall& call, size_t) { call.answer(302, {}, {{"Location", "/b.pck"}}); },
              Fetched::FAILED, six_halves},
             {"silence",
              half,
              [&](HttpCall& call, size_t turn) { turn == 1 ? call.write("HTTP/1.1 ") : call.answer_file(content); },
              Fetched::WHOLE,
              {"bytes=300000-", "bytes=300000-"}},
             {"404", half, [](HttpCall& call, size_t) { call.answer(404); }, Fetched::GONE, {"bytes=300000-"}},
         }) {
        SCOPED_TRACE(c.name);
        folder.write("a.pck", "the older one");
        folder.write("a.pck.part", c.part);
        answer = c.answer;
        EXPECT_EQ(run(), c.result);
        EXPECT_EQ(ranges, c.ranges);
        if (c.result == Fetched::WHOLE) {
            expect_whole();
        } else {
            expect_older();
            EXPECT_TRUE(folder.read("a.pck.part") == half) << "the next start goes on from here";
        }
    }
}

TEST_F(FetchTest, takes_no_file_but_the_one_that_was_promised) {
    std::string digest = std::exchange(file.sha256, to_hex(sha256("another")));
    EXPECT_EQ(run(), Fetched::WRONG);
    EXPECT_EQ(ranges.size(), 2u) << "it costs the player money";
    expect_older();
    file.sha256 = digest;
    for (int64_t size : {0, 599'999, 600'001}) {
        file.size = size;
        EXPECT_EQ(run(), Fetched::FAILED);
        expect_older();
    }
    // Nobody says how long it is, and it doesn't end.
    file.size = 100'000;
    answer = [&](HttpCall& call, size_t) { call.write("HTTP/1.1 200 \r\n\r\n" + noise(20'000'000)); };
    EXPECT_EQ(run(), Fetched::WRONG);
    expect_older();
    EXPECT_LT(folder.size("a.pck.part"), 5'000'000);
}

// Some networks let a byte through now and then.
TEST_F(FetchTest, does_not_wait_for_single_bytes) {
    size_t sent = 0;
    std::shared_ptr<HttpCall> first_call;
    server.called.connect([&](const std::shared_ptr<HttpCall>& call) { first_call = first_call ? first_call : call; });
    answer = [&](HttpCall& call, size_t turn) {
        if (turn > 1) {
            return call.answer_file(content);
        }
        call.write(format("HTTP/1.1 200 \r\nContent-Length: %d\r\n\r\n", content.size()));
        every_ten_seconds = [&] { first_call->write(content.substr(sent++, 1)); };
    };
    EXPECT_EQ(run(), Fetched::WHOLE);
    expect_whole();
    EXPECT_EQ(ranges.size(), 2u);
}

// As two clients of one player do that start during an update.
TEST_F(FetchTest, what_another_one_fetches_comes_once_for_both) {
    std::vector<Fetched> results;
    Life other;
    other.start([](FileToFetch file, std::vector<Fetched>& results) -> Task<> {
        results.push_back(co_await fetch(file));
    }(file, results));
    EXPECT_EQ(run(), Fetched::WHOLE);
    EXPECT_THAT(results, ElementsAre(Fetched::WHOLE));
    EXPECT_EQ(ranges.size(), 1u);
    expect_whole();

    // One that was interrupted leaves the rest to whoever waits.
    folder.write("a.pck", "the older one");
    answer = [&](HttpCall& call, size_t turn) { turn == 1 ? other.cut() : call.answer_file(content); };
    other.start([](FileToFetch file) -> Task<> { co_await fetch(file); }(file));
    EXPECT_EQ(run(), Fetched::WHOLE);
    expect_whole();
}

TEST_F(FetchTest, does_without_a_lock_where_none_can_be_made) {
    folder.make_folder("a.pck.lock");
    EXPECT_EQ(run(), Fetched::WHOLE);
    expect_whole();
}

TEST_F(FetchTest, survives_a_full_disk) {
    signal(SIGXFSZ, SIG_IGN);
    rlimit before;
    getrlimit(RLIMIT_FSIZE, &before);
    for (rlim_t room : {0, 1, 262'144, 599'999}) {
        folder.write("a.pck", "the older one");
        rlimit full{room, before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &full);
        EXPECT_EQ(run(), Fetched::NO_SPACE);
        setrlimit(RLIMIT_FSIZE, &before);
        expect_older();
        EXPECT_EQ(run(), Fetched::WHOLE);
        expect_whole();
    }
}

}  // namespace
}  // namespace velkor
