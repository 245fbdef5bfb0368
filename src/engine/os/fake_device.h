// A device made of plain fields, for tests. While it exists it is `Device::main()`.
//
//     FakeDevice phone;
//     phone.phone = true;
//     phone.keyboard = 300;          // pixels, as soon as a field raises it
//     ...
//     EXPECT_EQ(phone.opened.back(), "https://...");
#pragma once

#include "engine/os/device.h"

namespace engine {

class FakeDevice : public Device {
public:
    FakeDevice() { replace(this); }
    FakeDevice(const FakeDevice&) = delete;
    FakeDevice& operator=(const FakeDevice&) = delete;
    ~FakeDevice() override { replace(nullptr); }

    // What it is.
    std::string name = "Fake";
    int cores = 4;
    bool android = false, phone = false, touch = false;
    uint64_t memory = 0;
    float dots_per_inch = 0;
    Vec2 screen{1600, 720};
    Rect safe;
    float keyboard = 0;

    // What was asked of it.
    bool keyboard_shown = false;
    Keyboard keyboard_kind = Keyboard::TEXT;
    Rect field;
    std::string copied;
    bool screen_on = false;
    double vibrated = 0;
    std::vector<std::string> opened;
    bool in_background = false, restarting = false;

    std::string model() override { return name; }
    int processors() override { return cores; }
    bool is_android() override { return android; }
    bool is_phone() override { return phone; }
    bool has_touch_screen() override { return touch; }
    uint64_t memory_used() override { return memory; }
    std::string runtime_name() override { return "Fake"; }
    std::string runtime_version() override { return "1.0"; }
    float density() override { return dots_per_inch; }
    Vec2 screen_size() override { return screen; }
    Rect safe_area() override { return safe; }
    void show_keyboard(Keyboard kind, const Rect& place) override {
        keyboard_shown = true;
        keyboard_kind = kind;
        field = place;
    }
    void hide_keyboard() override { keyboard_shown = false; }
    float keyboard_height() override { return keyboard_shown ? keyboard : 0; }
    std::string clipboard() override { return copied; }
    void set_clipboard(const std::string& text) override { copied = text; }
    void keep_screen_on(bool on) override { screen_on = on; }
    void vibrate(double seconds) override { vibrated += seconds; }
    bool open_address(const std::string& address) override {
        if (!is_web_address(address)) {
            return false;
        }
        opened.push_back(address);
        return true;
    }
    void move_to_background() override { in_background = true; }
    bool restart() override { return restarting = true; }
};

}  // namespace engine
