#include "windows/used_up.h"

#include "core/ask.h"
#include "core/bag.h"
#include "core/notices.h"
#include "engine/base/patience.h"
#include "engine/base/text.h"
#include "items/item_db.h"
#include "service/net.h"
#include "windows/game_deed.h"
#include "windows/kept_cell.h"
#include "windows/paying.h"

#include <algorithm>
#include <memory>
#include <utility>
#include <vector>

namespace velkor {
namespace {

constexpr double PATIENCE = 8;

// What was sent for a thing.
struct Spent {
    BagSpot thing;
    int64_t left = 0;  // as the bag showed it last
    double sent = awake_time();
    int64_t heard = net().in_msgs;  // by then
    bool has_answer = false;        // of its own
    bool is_over = false;

    // That touches nothing in the bag, so all that shows it is that the server speaks of other things.
    bool is_refused() const {
        constexpr double TO_ANSWER = 1.5;
        bool is_line_silent = net().in_msgs == heard;
        return !is_over && !has_answer && !is_line_silent && awake_time() > sent + TO_ANSWER + net().rtt_ms / 1000;
    }
    bool waits() const { return !is_over && !is_refused() && awake_time() < sent + PATIENCE; }
};

int64_t count(const Bag& bag, const BagSpot& thing) {
    std::optional<BagCell> cell = thing.cell();
    return cell ? std::max<int64_t>(1, bag.item(*cell).n) : 0;
}

class Spending {
public:
    explicit Spending(GameHost& game) : _game(game) {
        game.bag.changed.connect(_life, [this] { look_into_bag(); });
        net().ended.connect(_life, [this] { _all.clear(); });
    }

    // Null when nothing may go out for it now.
    std::shared_ptr<Spent> begin(const BagSpot& thing, const Value& command) {
        if (!may_move(_game, thing)) {
            return nullptr;
        }
        std::erase_if(_all, [](const auto& one) { return !one->waits(); });
        if (!thing) {
            return nullptr;
        }
        if (waits(thing)) {
            say_still_waiting(_game);
            return nullptr;
        }
        if (net().holds_back && net().holds_back(command)) {
            return nullptr;
        }
        return _all.emplace_back(std::make_shared<Spent>(Spent{.thing = thing, .left = count(_game.bag, thing)}));
    }
    bool waits(const BagSpot& thing) const {
        return std::ranges::any_of(
            _all, [cell = thing.cell()](const auto& one) { return one->waits() && one->thing.cell() == cell; });
    }

private:
    // More of them may fall onto the pile meanwhile.
    void look_into_bag() {
        for (const auto& one : _all) {
            int64_t before = std::exchange(one->left, count(_game.bag, one->thing));
            one->is_over = one->is_over || one->left < before;
        }
    }

    GameHost& _game;
    std::vector<std::shared_ptr<Spent>> _all;
    Life _life;
};

Task<std::optional<Value>> hear(GameHost& game, std::shared_ptr<Spent> spent, Value command, std::string type) {
    spent->has_answer = true;
    std::optional<Value> answer = co_await ask(std::move(command), std::move(type), "", PATIENCE);
    if (answer) {
        spent->is_over = true;
    } else if (!spent->is_over) {
        say_no_answer(game);
    }
    co_return answer;
}

Task<> only_hear(GameHost& game, std::shared_ptr<Spent> spent, Value command, std::string type) {
    co_await hear(game, std::move(spent), std::move(command), std::move(type));
}

Task<> watch_bag(GameHost& game, std::shared_ptr<Spent> spent, Tell tell) {
    constexpr double PAUSE = 0.5;
    NeedsLine line;
    while (spent->waits()) {
        co_await within(game.bag.changed, PAUSE);
    }
    std::string_view name = item_db().name_of(spent->thing.item().id);
    if (spent->is_refused()) {
        if (game.notices.shown().empty()) {  // the server may have said why
            game.notices.toast(format("%s ยังอยู่ในกระเป๋า", name));
        }
    } else if (!spent->is_over) {
        say_no_answer(game);
    } else if (tell == Tell::SUCCESS_TOO) {
        game.notices.toast(format("ใช้ %s แล้ว", name));
    }
}

bool send(GameHost& game, std::shared_ptr<Spent> spent, Value command, const std::string& answer, Tell tell) {
    if (!spent) {
        return false;
    }
    if (!answer.empty()) {
        start_flow(game, only_hear(game, std::move(spent), std::move(command), answer));
        return true;
    }
    net().send(command);
    if (tell != Tell::NOTHING) {
        start_flow(game, watch_bag(game, std::move(spent), tell));
    }
    return true;
}

}  // namespace

bool spend(GameHost& game, const BagSpot& thing, Value command, const std::string& answer, Tell tell) {
    std::shared_ptr<Spent> spent = game.part<Spending>().begin(thing, command);
    return send(game, std::move(spent), std::move(command), answer, tell);
}

Task<std::optional<Value>> spend_and_hear(GameHost& game, BagSpot thing, Value command, std::string answer) {
    std::shared_ptr<Spent> spent = game.part<Spending>().begin(thing, command);
    if (!spent) {
        co_return std::nullopt;
    }
    co_return co_await hear(game, std::move(spent), std::move(command), std::move(answer));
}

bool is_being_spent(GameHost& game, const BagSpot& thing) { return game.part<Spending>().waits(thing); }

void say_card_is_gone(GameHost& game) { game.notices.toast("ไอเทมนี้ไม่อยู่ในกระเป๋าแล้ว"); }

}  // namespace velkor
