#include "hud/touch_input.h"

#include "engine/os/device.h"
#include "engine/ui/ui.h"

#include <algorithm>
#include <cmath>

namespace velkor {

void TouchInput::kb_tick() {
    float height = _root->size().y;
    float keyboard = Device::main().keyboard_height();
    float wanted = 0;
    if (keyboard > 0 && Ui::main().typing()) {
        constexpr float ROOM = 10;
        float bottom = Ui::main().focus()->screen_rect().bottom() + _lift + ROOM;
        wanted = std::clamp(bottom - (height - keyboard), 0.f, 0.7f * height);
    }
    float way = wanted - _lift;
    if (std::abs(way) > 0.5f) {
        _lift = std::abs(way) <= 2 ? wanted : _lift + way / 2;
        _root->set_anchors({0, 0, 1, 1, 0, -_lift, 0, -_lift});
    }
}

}  // namespace velkor
