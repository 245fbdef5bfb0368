/*
 * Drives Net against a FakeService in the same process and checks both ends of the talk: what the
 * service received and what Net reported. FakeService puts its own port into VK_HOST when it is
 * built, so it has to exist before Net dials. The fixture's callbacks collect events and lost
 * connections, and the tests wait with run_until for the state they want. connect() must come
 * before settle(), since settle() sends a mark through the open socket in both directions.
 */
#include "service/net.h"

#include "../engine/files/temporary_folder.h"
#include "engine/net/address.h"
#include "fake_service.h"
#include "service/server_time.h"
#include "updates/app_cfg.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::Not;

// Members are destroyed in reverse order: life first, then the lists its callbacks write to, then
// net, and service with its VK_HOST last.
struct NetTest : testing::Test {
    FakeService service;
    Net net;
    std::vector<std::string> heard;
    int connected = 0;
    std::vector<int> codes;
    Life life;

    NetTest() {
        set_user_folder(fresh_folder("net").path("home"));
        net.ev.connect(life, [this](const Value& m) { heard.push_back(write_json(m)); });
        net.connected.connect(life, [this] { ++connected; });
        net.disconnected.connect(life, [this](int code, const std::string&) { codes.push_back(code); });
    }

    Net::SignIn sign_in() {
        std::optional<Net::SignIn> result;
        // The coroutine gets net and result as parameters. Captures would live in the lambda
        // object, which is gone at the end of this statement, while the coroutine goes on after
        // its co_await.
        life.start([](Net& net, std::optional<Net::SignIn>& result) -> Task<> {
            result = co_await net.login("somchai", "secret 1");
        }(net, result));
        EXPECT_TRUE(run_until([&] { return result.has_value(); }));
        return *result;
    }
    void connect() {
        // After an earlier connect() the old socket may still be open, so is_open() alone could be
        // true at once. The count has to rise before the new caller is known to have arrived.
        int before = service.connections;
        net.connect_gw();
        EXPECT_TRUE(run_until([&] { return net.is_open() && service.connections > before && service.is_open(); }));
    }
    // Everything that was sent by now has arrived.
    void settle() {
        // A WebSocket keeps its messages in order, so when the mark has come, what was sent before
        // it has come too. Both marks are taken out again, or they would turn up in the lists that
        // a test compares.
        size_t before = heard.size();
        service.say({{"t", "end"}});
        EXPECT_TRUE(run_until([&] { return heard.size() > before && heard.back() == R"({"t":"end"})"; }));
        heard.pop_back();
        net.send({{"c", "end"}});
        EXPECT_TRUE(run_until([&] { return service.heard("end") > 0; }));
        service.commands.pop_back();
    }
};

TEST_F(NetTest, signs_in_or_says_why_not) {
    Net::SignIn good = sign_in();
    EXPECT_TRUE(good.ok);
    EXPECT_EQ(net.token, "t+/1");
    EXPECT_EQ(net.user, "Somchai");
    EXPECT_EQ(write_json(service.sign_ins.at(0)), R"({"user":"somchai","pass":"secret 1"})");

    service.status = 401;
    service.sign_in_answer = R"({"ok":false,"msg":"ไอดีผิด"})";
    EXPECT_EQ(sign_in().msg, "ไอดีผิด");
    service.status = 502;
    service.sign_in_answer = "<html>";
    EXPECT_EQ(sign_in().msg, "เซิร์ฟเวอร์ไม่ตอบสนอง (0/502)");
    EXPECT_EQ(net.token, "t+/1") << "what was held before is still good";
}

TEST_F(NetTest, tells_the_gateway_who_calls) {
    // A bare '+' in a query can be read as a space, so the token has to go out as a%2B%2Fb.
    net.token = "a+/b";
    connect();
    EXPECT_THAT(service.gateway_target, HasSubstr("/gw?t=a%2B%2Fb&b=1&d="));
    EXPECT_THAT(service.gateway_target, Not(HasSubstr("&ch=")));
    EXPECT_EQ(service.gateway_origin, "app://velkor");
    std::string id = query_value(service.gateway_target, "d");
    EXPECT_EQ(id.size(), 32u);
    EXPECT_EQ(query_value(service.gateway_target, "f").size(), 16u);

    net.want_ch = 3;
    net.pick = true;
    connect();
    EXPECT_EQ(query_value(service.gateway_target, "d"), id) << "the device keeps its id";
    EXPECT_THAT(service.gateway_target, EndsWith("&ch=3&pick=1"));

    // The first is one character short. The other two have the right length but a character
    // outside 0-9 and a-f, so a check of the length alone would let them through, and a bare '&'
    // would end the parameter early.
    for (const std::string& wrong : {id.substr(1), "x" + id.substr(1), "&" + id.substr(1)}) {
        IniFile damaged(user_files(), "dev.cfg");
        damaged.set("dev", "id", wrong);
        damaged.save();
        connect();
        std::string made = query_value(service.gateway_target, "d");
        EXPECT_EQ(made.size(), 32u);
        EXPECT_EQ(made.find_first_not_of("0123456789abcdef"), made.npos) << "the gateway takes no other";
    }
}

TEST_F(NetTest, hands_on_every_event_of_a_frame_and_skips_the_rest) {
    connect();
    EXPECT_EQ(connected, 1);
    service.player->send(R"([{"t":"a"},5,{"t":"pong","at":1},{"t":"b","n":2.0}])");
    for (const char* broken : {"", "{", "7", "\"x\"", "[[{}]]", R"({"t":)"}) {
        service.player->send(broken);
    }
    // 8388606 opening brackets, just under 8 MiB. A parser that calls itself for each bracket
    // without a limit would run out of stack here.
    service.player->send(std::string((8 << 20) - 2, '['));
    service.say({{"t", "c"}});
    settle();
    EXPECT_THAT(heard, ElementsAre(R"({"t":"a"})", R"({"t":"b","n":2})", R"({"t":"c"})"));
    // Frames are counted, not events: the list, six broken ones, the huge one, c and the mark of
    // settle() make 1 + 6 + 1 + 1 + 1 = 10. The pong in the list is not handed on.
    EXPECT_EQ(net.in_msgs, 10);
    EXPECT_GT(net.rtt_ms, 0);
    EXPECT_TRUE(net.is_open());
}

