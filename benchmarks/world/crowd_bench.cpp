// What those who are around cost in each frame, in the village at the third graphics tier, with the HUD and all names,
// and with drawing handed over to the card: monsters that stand about, a crowd that arrives at once, and hundreds who
// are too far away to be seen. Single frames are measured by the work of the main thread, for on a busy machine it also
// waits for its turn.
#include "core/current_world.h"
#include "core/fonts.h"
#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "engine/base/workers.h"
#include "engine/files/packaged.h"
#include "engine/files/tables.h"
#include "engine/os/window.h"
#include "engine/render/graphics.h"
#include "engine/scene/stage.h"
#include "engine/tree/tree.h"
#include "engine/ui/text_style.h"
#include "engine/ui/ui.h"
#include "hud/name_plates.h"
#include "hud/phone.h"
#include "items/item_db.h"
#include "world/detail_levels.h"
#include "world/world.h"

#include <benchmark/benchmark.h>

#include <chrono>
#include <ctime>
#include <thread>

namespace velkor {
namespace {

constexpr double FRAME = 1.0 / 60;

double worked() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

class Village {
public:
    // Null without its files.
    static Village* entered() {
        static Village village;
        return village._world ? &village : nullptr;
    }

    // What it took.
    double pass_frame() const {
        double began = worked();
        step_clock(FRAME);
        deliver_background_results();
        Timers::main().run();
        Tree::main().update(FRAME);
        settle_scenes();
        prepare_graphics();
        Ui::main().lay_out();
        begin_screen(_window->size(), true);
        draw_scenes({0, 0, _window->size().x, _window->size().y});
        Ui::main().draw();
        Tree::main().end_frame();
        return worked() - began;
    }
    // Until nothing is being loaded any more.
    void settle() const {
        for (int i = 0; i < 60 || texture_memory().waiting > 0; ++i) {
            finish_background_work();
            pass_frame();
        }
    }

    void hear(const Value& message) { _world->on_event(message); }
    void monster(int gid, Value place) {
        hear({{"t", "crow"}, {"gid", gid}, {"cid", {0, 1 + gid % 8}}, {"hp", 30}, {"pos", std::move(place)}});
    }
    // Everyone in clothes of their own, upgraded so many times.
    void player(int gaea, int grade = 0) {
        constexpr int TOPS[] = {50, 51}, WEAPONS[] = {0, 1};
        constexpr const char* NAMES[] = {"สมชาย", "Flame", "ปลาทอง", "ดอกหญ้า", "NightOwl", "ฟ้าใส", "กระบี่ลม"};
        hear({{"t", "pc"},
              {"gaea", gaea},
              {"id", gaea},
              {"name", NAMES[gaea % 7] + std::to_string(gaea * 37)},
              {"cls", 1 << gaea % 16},
              {"hair", gaea % 5},
              {"hairColor", gaea * 1057},
              {"pos", {gaea % 5 * 12 - 30, 0, gaea / 5 % 5 * 12 - 110}}});
        hear({{"t", "pcputon"},
              {"id", gaea},
              {"puton", {{"1", {TOPS[gaea % 2], 4}}, {"5", {WEAPONS[gaea % 2], 4}}, {"2", {54, 4}}, {"4", {57, 4}}}},
              {"grade", {{"1", grade}, {"2", grade}, {"4", grade}, {"5", grade}}}});
    }
    void leave(int kind, int first, int count) {
        for (int id = first; id < first + count; ++id) {
            hear({{"t", "out"}, {"ids", {{kind, id}}}});
        }
    }
    World& world() const { return *_world; }
    int draw_calls() const { return Stage::main().view.statistics().draw_calls; }

private:
    Village() {
        resources().add_packaged(std::make_unique<PackagedFolder>(PACKAGED));
        resources().add_packaged(std::make_unique<PackagedFolder>(BUILT_ASSETS));
        if (!resources().exists("data/maps/village/map.glb")) {
            return;
        }
        start_graphics();
        load_fonts(22);
        item_db().load_all();
        Gfx::apply_viewport(Stage::main().view, 2);
        _world = &Tree::main().root().add<World>(_me);
        _world->setup({{"id", "village"}, {"crows", {"0,1", "0,2", "0,3", "0,4"}}}, false, default_font());
        bool loaded = false;
        _world->signals.loaded.connect([&] { loaded = true; });
        while (!loaded) {
            finish_background_work();
            pass_frame();
        }
        show_names();
        settle();
    }

