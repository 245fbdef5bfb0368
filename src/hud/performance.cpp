#include "hud/performance.h"

#include "core/current_world.h"
#include "core/notices.h"
#include "core/settings.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/os/device.h"
#include "engine/render/graphics.h"
#include "engine/scene/stage.h"
#include "engine/ui/containers.h"
#include "engine/ui/label.h"
#include "engine/ui/ui.h"
#include "hud/diagnostics.h"
#include "hud/phone.h"
#include "service/net.h"
#include "style/ui_kit.h"
#include "windows/win_layer.h"
#include "world/actors.h"
#include "world/detail_levels.h"
#include "world/world.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace velkor {
namespace {

constexpr float USUAL_FRAME = 1 / 60.f;
// The picture is never coarser than this, and behind a window nobody sees that it is.
constexpr float LEAST_SCALE = 0.55f, SCALE_BEHIND_WINDOWS = 0.5f;

float& scale() { return Stage::main().view.render_scale; }

int draw_calls() {
    const Stage& stage = Stage::main();
    return (stage.shown ? stage.view.statistics().draw_calls : 0) + Ui::main().draw_calls();
}

int triangles() { return Stage::main().shown ? Stage::main().view.statistics().primitives : 0; }

}  // namespace

Performance::Performance(const Neighbours& neighbours) : _at(neighbours) { _ft.fill(USUAL_FRAME); }

void Performance::enter(double milliseconds) {
    _ft.fill(USUAL_FRAME);
    _world_t = 0;
    _perf_sent_at = -1;
    _load_ms = milliseconds;
}

void Performance::tick(double seconds) {
    constexpr double FIRST_REPORT = 60, BETWEEN_REPORTS = 250;
    _world_t += seconds;
    if (_background) {
        return;
    }
    if (!_resting) {
        judge(seconds);
    }
    if (_perf_sent_at < 0 ? _world_t > FIRST_REPORT : _world_t - _perf_sent_at > BETWEEN_REPORTS) {
        send_perf();
    }
}

void Performance::set_resting(bool on) {
    _resting = on;
    _low = _high = 0;
    _judged_at = -1;
}

void Performance::judge(double seconds) {
    constexpr double NOTICED = 0.1;
    constexpr uint64_t FRAMES_BETWEEN_LOOKS = 15;
    constexpr size_t RECENT = 60;
    spare_world_behind_windows();
    _ft[_ft_i] = float(seconds);
    _ft_i = (_ft_i + 1) % FRAMES;
    _hitch += seconds > NOTICED;
    if (frame_number() % FRAMES_BETWEEN_LOOKS == 0) {
        refresh_overlay();
        auto_quality(fps_of_last(RECENT));
    }
}

// ---- how fast it runs

Performance::Statistics Performance::fps_stats() const {
    constexpr size_t SLOW = FRAMES * 9 / 10;
    std::array<float, FRAMES> sorted = _ft;
    std::ranges::nth_element(sorted, sorted.begin() + SLOW);
    return {.fps = int(std::lround(fps_of_last(FRAMES))), .p10 = int(std::lround(1 / std::max(sorted[SLOW], 0.001f)))};
}

double Performance::fps_of_last(size_t frames) const {
    double sum = 0;
    for (size_t back = 1; back <= frames; ++back) {
        sum += _ft[(_ft_i + FRAMES - back) % FRAMES];
    }
    return double(frames) / std::max(sum, 0.001);
}

// ---- a picture that the device can keep up with

float Performance::wished_scale() const {
    return std::clamp(float(real(_at.settings.stg, "scale", 1)), SCALE_BEHIND_WINDOWS, 1.f);
}

void Performance::spare_world_behind_windows() {
    if (_at.winl.cur()) {
        _window_open = true;
        scale() = std::min(scale(), SCALE_BEHIND_WINDOWS);
    } else if (_window_open) {
        _window_open = false;
        scale() = wished_scale();
        _low = _high = 0;
    }
}

// It looks at the last second only: a longer memory would react late, and go on lowering what is fast again.
void Performance::auto_quality(double fps) {
    const Record& stg = _at.settings.stg;
    if (!truth(stg, "auto_q", true) || _window_open) {
        return;
    }
    double passed = _judged_at < 0 ? 0.25 : std::min(1., now() - _judged_at);
    _judged_at = now();
    int64_t chosen = integer(stg, "fps", 60);
    double cap = chosen > 0 ? double(chosen) : 60;
    if (fps < std::min(0.8 * cap, 48.)) {
        _low += passed;
        _high = 0;
        lower();
    } else if (fps > 0.92 * cap) {
        _low = 0;
        _high += passed;
        raise();
    } else {
        _low = std::max(0., _low - passed);
        _high = 0;
    }
}

void Performance::lower() {
    int tier = _at.settings.gq_eff();
    if (_low > 5 && tier >= 2) {
        use_tier(tier - 1);
        scale() = std::min(wished_scale(), Gfx::SCALE[tier - 1]);
        _at.notices.toast(
            format("ลดกราฟิกเป็น \"%s\" ชั่วคราวเพื่อความลื่น (ปิดได้ที่ ตั้งค่า → ปรับคุณภาพอัตโนมัติ)", Gfx::NAMES[tier - 1]));
    } else if (_low > 6 && scale() > LEAST_SCALE + 0.01f) {
        scale() = std::max(LEAST_SCALE, scale() - 0.1f);
        _low = 0;
    } else if (_low > 8 && tier == 1) {
        use_tier(0);
        scale() = std::min(scale(), LEAST_SCALE);
        _at.notices.toast(format("ลดกราฟิกเป็น \"%s\" ชั่วคราวเพื่อความลื่น", Gfx::NAMES[0]));
    }
}

