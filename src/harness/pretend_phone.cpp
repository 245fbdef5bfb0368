#include "harness/pretend_phone.h"

#include "engine/app/app.h"
#include "engine/base/text.h"
#include "engine/os/fake_device.h"

namespace velkor {

using namespace engine;

namespace {

// Who plays on it in a window types with the desktop's own keyboard.
struct PretendPhone final : FakeDevice {
    explicit PretendPhone(Device& desktop) : _desktop(desktop) {}

    void show_keyboard(Keyboard kind, const Rect& place) override {
        FakeDevice::show_keyboard(kind, place);
        _desktop.show_keyboard(kind, place);
    }
    void hide_keyboard() override {
        FakeDevice::hide_keyboard();
        _desktop.hide_keyboard();
    }

private:
    Device& _desktop;
};

}  // namespace

void pretend_phone(engine::App& program) {
    std::vector<std::string> wished = split_filled(environment("VK_PHONE"), ",");
    if (wished.empty()) {
        return;
    }
    wished.resize(3);
    static PretendPhone phone(Device::main());
    float notch = float(real_number(wished[1]));
    phone.phone = phone.touch = true;
    phone.dots_per_inch = float(real_number(wished[0]));
    phone.keyboard = float(real_number(wished[2]));
    phone.screen = program.window().size();
    phone.safe = {notch, 0, phone.screen.x - notch, phone.screen.y};
}

}  // namespace velkor
