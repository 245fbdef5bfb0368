#include "engine/os/window.h"

#include "engine/base/log.h"
#include "engine/base/time.h"
#include "engine/os/device.h"
#include "engine/os/sdl_input.h"
#include "engine/os/sdl_window.h"

#include <SDL.h>

#include <algorithm>

#if defined(__has_feature)
#if __has_feature(address_sanitizer)
#define KEEP_DRIVER_LOADED
#include <dlfcn.h>
#endif
#endif

namespace engine {
namespace {

SDL_Window* open_window = nullptr;

// The sanitizers can't name what the driver forgot once it was unloaded, and report it as ours.
void keep_driver_loaded() {
#ifdef KEEP_DRIVER_LOADED
    dlopen("libEGL_mesa.so.0", RTLD_NOW | RTLD_NODELETE);
    dlopen("/usr/lib/x86_64-linux-gnu/dri/swrast_dri.so", RTLD_NOW | RTLD_NODELETE);
#endif
}

// Left to itself, the library would next try to take over the machine's console.
bool has_display() {
#if defined(__linux__) && !defined(__ANDROID__)
    return !environment("DISPLAY").empty() || !environment("WAYLAND_DISPLAY").empty();
#else
    return true;
#endif
}

void set_hints(bool headless) {
    if (headless || !has_display()) {
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    }
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    // A click that brings the window to the front is meant for what it hits.
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
    SDL_SetHint(SDL_HINT_ANDROID_TRAP_BACK_BUTTON, "1");
    // In the background network and timers go on.
    SDL_SetHint(SDL_HINT_ANDROID_BLOCK_ON_PAUSE, "0");
    // Whoever wants the screen to stay on says so (see Device::keep_screen_on).
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
    SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
    // Ctrl+C in the terminal ends the program even when it hangs.
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    // On X11 too the context comes from EGL, which is what libGLESv2 belongs to.
    SDL_SetHint(SDL_HINT_OPENGL_ES_DRIVER, "1");
    SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
}

void ask_for_context() {
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_RED_SIZE, 8);
    SDL_GL_SetAttribute(SDL_GL_GREEN_SIZE, 8);
    SDL_GL_SetAttribute(SDL_GL_BLUE_SIZE, 8);
    // The window only shows finished pictures.
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
    SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 0);
}

// What the screen has room for, with a frame around it.
Vec2 fitted_to_screen(Vec2 size) {
    constexpr float FRAME = 40;
    SDL_Rect room;
    if (SDL_GetDisplayUsableBounds(0, &room) != 0) {
        return size;
    }
    return {std::min(size.x, float(room.w) - FRAME), std::min(size.y, float(room.h) - FRAME)};
}

class SdlWindow final : public Window {
public:
    ~SdlWindow() override {
        if (_context) {
            SDL_GL_DeleteContext(_context);
        }
        if (_window) {
            SDL_DestroyWindow(_window);
        }
        open_window = nullptr;
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }

    bool start(const Options& options) {
        set_hints(options.headless);
        if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
            return fail("no display");
        }
        const char* driver = SDL_GetCurrentVideoDriver();
        _headless = driver && std::string_view(driver) == "offscreen";
        ask_for_context();
        uint32_t flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
        _size = _headless || options.exact ? options.size : fitted_to_screen(options.size);
        if (_size != options.size) {
            flags |= SDL_WINDOW_MAXIMIZED;
        }
        // Headless the surface exists only so that the context does.
        Vec2 size = _headless ? Vec2{16, 16} : _size;
        _window = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, int(size.x),
                                   int(size.y), flags);
        if (!_window) {
            return fail("no window");
        }
        _context = SDL_GL_CreateContext(_window);
        if (!_context) {
            return fail("no OpenGL ES 3.0");
        }
        open_window = _window;
        // Only a text field wants typed text (see Device::show_keyboard).
        SDL_StopTextInput();
        return true;
    }

    bool headless() const override { return _headless; }

    Vec2 size() const override {
        if (_headless) {
            return _size;
        }
        int w = 0, h = 0;
        SDL_GL_GetDrawableSize(_window, &w, &h);
        return {float(w), float(h)};
    }

    void resize(Vec2 size) override {
        if (_headless) {
            _size = size;
            push(Resized{size});
            return;
        }
        Vec2 units = size / scale();
        SDL_SetWindowSize(_window, int(units.x), int(units.y));
    }

    void set_title(const std::string& title) override { SDL_SetWindowTitle(_window, title.c_str()); }

    bool minimized() const override { return SDL_GetWindowFlags(_window) & SDL_WINDOW_MINIMIZED; }
    void swap() override { SDL_GL_SwapWindow(_window); }

    void lose_context() override {
        SDL_GL_DeleteContext(_context);
        _context = SDL_GL_CreateContext(_window);
        if (!_context) {
            fail("no new OpenGL ES 3.0 context");
        }
        push(Signal::CONTEXT_LOST);
    }

protected:
    void pump() override {
        SDL_Event event;
        uint32_t present = SDL_GetTicks();
        while (SDL_PollEvent(&event)) {
            if (event.type == SDL_RENDER_DEVICE_RESET) {
                _context = SDL_GL_GetCurrentContext();
            }
            _input.translate(event, scale(), size(), _news);
            // After a long frame many come at once that lay apart: two taps are no double tap.
            _ages.resize(_news.size(), std::max(0, int32_t(present - event.common.timestamp)) / 1000.0);
            if (event.type == SDL_TEXTEDITING_EXT) {
                SDL_free(event.editExt.text);
            }
        }
        for (size_t i = 0; i < _news.size(); ++i) {
            push(std::move(_news[i]), _ages[i]);
        }
        _news.clear();
        _ages.clear();
    }

private:
    static bool fail(const char* what) {
        log_warn(std::string("can't open a window: ") + what + " (" + SDL_GetError() + ")");
        return false;
    }

    // Pixels for each of the system's window units.
    float scale() const {
        int w = 0, h = 0;
        SDL_GetWindowSize(_window, &w, &h);
        return _headless || w <= 0 ? 1 : size().x / float(w);
    }

    SDL_Window* _window = nullptr;
    SDL_GLContext _context = nullptr;
    SdlInput _input;
    std::vector<InputEvent::What> _news;
    std::vector<double> _ages;  // of the news, in seconds
    Vec2 _size;
    bool _headless = false;
};

}  // namespace

SDL_Window* sdl_window() { return open_window; }

std::unique_ptr<Window> Window::open(const Options& options) {
    keep_driver_loaded();
    auto window = std::make_unique<SdlWindow>();
    if (!window->start(options)) {
        return nullptr;
    }
    return window;
}

void Window::poll(std::vector<InputEvent>& events) {
    pump();
    events.clear();
    events.swap(_queue);
    for (InputEvent& event : events) {
        if (auto* key = event.as<KeyPress>()) {
            _held[size_t(key->key)] = key->pressed;
        }
        event.time = now() - event.time;
    }
}

}  // namespace engine
