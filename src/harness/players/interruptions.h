// A phone that isn't left alone: calls and other apps take the screen away, with its drawing context, and meanwhile the
// line breaks now and then.
//
//     life.start(interrupt(app));                        // for as long as that lives
#pragma once

#include "engine/base/flow.h"

namespace velkor {

using namespace engine;

class App;

Task<> interrupt(App& app);

}  // namespace velkor
