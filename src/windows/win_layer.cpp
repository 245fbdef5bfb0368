#include "windows/win_layer.h"

#include "engine/base/text.h"
#include "engine/tree/tree.h"
#include "engine/ui/text_field.h"
#include "engine/ui/ui.h"
#include "hud/phone.h"
#include "ui_toolkit/ui_kit.h"
#include "windows/question.h"
#include "windows/window_frame.h"

namespace velkor {

void WinLayer::build(Control& hud, Phone& phone) {
    _phone = &phone;
    _layer = &hud.add<Control>();
    _layer->name = "windows";
    _layer->set_pointer_mode(PointerMode::IGNORE);
    _layer->set_pivot({0, 0});
    Ui::main().resized.connect(_life, [this](Vec2) {
        fit();
        redraw();
    });
    fit();
}

// Over the whole screen. What it holds keeps clear of a notch, as the HUD does.
void WinLayer::fit() {
    Vec2 screen = Ui::main().root().size();
    _layer->set_scale(_phone->k);
    _layer->set_rect({0, 0, screen.x / _phone->k, screen.y / _phone->k});
}

Rect WinLayer::room() const { return {_phone->position().x / _phone->k, 0, _phone->css.x, _phone->css.y}; }

bool WinLayer::is_open() const { return _cur || _question; }

void WinLayer::close() {
    if (_cur) {
        std::exchange(_cur, nullptr)->closed();
    }
    _layer->free_children();
    _phone->show();
}

// ---- windows

void WinLayer::open(GameWindow& window) {
    end_question();
    _cur = &window;
    _phone->hide();
    show_window();
}

void WinLayer::show_window() {
    if (_frame) {
        _frame->free();
    }
    auto& frame = _layer->insert(0, make<WindowFrame>(_cur->heading()));
    frame.place(room(), _cur->most_width());
    frame.left.connect([this] { close(); });
    _frame = &frame;
    Column& body = frame.body();
    body.name = _cur->name();
    _cur->build(body);
}

void WinLayer::redraw() {
    if (_cur) {
        end_question();
        show_window();
    }
}

void WinLayer::redraw_soon() { ask_for_redraw("", 0); }

void WinLayer::soon(GameWindow& window, double delay) { ask_for_redraw(std::string(window.name()), delay); }

void WinLayer::ask_for_redraw(const std::string& name, double delay) {
    if (!_pending.insert(name).second) {
        return;
    }
    if (delay > 0) {
        _life.start(redraw_later(name, delay));
    } else {
        defer(_life, [this, name] { redraw_now(name); });
    }
}

Task<> WinLayer::redraw_later(std::string name, double delay) {
    co_await seconds(delay);
    redraw_now(name);
}

void WinLayer::redraw_now(const std::string& name) {
    _pending.erase(name);
    if (name.empty()) {
        redraw();
    } else if (_cur && _cur->name() == name) {
        show_window();
    }
}

// ---- questions

void WinLayer::confirm(std::string title, std::vector<Choice> choices) { ask(std::move(title), std::move(choices)); }

void WinLayer::request(std::string title, Choice accept, Choice refuse) {
    std::function<void()> say_no = refuse.act;
    Question& question = ask(std::move(title), {std::move(accept), std::move(refuse)});
    question.life.start(refuse_later(std::move(say_no)));
}

// It waits for as long as the question stands there.
Task<> WinLayer::refuse_later(std::function<void()> refuse) {
    constexpr double PATIENCE = 20;
    co_await seconds(PATIENCE);
    end_question();
    refuse();
}

Question& WinLayer::ask(std::string title, std::vector<Choice> choices) {
    end_question();
    auto& question = _layer->add<Question>(std::move(title), room());
    _question = &question;
    for (Choice& choice : choices) {
        question.add_choice(std::move(choice.label), [this, act = std::move(choice.act)] {
            end_question();
            act();
        });
    }
    question.left.connect([this] { end_question(); });
    return question;
}

void WinLayer::end_question() {
    if (_question) {
        _question->free();
    }
}

void WinLayer::num_ask(std::string title, int64_t most, std::function<void(int64_t)> tell) {
    Column& rows = ask(std::move(title)).rows();
    auto& field = rows.add<TextField>("0");
    // What was typed into the last question is no answer to this one.
    field.name = "number " + std::to_string(field.id());
    field.set_keyboard(Keyboard::NUMBER);
    field.set_font_size(16);
    field.set_least_size({0, Question::BUTTON_HEIGHT});

    auto& shares = rows.add<Row>(6);
    for (auto [text, number] : {std::pair("ทั้งหมด", most), std::pair("ครึ่ง", most / 2)}) {
        auto& button = shares.add(UiKit::btn(format("%s (%s)", text, with_commas(number)), BoxKind::BTN, 12, 40));
        button.set_share(1);
        button.pressed.connect([&field, number] { field.set_text(std::to_string(number)); });
    }
    auto take = [this, &field, tell = std::move(tell)] {
        int64_t number = whole_number(field.text());
        end_question();
        if (number > 0) {
            tell(number);
        }
    };
    field.submitted.connect(take);
    rows.add(UiKit::btn("ตกลง", take, BoxKind::ON, 13, Question::BUTTON_HEIGHT));
    field.grab_focus();
}

}  // namespace velkor
