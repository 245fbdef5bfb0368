// What the player sees of others: their menus and questions, the party, the chat, and a duel.
#include "app/app.h"
#include "core/current_world.h"
#include "core/players.h"
#include "engine/app/app.h"
#include "engine/net/dispatcher.h"
#include "harness/shot_test.h"
#include "harness/snap.h"
#include "hud/chat.h"
#include "hud/performance.h"
#include "hud/phone.h"
#include "windows/win_layer.h"
#include "world/actors.h"
#include "world/camera_rig.h"
#include "world/world.h"

namespace velkor {
namespace {

constexpr int64_t SELF = 1, FRIEND = 2, STRANGER = 3;

Record newcomer() {
    return {{"gaea", SELF},        {"cls", 1},      {"name", "ลมหนาว"},
            {"pos", {30, 0, -40}}, {"map", {1, 0}}, {"puton", Record()}};
}

void meet(App& app, int64_t gaea, const char* name, int64_t class_bit, Vec3 beside) {
    app.dispatcher.take({{"t", "pc"},
                         {"gaea", gaea},
                         {"id", gaea},
                         {"name", name},
                         {"cls", class_bit},
                         {"level", 9},
                         {"pos", {30 + beside.x, 0, -40 + beside.z}}});
}

void say(App& app, int type, const char* name, const std::string& text) {
    app.dispatcher.take({{"t", "chat"}, {"type", type}, {"name", name}, {"text", text}});
}

Task<> show_chat(App& app) {
    say(app, 2, "น้ำค้าง", "วันนี้ลมดีจัง ไปเล่นว่าวกันไหม");
    say(app, 4, "สายฝน", "รอด้วย กำลังไปที่สะพาน");
    say(app, 3, "สายฝน", "มีของจะให้");
    say(app, 6, "ใบบัว", "คลับเรานัดกันสองทุ่มนะ");
    say(app, 2, "คนแปลก", "[color=#ff0000][b]แดง[/b][/color] [url=x]กดตรงนี้[/url]");
    std::string piled = "กอง";
    for (int i = 0; i < 10'000; ++i) {
        piled += "\u0E49";
    }
    say(app, 2, "คนแปลก", piled);
    say(app, 2, "คนแปลก", "\u202Eกลับด้าน\u202C שלום مرحبا \x07\x1b[31m");
    app.chat.chat_send("#ไปแล้วจ้า");
    co_await snap(app.program, "company_mini_chat");
    app.phone->sheet.write_to("");
    co_await snap(app.program, "company_chat");
    app.phone->sheet.close();
}

Task<> show_duel(App& app) {
    app.dispatcher.take(
        {{"t", "conftStart"}, {"name", "น้ำค้าง"}, {"tar", STRANGER}, {"pos", {30, 0, -40}}, {"type", 1}});
    co_await snap(app.program, "company_countdown", 30);
    app.now.world->camera.cam_dist = 260;
    app.dispatcher.take({{"t", "conftFight"}});
    co_await snap(app.program, "company_fight", 30);
    co_await snap(app.program, "company_ring", 90);
    app.dispatcher.take({{"t", "conftEnd"}, {"why", 1}});
    co_await snap(app.program, "company_won", 20);
}

}  // namespace

Task<> company_scene(App& app, std::string) {
    if (!co_await enter_world(app, newcomer())) {
        co_return;
    }
    app.performance.toggle_overlay();  // it would lie over what players see
    meet(app, FRIEND, "สายฝน", 2, {18, 0, 12});
    meet(app, STRANGER, "น้ำค้าง", 4, {-20, 0, 16});
    co_await settle(120);
    Value member{{"gaea", FRIEND}, {"name", "สายฝน"}, {"lv", 9}, {"hp", {120, 300}}};
    app.dispatcher.take({{"t", "party"},
                         {"pid", 5},
                         {"master", SELF},
                         {"members",
                          {{{"gaea", SELF}, {"name", "ลมหนาว"}, {"lv", 12}, {"hp", {310, 400}}},
                           member,
                           {{"gaea", 9}, {"name", "เจ้าชายน้อยแห่งทุ่งปุยนุ่น"}, {"lv", 60}}}}});
    app.players.pc_menu(*app.now.world->actors.pcs.find(STRANGER));
    co_await snap(app.program, "company_player_menu");
    app.players.party_member_menu(member);
    co_await snap(app.program, "company_member_menu");
    app.dispatcher.take({{"t", "conftAsk"}, {"name", "น้ำค้าง"}});
    co_await snap(app.program, "company_question");
    app.winl.leave_world();
    co_await show_chat(app);
    co_await show_duel(app);
}

}  // namespace velkor
