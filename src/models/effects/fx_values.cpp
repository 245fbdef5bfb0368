/*
 * Works out how the numbers of an effect change with time. A curve becomes three constant slopes
 * when it is set, and each step adds the slope of the stretch in which the age lies. Sheets count
 * frames in the same step-by-step way, and a frame number becomes a rectangle in texture
 * coordinates.
 */
#include "models/effects/fx_values.h"

namespace velkor {

Slopes slopes_of(const Curve& c, float first_time, float second_time, float third_time, bool opacity) {
    auto slope = [](float way, float time) { return way / std::max(0.0001f, time); };
    Slopes slopes{};
    // A first stretch without length keeps slope 0; divided by the least time its jump would
    // become a huge slope. The same goes for the other two.
    if (c.at1 != 0) {
        slopes.first = slope(c.middle1 - c.start, first_time);
    }
    if (c.at2 != c.at1) {
        slopes.second = slope(c.middle2 - c.middle1, second_time);
    }
    bool flat = opacity && c.end == c.middle2;
    if (c.at2 != 100 && !flat) {
        // Opacity aims 0.1 below its end: from 1 to 0 in half a second the slope is -2.2, not -2.
        slopes.third = slope(c.end - c.middle2 - (opacity ? 0.1f : 0), third_time);
    }
    return slopes;
}

void Kv::follow(float begin, float life, const Curve& curve, bool opacity) {
    life = std::max(0.0001f, life);
    _begin = begin;
    _middle1 = begin + life * curve.at1 / 100;
    _middle2 = begin + life * curve.at2 / 100;
    _slopes = slopes_of(curve, _middle1 - begin, _middle2 - _middle1, begin + life - _middle2, opacity);
}

void Kv::step(float age, float dt) {
    // Expects an age from `_begin` on; an earlier one would take the third slope.
    bool first = age >= _begin && age < _middle1, second = age >= _middle1 && age < _middle2;
    v += (first ? _slopes.first : second ? _slopes.second : _slopes.third) * dt * _pace;
}

Seq::Seq(const SheetDef& sheet, bool back_and_forth)
    : _frames(frames_of(sheet)), _frame_time(frame_time_of(sheet)), _back_and_forth(back_and_forth) {}

void Seq::reset() {
    _frame = 0;
    _forward = false;
    _waited = 0;
}

void Seq::tick() {
    if (_waited > _frame_time) {
        _waited = 0;
        step(_frame, _forward, _frames, _back_and_forth);
    }
}

void Seq::step(int& frame, bool& forward, int frames, bool back_and_forth) {
    if (!back_and_forth) {
        frame = frame + 1 < frames ? frame + 1 : 0;
        return;
    }
    // From a reset with three frames this gives 0, 1, 2, 1, 0, 1: the first step falls to -1 and
    // is turned round to 1. The clamp below holds a sheet of one frame at 0.
    frame += forward ? 1 : -1;
    if (frame >= frames) {
        forward = false;
        frame -= 2;
    } else if (frame < 0) {
        forward = true;
        frame += 2;
    }
    frame = std::clamp(frame, 0, frames - 1);
}

Rect sheet_frame(const SheetDef& sheet, int frame) {
    int columns = std::clamp(sheet.columns, 1, 64), rows = std::clamp(sheet.rows, 1, 64);
    // On 4 columns and 2 rows, frame 5 is column 1 of row 1, at 0.25, 0.5.
    int column = frame % columns, row = frame / columns;
    float width = 1 / float(columns), height = 1 / float(rows);
    return {float(column) * width, float(row) * height, width, height};
}

FxCorners co(const SheetDef& sheet, int frame) {
    Rect r = sheet_frame(sheet, frame);
    return {{{r.x, r.y}, {r.right(), r.y}, {r.x, r.bottom()}, {r.right(), r.bottom()}}};
}

}  // namespace velkor
