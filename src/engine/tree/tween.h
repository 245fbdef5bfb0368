// Movement over time, as steps of a flow. It ends with the flow's owner.
//
//     life.start([](Ref<Label> label) -> Task<> {
//         co_await tween(0.25, ease::back_out, [=](float t) { label->set_scale(mix(1.6f, 1, t)); });
//         co_await seconds(0.8);
//         co_await tween(0.5, ease::linear, [=](float t) { label->set_opacity(1 - t); });
//         label->free();
//     }(this));
#pragma once

#include "engine/base/flow.h"

#include <functional>

namespace engine {

namespace ease {

float linear(float t);
float quad_in(float t);
float quad_out(float t);
float quad_in_out(float t);
// Shoots a little past the end and comes back.
float back_out(float t);

}  // namespace ease

// Calls `step` every frame with a value that goes from 0 to 1; the last call always gets the end.
Task<> tween(double length, float (*curve)(float), std::function<void(float)> step);

}  // namespace engine
