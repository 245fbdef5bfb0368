// What a club owns together. Members take things and money out of it.
#include "engine/base/text.h"
#include "gateway/characters.h"
#include "gateway/world/bag.h"
#include "gateway/world/clubs.h"

#include <optional>

namespace gateway {
namespace {

class ClubShelf : public Shelf {
public:
    static constexpr int64_t COUNT = 5;
    ClubShelf(Club club, int64_t number) : _club(club), _number(number) {}

    int64_t lines() const override { return 4; }
    List& items() override { return list_in(record_in(_club.kept(), "storage"), std::to_string(_number)); }

protected:
    void tell_item(const Record& item, bool) override {
        _club.tell({{"t", "cstItem"}, {"ch", _number}, {"item", item}});
    }
    void tell_count(Cell cell, int64_t n) override {
        _club.tell({{"t", "cstNum"}, {"ch", _number}, {"x", cell.x}, {"y", cell.y}, {"n", n}});
    }
    void tell_empty(Cell cell) override {
        _club.tell({{"t", "cstDel"}, {"ch", _number}, {"x", cell.x}, {"y", cell.y}});
    }

private:
    const Club _club;
    const int64_t _number;
};

Value money_of(const Club& club) {
    return {{"t", "cstMoney"}, {"money", integer(club.kept(), "money")}, {"income", integer(club.kept(), "income")}};
}

// Something to begin with.
void fill(const Club& club) {
    if (!club.kept().contains("storage")) {
        ClubShelf first(club, 0), third(club, 2);
        for (const Record& gift : {piece({1, 19}, 30), piece({2, 1}, 5), piece({183, 1}), piece({300, 6}, 12)}) {
            first.put_in(gift);
        }
        third.put_in(piece({142, 118}, 8));
    }
}

void open(World&, const Club& club, Hero& hero, const Value&) {
    fill(club);
    hero.say({{"t", "cstReset"}});
    for (int64_t number = 0; number < ClubShelf::COUNT; ++number) {
        for (const Value& item : ClubShelf(club, number).items()) {
            hero.say({{"t", "cstItem"}, {"ch", number}, {"item", item}});
        }
    }
    hero.say(money_of(club));
}

void take(World&, const Club& club, Hero& hero, const Value& command) {
    int64_t number = integer(command, "ch", -1);
    Bag bag(hero);
    Cell goal = cell_in(command, "ix", "iy");
    if (number < 0 || number >= ClubShelf::COUNT || !bag.is_free(goal)) {
        return;
    }
    if (Record item = ClubShelf(club, number).take_out(cell_in(command)); !item.empty()) {
        bag.put_at(goal, std::move(item));
    }
}

void draw_money(World&, const Club& club, Hero& hero, const Value& command) {
    int64_t money = integer(club.kept(), "money"), amount = integer(command, "amount");
    if (amount > 0 && amount <= money) {
        club.kept()["money"] = money - amount;
        club.tell(money_of(club));
        Bag(hero).earn(amount);
    }
}

struct ClubStorage {
    explicit ClubStorage(World& world) {
        on_club(world, "cstOpen", open);
        on_club(world, "cstTake", take);
        on_club(world, "cstDraw", draw_money);
    }
};
const WorldPart<ClubStorage> MADE;

}  // namespace
}  // namespace gateway
