// A text of many lines that the player writes. It wraps at its edge and scrolls when it is higher than the area.
//
//     auto& post = form.add<TextArea>("พิมพ์ข้อความประกาศ…");
//     post.changed.connect(life, [&](const std::string& text) { counter.set_text(format("%d/90", post.length())); });
#pragma once

#include "engine/ui/text_input.h"

namespace engine {

class TextArea : public TextInput {
public:
    explicit TextArea(std::string placeholder = {});

protected:
    void enter_pressed() override { write("\n"); }
    bool key_pressed(const KeyPress& key) override;
};

}  // namespace engine
