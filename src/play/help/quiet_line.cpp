// Says so when the server is silent while one plays. It answers a ping every few seconds; without these answers nothing
// that the player wishes will happen either, though he still walks about.
#include "core/current_world.h"
#include "core/game_host.h"
#include "core/notices.h"
#include "engine/base/timers.h"
#include "service/net.h"

#include <utility>

namespace velkor {
namespace {

class QuietLine {
public:
    explicit QuietLine(GameHost& game) : _game(game) { _life.start(listen()); }

private:
    // In steps of its own: a phone that slept for an hour wasn't waiting for an answer.
    Task<> listen() {
        constexpr int TOO_LONG = 8;  // seconds
        int64_t heard = 0;
        for (int silent = 0;; co_await seconds(1)) {
            int64_t before = std::exchange(heard, net().in_msgs);
            silent = heard != before || !_game.now.in_world || !net().is_open() ? 0 : silent + 1;
            if (silent >= TOO_LONG) {
                _game.notices.toast("สัญญาณขาดหาย กำลังรอเซิร์ฟเวอร์ตอบ…");
            }
        }
    }

    GameHost& _game;
    Life _life;
};

const GamePart<QuietLine> QUIET_LINE;

}  // namespace
}  // namespace velkor
