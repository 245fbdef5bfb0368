// Letters, with a thing and money in them. They are read everywhere, and emptied and sent at a post box.
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "gateway/accounts.h"
#include "gateway/characters.h"
#include "gateway/world/bag.h"
#include "gateway/world/villager.h"
#include "gateway/world/world.h"

#include <algorithm>
#include <array>

namespace gateway {
namespace {

// As clients know why something can't be done.
enum Answer {
    DONE = 0,
    NO_RECEIVER = 1,
    NO_MONEY = 3,
    NO_THING = 4,
    MAY_NOT_BE_SENT = 5,
    SAME_ACCOUNT = 7,
    NO_LETTER = 11,
    THING_IS_TAKEN = 12,
    MONEY_IS_TAKEN = 13,
    BAG_FULL = 14,
    BOX_IS_CLOSED = 19,
};

enum State { NEW, READ, CAME_BACK = 4 };

constexpr int64_t FEE = 20;
constexpr size_t LONGEST_TITLE = 20;
constexpr std::string_view BOX_IS_OPEN = "postBox";

class Mail {
public:
    explicit Mail(World& world) : _world(world) {
        world.on("postBoxOpen", this, &Mail::open_box);
        world.on("postBoxCard", this, &Mail::open_by_card);
        world.on("postBoxClose", [](Hero& hero, const Value&) { hero.kept()[BOX_IS_OPEN] = false; });
        world.on("postGet", this, &Mail::show);
        world.on("postOpen", this, &Mail::read);
        world.on("postTake", this, &Mail::take);
        world.on("postReturn", this, &Mail::send_back);
        world.on("postDelete", this, &Mail::destroy);
        world.on("postSend", this, &Mail::send);
        world.landed.connect([this](Hero& hero) {
            hero.kept()[BOX_IS_OPEN] = false;
            welcome(hero);
        });
    }

private:
    // ---- the box
    void open_box(Hero& hero, const Value& command) {
        const Value box{86, 1};
        const Villager* there = villager_near(hero, integer(command, "mid") | integer(command, "sid") << 16);
        tell_box(hero, there && same(there->type, box), false);
    }
    void open_by_card(Hero& hero, const Value& command) {
        constexpr int64_t CARD = 66;
        Bag bag(hero);
        const Record* card = bag.at(cell_in(command));
        bool is_card = is_of(card, CARD) && bag.take(cell_in(command));
        tell_box(hero, is_card, true);
    }

    // ---- reading
    void show(Hero& hero) {
        const List& all = letters_of(hero.id());
        auto rows = int64_t(all.size());
        hero.say({{"t", "postInfo"}, {"all", rows}});
        for (const Value& letter : all) {
            hero.say({{"t", "postData"}, {"post", letter}, {"rows", rows}});
        }
        if (all.empty()) {
            hero.say({{"t", "postData"}, {"post", {{"id", "0"}}}, {"rows", 0}});
        }
    }
    void read(Hero& hero, const Value& command) {
        if (Record* letter = find(hero, command); letter && integer(*letter, "state") == NEW) {
            (*letter)["state"] = int(READ);
        }
    }
    void destroy(Hero& hero, const Value& command) {
        if (find(hero, command)) {
            forget(hero, command);
            hero.say({{"t", "postDelFb"}, {"id", at(command, "id")}});
        }
    }

    // ---- what is in them
    void take(Hero& hero, const Value& command) {
        Record answer{{"t", "postTakeFb"}, {"id", at(command, "id")}};
        bool thing = truth(command, "item"), money = truth(command, "money");
        int result = take_out(hero, find(hero, command), thing, money);
        answer["res"] = result;
        answer["item"] = result == DONE && thing;
        answer["money"] = result == DONE && money;
        hero.say(answer);
    }

