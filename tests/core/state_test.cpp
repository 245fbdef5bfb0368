// What many windows ask of the game's state.
#include "../app/played.h"
#include "core/answers.h"
#include "core/ask.h"
#include "core/bag.h"
#include "core/game_texts.h"
#include "core/party.h"
#include "core/players.h"
#include "core/quests.h"
#include "core/sys_info.h"
#include "hud/chat.h"
#include "hud/phone.h"
#include "lobby/session.h"
#include "service/replies.h"
#include "service/time_left.h"
#include "windows/deeds.h"
#include "world/actors.h"
#include "world/world.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct StateTest : Played {
    std::vector<std::string> heard;
    Life asking;

    static Task<> ask_for(StateTest& test, Value command, std::string type, std::string by) {
        std::optional<Value> answer = co_await ask(std::move(command), std::move(type), std::move(by), 2);
        test.heard.push_back(answer ? write_json(*answer) : "silence");
    }
    std::vector<std::string> take_heard() { return std::exchange(heard, {}); }
};

TEST_F(StateTest, an_answer_is_about_what_was_asked) {
    asking.start(ask_for(*this, {{"c", "postTake"}, {"id", 5}}, "postTakeFb", "id"));
    asking.start(ask_for(*this, {{"c", "x44"}, {"op", "petDual"}}, "x44/petDual", ""));
    EXPECT_EQ(sent.size(), 2);
    take(R"({"t":"postTakeFb","id":4,"fb":1})");
    take(R"({"t":"x44","k":"petStyle"})");
    EXPECT_THAT(take_heard(), IsEmpty());
    take(R"({"t":"postTakeFb","id":5,"fb":1})");
    take(R"({"t":"x44","k":"petDual","fb":2})");
    EXPECT_THAT(take_heard(),
                ElementsAre(R"({"t":"postTakeFb","id":5,"fb":1})", R"({"t":"x44","k":"petDual","fb":2})"));

    asking.start(ask_for(*this, {{"c", "postTake"}, {"id", 5}}, "postTakeFb", "id"));
    wait(1);
    take(R"({"t":"postTakeFb","id":4})");
    wait(0.9);
    EXPECT_THAT(take_heard(), IsEmpty());
    wait(0.2);
    EXPECT_THAT(take_heard(), ElementsAre("silence")) << "another answer doesn't make it wait longer";
}

TEST_F(StateTest, nobody_waits_for_an_answer_when_the_line_has_ended) {
    Deeds deeds;
    deeds.start("take", [this] { return ask_for(*this, {{"c", "postTake"}, {"id", 5}}, "postTakeFb", "id"); });
    EXPECT_TRUE(deeds.running("take"));
    net().ended();
    EXPECT_FALSE(deeds.running("take")) << "its button would sleep for ever";
    wait(3);
    EXPECT_THAT(take_heard(), IsEmpty());
}

TEST_F(StateTest, information_is_asked_for_once_a_frame) {
    std::vector<std::string> changes;
    Life life;
    app.sys_info.changed.connect(life, [&](const std::string& key) { changes.push_back(key); });
    app.sys_info.ask("att");
    app.sys_info.ask("att");
    app.sys_info.ask("ctf");
    EXPECT_EQ(sent.size(), 2);
    wait(0.1);
    app.sys_info.ask("att");
    EXPECT_EQ(sent.size(), 3);
    EXPECT_TRUE(app.sys_info.info("att").empty());
    take(R"({"t":"sysInfo","k":"att","info":[3]})");
    EXPECT_EQ(list(app.sys_info.info("att"), "info").size(), 1);
    EXPECT_THAT(changes, ElementsAre("att"));
}

