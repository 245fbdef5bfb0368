// Lets the player choose what stands before his name.
#include "core/sys_info.h"
#include "engine/base/text.h"
#include "play/events/records/grades.h"
#include "play/events/records/titles.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/dialog.h"
#include "windows/list_row.h"
#include "windows/menu_entry.h"

#include <algorithm>
#include <tuple>

namespace velkor {
namespace {

void set_ink(KitButton& button, Color ink) {
    ButtonLook look = button.look();
    for (ButtonLook::State* state : {&look.normal, &look.hover, &look.pressed}) {
        state->text = ink;
    }
    button.set_look(look);
}

class TitleMenu {
public:
    explicit TitleMenu(GameHost& game) : _game(game), _titles(game.part<Titles>()) {
        _titles.changed.connect(_life, [this] { redraw(); });
        game.sys_info.changed.connect(_life, [this](const std::string&) { redraw(); });
    }

    void open() {
        _game.sys_info.ask("act");
        _dialog = &_game.winl.dialog({.name = "titles",
                                      .title = "🎖 เลือกฉายา",
                                      .build = [this](Column& body) { build(body); },
                                      .buttons = {{"ปิด", {}, BoxKind::BTN}},
                                      .width = 420});
    }

private:
    void redraw() {
        if (_dialog) {
            _dialog->soon();
        }
    }

    void build(Column& body) {
        std::vector<Titles::Title> titles = _titles.owned();
        std::ranges::sort(titles, {}, [](const Titles::Title& t) { return std::tuple(t.grade, t.index); });
        add_choice(body, "ไม่มีฉายา", nullptr, !_titles.current());
        for (const Titles::Title& title : titles) {
            add_choice(body, format("「%s」 · %s", Titles::name_of(title.key), grade(title.grade).name), &title,
                       title.chosen);
        }
        if (titles.empty()) {
            add_text(body, "ยังไม่มีฉายา — ทำภารกิจในสมุดความสำเร็จเพื่อรับฉายา", Sizes::SMALL, UiKit::DIM);
        }
    }

    void add_choice(Column& to, const std::string& text, const Titles::Title* title, bool chosen) {
        constexpr float LIGHTER = 0.55f;
        auto& button = to.add(
            UiKit::btn((chosen ? "✓ " : "") + text, chosen ? BoxKind::ON : BoxKind::BTN, Sizes::TEXT, Sizes::BUTTON));
        button.name = title ? "title " + title->key : "no title";
        if (title && !chosen) {
            set_ink(button, grade(title->grade).title_color.lightened(LIGHTER));
        }
        std::optional<Titles::Title> picked = title ? std::optional(*title) : std::nullopt;
        button.pressed.connect([this, picked, chosen] {
            if (!chosen) {
                _titles.choose(picked ? &*picked : nullptr);
            }
        });
    }

    GameHost& _game;
    Titles& _titles;
    Ref<Dialog> _dialog;
    Life _life;
};

const MenuEntry ENTRY{"TITLE", ask_for_title};

}  // namespace

void ask_for_title(GameHost& game) { game.part<TitleMenu>().open(); }

}  // namespace velkor
