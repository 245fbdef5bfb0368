#include "engine/base/text.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/rich_label.h"
#include "engine/ui/scroll.h"
#include "engine/ui/ui.h"
#include "harness/snap.h"
#include "hud/hud_part.h"
#include "hud/name_plates.h"

#include <algorithm>

namespace velkor {
namespace {

// A control that others stand in.
struct Box {
    std::string label;
    Rect rect;
    bool clips;  // what is cut off there was meant to be, unless it can be read
};
using Boxes = std::vector<Box>;

bool reaches_out(const Rect& rect, const Rect& of, float by) {
    return rect.x < of.x - by || rect.y < of.y - by || rect.right() > of.right() + by ||
           rect.bottom() > of.bottom() + by;
}

// What a control covers on the screen; of a label only its letters.
Rect seen_rect(Control& control) {
    auto* label = dynamic_cast<Label*>(&control);
    if (!label || label->text().empty()) {
        return control.screen_rect();
    }
    const TextLayout& text = label->layout();
    float left = control.size().x, right = 0;
    for (const TextLine& line : text.lines()) {
        left = std::min(left, line.x);
        right = std::max(right, line.x + line.width);
    }
    return around(control.to_screen(), {left, label->text_top(), right - left, text.size().y});
}

// Parts of the HUD say what they take of it: a button may stand above its row.
Rect room_in(Control& control, const Rect& seen) {
    auto* part = dynamic_cast<HudPart*>(&control);
    auto* hud = part ? dynamic_cast<Control*>(part->parent()) : nullptr;
    return hud ? around(hud->to_screen(), part->area()) : seen;
}

// Names go off the screen together with those who bear them.
bool looks_after_itself(const Node& node) {
    return dynamic_cast<const ScrollArea*>(&node) || dynamic_cast<const RichLabel*>(&node) ||
           dynamic_cast<const NamePlates*>(&node);
}

class Audit {
public:
    explicit Audit(Rect screen) : _screen(screen) {}

    void walk(Node& node, const Boxes& boxes) {
        if (!node.visible() || looks_after_itself(node)) {
            return;
        }
        auto* control = node.kind() == Node::Kind::CONTROL ? static_cast<Control*>(&node) : nullptr;
        if (control && control != &Ui::main().root()) {
            judge(*control, boxes);
        } else {
            walk_children(node, boxes);
        }
    }

    List found;

private:
    void walk_children(Node& node, const Boxes& boxes) {
        for (Node* child : node.children()) {
            walk(*child, boxes);
        }
    }

    void judge(Control& control, const Boxes& boxes) {
        Rect rect = seen_rect(control);
        if (rect.w <= 1 || rect.h <= 1 || control.tint().a <= 0.05f) {
            walk_children(control, boxes);
            return;
        }
        if (std::string why = problem(control, rect, boxes); !why.empty()) {
            add(why, control, rect);
            return;
        }
        Boxes inner = boxes;
        if (std::optional<Box> box = as_box(control, room_in(control, rect))) {
            inner.push_back(*box);
        }
        walk_children(control, inner);
    }

    std::string problem(const Control& control, const Rect& rect, const Boxes& boxes) const {
        if (reaches_out(rect, _screen, 2)) {
            return "screen";
        }
        bool can_be_read = !control.shown_text().empty() || dynamic_cast<const Button*>(&control);
        for (const Box& box : boxes) {
            if ((can_be_read || !box.clips) && reaches_out(rect, box.rect, 3)) {
                return "box:" + box.label;
            }
        }
        return "";
    }

    std::optional<Box> as_box(const Control& control, const Rect& rect) const {
        if (control.children().empty()) {
            return std::nullopt;
        }
        std::string label = text_cut(control.name.empty() ? control.class_name() : control.name, 20);
        if (control.clips()) {
            return Box{label + "(clip)", rect, true};
        }
        bool plain = !dynamic_cast<const Container*>(&control) && rect.w < _screen.w - 4 && rect.h > 8;
        return plain ? std::optional(Box{label, rect, false}) : std::nullopt;
    }

    void add(const std::string& why, const Control& control, const Rect& rect) {
        std::string text = replaced(text_cut(control.shown_text(), 24), "\n", " ");
        List edges{int(rect.x), int(rect.y), int(rect.right()), int(rect.bottom())};
        found.push_back(List{why, control.class_name(), text_cut(control.name, 24), text, std::move(edges)});
    }

    Rect _screen;
};

}  // namespace

List ui_audit() {
    Control& root = Ui::main().root();
    Audit audit({0, 0, root.size().x, root.size().y});
    audit.walk(root, {});
    return std::move(audit.found);
}

}  // namespace velkor