    void send_back(Hero& hero, const Value& command) {
        const Record* letter = find(hero, command);
        int64_t sender = letter ? integer(*letter, "from") : 0;
        bool may = letter && sender != 0 && integer(*letter, "state") != CAME_BACK;
        if (may) {
            Record back = *letter;
            back["state"] = int(CAME_BACK);
            back["from"] = 0;
            back["fromName"] = hero.name();
            forget(hero, command);
            deliver(sender, std::move(back));
        }
        hero.say({{"t", "postReturnFb"}, {"id", at(command, "id")}, {"res", may ? DONE : NO_LETTER}});
    }

    void send(Hero& hero, const Value& command) {
        hero.say({{"t", "postSendFb"}, {"res", int(try_to_send(hero, command))}});
    }

    // Everybody finds some when he comes for the first time.
    void welcome(Hero& hero) {
        if (truth(hero.kept(), "welcomed")) {
            return;
        }
        hero.kept()["welcomed"] = true;
        int64_t to = hero.id();
        deliver(to,
                letter("ผู้ใหญ่ทองดี", "ยินดีต้อนรับสู่ลมทอง", "น้ำแดงกับเงินติดกระเป๋า เก็บไว้ใช้ระหว่างทางนะลูก", piece({1, 18}, 5), 300),
                SILENTLY);
        deliver(to, letter("น้องว่าว", "เย็นนี้ลมดี", "ใครเห็นว่าวลายปลาทองของหนู ฝากบอกหน่อยนะ", {}, 0), SILENTLY);
        Record parcel =
            letter("ลุงเบ็ด", "ตกปลา ได้แหวน", "ลุงใส่ไม่เข้า เธออยากได้ไหม 120 ก็พอ ใส่ได้ตอนเลเวล 6 ไม่เอาก็ลบจดหมายทิ้งได้เลย",
                   piece({42, 1}), 0);
        parcel["charge"] = 120;
        deliver(to, std::move(parcel));
    }

    static void tell_box(Hero& hero, bool opens, bool by_card) {
        hero.kept()[BOX_IS_OPEN] = opens;
        hero.say({{"t", "postBoxFb"}, {"fb", opens ? 1 : 0}, {"card", by_card}});
    }

    // ---- letters
    List& letters_of(int64_t character) { return list_in(_world.common("letters"), std::to_string(character)); }

    static Record letter(std::string_view from, std::string_view title, std::string_view words, Record thing,
                         int64_t money) {
        Record made{{"title", title}, {"fromName", from}, {"text", words}, {"money", money},     {"charge", 0},
                    {"cls", 1},       {"from", 0},        {"state", 0},    {"itemTaken", false}, {"moneyTaken", false}};
        if (!thing.empty()) {
            made["item"] = std::move(thing);
        }
        return made;
    }

    enum { SILENTLY, AND_TELL };
    void deliver(int64_t to, Record made, bool tell = AND_TELL) {
        constexpr size_t MOST = 100;
        Record& post = _world.common("post");
        int64_t number = integer(post, "last") + 1;
        post["last"] = number;
        made["id"] = std::to_string(number);
        made["sent"] = int64_t(unix_time());
        List& all = letters_of(to);
        if (all.size() >= MOST) {
            all.erase(all.begin());
        }
        all.push_back(std::move(made));
        if (Hero* receiver = tell ? _world.hero(to) : nullptr) {
            receiver->say({{"t", "postNew"}});
        }
    }

    Record* find(Hero& hero, const Value& command) {
        for (Value& one : letters_of(hero.id())) {
            if (value_text(at(one, "id")) == value_text(at(command, "id"))) {
                return &one.as_object();
            }
        }
        return nullptr;
    }
    void forget(Hero& hero, const Value& command) {
        const Record* gone = find(hero, command);
        List& all = letters_of(hero.id());
        all.erase(std::ranges::find_if(all, [gone](const Value& one) { return &as_record(one) == gone; }));
    }