TEST_F(StateTest, texts_of_the_game_have_arguments) {
    std::string first = game_text("BASIC_SEX"), second = game_text("BASIC_SEX", 1);
    EXPECT_FALSE(first.empty());
    EXPECT_NE(first, second);
    EXPECT_EQ(game_text("BASIC_SEX", 9), first);
    EXPECT_EQ(game_text("BASIC_SEX", 9, "?"), "?");
    EXPECT_EQ(filled(game_text("NO_SUCH_TEXT", 0, "ซื้อ %1% ได้ %2%%%"), {"ดาบ", "5"}), "ซื้อ ดาบ ได้ 5%");
}

TEST_F(StateTest, time_runs_out) {
    TimeLeft left(3725.5);
    EXPECT_EQ(left.text(), "1:02:05");
    wait(1);
    EXPECT_EQ(left.text(), "1:02:04");
    EXPECT_EQ(TimeLeft(90, unix_time() - 30).text(), "1:00");
    EXPECT_TRUE(TimeLeft().over());
    EXPECT_EQ(TimeLeft(-5).text(), "0:00");
}

TEST_F(StateTest, what_is_state_is_heard_while_a_map_loads) {
    app.now.world = &app.add<World>(app.own_character.me);
    app.now.in_world = false;
    int watched = 0;
    app.dispatcher.watch(asking, "crow", [&](const Value&) { ++watched; });
    take(R"({"t":"money","money":70})");
    take(R"({"t":"crow","gid":5,"cid":[0,1],"pos":[0,0,0]})");
    EXPECT_EQ(app.bag.money(), 70);
    EXPECT_EQ(watched, 1);
    EXPECT_FALSE(app.now.world->actors.crows.find(5)) << "it waits until there is ground to stand on";
}

// Whoever comes into the game finds nothing of the one who played before.
TEST_F(StateTest, another_character_starts_with_nothing) {
    auto join = [this](int index) {
        app.now.in_world = false;
        app.session.lob_start(index);
        app.session.arrived();
        app.now.in_world = true;
    };
    auto left_over = [this] {
        std::vector<std::string> all;
        auto look = [&](bool there, const char* what) {
            if (there) {
                all.emplace_back(what);
            }
        };
        look(!app.bag.inv.empty(), "bag");
        look(!app.own_character.learned.empty(), "skills");
        look(!app.own_character.buffs.empty(), "buffs");
        look(!app.quests.q_prog.empty() || !app.quests.q_ends.empty() || !app.quests.q_help.empty(), "quests");
        look(app.party.joined(), "party");
        look(!app.players.friends.empty(), "friends");
        look(!app.chat.last_whisper.empty(), "whisper");
        look(!app.sys_info.info("act").empty(), "records");
        return all;
    };
    take(R"({"t":"chars","list":[{"id":7,"name":"ลม"},{"id":8,"name":"ฝน"}]})");
    join(0);
    take(R"({"t":"me","gaea":70,"cha":7})");
    for (std::string_view m : {
             R"({"t":"inven","list":[{"x":0,"y":0,"id":[1,18]}]})",
             R"({"t":"skills","list":[[1,1,0]]})",
             R"({"t":"skillhold","id":70,"skill":[1,1],"slot":0})",
             R"({"t":"questProg","qid":1})",
             R"({"t":"questEnd","qid":2})",
             R"({"t":"party","pid":3,"master":70,"members":[{"gaea":70}]})",
             R"({"t":"friends","list":[{"name":"ดาว"}]})",
             R"({"t":"chat","type":3,"name":"ดาว","text":"ไปไหน"})",
             R"({"t":"sysInfo","k":"act","a":[[1,1,1]]})",
         }) {
        take(m);
    }
    std::vector<std::string> all = left_over();
    EXPECT_THAT(all, testing::SizeIs(8));
    lose_line();
    join(0);
    EXPECT_EQ(left_over(), all) << "the same one is back";
    app.own_character.anew();
    std::erase(all, "party");
    std::erase(all, "friends");
    EXPECT_EQ(left_over(), all) << "he has signed in anew, and hears again who is with him";
    join(1);
    EXPECT_THAT(left_over(), IsEmpty());
}

}  // namespace
}  // namespace velkor
