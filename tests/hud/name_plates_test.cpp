// Who can be read over the heads of a crowd, and what they say.
#include "hud/name_plates.h"

#include "../app/on_the_green.h"
#include "core/settings.h"
#include "engine/base/text.h"
#include "engine/scene/stage.h"
#include "engine/ui/label.h"
#include "hud/chat.h"
#include "hud/phone.h"
#include "world/actors.h"
#include "world/camera_rig.h"
#include "world/holsters.h"
#include "world/picking.h"
#include "world/targeting.h"
#include "world/world.h"
#include "world/world_map.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

constexpr int64_t FRIEND = 8, STRANGER = 9, PUFF = 21, HEADMAN = 22;

struct NamePlatesTest : Played {
    World* world = nullptr;

    NamePlatesTest() {
        app.own_character.write({{"gaea", 7}, {"name", "ลม"}, {"cls", 1}});
        world = &enter_green(app);
        world->camera.cam.stage().resize({1600, 720});
        pass(0.1);
    }

    static void pass(double seconds) {
        for (double end = now() + seconds; now() < end;) {
            step_clock(1.0 / 60);
            Timers::main().run();
            Tree::main().update(1.0 / 60);
            Ui::main().lay_out();
            Tree::main().end_frame();
        }
    }

    Actor& player(int64_t gaea, std::string_view name, double x = 10, double z = 0) {
        app.dispatcher.take(
            {{"t", "pc"}, {"gaea", gaea}, {"name", name}, {"cls", 1}, {"hp", {5, 5}}, {"pos", {x, 0, z}}});
        return *world->actors.pcs.find(gaea);
    }
    Actor& crow(int64_t gid, Id cid) {
        world->on_event({{"t", "crow"}, {"gid", gid}, {"cid", cid.pair()}, {"pos", {-10, 0, 0}}});
        return *world->actors.crows.find(gid);
    }

    static Node& layer() { return *Ui::main().root().find("name_plates"); }
    static std::vector<std::string> names() {
        pass(0.25);  // by then the world has chosen whose labels it shows
        std::vector<std::string> all;
        for (const NamePlate* plate : layer().all<NamePlate>()) {
            std::vector<std::string> parts;
            for (const Label* label : plate->all<Label>()) {
                parts.push_back(label->text() + " " + color_digits(label->style().paint.color));
            }
            all.push_back(join(parts, "|"));
        }
        return all;
    }
    static NamePlate* plate_of(std::string_view name) {
        for (NamePlate* plate : layer().all<NamePlate>()) {
            if (plate->all<Label>().back()->text() == name) {
                return plate;
            }
        }
        return nullptr;
    }

    void hear(std::string_view name, std::string_view said, int type = 2) {
        app.dispatcher.take({{"t", "chat"}, {"type", type}, {"name", name}, {"text", said}});
        pass(0.02);
    }
    static std::vector<SpeechBubble*> bubbles() { return layer().all<SpeechBubble>(); }
    static std::string said() {
        std::vector<std::string> all;
        for (const SpeechBubble* bubble : bubbles()) {
            auto labels = bubble->all<Label>();
            all.push_back(labels[0]->text() + " " + color_digits(labels[0]->style().paint.color) + " " +
                          labels[1]->text());
        }
        return join(all, "|");
    }
};

TEST_F(NamePlatesTest, tell_who_is_who) {
    Actor& other = player(FRIEND, "<ผู้กล้า> ฝน");
    player(STRANGER, "<แปลก>ดาว");
    crow(PUFF, {0, 1});
    crow(HEADMAN, {8, 1});
    world->on_event(
        {{"t", "petAny"}, {"owner", 8}, {"guid", 31}, {"petId", {64, 2}}, {"name", "บัว"}, {"pos", {20, 0, 0}}});
    EXPECT_THAT(names(), UnorderedElementsAre("ลม ffffff", "<ผู้กล้า> ffe08a|ฝน ffffff", "<แปลก>ดาว ffffff", "ปุยนุ่น ffd2d6",
                                              "ผู้ใหญ่ทองดี 8fd6ff", "บัว ffd98a"));
    other.attached<PlateMarks>().color = "#ff0000"_color;
    pass(0.02);
    EXPECT_EQ(plate_of("ฝน")->all<Label>().back()->style().paint.color, "#ff0000"_color);
    for (const LabelNode* label : world->all<LabelNode>()) {
        EXPECT_EQ(label->layers(), 0) << label->text() << " would be there twice";
    }
}

