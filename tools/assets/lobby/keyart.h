// The picture behind the lobby: the valley of the village, seen from the hill, once for each theme in its own light.
#pragma once

#include "assets/lobby/sketch.h"

#include <filesystem>
#include <vector>

namespace lobby {

constexpr Vec2 ART{2400, 1350};
constexpr float HORIZON = 640;

// The time of the day, as colours.
struct Hour {
    std::string_view theme;
    std::vector<std::pair<float, Color>> sky;  // from the top down to the horizon
    Vec2 sun;
    Color sun_color, glow;
    float sun_size = 0;
    bool moon = false;  // it is the moon
    Color cloud_light, cloud_shade;
    Color haze;          // what far things turn into
    Color light;         // what the light does to colours...
    Color shade;         // ... and what shade does
    float lanterns = 1;  // how bright they seem
    float stars = 0;
    int sky_lanterns = 0;
};

const std::vector<Hour>& hours();

// ---- from far to near
Painting paint_sky(const Hour& hour);
void paint_hills(Painting& art, const Hour& hour);
void paint_valley(Painting& art, const Hour& hour);
void paint_village(Painting& art, const Hour& hour);
void paint_front(Painting& art, const Hour& hour);

// Brightens what is there, with a glow around each light.
void add_lights(Painting& art, Painting lights, float strength);

void make_keyart(const std::filesystem::path& folder, const Hour& hour);

}  // namespace lobby
