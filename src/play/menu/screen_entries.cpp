// What the menu has about the screen and the game itself.
#include "core/notices.h"
#include "engine/base/text.h"
#include "engine/scene/stage.h"
#include "hud/performance.h"
#include "hud/phone.h"
#include "lobby/screens.h"
#include "lobby/session.h"
#include "windows/menu_entry.h"

#include <array>
#include <cmath>

namespace velkor {
namespace {

void next_resolution(GameHost& game) {
    constexpr std::array STEPS{0.6f, 0.75f, 0.85f, 1.f};
    float& scale = Stage::main().view.render_scale;
    float rounded = std::round(scale * 20) / 20;
    size_t next = 0;
    for (size_t i = 0; i + 1 < STEPS.size(); ++i) {
        if (std::abs(STEPS[i] - rounded) < 0.01f) {
            next = i + 1;
        }
    }
    scale = STEPS[next];
    game.notices.toast(format("ความละเอียดภาพ %d%%", int(std::lround(scale * 100))));
}

const MenuEntry CHAT{"CHAT", [](GameHost& game) { game.phone->sheet.open(); }};
const MenuEntry RESOLUTION{"GFX", next_resolution};
const MenuEntry SPEED{"FPS", [](GameHost& game) { game.performance.toggle_overlay(); }};
const MenuEntry LAYOUT{"HUDEDIT", [](GameHost& game) {
                           game.winl.close();
                           game.phone->sheet.close();
                           game.phone->editor.open();
                       }};
const MenuEntry QUIT{"QUIT", [](GameHost& game) { game.session.do_leave(); }};
const MenuEntry CHANNEL{"CHANNEL", [](GameHost& game) {
                            game.session.do_leave();
                            game.screens.say("เลือกแชนแนลแล้วเข้าสู่ระบบใหม่");
                        }};

}  // namespace
}  // namespace velkor
