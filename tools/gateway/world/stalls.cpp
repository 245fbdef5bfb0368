// Stalls: a hero with a shop card stays where he is and sells from his bag.
#include "engine/base/text.h"
#include "gateway/world/market.h"

#include <algorithm>
#include <map>
#include <vector>

namespace gateway {
namespace {

constexpr std::string_view SIGN = "stall";

struct Good {
    Cell slot;  // in the stall
    Cell cell;  // in the bag
    Record item;
    int64_t price = 0, left = 0;

    Value place() const { return {slot.x, slot.y}; }
};

struct Stall {
    Ref<Hero> seller;
    int64_t gaea = 0;
    std::string title;
    std::vector<Good> goods;
    bool is_open = false;
    std::vector<Ref<Hero>> guests;  // who look at it

    Good* good(Cell slot) {
        auto found = std::ranges::find(goods, slot, &Good::slot);
        return found == goods.end() ? nullptr : &*found;
    }
    void tell_guests(const Value& event) const {
        for (const Ref<Hero>& guest : guests) {
            if (guest && !guest->gone) {
                guest->say(event);
            }
        }
    }
};

class Stalls : public Market {
public:
    explicit Stalls(World& world) {
        world.on("pmTitle", this, &Stalls::set_title);
        world.on("pmReg", this, &Stalls::add);
        world.on("pmDis", this, &Stalls::remove);
        world.on("pmOpen", this, &Stalls::open);
        world.on("pmClose", this, &Stalls::close);
        world.on("pmInfo", this, &Stalls::show);
        world.on("pmBuy", this, &Stalls::buy);
        _life.start(look_after());
    }

    // ---- for those who look from afar
    std::vector<Offer> offers() const override {
        std::vector<Offer> all;
        for (const auto& [gaea, stall] : _stalls) {
            for (const Good& good : stall.goods) {
                if (stall.is_open && stall.seller && !stall.seller->gone && good.left > 0) {
                    all.push_back({stall.seller.get(), good.slot, good.item, good.price, good.left});
                }
            }
        }
        return all;
    }
    Sale sell(int64_t seller, Cell slot, Hero& to, int64_t n) override {
        auto found = _stalls.find(seller);
        return sell(found == _stalls.end() ? nullptr : &found->second, to, slot, n);
    }

private:
    void set_title(Hero& hero, const Value& command) {
        constexpr size_t LONGEST = 40;
        Stall& stall = stall_of(hero);
        if (!stall.is_open) {
            std::u32string signs = code_points(text(command, "text"));
            stall.title = from_code_points(signs.substr(0, LONGEST));
            stall.goods.clear();
        }
        hero.say({{"t", "pmTitle"}, {"title", stall.title}});
    }

    void add(Hero& hero, const Value& command) {
        constexpr int FAILED = 0, DONE = 1, FULL = 2, TWICE = 3, TOO_DEAR = 5;
        constexpr int64_t DEAREST = 1'000'000'000;
        constexpr size_t MOST = 12;
        Stall& stall = stall_of(hero);
        Cell cell = cell_in(command);
        const Record* item = Bag(hero).at(cell);
        int64_t price = integer(command, "price"), n = integer(command, "num");
        bool is_there = std::ranges::find(stall.goods, cell, &Good::cell) != stall.goods.end();
        int answer = !item || stall.is_open || price <= 0 || n < 1 || n > integer(*item, "n", 1) ? FAILED
                     : is_there                                                                  ? TWICE
                     : stall.goods.size() >= MOST                                                ? FULL
                     : price > DEAREST                                                           ? TOO_DEAR
                                                                                                 : DONE;
        Record message{{"t", "pmReg"}, {"fb", answer}, {"x", cell.x}, {"y", cell.y}, {"price", price}, {"num", n}};
        if (answer == DONE) {
            Cell slot;
            while (stall.good(slot)) {
                slot = slot.x + 1 < Shelf::COLUMNS ? Cell{slot.x + 1, slot.y} : Cell{0, slot.y + 1};
            }
            stall.goods.push_back({slot, cell, *item, price, n});
            message["sale"] = stall.goods.back().place();
        }
        hero.say(message);
    }

    void remove(Hero& hero, const Value& command) {
        Stall& stall = stall_of(hero);
        Cell slot = cell_in(command, "sx", "sy");
        if (!stall.is_open && std::erase_if(stall.goods, [&](const Good& good) { return good.slot == slot; }) > 0) {
            hero.say({{"t", "pmDis"}, {"sale", {slot.x, slot.y}}});
        }
    }

    void open(Hero& hero, const Value& command) {
        constexpr int DONE = 1, IS_OPEN = 2, NO_GOODS = 3, NO_CARD = 4;
        constexpr int64_t CARD = 21;
        Stall& stall = stall_of(hero);
        const Record* card = Bag(hero).at(cell_in(command));
        bool has_card = !hero.player || is_of(card, CARD);
        int answer = stall.is_open ? IS_OPEN : stall.goods.empty() ? NO_GOODS : !has_card ? NO_CARD : DONE;
        hero.say({{"t", "pmOpenFb"}, {"fb", answer}});
        if (answer == DONE) {
            stall.is_open = true;
            hero.stop();
            hero.signs[std::string(SIGN)] = {{"t", "pmOpenBrd"}, {"gaea", hero.number}, {"title", stall.title}};
            hero.announce(hero.signs.find(SIGN)->second);
            call_customers(hero);
        }
    }