    // Whoever takes a thing with a charge pays the sender.
    int take_out(Hero& hero, Record* from, bool thing, bool money) {
        if (!truth(hero.kept(), BOX_IS_OPEN)) {
            return BOX_IS_CLOSED;
        }
        if (!from) {
            return NO_LETTER;
        }
        Bag bag(hero);
        Record item = record(*from, "item");
        int64_t charge = integer(*from, "charge"), inside = integer(*from, "money");
        if (thing && (item.empty() || truth(*from, "itemTaken"))) {
            return THING_IS_TAKEN;
        }
        if (money && (inside <= 0 || truth(*from, "moneyTaken"))) {
            return MONEY_IS_TAKEN;
        }
        if (thing && !bag.has_room_for({&item, 1})) {
            return BAG_FULL;
        }
        if (thing && !bag.pay(charge)) {
            return NO_MONEY;
        }
        if (thing) {
            (*from)["itemTaken"] = true;
            bag.put_in(item, true);
        }
        if (money) {
            (*from)["moneyTaken"] = true;
            bag.earn(inside);
        }
        if (int64_t sender = integer(*from, "from"); thing && charge > 0 && sender != 0) {
            deliver(sender, letter(hero.name(), "เงินเก็บปลายทาง", "", {}, charge));
        }
        return DONE;
    }

    Answer try_to_send(Hero& hero, const Value& command) {
        Account* account = nullptr;
        const Record* receiver = _world.accounts().character(text(command, "to"), &account);
        Hero* fellow = receiver ? nullptr : _world.hero(text(command, "to"));
        if (!truth(hero.kept(), BOX_IS_OPEN)) {
            return BOX_IS_CLOSED;
        }
        if (!receiver && !fellow) {
            return NO_RECEIVER;
        }
        if (hero.player && account == &hero.player->account) {
            return SAME_ACCOUNT;
        }
        Bag bag(hero);
        int64_t money = integer(command, "money");
        if (money < 0 || money > bag.money() - FEE) {
            return NO_MONEY;
        }
        Record thing;
        const Value& wish = at(command, "item");
        if (wish.is_object()) {
            const Record* item = bag.at(cell_in(wish));
            int64_t n = integer(wish, "n", 1);
            if (!item || !same(at(*item, "id"), at(wish, "id")) || n < 1 || n > integer(*item, "n", 1)) {
                return NO_THING;
            }
            if (kind_of(at(*item, "id")).price <= 0) {
                return MAY_NOT_BE_SENT;  // quests and gifts are for one alone
            }
            thing = *item;
            remove(thing, "x");
            remove(thing, "y");
            thing["n"] = n;
            bag.take(cell_in(wish), n);
        }
        bag.pay(money + FEE);
        Record made = letter(hero.name(), text(command, "title"), text(command, "text"), std::move(thing), money);
        if (fellow) {
            _life.start(write_back(std::string(fellow->name()), hero.id(), std::move(made)));
            return DONE;
        }
        made["from"] = hero.id();
        made["cls"] = 0;
        deliver(integer(*receiver, "id"), std::move(made));
        return DONE;
    }

    // Those who play by themselves answer everybody, and thank for presents with one.
    Task<> write_back(std::string from, int64_t to, Record got) {
        constexpr double TO_WRITE = 20;
        constexpr std::array<std::string_view, 3> WORDS{"อ่านแล้วยิ้มทั้งวันเลย ว่างๆ มาล่าปุยนุ่นด้วยกันนะ",
                                                        "ไม่ได้จดหมายมาตั้งนาน ขอบคุณที่คิดถึงกัน แวะมาทักที่ลานโคมได้เสมอ",
                                                        "ลายมือสวยจัง ไว้เจอกันตอนเย็น ลมน่าจะดี"};
        bool had_present = !record(got, "item").empty() || integer(got, "money") > 0;
        co_await seconds(TO_WRITE);
        deliver(to, letter(from, text_cut("ตอบ: " + std::string(text(got, "title")), LONGEST_TITLE),
                           had_present ? "ขอบคุณสำหรับของฝากนะ เราฝากน้ำแดงกลับไปให้ ดื่มตอนเจ็บล่ะ"
                                       : WORDS[size_t(random_integer(0, int64_t(WORDS.size()) - 1))],
                           had_present ? piece({1, 18}, 5) : Record(), 0));
    }

    World& _world;
    Life _life;
};

const WorldPart<Mail> MADE;

}  // namespace
}  // namespace gateway
