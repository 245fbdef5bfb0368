// A world without ground in which players wear what the wardrobe has.
#pragma once

#include "../models/wardrobe.h"

#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "engine/files/pack_writer.h"
#include "world/actors.h"

namespace velkor {

class DressedWorldTest : public WardrobeTest {
protected:
    // What other tests had, or lacked, is forgotten.
    DressedWorldTest() { pc_model() = {}; }

    void pass_frames(int count = 8) {
        for (int i = 0; i < count; ++i) {
            step_clock(1.0 / 60);
            finish_background_work();
            Timers::main().run();
            looks.tick();
            player().anim_tick(1.0 / 60);
            Tree::main().update(1.0 / 60);
            Tree::main().end_frame();
        }
    }

    // The file goes into a pack of its own, which arrives now.
    static void arrive(const std::string& path) {
        auto file = FilesInMemory::all().extract(path);
        std::string pack = testing::TempDir() + "arrives.pck";
        PackWriter writer(pack);
        ASSERT_TRUE(writer.add(path, file.mapped()) && writer.finish());
        ASSERT_TRUE(resources().mount(pack, Mount::KEEP));
    }

    Actor& player() { return *actors.player; }

    Record me{{"gaea", 1}, {"cls", 1}};
    WorldBase& base = Tree::main().root().add<WorldBase>(me);
    WorldMap map{base};
    Looks looks{base};
    Actors actors{base, map, looks};
};

}  // namespace velkor