TEST_F(NamePlatesTest, the_own_pet_has_none_in_a_fight) {
    world->on_event({{"t", "petMe"}, {"guid", 31}, {"petId", {64, 2}}, {"name", "บัว"}, {"pos", {20, 0, 0}}});
    world->on_event(
        {{"t", "petAny"}, {"owner", 8}, {"guid", 32}, {"petId", {64, 2}}, {"name", "มะลิ"}, {"pos", {-20, 0, 0}}});
    EXPECT_THAT(names(), UnorderedElementsAre("ลม ffffff", "บัว ffd98a", "มะลิ ffd98a"));
    world->holsters.set_own(false);
    EXPECT_THAT(names(), UnorderedElementsAre("ลม ffffff", "มะลิ ffd98a"));
}

TEST_F(NamePlatesTest, only_for_those_who_need_one) {
    Actor& other = player(FRIEND, "ฝน");
    Actor& monster = crow(PUFF, {0, 1});
    const std::string OWN = "ลม ffffff", OTHER = "ฝน ffffff", MONSTER = "ปุยนุ่น ffd2d6";
    EXPECT_THAT(names(), UnorderedElementsAre(OWN, OTHER, MONSTER));

    world->targeting.set_target(&monster);
    EXPECT_THAT(names(), UnorderedElementsAre(OWN, OTHER)) << "the target's name stands on its box";
    app.phone->hide();
    EXPECT_THAT(names(), UnorderedElementsAre(OWN, OTHER, MONSTER));
    app.phone->show();
    world->targeting.set_target(nullptr);
    EXPECT_THAT(names(), UnorderedElementsAre(OWN, OTHER, MONSTER));

    set(app.settings.stg, "names", false);
    app.settings.cfg_apply();
    EXPECT_THAT(names(), UnorderedElementsAre(OWN, MONSTER));
    set(app.settings.stg, "names", true);
    app.settings.cfg_apply();

    other.kill();
    monster.kill();
    EXPECT_THAT(names(), UnorderedElementsAre(OWN, OTHER));
    world->on_event({{"t", "out"}, {"ids", {{0, FRIEND}}}});
    EXPECT_THAT(names(), ElementsAre(OWN));
    app.now.in_world = false;
    world->free();
    EXPECT_THAT(names(), IsEmpty());
}

TEST_F(NamePlatesTest, stay_over_the_head_while_the_camera_turns) {
    Actor& other = player(FRIEND, "ฝน", 30, 20);
    other.move_to(other.position(), Vec3{-60, 0, 10}, true);
    pass(0.3);
    NamePlate* plate = plate_of("ฝน");
    ASSERT_TRUE(plate);
    Vec2 first;
    for (int frame = 0; frame < 20; ++frame) {
        world->camera.rotate_cam(20, 3);
        pass(0.01);
        Vec2 head = *world->camera.project(other.label->global_position());
        Rect shown = plate->screen_rect();
        EXPECT_NEAR(shown.centre().x, head.x, 1);
        EXPECT_NEAR(shown.bottom(), head.y, 1);
        first = frame == 0 ? head : first;
    }
    EXPECT_GT(distance(first, plate->screen_rect().centre()), 50);
    EXPECT_EQ(plate_of("ฝน"), plate) << "moving needs no other plate";
}

TEST_F(NamePlatesTest, show_what_others_know_of_somebody) {
    Actor& other = player(FRIEND, "ฝน");
    auto& marks = other.attached<PlateMarks>();
    marks = {.color = "#1e90ff"_color, .opacity = 0.4f, .title = "ผู้กล้า", .club_nick = "สายลม"};
    EXPECT_THAT(names(), UnorderedElementsAre("ลม ffffff", "สายลม ffffff|<ผู้กล้า> ffe08a|ฝน 1e90ff"));
    EXPECT_NEAR(plate_of("ฝน")->tint().a, 0.4f, 0.01f);
    marks.opacity = 0;
    EXPECT_THAT(names(), ElementsAre("ลม ffffff"));
}

