/*
 * Takes players through the gateway's events: matches, the war for land and a machine that
 * certifies for a club. `go_on` moves an event to its next stage by a request, so no test waits
 * for the timetable. In a match the first stage opens it for "join" and the second sends the call,
 * which is answered by "ruok"; "gateout" and "landin" then bring the player onto the field.
 * `packet` awaits each step in turn and drops what it passes, so steps must be awaited in the
 * order they come.
 */
#include "in_world.h"

#include "engine/base/bytes.h"
#include "gateway/world/match_result.h"
#include "gateway/world/world.h"

namespace gateway {
namespace {

struct Matches : InWorld {
    void go_on(const std::string& which) { EXPECT_EQ(caller.ask("/practice/event?name=" + which).status, 200); }
    // The next packet of that name and kind; what came before it is forgotten.
    Value packet(std::string_view name, int64_t kind) {
        constexpr double PATIENCE = 120;
        for (double end = now() + PATIENCE; now() < end && caller.hears("sys");) {
            const Value& m = caller.last;
            // The kind is the first element of "mp" where the message has that list; otherwise it
            // is the number at byte 8 of the packet.
            int64_t its =
                at(m, "mp").is_array() ? as_integer(at(at(m, "mp"), size_t(0))) : u32_at(from_hex(text(m, "hex")), 8);
            if (text(m, "name") == "NET_MSG_GCTRL_" + std::string(name) && its == kind) {
                return m;
            }
        }
        ADD_FAILURE() << name << " " << kind << " never came";
        return nullptr;
    }
    // Speaks for `caller` alone; other players have to send the same message themselves. "ok"
    // matters to "ruok" and is sent along with the rest.
    void say(std::string_view op, int script, bool ok = true) {
        caller.say({{"c", "match"}, {"op", op}, {"script", script}, {"ok", ok}});
    }
};

// The first two are scripts for `say`, the others kinds for `packet`. The names below lack the
// beginning that `packet` puts before them.
constexpr int FLAG = 1, ARENA = 2, FAULT = 0, WORDS = 7, CALL = 8, OWN_STATE = 22;
constexpr const char *SYSTEM = "MATCHING_SYSTEM", *CONTENTS = "INSTANCE_CONTENTS",
                     *VALUES = "INSTANCE_CONTENTS_MSGPACK";

TEST_F(Matches, a_match_needs_everybody) {
    land(caller, "lom", {0, 0, 120});
    say("join", FLAG);
    // Nothing is open yet, so joining is a fault. After the next stage the same command is
    // accepted.
    packet(SYSTEM, FAULT);
    go_on("flag");
    say("join", FLAG);
    packet(SYSTEM, OWN_STATE);
    say("join", FLAG);
    EXPECT_EQ(u32_at(from_hex(text(packet(SYSTEM, OWN_STATE), "hex")), 12), 0u) << "the second time takes it back";
    // Joining is a switch: in, out, and now in again, so that he is among those called.
    say("join", FLAG);
    go_on("flag");
    packet(SYSTEM, CALL);
    land(caller, "lom", {0, 0, 120});
    packet(SYSTEM, CALL);  // he may have been on his way when it came
    say("ruok", FLAG, false);
    // His refusal comes back as one more call, this time with 1 in byte 24.
    EXPECT_EQ(u8_at(from_hex(text(packet(SYSTEM, CALL), "hex")), 24), 1);
}

TEST_F(Matches, players_are_divided_into_teams) {
    Caller other(gateway);
    land(caller, "lom", {0, 0, 120});
    land(other, "fon", {0, 0, 120});
    go_on("flag");
    for (Caller* player : {&caller, &other}) {
        player->say({{"c", "match"}, {"op", "join"}, {"script", FLAG}});
    }
    packet(SYSTEM, OWN_STATE);
    go_on("flag");
    packet(SYSTEM, CALL);
    for (Caller* player : {&caller, &other}) {
        player->say({{"c", "match"}, {"op", "ruok"}, {"script", FLAG}, {"ok", true}});
    }
    for (Caller* player : {&caller, &other}) {
        ASSERT_TRUE(player->hears("gateout"));
        player->answer({{"c", "landin"}}, "mystate");
    }
    wait(0.5);
    auto side = [this](const char* account) { return gateway.world().hero(text(character(account), "name"))->side; };
    // Who gets which side isn't settled, so the sum is checked: 1 + 2 or 2 + 1, while two on the
    // same side would give 2 or 4.
    EXPECT_EQ(side("lom") + side("fon"), 1 + 2);

    caller.say({{"c", "timerBox"}, {"p1", LEAVE_FIELD}, {"ans", 0}});
    ASSERT_TRUE(other.hears("pkDel")) << "at home nobody would take it back";
    EXPECT_EQ(at(other.last, "cha"), at(character("lom"), "id"));
}

TEST_F(Matches, the_timetable_leaves_one_that_runs_alone) {
    constexpr double A_ROUND = Timetable::ROUND * 60;
    land(caller, "lom", {0, 0, 120});
    go_on("flag");
    say("join", FLAG);
    packet(SYSTEM, OWN_STATE);
    // Lets a whole round pass at one stroke instead of waiting for it.
    gateway.tick(A_ROUND);
    // He has joined already, so the first command takes him out (0) and the second puts him back
    // (1). Both answers show that the match is still at the stage of joining.
    for (uint32_t own : {0u, 1u}) {
        say("join", FLAG);
        EXPECT_EQ(u32_at(from_hex(text(packet(SYSTEM, OWN_STATE), "hex")), 12), own) << "it still takes players";
    }
}

TEST_F(Matches, the_arena_is_for_clubs) {
    land(caller, "lom", {0, 0, 120});
    go_on("arena");
    say("join", ARENA);
    // Without a club he gets words instead of a state; once he has founded one, the same command
    // lets him in.
    packet(SYSTEM, WORDS);
    caller.say({{"c", "clubNew"}, {"name", "ทดสอบ"}});
    say("join", ARENA);
    packet(SYSTEM, OWN_STATE);
    go_on("arena");
    packet(SYSTEM, CALL);
    say("ruok", ARENA);
    ASSERT_TRUE(caller.hears("gateout"));
    EXPECT_EQ(write_json(at(caller.last, "map")), "[180,0]");
    caller.say({{"c", "landin"}});
    EXPECT_EQ(u32_at(from_hex(text(packet(CONTENTS, 0), "hex")), 24), 4u);
    packet(CONTENTS, 7);
    go_on("arena");
    packet(VALUES, 2);
    packet(VALUES, 13);
    packet(VALUES, 15);
    // The value sent back as "p1" is the fourth element of the packet awaited just before, so
    // nothing else may be heard in between.
    caller.say(
        {{"c", "timerBox"}, {"dest", 1}, {"inst", 0}, {"p1", at(at(caller.last, "mp"), 3)}, {"p2", 0}, {"ans", 0}});
    ASSERT_TRUE(caller.hears("gateout"));
    caller.say({{"c", "landin"}});
    say("custom", ARENA);
    // A packet that didn't come would be null here, not an object.
    EXPECT_TRUE(packet(VALUES, 11).is_object());
}

TEST_F(Matches, there_is_news_of_the_war_for_land) {
    land(caller, "lom", {0, 0, 120});
    go_on("land");
    go_on("land");
    // `packet` can't be used for this one: its "mp" begins with a list, not with a kind. Reading
    // ends at the full name or when nothing more is heard.
    while (text(caller.last, "name") != "NET_MSG_GCTRL_CLUB_GUID_BATTLE_REMAIN_BRD" && caller.hears("sys")) {
    }
    EXPECT_GT(as_real(at(at(at(at(caller.last, "mp"), size_t(0)), size_t(0)), 1)), 0) << write_json(caller.last);
}

TEST_F(Matches, whoever_left_the_machine_may_try_again) {
    constexpr int64_t BEGUN = 1, GONE_AWAY = 14;
    constexpr Vec3 BESIDE{38, 0, 140}, AWAY{38, 0, -100};
    pack("lom", {{{"x", 0}, {"y", 0}, {"id", {310, 9}}, {"n", 1}}});
    land(caller, "lom", triple(BESIDE));
    // The kind serves to find the villager among those announced on landing; the command needs his
    // "gid".
    Value machine = villager(caller, {9, 54});
    caller.say({{"c", "clubNew"}, {"name", "ทดสอบ"}});
    Hero& hero = *gateway.world().hero(text(character("lom"), "name"));
    caller.say({{"c", "cdCertify"}, {"npc", machine}});
    packet("CLUB_CD_CERTIFY_FB", BEGUN);
    // Moves him in the world directly, without a command: 240 along z, far enough to break off
    // what has begun.
    hero.jump(AWAY);
    // Awaited before he returns, so that his absence has been noticed and the second attempt
    // starts afresh.
    packet("CLUB_CD_CERTIFY_FB", GONE_AWAY);
    hero.jump(BESIDE);
    caller.say({{"c", "cdCertify"}, {"npc", machine}});
    packet("CLUB_CD_CERTIFY_FB", BEGUN);
}

}  // namespace
}  // namespace gateway
