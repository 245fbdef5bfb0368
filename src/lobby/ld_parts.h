// What the loading screen is made of, besides its words. Nothing here moves by itself: the screen says how much time
// has passed.
#pragma once

#include "engine/base/value.h"
#include "engine/ui/picture_box.h"

#include <string_view>

namespace velkor {

using namespace engine;

// One unit of the design, for a screen so high, the band above and below the picture, and what lies behind it all.
float ld_unit(float height);
float ld_band(float height);
constexpr Color LD_NIGHT = "#0a0e1a"_color;

// The map's own picture, or one that suits every map, or the one behind the lobby. It fades in and comes a little
// closer for a while.
class LdArt final : public PictureBox {
public:
    LdArt();

    void begin(const Value& map);
    void go_on(double seconds);
    void let_go() { set_picture({}); }
    // Empty without one.
    std::string_view path() const;

private:
    double _seconds = 0;  // since the picture was there
};

// The frame of the picture: a band above with the plate for the map's name, one below with the line of progress.
class LdFrame final : public Control {
public:
    LdFrame() { set_pointer_mode(PointerMode::IGNORE); }

    // From 0 to 1. The line grows smoothly, and jumps back when the next task begins.
    void set_progress(double progress);
    void go_on();
    // The plate is for a name so wide, and not there without one. The star stands before the advice.
    void set_places(float plate, float star);

protected:
    void draw(Canvas& canvas) override;

private:
    double _progress = 0, _shown_progress = 0;
    float _plate = 0, _star = 0;
};

// Turns as long as something goes on: a ring of lights around a lantern.
class LdWheel final : public Control {
public:
    LdWheel() { set_pointer_mode(PointerMode::IGNORE); }

    void go_on(double seconds);

protected:
    void draw(Canvas& canvas) override;

private:
    void draw_lantern(Canvas& canvas, Vec2 middle, float r) const;

    float _time = 0;
};

}  // namespace velkor
