#include "../app/on_the_green.h"
#include "engine/base/text.h"
#include "engine/scene/mesh_node.h"
#include "hud/chat.h"
#include "hud/diagnostics.h"
#include "models/plate_marks.h"
#include "play/game_masters/gm_window.h"
#include "play/guide/map_window.h"
#include "world/actors.h"
#include "world/detail_levels.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

struct GmTest : OnTheGreen {
    GmTest() { app.own_character.write({{"userLvl", 30}}); }

    std::vector<std::string> commands() { return take_sent({"gm"}); }
    // What goes out when this is typed.
    std::string typed(std::string_view line) {
        app.chat.chat_send(line);
        return join(take_sent({"gm", "chat"}), " ");
    }
};

TEST_F(GmTest, typed_commands_become_wishes_to_the_server) {
    struct Case {
        std::string_view line, sent;
    };
    // The player stands at 0, 0, in the middle of a village that begins at -1200.
    for (auto [line, expected] : {
             Case{"/makeitem 12 3", R"({"c":"gm","op":"makeItem","mid":12,"sid":3,"n":1})"},
             {"/MakeItem Alpha 12 3 5", R"({"c":"gm","op":"makeItem","mid":12,"sid":3,"n":5,"to":"Alpha"})"},
             {"/makeitem Alpha 12", ""},
             {"/mob_gen 0 4", R"({"c":"gm","op":"mobGen","mid":0,"sid":4,"x":24,"y":24})"},
             {"/mob_gen 0 4 7 8", R"({"c":"gm","op":"mobGen","mid":0,"sid":4,"x":7,"y":8})"},
             {"/mob_del 5", R"({"c":"gm","op":"mobDel"})"},
             {"/whisper", R"({"c":"gm","op":"whisper","on":true})"},
             {"/eventexp_begin 0.5", R"({"c":"gm","op":"eventExp","rate":1})"},
             {"/eventmoney_end", R"({"c":"gm","op":"eventMoney","end":true})"},
             {"/m2c_cn", ""},
             {"/chatblock_cn ใครคนหนึ่ง", ""},
             {"/move2pos 1 0 2", ""},
             {"/vk_mark ต้นไม้  ใหญ่", R"({"c":"gm","op":"mark","p":"1 0 24 24 0 0 0 ต้นไม้_ใหญ่"})"},
             {"/visible sometimes", ""},
             {"/GM", ""},
         }) {
        EXPECT_EQ(typed(line), expected) << line;
    }
    EXPECT_THAT(typed("/hello"), HasSubstr("\"chat\""));
    app.own_character.write({{"userLvl", 10}});
    EXPECT_THAT(typed("/mob_del"), HasSubstr("\"chat\"")) << "he is no game master";
}

TEST_F(GmTest, refusals_and_answers_are_told) {
    auto& gm = app.part<GameMaster>();
    tell(R"({"t":"gmFb","k":"deny"})");
    EXPECT_EQ(toast(), "ไม่มีสิทธิ์");
    tell(R"({"t":"gmFb","k":"m2c","fb":4})");
    tell(R"({"t":"gmFb","k":"m2c","fb":7})");
    tell(R"({"t":"gmFb","k":"raw","name":"NET_MSG_GM_MARK"})");
    EXPECT_THAT(gm.log(),
                ElementsAre("ตอบกลับ MARK", "วาร์ปไปหาผู้เล่น: 7", "วาร์ปไปหาผู้เล่น: ไม่สำเร็จ: อยู่คนละแชนแนล", "ไม่มีสิทธิ์"));
    tell(R"({"t":"gmFb","k":"infoFld","level":120,"map":[1,0],"x":40,"y":51,"hp":[9000,12000],"exp":[5,100]})");
    tell(R"({"t":"gmFb","k":"infoAgt","name":"ก","acc":"a","cha":9,"ch":1,"gaea":4294967295})");
    EXPECT_EQ(gm.info_text(),
              "ก · บัญชี a · ChaNum 9 · ช่อง 1 · ออฟไลน์\n"
              "Lv.120 · หมู่บ้านลมทอง [1,0] 40/51 · HP 9,000/12,000 · EXP 5/100");
    gm.ask_about("ข");
    EXPECT_EQ(gm.info_text(), "") << "nothing of the last one";
}

TEST_F(GmTest, monsters_come_one_by_one_and_only_where_he_stays) {
    auto& gm = app.part<GameMaster>();
    gm.preview({0, 4}, *gm.gm_cell());
    wait(1);
    EXPECT_THAT(commands(), SizeIs(1));
    wait(10);
    EXPECT_THAT(commands(), ElementsAre(R"({"c":"gm","op":"mobDel","mid":0,"sid":4})"));

    gm.spawn({0, 4}, *gm.gm_cell(), 20);
    gm.preview({0, 4}, *gm.gm_cell());
    wait(1);
    EXPECT_THAT(commands(), SizeIs(7));
    app.now.in_world = false;
    wait(11);
    EXPECT_THAT(commands(), IsEmpty()) << "on the next map that would be another place, and wild ones";
}

