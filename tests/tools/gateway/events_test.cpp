/*
 * Plays scenes against the practice gateway with one or two connected players and judges them
 * mostly by the named packets inside its "sys" messages. A scene prepares the character's record
 * where it has to, lands him, then sends commands. Direct replies are read by `answers` followed
 * by `packet`: `answers` empties `heard` each time, so a packet must be read before the next
 * command. What comes later, or to the other player, is awaited with `hears_packet`, which leaves
 * the message in `last`.
 */
#include "engine/base/byte_record.h"
#include "in_world.h"

#include <gmock/gmock.h>

namespace gateway {
namespace {

struct EventsTest : InWorld {
    // The last packet of a name that the player has heard, in bytes.
    static std::string packet(const Caller& player, std::string_view name) {
        // Stays empty when no such packet was heard. It looks only at what has already arrived and
        // waits for nothing.
        std::string found;
        for (const Value& message : player.heard) {
            if (text(message, "name") == name) {
                found = from_hex(text(message, "hex"));
            }
        }
        return found;
    }
    // Passes over packets of other names until the wanted one is in `last`. The patience bounds
    // the whole search but is checked only between messages; the search also ends as soon as
    // `hears` gives up.
    bool hears_packet(Caller& player, std::string_view name, double patience = 60) {
        for (double end = now() + patience; now() < end;) {
            if (!player.hears("sys")) {
                return false;
            }
            if (text(player.last, "name") == name) {
                return true;
            }
        }
        return false;
    }
    static Value number(int type, int64_t n) {
        return {{"c", "sys"}, {"type", type}, {"hex", to_hex(u32_bytes(uint32_t(n)))}};
    }
};

TEST_F(EventsTest, what_one_does_counts_and_brings_titles) {
    // Set before he lands, so that he enters with 18 already counted under 51 and with one map
    // seen; landing then adds the second.
    character("lom")["kept"] = {{"achieved", {{"31", 1}, {"51", 18}}}, {"maps", {{"2,0", true}}}};
    pack("lom", {{{"x", 0}, {"y", 0}, {"id", {1, 18}}, {"n", 9}}});
    caller.heard.clear();
    land(caller, "lom", {-700, 0, 120});
    answers(caller, {{"c", "sysInfo"}, {"k", "act"}});
    EXPECT_EQ(write_json(at(said(caller, "sysInfo"), "b")), R"([["ACTIVITY_REWARDTITLE_0_5",1,false]])")
        << "his second map";
    answers(caller, {{"c", "drug"}, {"x", 0}, {"y", 0}});
    // One use brings the count from 18 to 19. The next makes it 20, and only then does 51 come as
    // completed.
    EXPECT_EQ(u32_at(packet(caller, "NET_MSG_ACTIVITY_UPDATE_VALUE"), 12), 19u);
    answers(caller, {{"c", "drug"}, {"x", 0}, {"y", 0}});
    EXPECT_EQ(u32_at(packet(caller, "NET_MSG_ACTIVITY_UPDATE_COMPLETED"), 8), 51u);

    Caller other(gateway);
    land(other, "fon", {-680, 0, 120});
    answers(caller, number(1411, 0));
    EXPECT_EQ(u32_at(packet(caller, "NET_MSG_ACTIVITY_CHANGE_BADGE_FB"), 8), 0u) << "it isn't his";
    answers(caller, number(1411, 5));
    EXPECT_EQ(u32_at(packet(caller, "NET_MSG_ACTIVITY_CHANGE_BADGE_FB"), 8), 1u);
    // The other player stands 20 away and sent nothing himself, so this shows that the new title
    // is told to those around, not just to its bearer.
    ASSERT_TRUE(hears_packet(other, "NET_MSG_TITLE_NOTIFY_CHANGE"));
    EXPECT_EQ(text(character("lom"), "title"), "นักเดินทาง");
}

TEST_F(EventsTest, the_reward_of_a_day_is_given_once) {
    pack("lom", {{{"x", 0}, {"y", 0}, {"id", {1, 18}}, {"n", 9}}});
    land(caller, "lom", {-700, 0, 120});
    constexpr int TAKE = 1383, USE_THREE = 103;
    answers(caller, number(TAKE, USE_THREE));
    EXPECT_EQ(u32_at(packet(caller, "NET_MSG_ATTENDANCE_TAKEREWARD_FB"), 12), 0u);
    for (int i = 0; i < 3; ++i) {
        answers(caller, {{"c", "drug"}, {"x", 0}, {"y", 0}});
    }
    // `heard` holds only what the third use brought, so the task was completed by that one and not
    // by an earlier one.
    EXPECT_EQ(u32_at(packet(caller, "NET_MSG_ATTENDANCE_TASK_COMPLETED_FC"), 8), 2u);
    // The same request was refused with 0 before the three uses; now it succeeds once, and the
    // repetition gets 0 again.
    for (uint32_t taken : {1u, 0u}) {
        answers(caller, number(TAKE, USE_THREE));
        EXPECT_EQ(u32_at(packet(caller, "NET_MSG_ATTENDANCE_TAKEREWARD_FB"), 12), taken);
    }
}

TEST_F(EventsTest, a_party_goes_through_a_dungeon_with_those_who_play_by_themselves) {
    land(caller, "lom", {415, 0, 650});
    caller.say({{"c", "gate"}, {"id", 5}, {"index", 0}});
    ASSERT_TRUE(caller.hears("partyInvite")) << "nobody goes there alone";
    caller.say({{"c", "partyAnswer"}, {"ans", 0}, {"inv", caller.last}});
    ASSERT_TRUE(hears_packet(caller, "NET_MSG_PVE_ENTRANCE_ACK_AC"));
    // Kept in a variable because each later `hears` replaces `last`, and both the consent and the
    // request to leave must name this instance.
    Value instance = at(list(caller.last, "mp"), size_t(0));
    int64_t me = integer(character("lom"), "id");
    caller.say({{"c", "sys"}, {"type", 1891}, {"mp", {me, 1, instance}}, {"to", "f"}});
    ASSERT_TRUE(caller.hears("gateout"));
    EXPECT_EQ(write_json(at(caller.last, "map")), "[233,0]");
    caller.say({{"c", "landin"}});
    ASSERT_TRUE(hears_packet(caller, "NET_MSG_PVE_MSG_START_STAGE_FC"));
    ASSERT_TRUE(hears_packet(caller, "NET_MSG_PVE_ENTRANCE_STATE_FC"));
    // He and two fellows make 3, though he is the only player connected.
    EXPECT_EQ(as_integer(at(list(caller.last, "mp"), size_t(0))), 3) << "both fellows are here too";
    // Used only for its waiting: he stays until he has been told of a monster in there, and then
    // asks to leave.
    monster(caller);
    caller.say({{"c", "sys"}, {"type", 1916}, {"mp", {me, instance}}, {"to", "f"}});
    ASSERT_TRUE(hears_packet(caller, "NET_MSG_PVE_REMOVE_INDUN_AC"));
    ASSERT_TRUE(caller.hears("gateout"));
    EXPECT_EQ(write_json(at(caller.last, "map")), "[1,0]");
}

TEST_F(EventsTest, one_who_refuses_keeps_all_out_of_the_dungeon) {
    Caller other(gateway);
    land(caller, "lom", {-700, 0, 120});
    land(other, "fon", {-695, 0, 120});
    int64_t friendly = integer(character("fon"), "id");
    caller.say({{"c", "partyInvite"}, {"cha", friendly}, {"opt", {1, 1, 1}}});
    ASSERT_TRUE(other.hears("partyInvite"));
    other.say({{"c", "partyAnswer"}, {"ans", 0}, {"inv", other.last}});
    ASSERT_TRUE(other.hears("party"));
    Value enter{{"c", "x44"}, {"op", "pveEnter"}, {"map", 245}, {"gate", 2}, {"level", 0}, {"num", 0}};
    answers(other, enter);
    // `answers` leaves "sys" out of the types it returns, so silence has to be checked in `heard`
    // itself: null means that no such message came before the pong.
    EXPECT_TRUE(said(other, "sys").is_null()) << "he doesn't lead the party";
    caller.say(enter);
    ASSERT_TRUE(hears_packet(other, "NET_MSG_PVE_ENTRANCE_ACK_AC"));
    Value instance = at(list(other.last, "mp"), size_t(0));
    // The 0 in the middle refuses, where the scene before sent 1. The leader gives no answer of
    // his own, so this one refusal settles it for both.
    other.say({{"c", "sys"}, {"type", 1891}, {"mp", {friendly, 0, instance}}, {"to", "f"}});
    for (Caller* player : {&caller, &other}) {
        ASSERT_TRUE(hears_packet(*player, "NET_MSG_PVE_ENTRANCE_CONFIRM_ACK_AC"));
        EXPECT_EQ(write_json(at(player->last, "mp")), "[2]");
    }
}

}  // namespace
}  // namespace gateway