    void close(Hero& hero) {
        Stall& stall = stall_of(hero);
        if (stall.is_open) {
            hero.say({{"t", "pmCloseFb"}});
            end(stall);
        }
    }

    void show(Hero& hero, const Value& command) {
        auto found = _stalls.find(integer(command, "id"));
        if (found == _stalls.end() || !found->second.is_open) {
            return;
        }
        Stall& stall = found->second;
        if (std::ranges::none_of(stall.guests, [&](const Ref<Hero>& guest) { return guest.get() == &hero; })) {
            stall.guests.emplace_back(&hero);
        }
        for (const Good& good : stall.goods) {
            hero.say({{"t", "pmItem"},
                      {"gaea", stall.gaea},
                      {"sale", good.place()},
                      {"id", at(good.item, "id")},
                      {"price", good.price},
                      {"num", good.left},
                      {"sold", good.left == 0},
                      {"dmg", integer(good.item, "dmg")},
                      {"def", integer(good.item, "def")}});
        }
    }

    void buy(Hero& hero, const Value& command) {
        constexpr int DONE = 1;
        int64_t seller = integer(command, "id");
        auto found = _stalls.find(seller);
        Stall* stall = found == _stalls.end() ? nullptr : &found->second;
        int answer = sell(stall, hero, cell_in(command, "sx", "sy"), integer(command, "num"));
        hero.say({{"t", "pmBuyFb"}, {"gaea", seller}, {"fb", answer}});
        if (answer == DONE) {
            stall->seller->say({{"t", "pmBuyFb"}, {"gaea", seller}, {"fb", answer}});
        }
    }

    // Whoever leaves, or dies, sells nothing more.
    Task<> look_after() {
        while (true) {
            co_await seconds(0.3);
            for (auto& [gaea, stall] : _stalls) {
                if (stall.is_open && (!stall.seller || stall.seller->gone || !stall.seller->alive())) {
                    if (stall.seller && !stall.seller->gone) {
                        stall.seller->say({{"t", "pmCloseFb"}});
                    }
                    end(stall);
                }
            }
            std::erase_if(_stalls, [](const auto& entry) { return !entry.second.seller || entry.second.seller->gone; });
        }
    }

    Stall& stall_of(Hero& hero) {
        Stall& stall = _stalls[hero.number];
        if (stall.seller.get() != &hero) {
            end(stall);
            stall = {.seller = &hero, .gaea = hero.number, .title = {}, .goods = {}, .is_open = false, .guests = {}};
        }
        return stall;
    }

    static void end(Stall& stall) {
        if (!std::exchange(stall.is_open, false)) {
            return;
        }
        Value message{{"t", "pmCloseBrd"}, {"gaea", stall.gaea}};
        stall.tell_guests(message);
        if (stall.seller) {
            stall.seller->signs.erase(std::string(SIGN));
            stall.seller->announce(message);
        }
        stall.goods.clear();
        stall.guests.clear();
    }

    // Those who play by themselves like to buy, and hear of it wherever they are. Players see the sign.
    static void call_customers(const Hero& seller) {
        for (Hero* fellow : seller.area->all<Hero>()) {
            if (!fellow->player && fellow != &seller) {
                fellow->say(seller.signs.find(SIGN)->second);
            }
        }
    }

    // What clients know as the result.
    static Sale sell(Stall* stall, Hero& to, Cell slot, int64_t n) {
        if (!stall || !stall->is_open || !stall->seller || stall->seller->gone) {
            return CLOSED;
        }
        Good* good = stall->good(slot);
        Bag theirs(*stall->seller), mine(to);
        const Record* item = good ? theirs.at(good->cell) : nullptr;
        if (!good || stall->seller.get() == &to) {
            return FAILED;
        }
        if (good->left == 0) {
            return SOLD;
        }
        if (n < 1 || n > good->left) {
            return WRONG_NUMBER;
        }
        Record bought = good->item;
        engine::remove(bought, "x");
        engine::remove(bought, "y");
        bought["n"] = n;
        if (!item || !same(at(*item, "id"), at(good->item, "id")) || grade_of(*item) != grade_of(good->item) ||
            integer(*item, "n", 1) < n) {
            return FAILED;
        }
        if (!mine.has_room_for({&bought, 1})) {
            return BAG_FULL;
        }
        if (!mine.pay(n * good->price)) {
            return NO_MONEY;
        }
        theirs.take(good->cell, n);
        mine.put_in(bought);
        theirs.earn(n * good->price);
        good->left -= n;
        Value news{{"t", "pmUpd"},
                   {"gaea", stall->gaea},
                   {"sale", good->place()},
                   {"num", good->left},
                   {"sold", good->left == 0}};
        stall->tell_guests(news);
        stall->seller->say(news);
        return DONE;
    }

    std::map<int64_t, Stall> _stalls;  // by the seller's number
    Life _life;
};

const WorldPart<Stalls> MADE;

}  // namespace

Market& market(World& world) { return world.part<Stalls>(); }

}  // namespace gateway
