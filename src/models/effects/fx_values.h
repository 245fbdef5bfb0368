// Numbers of an effect that change with time: curves and the frames of sheets.
//
//     Kv size(begin, life, def.size);
//     size.step(age, dt);                  // once a frame
//     Seq anim(def.sheet, true);
//     anim.wait(dt);                       // in every frame
//     anim.tick();                         // while it runs
#pragma once

#include "models/effects/file/effect_file.h"

#include <array>

namespace velkor {

// What a curve changes by each second on its three stretches, which take so long.
struct Slopes {
    float first = 0, second = 0, third = 0;
};
Slopes slopes_of(const Curve& curve, float first_time, float second_time, float third_time, bool opacity);

// A curve followed step by step: whoever holds the value within bounds goes on from there.
class Kv {
public:
    float v = 0;

    Kv() = default;
    // `pace` multiplies all changes.
    Kv(float begin, float life, const Curve& curve, float pace, float start) {
        follow(begin, life, curve, false);
        _pace = pace;
        v = _start = start;
    }
    static Kv opacity(float begin, float life, const Curve& curve) {
        Kv value;
        value.follow(begin, life, curve, true);
        value.v = value._start = curve.start;
        return value;
    }

    void step(float age, float dt);
    void reset() { v = _start; }
    void hold(float least, float most) { v = std::clamp(v, least, most); }

private:
    void follow(float begin, float life, const Curve& curve, bool opacity);

    float _begin = 0, _middle1 = 0, _middle2 = 0;  // moments
    Slopes _slopes;
    float _pace = 1, _start = 0;
};

class Seq {
public:
    Seq() = default;
    Seq(const SheetDef& sheet, bool back_and_forth);

    void wait(float dt) { _waited += dt; }
    // Moves on by at most one frame.
    void tick();
    void reset();
    int frame() const { return _frame; }

    // One step of any sheet.
    static void step(int& frame, bool& forward, int frames, bool back_and_forth);

private:
    int _frames = 1, _frame = 0;
    float _frame_time = 0.03f, _waited = 0;
    bool _back_and_forth = false, _forward = false;
};

inline int frames_of(const SheetDef& s) { return std::clamp(s.columns, 1, 64) * std::clamp(s.rows, 1, 64); }
inline float frame_time_of(const SheetDef& s) { return s.frame_time == 0 ? 0.03f : s.frame_time; }

// In the order of a quad's corners: top left, top right, bottom left, bottom right.
using FxCorners = std::array<Vec2, 4>;
constexpr FxCorners OC{{{0, 0}, {1, 0}, {0, 1}, {1, 1}}};
// Where a frame lies on its sheet.
Rect sheet_frame(const SheetDef& sheet, int frame);
FxCorners co(const SheetDef& sheet, int frame);

}  // namespace velkor
