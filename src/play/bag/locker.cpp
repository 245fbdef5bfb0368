#include "play/bag/locker.h"

#include "core/bag.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "core/service_answers.h"
#include "service/net.h"
#include "windows/kept_cell.h"
#include "windows/look_after.h"

namespace velkor {
namespace {

const GamePart<Locker> MADE;

constexpr int64_t BY_CARD = -1;

std::string key_of(int channel, BagCell cell) { return std::to_string(channel) + ":" + cell.key(); }
std::string key_in_bag(BagCell cell) { return "bag " + cell.key(); }

}  // namespace

Locker::Locker(GameHost& game) : _game(game) {
    auto on = [&](const char* type, void (Locker::*handler)(const Value&)) {
        game.dispatcher.on(_life, type, [this, handler](const Value& m) {
            (this->*handler)(m);
            changed();
        });
    };
    on("storage", &Locker::take_channel);
    on("storageItem", &Locker::take_item);
    on("storageDel", &Locker::take_removal);
    on("storageNum", &Locker::take_count);
    game.dispatcher.on(_life, "storageDirty", this, &Locker::ask_again);
    game.dispatcher.on(_life, "storageMoney", [this](const Value& m) {
        _money = integer(m, "money");
        changed();
    });
    // What has gone into a locker may come back at once, and go there again.
    game.dispatcher.watch(_life, "invdel", [this](const Value& m) {
        if (std::optional<BagCell> cell = BagCell::from(m)) {
            _under_way.end(key_in_bag(*cell));
        }
    });
    game.service_answers.locker_open.connect(_life, [this](int64_t keeper) { open(keeper); });
    game.own_character.replaced.connect(_life, [this] { forget(); });
}

// ---- the player's wishes

void Locker::open(int64_t keeper) {
    _keeper = keeper;
    _is_open = true;
    _channels = {};
    _free = {};
    _under_way.forget();
    for (int channel = 0; channel < CHANNELS; ++channel) {
        ask_for(channel);
    }
    opened();
}

void Locker::leave() {
    if (std::exchange(_is_open, false) && _keeper == BY_CARD) {
        net().send({{"c", "storageCardClose"}});
    }
}

void Locker::forget() {
    _channels = {};
    _money = 0;
    changed();
}

void Locker::ask_for(int channel) const { net().send({{"c", "storageOpen"}, {"ch", channel}, {"npc", _keeper}}); }

void Locker::put_in(const BagSpot& piece, int number) {
    std::optional<BagCell> from = piece.cell();
    const Channel& into = channel(number);
    // Before the server has told what is in it, every cell seems to be free.
    if (!from || !into.has_come || !may_move(_game, piece) || !_under_way.begin(key_in_bag(*from))) {
        return;
    }
    auto holds = [&into](BagCell cell) { return into.items.contains(cell); };
    if (std::optional<BagCell> to = _free[size_t(number)].next(ROWS, holds)) {
        move(true, number, *from, *to);
        look_after(_game, [piece] { return !piece; });
    } else {
        _under_way.end(key_in_bag(*from));
        _game.notices.say_sys("คลังช่องนี้เต็มแล้ว");
    }
}

void Locker::take_out(int number, BagCell cell) {
    // Also in rows that the player may not have: the server knows that better.
    constexpr int MOST_ROWS = 40;
    auto found = channel(number).items.find(cell);
    if (found == channel(number).items.end() || !_under_way.begin(key_of(number, cell))) {
        return;
    }
    if (std::optional<BagCell> to = _game.bag.free_cell(MOST_ROWS)) {
        move(false, number, cell, *to);
        auto is_out = [this, number, cell, item = found->second] {
            return !has_stayed(channel(number).items, cell, item);
        };
        look_after(_game, is_out, SEE_THE_BAG, _game.bag.is_full() ? "ช่องเก็บของเต็ม" : "");
    } else {
        _under_way.end(key_of(number, cell));
        _game.notices.say_sys("ช่องเก็บของเต็ม");
    }
}

void Locker::move(bool goes_in, int channel, BagCell from, BagCell to) const {
    net().send({{"c", "storageMove"},
                {"toStorage", goes_in},
                {"ch", channel},
                {"npc", _keeper},
                {"x", to.x},
                {"y", to.y},
                {"hx", from.x},
                {"hy", from.y}});
}

void Locker::split(int number, BagCell cell, int64_t taken) {
    auto stack = channel(number).items.find(cell);
    if (stack == channel(number).items.end()) {
        return;
    }
    net().send({{"c", "x42"},
                {"op", "lockerSplit"},
                {"ch", number},
                {"npc", _keeper},
                {"x", cell.x},
                {"y", cell.y},
                {"n", taken}});
    const bool is_full = channel(number).items.size() == size_t(ROWS) * BagCell::COLUMNS;
    auto is_split = [this, number, cell, item = stack->second] {
        return !has_stayed(channel(number).items, cell, item);
    };
    look_after(_game, is_split, "ดูในคลังก่อนลองอีกครั้ง", is_full ? "คลังช่องนี้เต็มแล้ว" : "");
}

void Locker::move_money(int64_t amount, bool goes_in) {
    if (amount > 0) {
        net().send({{"c", "storageMoney"}, {"save", goes_in}, {"npc", _keeper}, {"amount", amount}});
        look_after(_game, [this, before = _money] { return _money != before; });
    }
}

// ---- what the server says

Locker::Channel* Locker::channel_in(const Value& m) {
    int64_t number = integer(m, "ch", -1);
    return number >= 0 && number < CHANNELS ? &_channels[size_t(number)] : nullptr;
}

std::optional<Locker::Place> Locker::place_in(const Value& m, const Value& where) {
    Channel* channel = channel_in(m);
    std::optional<BagCell> cell = BagCell::from(where);
    if (!channel || !cell || cell->y >= ROWS) {
        return std::nullopt;
    }
    auto number = int(channel - _channels.data());
    _under_way.end(key_of(number, *cell));
    return Place{*channel, number, *cell};
}

void Locker::take_channel(const Value& m) {
    _money = integer(m, "money");
    if (Channel* channel = channel_in(m)) {
        *channel = {.has_come = true, .items = {}};
    }
}

void Locker::take_item(const Value& m) {
    OwnedItem item = OwnedItem::from(at(m, "item"));
    if (std::optional<Place> place = place_in(m, at(m, "item")); place && item.id) {
        place->channel.items[place->cell] = std::move(item);
    }
}

void Locker::take_removal(const Value& m) {
    if (std::optional<Place> place = place_in(m, m)) {
        place->channel.items.erase(place->cell);
    }
}

void Locker::take_count(const Value& m) {
    std::optional<Place> place = place_in(m, m);
    if (!place) {
        return;
    }
    if (auto item = place->channel.items.find(place->cell); item != place->channel.items.end()) {
        item->second.n = integer(m, "n");
    }
}

void Locker::ask_again(const Value& m) {
    if (const Channel* channel = _is_open ? channel_in(m) : nullptr) {
        ask_for(int(channel - _channels.data()));
    }
}

}  // namespace velkor
