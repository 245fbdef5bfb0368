// What all windows have around them: a veil over the game, a box on the right, and a header with the way out.
#pragma once

#include "windows/game_window.h"

namespace engine {
class Label;
}

namespace velkor {

class PcBox;

class WindowFrame final : public Control {
public:
    explicit WindowFrame(const GameWindow::Heading& heading);

    // Within that part of the screen.
    void place(Rect room, float most_width);

    // The window itself, without the veil.
    const Control& box() const;
    // In pixels: there begins what isn't title, the money or the way out.
    float title_end() const;
    // Under the header.
    Column& body() { return *_body; }

    Event<> left;  // by the button in the header, or by a touch beside the window

private:
    void add_header(Column& column, const GameWindow::Heading& heading);

    PcBox* _box;
    Control* _after_title;
    Column* _body;
};

}  // namespace velkor
