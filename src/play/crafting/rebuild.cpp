#include "play/crafting/rebuild.h"

#include "core/answers.h"
#include "core/ask.h"
#include "core/bag.h"
#include "core/current_world.h"
#include "core/notices.h"
#include "engine/base/patience.h"
#include "engine/base/text.h"
#include "engine/base/timers.h"
#include "engine/files/tables.h"
#include "items/item_db.h"
#include "service/net.h"
#include "windows/choose_item.h"
#include "windows/item_actions.h"
#include "windows/kept_cell.h"
#include "windows/paying.h"

#include <algorithm>

namespace velkor {
namespace {

const GamePart<Rebuild> MADE;

const KeptCell IN_IT{"ช่องปรับเรท", [](GameHost& game, BagCell cell) { return game.part<Rebuild>().holds(cell); }};

const ItemUse CARD{"remodel", [](GameHost& game, const BagSpot& card) { game.part<Rebuild>().open(card); }};

const ItemAction PUT{ItemAction::REBUILD, "ใส่ช่องปรับเรท",
                     [](GameHost& game, const OwnedItem& item) {
                         return game.part<Rebuild>().is_open() && item_db().get_def(item.id).type == Item::GEAR;
                     },
                     [](GameHost& game, const BagSpot& piece) {
                         start_flow(game, game.part<Rebuild>().put(piece));
                         game.part<Rebuild>().shown();
                     }};

using enum Answer::Way;

constexpr Answer CARD_REFUSED[] = {
    {2, TOAST, "ไม่มีบัตรปรับเรท"},
    {3, TOAST, "บัตรล็อคเรทไม่ถูกต้อง (จำนวนค่าที่ล็อคต้องเท่ากับที่บัตรกำหนด)"},
    {TOAST, "ใช้บัตรปรับเรทไม่สำเร็จ"},
};

enum Result : int {
    FAILED,
    OPENS,
    NEW_ONE,
    BROKEN,
    NO_MONEY,
    LEAVES,
    ROLL,
    NEW_TOO = 8,
    OLD_ONE = 14,
    BACK,
    WENT_BACK,
    NO_WAY_BACK,
    NEW_AS_WELL
};

constexpr Answer RESULTS[] = {
    {FAILED, TOAST, "ปรับเรทไม่สำเร็จ"},
    {BROKEN, TOAST, "ปรับเรทล้มเหลว ไอเทมถูกทำลาย"},
    {NO_MONEY, TOAST, "เงินไม่พอ"},
    {WENT_BACK, TOAST, "กลับไปใช้ค่าเดิมแล้ว"},
    {NO_WAY_BACK, TOAST, "กลับไปใช้ค่าเดิมไม่ได้"},
    {NEW_ONE, SILENT},  // this one and the next three are told with their options
    {NEW_TOO, SILENT},
    {NEW_AS_WELL, SILENT},
    {OLD_ONE, SILENT},
    {TOAST, "ปรับเรท: เซิร์ฟเวอร์ตอบ %d"},
};

void send_result(Result result) { net().send({{"c", "rebuildResult"}, {"result", int(result)}}); }

// Of the piece, or of the card that keeps options; nowhere takes it out.
Record move_to(const std::optional<BagCell>& cell, bool is_stamp = false) {
    Record command{{"c", "rebuildMove"}, {"x", nullptr}, {"y", nullptr}};
    if (cell) {
        set(command, "x", cell->x);
        set(command, "y", cell->y);
    }
    if (is_stamp) {
        set(command, "stamp", true);
    }
    return command;
}

}  // namespace

Rebuild::Rebuild(GameHost& game) : _game(game) {
    auto on = [&](const char* type, void (Rebuild::*handler)(const Value&)) {
        game.dispatcher.on(_life, type, [this, handler](const Value& m) {
            if (_state.is_open) {
                (this->*handler)(m);
                changed();
            }
        });
    };
    on("remodelFb", &Rebuild::take_card_answer);
    on("rebuildMove", &Rebuild::take_move);
    on("rebuildCost", &Rebuild::take_cost);
    on("rebuildResult", &Rebuild::take_result);
    game.now.left.connect(_life, [this] { close(); });
}

// ---- how it begins and ends

void Rebuild::open(const BagSpot& card) {
    std::optional<BagCell> cell = card.cell();
    if (cell && net().send({{"c", "remodelOpen"}, {"x", cell->x}, {"y", cell->y}})) {
        _state = {.is_open = true};
    }
}

void Rebuild::take_card_answer(const Value& m) {
    if (integer(m, "fb") == 1) {
        send_result(OPENS);
        return shown();
    }
    say(_game.notices, CARD_REFUSED, integer(m, "fb"));
    end();
}

void Rebuild::close() {
    if (_state.is_open) {
        send_result(LEAVES);
        end();
    }
}

void Rebuild::end() {
    if (_state.is_open) {
        _state = {};
        _answered();  // nobody waits for a throw any more
        ended();
    }
}

// ---- the piece

OwnedItem Rebuild::lying(const BagSpot& spot) const {
    std::optional<BagCell> cell = spot.cell(BagSpot::Same::KIND);  // its options are what changes
    return cell ? _game.bag.item(*cell) : OwnedItem();
}

bool Rebuild::holds(BagCell cell) const {
    return _state.item.cell(BagSpot::Same::KIND) == cell || _state.stamp.cell(BagSpot::Same::KIND) == cell;
}

bool Rebuild::can_change(const OwnedItem& item) {
    const Item& kind = item_db().get_def(item.id);
    if (!kind || kind.type != Item::GEAR) {
        return false;
    }
    const List& listed = list(tables().record("data/rebuildok.json"), std::to_string(item.id.main));
    return !item.ro.empty() ||
           std::ranges::any_of(listed, [&](const Value& sub) { return as_integer(sub, -1) == item.id.sub; });
}

Task<> Rebuild::put(BagSpot piece) {
    std::optional<BagCell> cell = piece.cell(BagSpot::Same::KIND);
    if (!_state.is_open || !cell || !may_move(_game, piece)) {
        co_return;
    }
    _state.before = _game.bag.item(*cell).ro;
    _state.last.reset();
    _state.can_go_back = false;
    if (!co_await ask(move_to(cell), "rebuildMove")) {
        say_no_answer(_game);
    }
}

void Rebuild::take_out() {
    _state.item = {};
    net().send(move_to(std::nullopt));
    changed();
}

void Rebuild::take_move(const Value& m) {
    std::optional<BagCell> cell = BagCell::from(m);
    BagSpot spot = cell ? BagSpot(_game.bag, *cell) : BagSpot();
    if (!truth(m, "stamp")) {
        _state.item = spot;
        return;
    }
    _state.stamp = spot;
    if (!cell) {
        _state.locks.clear();
    }
}

void Rebuild::take_cost(const Value& m) {
    _state.cost = integer(m, "cost");
    if (!can_pay()) {
        return _game.notices.toast("เงินไม่พอสำหรับค่าปรับเรท");
    }
    net().send({{"c", "rebuildInput"}, {"v", _state.cost}});
}

int64_t Rebuild::cards() const {
    int64_t count = 0;
    for (const BagSpot& card : spots_of(_game.bag, Item::REBUILD_CARD)) {
        count += std::max<int64_t>(1, card.item().n);
    }
    return count;
}

bool Rebuild::can_pay() const { return _game.bag.money() >= _state.cost; }

// ---- the card that keeps some

void Rebuild::put_stamp() {
    std::vector<BagSpot> stamps = spots_of(_game.bag, Item::REBUILD_STAMP);
    if (stamps.empty()) {
        return _game.notices.toast("ไม่มีบัตรล็อคเรทในกระเป๋า");
    }
    BagSpot stamp = free_one(_game, stamps.front());
    if (!stamp) {
        may_move(_game, stamps.front());  // says why not
        return;
    }
    _state.locks.clear();
    net().send(move_to(stamp.cell(), true));
}

void Rebuild::take_stamp() {
    _state.locks.clear();
    net().send(move_to(std::nullopt, true));
    changed();
}

// Its name says how many: "บัตรล็อคเรท (ล็อค 2 ค่า)".
size_t Rebuild::most_locks() const {
    constexpr std::string_view WORD = "ล็อค";
    OwnedItem card = stamp();
    if (!card.id) {
        return 0;
    }
    std::string_view name = item_db().name_of(card.id);
    for (size_t place = name.find(WORD); place != name.npos; place = name.find(WORD, place + 1)) {
        size_t digit = name.find_first_not_of(' ', place + WORD.size());
        if (digit != name.npos && name[digit] >= '0' && name[digit] <= '9') {
            return size_t(name[digit] - '0');
        }
    }
    return 1;
}

void Rebuild::lock_or_unlock(int option) {
    if (_state.locks.erase(option) == 0) {
        if (_state.locks.size() >= most_locks()) {
            return _game.notices.toast(format("บัตรใบนี้ล็อคได้ %d ค่า", most_locks()));
        }
        _state.locks.insert(option);
    }
    changed();
}

// ---- chance

Rebuild::Options Rebuild::current() const { return _state.last ? *_state.last : piece().ro; }

std::string Rebuild::written(const OwnedItem::Random& option) {
    constexpr std::string_view MARK = "◆ ";
    std::string text = item_db().rand_opt(option.type, option.value);
    return text.starts_with(MARK) ? text.substr(MARK.size()) : text;
}

Task<> Rebuild::roll() {
    constexpr double PATIENCE = 6;
    Options options = current();
    std::erase_if(_state.locks, [&](int lock) {
        return std::ranges::find(options, lock, &OwnedItem::Random::type) == options.end();
    });
    bool has_stamp = bool(stamp().id);
    size_t locks = has_stamp ? _state.locks.size() : 0;
    if (locks > 0 && locks != most_locks()) {
        _game.notices.toast(format("บัตรใบนี้ต้องล็อคให้ครบ %d ค่า (ล็อคแล้ว %d)", most_locks(), locks));
        co_return;
    }
    List fix;
    if (has_stamp) {
        fix = List(_state.locks.begin(), _state.locks.end());
    }
    _state.is_busy = true;
    _state.rolled = std::move(options);
    _state.kept = locks;
    net().send({{"c", "rebuildResult"}, {"result", int(ROLL)}, {"fix", std::move(fix)}});
    changed();
    if (_state.is_busy && !co_await patiently(_answered, PATIENCE)) {
        _state.is_busy = false;
        changed();
        say_no_answer(_game);
    }
}

void Rebuild::go_back() { send_result(BACK); }

void Rebuild::take_result(const Value& m) {
    constexpr double UNTIL_THE_BAG_KNOWS = 0.15;
    auto result = Result(integer(m, "result"));
    _state.is_busy = false;
    _answered();
    if (result == LEAVES) {
        return end();
    }
    bool is_new = result == NEW_ONE || result == NEW_TOO || result == NEW_AS_WELL;
    size_t kept = std::exchange(_state.kept, 0);
    if ((is_new || result == OLD_ONE) && kept > 0 && truth(m, "stamp")) {
        _game.notices.say_sys(format("ล็อคค่าไว้ %d ค่า (ใช้บัตรล็อคเรท 1 ใบ)", kept));
    }
    bool has_item = at(m, "item").is_object();
    Options told = OwnedItem::from(at(m, "item")).ro;
    if (result == OLD_ONE) {
        _state.before = has_item ? told : _state.before;
        _state.last.reset();
        _state.can_go_back = true;
        after(_life, UNTIL_THE_BAG_KNOWS, [this] {
            if (OwnedItem item = piece(); item.id) {
                tell_options(item.ro);
            }
        });
    } else if (is_new) {
        // One goes back to what was thrown anew, and not to what lay there first.
        _state.before = std::exchange(_state.rolled, std::nullopt).value_or(_state.before);
        _state.last = has_item ? std::optional(told) : std::nullopt;
        if (has_item) {
            tell_options(told);
        }
    } else if (result == WENT_BACK) {
        _state.last.reset();
        _state.can_go_back = false;
    }
    bool was_last = result == FAILED && cards() == 0;
    was_last ? _game.notices.toast("บัตรปรับเรทหมดแล้ว") : say(_game.notices, RESULTS, result);
}

void Rebuild::tell_options(const Options& options) {
    std::vector<std::string> texts;
    std::ranges::transform(options, std::back_inserter(texts), written);
    _game.notices.say_sys("ปรับเรทแล้ว: " + join(texts, " · "));
}

}  // namespace velkor
