#include "world/summons.h"
#include "engine/base/byte_record.h"
#include "green.h"
#include "world/actors.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr int64_t SPIRIT = 4'000'000'000, OTHERS = 4242;

class SummonsTest : public GreenTest {
protected:
    SummonsTest() {
        world.signals.floated.connect([this](Vec3, const Floating& what) { floated.push_back(in_short(what)); });
        world.summons.hits_me.connect([this](int64_t damage) { lost += damage; });
    }

    static Value message(std::string_view name, const ByteRecord& bytes, bool again) {
        return {{"t", "sys"},
                {"name", "NET_MSG_GCTRL_" + std::string(name)},
                {"hex", to_hex(bytes.bytes())},
                {"replay", again}};
    }
    void packet(std::string_view name, const ByteRecord& bytes, bool again = false) {
        hear(message(name, bytes, again));
    }
    static ByteRecord seen(int64_t id, int64_t owner, float x, size_t size = 176) {
        return ByteRecord(size).u32(12, id).u16(18, 1).u32(32, owner).f32(84, x).f32(96, 1).u32(124, 50);
    }
    void hurt(int64_t by, int kind, int64_t target, int64_t damage, int64_t flag = 0, bool again = false) {
        packet("SUMMON_ATTACK_DAMAGE",
               ByteRecord(28).u32(8, by).u32(12, kind).u32(16, target).u32(20, damage).u32(24, flag), again);
    }
    Actor* find(int64_t id) { return world.actors.summons.find(id); }

    std::vector<std::string> floated;
    int64_t lost = 0;
};

TEST_F(SummonsTest, ItComesWalksAndLeaves) {
    packet("DROP_SUMMON", seen(SPIRIT, 1, 30, 175));
    packet("DROP_SUMMON", seen(SPIRIT, 1, NAN));
    EXPECT_EQ(find(SPIRIT), nullptr);
    packet("DROP_SUMMON", seen(SPIRIT, 1, 30));
    Actor* spirit = find(SPIRIT);
    ASSERT_TRUE(spirit);
    EXPECT_EQ(spirit->label->text(), "ปุย");
    EXPECT_EQ(spirit->position(), Vec3(30, 0, 0));
    EXPECT_THAT(spirit->hp, ElementsAre(50, 50));

    auto walk = [&](float speed) {
        packet("SUMMON_GOTO", ByteRecord(64).u32(8, SPIRIT).f32(32, 30).f32(44, 60).f32(52, 5).f32(56, speed));
    };
    walk(30);
    EXPECT_TRUE(spirit->moving());
    EXPECT_TRUE(spirit->running);
    EXPECT_EQ(spirit->tar, Vec3(60, 0, -5));
    walk(10);
    EXPECT_FALSE(spirit->running);
    packet("SUMMON_UPDATE_STATE", ByteRecord(20).u32(8, SPIRIT).u32(16, 20));
    EXPECT_THAT(spirit->hp, ElementsAre(20, 50));

    hear({{"t", "out"}, {"ids", {{5, SPIRIT}, {6, SPIRIT}, {6, 9}}}});
    EXPECT_EQ(find(SPIRIT), nullptr);
}

TEST_F(SummonsTest, WhatItDoesToOthersIsSeen) {
    packet("DROP_SUMMON", seen(SPIRIT, 1, 30));
    packet("DROP_SUMMON", seen(OTHERS, 7, 50));
    hear({{"t", "crow"}, {"gid", 8}, {"cid", {0, 1}}, {"hp", 300}, {"pos", {20, 0, 0}}});
    hurt(SPIRIT, 2, 8, 120, 6);
    hurt(SPIRIT, 2, 8, 0);
    hurt(OTHERS, 6, SPIRIT, 70, 2);
    hurt(OTHERS, 0, 1, 9);
    hurt(OTHERS, 7, 8, 9);
    packet("SUMMON_ATTACK_AVOID", ByteRecord(20).u32(12, 2).u32(16, 8));
    EXPECT_THAT(floated, ElementsAre("O CRITICAL 120", "M MISS", "T CRITICAL 70", "T 9", "M MISS"));
    EXPECT_EQ(world.actors.crows.find(8)->hp[0], 180);
    EXPECT_EQ(find(SPIRIT)->hp[0], 0);
    EXPECT_EQ(lost, 9);

    floated.clear();
    world.options.dmg_num = false;
    hurt(OTHERS, 2, 8, 5);
    hurt(SPIRIT, 2, 8, 5);
    EXPECT_THAT(floated, ElementsAre("O 5"));
}

// The server tells the last packets again whenever a window of an event opens.
TEST_F(SummonsTest, WhatIsToldAgainChangesNothingThatWasSeen) {
    packet("DROP_SUMMON", seen(OTHERS, 7, 50));
    packet("DROP_SUMMON", seen(SPIRIT, 1, 30));
    hear({{"t", "out"}, {"ids", {{6, OTHERS}}}});
    packet("DROP_SUMMON", seen(OTHERS, 7, 50), true);
    packet("DROP_SUMMON", seen(SPIRIT, 1, 90), true);
    packet("DROP_SUMMON", seen(5, 1, 10), true);
    hurt(SPIRIT, 0, 1, 9, 0, true);
    packet("FAILED_DROP_SUMMON", ByteRecord(16).u32(12, 1), true);
    EXPECT_EQ(find(OTHERS), nullptr);
    EXPECT_EQ(find(SPIRIT)->position().x, 30);
    EXPECT_TRUE(find(5));
    EXPECT_EQ(lost, 0);
    EXPECT_THAT(floated, IsEmpty());
    EXPECT_THAT(said, IsEmpty());
    packet("FAILED_DROP_SUMMON", ByteRecord(16).u32(12, 1));
    EXPECT_THAT(said, ElementsAre("เลเวลสัตว์อัญเชิญสูงกว่าที่สกิลอัญเชิญเรียกได้"));

    // Those of this map aren't on the next one.
    auto& next = Tree::main().root().add<World>(me);
    next.on_event(message("DROP_SUMMON", seen(SPIRIT, 1, 30), true));
    EXPECT_THAT(next.actors.summons.all(), IsEmpty());
}

}  // namespace
}  // namespace velkor