TEST_F(NetTest, sends_what_nobody_holds_back) {
    std::vector<std::string> seen;
    net.test_sink = [&](const Value& m) { seen.emplace_back(text(m, "c")); };
    // Refuses whatever it is asked about. That stops "attack", yet "move" and the "end" of
    // settle() still reach the service, while test_sink sees all four.
    net.pre_send = [](const Value&) { return false; };
    net.send({{"c", "early"}});
    connect();
    net.send({{"c", "attack"}});
    net.send({{"c", "move"}, {"pos", {1, 2}}});
    settle();
    EXPECT_THAT(seen, ElementsAre("early", "attack", "move", "end"));
    ASSERT_EQ(service.commands.size(), 1u);
    EXPECT_EQ(write_json(service.commands[0]), R"({"c":"move","pos":[1,2]})");
}

TEST_F(NetTest, only_a_close_from_outside_is_news) {
    connect();
    connect();
    EXPECT_EQ(service.heard("logout"), 0) << "a new connection takes no leave";
    net.close();
    EXPECT_TRUE(run_until([&] { return service.heard("logout") == 1; }));
    EXPECT_THAT(codes, ElementsAre());

    connect();
    service.player->close(4004, "elsewhere");
    EXPECT_TRUE(run_until([&] { return !codes.empty(); }));
    EXPECT_THAT(codes, ElementsAre(4004));

    setenv("VK_HOST", "no host", 1);
    // The failure is reported within the call, so -1 is there without a run_until.
    net.connect_gw();
    EXPECT_THAT(codes, ElementsAre(4004, -1));
}

TEST_F(NetTest, measures_the_way_every_five_seconds) {
    connect();
    EXPECT_TRUE(run_until([&] { return service.heard("ping") == 2; }));
    EXPECT_GT(real(service.commands[0], "at"), 0);
}

// Behind a line that stays, nobody may be there any more. After a sleep, or when somebody doubts it, that shows at
// once.
TEST_F(NetTest, gives_up_a_server_that_has_fallen_silent) {
    int ended = 0;
    net.ended.connect(life, [&] { ++ended; });
    enum { WAITS, SLEEPS, DOUBTS };
    for (auto player : {WAITS, SLEEPS, DOUBTS}) {
        connect();
        EXPECT_TRUE(run_until([&] { return service.heard("ping") > 0; }));
        service.say({{"t", "pong"}, {"at", 1}});
        size_t before = heard.size();
        // Pongs do not land in heard. This event follows the pong on the same socket, so once it
        // is heard the pong has arrived too.
        service.say({{"t", "a"}});
        EXPECT_TRUE(run_until([&] { return heard.size() > before; }));
        step_clock(player == SLEEPS ? 1200 : 0);
        if (player == DOUBTS) {
            net.doubt();
        }
        // Taken after the clock has jumped, so the 1200 do not count. With the tolerance of 6,
        // WAITS must end after 54 to 66 seconds and the other two after 11 at most.
        double began = now();
        codes.clear();
        ended = 0;
        EXPECT_TRUE(run_until([&] { return !codes.empty(); }));
        EXPECT_THAT(codes, ElementsAre(1006));
        EXPECT_EQ(ended, 1);
        EXPECT_NEAR(now() - began, player == WAITS ? 60 : 5, 6);
        // Otherwise the next round would find this round's ping and not wait for one of its own.
        service.commands.clear();
    }

    connect();
    codes.clear();
    EXPECT_TRUE(run_until([&] { return !codes.empty(); })) << "also when it says nothing from the start";
}

// What ends at a moment ends by this clock, whatever the device believes.
TEST_F(NetTest, the_sign_in_tells_the_time) {
    // The service's own handler has to go first, or two handlers would answer the same call.
    service.called.disconnect_all();
    service.called.connect(life, [](const std::shared_ptr<HttpCall>& call) {
        call->answer(200, R"({"ok":true,"token":"t"})", {{"Date", "Thu, 31 Dec 2099 17:30:00 GMT"}});
    });
    sign_in();
    EXPECT_NEAR(server_time(), 4102421400, 2);
    // A device time one minute back gives a server time one minute back, so it is the distance
    // between the clocks that counts.
    EXPECT_NEAR(server_time(unix_time() - 60), 4102421340, 2);
    hear_server_time(4102421500);
    EXPECT_NEAR(server_time(), 4102421500, 2);
    // This is 1500 seconds behind what is already known and changes nothing, while the later time
    // above moved the clock on by 100.
    hear_server_time(4102420000);
    EXPECT_NEAR(server_time(), 4102421500, 2) << "it lay in wait while the program slept";
    forget_server_time();
    EXPECT_EQ(server_time(), unix_time());
}

TEST_F(NetTest, a_wrong_date_on_the_device_is_named) {
    TestServer another(make_certificate({"localhost"}));
    // Net exists already, so the host has to be looked up at the sign-in. No handler is attached
    // to this server, so the words below cannot come from an answer.
    setenv("VK_HOST", ("localhost:" + std::to_string(another.port())).c_str(), 1);
    EXPECT_EQ(sign_in().msg, "ตรวจวันที่และเวลาของเครื่อง");
}

}  // namespace
}  // namespace velkor
