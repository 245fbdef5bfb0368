// Another player strikes: whoever left the phone alone wants to know, and not to lie dead in the morning.
#include "core/ask.h"
#include "core/bag.h"
#include "core/bag_spot.h"
#include "core/current_world.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "core/prompts.h"
#include "engine/base/patience.h"
#include "engine/base/text.h"
#include "engine/net/dispatcher.h"
#include "items/item_db.h"
#include "play/bot/bot.h"
#include "windows/item_actions.h"
#include "world/actors.h"
#include "world/targeting.h"
#include "world/world.h"

namespace velkor {
namespace {

class BotAlarm {
public:
    explicit BotAlarm(GameHost& game) : _game(game), _bot(game.part<Bot>()) {
        game.dispatcher.watch(_life, "dmg", this, &BotAlarm::take);
    }
    BotAlarm(const BotAlarm&) = delete;
    BotAlarm& operator=(const BotAlarm&) = delete;

private:
    void take(const Value& m) {
        const World* world = _game.now.shown();
        if (!_bot.on() || !world || !_game.own_character.is_me(m, "tcrow", "tid")) {
            return;
        }
        int64_t id = integer(m, "gaea", -1);
        const Actor* attacker = world->actors.pcs.find(id);
        if (!attacker || id == world->targeting.duel_tar || _bot.s.pvp == BotSettings::HUNT_ON) {
            return;
        }
        _bot.toggle_run(false);
        _game.notices.sys_line(format("⚠ ถูก %s โจมตี — หยุดบอท", attacker->known_as(SOMEBODY)));
        _game.notices.toast("⚠ ถูกผู้เล่นโจมตี — หยุดบอทแล้ว");
        if (_bot.s.pvp == BotSettings::GO_TO_TOWN) {
            _life.start(go_to_town());
        }
    }

    Task<> go_to_town() {
        constexpr double PATIENCE = 8;
        for (const Bag::Lying& lying : _game.bag.in_order()) {
            if (item_db().get_def(lying.item.id).type == Item::WAY_HOME) {
                Id ticket = lying.item.id;
                int64_t before = _game.bag.count_of(ticket);
                NeedsLine line;
                use_item(_game, BagSpot(_game.bag, lying.cell));
                co_await patiently_until(_game.bag.changed, PATIENCE,
                                         [=, this] { return _game.bag.count_of(ticket) != before; });
                if (_game.bag.count_of(ticket) < before) {
                    _game.notices.sys_line("ใช้บัตรกลับเมืองแล้ว");
                }
                co_return;
            }
        }
    }

    GameHost& _game;
    Bot& _bot;
    Life _life;
};

const GamePart<BotAlarm> ALARM;

}  // namespace
}  // namespace velkor
