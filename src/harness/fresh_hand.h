// After its first failure a hand does nothing more, so whoever plays on takes a fresh one for each deed.
#pragma once

#include "app_core/app.h"
#include "engine/app/app.h"
#include "engine/ui/hand.h"

namespace velkor {

struct FreshHand : Hand {
    explicit FreshHand(App& app) : Hand([&app](InputEvent::What what) { app.program.window().push(std::move(what)); }) {
        patience = 4;
    }
};

}  // namespace velkor
