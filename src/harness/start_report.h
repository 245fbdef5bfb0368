// With `VK_QUIT_LOGIN=1` the program ends as soon as the sign-in page shows, after one line about what it runs with:
//
//     VK_LOGIN code=pack cv=2001 live=3 hp00=120
#pragma once

#include "engine/base/flow.h"

namespace velkor {

class App;

engine::Task<> quit_at_login(App& app);

}  // namespace velkor
