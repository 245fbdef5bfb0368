#include "engine/ui/picture_box.h"

#include <algorithm>

namespace engine {
namespace {

// The middle of a picture, so that a circle of it isn't squeezed.
Picture square_of(Picture picture) {
    Vec2 size = picture.size();
    float side = std::min(size.x, size.y);
    picture.region = {picture.region.x + (size.x - side) / 2, picture.region.y + (size.y - side) / 2, side, side};
    return picture;
}

}  // namespace

PictureBox::PictureBox(Picture picture, Vec2 size) : _size(size) {
    set_pointer_mode(PointerMode::IGNORE);
    set_picture(std::move(picture));
}

void PictureBox::set_picture(Picture picture) {
    if (_picture == picture) {
        return;
    }
    _picture = std::move(picture);
    redraw();
    if (_size.x <= 0) {
        relayout();
        set_updating(_picture && _picture.size().x <= 0);
    }
}

// Looks whether the size of its picture is known by now.
void PictureBox::update(double) {
    if (_picture.size().x > 0 || _picture.texture->failed()) {
        set_updating(false);
        relayout();
    }
}

void PictureBox::set_picture_fit(PictureFit fit) {
    _fit = fit;
    redraw();
}

void PictureBox::set_round(bool round) {
    _round = round;
    redraw();
}

void PictureBox::draw(Canvas& canvas) {
    if (!_picture) {
        return;
    }
    Rect all{0, 0, size().x, size().y};
    if (_round) {
        canvas.round_picture(square_of(_picture), all);
    } else {
        canvas.picture(_picture, all, {}, _fit);
    }
}

void ColorBox::set_color(Color color) {
    if (_color != color) {
        _color = color;
        redraw();
    }
}

}  // namespace engine
