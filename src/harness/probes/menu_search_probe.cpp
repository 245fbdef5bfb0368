// What the menu finds, and what it remembers of what was used last.
#include "app/app.h"
#include "core/settings.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/text_field.h"
#include "harness/scenes/map_scene.h"
#include "harness/snap.h"
#include "lobby/screens.h"
#include "play/menu/menu_window.h"
#include "windows/win_layer.h"

#include <algorithm>

namespace velkor {
namespace {

template <class T>
std::vector<T*> all_in_windows(App& app) {
    return app.screens.hud->child("windows")->all<T>();
}

int labels_with(App& app, std::string_view beginning) {
    return int(std::ranges::count_if(all_in_windows<Label>(app),
                                     [&](const Label* label) { return label->text().starts_with(beginning); }));
}

// What stands on the tiles.
List captions(App& app) {
    constexpr float SIZE = 12;
    List found;
    for (const Button* button : all_in_windows<Button>(app)) {
        std::vector<Label*> labels = button->all<Label>();
        auto caption = std::ranges::find(labels, SIZE, [](const Label* label) { return label->style().size; });
        if (caption != labels.end()) {
            found.emplace_back((*caption)->text());
        }
    }
    return found;
}

Task<> search(App& app, std::string wanted) {
    TextField& field = *all_in_windows<TextField>(app).front();
    field.set_text(wanted);
    field.changed(wanted);
    co_await frames(3);
}

}  // namespace

Task<> menu_search_probe(App& app) {
    Record before = app.settings.stg;
    remove(app.settings.stg, "menu_recent");
    auto& menu = app.part<MenuWindow>();
    app.winl.open(menu);
    co_await frames(3);
    size_t all = all_in_windows<Button>(app).size();
    co_await search(app, "บอท");
    log_info(format("MENUSRCH all buttons=%d 'บอท' ->%s", all, Value(captions(app))));
    co_await snap(app.program, "menu_srch");
    co_await search(app, "zzzz");
    log_info(format("MENUSRCH none -> %d", labels_with(app, "ไม่พบเมนู")));
    co_await search(app, "");

    menu.remember("SETTINGS");
    menu.remember("BOT");
    app.winl.close();
    app.winl.open(menu);
    co_await frames(3);
    log_info(format("MENUSRCH recent=%s header=%d", at(app.settings.stg, "menu_recent"), labels_with(app, "ใช้ล่าสุด")));
    co_await snap(app.program, "menu_recent");
    app.winl.close();
    app.settings.stg = std::move(before);
    app.settings.cfg_save();
}

}  // namespace velkor
