#include "harness/pretend_phone.h"

#include "engine/app/app.h"
#include "engine/base/text.h"
#include "engine/os/fake_device.h"

namespace velkor {

using namespace engine;

void pretend_phone(engine::App& program) {
    std::vector<std::string> wished = split_filled(environment("VK_PHONE"), ",");
    if (wished.empty()) {
        return;
    }
    wished.resize(2);
    static FakeDevice phone;
    float notch = float(real_number(wished[1]));
    phone.phone = phone.touch = true;
    phone.dots_per_inch = float(real_number(wished[0]));
    phone.screen = program.window().size();
    phone.safe = {notch, 0, phone.screen.x - notch, phone.screen.y};
}

}  // namespace velkor
