/*
 * Tests what a player passes before the game: channels, sign-in, the list of characters and the
 * making of a new one. Rules without a screen are tested on plain objects. LobbyTest puts the
 * whole LobbyUi into the fixture's window, finds controls by name or shown text, taps and types,
 * and listens to the signals that come out. It gets a fresh user folder per test, so a name saved
 * by one isn't filled in for the next.
 */
#include "../engine/files/temporary_folder.h"
#include "../engine/ui/fixture.h"
#include "engine/files/resources.h"
#include "engine/ui/hand.h"
#include "lobby/lobby_ui.h"
#include "lobby/pages/channels.h"
#include "lobby/pages/chars_page.h"
#include "lobby/pages/create_page.h"
#include "lobby/pages/creation.h"
#include "updates/app_cfg.h"
#include "updates/update_box.h"

namespace velkor {
namespace {

using testing::ElementsAre;

TEST(Channels, TheOneToOfferHasRoom) {
    Value records = *parse_json(R"([{"n": 1, "cur": 95, "max": 100}, {"n": 2, "cur": 60, "max": 100},
                                    {"n": 3, "cur": 40, "max": 100}, {"n": 4, "cur": 0, "max": 0}, "broken"])");
    ChannelList channels(as_list(records));
    // Channel 4 has room for nobody and the last element is no record, so both are left out.
    ASSERT_EQ(channels.all().size(), 3u);
    EXPECT_EQ(channels.find(1)->load(), Load::FULL);
    EXPECT_EQ(channels.find(3)->load(), Load::MEDIUM);
    // The wanted channel wins while it has room, even though 3 is emptier. 1 is full at 95 of 100,
    // so the wish gives way to the emptiest, 3 with 40 of 100.
    EXPECT_EQ(channels.best(2)->n, 2) << "the wanted one";
    EXPECT_EQ(channels.best(1)->n, 3) << "the wanted one is full";
    EXPECT_EQ(channels.best(-1)->n, 3) << "the emptiest";
    EXPECT_EQ(ChannelList(List()).best(1), nullptr);
}

TEST(Creations, GoStepByStep) {
    Creation c;
    // The order is school, sex, class, then hair and face. A step out of turn returns false and
    // changes nothing, so the later steps start from a clean choice.
    EXPECT_FALSE(c.pick_sex(Creation::MAN)) << "a school comes first";
    EXPECT_TRUE(c.pick_school(2));
    EXPECT_FALSE(c.pick_class(1)) << "man or woman comes first";
    EXPECT_TRUE(c.pick_sex(Creation::WOMAN));
    EXPECT_FALSE(c.shift(Creation::HAIR, 1)) << "a class comes first";
    EXPECT_FALSE(c.pick_class(8)) << "nobody can be that";
    EXPECT_TRUE(c.pick_class(2));
    // One step back from the first style goes round to the last, which the request shows as face 5
    // and hair 8.
    c.shift(Creation::FACE, -1);
    c.shift(Creation::HAIR, -1);
    EXPECT_EQ(write_json(c.request("มะลิ")),
              R"({"cls":2,"sex":0,"school":2,"hair":8,"face":5,"hairColor":18008,"name":"มะลิ"})");

    EXPECT_TRUE(c.pick_school(0));
    EXPECT_EQ(c.cls(), 2) << "another school keeps the rest";
    // Classes belong to a sex, so a change drops the class to -1 and the hair to 0. The school has
    // no such ties.
    EXPECT_TRUE(c.pick_sex(Creation::MAN));
    EXPECT_EQ(c.cls(), -1) << "another sex doesn't";
    EXPECT_EQ(c.style(Creation::HAIR), 0);
    // Class 0 is a real choice and must not be taken for none, which is -1.
    EXPECT_TRUE(c.pick_class(0));
    EXPECT_TRUE(c.shift(Creation::HAIR, 1)) << "the first class has hair too";
    c.pick_class(1);
    EXPECT_EQ(c.class_index(), 1);
}

TEST(Creations, NamesAreLettersAndDigits) {
    for (const char* good : {"กข", "Ab3", "ฟ้าใส", "12"}) {
        EXPECT_TRUE(Creation::good_name(good)) << good;
    }
    // Length is counted in characters: one Thai letter is three bytes in UTF-8 and still too
    // short. The last name ends in a byte that isn't valid UTF-8.
    for (const char* bad : {"", "ก", "a b", "a-b", "aé", "ab\xff"}) {
        EXPECT_FALSE(Creation::good_name(bad)) << bad;
    }
}

TEST(SecondPasswords, AreDigits) {
    // These are the shortest and longest lengths allowed, 4 and 20. Below, 3 and 21 fall just
    // outside.
    for (const char* good : {"1234", "12345678901234567890"}) {
        EXPECT_TRUE(AskCard::good_digits(good)) << good;
    }
    for (const char* bad : {"", "123", "123456789012345678901", "12a4", "12 4"}) {
        EXPECT_FALSE(AskCard::good_digits(bad)) << bad;
    }
}

class LobbyTest : public UiTest {
protected:
    LobbyTest() {
        // The static makes this happen once per process, as a package that was added stays for the
        // later tests.
        static bool found = [] {
            resources().add_packaged(std::make_unique<PackagedFolder>(PACKAGED));
            return true;
        }();
        (void)found;
        set_user_folder(fresh_folder("lobby").path("home"));
    }

