// Turns the library's events into ours. It keeps what the library doesn't tell: which finger is which.
#pragma once

#include "engine/os/input.h"

#include <vector>

union SDL_Event;

namespace engine {

class SdlInput {
public:
    // Appends what the event means, which may be nothing. `scale` is pixels for each of the system's window units,
    // `size` the window in pixels.
    void translate(const SDL_Event& event, float scale, Vec2 size, std::vector<InputEvent::What>& out);

private:
    struct Finger {
        int64_t device = 0;
        int64_t id = 0;
        bool down = false;
        Vec2 position;
    };
    int find_finger(int64_t device, int64_t id) const;
    int add_finger(int64_t device, int64_t id);
    void touch(const SDL_Event& event, Vec2 size, std::vector<InputEvent::What>& out);
    // The system stops telling about fingers when it takes the screen from the program, for a call or for another one.
    void lift_fingers(std::vector<InputEvent::What>& out);

    std::vector<Finger> _fingers;  // by our number
};

}  // namespace engine
