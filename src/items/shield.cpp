#include "items/shield.h"

#include "engine/base/flow.h"
#include "engine/ui/picture_box.h"

namespace velkor {

Control& add_shield(Control& over, double length) {
    auto& shield = over.add<ColorBox>(Color{0, 0, 0, 0});
    shield.name = "shield";
    shield.set_anchors(Anchors::fill());
    shield.life.start([](Control& self, double seconds_asleep) -> Task<> {
        co_await seconds(seconds_asleep);
        self.free();
    }(shield, length));
    return shield;
}

}  // namespace velkor