void Performance::use_tier(int tier) {
    _low = 0;
    _at.settings.set_gq_cap(tier);
    _at.settings.cfg_apply();
}

// Only the scale climbs back. The tier stays until the player chooses one: changing it again and again would be seen.
void Performance::raise() {
    constexpr double SMOOTH = 25;
    if (_high > SMOOTH && scale() < wished_scale() - 0.01f) {
        scale() = std::min(wished_scale(), scale() + 0.05f);
        _high = 0;
    }
}

// ---- the lines on the screen

void Performance::build(Control& hud, const Phone& phone) {
    _phone = &phone;
    auto& panel = hud.insert(phone.index(), make<Panel>(UiKit::flat({0, 0, 0, 0.55f}, {}, 0, 6)));
    panel.name = "perf";
    panel.set_pointer_mode(PointerMode::IGNORE);
    panel.set_margins({8, 4, 8, 4});
    _overlay = &panel;
    _perf_lbl = &panel.add<Label>();
    _perf_lbl->set_color({0.6f, 1, 0.6f});
    _perf_lbl->set_wrap(true);
    follow_settings();
}

void Performance::follow_settings() {
    show_overlay(_wanted || truth(_at.settings.stg, "fps_show") || !environment("VK_SHOT").empty());
}

void Performance::toggle_overlay() {
    _wanted = !_overlay->visible();
    show_overlay(_wanted);
}

void Performance::show_overlay(bool on) {
    _overlay->set_visible(on);
    refresh_overlay();
}

void Performance::refresh_overlay() {
    if (_overlay->visible() && _at.now.shown()) {
        place_overlay();
        _perf_lbl->set_text(overlay_text());
    }
}

// Below the effects on the character, which stand there too.
void Performance::place_overlay() {
    constexpr float HEIGHT = 720, GAP = 8, WIDTH = 620;
    constexpr float EFFECTS = 46;  // in units of the HUD
    float k = Ui::main().root().size().y / HEIGHT;
    Rect status = _phone->status.screen_rect();
    _perf_lbl->set_font_size(15 * k);
    _overlay->set_rect({status.right() + GAP * k, status.y + EFFECTS * _phone->k, WIDTH * k, 0});
}

std::string Performance::overlay_text() const {
    const World& world = *_at.now.world;
    Statistics frames = fps_stats();
    Vec2 screen = Ui::main().root().size();
    return format("FPS %d  (ต่ำสุด 10%%: %d)  |  draw %d  tri %dk\n", frames.fps, frames.p10, draw_calls(),
                  triangles() / 1000) +
           format("ผู้เล่น %d  มอน/NPC %d  (วาด %d, อนิเมชันเต็ม %d)  |  ping %d ms\n", world.actors.pcs.all().size(),
                  world.actors.crows.all().size(), world.detail.stats.vis, world.detail.stats.full,
                  std::lround(net().rtt_ms)) +
           format("%s  %.0fx%.0f @%.0f%%\n", graphics_card(), screen.x, screen.y, scale() * 100) +
           _at.diagnostics.fx_diag();
}

// ---- the report

void Performance::send_perf() {
    const World* world = _at.now.shown();
    if (!world || !net().is_open()) {
        return;
    }
    constexpr int REPORT_FORMAT = 172;
    _perf_sent_at = _world_t;
    const Value& map = world->tables.map_info;
    std::string id = value_text(at(map, "mid")) + "," + std::to_string(integer(map, "sid"));
    Statistics frames = fps_stats();
    auto seconds = int64_t(_world_t);
    Device& device = Device::main();
    net().send({{"c", "perf"},
                {"v", REPORT_FORMAT},
                {"map", id},
                {"mapN", "[APP] " + std::string(text(map, "name"))},
                {"secs", seconds},
                {"fps", frames.fps},
                {"p10", frames.p10},
                {"h1", _hitch},
                {"h2", 0},
                {"pcs", world->actors.pcs.all().size()},
                {"crows", world->actors.crows.all().size()},
                {"loads", List{Record{{"map", id}, {"ms", int64_t(_load_ms)}, {"first", 1}}}},
                {"dev",
                 {{"gpu", graphics_card() + " | " + device.model()},
                  {"mob", 1},
                  {"and", int(device.is_android())},
                  {"ios", 0},
                  {"app", 1}}},
                {"gfx", {{"pre", "gles3"}, {"emu", 0}, {"warm", 1}}},
                {"dc", draw_calls()},
                {"dcx", 0},
                {"am", world->detail.stats.vis},
                {"tri", triangles()},
                {"lt", {{"n", _hitch}, {"ms", 0}, {"max", 0}}},
                {"hc", {{"spawn", 0}, {"tex", 0}, {"gc", 0}, {"oth", 0}}},
                {"heap", {{"mb", device.memory_used() >> 20}, {"g", 0}}},
                {"up", seconds}});
}

}  // namespace velkor
