// All that opens over the HUD: one window at a time, above it dialogs and questions to the player, and above all what
// other players want to know.
//
//     winl.open(menu);                                        // in place of the window that was open
//     winl.open_when_free(locker);                            // the answer to what the player has pressed
//     winl.soon(bag);                                         // the player changed something: built anew at once
//     winl.dialog({.name = "war", .title = "อันดับสงคราม", .build = ...});
//     winl.confirm("ทำลายไอเทม?", {{"ยืนยันทิ้ง", [this] { destroy(); }}});
//     if (winl.is_open()) ...                                 // nothing behind it may be touched
//
// What the server says needs no word: after its messages the open window and its dialogs are built anew by themselves.
//
// Flows ask and go on with the answer. Whoever leaves the question, or opens another window, gives none:
//
//     std::optional<size_t> item = co_await winl.pick("เลือกไอเทมที่จะขาย", rows);
//     std::optional<int64_t> price = co_await winl.number("ราคาต่อชิ้น", {.offers = {500, 1000}});
//     if (co_await winl.sure("ทำลายไอเทมนี้?", "ทำลาย", show_item)) ...
#pragma once

#include "core/prompts.h"
#include "engine/base/event.h"
#include "engine/base/ref.h"
#include "items/item_grid.h"
#include "windows/dialog.h"
#include "windows/game_window.h"
#include "windows/requests.h"

#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace velkor {

using namespace engine;

class Phone;
class WindowFrame;

class WinLayer final : public Prompts {
public:
    WinLayer() = default;
    WinLayer(const WinLayer&) = delete;
    WinLayer& operator=(const WinLayer&) = delete;

    // Above everything that `hud` holds by now, in the size of the HUD.
    void build(Control& root, HudBelow& hud);
    // Others have come above that since: only what others want to know lies above those too.
    void raise_requests();

    // A window, a dialog or a question to the player. What others want to know takes nothing away, and doesn't count.
    bool is_open() const;
    // A dialog, a question, or what others want to know, whatever lies below it.
    bool asks() const;
    // Set by whoever lays something else over the HUD and the windows, where nothing is pressed then.
    std::function<bool()> is_hud_covered = [] { return false; };
    // Where the open window begins, in pixels; 0 without one.
    float left_edge() const;
    // Leaves the window and its dialogs.
    void close();
    // Leaves whatever lies uppermost: the phone's back button. False when nothing is open.
    bool go_back();
    // The line to the game has ended: nobody but the game itself wants an answer any more.
    void leave_world();
    // What is asked about somebody or something there ends. Windows stay open on the way, see `leave`.
    void leave_map();
    // Once a frame: what is written into stays above the keyboard.
    void tick();

    // ---- windows
    void open(GameWindow& window);
    // Whether something may open that no finger opens now: above no dialog, and while nobody types.
    bool has_room() const;
    // As soon as there is room, in place of the window that is open. The newest counts.
    void open_when_free(GameWindow& window);
    // Null without one.
    GameWindow* cur() const { return _cur.get(); }
    void redraw();
    // The same at the end of the frame. However many ask, it happens once.
    void redraw_soon();
    // At the end of the frame, or later, this window is made anew, if it is still open.
    void soon(GameWindow& window, double delay = 0);
    // It is closed, if it is open, and won't come any more, if it still waits. What belongs to a place does so when
    // that is left; all others stay open on the way.
    void leave(GameWindow& window);
    // A message has come, and may have changed whatever shows: the window and its dialogs are made anew in the next
    // frame, but at most twice a second, and never under a finger.
    void follow();

    // ---- dialogs and questions
    static constexpr char QUESTION[] = "question";  // the name of every dialog that only wants an answer
    // Above those that are open already, but for one of the same name, whose place it takes. A question that comes by
    // itself takes the place of none.
    Dialog& dialog(DialogForm form);
    void confirm(std::string title, std::vector<Choice> choices) override;
    void confirm_here(std::string title, std::vector<Choice> choices) override;
    void request(Request request) override;
    void take_back(std::string_view kind) override;
    void take_back(std::string_view kind, const Asker& asker) override;
    // Others and what they want to know.
    Requests& requests() { return _requests; }
    // Where the card of the question that shows ends, in the HUD's units; 0 without one.
    float below_request() const;
    void end_question();
    // Null without one.
    Dialog* top_dialog() const;

    // ---- for flows
    struct PickRow {
        std::string title;
        std::string about;
        ItemCell item = {};  // its picture, with how good and how many
        bool can = true;     // those that can't be picked say why in `about`
    };
    Task<std::optional<size_t>> pick(std::string title, std::vector<PickRow> rows);

    struct NumberForm {
        std::optional<int64_t> most;       // offers all of it, and half
        std::vector<int64_t> offers = {};  // sums to choose from, for what has no most
        std::string about = {};
        int64_t start = 0;
    };
    // Any number above 0, also one above `most`.
    Task<std::optional<int64_t>> number(std::string title, NumberForm form);
    void num_ask(std::string title, int64_t most, std::function<void(int64_t)> tell);

    // For what can't be undone. `show` says what it is about, with its picture.
    Task<bool> sure(std::string title, std::string yes, std::function<void(Column&)> show = {});

private:
    void fit();
    void draw_veil();
    // What a notch and the keyboard leave of the screen.
    Rect room() const;
    void place_dialogs();
    // In the HUD's units. None while nothing lies over that.
    std::optional<float> title_end() const;
    void show_window();
    // An empty name means whichever window is open.
    void ask_for_redraw(const std::string& name, double delay);
    Task<> redraw_later(std::string name, double delay);
    void redraw_now(const std::string& name);
    Task<> catch_up();
    void ask(std::string title, std::vector<Choice> choices, bool is_here);
    void ask_number(std::string title, const NumberForm& form, std::function<void(int64_t)> tell);

    HudBelow* _hud = nullptr;
    Control* _layer = nullptr;  // window and dialogs
    Control* _veil = nullptr;   // over them, while something else lies there
    Control* _above = nullptr;  // questions of others
    Ref<GameWindow> _cur;
    Ref<GameWindow> _next;  // as soon as there is room
    Ref<WindowFrame> _frame;
    std::map<std::string, Vec2> _places;  // how far its lists were scrolled, also those under other tabs
    Requests _requests;
    float _keyboard = 0;
    std::set<std::string> _pending;  // names of windows that will be made anew
    bool _is_behind = false;         // messages have come since `follow` made anything anew
    double _caught_up = -1;          // when that was
    Life _life;
};

}  // namespace velkor
