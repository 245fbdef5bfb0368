// A number that the player steps up and down, or types.
//
//     auto& rate = row.add<NumberBox>(ValueRange{1, 10, 0.1}, 1.5);
//     rate.changed.connect(life, [this](double value) { set_rate(value); });
#pragma once

#include "engine/ui/text_field.h"
#include "engine/ui/value_range.h"

namespace engine {

class NumberBox : public Row {
public:
    explicit NumberBox(const ValueRange& range = {0, 100, 1}, double value = 0);

    // By the player; a value set by the program is no event.
    Event<double> changed;

    void set_value(double value);
    double value() const { return _value; }
    const ValueRange& range() const { return _range; }

private:
    void add_button(const char* text, int direction);
    Task<> keep_stepping(int direction);
    void step(int direction);
    void take(double value);
    void show_value();

    ValueRange _range;
    double _value;
    TextField* _field = nullptr;
    Life _holding;
    bool _kept_stepping = false;  // so that lifting the finger is no further step
};

}  // namespace engine
