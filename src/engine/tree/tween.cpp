#include "engine/tree/tween.h"

#include "engine/base/time.h"

namespace engine {
namespace ease {

float linear(float t) { return t; }
float quad_in(float t) { return t * t; }
float quad_out(float t) { return 1 - (1 - t) * (1 - t); }
float quad_in_out(float t) { return t < 0.5f ? 2 * t * t : 1 - 2 * (1 - t) * (1 - t); }

float back_out(float t) {
    constexpr float overshoot = 1.70158f;
    float u = t - 1;
    return 1 + u * u * ((overshoot + 1) * u + overshoot);
}

}  // namespace ease

Task<> tween(double length, float (*curve)(float), std::function<void(float)> step) {
    double start = now();
    while (now() - start < length) {
        step(curve(float((now() - start) / length)));
        co_await next_frame();
    }
    step(curve(1));
}

}  // namespace engine
