// What a view draws into, and its way to the screen: a linear picture at the view's own scale, then one pass that
// scales it, adds glow, adjusts colours and encodes.
#pragma once

#include "engine/render/gl.h"
#include "engine/render/view.h"

namespace engine {

class ViewPicture {
public:
    // What follows is drawn into the linear picture.
    void begin(Vec2 size, int samples, const Environment& environment);
    void draw_sky(const Camera& camera, Vec2 size, const Sky& sky, std::span<const Light> lights);
    // Into the framebuffer and viewport that `to` sets up.
    struct Output {
        GLuint framebuffer = 0;
        int x = 0, y = 0, width = 0, height = 0;  // from its lower left corner
        bool upside_down = false;                 // for textures: the UI reads them from the top
    };
    void finish(const Environment& environment, const Output& to);
    void free();

private:
    void make_glow(const Environment& environment);

    gl::Target _samples, _picture;
    bool _many = false;
    static constexpr int GLOW_STEPS = 3;
    gl::Target _glow[GLOW_STEPS];  // each half as large as the one before
};

}  // namespace engine
