// Shared by this room's own files: the window as the library knows it.
#pragma once

struct SDL_Window;

namespace engine {

// None while no window is open.
SDL_Window* sdl_window();

}  // namespace engine