TEST_F(NamePlatesTest, names_and_bubbles_make_room_for_each_other) {
    for (int64_t i = 0; i < 3; ++i) {
        player(FRIEND + i, "สหายคนที่" + std::to_string(i), double(i) * 9, 4);
    }
    world->on_event(
        {{"t", "petAny"}, {"owner", 8}, {"guid", 31}, {"petId", {64, 2}}, {"name", "บัว"}, {"pos", {4, 0, 0}}});
    take(R"({"t":"questProg","qid":1})");
    world->targeting.set_target(world->actors.pcs.find(FRIEND));
    pass(0.25);
    for (int64_t i = 0; i < 3; ++i) {
        hear("สหายคนที่" + std::to_string(i), "ไปเที่ยวป่ากันไหม");
    }
    pass(1);
    std::vector<std::pair<std::string, Rect>> all;
    for (const HudHit& hit : app.phone->quests.hits()) {
        all.emplace_back("quests", hit.control->screen_rect());
    }
    for (const HudHit& hit : app.phone->mini_chat.hits()) {
        all.emplace_back("chat", hit.control->screen_rect());
    }
    all.emplace_back("the target's box", app.phone->target.screen_rect());
    for (const Control* shown : layer().all<Control>()) {
        if (shown->parent() == &layer() && shown->tint().a > 0) {
            all.emplace_back(shown->all<Label>().back()->text(), shown->screen_rect().grown(-1));
        }
    }
    EXPECT_EQ(all.size(), 13);
    for (size_t i = 0; i < all.size(); ++i) {
        for (size_t k = 0; k < i; ++k) {
            EXPECT_FALSE(all[i].second.overlaps(all[k].second)) << all[i].first << " and " << all[k].first;
        }
    }
}

TEST_F(NamePlatesTest, a_tap_on_a_sign_means_its_stall_wherever_there_was_room_for_it) {
    std::array sellers{&player(FRIEND, "ใบเตย"), &player(STRANGER, "น้ำค้าง")};
    for (const Actor* seller : sellers) {
        app.dispatcher.take({{"t", "pmOpenBrd"}, {"gaea", seller->id}, {"title", "ถูกมาก"}});
    }
    for (const Actor* seller : sellers) {
        world->targeting.set_target(nullptr);
        pass(1);
        world->picking.tap(seller->shop_sign.centre());
        EXPECT_EQ(world->targeting.target, seller);
    }
}

TEST_F(NamePlatesTest, the_name_of_the_target_is_not_under_the_chat) {
    Actor& puff = crow(PUFF, {0, 1});
    world->targeting.set_target(&puff);
    app.phone->add_chat("ไปเที่ยวป่ากันไหม", "chat");
    for (float x = -20; x > -95; x -= 5) {
        puff.snap({x, 0, 0});
        pass(0.2);
        for (const HudHit& hit : app.phone->mini_chat.hits()) {
            EXPECT_FALSE(app.phone->target.screen_rect().overlaps(hit.control->screen_rect())) << x;
        }
    }
}

TEST_F(NamePlatesTest, a_box_that_comes_and_goes_covers_no_name) {
    Actor& headman = crow(HEADMAN, {8, 1});
    pass(0.25);
    const NamePlate* plate = plate_of("ผู้ใหญ่ทองดี");
    ASSERT_TRUE(plate);
    Phone& phone = *app.phone;
    Vec2 name = (plate->screen_rect().centre() - phone.position()) / phone.k;
    auto& box = phone.add<ColorBox>(Color());
    box.set_size({90, 24});
    phone.edge.add(UpperEdge::NEWS, box, [name](Vec2, Vec2 size) { return name - Vec2{size.x / 2, size.y}; });
    pass(1);
    EXPECT_FALSE(plate->screen_rect().grown(-1).overlaps(box.screen_rect()));
    Vec3 top = headman.global_position() + Vec3{0, headman.height, 0};
    Vec2 head = (*world->camera.project(top) - phone.position()) / phone.k;
    phone.edge.add(UpperEdge::NEWS, box, [head](Vec2, Vec2 size) { return head - Vec2{size.x / 2, size.y + 1}; });
    pass(1);
    EXPECT_TRUE(plate->visible()) << "his head is free";
    phone.edge.add(UpperEdge::NEWS, box, [head](Vec2, Vec2 size) { return head - size / 2; });
    pass(0.1);
    EXPECT_FALSE(plate->visible()) << "nobody sees who stands behind it";
    box.hide();
    pass(1);
    ASSERT_TRUE(plate->visible());
    Vec2 back = (plate->screen_rect().centre() - phone.position()) / phone.k;
    EXPECT_LT(length(back - name), 1) << "over the head again";
}

