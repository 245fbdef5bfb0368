// The board on which the competition stands that the player is in, see score_board.h.
#include "core/current_world.h"
#include "engine/base/timers.h"
#include "engine/ui/button.h"
#include "engine/ui/rich_label.h"
#include "hud/overlay_of.h"
#include "hud/upper_edge.h"
#include "items/vkh.h"
#include "play/clubs/club.h"
#include "play/events/relayed.h"
#include "play/events/score_board.h"
#include "style/sizes.h"
#include "style/ui_kit.h"

#include <algorithm>

namespace velkor {
namespace {

class ScorePanel {
public:
    explicit ScorePanel(GameHost& game) : _game(game), _scores(Scores::all()) {
        std::ranges::sort(_scores, {}, &Scores::order);
        game.part<Relayed>().changed.connect(_life, [this] { show(); });
        game.now.left.connect(_life, [this] { show(); });
        _life.start(keep_counting());
    }

private:
    Task<> keep_counting() {
        while (true) {
            co_await seconds(1);
            if (_game.now.in_world) {
                show();
            }
        }
    }

    void show() {
        _shown = nullptr;
        std::string text;
        for (const Scores* scores : _scores) {
            // What others do concerns only clubs.
            bool concerns = _game.now.in_world && (scores->order < Scores::ARENA_NEWS || _game.part<Club>().joined());
            if (std::optional<std::string> says = concerns ? scores->write(_game) : std::nullopt) {
                _shown = says->empty() ? nullptr : scores;
                text = *std::move(says);
                break;
            }
        }
        if (_game.phone) {
            // Not for news of what others do: who isn't in a match still looks for his way.
            bool is_in_it = _shown && _shown->order < Scores::ARENA_NEWS;
            int many_lines = _game.phone->is_low() ? 2 : 3;
            _game.phone->quests.make_room(is_in_it && std::ranges::count(text, '\n') >= many_lines);
        }
        if (_shown) {
            write(text);
        } else if (_panel) {
            Vkh::of(*_panel)->want = false;
            Vkh::of(*_panel)->place();
        }
    }

    void write(const std::string& text) {
        if (!_panel && !build()) {
            return;  // there is no HUD yet
        }
        if (_text != text) {
            _text = text;
            _label->set_markup(text);
            _panel->shrink_to_content();
        }
        Vkh& handle = *Vkh::of(*_panel);
        handle.key = "board_" + std::string(_shown->key);
        handle.set_mini(std::string(_shown->pill));
        handle.want = true;
        handle.place();
    }

    bool build() {
        constexpr float LEAST_WIDTH = 250, OPACITY = 0.78f;
        HudOverlay* overlay = overlay_of(_game);
        if (!overlay) {
            return false;
        }
        StyleBox box = UiKit::flat({0.04f, 0.04f, 0.05f, OPACITY}, "#8a6a2a"_color, 1, Sizes::ROUND);
        box.margins = {10, 3, 10, 4};
        auto& panel = overlay->insert(0, make<Button>());  // below announcements
        panel.name = "scores";
        panel.set_look(ButtonLook(box));
        panel.set_least_size({LEAST_WIDTH, 0});
        panel.pressed.connect(panel.life, [this] {
            if (_shown) {
                _shown->tapped(_game);
            }
        });
        _label = &panel.add<RichLabel>("", Sizes::LEAST, Sizes::NOTE);
        _label->set_wrap(false);
        _label->set_line_spacing(-3);
        _label->set_pointer_mode(PointerMode::IGNORE);
        _text.clear();
        _panel = &panel;
        Vkh::attach(panel, "board", "");
        overlay->edge().add(UpperEdge::SCORES, panel, place);
        return true;
    }

    // One of many lines goes as high as it can, so that the fight below it can be seen.
    static Vec2 place(Vec2 screen, Vec2 size) {
        constexpr float DOWN = 78, TOP = 8, FREE = 0.33f;
        return {std::floor((screen.x - size.x) / 2), DOWN + size.y < FREE * screen.y ? DOWN : TOP};
    }

    GameHost& _game;
    std::vector<const Scores*> _scores;
    const Scores* _shown = nullptr;
    std::string _text;
    Ref<Button> _panel;
    RichLabel* _label = nullptr;
    Life _life;
};

const GamePart<ScorePanel> MADE;

}  // namespace

}  // namespace velkor
