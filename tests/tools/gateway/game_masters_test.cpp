/*
 * Tries the "gm" commands with two players who stand in the village: `caller`, who may use them,
 * and `other`, who may not and on whom their effects are seen. The constructor lands both anew for
 * each test. A command goes through `answers`, whose result names the direct replies in order, and
 * `said` or `feedback` then reads the last reply of a type. What reaches the other player is
 * awaited on his own connection.
 */
#include "gateway/world/thing.h"
#include "in_world.h"

namespace gateway {
namespace {

struct GameMastersTest : InWorld {
    // As a member of the derived struct it is built after the base's gateway, which it needs, and
    // destroyed before it.
    Caller other{gateway};

    GameMastersTest() {
        land(caller, "fah", {0, 0, -70});
        land(other, "lom", {20, 0, -70});
    }
    // Sends the command and reads one field of the last "gmFb" it brought. The text is copied
    // within the same expression, because `said` returns a temporary that is gone at its end.
    std::string feedback(const Value& command, std::string_view field) {
        answers(caller, command);
        return std::string(text(said(caller, "gmFb"), field));
    }
};

TEST_F(GameMastersTest, only_they_may) {
    // Several of these come without the numbers they take elsewhere, such as "mid" and "sid", and
    // are still answered with the denial.
    for (const char* operation :
         {"visible", "eventExp", "mobGen", "mobDel", "makeItem", "charInfo", "kick", "move2pos"}) {
        EXPECT_EQ(answers(other, {{"c", "gm"}, {"op", operation}, {"name", "ฟ้าใส"}}), "gmFb") << operation;
        EXPECT_EQ(text(said(other, "gmFb"), "k"), "deny") << operation;
    }
}

TEST_F(GameMastersTest, hide_from_players_and_monsters) {
    EXPECT_EQ(answers(caller, {{"c", "gm"}, {"op", "visible"}, {"mode", "none"}}), "gmVis");
    EXPECT_EQ(integer(said(caller, "gmVis"), "bits"), 1024);
    ASSERT_TRUE(other.hears("movestate"));
    // 3072 is 1024 + 2048, so the mask keeps two bits of "act" and ignores the rest: hidden means
    // the first is set and the second clear, visible means that both are clear.
    EXPECT_EQ(integer(other.last, "act") & 3072, 1024);
    answers(caller, {{"c", "gm"}, {"op", "visible"}, {"mode", "on"}});
    ASSERT_TRUE(other.hears("movestate"));
    EXPECT_EQ(integer(other.last, "act") & 3072, 0);
}

TEST_F(GameMastersTest, look_after_players) {
    // Two replies of the same type come for one who is here, and `said` gives the later. For one
    // who is away there is a single reply.
    EXPECT_EQ(answers(caller, {{"c", "gm"}, {"op", "charInfo"}, {"name", "ลมหนาว"}}), "gmFb gmFb");
    EXPECT_EQ(text(said(caller, "gmFb"), "k"), "infoFld");
    EXPECT_EQ(answers(caller, {{"c", "gm"}, {"op", "charInfo"}, {"name", "ดาวเหนือ"}}), "gmFb") << "he isn't here";
    // The field is compared as the positive number 4294967295, not as -1.
    EXPECT_EQ(integer(said(caller, "gmFb"), "gaea"), 0xffffffff);

    feedback({{"c", "gm"}, {"op", "chatBlock"}, {"name", "ลมหนาว"}, {"min", 5}}, "k");
    EXPECT_EQ(text(said(caller, "gmFb"), "acc"), "lom");
    // Said while the block of five minutes holds. Zero minutes lift it, and the text heard below
    // must be that of the second line.
    answers(other, {{"c", "chat"}, {"type", 2}, {"text", "ได้ยินไหม"}});
    answers(caller, {{"c", "gm"}, {"op", "chatBlock"}, {"name", "ลมหนาว"}, {"min", 0}});
    answers(other, {{"c", "chat"}, {"type", 2}, {"text", "แล้วตอนนี้ล่ะ"}});
    ASSERT_TRUE(caller.hears("chat"));
    EXPECT_EQ(text(caller.last, "text"), "แล้วตอนนี้ล่ะ");

    answers(caller, {{"c", "gm"}, {"op", "kick"}, {"name", "ลมหนาว"}});
    ASSERT_TRUE(other.hears("kicked"));
    EXPECT_TRUE(truth(other.last, "gm"));
}

TEST_F(GameMastersTest, make_things_and_monsters) {
    // The pong to this very ping ends the listening, so the list of types stays empty.
    EXPECT_EQ(answers(other, {{"c", "ping"}, {"at", 0}}), "");
    answers(caller, {{"c", "gm"}, {"op", "makeItem"}, {"mid", 1}, {"sid", 30}, {"n", 3}, {"to", "ลมหนาว"}});
    ASSERT_TRUE(other.hears("invadd"));
    EXPECT_EQ(feedback({{"c", "gm"}, {"op", "makeItem"}, {"mid", 9999}, {"sid", 1}}, "msg"), "ไม่มีไอเทมนี้");

    // A kind that doesn't live in the village, in the cell where he stands.
    answers(caller, {{"c", "gm"}, {"op", "mobGen"}, {"mid", 0}, {"sid", 7}, {"x", 24}, {"y", 22}});
    // Passes over whoever else is announced until the kind {0, 7} comes, the "mid" and "sid" asked
    // for. It also stops when nothing more is heard, so the check below has to look at the kind
    // again.
    while (caller.hears("crow") && !same(at(caller.last, "cid"), Value{0, 7})) {
    }
    EXPECT_TRUE(same(at(caller.last, "cid"), Value{0, 7}));
    // The message counts what was removed: the one made above, and then nothing.
    EXPECT_EQ(feedback({{"c", "gm"}, {"op", "mobDel"}}, "msg"), "ลบมอนสเตอร์ 1 ตัว");
    EXPECT_EQ(feedback({{"c", "gm"}, {"op", "mobDel"}}, "msg"), "ลบมอนสเตอร์ 0 ตัว");
}

TEST_F(GameMastersTest, move_about_and_change_everybodys_luck) {
    answers(caller, {{"c", "gm"}, {"op", "move2pos"}, {"mid", 1}, {"sid", 0}, {"x", 26}, {"y", 22}});
    Vec3 place = place_in(at(said(caller, "jump"), "pos"));
    EXPECT_NEAR(place.x, 125, 5);
    EXPECT_NEAR(place.z, -75, 5);
    EXPECT_EQ(answers(caller, {{"c", "gm"}, {"op", "move2char"}, {"name", "ลมหนาว"}}), "gmFb jump");
    // A place on the map where he stands is reached by a "jump"; another map takes a "gateout"
    // instead. That leaves him on his way, so he is landed again before the next commands.
    EXPECT_EQ(answers(caller, {{"c", "gm"}, {"op", "move2pos"}, {"mid", 2}, {"sid", 0}}), "gateout");

    land(caller, "fah", {0, 0, -70});
    answers(caller, {{"c", "gm"}, {"op", "eventExp"}, {"rate", 2.5}});
    ASSERT_TRUE(other.hears("gmEvent"));
    // An exact comparison works because 2.5 has an exact binary form.
    EXPECT_EQ(real(at(at(other.last, "ev"), "exp"), "r"), 2.5);
    answers(caller, {{"c", "gm"}, {"op", "eventExp"}, {"end", true}});
    ASSERT_TRUE(other.hears("gmEvent"));
    EXPECT_TRUE(record(other.last, "ev").empty());
}

}  // namespace
}  // namespace gateway
