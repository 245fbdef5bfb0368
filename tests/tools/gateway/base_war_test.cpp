#include "in_world.h"

#include "engine/base/bytes.h"
#include "gateway/world/world.h"

namespace gateway {
namespace {

struct BaseWar : InWorld {
    void go_on() { EXPECT_EQ(caller.ask("/practice/event?name=war").status, 200); }
    // The next packet of that name; what came before it is forgotten.
    std::string packet(std::string_view name) {
        while (caller.hears("sys")) {
            if (text(caller.last, "name") == "NET_MSG_CTF_" + std::string(name)) {
                return from_hex(text(caller.last, "hex"));
            }
        }
        ADD_FAILURE() << name << " never came";
        return "";
    }
    void wish(int type, int64_t what) {
        caller.say({{"c", "sys"}, {"type", type}, {"hex", to_hex(u32_bytes(uint32_t(what)))}});
    }
};

TEST_F(BaseWar, one_registers_fights_and_is_home_again) {
    land(caller, "lom", {0, 0, 120});
    wish(1418, 1);
    EXPECT_EQ(u32_at(packet("JOIN_RESULT_AC"), 16), 5u) << "there is none yet";
    go_on();
    packet("READY_AC");
    wish(1418, 1);
    EXPECT_EQ(s32_at(packet("JOIN_RESULT_AC"), 12), 0);
    go_on();
    packet("START_2ALL_AC");
    packet("UPDATE_QUEUE_AC");
    ASSERT_TRUE(caller.hears("gateout"));
    EXPECT_EQ(write_json(at(caller.last, "map")), "[222,0]");
    caller.say({{"c", "landin"}});
    EXPECT_EQ(u32_at(packet("SYNC_STATUS_AC"), 8), 2u);
    packet("START_2PLAYERS_FC");
    packet("UPDATE_PLAYERS_VECTOR_FC");
    go_on();
    packet("DONE_AF_AC");
    go_on();
    EXPECT_EQ(u32_at(packet("STATISTICS_FC"), 12), 7u) << "six who play by themselves, and this one";
    packet("REWARD_FC");
    go_on();
    packet("STOP_AC");
    ASSERT_TRUE(caller.hears("gateout"));
    EXPECT_EQ(write_json(at(caller.last, "map")), "[1,0]");

    caller.heard.clear();
    caller.say({{"c", "sysReplay"}});
    std::string first = packet("SYNC_STATUS_AC");
    EXPECT_TRUE(truth(caller.last, "replay"));
    packet("STOP_AC");
    caller.say({{"c", "landin"}});
    caller.say({{"c", "sysInfo"}, {"k", "ctf"}});
    ASSERT_TRUE(caller.hears("sysInfo"));
    EXPECT_EQ(list(caller.last, "me").size(), 1u);
}

TEST_F(BaseWar, those_who_play_by_themselves_take_the_stones) {
    land(caller, "lom", {0, 0, 120});
    go_on();
    wish(1418, 1);
    go_on();
    ASSERT_TRUE(caller.hears("gateout"));
    caller.say({{"c", "landin"}});
    packet("START_2PLAYERS_FC");
    for (int owner = 3; owner == 3;) {
        std::string stone = packet("CROW_AUTHED");
        ASSERT_FALSE(stone.empty());
        owner = u16_at(stone, 32);
    }
}

TEST_F(BaseWar, who_hunts_on_the_field_when_it_begins_fights_as_well) {
    character("lom")["map"] = List{222, 0};
    land(caller, "lom", {0, 0, 0});
    go_on();
    go_on();
    packet("START_2ALL_AC");
    packet("START_2PLAYERS_FC");
    for (int part = 0; part < 3; ++part) {
        go_on();
    }
    packet("STOP_AC");
    ASSERT_TRUE(caller.hears("gateout"));
    EXPECT_EQ(write_json(at(caller.last, "map")), "[1,0]");
}

TEST_F(BaseWar, the_next_one_may_begin_while_the_last_fighters_still_leave) {
    land(caller, "lom", {0, 0, 120});
    constexpr int ALL_PARTS = 5, TO_ITS_FIGHT = 2;
    for (int i = 0; i < ALL_PARTS + TO_ITS_FIGHT; ++i) {
        go_on();
    }
    packet("STOP_AC");
    packet("START_2ALL_AC");
    wait(1.5);
    EXPECT_TRUE(gateway.world().hero("ไฟแรง"));
}

}  // namespace
}  // namespace gateway
