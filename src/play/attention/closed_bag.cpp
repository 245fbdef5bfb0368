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
        game.bag_sort.missed.connect(_life, [this] {
            _game.notices.toast("ใช้กระเป๋าไม่ได้ ยังไม่รู้ว่าของอยู่ช่องไหน");
            ask();
        });
        game.bag_sort.missed_by_bot.connect(_life, [this] { decide_for_him(); });
        game.bag_sort.known.connect(_life, [this] { _game.winl.take_back(QUESTION); });
    }

private:
    void ask() {
        const Asker itself{Asker::GAME, QUESTION};
        _game.winl.request({.question = {QUESTION, itself, std::numeric_limits<double>::infinity()},
                            .title = "กระเป๋ายังใช้ไม่ได้",
                            .accept = {"กลับเข้าเกมใหม่", [this] { _game.bag_sort.come_back(); }},
                            .refuse = {"ไว้ทีหลัง", {}},
                            .about = "เซิร์ฟเวอร์ไม่ตอบ จึงไม่รู้ว่าของอยู่ช่องไหน"});
    }

    void decide_for_him() {
        constexpr double PUT_DOWN = 90;
        bool has_gone = now() - _game.part<Presence>().seen_at() > PUT_DOWN;
        if (const World* world = _game.now.shown(); world && world->host.bot_on() && has_gone) {
            defer(_life, [this] { _game.bag_sort.come_back(); });  // not while it drinks
        }
    }

    GameHost& _game;
    Life _life;
};

const GamePart<ClosedBag> MADE;

}  // namespace
}  // namespace velkor
