// What the names over a crowd cost in a frame: eleven that all move, two of whom talk, while fights change the
// monsters' lives. The same screen without them has to be taken off.
#include "core/current_world.h"
#include "engine/scene/stage.h"
#include "hud/name_plates.h"
#include "hud_screen.h"
#include "world/actors.h"
#include "world/camera_rig.h"
#include "world/world.h"

namespace velkor {
namespace {

// The world itself stands still, so that only the HUD's work counts.
struct Crowd {
    Record me{{"gaea", 1}, {"name", "น้ำผึ้งเดือนห้า"}, {"cls", 2}};
    World* world;
    CurrentWorld now;
    HeadChat chat{now};
    Phone* phone;

    Crowd() {
        fresh_screen();
        world = &Tree::main().root().add<World>(me);
        world->set_updating(false);
        world->camera.cam.stage().resize(SCREEN);
        world->actors.make_player();
        for (int64_t i = 0; i < 10; ++i) {
            double x = double(i % 5) * 14 - 28, z = double(i) / 5 * 20 - 10;
            if (i < 5) {
                world->on_event({{"t", "crow"}, {"gid", i}, {"cid", {0, i + 1}}, {"pos", {x, 0, z}}});
                continue;
            }
            std::string name = "<ผู้กล้า> น้ำฝน" + std::to_string(i);
            world->on_event({{"t", "pc"}, {"gaea", i}, {"name", name}, {"school", i % 3}, {"pos", {x, 0, z}}});
        }
        for (LabelNode* label : world->all<LabelNode>()) {
            label->show();
        }
        world->camera.follow({}, FRAME);
        now.world = world;
        now.in_world = true;
        phone = &Ui::main().root().add<Phone>();
        phone->setup();
    }
    ~Crowd() { world->free(); }
};

void run(benchmark::State& state, bool with_names, bool moving) {
    Crowd crowd;
    if (with_names) {
        Ui::main().root().insert(0, make<NamePlates>(*crowd.phone, crowd.now, crowd.chat));
    }
    show();
    int64_t frame = 0;
    for (auto _ : state) {
        ++frame;
        if (moving) {
            // Also without names something moves, so that the picture is put together anew.
            crowd.phone->stick.set_stick({float(frame % 100) / 100, 0});
            crowd.world->camera.rotate_cam(frame % 200 < 100 ? 1 : -1, 0);
            crowd.world->camera.follow({}, FRAME);
            crowd.world->actors.crows.all().front()->hp = {frame / 20 % 100, 100};
        }
        if (frame % 600 == 1) {
            crowd.chat.say("น้ำผึ้งเดือนห้า", "ใครไปถ้ำเห็ดด้วยกันบ้าง", false);
            crowd.chat.say("<ผู้กล้า> น้ำฝน7", "ไปด้วยสิ เดี๋ยวแวะซื้อยาก่อนนะ รอที่สะพานหน้าหมู่บ้านเลย", false);
        }
        show();
    }
    state.counters["calls"] = Ui::main().draw_calls();
    state.counters["names"] = double(Ui::main().root().all<NamePlate>().size());
}

void hud_without_names(benchmark::State& state) { run(state, false, true); }
void eleven_names_at_rest(benchmark::State& state) { run(state, true, false); }
void eleven_names_move(benchmark::State& state) { run(state, true, true); }
BENCHMARK(hud_without_names)->Unit(benchmark::kMicrosecond);
BENCHMARK(eleven_names_at_rest)->Unit(benchmark::kMicrosecond);
BENCHMARK(eleven_names_move)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace velkor
