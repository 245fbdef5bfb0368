#include "engine/ui/number_box.h"

#include "engine/base/text.h"
#include "engine/ui/button.h"
#include "engine/ui/ui.h"

#include <utility>

namespace engine {
namespace {

constexpr double REST = 0.4, REPEAT = 0.07;  // seconds

// What is being typed may be no number yet, as "1." is: it stays as it is when its box is made anew.
class NumberField final : public TextField {
protected:
    void take_over(Control& old_control) override {
        TextField::take_over(old_control);
        if (const auto& old = static_cast<TextField&>(old_control); Ui::main().focus() == this) {
            set_text(old.text());
            set_caret(old.caret());
        }
    }
};

}  // namespace

NumberBox::NumberBox(const ValueRange& range, double value) : Row(4), _range(range), _value(range.fitted(value)) {
    add_button("−", -1);
    _field = &add<NumberField>();
    _field->set_share(1);
    _field->set_least_size({64, 0});
    _field->set_centred(true);
    _field->set_keyboard(Keyboard::NUMBER);
    _field->set_max_length(16);
    _field->changed.connect([this](const std::string& text) { take(real_number(text, _value)); });
    _field->submitted.connect([this] { show_value(); });
    _field->left.connect([this] { show_value(); });
    add_button("+", 1);
    show_value();
}

void NumberBox::set_value(double value) {
    _value = _range.fitted(value);
    show_value();
}

void NumberBox::show_value() { _field->set_text(number_text(_value)); }

// By the player. What is being typed stays as it is until the field is left.
void NumberBox::take(double value) {
    value = _range.fitted(value);
    if (_value != value) {
        _value = value;
        changed(value);
    }
}

void NumberBox::add_button(const char* text, int direction) {
    auto& button = add<Button>(text);
    button.set_least_size({44, 0});
    button.went_down.connect([this, direction] { _holding.start(keep_stepping(direction)); });
    button.went_up.connect([this] { _holding.cut(); });
    button.pressed.connect([this, direction] {
        if (!std::exchange(_kept_stepping, false)) {
            step(direction);
        }
    });
}

Task<> NumberBox::keep_stepping(int direction) {
    _kept_stepping = false;
    co_await seconds(REST);
    while (true) {
        _kept_stepping = true;
        step(direction);
        co_await seconds(REPEAT);
    }
}

void NumberBox::step(int direction) {
    double value = _range.fitted(_value + direction * _range.step);
    _field->set_text(number_text(value));
    take(value);
}

}  // namespace engine
