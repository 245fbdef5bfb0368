// Pictures and coloured rectangles.
//
//     auto& portrait = row.add<PictureBox>(Picture{sheet, {0, 0, 64, 64}}, Vec2{44, 44});
//     portrait.set_round(true);
//     layer.add<ColorBox>(Color{0, 0, 0, 0.6f}).set_anchors(Anchors::fill());       // a veil: takes the finger
#pragma once

#include "engine/ui/control.h"

namespace engine {

class PictureBox : public Control {
public:
    // Without a size it is as large as the picture, as soon as that was loaded.
    explicit PictureBox(Picture picture = {}, Vec2 size = {});

    void set_picture(Picture picture);
    const Picture& picture() const { return _picture; }
    void set_picture_fit(PictureFit fit);
    // Cut to a circle.
    void set_round(bool round);

protected:
    float content_width() override { return _size.x > 0 ? _size.x : _picture.size().x; }
    float content_height(float) override { return _size.x > 0 ? _size.y : _picture.size().y; }
    void draw(Canvas& canvas) override;
    void update(double seconds) override;

private:
    Picture _picture;
    Vec2 _size;
    PictureFit _fit = PictureFit::CONTAIN;
    bool _round = false;
};

class ColorBox : public Control {
public:
    explicit ColorBox(Color color) : _color(color) { set_pointer_mode(PointerMode::STOP); }
    void set_color(Color color);

protected:
    void draw(Canvas& canvas) override { canvas.fill({0, 0, size().x, size().y}, _color); }

private:
    Color _color;
};

}  // namespace engine
