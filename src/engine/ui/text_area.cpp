#include "engine/ui/text_area.h"

#include "engine/ui/text_page.h"

namespace engine {

TextArea::TextArea(std::string placeholder) : TextInput(true) {
    set_least_size({120, 90});
    set_placeholder(std::move(placeholder));
}

bool TextArea::key_pressed(const KeyPress& key) {
    if (key.key != Key::UP && key.key != Key::DOWN) {
        return TextInput::key_pressed(key);
    }
    move_caret(key.key == Key::UP ? page().place_above() : page().place_below(), key.shift);
    return true;
}

}  // namespace engine
