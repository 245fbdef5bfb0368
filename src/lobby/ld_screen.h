// What the player looks at while a map is made ready: its picture, its name, and a word of advice.
//
//     ldscr.begin(tables.map_for(id));
//     ldscr.set_progress(0.45, "หมู่บ้านลมทอง — โหลดมอนสเตอร์…");
//
// It loads nothing itself, and rests while it is hidden.
#pragma once

#include "engine/base/value.h"
#include "engine/ui/control.h"

#include <string>

namespace engine {
class Label;
}  // namespace engine

namespace velkor {

using namespace engine;

class LdArt;
class LdFrame;
class LdWheel;

class LdScreen final : public Control {
public:
    LdScreen();

    // With the record of a map, or null for one that nobody knows.
    void begin(const Value& map);
    // From 0 to 1. A text that begins with the map's name is shown without it.
    void set_progress(double fraction, const std::string& step);

    // What can be seen, for tests; the picture by its path, empty without one.
    std::string_view art() const;
    std::string_view map_title() const;
    std::string_view step() const;
    std::string_view tip() const;

protected:
    void update(double seconds) override;
    void visibility_changed() override;

private:
    void place();

    LdArt* _art;
    LdFrame* _frame;
    Label* _name_label;
    Label* _tip_label;
    Label* _step_label;
    LdWheel* _wheel;

    std::string _map_name;
};

}  // namespace velkor
