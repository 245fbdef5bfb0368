// The program's one window, with the OpenGL ES 3.0 context that is current on the main thread while it exists.
//
//     std::unique_ptr<Window> window = Window::open({.title = "Village"});
//     if (!window) return 1;                       // the log says why
//     while (!leaving) {
//         window->poll(events);
//         draw(window->size());
//         window->swap();
//     }
//
// Without a display it opens all the same, headless: there is a full context, and `size` is whatever was asked for,
// but the window's own surface must not be drawn into or read. Draw into a framebuffer object and read that one.
#pragma once

#include "engine/os/input.h"

#include <bitset>
#include <memory>
#include <string>
#include <vector>

namespace engine {

class Window {
public:
    struct Options {
        std::string title;
        Vec2 size{1600, 720};   // phones ignore it
        bool exact = false;     // also where the screen is smaller
        bool headless = false;  // also where there is a display
    };

    // None when there is no OpenGL ES 3.0 to be had.
    static std::unique_ptr<Window> open(const Options& options);
    virtual ~Window() = default;

    virtual bool headless() const = 0;
    // In pixels; 0 while the system has not laid the window out.
    virtual Vec2 size() const = 0;
    // A Resized event follows.
    virtual void resize(Vec2 size) = 0;
    virtual void set_title(const std::string& title) = 0;

    // Nobody sees it, so nothing needs to be drawn.
    virtual bool minimized() const = 0;
    // Shows what was drawn.
    virtual void swap() = 0;
    // Does what phones do to a program in the background: a new context, and CONTEXT_LOST among the events.
    virtual void lose_context() = 0;

    // Replaces `events` by what happened since the last call, in order.
    void poll(std::vector<InputEvent>& events);
    // Puts an event into the same queue, as if the player had made it so many seconds ago.
    void push(InputEvent::What what, double age = 0) { _queue.push_back({std::move(what), age}); }
    bool held(Key key) const { return _held[size_t(key)]; }

protected:
    // Pushes what the system has to say.
    virtual void pump() = 0;

private:
    std::vector<InputEvent> _queue;  // with their age as time
    std::bitset<size_t(Key::COUNT)> _held;
};

}  // namespace engine
