// The running program: its window, its frames, its end.
//
//     App app({.title = "Village", .packaged = {"assets"}, .user_folder = "home"});
//     if (!app.open()) return 1;
//     Ui::main().root().add<Hello>();
//     return app.run();
//
// A frame: input, network, timers and flows, nodes, poses, layout, the 3D world, the UI on top, deferred calls.
// With a display it lasts what it lasts. Without one every frame lasts the same, and only those that someone wants
// a picture of are drawn.
#pragma once

#include "engine/base/event.h"
#include "engine/os/window.h"
#include "engine/render/image.h"

#include <memory>
#include <string>
#include <vector>

namespace engine {

class App {
public:
    struct Options {
        std::string title;
        Vec2 size{1600, 720};
        bool exact_size = false;            // also where the screen is smaller
        std::vector<std::string> packaged;  // folders with packaged files; later ones lie over earlier ones
        std::string user_folder;            // where the program keeps its own files
        std::string picture_folder;         // where `save_picture` writes
        bool headless = false;              // also where there is a display
    };

    explicit App(Options options);
    ~App();
    static App& main();

    // False when the machine can't draw; the log says why.
    bool open();
    // Until `quit`; gives the exit code.
    int run();
    void quit(int exit_code = 0);
    // One frame. For tests, which have a loop of their own.
    void step();

    Window& window() { return *_window; }
    bool headless() const;

    // Frames a second at most; 0 is as many as the screen shows.
    void set_frame_cap(int frames) { _frame_cap = frames; }
    int frame_cap() const { return _frame_cap; }
    // Measured over the last half second.
    double frame_rate() const { return _frame_rate; }
    // What the last frame cost this program, without waiting for the screen.
    double work_seconds() const { return _work_seconds; }

    // Also draws those frames of which nobody wants a picture: for measuring what drawing costs.
    void draw_unseen(bool on) { _draws_unseen = on; }
    // Headless, with a server outside that runs so many times faster than the clock: as fast as that one.
    void set_pace(double times) { _pace = std::max(1.0, times); }
    // The next frame as it is seen, the UI included.
    Task<Image> capture();
    // The same into the picture folder, as "name.png".
    Task<bool> save_picture(std::string name);

    // The back button of a phone. Who closes something takes it: `request.taken = true`. With nothing left to close
    // the program moves to the background.
    struct BackRequest {
        bool taken = false;
    };
    Event<BackRequest&> back_requested;
    Event<> went_to_background;
    Event<> came_back;
    // Textures that nobody sees have left the card by then.
    Event<> short_of_memory;
    bool in_background() const { return _in_background; }

private:
    void take_input();
    void take_signal(Signal signal);
    void update(double seconds);
    void draw();
    bool unseen() const;  // then nothing is drawn, and the game goes on at a slower pace
    double next_frame_length();
    void wait_for_next_frame();
    void measure_rate(double seconds);

    Options _options;
    std::unique_ptr<Window> _window;
    std::vector<InputEvent> _input;
    Event<Image> _captured;
    int _frame_cap = 0;
    double _frame_due = 0;
    int _exit_code = 0;
    bool _running = true;
    bool _in_background = false;
    bool _draws_unseen = false;
    double _pace = 1;
    double _frame_began = 0, _frame_rate = 0, _work_seconds = 0;
    double _rate_time = 0;
    int _rate_frames = 0;
};

}  // namespace engine
