// What is either on or off and changes with a tap: see Switch and CheckBox.
//
//     auto& sound = row.add<Switch>(settings.sound);
//     sound.changed.connect(life, [this](bool on) { settings.sound = on; });
#pragma once

#include "engine/ui/button.h"

namespace engine {

class Toggle : public Button {
public:
    // By the player; a state set by the program is no event.
    Event<bool> changed;

    void set_on(bool on);
    bool on() const { return _on; }

protected:
    Toggle(std::string text, bool on) : Button(std::move(text)), _on(on) {}

    void clicked() override;
    // Thumbs need more room than the eye.
    bool covers(Vec2 point) const override { return Rect{0, 0, size().x, size().y}.grown(8).contains(point); }

private:
    bool _on;
};

}  // namespace engine
