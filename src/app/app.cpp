#include "app/app.h"

#include "core/bag.h"
#include "core/bag_sort.h"
#include "core/current_world.h"
#include "core/fonts.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "core/party.h"
#include "core/players.h"
#include "core/quests.h"
#include "core/revive.h"
#include "core/service_answers.h"
#include "core/settings.h"
#include "core/sys_info.h"
#include "core/tables.h"
#include "engine/app/app.h"
#include "engine/base/prof.h"
#include "engine/base/timers.h"
#include "engine/os/device.h"
#include "engine/sound/sounds.h"
#include "engine/ui/ui.h"
#include "hud/chat.h"
#include "hud/damage_numbers.h"
#include "hud/diagnostics.h"
#include "hud/gate_card.h"
#include "hud/head_chat.h"
#include "hud/hud_actions.h"
#include "hud/hud_feed.h"
#include "hud/hud_overlay.h"
#include "hud/name_plates.h"
#include "hud/performance.h"
#include "hud/steering_keys.h"
#include "hud/touch_input.h"
#include "launcher/boot.h"
#include "lobby/lobby_ui.h"
#include "lobby/screens.h"
#include "lobby/session.h"
#include "lobby/updates.h"
#include "lobby/world_entry.h"
#include "models/pc_model.h"
#include "play/bot/battery_saver.h"
#include "play/menu/menu_window.h"
#include "service/net.h"
#include "service/replies.h"
#include "service/server_time.h"
#include "service/service.h"
#include "windows/win_layer.h"
#include "world/actors.h"
#include "world/camera_rig.h"
#include "world/summons.h"
#include "world/world.h"

namespace velkor {
namespace {

// A code pack has proved itself when the sign-in page was drawn, not when it was asked for: one that crashes while
// drawing it would otherwise be tried for ever.
Task<> confirm_code() {
    co_await frames(3);
    boot().mark_good();
}

// What is told while the program was away is still to be read.
constexpr double LONGEST_FRAME = 0.1;

}  // namespace

// From the ground up: each is given the neighbours that it calls, and they stand above it.
struct App::Members {
    explicit Members(engine::App& program) : settings(program, sounds) {}

    GameHost host() {
        return {dispatcher, replies,       sys_info,    now,         tables, settings,  notices,
                screens,    own_character, quests,      revive,      bag,    bag_sort,  service_answers,
                updates,    session,       hud_feed,    hud_actions, winl,   gate_card, party,
                chat,       players,       performance, diagnostics, parts};
    }

    Dispatcher dispatcher{"t"};
    Replies replies{dispatcher};
    SysInfo sys_info{dispatcher};
    CurrentWorld now;
    Tables tables;
    Sounds sounds;