    void show_names() {
        _now.world = _world.get();
        _now.in_world = true;
        Control& root = Ui::main().root();
        Ui::main().resize(_window->size());
        auto& phone = root.add<Phone>();
        phone.setup();
        root.insert(0, make<NamePlates>(phone, _now, _chat));
    }

    std::unique_ptr<Window> _window = Window::open({});
    Record _me{{"gaea", -1}, {"name", "ฉัน"}, {"cls", 2}, {"pos", {0, 0, -70}}};
    Ref<World> _world;
    CurrentWorld _now;
    HeadChat _chat{_now};
};

Village* enter(benchmark::State& state) {
    Village* village = Village::entered();
    if (!village) {
        state.SkipWithError("there is no village");
    }
    return village;
}

void monsters_standing(benchmark::State& state) {
    constexpr int MONSTERS = 38;
    Village* village = enter(state);
    if (!village) {
        return;
    }
    for (int i = 0; i < MONSTERS; ++i) {
        village->monster(i, {i % 7 * 14 - 42, 0, i / 7 * 14 - 110});
    }
    village->settle();
    for (auto _ : state) {
        village->pass_frame();
    }
    state.counters["draw_calls"] = village->draw_calls();
    village->leave(Actor::MOB, 0, MONSTERS);
}
BENCHMARK(monsters_standing)->Unit(benchmark::kMillisecond);

// The longest frame from their arrival until everyone is dressed. Frames come as on a screen, so that what is loaded in
// the background arrives among them; the first crowd brings clothes that nobody has seen yet.
void crowd_arrives(benchmark::State& state) {
    constexpr int PLAYERS = 20;
    Village* village = enter(state);
    if (!village) {
        return;
    }
    double worst = 0;
    for (auto _ : state) {
        double began = worked();
        for (int i = 0; i < PLAYERS; ++i) {
            village->player(i);
        }
        double longest = worked() - began + village->pass_frame();
        for (int frame = 0; frame < 150; ++frame) {
            std::this_thread::sleep_for(std::chrono::duration<double>(FRAME));
            longest = std::max(longest, village->pass_frame());
        }
        state.SetIterationTime(longest);
        worst = std::max(worst, longest);
        state.counters["worst_ms"] = worst * 1000;
        state.counters["draw_calls"] = village->draw_calls();
        village->leave(Actor::PC, 0, PLAYERS);
        village->settle();
    }
}
BENCHMARK(crowd_arrives)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(3);

// A frame among twenty others, by how often their things were upgraded.
void crowd_stands(benchmark::State& state) {
    constexpr int PLAYERS = 20;
    Village* village = enter(state);
    if (!village) {
        return;
    }
    for (int i = 0; i < PLAYERS; ++i) {
        village->player(i, int(state.range(0)));
    }
    village->settle();
    for (auto _ : state) {
        village->pass_frame();
    }
    state.counters["draw_calls"] = village->draw_calls();
    village->leave(Actor::PC, 0, PLAYERS);
    village->settle();
}
BENCHMARK(crowd_stands)->Arg(0)->Arg(7)->Arg(12)->Unit(benchmark::kMillisecond);

// What the player sees of it when the graphics tier falls by itself, in the worst moment: with everyone around. The
// longest frame from the change on.
void tier_falls(benchmark::State& state) {
    constexpr int PLAYERS = 20;
    Village* village = enter(state);
    if (!village) {
        return;
    }
    for (int i = 0; i < PLAYERS; ++i) {
        village->player(i);
    }
    auto to = int(state.range(0));
    for (auto _ : state) {
        village->world().detail.set_quality(to + 1);
        village->settle();
        double began = worked();
        village->world().detail.set_quality(to);
        double longest = worked() - began + village->pass_frame();
        for (int frame = 0; frame < 10; ++frame) {
            longest = std::max(longest, village->pass_frame());
        }
        state.SetIterationTime(longest);
    }
    village->leave(Actor::PC, 0, PLAYERS);
    village->world().detail.set_quality(2);
    village->settle();
}
BENCHMARK(tier_falls)->DenseRange(0, 2)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(5);

// The longest frame of a first fight: an own blow that crushes and kills (0), and a skill that somebody else uses (1).
// True only when it runs alone.
void first_blow(benchmark::State& state) {
    Village* village = enter(state);
    if (!village) {
        return;
    }
    village->monster(0, {12, 0, -80});
    village->player(0);
    village->settle();
    const Value own{{"t", "mydmg"}, {"tcrow", 2}, {"tid", 0}, {"dmg", 99}, {"flag", 4}};
    const Value others{{"t", "skillbrd"}, {"crow", 0}, {"id", 0}, {"skill", {12, 0}}, {"tars", {{2, 0}}}};
    for (auto _ : state) {
        double began = worked();
        village->hear(state.range(0) == 0 ? own : others);
        village->hear({{"t", "chp"}, {"gid", 0}, {"hp", state.range(0)}});
        double longest = worked() - began + village->pass_frame();
        for (int frame = 0; frame < 90; ++frame) {
            std::this_thread::sleep_for(std::chrono::duration<double>(FRAME));
            longest = std::max(longest, village->pass_frame());
        }
        state.SetIterationTime(longest);
    }
    village->leave(Actor::MOB, 0, 1);
    village->leave(Actor::PC, 0, 1);
    village->settle();
}
BENCHMARK(first_blow)->DenseRange(0, 1)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(1);

// Ten players who use their skills again and again: what a frame costs while the player doesn't see their effects (0)
// and while he does (1).
void ten_cast(benchmark::State& state) {
    constexpr int PLAYERS = 10, MONSTERS = 10, PAUSE = 60;
    Village* village = enter(state);
    if (!village) {
        return;
    }
    std::vector<Id> skills;
    for (const auto& [key, skill] : tables().record("data/skills.json")) {
        if (!record(skill, "x").empty()) {
            skills.push_back(Id::from_key(key));
        }
    }
    for (int i = 0; i < PLAYERS; ++i) {
        village->player(i);
        village->monster(i, {i % 5 * 12 - 36, 0, i / 5 * 12 - 80});
    }
    village->settle();
    village->world().options.fx_others = state.range(0) == 1;
    int frame = 0, most_draw_calls = 0;
    auto pass = [&] {
        for (int i = 0; i < PLAYERS && frame % PAUSE == 0; ++i) {
            Id skill = skills[size_t(frame / PAUSE * PLAYERS + i) % skills.size()];
            List foes{{2, i}, {2, (i + 1) % MONSTERS}};
            village->hear({{"t", "skillbrd"}, {"crow", 0}, {"id", i}, {"skill", skill.pair()}, {"tars", foes}});
        }
        ++frame;
        village->pass_frame();
        most_draw_calls = std::max(most_draw_calls, village->draw_calls());
    };
    for (int i = 0; i < 4 * PAUSE; ++i) {
        pass();
    }
    size_t quads = 0;
    for (auto _ : state) {
        pass();
        quads += village->world().wfx.fx.quads();
    }
    state.counters["most_draw_calls"] = most_draw_calls;
    state.counters["quads"] = double(quads) / double(state.iterations());
    village->world().options.fx_others = true;
    village->leave(Actor::MOB, 0, MONSTERS);
    village->leave(Actor::PC, 0, PLAYERS);
    village->settle();
}
BENCHMARK(ten_cast)->DenseRange(0, 1)->Unit(benchmark::kMillisecond);

void many_out_of_sight(benchmark::State& state) {
    Village* village = enter(state);
    if (!village) {
        return;
    }
    auto count = int(state.range(0));
    for (int i = 0; i < count; ++i) {
        village->monster(i, {i % 40 * 20 - 400, 0, 400 + i / 40 * 20});
    }
    village->settle();
    for (auto _ : state) {
        village->pass_frame();
    }
    village->leave(Actor::MOB, 0, count);
}
BENCHMARK(many_out_of_sight)->Arg(0)->Arg(1000)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace velkor
