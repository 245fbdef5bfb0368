// The dark screen that comes while the bot plays, its way back from another map, and the skills in its window.
#include "app/app.h"
#include "core/current_world.h"
#include "core/own_character.h"
#include "core/tables.h"
#include "engine/app/app.h"
#include "engine/base/log.h"
#include "engine/base/prof.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/scene/stage.h"
#include "engine/ui/button.h"
#include "engine/ui/finger.h"
#include "engine/ui/ui.h"
#include "harness/scenes/map_scene.h"
#include "harness/snap.h"
#include "hud/hud_feed.h"
#include "lobby/screens.h"
#include "play/bot/battery_saver.h"
#include "play/bot/bot.h"
#include "play/bot/bot_window.h"
#include "play/guide/guide.h"
#include "windows/win_layer.h"
#include "world/actors.h"
#include "world/world.h"

#include <algorithm>
#include <array>

namespace velkor {
namespace {

// The first map behind a gate of this one; none without a gate.
Id next_map(App& app, const std::string& here) {
    for (const Value& gate : list(app.tables.gates_tab(), here)) {
        const Value& behind = at(list(gate, "dests"), size_t(0));
        if (behind.is_object()) {
            return Id::of_map(behind);
        }
    }
    return {};
}

// The bot was started on another map, and its character got up here.
Task<> get_up_elsewhere(App& app, Id hunted_on, Id here) {
    constexpr double A_THOUGHT = 0.6;
    app.own_character.write({{"map", hunted_on.pair()}});
    app.part<Bot>().toggle_run(true);
    Actor& player = *app.now.world->actors.player;
    player.kill();
    co_await seconds(A_THOUGHT);
    app.own_character.write({{"map", here.pair()}});
    app.now.world->actors.player->revive();
    co_await seconds(A_THOUGHT);
}

}  // namespace

Task<> way_back_probe(App& app) {
    Bot& bot = app.part<Bot>();
    auto& guide = app.part<Guide>();
    Id here = app.own_character.map(), far = next_map(app, here.key());
    co_await get_up_elsewhere(app, far, here);
    log_info(format("BOTBACK on=%s here=%s bot map_key=%s far=%s", bot.on(), here.key(), bot.map_key(), far.key()));
    const std::string& status = app.hud_feed.guide_status();
    log_info(format("BOTBACK nav on=%s status=%s back=%d", guide.leads(), status, int(bot.returns())));
    co_await seconds(2);
    log_info(format("BOTBACK walking: %s | bot status=%s bot.on=%s", status, bot.status(), bot.on()));
    guide.stop("ทดสอบหยุด");
    co_await seconds(0.6);
    log_info(format("BOTBACK nav stopped away -> bot.on=%s", bot.on()));

    co_await get_up_elsewhere(app, far, here);
    guide.stop();
    app.own_character.write({{"map", far.pair()}});
    co_await seconds(0.6);
    log_info(format("BOTBACK arrived -> bot.on=%s back=%d", bot.on(), int(bot.returns())));
    bot.toggle_run(false);
    app.own_character.write({{"map", here.pair()}});
}

Task<> saver_probe(App& app) {
    constexpr double LONGEST = 20;
    Bot& bot = app.part<Bot>();
    BatterySaver& saver = app.part<BatterySaver>();
    auto drawing = [&app] { return format("fps=%d 3d_off=%s", app.program.frame_cap(), !Stage::main().shown); };
    const double began = now();
    bot.toggle_run(true);
    while (!saver.shown() && now() < began + LONGEST) {
        co_await next_frame();
    }
    log_info(format("SAVER auto after %.1fs visible=%s %s", now() - began, saver.shown(), drawing()));
    co_await seconds(1.2);
    co_await snap(app.program, "saver_a");

    Prof::t.clear();
    Prof::on = true;
    Finger thumb([&app](InputEvent::What what) { app.program.window().push(std::move(what)); });
    thumb.press(Ui::main().root().size() * Vec2{0.3f, 0.6f});
    co_await frames(3);
    thumb.lift();
    co_await frames(3);
    Prof::on = false;
    log_info(format("SAVER tap -> visible=%s bot_on=%s tap_reached_world=%s %s", saver.shown(), bot.on(),
                    Prof::t.contains("tap"), drawing()));

    saver.saver_set(true);
    int64_t most = as_integer(at(list(app.own_character.me, "hp"), 1), 100);
    app.own_character.write({{"hp", {0, most}}});
    bot.toggle_run(false);
    co_await seconds(1.2);
    co_await snap(app.program, "saver_b");
    log_info(format("SAVER bot stopped -> visible=%s why=%s", saver.shown(), saver.reason()));
    saver.saver_set(false);
}

Task<> bot_skills_probe(App& app) {
    constexpr size_t SLOTS = 40, LAST = 9;
    // The sixth one works by itself: the bot has no use for it.
    constexpr std::array<Id, 7> SKILLS{{{0, 0}, {0, 1}, {1, 0}, {1, 1}, {1, 2}, {2, 0}, {3, 0}}};
    List page(SLOTS), learned;
    for (size_t i = 0; i < SKILLS.size(); ++i) {
        page[i + 1 < SKILLS.size() ? i : LAST] = SKILLS[i].pair();
        learned.push_back({SKILLS[i].main, SKILLS[i].sub, 1});
    }
    app.dispatcher.take({{"t", "skills"}, {"list", std::move(learned)}});
    app.own_character.write({{"skillQuick", std::move(page)}});
    app.part<Bot>().s.buffs[0].slot = LAST;
    auto& window = app.part<BotWindow>();
    for (const char* tab : {"skill", "buff"}) {
        window.bot_tab = tab;
        app.winl.open(window);
        co_await snap(app.program, "bot_" + std::string(tab), 4);
    }
    std::vector<Button*> buttons = app.screens.hud->child("windows")->all<Button>();
    auto with_skill = std::ranges::count_if(
        buttons, [](const Button* b) { return b->name.starts_with("slot ") && b->shown_text().empty(); });
    log_info(format("BOTBUFF buttons with a skill icon on the buff tab: %d", with_skill));
    app.winl.close();
}

}  // namespace velkor
