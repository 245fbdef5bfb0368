#include "harness/fresh_hand.h"

#include "engine/ui/ui.h"
#include "style/ui_kit.h"

namespace velkor {

std::string button_named(std::string_view begin, std::string_view end) {
    for (const KitButton* button : Ui::main().root().all<KitButton>()) {
        std::string called = button->name.empty() ? std::string(button->shown_text()) : button->name;
        bool fits = called.starts_with(begin) && called.ends_with(end);
        if (fits && !button->disabled() && button->visible_in_tree()) {
            return called;
        }
    }
    return "";
}

}  // namespace velkor
