// The graphics card as the rest of the program sees it.
//
//     auto window = Window::open({});
//     start_graphics();                     // and again after each Signal::CONTEXT_LOST
//     ...
//     prepare_graphics();                   // once a frame, before anything is drawn
//     begin_screen(window->size(), window->headless());
//     view.draw(...);
//     sheet.draw();
//     Image picture = capture_screen();
//     window->swap();
#pragma once

#include "engine/base/math.h"
#include "engine/files/folder.h"
#include "engine/render/image.h"

#include <cstddef>
#include <string>

namespace engine {

// Everything that was on the card is made anew, as it is needed.
void start_graphics();
void prepare_graphics();
// In the background the system keeps the card to itself, and there are no pictures. Whoever waits for a texture has it
// there as soon as it is decoded.
void set_card_away(bool away);

// Compiled shaders are kept here from run to run, as long as the driver stays the same. The folder is ours alone.
void set_shader_folder(const Folder& folder);

// The adapter's name, as its driver gives it.
std::string graphics_card();

// What is drawn from here on is the next picture of the window. Without a display it goes into a picture of our own.
void begin_screen(Vec2 size, bool headless, Color background = {0, 0, 0, 1});
// What was drawn since; empty when nothing can be read.
Image capture_screen();
// While off, drawing stops just before the card: lists and statistics are made as ever, pictures are not. For frames
// that nobody will see, because software drawing is slow.
void set_drawing(bool on);
bool drawing();

struct TextureLimits {
    size_t memory = size_t(160) << 20;
    int largest = 2048;  // longer sides are halved until they fit; counts for what is loaded from now on
    int anisotropy = 4;  // 1 is off
};
void set_texture_limits(const TextureLimits& limits);

// The device is short of memory: textures that aren't being drawn leave the card, and come back when they are wanted.
void drop_idle_textures();

struct TextureMemory {
    size_t used = 0;  // bytes on the card
    int waiting = 0;  // textures that are being read, decoded or handed over
};
TextureMemory texture_memory();

}  // namespace engine
