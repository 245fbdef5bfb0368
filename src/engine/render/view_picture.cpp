/*
 * Holds the picture a view is drawn into and turns it into the finished one. begin() prepares and
 * clears the targets, the scene and draw_sky() fill them, and finish() resolves the samples, makes
 * the glow if wanted and writes to the output in one pass over the whole viewport. The calls must
 * come in that order, since begin() binds the target and decides whether there are samples to
 * resolve. Programs are built on first use and shared by all views.
 */
#include "engine/render/view_picture.h"

#include "engine/render/view_shaders.h"

#include <map>

namespace engine {
namespace {

// Programs for one triangle that covers everything, by their text and switches. Never freed.
gl::Program& pass(const char* name, const char* source, const std::vector<std::string>& defines = {}) {
    static auto& programs = *new std::map<std::string, std::unique_ptr<gl::Program>>;
    // Name and switches make the key, such as "finish FILMIC GLOW". The source isn't part of it,
    // so one name must stay with one source, and callers should add switches in a fixed order or
    // the same program is built twice.
    std::string key = name;
    for (const std::string& define : defines) {
        key += " " + define;
    }
    std::unique_ptr<gl::Program>& program = programs[key];
    if (!program) {
        // The sky goes without the shared triangle text, so it has to bring its own.
        std::string text = source == view_shaders::SKY ? source : std::string(view_shaders::FULL_TRIANGLE) + source;
        program = std::make_unique<gl::Program>(key, text, defines);
    }
    return *program;
}

void draw_triangle() {
    // No vertex data is bound: the shader has to make the three corners from the vertex number.
    gl::use_vertices(0);
    glDrawArrays(GL_TRIANGLES, 0, 3);
}

void set_plain_state() {
    gl::set_blend(gl::Blend::NONE);
    gl::set_depth(false, false);
    gl::set_culling(false);
    gl::set_color_mask(true);
}

// Brightness, then contrast, then saturation, in one step: a phone's card does it for each pixel. Colours are scaled by
// the first number, and a mixture of them is added in the proportions of the second.
std::pair<float, Vec4> adjustment_of(const Environment& e) {
    // Contrast turns around 0.5, which leaves 0.5 * (1 - contrast) to add. Brightness 1, contrast
    // 1.2 and saturation 0.5 give scale 1.2 and grey 0.6: each colour counts 0.6, its luminance
    // another 0.6, and -0.1 is added. A grey of 0.5 thus stays 0.5.
    float scale = e.brightness * e.contrast, grey = scale * (1 - e.saturation);
    return {scale * e.saturation, {0.299f * grey, 0.587f * grey, 0.114f * grey, 0.5f * (1 - e.contrast)}};
}

Vec3 linear(Color color) {
    Color c = to_linear(color);
    return {c.r, c.g, c.b};
}

}  // namespace

void ViewPicture::begin(Vec2 size, int samples, const Environment& environment) {
    int width = int(size.x), height = int(size.y);
    _many = samples > 0;
    // With multisampling the scene's depth lives in _samples, and this one only receives the
    // resolved colours.
    _picture.prepare(width, height, {.format = GL_SRGB8_ALPHA8, .depth = !_many});
    if (_many) {
        _samples.prepare(width, height, {.format = GL_SRGB8_ALPHA8, .depth = true, .samples = samples});
        _samples.bind();
    } else {
        // Gives the memory back when a view stops using samples.
        _samples.free();
        _picture.bind();
    }
    Color back = to_linear(environment.background_color);
    if (environment.background == Background::TRANSPARENT) {
        back = {0, 0, 0, 0};
    }
    // glClear obeys the colour and depth masks, so both must be open or old pixels would remain.
    gl::set_color_mask(true);
    gl::set_depth(true, true);
    glClearColor(back.r, back.g, back.b, back.a);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
}

void ViewPicture::draw_sky(const Camera& camera, Vec2 size, const Sky& sky, std::span<const Light> lights) {
    gl::Program& program = pass("sky", view_shaders::SKY);
    if (!program.use()) {
        return;
    }
    Mat4 projection = camera.projection(size);
    const Placement& at = camera.placement;
    // Dividing by the projection's scale gives half the view's width at distance 1, so the shader
    // can reach each pixel's direction from -1 to 1, as Camera::ray does.
    program.set("right", normalized(at.x) / projection.x.x);
    program.set("up", normalized(at.y) / projection.y.y);
    program.set("back", normalized(at.z));
    program.set("top", linear(sky.top));
    program.set("horizon", linear(sky.horizon));
    program.set("ground_horizon", linear(sky.ground_horizon));
    program.set("ground_bottom", linear(sky.ground_bottom));
    program.set("curve", std::max(sky.curve, 0.001f));
    program.set("sun_fade", sky.sun_fade);
    // Uniforms keep their values between views, so unused places are set to black too, or an
    // earlier view's sun would stay in the sky. The 4 has to match MOST_LIGHTS in view.cpp.
    for (size_t i = 0; i < 4; ++i) {
        bool shines = i < lights.size() && lights[i].in_sky;
        std::string number = "[" + std::to_string(i) + "]";
        program.set("to_sun" + number, shines ? normalized(-lights[i].direction) : Vec3{0, 1, 0});
        program.set("sun_color" + number, shines ? linear(lights[i].color) * lights[i].energy : Vec3{});
    }
    gl::set_blend(gl::Blend::NONE);
    // Tested against the scene's depth but not written, so what is drawn later is not hidden by
    // the sky.
    gl::set_depth(true, false);
    gl::set_culling(false);
    draw_triangle();
}

void ViewPicture::make_glow(const Environment& environment) {
    // A picture of 1088 x 612 gives glows of 272 x 153, 136 x 76 and 68 x 38.
    int width = _picture.width() / 4, height = _picture.height() / 4;
    for (gl::Target& target : _glow) {
        target.prepare(width, height, {.format = GL_SRGB8_ALPHA8});
        width /= 2;
        height /= 2;
    }
    auto draw = [](gl::Program& program, const gl::Target& from, gl::Target& to) {
        if (program.use()) {
            to.bind();
            // The triangle covers the whole target, so its old pixels needn't be loaded.
            to.forget_contents();
            gl::use_texture(0, from.texture());
            program.set("texel", Vec2{1 / float(from.width()), 1 / float(from.height())});
            draw_triangle();
        }
    };
    gl::Program& bright = pass("bright", view_shaders::BRIGHT);
    if (bright.use()) {
        bright.set("threshold", environment.glow_threshold);
        bright.set("bloom", environment.glow_bloom);
        bright.set("strength", environment.glow_strength);
    }
    draw(bright, _picture, _glow[0]);
    gl::Program& smaller = pass("blur", view_shaders::BLUR, {"SMALLER"});
    for (int i = 1; i < GLOW_STEPS; ++i) {
        draw(smaller, _glow[i - 1], _glow[i]);
    }
    gl::Program& larger = pass("blur", view_shaders::BLUR);
    // Back up from the smallest: each step overwrites the next larger one, and the result ends in
    // _glow[0], which finish() reads.
    for (int i = GLOW_STEPS - 1; i > 0; --i) {
        draw(larger, _glow[i], _glow[i - 1]);
    }
}

void ViewPicture::free() {
    _samples.free();
    _picture.free();
    // Turning the glow off doesn't free these; only this does.
    for (gl::Target& target : _glow) {
        target.free();
    }
}

void ViewPicture::finish(const Environment& environment, const Output& to) {
    if (_many) {
        // Depth has served once the scene is drawn; only colours are resolved.
        _samples.forget_depth();
        _samples.resolve(_picture);
    } else {
        _picture.forget_depth();
    }
    set_plain_state();
    std::vector<std::string> defines;
    auto add = [&](const char* define, bool on) {
        if (on) {
            defines.emplace_back(define);
        }
    };
    auto [scale, mixture] = adjustment_of(environment);
    bool is_clear = environment.background == Background::TRANSPARENT;
    bool is_filmic = environment.tone_mapping == ToneMapping::FILMIC;
    // Where nothing is done in linear light the picture needn't become light and colours again.
    bool stays_encoded = !is_clear && !is_filmic && !environment.glow && gl::card().reads_encoded;
    add("TRANSPARENT", is_clear);
    add("FILMIC", is_filmic);
    add("ENCODED", stays_encoded);
    add("GLOW", environment.glow);
    // Brightness, contrast and saturation of 1 give scale 1 and an empty mixture, and the shader
    // skips the sums.
    add("ADJUSTED", scale != 1 || mixture != Vec4());
    add("UPSIDE_DOWN", to.upside_down);
    // Before the output is bound, because the glow passes bind targets of their own. They also
    // rely on the plain state set above.
    if (environment.glow) {
        make_glow(environment);
    }
    if (to.framebuffer == gl::screen_framebuffer()) {
        gl::use_screen();
    } else {
        gl::use_framebuffer(to.framebuffer);
    }
    gl::set_viewport(to.x, to.y, to.width, to.height);
    gl::set_scissor(false);
    gl::Program& program = pass("finish", view_shaders::FINISH, defines);
    if (!program.use()) {
        return;
    }
    gl::use_texture(0, _picture.texture());
    _picture.read_encoded(stays_encoded);
    gl::use_texture(1, _glow[0].texture());
    program.set("picture", 0);
    program.set("glow", 1);
    program.set("glow_intensity", environment.glow_intensity);
    program.set("adjustment_scale", scale);
    program.set("adjustment", mixture);
    draw_triangle();
    gl::check("finishing a view");
}

}  // namespace engine
