// A box in the middle of the screen for one matter: a title and a head that stay, a body that scrolls, and a foot and a
// row of buttons that stay. Dialogs lie above each other and above the open window; whoever leaves one is back in the
// one below.
//
//     Ref<Dialog> _dialog;
//     _dialog = &winl.dialog({
//         .name = "war",
//         .title = "อันดับสงคราม",
//         .build = [this](Column& body) { add_rows(body); },
//         .buttons = {{"รีเฟรช", [this] { ask(); return true; }}, {"ปิด", {}, BoxKind::BTN}},
//     });
//     if (_dialog) _dialog->soon();                        // what it shows has changed
//
// The functions that it is made of must not outlive what they capture: dialogs of something that may go earlier than
// the game are closed by it. What the player types or draws survives a rebuild if its control has a name.
#pragma once

#include "engine/ui/containers.h"
#include "engine/ui/scroll.h"
#include "style/pc_box.h"

#include <functional>
#include <optional>
#include <string>
#include <type_traits>
#include <vector>

namespace velkor {

// What a button of a dialog does. The dialog closes afterwards, unless the function returns true.
class DialogAct {
public:
    DialogAct() = default;
    template <class F>
        requires(!std::same_as<std::decay_t<F>, DialogAct>)
    DialogAct(F act) {  // NOLINT: lambdas turn into it by themselves
        using Result = std::invoke_result_t<F&>;
        static_assert(std::is_void_v<Result> || std::same_as<Result, bool>, "start a flow on the life of its owner");
        if constexpr (std::is_void_v<Result>) {
            _act = [act = std::move(act)]() mutable {
                act();
                return false;
            };
        } else {
            _act = std::move(act);
        }
    }
    // Whether the dialog stays.
    bool operator()() const { return _act && _act(); }

private:
    std::function<bool()> _act;
};

struct DialogButton {
    std::string label;
    DialogAct act;
    BoxKind kind = BoxKind::MAIN;
};

struct DialogForm {
    std::string name;  // one of a name is open at a time; a new one takes its place
    std::string title;
    std::function<void(Column&)> build;      // the body
    std::function<void(Column&)> head = {};  // tabs, points that are left, a search field
    std::function<void(Column&)> foot = {};  // how many, a sum, buttons that can't always be pressed
    std::vector<DialogButton> buttons = {};
    std::string way_out = "ยกเลิก";  // the first button; none when it is empty, or when there is a "ปิด"
    float width = 520;
    std::optional<Color> title_color = {};  // gold
    float steady = 0;                       // the least height of the body, room permitting: tabs stay under the finger
    bool newest_last = false;               // stays at the end of the body, as a chat does
    bool tap_beside_leaves = false;
    bool is_here = false;  // about somebody or something on this map: it closes when that is left
};

class Dialog final : public Control {
public:
    static constexpr float BUTTON_HEIGHT = 42;

    // It keeps within that part of the screen.
    Dialog(DialogForm form, Rect room);
    void place(Rect room);

    // Made anew from the same functions: at once, or at the end of the frame, however many ask.
    void rebuild();
    void soon();
    void set_title(std::string title);
    // What is written in the title, in pixels.
    Rect title_rect() const;
    bool is_here() const { return _form.is_here; }
    void close() { free(); }

    // As by one of its buttons, and by its way out.
    void press(const DialogAct& act);
    void leave();
    Event<> left;

private:
    void fill();
    void add_buttons(Column& column);

    DialogForm _form;
    Rect _room;
    PcBox* _panel;
    Control* _centre;
    Control* _title;
    Column *_head, *_body, *_foot;
    ScrollArea* _list;
    bool _pending = false;
};

}  // namespace velkor
