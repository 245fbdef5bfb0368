// No press is without a word: where the answer to a command stays away altogether, the player hears of it here. Whoever
// waits for his answer by `ask`, `order` or `spend` tells it himself, and what has no answer is looked after
// (look_after.h).
#include "core/ask.h"
#include "core/game_host.h"
#include "core/notices.h"
#include "engine/base/log.h"
#include "engine/base/patience.h"
#include "engine/base/text.h"
#include "service/net.h"
#include "service/replies.h"
#include "service/sent.h"

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

namespace velkor {
namespace {

struct Answered {
    std::string_view command, by;  // "x43/nick" for one of a family; one of these messages, between blanks
    enum Then {
        TELL,
        // It changes nothing, so it goes out once more first.
        ASK_AGAIN_AND_TELL,
        ASK_AGAIN,  // no answer may mean that there is nothing to tell
    } then = TELL;
};

constexpr Answered ALL[] = {
    // ---- what windows show
    {"rankings", "rankRow", Answered::ASK_AGAIN_AND_TELL},
    {"postGet", "postInfo postData", Answered::ASK_AGAIN_AND_TELL},
    {"postBoxOpen", "postBoxFb", Answered::ASK_AGAIN_AND_TELL},
    {"cstOpen", "cstReset", Answered::ASK_AGAIN_AND_TELL},
    {"x45/rebuyList", "x45/rebuyList", Answered::ASK_AGAIN_AND_TELL},
    {"friendList", "friends", Answered::ASK_AGAIN},
    {"pmInfo", "pmItem pmCloseBrd", Answered::ASK_AGAIN},
    {"storageOpen", "storage", Answered::ASK_AGAIN},
    // ---- friends, party
    {"friendDel", "friendDelFb"},
    {"friendBlock", "friendBlockFb"},
    {"x43/fgNew", "x43/fg"},
    {"x43/fgRen", "x43/fg"},
    {"x43/fgDel", "x43/fgDel"},
    {"x43/fgSet", "x43/fgSet"},
    {"x43/msPos", "x43/msPos"},
    {"x43/gcMsg", "x43/gcMsg x43/gcErr x43/gcQuit"},
    {"x45/partyAuth", "partyMaster partyError"},
    {"x45/junk", "x45/junk partyError"},
    {"partyLeave", "partyDel partyDissolve partyError"},
    {"partyOption", "partyOpt partyError"},
    // ---- clubs
    {"clubLeave", "clubLeaveFb clubDel"},
    {"clubKick", "clubDelFb"},
    {"x43/notice", "x43/noticeFb"},
    {"x43/nick", "x43/nickFb"},
    {"x43/mark", "x43/markFb"},
    {"x43/cd", "x43/cdFb"},
    {"x43/dis", "x43/disFb"},
    {"x43/memberGrade", "x43/memberGrade"},
    {"x43/allyDel", "x43/allyDelFb"},
    {"x43/allySec", "x43/allySecFb"},
    {"x43/allyDis", "x43/allyDisFb"},
    {"x43/sub", "x43/subFb"},
    {"cdCertify", "sys/NET_MSG_GCTRL_CLUB_CD_CERTIFY_FB"},
    // ---- villagers, quests, dungeons
    {"npc", "npcfb"},
    {"npcBasic", "npcBasicFb"},
    {"npcAction", "cureFb regenFb resetFb"},
    {"remodelOpen", "remodelFb"},
    {"questNpc", "questStartFb questProg questStep questComplete questEnd"},
    {"questGiveup", "questDel"},
    {"x44/pveEnter", "sys/NET_MSG_PVE_ENTRANCE_ACK_AC sys/NET_MSG_PVE_ENTRANCE_CONFIRM_ACK_AC"},
    // ---- trade
    {"tradePut", "tradeItem tradeCancel"},
    {"tradeTake", "tradeItemDel tradeCancel"},
    {"tradeMoney", "tradeMoney tradeCancel"},
    {"tradeLock", "tradeLock tradeCancel"},
    {"tradeAgree", "tradeAgree tradeDone tradeCancel"},
    {"tradeCancel", "tradeCancel tradeDone"},
    // ---- the character, its pet and its vehicle
    {"resurrect", "resurrect resFb"},
    {"equip", "myputon"},
    {"unequip", "myputon"},
    {"aqSet", "aqFb"},
    {"petUse", "petMe petFail"},
    {"petUnuse", "petGone"},
    {"petEquip", "petSlot"},
    {"petUnequip", "petSlot"},
    {"vehicle", "vehicleFb"},
    {"x42/boost", "boostFb"},
};

std::string name_of(const Value& command) {
    std::string name(text(command, "c"));
    std::string_view operation = text(command, "op");
    return operation.empty() ? name : format("%s/%s", name, operation);
}

class Unanswered {
public:
    explicit Unanswered(GameHost& game) : _game(game) {
        sent_command().connect(_life, [this](const Value& command) {
            auto known = std::ranges::find(ALL, name_of(command), &Answered::command);
            if (known != std::end(ALL) && !_asks_again) {
                _life.start(wait(keep(command), *known));
            }
        });
    }

private:
    Task<> wait(Value command, Answered answered) {
        NeedsLine line;
        Event<> came;
        Life listening;
        for (const std::string& type : split(answered.by, " ")) {
            Replies::main().heard(type).connect(listening, [&came](const Value&) { came(); });
        }
        if (co_await is_heard(came)) {
            co_return;
        }
        if (answered.then != Answered::TELL) {
            _asks_again = true;
            net().send(command);
            _asks_again = false;
            if (co_await is_heard(came)) {
                co_return;
            }
        }
        log_warn("no answer to " + name_of(command));
        if (answered.then != Answered::ASK_AGAIN) {
            _game.notices.toast(std::string(velkor::ASK_AGAIN));
        }
    }

    // A slow line is no silence.
    static Task<bool> is_heard(Event<>& came) {
        constexpr double PATIENCE = 6;
        double sent = net().now_ms();
        do {
            if (co_await patiently(came, PATIENCE)) {
                co_return true;
            }
        } while (!net().has_heard(sent));
        co_return false;
    }

    GameHost& _game;
    bool _asks_again = false;
    Life _life;
};

const GamePart<Unanswered> MADE;

}  // namespace
}  // namespace velkor
