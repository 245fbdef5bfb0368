#include "engine/render/graphics.h"

#include "engine/render/card_texture.h"
#include "engine/render/shader_programs.h"

#include <optional>
#include <utility>

namespace engine {
namespace {

struct Screen {
    Vec2 size{1, 1};
    bool headless = false;
    gl::Target picture;               // only without a display
    std::optional<Color> background;  // still to be painted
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
    screen().background = background;
}

Image capture_screen() {
    int width = int(screen().size.x), height = int(screen().size.y);
    gl::use_screen();
    return gl::read_picture(0, 0, width, height);
}

// What is drawn elsewhere before it comes first: a phone's card would have to write out what was begun, and read it
// again.
void gl::use_screen() {
    use_framebuffer(screen_framebuffer());
    set_viewport(0, 0, int(screen().size.x), int(screen().size.y));
    set_scissor(false);
    if (std::optional<Color> color = std::exchange(screen().background, std::nullopt)) {
        set_color_mask(true);
        glClearColor(color->r, color->g, color->b, color->a);
        glClear(GL_COLOR_BUFFER_BIT);
    }
}

GLuint gl::screen_framebuffer() { return screen().headless ? screen().picture.framebuffer() : 0; }

Vec2 gl::screen_size() { return screen().size; }

}  // namespace engine
