#include "windows/used_up.h"

#include "core/ask.h"
#include "core/bag.h"
#include "core/notices.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "items/item_db.h"
#include "service/net.h"
#include "windows/game_deed.h"
#include "windows/paying.h"

#include <algorithm>
#include <map>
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
    double sent = now();
    // Who taps before this doesn't mean another one: he taps twice, or hasn't seen yet what came.
    double taken_in_at = sent + 0.5;
    bool is_over = false;

    bool waits() const { return !is_over && now() < sent + PATIENCE; }
    void end() {
        constexpr double LET_WAIT = 0.2, TO_SEE_IT = 0.3;
        if (!std::exchange(is_over, true) && now() - sent > LET_WAIT) {
            taken_in_at = std::max(taken_in_at, now() + TO_SEE_IT);
        }
    }
};

class Spending {
public:
    explicit Spending(GameHost& game) : _game(game) {
        game.bag.changed.connect(_life, [this] { look_into_bag(); });
        net().ended.connect(_life, [this] { _all.clear(); });
    }

    // Null when nothing may go out for it now.
    std::shared_ptr<Spent> begin(const BagSpot& thing, const Value& command) {
        std::erase_if(_all, [](const auto& one) { return !one->waits() && now() >= one->taken_in_at; });
        bool is_second_tap = std::ranges::any_of(
            _all, [&](const auto& one) { return one->thing.item().id == thing.item().id && now() < one->taken_in_at; });
        if (!thing || is_second_tap) {
            return nullptr;
        }
        if (waits(thing)) {
            say_still_waiting(_game);
            return nullptr;
        }
        if (net().holds_back && net().holds_back(command)) {
            return nullptr;
        }
        return _all.emplace_back(std::make_shared<Spent>(Spent{.thing = thing, .left = count(thing)}));
    }
    bool waits(const BagSpot& thing) const {
        return std::ranges::any_of(
            _all, [cell = thing.cell()](const auto& one) { return one->waits() && one->thing.cell() == cell; });
    }

private:
    int64_t count(const BagSpot& thing) const {
        std::optional<BagCell> cell = thing.cell();
        return cell ? _game.bag.item(*cell).n : 0;
    }
    // More of them may fall onto the pile meanwhile.
    void look_into_bag() {
        for (const auto& one : _all) {
            int64_t before = std::exchange(one->left, count(one->thing));
            if (one->left < before) {
                one->end();
            }
        }
    }

    GameHost& _game;
    std::vector<std::shared_ptr<Spent>> _all;
    Life _life;
};

Task<std::optional<Value>> hear(GameHost& game, std::shared_ptr<Spent> spent, Value command, std::string type) {
    std::optional<Value> answer = co_await ask(std::move(command), std::move(type), "", PATIENCE);
    if (answer) {
        spent->end();
    } else if (!spent->is_over) {
        say_no_answer(game);
    }
    co_return answer;
}

Task<> only_hear(GameHost& game, std::shared_ptr<Spent> spent, Value command, std::string type) {
    co_await hear(game, std::move(spent), std::move(command), std::move(type));
}

Task<> watch_bag(GameHost& game, std::shared_ptr<Spent> spent) {
    NeedsLine line;
    co_await seconds(PATIENCE);
    if (!spent->is_over) {
        say_no_answer(game);
    }
}

// ---- cards of which only the bag tells

class Uses {
public:
    explicit Uses(GameHost& game) : _game(game) {
        net().ended.connect(_life, [this] {
            _waiting.cut();
            _on_their_way.clear();
        });
    }
    void tell(Id card) { _waiting.start(wait_and_tell(card)); }

private:
    // Of several that are on their way, each takes one.
    Task<> wait_and_tell(Id card) {
        int64_t left = _game.bag.count_of(card) - ++_on_their_way[card];
        bool was_used = co_await goes_down(card, left);
        --_on_their_way[card];
        if (was_used) {
            _game.notices.toast(format("ใช้ %s แล้ว", item_db().name_of(card)));
        } else {
            say_no_answer(_game);
        }
    }

    // One that was taken may be given back at once.
    Task<bool> goes_down(Id card, int64_t left) const {
        constexpr double SETTLED = 0.3;
        bool was_less = false;
        for (double end = now() + PATIENCE; now() < end;) {
            co_await seconds(SETTLED);
            bool is_less = _game.bag.count_of(card) <= left;
            if (is_less && was_less) {
                co_return true;
            }
            was_less = is_less;
        }
        co_return false;
    }

    GameHost& _game;
    std::map<Id, int64_t> _on_their_way;
    Life _life, _waiting;
};

}  // namespace

bool spend(GameHost& game, const BagSpot& thing, Value command, const std::string& answer, Teller teller) {
    std::shared_ptr<Spent> spent = game.part<Spending>().begin(thing, command);
    if (!spent) {
        return false;
    }
    if (!answer.empty()) {
        start_flow(game, only_hear(game, std::move(spent), std::move(command), answer));
        return true;
    }
    net().send(std::move(command));
    if (teller == Teller::HERE) {
        start_flow(game, watch_bag(game, std::move(spent)));
    }
    return true;
}

Task<std::optional<Value>> spend_and_hear(GameHost& game, BagSpot thing, Value command, std::string answer) {
    std::shared_ptr<Spent> spent = game.part<Spending>().begin(thing, command);
    if (!spent) {
        co_return std::nullopt;
    }
    co_return co_await hear(game, std::move(spent), std::move(command), std::move(answer));
}

bool is_being_spent(GameHost& game, const BagSpot& thing) { return game.part<Spending>().waits(thing); }

void tell_once_used(GameHost& game, Id card) { game.part<Uses>().tell(card); }

}  // namespace velkor