    Settings settings;
    Notices notices;
    Screens screens{settings, sounds};
    SteeringKeys steering_keys;
    OwnCharacter own_character{dispatcher, now, tables, notices};
    Quests quests{dispatcher, notices};
    Revive revive{dispatcher, notices};
    WinLayer winl;
    TouchInput touch_input{now, revive, winl};
    Diagnostics diagnostics{now, settings};
    Performance performance{{now, settings, notices, winl, diagnostics}};
    GateCard gate_card{{dispatcher, now, tables, notices, winl}};
    Bag bag{dispatcher, own_character, notices};
    BagSort bag_sort{dispatcher, bag, notices};
    Party party{{dispatcher, own_character, notices, winl}};
    Chat chat{{dispatcher, now, own_character, party, notices}};
    HeadChat head_chat{now};
    NamePlates* name_plates = nullptr;
    Players players{{dispatcher, now, own_character, party, notices, winl}};
    HudFeed hud_feed{{now, own_character, bag, quests, party}};
    ServiceAnswers service_answers{dispatcher, notices};
    Updates updates{screens, tables};
    WorldEntry world_entry{{dispatcher, now, tables, settings, notices, screens, own_character, updates.updater.lazy}};
    Session session{{dispatcher, now, notices, own_character, screens, world_entry}};
    HudActions hud_actions{{now, own_character, bag, notices, hud_feed, chat, players}};
    GameParts parts;
};

App::App(engine::App& p) : App(p, std::make_unique<Members>(p)) {}

App::App(engine::App& p, std::unique_ptr<Members> members)
    : GameHost(members->host()), _members(std::move(members)), program(p) {
    set_updating(true);
}

App::~App() = default;

void App::start() {
    build();
    show_sign_in(tables.load_tables() ? "" : "ข้อมูลเกมไม่ครบ ลองใหม่อีกครั้ง");
}

void App::start_up_to_date() {
    build();
    updates.run();
}

void App::build() {
    forget_server_time();  // of a game before this one
    trust_chosen_certificates();
    settings.cfg_load();
    if (std::string theme = environment("VK_THEME"); !theme.empty()) {
        set(settings.stg, "theme", Value(std::string_view(theme)));
    }
    settings.theme_apply();
    load_fonts(22);
    build_ui();
    wire();
    settings.cfg_apply();
}

void App::show_sign_in(const std::string& message) {
    screens.show(Screen::LOGIN);
    life.start(confirm_code());
    if (!message.empty()) {
        screens.say(message);
    }
}

// The order is what lies above what.
void App::build_ui() {
    screens.build(Ui::main().root());
    updates.build();
    phone = &screens.hud->add<Phone>();
    hud_feed.build(*phone);
    hud_actions.build(*this);
    phone->setup();
    _members->name_plates = &screens.hud->insert(phone->index(), make<NamePlates>(*phone, now, _members->head_chat));
    _members->performance.build(*screens.hud, *phone);
    chat.build(*phone);
    gate_card.build(phone->add<HudOverlay>(*phone));
    part<BatterySaver>();  // hears a finger first: it may have to wake the screen
    _members->touch_input.build(*screens.root, *phone);
    winl.build(*screens.hud, *phone);
    revive.build(*screens.hud);
    winl.raise_requests();
    notices.build(*screens.root);
    _members->world_entry.build(*this);
    parts.make_listed(*this);
}

void App::wire() {
    net().ev.connect(life, [this](const Value& m) { dispatcher.take(m); });
    net().ended.connect(life, [this] { winl.leave_world(); });
    winl.is_hud_covered = [this] { return revive.shown(); };
    winl.requests().is_blocked = [this](const Asker& asker) { return players.has_blocked(asker); };
    dispatcher.taken.connect(life, [this] { winl.follow(); });
    net().disconnected.connect(life, [this](int code, const std::string& reason) { session.on_closed(code, reason); });

    program.back_requested.connect(life, [this](auto& request) { request.taken = request.taken || go_back(); });
    Ui::main().hook(life, [this](const InputEvent& event) {
        const KeyPress* key = event.as<KeyPress>();
        return key && key->key == Key::ESCAPE && key->pressed && go_back();
    });

    LobbyUi& lobby = *screens.lobby;
    lobby.login_req.connect(life, [this](auto& user, auto& password, bool) { session.login_req(user, password); });
    lobby.social_req.connect(life, [this](const std::string& provider) { session.social_login(provider); });
    lobby.pick_req.connect(life, [this](int64_t channel) { session.lob_pick(channel); });
    lobby.server_quit.connect(life, [this] { session.lob_srv_quit(); });
    lobby.server_req.connect(life, [this] { session.lob_srv_back(); });
    lobby.start_req.connect(life, [this](int64_t index) { session.lob_start(index); });
    lobby.delete_req.connect(life, [this](int64_t index) { session.lob_delete(index); });
    lobby.create_req.connect(life, [this](const Record& choices) { session.create_req(choices); });
    lobby.music_req.connect(life, [this](bool on) { screens.set_login_music(on); });

    own_character.arrived.connect(life, [this] { session.arrived(); });
    own_character.arrived.connect(life, [this] { _members->world_entry.enter_world(); });

    now.created.connect(life, [this](World& world) { host(world); });
    now.created.connect(life, [this](World& world) { wire(world); });
    now.left.connect(life, [this] { revive.hide(); });
    now.left.connect(life, [this] { _members->touch_input.let_go(); });
    now.left.connect(life, [this] { gate_card.leave(); });
    now.left.connect(life, [this] { winl.leave_map(); });
    now.left.connect(life, [this] { _members->head_chat.clear(); });
    now.entered.connect(life, [this](double) { hud_feed.enter(); });
    now.entered.connect(life, [this](double milliseconds) { _members->performance.enter(milliseconds); });
    session.leaving.connect(life, [this] { _members->performance.send_perf(); });
    program.went_to_background.connect(life, [this] { _members->performance.set_background(true); });
    program.went_to_background.connect(life, [this] { _members->sounds.pause(true); });
    program.came_back.connect(life, [this] { _members->performance.set_background(false); });
    program.came_back.connect(life, [this] { _members->sounds.pause(false); });
    program.came_back.connect(life, [] { net().doubt(); });
    program.short_of_memory.connect(life, [this] { _members->sounds.forget_unheard(); });

    phone->act.connect(life, [this](auto& action, auto& argument) { hud_actions.act(action, argument); });
    for (Event<const Value&>* told : {&own_character.held, &own_character.released}) {
        told->connect(life, [this](const Value& m) {
            if (now.world) {
                now.world->on_event(m);
            }
        });
    }
    own_character.arrived.connect(life, [this] { hud_feed.refresh_status(); });
    session.lost.connect(life, [this] { own_character.anew(); });
    own_character.anew.connect(life, [this] { party.forget(); });
    own_character.anew.connect(life, [this] { players.forget(); });
    own_character.anew.connect(life, [this] { winl.requests().clear(); });
    own_character.replaced.connect(life, [this] { forget_character(); });
    own_character.changed.connect(life, [this](OwnCharacter::What what) { hud_feed.show_again(what); });
    bag.changed.connect(life, [this] { hud_feed.refresh_pots(); });
    quests.changed.connect(life, [this] { hud_feed.refresh_quests(); });
    players.addressed.connect(life, [this](const std::string& name) { chat.whisper_to(name); });
    players.renamed.connect(life, [this](auto& before, auto& name) { party.rename(before, name); });
    party.changed.connect(life, [this] { hud_feed.refresh_party(); });
    chat.opens.connect(life, [this] { winl.close(); });
    chat.spoken.connect(life, [this](auto& name, auto& said, bool gm) { _members->head_chat.say(name, said, gm); });
    notices.sys_line.connect(life, [this](const std::string& text) { phone->add_chat(text, "sys"); });
    settings.themed.connect(life, [this] { phone->rebuild(); });
    settings.themed.connect(life, [this] { winl.redraw(); });

    settings.applied.connect(life, [this] { screens.play_music(); });
    settings.applied.connect(life,
                             [this] { updates.updater.queue.set_prefetch(truth(settings.stg, "prefetch", true)); });
    settings.applied.connect(life, [this] { _members->performance.follow_settings(); });
    settings.applied.connect(life, [this] { _members->name_plates->show_pc = truth(settings.stg, "names", true); });
    updates.ready.connect(life, [this](const std::string& message) {
        show_sign_in("");
        screens.lobby->tell_versions(message + "\n" + _members->diagnostics.fx_diag());
    });
    _members->diagnostics.pack_status = [this](std::string_view id) { return updates.updater.queue.pack_status(id); };
    settings.applied.connect(life, [this] {
        if (now.world) {
            settings.to_world(*now.world);
        }
    });
    pc_model().want = [this](std::string_view pack) { updates.updater.queue.want(pack); };
    updates.updater.queue.pack_ready.connect(life, [this](const std::string& id) {
        if (id == "bgm") {
            screens.play_music();
        }
        if (now.world) {
            now.world->actors.refresh_looks();
        }
    });
}

// Whoever else holds something of a character connects to `own_character.replaced` by himself.
void App::forget_character() {
    winl.close();
    phone->editor.close();
    bag.forget();
    quests.forget();
    chat.forget();
    sys_info.forget();
}

void App::wire(World& world) {
    WorldBase::Signals& signals = world.signals;
    signals.sys_msg.connect(life, [this](std::string_view text) { notices.say_once(std::string(text)); });
    signals.me_dead.connect(life, [this] { revive.die(); });
    signals.me_dead.connect(life, [this] { own_character.drop_all_buffs(); });
    world.summons.hits_me.connect(life, [this](int64_t damage) { own_character.suffer(damage); });
    signals.gate_enter.connect(life, [this](const Value& gate) { gate_card.show(gate); });
    signals.gate_leave.connect(life, [this] { gate_card.hide(); });
    signals.pc_tapped.connect(life, [this](Actor& actor) { players.pc_menu(actor); });
    signals.npc_talk.connect(life, [this](Actor& npc) { now.npc_near = &npc; });
    signals.floated.connect(life, [this](Vec3 place, const Floating& what) { hud_feed.numbers().add(place, what); });
}

bool App::go_back() { return now.in_world ? _members->touch_input.go_back() : session.go_back(); }

void App::host(World& world) {
    WorldBase::Host& host = world.host;
    host.steering_keys = [this] { return _members->steering_keys.direction(); };
    host.covered = [this, &world](const Actor& actor) {
        std::optional<Vec2> place = world.camera.project(actor.global_position() + Vec3{0, actor.height / 2, 0});
        return !place || !phone->screen_rect().contains(*place) || phone->hit_at(*place);
    };
    host.learned = [this]() -> const Record& { return own_character.learned; };
    host.buffs = [this]() -> const List& { return own_character.buffs; };
    host.conditions = [this]() -> Conditions& { return own_character.conditions; };
    host.party = [this]() -> const Record& { return party.party; };
    host.gate_old = GateCard::gate_old;
    Sounds& sounds = _members->sounds;
    host.listen_from = [&sounds](const Placement& camera) { sounds.listen_from(camera); };
    world.wfx.fx.prepare_sound = [&sounds](const std::string& path) { sounds.prepare(path); };
    world.wfx.fx.play_sound = [&sounds](const std::string& path, std::optional<Vec3> place, float volume) {
        sounds.play(path, {.volume = volume, .place = place, .varies = true});
    };
    host.crow_pack = LazyPacks::crow_pack;
    host.fetch_lazy = [this](std::string pack) { return updates.updater.lazy.fetch_lazy(std::move(pack)); };
}

void App::leaving() {
    pc_model().want = nullptr;  // it outlives the app
    net().close();
}

void App::update(double seconds) {
    Prof::Span span("main");
    winl.tick();
    _members->touch_input.kb_tick();
    _members->touch_input.tick();
    notices.keep_right_of(phone->sheet.visible_in_tree() ? phone->sheet.screen_rect().right()
                          : winl.asks()                  ? 0
                                                         : winl.left_edge());
    notices.lie_over(winl.asks()      ? Notices::Over::DIALOG
                     : winl.is_open() ? Notices::Over::WINDOW
                                      : Notices::Over::WORLD);
    bool is_over_hud = winl.is_open() || revive.shown();
    notices.keep_below((is_over_hud ? winl.below_request() : phone->edge.end_of_over()) * phone->k);
    notices.tick(std::min(seconds, LONGEST_FRAME));
    if (now.in_world) {
        hud_feed.tick(seconds);
        _members->performance.tick(seconds);
    }
}

}  // namespace velkor
