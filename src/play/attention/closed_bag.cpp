// Nobody knows where things lie in the bag, see BagSort: it stays closed until the player wants to come back on a new
// line. He may be in a fight, or on a channel that is full by now, so he says when. What he wants to use meanwhile asks
// him again. Only a bot whose player has gone decides for him: it can't live without its potions.
#include "core/bag_sort.h"
#include "core/current_world.h"
#include "core/game_host.h"
#include "core/notices.h"
#include "engine/base/time.h"
#include "engine/tree/tree.h"
#include "play/attention/presence.h"
#include "windows/win_layer.h"
#include "world/world.h"

#include <limits>

namespace velkor {
namespace {

constexpr char QUESTION[] = "bag";

class ClosedBag {
public:
    explicit ClosedBag(GameHost& game) : _game(game) {
        game.bag_sort.lost.connect(_life, [this] { ask(); });
        game.bag_sort.missed.connect(_life, [this] { miss(); });
        game.bag_sort.known.connect(_life, [this] { _game.winl.take_back(QUESTION); });
    }

private:
    void ask() {
        const Asker itself{Asker::GAME, QUESTION};
        if (_game.winl.requests().is_asked_by(itself)) {
            return;
        }
        _game.winl.request({.question = {QUESTION, itself, std::numeric_limits<double>::infinity()},
                            .title = "กระเป๋ายังใช้ไม่ได้",
                            .accept = {"กลับเข้าเกมใหม่", [this] { _game.bag_sort.come_back(); }},
                            .refuse = {"ไว้ทีหลัง", {}},
                            .about = "เซิร์ฟเวอร์ไม่ตอบ จึงไม่รู้ว่าของอยู่ช่องไหน"});
    }

    void miss() {
        constexpr double JUST_NOW = 1, PUT_DOWN = 90;
        double untouched = now() - _game.part<Presence>().seen_at();
        if (untouched < JUST_NOW) {
            _game.notices.toast("ใช้กระเป๋าไม่ได้ ยังไม่รู้ว่าของอยู่ช่องไหน");
            ask();
        } else if (const World* world = _game.now.shown(); world && world->host.bot_on() && untouched > PUT_DOWN) {
            defer(_life, [this] { _game.bag_sort.come_back(); });  // not while it drinks
        }
    }

    GameHost& _game;
    Life _life;
};

const GamePart<ClosedBag> MADE;

}  // namespace
}  // namespace velkor
