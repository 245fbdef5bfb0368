#include "app/app.h"
#include "core/current_world.h"
#include "core/settings.h"
#include "engine/app/app.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/scene/stage.h"
#include "engine/ui/afterimage.h"
#include "engine/ui/finger.h"
#include "engine/ui/scroll.h"
#include "engine/ui/switch.h"
#include "engine/ui/ui.h"
#include "harness/scenes/map_scene.h"
#include "hud/phone.h"
#include "play/menu/settings_window.h"
#include "windows/win_layer.h"
#include "world/camera_rig.h"
#include "world/world.h"

namespace velkor {
namespace {

Finger finger_of(App& app) {
    return Finger([&app](InputEvent::What what) { app.program.window().push(std::move(what)); });
}

void tell_3d_scale(std::string_view when, std::string_view more = "") {
    log_info(format("KS 3d scale %s=%s%s", when, Stage::main().view.render_scale, more));
}

// ---- what a list is made of

void tell_what_stops(const ScrollArea& list) {
    std::map<std::string, int, std::less<>> count;
    for (const Control* control : list.all<Control>()) {
        if (control->visible_in_tree() && control->pointer_mode() == PointerMode::STOP) {
            ++count[std::string(control->class_name())];
        }
    }
    Record counts;
    for (const auto& [name, number] : count) {
        set(counts, name, number);
    }
    log_info(format("KS stop-filter controls in list: %s max=%s", write_json(counts), list.most_offset()));
}

bool holds(const Rect& room, const Rect& rect) {
    return rect.x >= room.x && rect.y >= room.y && rect.right() <= room.right() && rect.bottom() <= room.bottom();
}

template <class T, class Use>
T* first_inside(const ScrollArea& list, Use is_meant) {
    Ui::main().lay_out();
    for (T* control : list.all<T>()) {
        bool whole = holds(list.screen_rect(), control->screen_rect());
        if (whole && control->visible_in_tree() && is_meant(*control)) {
            return control;
        }
    }
    return nullptr;
}

// ---- what a finger does to it

// Presses count there only once the eye has seen what lies where.
Task<> to_top(ScrollArea& list) {
    list.stop();
    list.set_offset({});
    co_await seconds(2 * Afterimage::BLINK);
}

Task<> drag_up(Finger& finger, int steps, float step) {
    for (int i = 0; i < steps; ++i) {
        finger.move({0, -step});
        co_await next_frame();
    }
}

Task<> probe_flick(App& app, ScrollArea& list) {
    Finger finger = finger_of(app);
    finger.press(list.screen_rect().centre() + Vec2{-200, 120});
    co_await next_frame();
    co_await drag_up(finger, 8, 30);
    float at_release = list.offset().y;
    finger.lift();
    co_await next_frame();
    co_await seconds(0.3);
    float soon = list.offset().y;
    co_await seconds(1.5);
    log_info(format("KS flick: at release=%.0f +0.3s=%.0f +1.8s=%.0f vel_now=%s", at_release, soon, list.offset().y,
                    list.velocity()));
}

Task<> probe_switch(App& app, ScrollArea& list, Switch& lever) {
    Finger finger = finger_of(app);
    bool before = lever.on();
    finger.press(lever.screen_rect().centre());
    co_await next_frame();
    finger.move({3, 4});
    co_await next_frame();
    finger.lift();
    co_await frames(3);
    bool tapped = lever.on();

    finger.press(lever.screen_rect().centre());
    co_await next_frame();
    co_await drag_up(finger, 6, 12);
    finger.lift();
    co_await frames(3);
    log_info(format("KS switch: tap toggled=%s drag-from-switch toggled=%s scrolled=%.0f", tapped != before,
                    lever.on() != tapped, list.offset().y));
}

// A finger that stops a list must not press what it happens to meet.
Task<> probe_glide(App& app, ScrollArea& gliding) {
    constexpr float SPEED = 2500;
    Ref<ScrollArea> list = &gliding;
    co_await to_top(gliding);
    gliding.fling({0, SPEED});
    co_await seconds(0.08);

    Life listening;
    int presses = 0;
    for (Button* button : list->all<Button>()) {
        button->pressed.connect(listening, [button] {
            Rect there = button->screen_rect();
            log_info(format("KS debug pressed: %s %s %s", button->class_name(), button->text(),
                            value_text(List{there.x, there.y, there.w, there.h})));
        });
    }
    auto plain = [](const Button& button) { return !dynamic_cast<const Toggle*>(&button); };
    Button* button = first_inside<Button>(*list, plain);
    if (button) {
        button->pressed.connect(listening, [&presses] { ++presses; });
    }
    log_info(
        format("KS debug bt=%s vel=%s proc=%s", button ? button->text() : "-", list->velocity(), list->updating()));
    Finger finger = finger_of(app);
    finger.press((button ? button->screen_rect() : list->screen_rect()).centre());
    co_await next_frame();
    finger.lift();
    co_await next_frame();
    if (!list) {
        log_info(format("KS catch glide: list rebuilt by the tap (button clicked=%d)", presses));
        co_return;
    }
    float stopped_at = list->offset().y;
    co_await seconds(0.3);
    log_info(
        format("KS catch glide: stopped=%s button clicked=%d", std::abs(list->offset().y - stopped_at) < 1, presses));
}

Task<> probe_list(App& app, ScrollArea& list) {
    tell_what_stops(list);
    co_await probe_flick(app, list);
    co_await to_top(list);
    if (auto* lever = first_inside<Switch>(list, [](const Switch&) { return true; })) {
        co_await probe_switch(app, list, *lever);
        co_await probe_glide(app, list);
    }
}

Task<> probe_camera(App& app) {
    constexpr float DRAG = 100, UNITS_A_RADIAN = 225;
    const CameraRig& camera = app.now.world->camera;
    Vec2 screen = Ui::main().root().size();
    Finger finger = finger_of(app);
    float before = camera.cam_yaw;
    finger.press({0.6f * screen.x, 0.4f * screen.y});
    co_await next_frame();
    finger.move({DRAG, 0});
    co_await frames(2);  // the world has its turn in a frame after everyone who waits for one
    float first = camera.cam_yaw;
    co_await seconds(0.5);
    finger.lift();
    log_info(format("KS camera: first frame %.4f, after 0.5 s %.4f, want %.4f", before - first, before - camera.cam_yaw,
                    DRAG / app.phone->k / UNITS_A_RADIAN));
}

}  // namespace

Task<> scroll_probe(App& app) {
    Record before = app.settings.stg;
    app.winl.open(app.part<SettingsWindow>());
    co_await frames(5);
    tell_3d_scale("with window");
    if (auto* list = Ui::main().root().find("settings")->first<ScrollArea>()) {
        co_await probe_list(app, *list);
    }
    app.winl.close();
    co_await frames(3);
    tell_3d_scale("after close", format(" stg.scale=%s", real(app.settings.stg, "scale")));
    app.settings.stg = std::move(before);
    app.settings.cfg_save();
    app.settings.cfg_apply();
    co_await probe_camera(app);
}

}  // namespace velkor
