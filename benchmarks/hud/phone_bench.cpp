// What the HUD costs in a frame, without the world below it: at rest, and in a fight with skills that cool down, life
// that changes, a target that moves and a thumb on the stick. What an empty screen costs has to be taken off.
#include "engine/scene/stage.h"
#include "hud/damage_numbers.h"
#include "hud_screen.h"

#include <cmath>

namespace velkor {
namespace {

void hud_hidden(benchmark::State& state) {
    fresh_phone().hide();
    for (auto _ : state) {
        show();
    }
}
BENCHMARK(hud_hidden)->Unit(benchmark::kMicrosecond);

void hud_at_rest(benchmark::State& state) {
    fresh_phone();
    show();
    for (auto _ : state) {
        show();
    }
    state.counters["calls"] = Ui::main().draw_calls();
}
BENCHMARK(hud_at_rest)->Unit(benchmark::kMicrosecond);

void hud_in_a_fight(benchmark::State& state) {
    Phone& phone = fresh_phone();
    Record me{{"name", "น้ำผึ้งเดือนห้า"}, {"cls", 2}, {"hp", {1000, 1000}}};
    int frame = 0;
    for (auto _ : state) {
        float wave = std::sin(float(++frame) * 0.1f);
        phone.stick.set_stick({wave, 0});
        if (frame % 6 == 0) {
            for (int skill : {0, 1, 2, 3}) {
                phone.wheel.set_skill(skill, {}, float(frame % 300) / 300);
            }
            phone.target.show({.name = "เห็ดแดงจอมซน", .hp = 0.5f + wave / 2, .pixel = {800 + 50 * wave, 300}});
            phone.minimap.set_info("หมู่บ้านลานโคม", frame / 60 % 40, 17, "18:05");
        }
        if (frame % 20 == 0) {
            set(me, "hp", {500 + int(wave * 400), 1000});
            phone.status.update_me(me);
            phone.add_chat("ได้รับ ยาฟื้นพลังขวดใหญ่ " + std::to_string(frame % 100) + " ชิ้น", "sys");
        }
        show();
    }
    state.counters["calls"] = Ui::main().draw_calls();
}
BENCHMARK(hud_in_a_fight)->Unit(benchmark::kMicrosecond);

// Forty numbers rise at any time while new lines come into the open chat, which is full.
void hud_full(benchmark::State& state) {
    constexpr int NUMBERS = 40, LINES = 200;
    Phone& phone = fresh_phone();
    auto& camera = phone.add<CameraNode>();
    auto& numbers = phone.insert(0, make<DamageNumbers>(phone));
    numbers.set_camera(camera);
    Stage::main().resize(SCREEN);
    auto say = [&](int i) { phone.add_chat("น้ำผึ้งเดือนห้า: ใครไปถ้ำเห็ดด้วยกันบ้าง " + std::to_string(i), "chat"); };
    for (int i = 0; i < LINES; ++i) {
        say(i);
    }
    phone.sheet.open();
    show();
    int frame = 0;
    for (auto _ : state) {
        if (++frame % 20 == 0) {
            say(frame);
        }
        while (numbers.live() < NUMBERS) {
            auto i = int(numbers.live());
            numbers.add({float(i % 8) * 8 - 28, float(i) / 8 * 4, -100},
                        {.kind = i % 3 ? FloatKind::OUT : FloatKind::IN, .amount = 100 + frame % 900});
        }
        show();
    }
    state.counters["calls"] = Ui::main().draw_calls();
}
BENCHMARK(hud_full)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace velkor
