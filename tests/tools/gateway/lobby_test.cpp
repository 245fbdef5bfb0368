/*
 * Checks what a player goes through before he is in the world: signing in, connecting, choosing a
 * channel, and making, deleting and joining characters. `sign_in` yields a token that `connect`
 * needs, while `enter` takes an account as far as its list of characters. The last test brings on
 * troubles of the line, either through the name at sign-in or by requests to the gateway while
 * connected, and watches what still arrives.
 */
#include "caller.h"

#include <gmock/gmock.h>

namespace gateway {
namespace {

using testing::Contains;

struct LobbyTest : testing::Test {
    // Declared before the caller, who is built from it and must be gone before it is destroyed.
    TestGateway gateway;
    Caller caller{gateway};
};

TEST_F(LobbyTest, lets_in_whom_it_knows) {
    EXPECT_FALSE(truth(caller.sign_in("lom", "fon"), "ok"));
    // Capitals in the name don't matter, and the reply gives the account's name in small letters.
    Value reply = caller.sign_in("LOM", "lom");
    EXPECT_EQ(text(reply, "user"), "lom");
    caller.connect("invented");
    EXPECT_TRUE(caller.is_closed());
    EXPECT_EQ(caller.closed, 4001);
    // The token is a good one, as its use further down shows; only the third argument makes the
    // gateway close, with 4009 instead of 4001.
    caller.connect(text(reply, "token"), "", "https://elsewhere");
    EXPECT_TRUE(caller.is_closed());
    EXPECT_EQ(caller.closed, 4009);

    caller.connect(text(reply, "token"), "&ch=2&pick=1");
    // With "pick" in the address the channels are offered first, and "login" comes only as the
    // answer to the choice.
    ASSERT_TRUE(caller.hears("chans"));
    EXPECT_TRUE(truth(caller.last, "pick"));
    EXPECT_TRUE(truth(caller.answer({{"c", "pick"}, {"ch", 4}}, "login"), "ok"));
    EXPECT_TRUE(caller.hears("chars"));
    EXPECT_EQ(list(caller.last, "list").size(), 2u);

    Caller second(gateway);
    second.enter("lom");
    EXPECT_TRUE(caller.hears("replaced"));
    EXPECT_TRUE(caller.is_closed());
    EXPECT_EQ(caller.closed, 4004);
}

TEST_F(LobbyTest, a_browser_can_sign_in_for_the_app) {
    EXPECT_FALSE(truth(*parse_json(caller.ask("/play-api/app-sso?n=1f").body), "ok"));
    // The same "n" ties the browser's sign-in to the app's question: before it the app is told no,
    // afterwards it gets a user and a token that connects.
    caller.ask("/auth/google?to=app&n=1f&as=dao");
    Value reply = *parse_json(caller.ask("/play-api/app-sso?n=1f").body);
    EXPECT_EQ(text(reply, "user"), "dao");
    caller.connect(text(reply, "token"));
    EXPECT_TRUE(caller.hears("chars"));
}

TEST_F(LobbyTest, refuses_names_and_counts_cards) {
    caller.enter("mai");
    struct Case {
        std::string_view name;
        int code;
    };
    // The first name already belongs to the character of "lom". None of the five refusals takes up
    // a place, since six creations still succeed afterwards.
    for (Case c : {Case{"ลมหนาว", 2}, {"ก", 3}, {"a b", 7}, {"AdminJa", 8}, {"GMตัวจริง", 11}}) {
        Value answer = caller.answer({{"c", "create"}, {"cls", 2}, {"name", c.name}}, "charNew");
        EXPECT_EQ(integer(answer, "code"), c.code) << c.name;
    }
    for (int i = 0; i < 6; ++i) {
        std::string name = "ดาว" + std::to_string(i);
        EXPECT_TRUE(truth(caller.answer({{"c", "create"}, {"cls", i}, {"name", name}}, "charNew"), "ok"));
    }
    // This name is new, so it is refused for the number of characters: six are there already.
    EXPECT_EQ(integer(caller.answer({{"c", "create"}, {"name", "ดาว7"}}, "charNew"), "code"), 4);

    // What the file keeps is what the next gateway knows.
    Value characters = caller.answer({{"c", "chars"}}, "chars");
    // A second reader of the same folder, while the gateway still runs: the characters must be in
    // the file by now, not just when it closes.
    Accounts accounts(gateway.folder);
    EXPECT_EQ(accounts.find("mai")->characters.size(), 6u);
    int64_t id = integer(at(at(characters, "list"), 3), "id");
    // Index 3 is the fourth character. Five are left, so the 1 in "remain" isn't the number of
    // characters.
    EXPECT_EQ(integer(caller.answer({{"c", "chaDel"}, {"id", id}, {"pass2", ""}}, "chaDel"), "remain"), 1);
}

TEST_F(LobbyTest, the_first_second_password_counts_from_then_on) {
    caller.enter("fon");
    int64_t id = integer(at(at(caller.last, "list"), size_t(0)), "id");
    // The caller names the type of message to wait for, because a refusal comes as "error" and a
    // success as "me".
    auto join = [&](std::string_view pass2, std::string_view answer) {
        return caller.answer({{"c", "join"}, {"id", id}, {"pass2", pass2}}, answer);
    };
    // A refused attempt doesn't become the password, or "2468" would fail in the next line.
    join("12", "error");
    EXPECT_EQ(integer(join("2468", "me"), "cha"), id);
    EXPECT_EQ(integer(join("2468", "me"), "cha"), id) << "the first answer may have been lost";
    // Once he has joined, a character can't be deleted from the same connection.
    EXPECT_EQ(text(caller.answer({{"c", "chaDel"}, {"id", id}}, "chaDel"), "code"), "state");
    caller.enter("fon");
    join("1111", "error");
    join("2468", "me");
}

TEST_F(LobbyTest, trouble_comes_where_it_was_asked_for) {
    // Troubles follow the account's name after a plus sign. Here the line is cut with code 4007
    // where "chars" would come, so "login" must still have been heard.
    caller.connect(text(caller.sign_in("lom+cut=chars,code=4007", "lom"), "token"));
    EXPECT_TRUE(caller.is_closed());
    EXPECT_EQ(caller.closed, 4007);
    EXPECT_THAT(caller.heard, Contains(testing::ResultOf([](const Value& m) { return text(m, "t"); }, "login")));

    caller.connect(text(caller.sign_in("lom+queue=2,repeat=1", "lom"), "token"));
    ASSERT_TRUE(caller.hears("queueDone"));
    // With repeat=1 an answer comes twice. The unknown command has no "chars" of its own to give,
    // so the wait after it is met by the copy.
    EXPECT_EQ(caller.answer({{"c", "chars"}}, "chars"), caller.answer({{"c", "nothing"}}, "chars"));

    // What is lost stays away, and what was said in a tunnel arrives behind it, in its order.
    auto ping = [&](int at) { return integer(caller.answer({{"c", "ping"}, {"at", at}}, "pong"), "at"); };
    caller.ask("/practice/trouble?who=lom&repeat=0&loss=1");
    caller.say({{"c", "ping"}, {"at", 1}});
    caller.ask("/practice/trouble?who=lom&loss=0&tunnel=1");
    // Getting 2 and not 1 shows that the lost ping isn't delivered late.
    EXPECT_EQ(ping(2), 2);
    for (int at : {3, 4, 5, 6, 7}) {
        caller.say({{"c", "ping"}, {"at", at}});
    }
    for (int at : {3, 4, 5, 6, 7}) {
        ASSERT_TRUE(caller.hears("pong"));
        EXPECT_EQ(integer(caller.last, "at"), at);
    }
    caller.ask("/practice/trouble?who=lom&repeat=1&tunnel=0");

    // Settings for one account add up: the queue from the sign-in is still there, what was set to
    // 0 isn't listed, and the new one joins them.
    EXPECT_EQ(caller.ask("/practice/trouble?who=lom&lost=pong").body, "repeat=1,queue=2,lost=pong\n");
    // Without "who" none of the settings of "lom" are listed, and the bare request after it comes
    // back empty, with the delay gone.
    EXPECT_EQ(caller.ask("/practice/trouble?delay=9").body, "delay=9\n");
    EXPECT_EQ(caller.ask("/practice/trouble").body, "\n");
    EXPECT_EQ(caller.ask("/practice/kick?who=lom").status, 200);
    // Waited for so that he is really out before the second kick, which then finds nobody and gets
    // 404.
    EXPECT_TRUE(caller.hears("kicked"));
    EXPECT_EQ(caller.ask("/practice/kick?who=lom").status, 404);
}

}  // namespace
}  // namespace gateway
