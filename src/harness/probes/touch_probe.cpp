#include "app/app.h"
#include "core/current_world.h"
#include "core/settings.h"
#include "engine/app/app.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/ui/finger.h"
#include "engine/ui/ui.h"
#include "harness/scenes/map_scene.h"
#include "harness/snap.h"
#include "hud/name_plates.h"
#include "hud/phone.h"
#include "lobby/screens.h"
#include "world/actors.h"
#include "world/camera_rig.h"
#include "world/picking.h"
#include "world/targeting.h"
#include "world/weather.h"
#include "world/world.h"

#include <algorithm>

namespace velkor {
namespace {

// None behind the eye or beside the screen.
std::optional<Vec2> on_screen(const World& world, Vec3 place) {
    std::optional<Vec2> pixel = world.camera.project(place);
    Vec2 screen = Ui::main().root().size();
    return pixel && Rect{0, 0, screen.x, screen.y}.contains(*pixel) ? pixel : std::nullopt;
}

std::vector<Actor*> monsters_in_sight(const World& world) {
    std::vector<Actor*> found;
    std::ranges::copy_if(world.actors.crows.all(), std::back_inserter(found), [](const Actor* actor) {
        return actor->kind == Actor::MOB && !actor->dead && actor->in_sight();
    });
    return found;
}

// ---- a tap anywhere on a monster's body

struct Picks {
    int taps = 0, right = 0;
};

void pick_along_body(World& world, Actor& monster, Picks& picks) {
    std::optional<Vec2> feet = world.camera.project(monster.position());
    std::optional<Vec2> head = world.camera.project(monster.position() + Vec3{0, std::max(4.f, monster.height), 0});
    if (!feet || !head) {
        return;
    }
    Vec2 screen = Ui::main().root().size();
    for (float part : {0.1f, 0.5f, 0.9f}) {
        Vec2 place = mix(*feet, *head, part);
        if (!Rect{0, 0, screen.x, screen.y}.contains(place)) {
            continue;
        }
        world.targeting.set_target(nullptr);
        world.picking.tap(place);
        ++picks.taps;
        const Actor* got = world.targeting.target.get();
        picks.right += got == &monster;
        if (got != &monster) {
            log_info(format("  PICK miss %s fr=%s got=%s", monster.known_as(), part, got ? got->known_as() : "none"));
        }
    }
}

void probe_picking(World& world) {
    constexpr int MOST = 24;
    Picks picks;
    for (Actor* monster : monsters_in_sight(world)) {
        if (picks.taps < MOST) {
            pick_along_body(world, *monster, picks);
        }
    }
    log_info(format("TOUCH body pick ok=%d/%d", picks.right, picks.taps));
    world.targeting.set_target(nullptr);
}

// ---- a thumb that is not quite still

Task<> probe_wandering_tap(App& app) {
    World& world = *app.now.world;
    for (Actor* monster : monsters_in_sight(world)) {
        std::optional<Vec2> place = on_screen(world, monster->position() + Vec3{0, monster->height / 2, 0});
        if (!place || app.phone->hit_at(*place) || Ui::main().at(*place)) {
            continue;
        }
        Ref<Actor> meant = monster;
        Finger finger([&app](InputEvent::What what) { app.program.window().push(std::move(what)); });
        finger.press(*place);
        co_await next_frame();
        finger.move({10, 4});
        co_await seconds(0.45);
        finger.lift();
        co_await frames(3);
        log_info(format("TOUCH wander tap 10px/450ms -> target=%s", meant && world.targeting.target == meant));
        co_return;
    }
}

// ---- buttons of the HUD

void probe_buttons(const Phone& phone) {
    constexpr float BESIDE = 3;
    int count = 0, centre = 0, edge = 0, right = 0;
    for (const HudPart* part : phone.all<HudPart>()) {
        for (const HudHit& button : part->hits()) {
            if (!button.control || !button.control->visible_in_tree()) {
                continue;
            }
            ++count;
            Rect rect = button.control->screen_rect();
            std::optional<HudHit> in_middle = phone.hit_at(rect.centre());
            centre += in_middle && in_middle->control == button.control;
            Vec2 beside{rect.right() + BESIDE * phone.k, rect.centre().y};
            if (std::optional<HudHit> owner = phone.hit_at(beside)) {
                ++edge;
                right += owner->control == button.control || owner->control->screen_rect().contains(beside);
            }
        }
    }
    log_info(format("TOUCH buttons centre ok=%d/%d · just outside edge -> %d hits, right owner %d", centre, count, edge,
                    right));
}

// ---- settings

bool rains(const World& world) {
    const Weather* weather = world.first<Weather>();
    return weather && weather->falls(Weather::RAIN);
}

Task<> probe_settings(App& app) {
    World& world = *app.now.world;
    Weather::hear({{"t", "weather"}, {"w", Weather::RAIN}});
    Record& settings = app.settings.stg;
    Record before = settings;
    set(settings, "weather", false);
    set(settings, "names", false);
    set(settings, "dist", 160);
    set(settings, "full", 6);
    set(settings, "fxs", false);
    app.settings.cfg_apply();
    co_await seconds(0.5);
    std::vector<NamePlates*> plates = app.screens.hud->all<NamePlates>();
    log_info(format("SETTINGS applied weather=%s names=%s dist=%.0f full=%d/%d fxs=%s plates=%d", rains(world),
                    !plates.empty() && plates.front()->show_pc, world.options.draw_dist, world.options.full_max,
                    world.options.slow_max, world.options.fx_self, plates.size()));
    co_await snap(app.program, "set_off", 0);
    settings = std::move(before);
    app.settings.cfg_apply();
    log_info(format("SETTINGS restored dist=%.0f full=%d weather=%s", world.options.draw_dist, world.options.full_max,
                    rains(world)));
    Weather::hear({{"t", "weather"}, {"w", 0}});
    world.targeting.set_target(nullptr);
}

}  // namespace

Task<> touch_probe(App& app) {
    co_await seconds(1.5);
    probe_picking(*app.now.world);
    co_await probe_wandering_tap(app);
    probe_buttons(*app.phone);
    co_await probe_settings(app);
}

}  // namespace velkor
