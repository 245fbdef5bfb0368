// Shows a space: from a camera, in an environment, on the screen or as a picture for the UI.
//
//     View main(space);
//     main.camera = {.placement = Placement::looking(eye, hero), .angle = radians(55), .near = 2, .far = 1800};
//     main.environment.background = Background::SKY;
//     main.render_scale = 0.85f;
//     main.draw({0, 0, width, height});                             // in pixels of the screen
//
//     View portrait(other_space);                                   // transparent background
//     canvas.picture({portrait.picture({340, 460})}, place);        // drawn when and while somebody asks
#pragma once

#include "engine/base/math.h"
#include "engine/render/image.h"
#include "engine/render/space.h"
#include "engine/render/texture.h"

#include <limits>
#include <memory>

namespace engine {

struct Camera {
    Placement placement;  // looks along -z
    float angle = radians(55);
    bool angle_across = false;  // else it is that from top to bottom
    float near = 2;
    float far = 1800;
    float coarse_from = std::numeric_limits<float>::max();  // so far away fewer triangles are enough
    float subject = 0;  // how far away that is which one wants to see; families may clear the view to it
    uint32_t layers = 1;

    Mat4 projection(Vec2 size) const;

    // ---- between the world and the pixels of a view of this size, from its top left corner
    Vec2 project(Vec3 point, Vec2 size) const;
    bool behind(Vec3 point) const;
    // From the camera through a pixel; the length of the direction is 1.
    Vec3 ray(Vec2 pixel, Vec2 size) const;
};

enum class Background : uint8_t { TRANSPARENT, COLOR, SKY };
enum class ToneMapping : uint8_t { LINEAR, FILMIC };

struct Sky {
    Color top{0.38f, 0.45f, 0.55f};
    Color horizon{0.65f, 0.66f, 0.67f};
    Color ground_horizon{0.65f, 0.66f, 0.67f};
    Color ground_bottom{0.2f, 0.17f, 0.13f};
    float curve = 0.12f;           // smaller keeps the horizon's colour to a narrower band
    float sun_fade = radians(30);  // how far the glow around each light reaches; 0: no sun in the sky

    bool operator==(const Sky&) const = default;
};

struct Environment {
    Background background = Background::COLOR;
    Color background_color{0.3f, 0.3f, 0.3f};
    Sky sky;

    Color ambient_color;
    float ambient_energy = 1;

    bool fog = false;
    Color fog_color;
    float fog_density = 0.00045f;  // grows exponentially with the distance

    ToneMapping tone_mapping = ToneMapping::LINEAR;

    bool glow = false;
    float glow_intensity = 0.55f;
    float glow_strength = 0.9f;
    float glow_bloom = 0.04f;
    float glow_threshold = 0.95f;

    float brightness = 1, contrast = 1, saturation = 1;

    bool operator==(const Environment&) const = default;
};

struct ViewStatistics {
    int draw_calls = 0;
    int primitives = 0;
    int visible = 0;     // meshes, quads and sprites that passed the camera
    double seconds = 0;  // of this processor, for the whole view
};

class View {
public:
    explicit View(SpacePtr space);
    ~View();
    View(View&&) noexcept;
    View& operator=(View&&) noexcept;

    SpacePtr space;
    Camera camera;
    Environment environment;
    float render_scale = 1;  // from 0.5 to 1; never touches what the UI draws
    int samples = 0;         // 0, 2 or 4 a pixel

    // Fills a part of the screen, given in pixels from its top left corner.
    void draw(const Rect& on_screen);
    // For the UI: draws now, and gives the picture, which stays the same object.
    TexturePtr picture(Vec2 size_in_pixels);
    // Goes on in those of a view that ends: nothing has to be made for it on the card.
    void take_pictures(View& from) noexcept { _data.swap(from._data); }
    // Nobody sees it for now: the card gets its memory back until it is drawn again.
    void free_pictures();

    // Of the last time.
    const ViewStatistics& statistics() const;
    Image capture() const;

private:
    struct Data;
    std::unique_ptr<Data> _data;
};

}  // namespace engine