    // Two frames pass before the page is handed out, so a test can measure and tap it at once.
    LobbyUi& open(std::string_view page) {
        auto& lobby = root.add<LobbyUi>();
        lobby.set_anchors(Anchors::fill());
        lobby.show_page(page);
        frame();
        frame();
        return lobby;
    }
    void tap_on(std::string_view what) {
        Control* found = Hand::find(what);
        // A failed assertion leaves tap_on but not the test that called it, so the screen text is
        // printed to show where things went wrong.
        ASSERT_TRUE(found) << what << " in\n" << Hand::screen_text();
        tap(*found);
        frame();
    }
};

TEST_F(LobbyTest, EverythingLiesOnTheScreen) {
    Value channels = *parse_json(R"([{"n": 1, "cur": 1, "max": 9}, {"n": 2, "cur": 9, "max": 9}])");
    Value characters = *parse_json(R"([{"id": 7, "name": "มะลิ", "cls": 4, "level": 12, "exp": [3, 4]}])");
    for (Vec2 size : {Vec2{1280, 720}, Vec2{2400, 1080}, Vec2{1280, 800}, Vec2{2048, 1536}, Vec2{2520, 1080}}) {
        ui.resize(size);
        for (float notch : {0.f, 0.05f}) {
            // The notch takes 5% off the left and the right. At 1280 wide the safe part goes from
            // 64 to 1216.
            device.safe = notch > 0 ? Rect{size.x * notch, 0, size.x * (1 - 2 * notch), size.y} : Rect{};
            for (const char* page : {"login", "srv", "lobby", "create"}) {
                LobbyUi& lobby = open(page);
                lobby.set_channels(as_list(channels), 1, 0, true, -1);
                lobby.set_chars(as_list(characters), 7);
                frame();
                // One pixel is allowed for rounding. The safe part limits left and right, while
                // top and bottom are measured against the screen.
                Rect screen = Rect{0, 0, size.x, size.y}.grown(1), safe = notch > 0 ? device.safe.grown(1) : screen;
                int texts = 0;
                for (Control* control : lobby.all<Control>()) {
                    if (!control->visible_in_tree() || control->shown_text().empty()) {
                        continue;
                    }
                    ++texts;
                    Rect at = control->screen_rect();
                    EXPECT_TRUE(at.x >= safe.x && at.y >= screen.y && at.right() <= safe.right() &&
                                at.bottom() <= screen.bottom())
                        << page << " " << size << ": " << control->shown_text() << " at " << at;
                }
                // A page that failed to build would have no text in the wrong place, so a minimum
                // makes sure there was something to measure.
                EXPECT_GE(texts, 6) << page;
                // The pages share one root, so this one must go before the next is opened.
                lobby.free();
            }
        }
    }
}

TEST_F(LobbyTest, QuestionsAboutUpdatesFitTheThumb) {
    root.add<UpdateBox>(UpdateQuestion{.icon = "zap", .title = "ใหม่", .text = "ติดตั้งทับได้เลย", .action = "ตกลง"});
    for (Vec2 size : {Vec2{1280, 720}, Vec2{2400, 1080}}) {
        ui.resize(size);
        frame();
        Rect button = Hand::find("ตกลง")->screen_rect();
        // That makes at least 69.84 pixels at a height of 720 and 104.76 at 1080.
        EXPECT_GE(button.h / size.y, 0.097) << size << ": less than 40 of the HUD's 412 units";
        EXPECT_TRUE(button.x > 0 && button.right() < size.x && button.bottom() < size.y) << size;
    }
}

TEST_F(LobbyTest, SigningInKeepsTheNameButNotThePassword) {
    LobbyUi& lobby = open("login");
    std::vector<std::string> heard;
    lobby.login_req.connect(
        [&](const std::string& user, const std::string& password, bool) { heard = {user, password}; });
    tap_on("LOGIN_EDIT_ID");
    // The spaces around the name are dropped, while those in the password belong to it and must
    // arrive unchanged.
    input(TypedText{" somchai "});
    tap_on("LOGIN_PAGE_OK");
    EXPECT_THAT(heard, ElementsAre()) << "without a password";
    tap_on("LOGIN_EDIT_PW");
    input(TypedText{" se cret"});
    tap_on("LOGIN_PAGE_IDSAVE_BUTTON");
    tap_on("LOGIN_PAGE_OK");
    EXPECT_THAT(heard, ElementsAre("somchai", " se cret"));
    // Cancelling empties both fields. The next OK sends nothing, so heard still holds the earlier
    // request, and the saved name stays in the settings.
    tap_on("LOGIN_PAGE_CANCEL");
    tap_on("LOGIN_PAGE_OK");
    EXPECT_THAT(heard, ElementsAre("somchai", " se cret"));
    EXPECT_THAT(Hand::screen_text(), testing::HasSubstr("ใส่ไอดีและรหัสผ่าน")) << "both fields are empty again";
    EXPECT_EQ(app_cfg().text("login", "user"), "somchai");
    // The search is for the part after the space, which would turn up even if the password had
    // been trimmed or split.
    EXPECT_EQ(user_files().read("app.cfg")->find("cret"), std::string::npos);
}

TEST_F(LobbyTest, ADoubleTapBringsACharacterIntoTheGame) {
    LobbyUi& lobby = open("lobby");
    Value characters = *parse_json(R"([{"id": 7, "name": "หนึ่ง"}, {"id": 8, "name": "สอง"}])");
    // The second character is chosen at first, so the first tap on the other one has to choose
    // before a second can start.
    lobby.set_chars(as_list(characters), 8);
    std::vector<int64_t> started;
    lobby.start_req.connect([&](int64_t index) { started.push_back(index); });
    auto slot = [](int i) { return "SELECT_CHAR_WINDOW_CHAR_LIST_ITEM_" + std::to_string(i); };
    tap_on(slot(0));
    EXPECT_THAT(started, ElementsAre()) << "the first tap chooses";
    tap_on(slot(0));
    // The signal carries the place in the list, 0, and not the id 7.
    EXPECT_THAT(started, ElementsAre(0));
    tap_on(slot(5));
    tap_on(slot(5));
    tap_on("SELECT_CHARACTER_GAME_START");
    // The second 0 comes from the button. Tapping an empty place twice starts nothing and leaves
    // the choice where it was.
    EXPECT_THAT(started, ElementsAre(0, 0)) << "nobody stands in the last place";
}

TEST_F(LobbyTest, WhoeverHasNobodyYetIsLedToTheCreation) {
    LobbyUi& lobby = open("lobby");
    lobby.set_remain(6);
    lobby.set_chars({}, -1);
    frame();
    int asked = 0;
    // The signal also tells when creating ends, so adding the flag counts the beginnings alone.
    lobby.creating.connect([&](bool begins) { asked += begins; });
    tap_on("สร้างตัวละครแรก");
    EXPECT_EQ(asked, 1);
    tap_on("SELECT_CHAR_WINDOW_CHAR_LIST_ITEM_2");
    EXPECT_EQ(asked, 2) << "an empty place";
}

TEST_F(LobbyTest, ALostConnectionCostsNobodyHisCharacter) {
    LobbyUi& lobby = open("create");
    // Makes a choice, leaves the page and comes back by way of the lobby, then tells what is left
    // of it. Both ways pass the lobby, so what matters is the page that follows the creation: the
    // sign-in page keeps the choice, and going straight to the lobby drops it.
    auto chosen = [&](std::string_view on_the_way) {
        lobby.create_page().pick_school(1);
        lobby.create_page().pick_sex(Creation::WOMAN);
        for (std::string_view page : {on_the_way, std::string_view("lobby"), std::string_view("create")}) {
            lobby.show_page(page);
        }
        return lobby.create_page().creation().sex();
    };
    EXPECT_EQ(chosen("login"), Creation::WOMAN);
    EXPECT_EQ(chosen("lobby"), -1) << "he went back by himself";
}

TEST_F(LobbyTest, WhereNoChannelIsOpenThePageSaysSo) {
    LobbyUi& lobby = open("srv");
    lobby.set_channels({}, -1, 0, true, -1);
    // With no channel to connect to, the button has to answer with a message, or the tap would
    // seem lost.
    tap_on("SELECT_CHANNEL_CONNECT");
    EXPECT_THAT(Hand::screen_text(), testing::HasSubstr("ยังไม่มีแชนแนลเปิด"));
}

TEST_F(LobbyTest, WithoutItsTableThePageSaysSo) {
    LobbyUi& lobby = open("no such page");
    // A page without a table still has to show something, so the player reads that the app's data
    // is damaged.
    EXPECT_NE(Hand::screen_text().find("ข้อมูลของแอปเสียหาย"), std::string::npos);
    lobby.say("text");  // nowhere, and nothing breaks
}

}  // namespace
}  // namespace velkor
