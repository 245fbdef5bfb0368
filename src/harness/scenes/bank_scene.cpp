#include "app/app.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/net/dispatcher.h"
#include "harness/shot_test.h"
#include "harness/snap.h"
#include "items/item_db.h"
#include "lobby/screens.h"
#include "play/market/bank_window.h"
#include "windows/win_layer.h"

namespace velkor {

// Many entries at once, each in a message of its own, and then one more drawing of the window.
Task<> bank_scene(App& app, std::string entries) {
    constexpr size_t STEP = 37;  // neighbours in the table look too much alike
    constexpr int64_t FIRST_KEY = 100;
    int64_t count = whole_number(entries);
    app.screens.show(Screen::GAME);
    co_await seconds(1);
    auto& bank = app.part<BankWindow>();
    app.winl.open(bank);

    auto milliseconds = [](double from) { return int64_t((real_now() - from) * 1000); };
    const std::vector<Item>& all = item_db().all();
    double began = real_now();
    for (int64_t i = 0; i < count && !all.empty(); ++i) {
        Id item = all[size_t(i) * STEP % all.size()].id;
        app.dispatcher.take({{"t", "bankItem"}, {"fb", 1}, {"key", FIRST_KEY + i}, {"id", item.pair()}});
    }
    int64_t events = milliseconds(began);
    began = real_now();
    co_await seconds(0.4);
    int64_t wait = milliseconds(began);
    began = real_now();
    app.winl.redraw();
    log_info(format("BANKPERF n=%d events_ms=%d wait_ms=%d one_draw_ms=%d bank=%d pg=%d", count, events, wait,
                    milliseconds(began), bank.entries(), bank.page()));
    co_await seconds(0.5);
    co_await snap(app.program, "bankperf");
}

}  // namespace velkor
