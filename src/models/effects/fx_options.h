// What a caller says about an effect that it starts. Places and angles are fixed, or functions that are asked again in
// every frame:
//
//     fx.play("asn0004.egp", {.pos = g2w(hand), .target = [wolf] { return wolf ? std::optional(g2w(wolf->chest()))
//                                                                              : std::nullopt; }});
#pragma once

#include "engine/base/math.h"

#include <concepts>
#include <functional>
#include <optional>

namespace velkor {

using namespace engine;

// A value, a function that gives one or none, or nothing.
template <class T>
class FxAsked {
public:
    FxAsked() = default;
    FxAsked(T value) : _value(value) {}
    template <std::invocable F>
    FxAsked(F ask) : _ask(std::move(ask)) {}

    std::optional<T> operator()() const { return _ask ? _ask() : _value; }
    bool given() const { return _ask || _value; }
    // May be another one in the next frame.
    bool changes() const { return bool(_ask); }

private:
    std::optional<T> _value;
    std::function<std::optional<T>()> _ask;
};

// All places are in effect space (fx_space.h).
struct FxOptions {
    FxAsked<Vec3> pos;     // once a function gives none, the effect ends
    FxAsked<float> yaw;    // half a turn is added
    FxAsked<float> rot_y;  // used as it is; then `yaw` isn't asked
    float scale = 1;
    FxAsked<Vec3> target;     // where it travels to, or aims at
    FxAsked<Vec3> target_id;  // a place that it follows
    bool loop = false;
    std::function<void()> on_arrive;
};

}  // namespace velkor