TEST_F(NamePlatesTest, the_nearer_one_is_on_top) {
    Actor& other = player(FRIEND, "ฝน", 0, 40);
    player(STRANGER, "ดาว", 0, 20);
    pass(0.25);
    ASSERT_TRUE(plate_of("ฝน") && plate_of("ดาว"));
    EXPECT_LT(plate_of("ฝน")->index(), plate_of("ดาว")->index());
    hear("ดาว", "หวัดดี");
    other.snap({0, 0, 30});
    pass(0.05);
    EXPECT_LT(plate_of("ดาว")->index(), plate_of("ฝน")->index());
    EXPECT_LT(plate_of("ฝน")->index(), bubbles().back()->index());
}

// ---- what is said

TEST_F(NamePlatesTest, the_last_words_of_each_speaker_are_shown_for_a_while) {
    player(FRIEND, "ฝน");
    player(STRANGER, "ดาว", -20);
    pass(0.25);
    hear("ฝน", "  หวัดดี ");
    hear("ใครก็ไม่รู้", "หวัดดี");
    hear("ดาว", "   ");
    EXPECT_EQ(said(), "ฝน 87cefa หวัดดี");
    pass(5);
    hear("ฝน", "ไปไหน", 258);
    hear("ดาว", "ไปป่า");
    app.chat.chat_send("ไปด้วย");
    pass(0.02);
    EXPECT_EQ(said(), "ฝน ffff00 ไปไหน|ดาว 87cefa ไปป่า|ลม 87cefa ไปด้วย");
    take(R"({"t":"party","pid":5,"master":8,"members":[{"gaea":7,"name":"ลม"},{"gaea":8,"name":"ฝน"}]})");
    hear("ฝน", "มาแล้ว", 4);
    EXPECT_EQ(said(), "ดาว 87cefa ไปป่า|ลม 87cefa ไปด้วย|ฝน adff2f มาแล้ว");
    pass(7.8);
    EXPECT_LT(bubbles().back()->tint().a, 0.7f);
    pass(0.3);
    EXPECT_EQ(said(), "");
    hear("ฝน", "อีกที");
    world->on_event({{"t", "out"}, {"ids", {{0, FRIEND}}}});
    pass(0.02);
    EXPECT_EQ(said(), "") << "who leaves takes the words along";
}