TEST_F(GmTest, a_tap_on_the_large_map_leads_there) {
    auto& gm = app.part<GameMaster>();
    auto tap = [this] {
        MapTap at{-5000, 130};
        app.part<MapWindow>().tapped(at);
        return at.taken;
    };
    EXPECT_FALSE(tap());
    gm.warp_tap = true;
    EXPECT_TRUE(tap());
    EXPECT_THAT(commands(), ElementsAre(R"({"c":"gm","op":"move2pos","mid":1,"sid":0,"x":0,"y":26})"));
    app.own_character.replaced();
    EXPECT_FALSE(tap()) << "the next character walks there";
}

TEST_F(GmTest, things_are_found_by_number_and_name) {
    GmNames table{{{12, 3}, "หมาป่า"}, {{12, 4}, "Wolf 12 3 4"}, {{1, 1}, "ลูกหมาป่า"}};
    for (const char* query : {"12 3", " 12,3 ", "12 / 3"}) {
        EXPECT_THAT(gm_find(query, table), ElementsAre(table[0])) << query;
    }
    EXPECT_THAT(gm_find("12 9", table), IsEmpty());
    EXPECT_THAT(gm_find("12 3 4", table), ElementsAre(table[1]));
    EXPECT_THAT(gm_find("wolf", table), ElementsAre(table[1]));
    EXPECT_THAT(gm_find("หมาป่า", table), SizeIs(2));
    EXPECT_THAT(gm_find(" ", table), IsEmpty());
}

TEST_F(GmTest, the_window_makes_what_was_chosen) {
    app.part<GmWindow>().gm_open();
    wait(0.05);
    press("ไอเทม");
    press("🎁 สร้างไอเทม");
    EXPECT_EQ(toast(), "เลือกไอเทมก่อน");
    EXPECT_THAT(commands(), IsEmpty());

    press("สถานะ / อีเวนต์");
    press("begin eventExp");
    EXPECT_THAT(commands(), IsEmpty()) << "he is asked first";
    press("เริ่มอีเวนต์");
    EXPECT_THAT(commands(), ElementsAre(R"({"c":"gm","op":"eventExp","rate":2})"));
    EXPECT_THAT(screen(), HasSubstr("› เริ่มอีเวนต์EXP ×2"));

    app.winl.close();
    app.own_character.write({{"userLvl", 0}});
    app.part<GmWindow>().gm_open();
    EXPECT_FALSE(app.winl.is_open());
}

// ---- who is seen

struct VisibilityTest : GmTest {
    Actor& other() { return *world.actors.pcs.find(20); }
    void come(int act) {
        take(format(R"({"t":"pc","gaea":20,"id":5,"cls":1,"name":"GM","pos":[9,0,9],"act":%d})", act));
    }
    // In place of a model.
    MeshNode& dress(Actor& actor) { return actor.add<MeshNode>(make_mesh(capsule_shape(4, 18), skin)); }

    MaterialPtr skin = std::make_shared<Material>();
};

TEST_F(VisibilityTest, hidden_ones_are_nowhere) {
    come(1024 + 2048);
    EXPECT_TRUE(other().unseen);
    EXPECT_FALSE(other().visible());
    EXPECT_EQ(other().attached<PlateMarks>().opacity, 0);
    take(R"({"t":"petAny","owner":20,"guid":30,"petId":[64,2],"pos":[9,0,9]})");
    const Actor& pet = *world.actors.pets.find(30);
    world.detail.tick(0.1);
    EXPECT_FALSE(pet.in_sight() || pet.visible()) << "it would give him away";
    come(0);
    EXPECT_FALSE(other().unseen);
    EXPECT_EQ(other().attached<PlateMarks>().opacity, 1);
    world.detail.tick(0.2);
    EXPECT_TRUE(pet.in_sight() && pet.visible());
}

TEST_F(VisibilityTest, invisible_ones_are_ghosts_until_they_show_themselves) {
    come(0);
    MeshNode& coat = dress(other());
    auto dyed = std::make_shared<Material>();
    coat.set_surface_material(0, dyed);
    take(R"({"t":"movestate","gaea":20,"act":2049})");
    EXPECT_FALSE(other().unseen);
    EXPECT_EQ(coat.shown_material(0)->parameters.number("opacity"), 0.4f);

    MeshNode& hat = dress(other());
    wait(0.6);
    EXPECT_EQ(hat.shown_material(0)->parameters.number("opacity"), 0.4f) << "it was put on later";
    take(R"({"t":"movestate","gaea":20,"act":1})");
    EXPECT_EQ(coat.shown_material(0), dyed);
    EXPECT_EQ(hat.surface_material(0), nullptr);
}

TEST_F(VisibilityTest, he_sees_himself_pale_and_the_next_character_is_himself) {
    MeshNode& coat = dress(player());
    take(R"({"t":"gmVis","bits":1024,"mode":"none"})");
    EXPECT_EQ(coat.shown_material(0)->parameters.number("opacity"), 0.22f);
    EXPECT_FALSE(player().unseen);
    EXPECT_THAT(take_lines(), ElementsAre("[GM] ซ่อนสนิท"));
    EXPECT_THAT(app.diagnostics.fx_diag(), HasSubstr("GM ซ่อนตัว 400"));
    app.own_character.anew();
    EXPECT_EQ(app.part<Visibility>().vis_me(), 0);
    wait(0.6);
    EXPECT_EQ(coat.shown_material(0), skin);
}

}  // namespace
}  // namespace velkor
