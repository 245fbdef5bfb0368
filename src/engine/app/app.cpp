#include "engine/app/app.h"

#include "engine/base/log.h"
#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "engine/base/workers.h"
#include "engine/files/folder.h"
#include "engine/files/resources.h"
#include "engine/net/net.h"
#include "engine/os/device.h"
#include "engine/render/graphics.h"
#include "engine/scene/stage.h"
#include "engine/tree/tree.h"
#include "engine/ui/ui.h"

#include <algorithm>
#include <cassert>
#include <chrono>
#include <thread>

namespace engine {
namespace {

App* the_app = nullptr;

constexpr double HEADLESS_FRAME = 1.0 / 60;

void sleep_for(double seconds) {
    if (seconds > 0) {
        std::this_thread::sleep_for(std::chrono::duration<double>(seconds));
    }
}

}  // namespace

App::App(Options options) : _options(std::move(options)) {
    assert(!the_app);
    the_app = this;
    for (const std::string& folder : _options.packaged) {
        resources().add_packaged(std::make_unique<PackagedFolder>(folder));
    }
    set_user_folder(_options.user_folder);
}

App::~App() {
    Tree::main().clear();
    finish_net();
    finish_background_work();
    the_app = nullptr;
}

App& App::main() { return *the_app; }

bool App::open() {
    _window = Window::open(
        {.title = _options.title, .size = _options.size, .exact = _options.exact_size, .headless = _options.headless});
    if (!_window) {
        return false;
    }
    start_graphics();
    Ui::main().resize(_window->size());
    return true;
}

bool App::headless() const { return _window->headless(); }

bool App::unseen() const { return _in_background || _window->minimized(); }

int App::run() {
    while (_running) {
        step();
    }
    return _exit_code;
}

void App::quit(int exit_code) {
    _exit_code = exit_code;
    _running = false;
}

void App::step() {
    double length = next_frame_length(), before = std::exchange(_frame_began, real_now());
    step_clock(length);
    measure_rate(before > 0 ? _frame_began - before : 0);
    take_input();
    update(length);
    if (!unseen()) {
        draw();
    }
    Tree::main().end_frame();
    _work_seconds = real_now() - _frame_began;
    wait_for_next_frame();
}

// ---- time

double App::next_frame_length() {
    if (headless()) {
        return _frame_cap > 0 ? 1.0 / _frame_cap : HEADLESS_FRAME;
    }
    return _frame_began > 0 ? real_now() - _frame_began : HEADLESS_FRAME;
}

void App::wait_for_next_frame() {
    // Headless nothing waits, unless someone outside lives by the real clock.
    double wished = headless()       ? (any_connection_open() ? next_frame_length() / _pace : 0)
                    : unseen()       ? 0.1
                    : _frame_cap > 0 ? 1.0 / _frame_cap
                                     : 0;
    // From when this one was due: what the system overslept isn't lost, but nobody hurries after a long frame.
    _frame_due = std::max(_frame_due + wished, _frame_began);
    sleep_for(_frame_due - real_now());
}

void App::measure_rate(double seconds) {
    _rate_time += seconds;
    ++_rate_frames;
    if (_rate_time >= 0.5) {
        _frame_rate = _rate_frames / _rate_time;
        _rate_time = 0;
        _rate_frames = 0;
    }
}

// ---- input

void App::take_input() {
    _window->poll(_input);
    for (const InputEvent& event : _input) {
        if (auto* resized = event.as<Resized>()) {
            Ui::main().resize(resized->size);
        } else if (auto* signal = event.as<Signal>()) {
            take_signal(*signal);
        }
        Ui::main().take_input(event);
    }
}

void App::take_signal(Signal signal) {
    switch (signal) {
        case Signal::QUIT:
            quit();
            break;
        case Signal::BACK: {
            BackRequest request;
            back_requested(request);
            if (!request.taken) {
                Device::main().move_to_background();
            }
            break;
        }
        case Signal::BACKGROUND:
            _in_background = true;
            set_card_away(true);
            went_to_background();
            break;
        case Signal::FOREGROUND:
            _in_background = false;
            set_card_away(false);
            came_back();
            break;
        case Signal::LOW_MEMORY:
            drop_idle_textures();
            short_of_memory();
            break;
        case Signal::CONTEXT_LOST:
            start_graphics();
            break;
        default:
            break;
    }
}

// ---- a frame

void App::update(double seconds) {
    poll_net();
    deliver_background_results();
    Timers::main().run();
    Tree::main().update(seconds);
    settle_scenes();
}

void App::draw() {
    Ui::main().lay_out();
    bool wanted = !headless() || _draws_unseen || _captured.heard();
    set_drawing(wanted);
    prepare_graphics();
    begin_screen(_window->size(), headless());
    draw_scenes({0, 0, _window->size().x, _window->size().y});
    Ui::main().draw();
    if (_captured.heard()) {
        _captured(capture_screen());
    }
    _window->swap();
}

// ---- pictures

Task<Image> App::capture() { co_return co_await _captured; }

Task<bool> App::save_picture(std::string name) {
    Image image = co_await _captured;
    std::string file = name + ".png";
    bool saved = !image.empty() && Folder(_options.picture_folder).write(file, encode_png(image));
    if (!saved) {
        log_warn("The picture " + file + " could not be saved.");
    }
    co_return saved;
}

}  // namespace engine
