// All that opens over the HUD: one window at a time, and above it one question to the player.
//
//     winl.open(menu);                                        // in place of the window that was open
//     winl.soon(bag);                                         // it has changed: built anew at the end of the frame
//     winl.confirm("ทำลายไอเทม?", {{"ยืนยันทิ้ง", [this] { destroy(); }}});
//     if (winl.is_open()) ...                                 // nothing behind it may be touched
#pragma once

#include "engine/base/event.h"
#include "engine/base/ref.h"
#include "windows/game_window.h"
#include "windows/prompts.h"

#include <functional>
#include <set>
#include <string>
#include <vector>

namespace velkor {

using namespace engine;

class Phone;
class Question;
class WindowFrame;

class WinLayer final : public Prompts {
public:
    WinLayer() = default;
    WinLayer(const WinLayer&) = delete;
    WinLayer& operator=(const WinLayer&) = delete;

    // Above everything that `hud` holds by now, in the size of the HUD.
    void build(Control& hud, Phone& phone);

    // A window or a question.
    bool is_open() const;
    // Leaves both.
    void close();

    // ---- windows
    void open(GameWindow& window);
    // Null without one.
    GameWindow* cur() const { return _cur.get(); }
    // Made anew, and the question above it is withdrawn.
    void redraw();
    // The same at the end of the frame. However many ask, it happens once.
    void redraw_soon();
    // At the end of the frame, or later, this window is made anew under its question, if it is still open.
    void soon(GameWindow& window, double delay = 0);

    // ---- questions
    void confirm(std::string title, std::vector<Choice> choices) override;
    void request(std::string title, Choice accept, Choice refuse) override;
    // For those that hold more than buttons: see Question::rows.
    Question& ask(std::string title, std::vector<Choice> choices = {});
    // How many, or how much. Told is any number above 0, also one above `most`.
    void num_ask(std::string title, int64_t most, std::function<void(int64_t)> tell);
    void end_question();

private:
    void fit();
    // What a notch leaves of the screen.
    Rect room() const;
    void show_window();
    // An empty name means whichever window is open.
    void ask_for_redraw(const std::string& name, double delay);
    Task<> redraw_later(std::string name, double delay);
    void redraw_now(const std::string& name);
    Task<> refuse_later(std::function<void()> refuse);

    Phone* _phone = nullptr;
    Control* _layer = nullptr;
    Ref<GameWindow> _cur;
    Ref<WindowFrame> _frame;
    Ref<Question> _question;
    std::set<std::string> _pending;  // names of windows that will be made anew
    Life _life;
};

}  // namespace velkor
