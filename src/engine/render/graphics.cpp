#include "engine/render/graphics.h"

#include "engine/render/card_texture.h"
#include "engine/render/looks.h"

namespace engine {
namespace {

struct Screen {
    Vec2 size{1, 1};
    bool headless = false;
    gl::Target picture;  // only without a display
};

// Never freed: the window and its context may be gone by then.
Screen& screen() {
    static Screen& screen = *new Screen;
    return screen;
}

bool draws = true;

}  // namespace

void start_graphics() { gl::Resident::lose_all(); }

void prepare_graphics() {
    gl::delete_discarded();
    upload_textures();
    compile_shaders();
}

void set_shader_folder(const Folder& folder) { gl::keep_programs_in(folder); }
std::string graphics_card() { return gl::card().name; }

void set_drawing(bool on) { draws = on; }
bool drawing() { return draws; }

void begin_screen(Vec2 size, bool headless, Color background) {
    screen().size = {std::max(1.f, size.x), std::max(1.f, size.y)};
    screen().headless = headless;
    if (!draws) {
        return;
    }
    if (headless) {
        screen().picture.prepare(int(size.x), int(size.y), {});
    }
    gl::use_screen();
    gl::set_color_mask(true);
    glClearColor(background.r, background.g, background.b, background.a);
    glClear(GL_COLOR_BUFFER_BIT);
}

Image capture_screen() {
    int width = int(screen().size.x), height = int(screen().size.y);
    gl::use_screen();
    return gl::read_picture(0, 0, width, height);
}

void gl::use_screen() {
    use_framebuffer(screen().headless ? screen().picture.framebuffer() : 0);
    set_viewport(0, 0, int(screen().size.x), int(screen().size.y));
    set_scissor(false);
}

Vec2 gl::screen_size() { return screen().size; }

}  // namespace engine
