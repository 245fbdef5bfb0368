#include "app/app.h"
#include "engine/base/log.h"
#include "engine/net/dispatcher.h"
#include "harness/shot_test.h"
#include "harness/snap.h"
#include "lobby/lobby_ui.h"
#include "lobby/pages/create_page.h"
#include "lobby/screens.h"
#include "lobby/session.h"

namespace velkor {
namespace {

const Value SOCIAL_ANSWER{
    {"ok", true},
    {"providers", {{{"key", "google"}, {"label", "Google"}}, {{"key", "facebook"}, {"label", "Facebook"}}}},
    {"discord",
     {{"url", "https://discord.example/velkor"}, {"label", "เข้าร่วม Discord"}, {"online", 128}, {"members", 2450}}}};

Value channel(int number, int players, int most) {
    return {{"n", number}, {"cur", players}, {"max", most}, {"g", 0}, {"pk", number == 2 ? 1 : 0}};
}

Value character(int id, int cls, int school, std::string_view name, int level) {
    return {{"id", id},       {"cls", cls},       {"school", school}, {"name", name},
            {"level", level}, {"hair", school},   {"face", school},   {"exp", {1200 * level, 4000 * level}},
            {"map", {2, 0}},  {"puton", Record()}};
}

}  // namespace

Task<> lobby_scene(App& app, std::string) {
    engine::App& program = app.program;
    LobbyUi& lobby = *app.screens.lobby;
    lobby.soc_build(SOCIAL_ANSWER);
    lobby.say("ข้อความทดสอบ");
    co_await snap(program, "lb_login", 40);

    app.dispatcher.take({{"t", "chans"},
                         {"list", {channel(0, 120, 500), channel(1, 420, 500), channel(2, 500, 500)}},
                         {"cur", -1},
                         {"grp", 0},
                         {"pick", true}});
    co_await snap(program, "lb_srv");

    // There is no connection, so this plans one; the answer below calls it off.
    app.session.lob_pick(0);
    app.dispatcher.take({{"t", "login"}, {"ok", true}, {"pass2", "old"}, {"remain", 3}, {"extreme", false}});
    app.dispatcher.take({{"t", "chars"},
                         {"list",
                          {character(101, 4, 0, "ใบตอง", 12), character(102, 2, 1, "ลมหนาว", 35),
                           character(103, 512, 2, "ตะเกียงน้อย", 7)}}});
    co_await snap(program, "lb_lobby", 40);
    log_info("PV " + lobby.pv_debug());
    lobby.select_char(1);
    co_await snap(program, "lb_lobby2", 30);

    app.session.lob_start(0);
    co_await snap(program, "lb_pass2");
    if (lobby.dlg) {
        lobby.dlg->free();
    }

    lobby.new_char();
    co_await snap(program, "lb_create0");
    CreatePage& page = lobby.create_page();
    page.pick_school(1);
    page.pick_sex(1);
    page.pick_class(2);
    page.shift(Creation::HAIR, 1);
    co_await snap(program, "lb_create", 40);
    log_info("PV " + lobby.pv_debug());
}

}  // namespace velkor
