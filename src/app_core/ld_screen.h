// What the player looks at while a map is made ready: its picture, its name, and a word of advice.
//
//     ldscr.begin(tables.map_for(id));
//     ldscr.set_progress(0.45, "หมู่บ้านลมทอง — โหลดมอนสเตอร์");
//
// It loads nothing itself, and does nothing while it is hidden.
#pragma once

#include "engine/base/value.h"
#include "engine/ui/control.h"

#include <string>

namespace engine {
class ColorBox;
class Label;
class PictureBox;
}  // namespace engine

namespace velkor {

using namespace engine;

class LdScreen : public Control {
public:
    LdScreen();

    // With the record of a map, or null for one that nobody knows.
    void begin(const Value& map);
    // From 0 to 1. A text that begins with the map's name is shown without it.
    void set_progress(double fraction, std::string step);
};

}  // namespace velkor
