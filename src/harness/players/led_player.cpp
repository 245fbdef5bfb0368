#include "harness/players/led_player.h"

#include "app/app.h"
#include "core/current_world.h"
#include "core/own_character.h"
#include "engine/app/app.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/files/folder.h"
#include "engine/net/dispatcher.h"
#include "engine/ui/hand.h"
#include "engine/ui/ui.h"
#include "harness/fresh_hand.h"
#include "harness/players/busy_player.h"
#include "harness/players/tour.h"
#include "harness/snap.h"
#include "hud/hud_actions.h"
#include "items/item_db.h"
#include "items/item_grid.h"
#include "service/net.h"
#include "windows/win_layer.h"
#include "world/actors.h"
#include "world/camera_rig.h"
#include "world/movement.h"
#include "world/npc_talk.h"
#include "world/world.h"

namespace velkor {
namespace {

// A message may hold what stands between steps.
std::vector<std::string> steps_of(const std::string& line) {
    std::vector<std::string> steps(1);
    int depth = 0;
    for (size_t i = 0; i < line.size(); ++i) {
        char c = line[i];
        depth += (c == '{') - (c == '}');
        if (line.compare(i, 2, "//") == 0 && depth == 0) {
            steps.back() += line[++i];
        } else if (c == '/' && depth == 0) {
            steps.emplace_back();
        } else {
            steps.back() += c;
        }
    }
    return steps;
}

bool choose_item(std::string_view name) {
    for (ItemGrid* grid : Ui::main().root().all<ItemGrid>()) {
        auto named = [name](const ItemCell& cell) { return item_db().name_of(cell.id) == name; };
        if (auto found = std::ranges::find_if(grid->cells(), named); found != grid->cells().end()) {
            auto index = float(found - grid->cells().begin());
            grid->set_offset(grid->most_offset() * (index / float(grid->cells().size())));
            grid->tapped(int(index));
            return true;
        }
    }
    return false;
}

bool is_called(const Actor& actor, std::string_view name) { return contains(actor.known_as(), name); }

Actor* villager(const World& world, std::string_view name) {
    for (Actor* actor : world.actors.crows.all()) {
        if (actor->kind == Actor::NPC && is_called(*actor, name)) {
            return actor;
        }
    }
    return nullptr;
}

// Whoever sells from a stall. The way there is long for some of them, and needless.
Actor* seller(const World& world, std::string_view name) {
    for (const auto& [id, title] : world.actors.pm_titles) {
        if (Actor* actor = world.actors.pcs.find(id); actor && is_called(*actor, name)) {
            return actor;
        }
    }
    return nullptr;
}

Actor* other_player(const World& world, std::string_view name) {
    for (Actor* actor : world.actors.pcs.all()) {
        if (is_called(*actor, name)) {
            return actor;
        }
    }
    return nullptr;
}

// Until he answers.
Task<> talk_to(App& app, Hand& hand, std::string name) {
    constexpr double LONGEST_WAY = 40;
    World* world = app.now.shown();
    if (Actor* selling = world ? seller(*world, name) : nullptr) {
        world->signals.shop_tapped(*selling);
        co_await seconds(1);
        co_return;
    }
    Actor* whom = world ? villager(*world, name) : nullptr;
    if (Actor* player = world && !whom ? other_player(*world, name) : nullptr) {
        world->signals.pc_tapped(*player);
        co_await frames(2);
        co_return;
    }
    if (!whom) {
        hand.failed("nobody is called " + name);
        co_return;
    }
    world->talk.talk_npc(*whom);
    for (double end = now() + LONGEST_WAY; !app.winl.is_open(); co_await next_frame()) {
        if (now() > end) {
            hand.failed(name + " doesn't answer");
            co_return;
        }
    }
    co_await frames(2);
}

void start_walking(App& app, const std::string& place) {
    World* world = app.now.shown();
    std::vector<std::string> xz = split(place, ",");
    if (world && xz.size() == 2) {
        world->movement.walk_to({float(real_number(xz[0])), 0, float(real_number(xz[1]))});
    }
}

Task<> walk_to(App& app, std::string place) {
    constexpr double LONGEST_WAY = 60;
    start_walking(app, place);
    Ref<World> world = app.now.shown();
    for (double end = now() + LONGEST_WAY; world && !world->movement.path().empty() && now() < end;) {
        co_await next_frame();
    }
}

// "60,90": how far away it is, and to which side it is turned.
void turn_camera(App& app, const std::string& how) {
    std::vector<std::string> words = split(how, ",");
    words.resize(2);
    if (World* world = app.now.shown()) {
        world->camera.cam_dist = float(real_number(words[0]));
        world->camera.cam_yaw = radians(float(real_number(words[1])));
    }
}

Task<> film(App& app, int pictures) {
    constexpr int FRAMES_BETWEEN = 7;
    static int films = 0;
    int number = ++films;
    for (int i = 0; i < pictures; ++i) {
        co_await snap(app.program, format("film%d_%02d", number, i), FRAMES_BETWEEN);
    }
}

// "640,360", or "142,582,60,0,2": how far it moves then, and for how long it stays there.
Task<> touch(App& app, std::string how) {
    constexpr size_t NUMBERS = 5;
    std::vector<std::string> numbers = split(how, ",");
    numbers.resize(NUMBERS);
    auto pair = [&numbers](size_t i) {
        return Vec2{float(real_number(numbers[i])), float(real_number(numbers[i + 1]))};
    };
    Finger finger([&app](InputEvent::What what) { app.program.window().push(std::move(what)); });
    finger.press(pair(0));
    co_await next_frame();
    if (Vec2 way = pair(2); way != Vec2{}) {
        finger.move(way);
        co_await seconds(real_number(numbers[4]));
    }
    finger.lift();
}

// "skill 2": what the button of the HUD does, and which one of several.
void press_hud(App& app, const std::string& button) {
    std::vector<std::string> words = split(button, " ");
    app.hud_actions.act(words[0], words.size() > 1 ? Value(int64_t(real_number(words[1]))) : Value());
}

Task<> take_step(App& app, Hand& hand, std::string step, bool first) {
    size_t sign = step.find('=');
    if (step.starts_with('{')) {
        std::optional<Value> message = parse_json(replaced(step, "\"ME\"", std::to_string(app.own_character.gaea())));
        if (message && as_record(*message).contains("c")) {
            net().send(*message);
        } else if (message) {
            app.dispatcher.take(*message);
        }
    } else if (first && step.starts_with('@')) {
        co_await talk_to(app, hand, step.substr(1));
    } else if (step.starts_with('@')) {
        co_await frames(2);
        if (!choose_item(step.substr(1))) {
            hand.failed("no grid holds " + step.substr(1));
        }
    } else if (step.starts_with('~')) {
        co_await walk_to(app, step.substr(1));
    } else if (step.starts_with('*')) {
        co_await touch(app, step.substr(1));
    } else if (step.starts_with('!')) {
        press_hud(app, step.substr(1));
    } else if (step.starts_with('>')) {
        start_walking(app, step.substr(1));
    } else if (step.starts_with('+')) {
        turn_camera(app, step.substr(1));
    } else if (step.starts_with('%')) {
        co_await film(app, int(whole_number(step.substr(1))));
    } else if (step.starts_with('#')) {
        co_await seconds(real_number(step.substr(1)));
    } else if (first && step == "menu") {
        app.hud_actions.act("menu_sheet", nullptr);
    } else if (first && HudActions::can_open(step)) {
        app.hud_actions.open(step);
    } else if (sign != std::string::npos) {
        co_await hand.type(step.substr(0, sign), step.substr(sign + 1));
    } else {
        co_await hand.press(step);
    }
}

std::string picture_name(const std::string& line) {
    std::vector<std::string> steps = steps_of(line);
    std::erase_if(steps, [](const std::string& step) { return step.starts_with('{'); });
    return "look_" + replaced(replaced(text_cut(join(steps, "_"), 60), "/", "_"), " ", "_");
}

Task<> enter_as(App& app, std::string account) {
    BusyPlayer player(app, std::move(account));  // gone before others speak to him: he refuses invitations
    co_await player.be_there();
}

}  // namespace

Task<> look(App& app, std::string account, std::string pictures) {
    co_await enter_as(app, std::move(account));
    co_await seconds(1);
    int failures = 0;
    for (std::string line : split_filled(pictures, "\n")) {
        Hand hand([&app](InputEvent::What what) { app.program.window().push(std::move(what)); });
        hand.patience = 4;
        hand.failed.connect([&line](const std::string& why) { log_warn(line + ": " + why); });
        bool first = true;
        for (std::string step : steps_of(line)) {
            co_await take_step(app, hand, std::move(step), std::exchange(first, false));
        }
        co_await seconds(0.5);
        co_await snap(app.program, picture_name(line));
        failures += hand.has_failed();
        clear_screen(app);
    }
    app.program.quit(failures > 0 ? 1 : 0);
}

namespace {

// Everyone as this client has him.
void tell_company(const App& app) {
    const World* world = app.now.shown();
    if (!world) {
        log_info("WHO nobody");
        return;
    }
    std::vector<Actor*> all = world->actors.pcs.all();
    all.insert(all.begin(), world->actors.player.get());
    for (const Actor* actor : all) {
        Vec3 place = actor->position();
        log_info(format("WHO %s at %.0f %.0f, hp %d/%d, %s%s%s, %s", actor->known_as(), place.x, place.z,
                        int(actor->hp[0]), int(actor->hp[1]), actor->cur_anim, actor->dead ? ", dead" : "",
                        actor->riding ? ", rides" : "", write_json(actor->info)));
    }
}

}  // namespace

Task<> be_led(App& app, std::string account, std::string file) {
    app.program.set_pace(real_number(environment("VK_PACE"), 1));
    co_await enter_as(app, account);
    log_info("LED is there");
    for (size_t done = 0;;) {
        std::string written = user_files().read(file).value_or("");
        size_t end = written.find('\n', done);
        if (end == std::string::npos) {
            co_await seconds(0.05);
            continue;
        }
        std::string line = written.substr(done, end - done);
        done = end + 1;
        FreshHand hand(app);
        std::string why;
        Life life;
        hand.failed.connect(life, [&why](const std::string& told) { why = told; });
        if (line.starts_with("snap ")) {
            co_await snap(app.program, line.substr(5), 1);
        } else if (line == "read") {
            log_info(Hand::screen_text());
        } else if (line == "who") {
            tell_company(app);
        } else if (line == "login") {
            co_await sign_in(hand, account);
        } else if (line == "enter") {
            co_await enter_as(app, account);
        } else {
            bool first = true;
            for (std::string step : steps_of(line)) {
                co_await take_step(app, hand, std::move(step), std::exchange(first, false));
            }
        }
        log_info("LED " + (why.empty() ? "did " : "failed: " + why + " in ") + line);
    }
}

}  // namespace velkor
