#include "../app/on_the_green.h"
#include "core/party.h"
#include "engine/base/bytes.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "hud/hud_actions.h"
#include "models/plate_marks.h"
#include "windows/features.h"
#include "world/actors.h"
#include "world/targeting.h"

namespace velkor {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

// The player is of school 0 and level 10; others are strong enough to be attacked unless they say otherwise.
struct NamesTest : OnTheGreen {
    NamesTest() {
        add(FELLOW, R"("school":0)");
        add(STRANGER, R"("school":1,"bright":-100)");
        add(BEGINNER, R"("school":1,"level":20)");
        take(R"({"t":"pkInfo"})");
    }
    enum Other { FELLOW = 20, STRANGER, BEGINNER };

    void add(int64_t gaea, std::string_view more) {
        take(format(R"({"t":"pc","gaea":%d,"id":%d,"cls":1,"name":"%d","pos":[9,0,9],"level":80,%s})", gaea, 100 + gaea,
                    gaea, more));
    }
    Actor& pc(int64_t gaea) { return *world.actors.pcs.find(gaea); }
    // Who would be struck by a tap.
    std::vector<int64_t> foes() {
        std::vector<int64_t> all;
        for (Actor* other : world.actors.pcs.all()) {
            if (world.targeting.foe_pc(*other)) {
                all.push_back(other->id);
            }
        }
        std::ranges::sort(all);
        return all;
    }
    static std::optional<Color> color(Actor& of) { return of.attached<PlateMarks>().color; }
    std::optional<Color> color(int64_t gaea) { return color(pc(gaea)); }
};

TEST_F(NamesTest, the_modes_say_who_is_a_foe) {
    EXPECT_THAT(foes(), IsEmpty());
    EXPECT_EQ(color(STRANGER), "#ff9900"_color);
    world.targeting.pk_on = true;
    EXPECT_THAT(foes(), ElementsAre(FELLOW, STRANGER));
    EXPECT_EQ(color(STRANGER), "#ff9900"_color) << "he does nothing to the player";
    world.targeting.pk_on = false;

    take(R"({"t":"pkInfo","sfpk":true})");
    EXPECT_THAT(foes(), ElementsAre(STRANGER));
    EXPECT_EQ(color(STRANGER), "#ff0000"_color);
    EXPECT_EQ(color(FELLOW), "#ffffff"_color);
    take(R"({"t":"pkInfo","sfpk":false,"pks":true})");
    EXPECT_THAT(foes(), ElementsAre(STRANGER));
    take(R"({"t":"pkInfo","gmfree":true,"upd":true,"bev":true})");
    EXPECT_THAT(foes(), ElementsAre(STRANGER)) << "only news of an earlier one";
    take(R"({"t":"pkInfo","gmfree":true,"bev":true})");
    EXPECT_THAT(foes(), ElementsAre(FELLOW, STRANGER));
    EXPECT_THAT(take_lines(), ElementsAre("เริ่มช่วงประลองต่างสถาบัน", "หมดช่วงประลองต่างสถาบัน", "เปิดระบบ free PK"));
}

TEST_F(NamesTest, who_attacks_may_be_struck_back_for_a_while) {
    const char* ATTACKED = R"({"t":"pkAdd","cha":122,"name":"โจร"})";
    take(ATTACKED);
    take(ATTACKED);
    EXPECT_THAT(take_lines(), ElementsAre("ตัวละคร โจร ได้ทำตัวเป็นศัตรู"));
    EXPECT_THAT(foes(), ElementsAre(BEGINNER));
    EXPECT_EQ(color(BEGINNER), "#ff0000"_color);
    take(R"({"t":"pkDel","cha":122})");
    EXPECT_THAT(foes(), IsEmpty());
    EXPECT_EQ(color(BEGINNER), "#ffffff"_color);

    take(ATTACKED);
    step_clock(3601);
    EXPECT_THAT(foes(), IsEmpty());
    take(ATTACKED);
    take(R"({"t":"pkInfo","bev":true})");
    net().ended();
    EXPECT_THAT(foes(), SizeIs(3)) << "the line has nothing to do with it";
    app.own_character.anew();
    EXPECT_THAT(foes(), IsEmpty()) << "nobody says that this is over";
}

TEST_F(NamesTest, nobody_strikes_friends) {
    world.targeting.pk_on = true;
    take(R"({"t":"pkInfo","bev":true,"pks":true})");
    app.party.party = as_record(*parse_json(R"({"pid":3,"members":[{"gaea":7},{"gaea":21}]})"));
    app.party.changed();
    EXPECT_THAT(foes(), ElementsAre(FELLOW));
    EXPECT_EQ(color(STRANGER), "#adff2f"_color);
    EXPECT_EQ(color(player()), "#adff2f"_color);
    world.targeting.duel_tar = STRANGER;
    EXPECT_THAT(foes(), ElementsAre(FELLOW, STRANGER)) << "but for a duel";

    app.own_character.write({{"userLvl", 11}});
    EXPECT_THAT(foes(), ElementsAre(STRANGER)) << "game masters have no foes";
    world.targeting.duel_tar = -1;
    EXPECT_THAT(foes(), IsEmpty());
}

TEST_F(NamesTest, clubs_at_war_meet_where_wars_are_fought) {
    app.own_character.write({{"map", {3, 0}}});
    take(R"({"t":"pcClub","gaea":22,"club":5})");
    take(R"({"t":"x43","k":"lobbyBattle","list":[{"club":4},{"club":5}]})");
    EXPECT_THAT(foes(), IsEmpty());
    app.own_character.write({{"map", {2, 0}}});
    wait(1.1);
    EXPECT_THAT(foes(), ElementsAre(BEGINNER));
    EXPECT_EQ(color(BEGINNER), "#00ced1"_color);
}

TEST_F(NamesTest, goodness_colours_names) {
    struct Case {
        int64_t goodness;
        Color color;
    };
    for (auto [goodness, expected] :
         {Case{0, "#ffffff"_color}, {-1, "#ffff00"_color}, {-30, "#ffb200"_color}, {-301, "#eb0000"_color}}) {
        for (int64_t gaea : {int64_t(7), int64_t(FELLOW)}) {
            take(format(R"({"t":"brightBrd","gaea":%d,"v":%d})", gaea, goodness));
        }
        EXPECT_EQ(color(player()), expected);
        EXPECT_EQ(color(FELLOW), expected);
    }
    add(STRANGER, R"("gm":true)");
    app.own_character.write({{"userLvl", 12}});
    wait(1.1);
    EXPECT_EQ(color(FELLOW), "#d3d3d3"_color);
    EXPECT_EQ(color(STRANGER), "#1e90ff"_color);
}

TEST_F(NamesTest, titles_come_and_go_with_what_is_known_of_somebody) {
    for (std::string_view title : {"ผู้กล้า", ""}) {
        add(FELLOW, format(R"("title":"%s")", title));
        EXPECT_EQ(pc(FELLOW).attached<PlateMarks>().title, title);
    }
}

TEST_F(NamesTest, the_land_has_the_mark_of_its_owner) {
    auto mark = [] { return static_cast<Control*>(Ui::main().root().find("land owner")); };
    take(R"({"t":"land","guid":9,"gver":2,"gname":"ว่าวลม"})");
    EXPECT_FALSE(mark()) << "it is still on its way";
    take(format(R"({"t":"clubMark","club":9,"ver":2,"argb":"%s"})", to_base64(std::string(704, '\x7f'))));
    ASSERT_TRUE(mark());
    EXPECT_TRUE(mark()->visible());
    PointerEvent press{.kind = PointerKind::PRESS};
    mark()->pointed(press);
    EXPECT_EQ(toast(), "ผู้ครองพื้นที่: คลับ ว่าวลม");
    take(R"({"t":"land","guid":0})");
    EXPECT_FALSE(mark()->visible());
}

TEST_F(NamesTest, what_the_server_switches_off_is_off) {
    auto& features = app.part<Features>();
    take(R"({"t":"features","autoplay":0,"sys":{"fishing":false,"kites":1}})");
    EXPECT_FALSE(features.feature_on("autoplay"));
    EXPECT_FALSE(features.feature_on("fishing"));
    EXPECT_TRUE(features.feature_on("kites"));
    EXPECT_TRUE(features.feature_on("anything"));
    app.hud_actions.open("ACTIVITY");
    take(R"({"t":"features","activity":false})");
    EXPECT_TRUE(features.feature_on("autoplay"));
    EXPECT_FALSE(app.winl.is_open());
}

}  // namespace
}  // namespace velkor
