// A question to the player in the middle of the screen: choices below each other, and one to leave things as they are.
//
//     Question& question = winl.ask("แยกกอง");
//     question.rows().add<Slider>(ValueRange{1, 99});
//     question.add_choice("แยกกอง", [this] { split(); });
#pragma once

#include "engine/ui/containers.h"

#include <functional>
#include <string>

namespace velkor {

using namespace engine;

class Question final : public Control {
public:
    static constexpr float BUTTON_HEIGHT = 42;

    // It keeps within that part of the screen.
    Question(std::string title, Rect room);

    // Between the title and the way out. Those that need more room than there is scroll.
    Column& rows() { return *_rows; }
    void add_choice(std::string label, std::function<void()> chosen);

    Event<> left;  // by the way out

private:
    Column* _rows;
};

}  // namespace velkor
