#include "harness/start_report.h"

#include "app/app.h"
#include "engine/app/app.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/base/timers.h"
#include "engine/files/tables.h"
#include "launcher/boot.h"
#include "lobby/lobby_ui.h"
#include "lobby/screens.h"
#include "lobby/updates.h"

namespace velkor {

Task<> quit_at_login(App& app) {
    while (!app.screens.lobby || !app.screens.lobby->visible()) {
        co_await next_frame();
    }
    log_info(format("VK_LOGIN code=%s cv=%d live=%d hp00=%s", boot().status, boot().code_cv,
                    app.updates.updater.live.count(),
                    value_text(at(engine::tables().record("data/crowhp.json"), "0,0"))));
    co_await seconds(1.5);
    app.program.quit();
}

}  // namespace velkor
