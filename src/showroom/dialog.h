// A question in front of everything else: a title, a body that scrolls once it is too high, and a row of buttons.
//
//     layer.add<Dialog>("ขายไอเทม", [&](Column& body) { body.add<Label>("ราคา 1,250"); },
//                       std::vector<DialogAction>{{"ยกเลิก"}, {"ขาย", [&] { return sell(); }}});
#pragma once

#include "engine/ui/containers.h"

#include <functional>
#include <string>
#include <vector>

namespace engine {
class ScrollArea;
}

namespace showroom {

struct DialogAction {
    std::string text;
    std::function<bool()> run;  // gives true when the dialog shall stay open
};

class Dialog : public engine::Control {
public:
    using Build = std::function<void(engine::Column& body)>;
    Dialog(std::string title, Build build, std::vector<DialogAction> actions);

    // When what it shows is another now.
    void rebuild();

private:
    void fit();
    void add_button(engine::Row& buttons, DialogAction action);

    Build _build;
    engine::Panel* _panel;
    engine::ScrollArea* _scroll;
    engine::Column* _body;
};

}  // namespace showroom
