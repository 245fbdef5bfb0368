// The competitions' window: a tab for each.
#include "play/events/comp_tab.h"
#include "play/events/event_window.h"
#include "windows/form.h"
#include "windows/menu_entry.h"

#include <algorithm>

namespace velkor {
namespace {

class CompetitionsWindow final : public EventWindow {
public:
    explicit CompetitionsWindow(GameHost& g) : EventWindow(g, TICKS), _tabs(CompTab::all()) {
        std::ranges::sort(_tabs, {}, &CompTab::order);
    }

    std::string_view name() const override { return "comp"; }
    Heading heading() const override { return {"⚔ กิจกรรมแข่งขัน"}; }
    void opened() override {
        EventWindow::opened();
        for (const CompTab* tab : _tabs) {
            tab->ask(game);
        }
    }

    void choose(std::string_view key) {
        auto found = std::ranges::find(_tabs, key, &CompTab::key);
        _current = found == _tabs.end() ? _current : size_t(found - _tabs.begin());
    }

private:
    void build_event(Column& body) override {
        std::vector<FormTab> tabs;
        tabs.reserve(_tabs.size());
        for (const CompTab* one : _tabs) {
            tabs.push_back({std::string(one->key), one->title});
        }
        add_tabs(body, tabs, _tabs[_current]->key, [this](const std::string& key) {
            choose(key);
            _tabs[_current]->ask(game);
            game.winl.redraw();
        });
        const CompTab& tab = *_tabs[_current];
        tab.build(game, add_scroll_body(body));
        if (tab.foot) {
            tab.foot(game, body);
        }
    }

    std::vector<const CompTab*> _tabs;
    size_t _current = 0;  // also for the next time
};

const WindowEntry<CompetitionsWindow> COMPETITIONS{"COMP"};

}  // namespace

void open_competitions(GameHost& game, std::string_view tab) {
    auto& window = game.part<CompetitionsWindow>();
    window.choose(tab);
    game.winl.open(window);
}

}  // namespace velkor
