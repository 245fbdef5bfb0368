// A line of text that the player writes.
//
//     auto& name = form.add<TextField>("พิมพ์ชื่อตัวละคร");
//     name.set_max_length(12);
//     name.changed.connect(life, [this](const std::string& text) { check_name(text); });
//     name.submitted.connect(life, [this] { create(); });                              // Enter
#pragma once

#include "engine/ui/text_input.h"

namespace engine {

class Button;

class TextField : public TextInput {
public:
    explicit TextField(std::string placeholder = {});

    // By Enter, which ends the writing where nobody hears of it.
    Event<> submitted;

    void set_centred(bool centred);
    // A dot for each sign; the text can't be copied.
    void set_masked(bool masked);
    // A little cross that empties the field, as long as there is something in it.
    void add_clear_button();

protected:
    void arrange_inside(Rect room) override;
    void enter_pressed() override { submitted.heard() ? submitted() : release_focus(); }
    void text_changed() override;

private:
    Button* _clear = nullptr;
};

}  // namespace engine
