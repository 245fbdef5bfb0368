// Everything that the player is told in one line.
//
//     notices.toast("บันทึกแล้ว");
//     notices.say_sys("เรียงไอเทมไม่สำเร็จ");          // also to be read later, in the chat
//     notices.banner("FIGHT!", red);                  // for a moment, over everything
#pragma once

#include "engine/base/event.h"
#include "engine/base/ref.h"
#include "engine/ui/control.h"

#include <string>

namespace engine {
class Label;
}

namespace velkor {

using namespace engine;

class Notices {
public:
    // Above everything that `parent` holds by now.
    void build(Control& parent);

    // For 2.5 seconds, or until the next one.
    void toast(std::string text);
    // What still is.
    std::string_view shown() const;
    void say_sys(const std::string& text);
    // The same, but what it has just said isn't written into the chat again: an impatient thumb fills none.
    void say_once(const std::string& text);
    // In large letters in the middle of the screen, for a second.
    void banner(std::string text, Color color);
    // So many pixels on the left belong to something that one reads and writes in.
    void keep_right_of(float pixels);
    // The short ones cover neither the tabs of a window nor the title of a dialog, which may reach the upper edge.
    enum class Over { WORLD, WINDOW, DIALOG };
    void lie_over(Over what);
    // So many pixels at the top belong to a question or to dice. 0 without them.
    void keep_below(float pixels);
    // Once a frame.
    void tick(double seconds);

    Event<const std::string&> sys_line;  // for the chat

private:
    void place();
    float scale() const;

    Control* _parent = nullptr;
    Ref<Label> _banner;
    Label* _toast_lbl = nullptr;
    float _left = 0, _top = 0;
    Over _over = Over::WORLD;
    double _seconds_left = 0;
    std::string _said_once;  // without numbers
    double _said_for = 0;
};

}  // namespace velkor
