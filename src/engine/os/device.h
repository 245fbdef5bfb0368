// What the program asks of the machine and its system.
//
//     if (Device::main().is_phone()) lift(Device::main().keyboard_height());
//
// Tests put a FakeDevice in its place (fake_device.h).
#pragma once

#include "engine/base/math.h"

#include <cstdint>
#include <string>
#include <vector>

namespace engine {

enum class Keyboard : uint8_t { TEXT, NUMBER, PASSWORD };

class Device {
public:
    static Device& main();
    virtual ~Device() = default;

    virtual std::string model() = 0;
    virtual int processors() = 0;
    virtual bool is_android() = 0;
    // A phone or a tablet.
    virtual bool is_phone() = 0;
    virtual bool has_touch_screen() = 0;
    // Bytes of memory that this process holds; 0 when unknown.
    virtual uint64_t memory_used() = 0;
    // What the program runs on, for those who ask who is calling: "SDL" and "2.26.5".
    virtual std::string runtime_name() = 0;
    virtual std::string runtime_version() = 0;

    // Dots per inch of the screen that shows the window; 0 when unknown.
    virtual float density() = 0;
    virtual Vec2 screen_size() = 0;
    // The part of the window, in its pixels, that no notch or rounded corner covers. Empty when unknown.
    virtual Rect safe_area() = 0;

    // Typed text arrives from here on, and phones raise a keyboard. `field` is where the text will appear, in pixels.
    virtual void show_keyboard(Keyboard kind, const Rect& field) = 0;
    virtual void hide_keyboard() = 0;
    // Pixels of the window that the keyboard covers from below, at this moment.
    virtual float keyboard_height() = 0;

    virtual std::string clipboard() = 0;
    virtual void set_clipboard(const std::string& text) = 0;
    virtual void keep_screen_on(bool on) = 0;
    virtual void vibrate(double seconds) = 0;

    // Shows an address in the browser or the store; false when it is not one (see `is_web_address`) or nothing opens.
    virtual bool open_address(const std::string& address) = 0;
    virtual void move_to_background() = 0;
    // Leaving the program will start it anew with the same arguments; the caller quits next.
    virtual bool restart() = 0;

protected:
    // What `main` gives; none for the real one.
    static void replace(Device* device);
};

// http, https and market addresses, without signs that no address may hold.
bool is_web_address(const std::string& address);

// Switches from outside: a variable that is missing or empty is off.
std::string environment(const char* name);
double environment_number(const char* name, double otherwise = 0);

}  // namespace engine
