#include "play/events/relayed.h"

#include "event_game.h"

namespace velkor {
namespace {

struct RelayedTest : EventGame {
    Life life;
    std::vector<std::string> told;
    double heard = 0;

    void listen(const std::string& name) {
        app.part<Relayed>().on(life, name, [this](const Packet& p) {
            told.push_back(p.live ? "live" : p.news ? "news" : "known");
            heard = p.heard;
        });
    }
};

TEST_F(RelayedTest, a_packet_that_is_sent_again_keeps_its_time) {
    listen("MATCH");
    packet("MATCH", "[1]");
    double first = heard;
    wait(3);
    packet("MATCH", "[1]", REPLAYED);
    EXPECT_EQ(heard, first);
    packet("MATCH", "[2]", REPLAYED);
    EXPECT_GT(heard, first);
    packet("MATCH", "[2]", REPLAYED);
    packet("MATCH", "[1]");
    EXPECT_GT(heard, first);
    EXPECT_THAT(told, testing::ElementsAre("live", "known", "news", "known", "live"));
}

TEST_F(RelayedTest, some_packets_are_many_by_their_first_number) {
    auto on = [this](int64_t kind) {
        app.part<Relayed>().on(life, "MANY", kind,
                               [this, kind](const Packet&) { told.push_back(std::to_string(kind)); });
    };
    on(7);
    on(8);
    packet("MANY", ByteRecord(12).u32(8, 8));
    packet("MANY", ByteRecord(11).u32(8, 7));
    packet("MANY", "[7, 8]");
    packet("MANY", "[9]");
    EXPECT_THAT(told, testing::ElementsAre("8", "7"));
}

TEST_F(RelayedTest, records_end_with_the_packet) {
    std::string bytes = ByteRecord(31).u32(4, 7).bytes();
    EXPECT_EQ(records(bytes, 4, 12, 4'000'000'000, 20).size(), 2u);
    EXPECT_EQ(records(bytes, 4, 0, 5, 5).size(), 0u);
    EXPECT_THAT(records(bytes, 4, 14, 5, 5, 2), testing::ElementsAre(testing::SizeIs(14), testing::SizeIs(13)));
    EXPECT_EQ(records(bytes, 40, 4, 5, 5).size(), 0u);
    EXPECT_FALSE(place_at(bytes, 20));
    EXPECT_FALSE(place_at(ByteRecord(12).f32(4, NAN).bytes(), 0));
    EXPECT_EQ(packet_text({{"hex", "a1a2"}}), "กข");
    EXPECT_EQ(packet_text({{"hex", ""}}), "");
}

}  // namespace
}  // namespace velkor
