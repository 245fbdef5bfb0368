// A window hides the chat. What only the chat is told about something that the player has just done in the window, such
// as what was in the box that he opened, shows above it for a moment.
#include "core/game_host.h"
#include "core/notices.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/ui/ui.h"
#include "windows/win_layer.h"

#include <vector>

namespace velkor {
namespace {

class ToldAbove {
public:
    explicit ToldAbove(GameHost& game) : _game(game) {
        Ui::main().hook_pointer(_life, [this](const PointerEvent& event) {
            _pressed = event.left_press() ? now() : _pressed;
            return false;
        });
        game.notices.sys_line.connect(_life, [this](const std::string& line) { take(line); });
    }

private:
    void take(const std::string& line) {
        constexpr double SOON = 1.2;
        bool is_news = line.starts_with('[');  // of activities, parties and so on
        if (is_news || !_game.winl.cur() || now() - _pressed > SOON) {
            return;
        }
        _lines.push_back(line);
        if (_lines.size() == 1) {
            _life.start(show());
        }
    }

    // Together, and after what is being read. Some lines are shown by whoever wrote them.
    Task<> show() {
        constexpr double PATIENCE = 3;
        double end = now() + PATIENCE;
        do {
            co_await next_frame();
            std::erase(_lines, _game.notices.shown());
        } while (!_game.notices.shown().empty() && now() < end);
        std::vector<std::string> lines = std::exchange(_lines, {});
        if (!lines.empty() && _game.winl.cur()) {
            _game.notices.toast(join(lines, " · "));
        }
    }

    GameHost& _game;
    std::vector<std::string> _lines;
    double _pressed = -1e9;
    Life _life;
};

const GamePart<ToldAbove> MADE;

}  // namespace
}  // namespace velkor
