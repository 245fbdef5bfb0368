// A world with flat ground and the own character in its middle, without a server: tests send its messages and read the
// commands that it would get.
#pragma once

#include "../models/wardrobe.h"
#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "service/net.h"
#include "stand_on_green.h"
#include "world/movement.h"

namespace velkor {

class GreenTest : public WardrobeTest {
protected:
    GreenTest() {
        stand_on_green(world);
        net().test_sink = [this](const Value& command) { sent.push_back(keep(command)); };
        world.signals.sys_msg.connect([this](std::string_view line) { said.emplace_back(line); });
        world.movement.run = false;
    }
    ~GreenTest() override { net().test_sink = nullptr; }

    void hear(const Value& message) { EXPECT_TRUE(world.on_event(message)) << value_text(message); }

    static void pass(double seconds) {
        for (int i = 0; i < std::lround(seconds * 60); ++i) {
            step_clock(1.0 / 60);
            finish_background_work();
            Timers::main().run();
            Tree::main().update(1.0 / 60);
            Tree::main().end_frame();
        }
    }

    Actor& player() { return *world.actors.player; }

    // What rose over somebody: its kind (outgoing, incoming, miss, healing, theirs), and what it says.
    static std::string in_short(const Floating& what) {
        std::string kind = std::string("OIMHT").substr(size_t(what.kind), 1);
        if (what.kind == FloatKind::MISS) {
            return kind + " " + (what.words.empty() ? "MISS" : what.words);
        }
        return kind + (what.critical ? " CRITICAL " : " ") + std::to_string(what.amount);
    }

    // The commands of one kind since the last question, in short: "pickup 3 7".
    std::vector<std::string> commands(std::string_view kind, std::initializer_list<std::string_view> fields) {
        std::vector<std::string> found;
        for (const Value& command : std::exchange(sent, {})) {
            if (text(command, "c") == kind) {
                std::string& line = found.emplace_back();
                for (std::string_view field : fields) {
                    line += (line.empty() ? "" : " ") + value_text(at(command, field));
                }
            }
        }
        return found;
    }

    // A world holds on to some tables, so they have to be there before it.
    struct Creatures {
        Creatures() {
            table("crows", R"({"64,2": {"n": "ช้าง", "t": "npc", "g": "chang.glb", "wv": 14, "rv": 46, "skin": "chang"},
                               "0,1": {"n": "ปุย", "t": "mob", "g": "puff.glb"},
                               "8,2": {"t": "npc", "g": "a.glb"}, "8,3": {"t": "npc", "g": "a.glb"},
                               "86,1": {"t": "npc", "g": "a.glb"}, "9,54": {"t": "npc", "g": "a.glb"}})");
            table("skills", R"({
                "1,0": {"n": "หมัด", "g": 6, "realm": 0, "side": 1, "range": 20, "an": [10, 0],
                        "x": {"tb1": [1, "on_target"]}, "lv": [[4, 0, 1, 5, 10], [2, 0, 1, 5, 10]]},
                "1,1": {"n": "คลื่น", "tar": 0, "realm": 2, "side": 1, "lv": [[9, 20, 2, 0, 0]]},
                "1,2": {"n": "แถว", "tar": 2, "realm": 3, "side": 1, "range": 40, "lv": [[9, 10, 4]]},
                "1,3": {"n": "พัด", "tar": 1, "realm": 3, "side": 1, "range": 40, "lv": [[9, 40, 4]]},
                "1,4": {"n": "ฝน", "tar": 3, "realm": 2, "side": 1, "range": 40, "lv": [[9, 1, 4]]},
                "1,5": {"n": "พร", "tar": 0, "realm": 1, "side": 0, "lv": [[9, 20, 4]]},
                "1,6": {"n": "ยา", "tar": 1, "realm": 0, "side": 0},
                "1,7": {"n": "แขนเหล็ก", "r": 1},
                "1,8": {"n": "ข่วน", "g": 6, "realm": 0, "side": 1, "range": 5}})");
        }
    } creatures;
    Record me{{"gaea", 1}, {"cls", 2}};
    World& world = Tree::main().root().add<World>(me);
    std::vector<Value> sent;
    std::vector<std::string> said;
};

}  // namespace velkor
