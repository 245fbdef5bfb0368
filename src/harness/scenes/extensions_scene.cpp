// What the game adds over the world and in windows of its own: bonus time, events, the war's scores, a foe in sight,
// the guide, the vehicle, notices and the bot. It judges nothing.
#include "core/current_world.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/ui/hand.h"
#include "engine/ui/ui.h"
#include "harness/scenes/cards_stages.h"
#include "harness/scenes/fed_scene.h"
#include "hud/chat.h"
#include "hud/damage_meter.h"
#include "hud/gate_card.h"
#include "hud/name_plate.h"
#include "play/bot/battery_saver.h"
#include "play/bot/bot.h"
#include "play/foes/pk_rules.h"
#include "play/help/fitting_room.h"
#include "play/help/notice_board.h"
#include "windows/win_layer.h"
#include "world/actors.h"
#include "world/world.h"

namespace velkor {
namespace {

constexpr int64_t MINUTE = 60, FOE = 900, MONSTER = 7000;

class ExtensionsScene : FedScene {
public:
    explicit ExtensionsScene(App& a) : FedScene(a, "v2_") {}

    Task<> all() {
        own("level", 50);
        co_await over_the_world();
        co_await show("WAR", "war");
        co_await show("MACRO", "macro");
        co_await show("HELP", "help");
        co_await own_things();
        co_await gate();
        co_await notices();
        co_await bot();
    }

private:
    Task<> over_the_world() {
        begin_events();
        app.part<DamageMeter>().toggle();
        strike();
        meet_foe();
        co_await picture("hud", 74);

        std::vector<std::string> speakers;
        for (const SpeechBubble* bubble : Ui::main().root().all<SpeechBubble>()) {
            speakers.push_back(words_in(*bubble));
        }
        log_info(format("HC %s war %s", join(speakers, ", "), Hand::find("⚔ อันดับสงคราม") != nullptr));
        const Actor* foe = world().actors.pcs.find(FOE);
        bool is_foe = foe && app.part<PkRules>().pc_foe(*foe, false);
        std::string color = foe && foe->label ? color_digits(NamePlate::marks_of(*foe).color.value_or(Color())) : "-";
        log_info(format("PKFOE %s col %s", is_foe, color));
        app.part<DamageMeter>().toggle();
    }

    void begin_events() {
        auto time = int64_t(unix_time());
        feed({{"t", "bonus"},
              {"ev", "time"},
              {"on", true},
              {"play", 60 * MINUTE},
              {"bust", 30 * MINUTE},
              {"lv0", 1},
              {"lv1", 300},
              {"exp", 0.5},
              {"item", 0.3},
              {"login", time - 20 * MINUTE},
              {"now", time}});
        feed({{"t", "gmEvent"}, {"live", true}, {"ev", {{"exp", {{"r", 2}}}, {"item", {{"r", 1.5}}}}}});
        feed({{"t", "feed"},
              {"kind", "war"},
              {"text",
               "X|on\nW|ศึกชิงลานโคม|คลับ|ผู้เล่น|คลับฉัน\nZ|1\nK|รอบค่ำ\nS|w|รอบนี้เหลืออีก 12 นาที\n"
               "H|1|#|ผู้เล่น|ฆ่า : ตาย\nT|1|1|มะลิลา|12 : 3|g\nT|1|2|สายธาร|9 : 4\nF|1|7|ทดสอบ|2 : 5"}});
    }

    void strike() {
        constexpr int64_t CRITICAL = 2;
        for (int64_t damage : {120, 160, 200, 240, 280, 320}) {
            feed({{"t", "dmg"},
                  {"gaea", gaea()},
                  {"tcrow", 1},
                  {"tid", MONSTER},
                  {"dmg", damage},
                  {"flag", damage == 240 ? CRITICAL : 0}});
        }
    }

    void meet_foe() {
        constexpr std::string_view NAME = "เสือดำ";
        meet(FOE, NAME, {20, 0, 10}, {{"school", 2}, {"bright", -100}});
        feed({{"t", "pkAdd"}, {"cha", FOE}, {"name", NAME}, {"school", 2}});
        feed({{"t", "chat"}, {"type", 2}, {"name", NAME}, {"text", "สวัสดี ขอประลองสักตาไหม"}});
        app.chat.chat_send("ได้สิ รอที่ลานโคมนะ");
    }

    Task<> own_things() {
        own("puton", Value{{"1", {51, 4}}, {"13", {1, 1}}});
        co_await show("VEHPARTS", "veh");
        app.part<FittingRoom>().open(Id{51, 5});
        co_await picture("preview", 30);
        app.winl.close();
        co_await show("MENU_CHARACTER_BUTTON", "status");
    }

    Task<> gate() {
        app.gate_card.show({{"id", 1}, {"dests", {{{"mid", 2}, {"sid", 0}}, {{"mid", 999}, {"sid", 0}}}}});
        co_await frames(2);
        co_await press("เข้าสู่แผนที่ ›");
        co_await picture("gate");
        app.winl.close();
        app.gate_card.hide();
    }

    Task<> notices() {
        constexpr int64_t SOON = 90'000;
        app.part<NoticeBoard>().show(
            {{{"id", 1},
              {"rev", 1},
              {"title", "เทศกาลโคมลอยเริ่มแล้ว"},
              {"body", "ทุกคืนสองทุ่มที่ลานโคม รับ **EXP เพิ่มครึ่งหนึ่ง** ตลอดงาน แล้วอย่าลืมเขียนคำอธิษฐานใส่โคมของตัวเอง"},
              {"tag", "กิจกรรม"},
              {"theme", "gold"},
              {"cd", true},
              {"end", int64_t(unix_time()) + SOON},
              {"btn", {{"text", "อ่านต่อ"}, {"url", "https://velkor.example/lanterns"}}}},
             {{"id", 2}, {"rev", 1}, {"title", "ปิดปรับปรุงคืนนี้"}, {"body", "ตีสองถึงตีสาม"}, {"theme", "red"}}});
        co_await picture("notice");
        app.winl.close();
    }

    Task<> bot() {
        Bot& bot = app.part<Bot>();
        auto& saver = app.part<BatterySaver>();
        bot.s.pvp = BotSettings::STOP_HUNTING;
        bot.toggle_run(true);
        saver.saver_set(true);
        co_await picture("saver");
        saver.saver_set(false);
        feed({{"t", "dmg"}, {"gaea", FOE}, {"tcrow", 0}, {"tid", gaea()}, {"dmg", 50}});
        log_info(format("BOT after pvp hit on=%s", bot.on()));
        bot.toggle_run(false);
    }
};

}  // namespace

Task<> extensions_stage(App& app) {
    ExtensionsScene scene(app);
    co_await scene.all();
}

}  // namespace velkor
