// What a frame of the schools' war costs without drawing: a hundred players who run about the field and change their
// way all the time, their names, the board with the scores, and what the maps mark. Now and then a stone is hit, and
// each second the server says where the allies are.
#include "../windows/window_screen.h"
#include "core/current_world.h"
#include "engine/base/byte_record.h"
#include "engine/base/time.h"
#include "engine/ui/hand.h"
#include "hud/name_plate.h"
#include "world/actors.h"
#include "world/world.h"
#include "world/world_map.h"

#include <algorithm>
#include <cmath>

namespace velkor {
namespace {

constexpr int FIGHTERS = 100;

class War {
public:
    explicit War(App& game) : _app(game), _world(enter(game)) {
        packet("NET_MSG_CTF_SYNC_STATUS_AC", ByteRecord(84).u32(8, 2).u32(12, int64_t(unix_time())).u32(32, 45));
        packet("NET_MSG_CTF_START_2PLAYERS_FC", ByteRecord(50));
        for (int i = 0; i < FIGHTERS; ++i) {
            Vec2 at = place(i, 0);
            say({{"t", "pc"},
                 {"gaea", 100 + i},
                 {"id", 100 + i},
                 {"name", "นักรบ" + std::to_string(i)},
                 {"cls", 1 << i % 16},
                 {"school", i % 3},
                 {"level", 50},
                 {"pos", {at.x, 0, at.y}}});
        }
    }
    ~War() {
        _app.now.in_world = false;
        _world.free();
    }

    void pass(int frame) {
        constexpr int A_SECOND = 60;
        int one = frame % FIGHTERS;
        Vec2 from = place(one, frame - 1), to = place(one, frame);
        say({{"t", "goto"}, {"gaea", 100 + one}, {"pos", {from.x, 0, from.y}}, {"tar", {to.x, 0, to.y}}, {"act", 1}});
        if (frame % A_SECOND == 0) {
            ByteRecord allies(28 + 12 * FIGHTERS / 3);
            packet("NET_MSG_CTF_UPDATE_PLAYERS_VECTOR_FC", allies.u32(12, FIGHTERS / 3));
            packet(
                "NET_MSG_CTF_CROW_AUTHED",
                ByteRecord(48).u16(16, 51).u16(18, 29 + uint32_t(frame / A_SECOND % 3)).u32(20, 5000 - frame % 5000));
        }
    }

    double models() const {
        return double(
            std::ranges::count_if(_world.actors.pcs.all(), [](const Actor* a) { return a->ap && a->visible(); }));
    }

private:
    static World& enter(App& app) {
        app.own_character.write({{"gaea", 7},
                                 {"id", 7},
                                 {"cls", 1},
                                 {"school", 1},
                                 {"level", 50},
                                 {"map", {222, 0}},
                                 {"hp", {90, 90}},
                                 {"mp", {90, 90}},
                                 {"sp", {90, 90}},
                                 {"pos", {0, 0, 0}}});
        auto& world = app.add<World>(app.own_character.me);
        world.map.set_ground(
            std::make_shared<WalkMesh>(std::vector<Vec3>{{-900, 0, -900}, {900, 0, -900}, {0, 0, 1400}}));
        world.actors.make_player();
        app.now.world = &world;
        app.now.in_world = true;
        app.now.created(world);
        return world;
    }
    static Vec2 place(int one, int time) {
        float turn = float(one) * 2.4f + float(time) * 0.01f, far = 15 + float(one);
        return {far * std::cos(turn), far * std::sin(turn)};
    }
    void say(const Value& message) const { _app.dispatcher.take(message); }
    void packet(std::string_view name, const ByteRecord& bytes) const {
        say({{"t", "sys"}, {"name", name}, {"hex", to_hex(bytes.bytes())}});
    }

    App& _app;
    World& _world;
};

void war_frame(benchmark::State& state) {
    WindowScreen& screen = WindowScreen::fresh();
    screen.draw(false);
    War war(screen.app);
    int frame = 0;
    auto pass = [&] {
        war.pass(++frame);
        screen.show();
    };
    for (int i = 0; i < 300; ++i) {
        pass();  // until nobody's looks are being loaded any more
    }
    if (Hand::find("scores") == nullptr) {
        state.SkipWithError("there is no board");
    }
    for (auto _ : state) {
        pass();
    }
    state.counters["names"] = double(Ui::main().root().all<NamePlate>().size());
    state.counters["models"] = war.models();
    screen.draw(true);
}
BENCHMARK(war_frame)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace velkor
