#include "../app/played.h"
#include "core/bag.h"
#include "items/item_grid.h"
#include "play/bag/locker.h"
#include "play/clubs/club_storage.h"
#include "service/net.h"
#include "windows/item_actions.h"

namespace velkor {
namespace {

using testing::HasSubstr;
using testing::Not;

// What the server does without an answer, and refuses in silence.
struct UnansweredTest : Played {
    struct Deed {
        std::string what;
        std::function<void()> act;
        std::string done, undone;  // as the server tells it
    };

    UnansweredTest() {
        take(R"({"t":"me","gaea":7,"id":31,"name":"น้ำผึ้ง","level":40,"money":1000})");
        take(R"({"t":"club","id":5,"name":"ว่าวลม","master":31})");
        app.part<ClubStorage>().open();
        take(R"({"t":"cstReset"})");
        lay_out();
    }
    void lay_out() {
        take(R"({"t":"inven","list":[{"x":0,"y":0,"id":[0,1]},{"x":1,"y":0,"id":[8,1],"n":1}]})");
        take(R"({"t":"storage","ch":0,"money":500})");
        take(R"({"t":"storageItem","ch":0,"item":{"x":0,"y":0,"id":[0,1]}})");
        take(R"({"t":"cstItem","ch":0,"item":{"x":0,"y":0,"id":[0,1]}})");
        take(R"({"t":"cstMoney","money":5000})");
        wait(TO_FOLLOW);
    }
    // What the player reads within the next seconds.
    std::string told_after(const Deed& deed, double seconds, std::initializer_list<std::string> messages) {
        lay_out();
        app.notices.toast("-");
        take_lines();
        take_sent();
        deed.act();
        EXPECT_THAT(take_sent(), testing::SizeIs(1));
        wait(seconds);
        for (const std::string& message : messages) {
            take(message);
        }
        wait(6);
        return toast() + " " + testing::PrintToString(take_lines());
    }
};

TEST_F(UnansweredTest, nobody_is_told_of_a_failure_that_may_be_none) {
    auto& locker = app.part<Locker>();
    auto draw = [] {
        press("ถอนเงินคลับ");
        press("ครึ่ง (2,500)");
        press("ตกลง");
    };
    for (const Deed& deed : {
             Deed{"a piece into the locker", [&] { locker.put_in(BagSpot(app.bag, {0, 0}), 0); },
                  R"({"t":"invdel","x":0,"y":0})", R"({"t":"invadd","item":{"x":0,"y":0,"id":[0,1]}})"},
             Deed{"and out of it", [&] { locker.take_out(0, {0, 0}); }, R"({"t":"storageDel","ch":0,"x":0,"y":0})",
                  R"({"t":"storageItem","ch":0,"item":{"x":0,"y":0,"id":[0,1]}})"},
             Deed{"money", [&] { locker.put_money(100); }, R"({"t":"storageMoney","money":600})",
                  R"({"t":"storageMoney","money":500})"},
             Deed{"a piece of the club", [] { Ui::main().root().all<ItemGrid>().front()->tapped(0); },
                  R"({"t":"cstDel","ch":0,"x":0,"y":0})", R"({"t":"cstItem","ch":0,"item":{"x":0,"y":0,"id":[0,1]}})"},
             Deed{"its money", draw, R"({"t":"cstMoney","money":0})", R"({"t":"cstMoney","money":5000})"},
             Deed{"a box", [&] { use_item(app, BagSpot(app.bag, {0, 1})); }, R"({"t":"invdel","x":1,"y":0})",
                  R"({"t":"invadd","item":{"x":1,"y":0,"id":[8,1],"n":1}})"},
         }) {
        SCOPED_TRACE(deed.what);
        EXPECT_THAT(told_after(deed, 3, {deed.done}), Not(HasSubstr("ไม่"))) << "the line is bad";
        EXPECT_THAT(told_after(deed, 0.1, {deed.done, deed.undone}), Not(HasSubstr("ไม่"))) << "it was undone at once";
        EXPECT_THAT(told_after(deed, 0.1, {}), testing::AllOf(HasSubstr("ยังไม่ตอบ"), Not(HasSubstr("ไม่สำเร็จ"))));
    }
}

TEST_F(UnansweredTest, an_answer_that_never_comes_is_told) {
    auto send = [this](Value command) {
        take_sent();
        app.notices.toast("-");
        net().send(command);
        wait(5);
        EXPECT_EQ(toast(), "-") << "it may still come";
    };
    const Value nick{{"c", "x43"}, {"op", "nick"}, {"nick", "ลม"}}, ranks{{"c", "rankings"}},
        friends{{"c", "friendList"}};
    send(nick);
    take(R"({"t":"x43","k":"nickFb","fb":1})");
    wait(3);
    EXPECT_THAT(toast(), Not(HasSubstr("ไม่ตอบ")));
    send(nick);
    wait(3);
    EXPECT_THAT(toast(), HasSubstr("ไม่ตอบ"));
    EXPECT_THAT(take_sent(), testing::SizeIs(1)) << "only the player does it again";

    send(ranks);
    wait(3);
    EXPECT_EQ(toast(), "-");
    EXPECT_THAT(take_sent(), testing::SizeIs(2)) << "what changes nothing is asked once more";
    wait(5);
    EXPECT_THAT(toast(), HasSubstr("ไม่ตอบ"));

    send(friends);
    wait(10);
    EXPECT_EQ(toast(), "-") << "he may have none";
    send(nick);
    lose_line();
    wait(5);
    EXPECT_EQ(toast(), "-") << "nobody will answer any more";
}

}  // namespace
}  // namespace velkor
