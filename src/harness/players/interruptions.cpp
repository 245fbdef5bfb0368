#include "harness/players/interruptions.h"

#include "app/app.h"
#include "engine/app/app.h"
#include "engine/base/random.h"
#include "engine/net/http_request.h"
#include "service/net.h"
#include "service/service.h"

namespace velkor {

Task<> interrupt(App& app) {
    constexpr double SOONEST = 60, LATEST = 300, SHORTEST = 2, LONGEST = 120;
    Window& window = app.program.window();
    while (true) {
        co_await seconds(random_real(SOONEST, LATEST));
        window.push(Signal::BACKGROUND);
        window.push(Signal::LOW_MEMORY);
        co_await seconds(random_real(SHORTEST, LONGEST));
        if (random_integer(0, 1) == 1) {
            HttpRequest request;
            co_await request.get(game_address("/practice/close?code=1011&who=" + net().user));
            co_await seconds(random_real(0, LONGEST));
        }
        window.lose_context();
        window.push(Signal::FOREGROUND);
    }
}

}  // namespace velkor
