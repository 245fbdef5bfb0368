#include "app/app.h"
#include "core/tables.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "harness/shot_test.h"
#include "harness/snap.h"
#include "lobby/ld_screen.h"
#include "lobby/screens.h"

#include <algorithm>

namespace velkor {
namespace {

const Value& map_named(const Tables& tables, std::string_view id) {
    static const Value NONE;
    auto found = std::ranges::find_if(tables.maps(), [id](const Value& map) { return text(map, "id") == id; });
    return found == tables.maps().end() ? NONE : *found;
}

Task<> show_map(App& app, std::string id) {
    const Value& map = map_named(app.tables, id);
    LdScreen& screen = *app.screens.ldscr;
    app.screens.show(Screen::LOADING);
    screen.begin(map);
    std::string step = std::string(text(map, "name")) + " — ดาวน์โหลดแผนที่ครั้งแรก 12.4 / 30.1 MB";
    for (int i = 1; i <= 30; ++i) {
        co_await next_frame();
        screen.set_progress(0.45 * i / 30, step);
    }
    log_info(format("LDSHOT %s img=%s name=%s step=%s tip=%s", id, screen.art().empty() ? "none" : screen.art(),
                    screen.map_title(), screen.step(), screen.tip()));
    co_await snap(app.program, "ld_" + id, 36);
}

}  // namespace

Task<> loading_scene(App& app, std::string maps) {
    for (const std::string& id : split_filled(maps, ",")) {
        co_await show_map(app, id);
    }
    app.screens.show(Screen::GAME);
    LdScreen& screen = *app.screens.ldscr;
    log_info(format("LDSHOT hidden art=%s proc=%s", screen.art(), screen.updating()));
}

}  // namespace velkor
