// After its first failure a hand does nothing more, so whoever plays on takes a fresh one for each deed.
//
//     FreshHand hand(app);
//     co_await hand.press(button_named("buy ", POTION.key()));
//     _feats["purchases"] += co_await until([=] { return money() < before; });
#pragma once

#include "app/app.h"
#include "engine/app/app.h"
#include "engine/base/time.h"
#include "engine/ui/hand.h"

#include <string>
#include <string_view>

namespace velkor {

struct FreshHand : Hand {
    explicit FreshHand(App& app) : Hand([&app](InputEvent::What what) { app.program.window().push(std::move(what)); }) {
        patience = 4;
    }
};

// False when it takes too long.
template <class Condition>
Task<bool> until(Condition is_so, double patience = 8) {
    for (double end = now() + patience; !is_so(); co_await next_frame()) {
        if (now() > end) {
            co_return false;
        }
    }
    co_return true;
}

// Of a button that can be pressed, by how its name or text begins and ends; empty without one.
std::string button_named(std::string_view begin, std::string_view end = "");

}  // namespace velkor
