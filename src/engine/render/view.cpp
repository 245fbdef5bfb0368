/*
 * Draws a space as a camera sees it, onto the screen or into a texture for the UI, and converts
 * between world points and pixels. Both ways of drawing settle a size and an Output, then meet in
 * Data::draw, which picks lights, gathers the draw list, fills the linear picture pass by pass and
 * has ViewPicture bring it to the target. That Output is kept, so capture() reads where the last
 * drawing went.
 */
#include "engine/render/view.h"

#include "engine/base/time.h"
#include "engine/render/card_texture.h"
#include "engine/render/draw_list.h"
#include "engine/render/graphics.h"
#include "engine/render/view_picture.h"

namespace engine {
namespace {

constexpr size_t MOST_LIGHTS = 4;

// As shader_head.glsl reads it.
struct ViewBlock {
    Mat4 to_clip;
    // Each Vec3 fills four floats together with the float after it. The block is uploaded as raw
    // bytes, so order and sizes must change together with the shader.
    Vec3 eye;
    float time = 0;
    Vec3 right;
    float fog_density = 0;
    Vec3 up;
    float subject = 0;
    Vec3 back;
    float spare = 0;
    Vec4 fog_color;
    Vec4 ambient;
    Vec4 to_light[MOST_LIGHTS];
    Vec4 light_color[MOST_LIGHTS];
};

Vec4 linear(Color color, float energy = 1) {
    Color c = to_linear(color);
    return {c.r * energy, c.g * energy, c.b * energy, 1};
}

ViewBlock make_block(const Camera& camera, Vec2 size, const Environment& environment, std::span<const Light> lights) {
    ViewBlock b;
    const Placement& at = camera.placement;
    b.to_clip = camera.projection(size) * Mat4::from(at.inverse());
    b.eye = at.origin;
    b.time = shader_time();
    b.right = normalized(at.x);
    b.up = normalized(at.y);
    b.back = normalized(at.z);
    b.subject = camera.subject;
    b.fog_density = environment.fog ? environment.fog_density : 0;
    b.fog_color = linear(environment.fog_color);
    b.ambient = linear(environment.ambient_color, environment.ambient_energy);
    // No bound is checked here: the caller passes at most MOST_LIGHTS.
    for (size_t i = 0; i < lights.size(); ++i) {
        Vec3 to = normalized(-lights[i].direction);
        b.to_light[i] = {to.x, to.y, to.z, lights[i].specular};
        b.light_color[i] = linear(lights[i].color, lights[i].energy);
    }
    return b;
}

// Lists and buffers for one view at a time. Never freed: the context may be gone by then.
DrawList& draw_list() {
    static DrawList& list = *new DrawList;
    return list;
}

// A view for the UI, as a texture.
class PictureOfView final : public DrawnTexture {
public:
    gl::Target target;

    Vec2 size() const override { return {float(target.width()), float(target.height())}; }
    bool ready() const override { return target.texture() != 0; }
    GLuint name() override { return target.texture(); }
};

}  // namespace

// ---- camera

Mat4 Camera::projection(Vec2 size) const {
    float aspect = size.y > 0 ? size.x / size.y : 1;
    // tan(angle / 2) is half the width at distance 1; divided by the aspect it is half the height.
    // 90 degrees across at an aspect of 2 become 2 * atan(0.5), about 53 degrees.
    float vertical = angle_across ? 2 * std::atan(std::tan(angle / 2) / aspect) : angle;
    return Mat4::perspective(vertical, aspect, near, far);
}

Vec2 Camera::project(Vec3 point, Vec2 size) const {
    Vec3 seen = placement.orthonormalized().inverse() * point;
    Vec4 clip = projection(size) * Vec4{seen.x, seen.y, seen.z, 1};
    // Keeps the division finite for a point level with the camera. Points behind it get a position
    // too; only behind() tells them apart.
    float w = std::abs(clip.w) < 1e-6f ? 1e-6f : clip.w;
    return {(clip.x / w + 1) * size.x / 2, (1 - clip.y / w) * size.y / 2};
}

// Ahead is negative along z. With near = 2, a point 5 ahead gives -5 and is not behind; one 1
// ahead gives -1 and already counts as behind.
bool Camera::behind(Vec3 point) const { return dot(point - placement.origin, placement.z) > -near; }

Vec3 Camera::ray(Vec2 pixel, Vec2 size) const {
    Mat4 p = projection(size);
    // Undoes the projection at z = -1: the middle pixel gives {0, 0, -1}, straight ahead. Neither
    // side of `size` may be 0.
    Vec3 seen{(pixel.x / size.x * 2 - 1) / p.x.x, (1 - pixel.y / size.y * 2) / p.y.y, -1};
    return normalized(placement.orthonormalized().direction(seen));
}

// ---- view

struct View::Data {
    ViewPicture linear;
    std::shared_ptr<PictureOfView> picture;
    ViewStatistics statistics;
    ViewPicture::Output output;  // of the last time

