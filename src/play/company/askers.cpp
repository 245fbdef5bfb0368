// What becomes of other players who want to know something of the player. Nobody tells when one of them leaves the
// game, and whoever can't do any more what he asked for hears of it alone.
#include "core/current_world.h"
#include "core/notices.h"
#include "core/players.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "play/company/equipment_view.h"
#include "windows/win_layer.h"

namespace velkor {
namespace {

class Askers {
public:
    explicit Askers(GameHost& game) : _game(game) {
        Requests& requests = game.winl.requests();
        requests.asked.connect(_life, [this](const Asker& asker) {
            if (asker.kind == Asker::PLAYER && asker.has_name()) {
                _life.start(look_after(asker));
            }
        });
        requests.came_to_nothing.connect(_life, [this](const Asker& asker) {
            _game.notices.toast(format("ยังไม่มีคำตอบจาก %s อาจไม่อยู่หรือไม่ว่างแล้ว", asker.called()));
        });
        requests.crowded_out.connect(_life, [this](const Asker& asker, const Asker& by) {
            _game.notices.say_sys(format("ตอบคำขอของ %s ไม่ได้แล้ว เพราะ %s ส่งคำขอมาซ้อน", asker.called(), by.called()));
        });
    }

private:
    // Who stands there hasn't left, and who is on his way to another map isn't in the game for a moment.
    Task<> look_after(Asker asker) {
        constexpr double PAUSE = 2;
        constexpr int SURELY = 4;  // times in a row
        for (int missed = 0; missed < SURELY;) {
            co_await seconds(PAUSE);
            if (!_game.winl.requests().is_asked_by(asker)) {
                co_return;
            }
            bool is_out_of_sight = _game.now.shown() && !_game.players.in_sight(asker.name);
            bool is_missed = is_out_of_sight && co_await _game.part<EquipmentView>().has_left_game(asker.name);
            missed = is_missed ? missed + 1 : 0;
        }
        _game.winl.requests().take_back(asker);
    }

    GameHost& _game;
    Life _life;
};

const GamePart<Askers> MADE;

}  // namespace
}  // namespace velkor
