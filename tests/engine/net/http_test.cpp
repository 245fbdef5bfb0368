#include "engine/net/http_download.h"
#include "engine/net/http_request.h"
#include "frames.h"

#include <gtest/gtest.h>

#include <fstream>
#include <iterator>

namespace engine {
namespace {

using CallPtr = std::shared_ptr<HttpCall>;

std::string read_data(const std::string& name) {
    std::ifstream file(std::string(TEST_DATA) + "/net/" + name, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

Task<> get(HttpRequest& request, std::string address, HttpAnswer& into, bool& done) {
    into = co_await request.get(address);
    done = true;
}

HttpAnswer answer_to(HttpRequest& request, const std::string& address) {
    HttpAnswer answer;
    bool done = false;
    Life life;
    life.start(get(request, address, answer, done));
    EXPECT_TRUE(run_until([&] { return done; }));
    return answer;
}

TEST(HttpRequest, gets_and_posts_within_a_flow) {
    TestServer server;
    server.called.connect([](const CallPtr& call) {
        std::string seen =
            call->method + " " + call->target + " " + std::string(call->header("x-who")) + " " + call->body;
        call->answer(call->method == "POST" ? 401 : 200, seen, {{"Etag", "\"7\""}});
    });
    HttpRequest request;
    Life life;
    std::vector<HttpAnswer> answers;
    life.start([](TestServer& from, HttpRequest& asked, std::vector<HttpAnswer>& got) -> Task<> {
        got.push_back(co_await asked.get(from.address("https", "/a?b=1"), {{"X-Who", "me"}}));
        got.push_back(co_await asked.post(from.address("https", "/login"), R"({"user":"ก"})"));
        got.push_back(co_await asked.get("file:///etc/passwd"));
        got.push_back(co_await asked.get(from.address("http")));
    }(server, request, answers));
    EXPECT_TRUE(run_until([&] { return answers.size() == 4; }));
    EXPECT_TRUE(answers[0].ok());
    EXPECT_EQ(answers[0].body, "GET /a?b=1 me ");
    EXPECT_EQ(answers[0].header("ETag"), "\"7\"");
    EXPECT_EQ(answers[1].error, NetError::NONE);
    EXPECT_EQ(answers[1].status, 401);
    EXPECT_EQ(answers[1].body, "POST /login  {\"user\":\"ก\"}");
    EXPECT_EQ(answers[2].error, NetError::BAD_ADDRESS);
    EXPECT_EQ(answers[3].error, NetError::BAD_ADDRESS);
}

TEST(HttpRequest, does_one_thing_at_a_time_and_forgets_what_was_cancelled) {
    TestServer server;
    std::vector<CallPtr> calls;
    server.called.connect([&](const CallPtr& call) { calls.push_back(call); });
    HttpRequest request, other;
    Life life;
    HttpAnswer answer;
    bool answered = false, other_answered = false;
    life.start(get(request, server.address("https", "/1"), answer, answered));
    EXPECT_EQ(request.start(server.address("https")), NetError::BUSY);
    EXPECT_EQ(other.start(server.address("https", "/2")), NetError::NONE);
    other.done.connect([&](const HttpAnswer&) { other_answered = true; });
    EXPECT_TRUE(run_until([&] { return calls.size() == 2; }));

    request.cancel();
    EXPECT_EQ(request.start(server.address("https", "/3")), NetError::NONE);
    int heard = 0;
    request.done.connect([&](const HttpAnswer& a) { heard += a.status; });
    EXPECT_TRUE(run_until([&] { return calls.size() == 3; }));
    for (const CallPtr& call : calls) {
        call->answer(call->target == "/1" ? 500 : 200);
    }
    EXPECT_TRUE(run_until([&] { return heard != 0 && other_answered; }));
    EXPECT_EQ(heard, 200);
    EXPECT_FALSE(answered);
}

TEST(HttpRequest, ends_with_the_flow_that_waits_and_may_be_freed_by_whom_it_tells) {
    TestServer server;
    std::vector<CallPtr> calls;
    server.called.connect([&](const CallPtr& call) { calls.push_back(call); });
    auto request = std::make_unique<HttpRequest>();
    HttpAnswer answer;
    bool answered = false;
    {
        Life life;
        life.start(get(*request, server.address("https"), answer, answered));
        EXPECT_TRUE(request->running());
    }
    EXPECT_FALSE(request->running());
    request->done.connect([&](const HttpAnswer&) { request.reset(); });
    request->start(server.address("https"));
    EXPECT_TRUE(run_until([&] { return !calls.empty(); }));
    calls.front()->answer(200, "freed");
    EXPECT_TRUE(run_until([&] { return !request; }));
    EXPECT_FALSE(answered);
}

TEST(HttpRequest, unpacks_answers_up_to_its_limit) {
    TestServer server;
    server.called.connect([packed = read_data("million_a.gz")](const CallPtr& call) {
        EXPECT_EQ(call->header("Accept-Encoding"), "gzip");
        call->answer(200, packed, {{"Content-Encoding", "gzip"}});
    });
    HttpRequest request;
    EXPECT_TRUE(answer_to(request, server.address("https")).body == std::string(1'000'000, 'a'));
    request.largest_body = 999'999;
    HttpAnswer answer = answer_to(request, server.address("https"));
    EXPECT_EQ(answer.error, NetError::TOO_LARGE);
    EXPECT_EQ(answer.body, "");
}

TEST(HttpRequest, has_an_answer_whatever_the_server_does) {
    struct Case {
        std::string name;
        NetError error;
        int status;
        std::function<void(HttpCall&)> answer;
    };
    for (const Case& c : std::vector<Case>{
             {"a redirect", NetError::NONE, 302, [](HttpCall& call) { call.answer(302, {}, {{"Location", "/next"}}); }},
             {"silence", NetError::TIMED_OUT, 0, [](HttpCall& call) { call.write("HTTP/"); }},
             {"half a body", NetError::CUT_OFF, 200,
              [](HttpCall& call) {
                  call.write("HTTP/1.1 200 \r\nContent-Length: 100\r\n\r\nhalf");
                  call.cut();
              }},
             {"no answer", NetError::CUT_OFF, 0, [](HttpCall& call) { call.cut(); }},
             {"nonsense", NetError::CUT_OFF, 0, [](HttpCall& call) { call.write(noise(5000)); }},
             {"endless headers", NetError::TOO_LARGE, 200,
              [](HttpCall& call) {
                  call.write("HTTP/1.1 200 \r\n");
                  for (int i = 0; i < 10'000; ++i) {
                      call.write("Set-Cookie: " + std::string(100, 'a') + "\r\n");
                  }
              }},
             {"broken gzip", NetError::CUT_OFF, 200,
              [](HttpCall& call) { call.answer(200, noise(5000), {{"Content-Encoding", "gzip"}}); }},
         }) {
        SCOPED_TRACE(c.name);
        TestServer server;
        std::vector<CallPtr> calls;
        server.called.connect([&](const CallPtr& call) {
            calls.push_back(call);
            c.answer(*call);
        });
        HttpRequest request;
        request.time_limit = c.error == NetError::TIMED_OUT ? 2 : 15;
        HttpAnswer answer = answer_to(request, server.address("https"));
        EXPECT_EQ(answer.error, c.error);
        EXPECT_EQ(answer.status, c.status);
        EXPECT_EQ(calls.size(), 1u);
    }
}

TEST(HttpRequest, talks_only_to_those_it_trusts) {
    Certificate elsewhere = make_certificate({"elsewhere.example"});
    trust_certificates(elsewhere.text);
    HttpRequest request;
    for (const Certificate& certificate : {make_certificate({"localhost"}), elsewhere}) {
        TestServer server(certificate);
        EXPECT_EQ(answer_to(request, server.address("https")).error, NetError::NOT_TRUSTED);
    }
    std::string nobody = TestServer().address("https");
    EXPECT_EQ(answer_to(request, nobody).error, NetError::NO_CONNECTION);
}

// What came within one frame.
struct Reading {
    std::string file;
    size_t most_in_a_frame = 0;

    void read(HttpDownload& download) {
        size_t before = file.size();
        int pieces = 0;
        for (std::string_view piece; !(piece = download.read()).empty(); ++pieces) {
            EXPECT_LE(piece.size(), 262144u);
            file += piece;
        }
        EXPECT_LE(pieces, 8);
        most_in_a_frame = std::max(most_in_a_frame, file.size() - before);
    }
    void read_all(HttpDownload& download) {
        EXPECT_TRUE(run_until([&] {
            read(download);
            return !download.running();
        }));
    }
};

TEST(HttpDownload, brings_a_large_file_piece_by_piece_and_waits_for_its_reader) {
    TestServer server;
    std::string file = noise(7'000'000);
    server.called.connect([&](const CallPtr& call) {
        EXPECT_EQ(call->header("Accept-Encoding"), "identity");
        call->answer_file(file);
    });
    HttpDownload download;
    EXPECT_EQ(download.start(server.address("https", "/a.pck")), NetError::NONE);
    EXPECT_EQ(download.start(server.address("https")), NetError::BUSY);
    EXPECT_TRUE(run_until([&] { return download.state() == HttpDownload::State::BODY; }));
    EXPECT_EQ(download.length(), 7'000'000u);
    for (int i = 0; i < 100; ++i) {
        run_frame();
    }
    Reading reading;
    reading.read_all(download);
    EXPECT_TRUE(reading.file == file);
    EXPECT_GT(reading.most_in_a_frame, 2'000'000u);
    EXPECT_EQ(download.state(), HttpDownload::State::IDLE);
}

TEST(HttpDownload, goes_on_where_an_earlier_one_broke_off) {
    TestServer server;
    std::string file = noise(1'000'000);
    bool whole = false;
    server.called.connect([&](const CallPtr& call) {
        if (whole) {
            return call->answer_file(file);
        }
        call->write("HTTP/1.1 200 \r\nContent-Length: 1000000\r\n\r\n" + file.substr(0, 600'000));
        call->cut();
    });
    HttpDownload download;
    Reading reading;
    download.start(server.address("https"));
    reading.read_all(download);
    EXPECT_EQ(download.error(), NetError::CUT_OFF);
    EXPECT_EQ(reading.file.size(), 600'000u);
    whole = true;
    download.start(server.address("https"), reading.file.size());
    reading.read_all(download);
    EXPECT_EQ(download.status(), 206);
    EXPECT_EQ(download.length(), 400'000u);
    EXPECT_TRUE(reading.file == file);
    download.start(server.address("https"), reading.file.size());
    reading.read_all(download);
    EXPECT_EQ(download.status(), 416);
    EXPECT_EQ(download.state(), HttpDownload::State::CLOSED);
}

TEST(HttpDownload, knows_no_length_when_none_was_announced) {
    TestServer server;
    server.called.connect([](const CallPtr& call) {
        call->write("HTTP/1.1 200 \r\n\r\nall there is");
        call->hang_up();
    });
    HttpDownload download;
    Reading reading;
    download.start(server.address("https"));
    reading.read_all(download);
    EXPECT_EQ(download.length(), std::nullopt);
    EXPECT_EQ(download.state(), HttpDownload::State::IDLE);
    EXPECT_EQ(reading.file, "all there is");
}

TEST(HttpDownload, takes_any_other_status_for_a_failure) {
    for (int status : {204, 302, 404, 503}) {
        TestServer server;
        server.called.connect([&](const CallPtr& call) {
            call->answer(status, status == 204 ? "" : std::string(5'000'000, 'a'), {{"Location", "/next"}});
        });
        HttpDownload download;
        Reading reading;
        download.start(server.address("https"));
        reading.read_all(download);
        EXPECT_EQ(download.status(), status);
        EXPECT_EQ(download.error(), NetError::REFUSED);
        EXPECT_EQ(reading.file, "");
    }
}

}  // namespace
}  // namespace engine