TEST_F(NamePlatesTest, a_bubble_lies_on_the_name_and_never_leaves_the_screen) {
    Actor& other = player(FRIEND, "ฝน");
    pass(0.25);
    hear("ฝน", "ไป");
    float line = bubbles().back()->size().y;
    std::string words;
    while (text_length(words) < 150) {
        words += "ไปเที่ยวป่ากัน ";
    }
    hear("ฝน", words);
    SpeechBubble* bubble = bubbles().back();
    EXPECT_EQ(text_length(bubble->all<Label>().back()->text()), 119);
    EXPECT_FLOAT_EQ(bubble->all<Label>().back()->size().x, 150);
    EXPECT_GT(bubble->size().y, line * 1.5f);
    float k = app.phone->k;
    EXPECT_NEAR(bubble->screen_rect().bottom(), plate_of("ฝน")->screen_rect().y - 3 * k, 1);
    for (const Control* shown : std::initializer_list<Control*>{bubble, plate_of("ฝน")}) {
        EXPECT_FALSE(Ui::main().at(shown->screen_rect().centre())) << "a finger meets the world behind it";
    }
    for (Vec3 place : {Vec3{-200, 0, 0}, Vec3{200, 0, 0}, Vec3{0, 0, -250}, Vec3{0, 60, 0}}) {
        other.snap(place);
        pass(0.02);
        Rect shown = bubble->screen_rect();
        EXPECT_TRUE(shown.x >= 0 && shown.y >= 0 && shown.right() <= 1600) << place.x << " " << place.z;
    }
    Rect status = app.phone->status.screen_rect();
    for (float further = 40; further <= 160; further += 20) {
        other.snap({-further / 2, 0, -further});
        hear("ฝน", "ใครเห็นร่มผมบ้าง กบยืมไปอีกแล้ว " + std::to_string(int(further)));
        pass(1);
        bubble = bubbles().back();
        EXPECT_FALSE(bubble->visible() && bubble->screen_rect().overlaps(status)) << further;
    }
    float bottom = Ui::main().root().size().y;
    for (float nearer = 0; nearer < 90; nearer += 5) {
        other.snap({0, 0, nearer});
        pass(0.02);
        EXPECT_TRUE(!bubble->visible() || bubble->screen_rect().bottom() <= bottom) << nearer;
    }
    EXPECT_FALSE(bubble->visible()) << "he stands below the screen by now";
}

TEST_F(NamePlatesTest, words_stand_near_who_says_them_or_nowhere) {
    Actor& other = player(FRIEND, "ฝน");
    float farthest = 100 * app.phone->k;
    int shown = 0;
    for (float x = -90; x <= 90; x += 15) {
        other.snap({x, 0, 20});
        hear("ฝน", "ใครเห็นร่มผมบ้าง กบยืมไปอีกแล้ว " + std::to_string(int(x)));
        pass(1);
        const SpeechBubble& bubble = *bubbles().back();
        if (!bubble.visible() || bubble.tint().a == 0) {
            continue;
        }
        ++shown;
        Rect words = bubble.screen_rect();
        Vec2 name = *world->camera.project(other.label->global_position());
        EXPECT_TRUE(words.grown(farthest).contains(name)) << x;
        for (const HudHit& hit : app.phone->wheel.hits()) {
            EXPECT_FALSE(words.overlaps(hit.control->screen_rect())) << x;
        }
    }
    EXPECT_GT(shown, 5);
}

// ---- what players write is text and nothing else

TEST_F(NamePlatesTest, odd_names_and_lines_are_harmless) {
    player(FRIEND, "ฝน");
    pass(0.25);
    float line = plate_of("ฝน")->size().y;
    std::string marks = "ก";
    for (int i = 0; i < 10'000; ++i) {
        marks += "\u0E49";
    }
    std::string many_lines = "ดี";
    for (int i = 0; i < 50; ++i) {
        many_lines += "\nระบบ";
    }
    for (const std::string& odd :
         {marks, many_lines, std::string("[color=#f00]แดง[/color]"), std::string(100'000, 'W'),
          "<" + std::string(5000, 'x') + "> " + std::string(5000, 'y'), std::string("\x01\x1b[31m\x7f\r\b\t"),
          std::string("\xff\xfe\xc0"), std::string("שלום \u202Eกลับด้าน")}) {
        world->on_event({{"t", "out"}, {"ids", {{0, STRANGER}}}});
        player(STRANGER, odd);
        pass(0.25);
        ASSERT_EQ(layer().all<NamePlate>().size(), 3);
        for (const NamePlate* plate : layer().all<NamePlate>()) {
            EXPECT_LT(plate->size().y, line * 1.3f) << odd.substr(0, 20);
            EXPECT_LT(plate->size().x, 700) << odd.substr(0, 20);
        }
        hear("ฝน", odd);
        ASSERT_EQ(bubbles().size(), 1);
        EXPECT_LT(bubbles().back()->size().y, line * 12) << odd.substr(0, 20);
        EXPECT_LT(bubbles().back()->size().x, 200) << odd.substr(0, 20);
    }
    hear("ฝน", "[b]หนา[/b]");
    EXPECT_EQ(said(), "ฝน 87cefa [b]หนา[/b]");
}

}  // namespace
}  // namespace velkor