    void draw(View& view, Vec2 size, const ViewPicture::Output& to);
};

void View::Data::draw(View& view, Vec2 size, const ViewPicture::Output& to) {
    double start = real_now();
    std::vector<Light> lights;
    for (const Light& light : view.space->lights) {
        // The first ones that shine win, in the order of the space; dark ones take no place.
        if (light.energy > 0 && lights.size() < MOST_LIGHTS) {
            lights.push_back(light);
        }
    }
    DrawList& list = draw_list();
    list.gather(*view.space, view.camera, size);
    if (drawing()) {
        ViewBlock block = make_block(view.camera, size, view.environment, lights);
        linear.begin(size, view.samples, view.environment);
        list.upload(std::as_bytes(std::span(&block, 1)));
        list.draw(DrawPass::SOLID);
        // After the solid things, whose depth can hide the sky, and before the transparent ones,
        // which blend over it.
        if (view.environment.background == Background::SKY) {
            linear.draw_sky(view.camera, size, view.environment.sky, lights);
        }
        list.draw(DrawPass::LAYER);
        list.draw(DrawPass::PREPASS);
        list.draw(DrawPass::TRANSPARENT);
        linear.finish(view.environment, to);
    }
    output = to;
    statistics = {list.draw_calls(), list.primitives(), list.visible(), real_now() - start};
}

View::View(SpacePtr its_space) : space(std::move(its_space)), _data(std::make_unique<Data>()) {}
// Defaulted here because unique_ptr needs the whole of Data to delete it.
View::~View() = default;
View::View(View&&) noexcept = default;
View& View::operator=(View&&) noexcept = default;

void View::draw(const Rect& on_screen) {
    int width = int(on_screen.w), height = int(on_screen.h);
    if (width < 1 || height < 1) {
        return;
    }
    float scale = std::clamp(render_scale, 0.1f, 1.f);
    // 1280 x 720 at a scale of 0.85 is drawn as 1088 x 612. Tiny areas would round to 0, hence the
    // floor of 1.
    Vec2 size{std::max(1.f, std::round(on_screen.w * scale)), std::max(1.f, std::round(on_screen.h * scale))};
    // OpenGL counts from the bottom: on a screen 1080 high, y = 100 and height = 200 give 780.
    int bottom = int(gl::screen_size().y) - int(on_screen.y) - height;
    _data->draw(*this, size, {gl::screen_framebuffer(), int(on_screen.x), bottom, width, height, false});
}

TexturePtr View::picture(Vec2 size) {
    if (!_data->picture) {
        _data->picture = std::make_shared<PictureOfView>();
    }
    gl::Target& target = _data->picture->target;
    target.prepare(int(size.x), int(size.y), {});
    Vec2 exact{float(target.width()), float(target.height())};
    _data->draw(*this, exact, {target.framebuffer(), 0, 0, target.width(), target.height(), true});
    return _data->picture;
}

void View::free_pictures() {
    _data->linear.free();
    // Whoever holds the earlier texture keeps that object; the next picture() makes another.
    _data->picture.reset();
}

const ViewStatistics& View::statistics() const { return _data->statistics; }

Image View::capture() const {
    const ViewPicture::Output& from = _data->output;
    gl::use_framebuffer(from.framebuffer);
    Image image = gl::read_picture(from.x, from.y, from.width, from.height, !from.upside_down);
    gl::use_screen();
    return image;
}

}  // namespace engine
