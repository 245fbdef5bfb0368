// What there is to read: the activity that runs, and who is the best.
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "gateway/accounts.h"
#include "gateway/world/bag.h"
#include "gateway/world/typed.h"
#include "gateway/world/world.h"

#include <array>
#include <memory>

namespace gateway {
namespace {

// ---- the activity: lines whose first letter says what they are

constexpr std::string_view GREETING_FOR = "greet", GIFT = "gift";

// Each press is answered with the whole page again, the line about that press set in just before
// the last one. A command that names a kind gets no answer here. Any other "t" than the two
// buttons' leaves the result empty, so the page comes back plain.
void show_activity(Hero& hero, const Value& command) {
    if (!text(command, "kind").empty()) {
        return;
    }
    std::string_view pressed = text(command, "t");
    std::string result;
    if (pressed == GREETING_FOR) {
        std::string name = typed(text(command, "v"));
        result = name.empty() ? "R|r|พิมพ์ชื่อก่อนนะ\n" : "R|g|ฝากสายลมไปทัก " + name + " แล้ว\n";
    } else if (pressed == GIFT) {
        // put_in stands behind the && so that it isn't even tried on a second press; otherwise
        // each press would add another gift to the bag.
        bool is_first = !truth(hero.kept(), "kiteGift");
        bool fits = is_first && Bag(hero).put_in(piece({1, 30}, 2), true);
        // The gift counts as taken only once it is in the bag. With a full bag, is_first is true
        // and fits is false, so the flag stays false and the hero can try again after making room.
        // On later presses !is_first keeps it true.
        hero.kept()["kiteGift"] = !is_first || fits;
        result = fits ? "R|g|รับก๋วยเตี๋ยวแล้ว กินให้อร่อย\n" : is_first ? "R|r|กระเป๋าเต็ม\n" : "R|o|รับไปแล้ว (คนละหนึ่งครั้ง)\n";
    }
    hero.say({{"t", "feed"},
              {"text",
               "E|1\nA|1\nN|kites|วันนี้ลมแรง ว่าวขึ้นสวยทั้งทุ่ง\n"
               "H|เทศกาลว่าวลมทอง\nL|w|ทักเพื่อนด้วยสายลม แล้วรับก๋วยเตี๋ยวฟรีหนึ่งครั้ง\nL|y|เหลือเวลาอีก 3 วัน\n"
               "H|วิธีเล่น\nL|s|พิมพ์ชื่อเพื่อน แล้วกดทักทาย\n"
               "I|16\nB|ทักทาย|greet\nB|รับของ|gift\n" +
                   result + "T|ของรางวัลเข้ากระเป๋าทันที"}});
}

// ---- the war of the clubs: five minutes of every quarter of an hour

void show_war(Hero& hero, const Value&) {
    constexpr int64_t ROUND = 900, LASTS = 300;
    auto time = int64_t(unix_time());
    // The rounds follow the clock, so no state is kept and every hero sees the same war. At time
    // 1000 the remainder is 100 and the war is live; at 1300 it is 400 and it is not.
    bool live = time % ROUND < LASTS;
    // The number after K is the same for a whole round and grows by one with the next: 1000 / 900
    // gives 1, 1800 / 900 gives 2.
    hero.say({{"t", "feed"},
              {"kind", "war"},
              {"text", std::string("X|on\nW|สงครามชิงลานโคม\nK|") + std::to_string(time / ROUND) +
                           (live ? "\nZ|live\nS||ลานโคมแดงยังไม่มีเจ้าของ\n" : "\nZ|0\n") +
                           "T|0|1|ว่าวจุฬา|12 : 4|g\nT|0|2|โคมแดง|9 : 7\nT|0|3|สายน้ำ|3 : 13|r\n"
                           "T|1|1|พายุหมุน|7 : 1|g\nT|1|2|ตะวันรอน|5 : 2\nT|1|3|เกสรลม|4 : 4\n"
                           "F|1|-|" +
                           std::string(hero.name()) + "|0 : 0\nN||นับเฉพาะการสังหารในพื้นที่สงคราม"}});
}

// ---- bonus time: half an hour of play gives ten minutes with more experience

constexpr int64_t PLAY = 1800, LASTS = 600;

// When it begins, and when it is over.
Task<> announce_bonus_time(World& world) {
    while (true) {
        // Play and bonus make one cycle of 2400 seconds, counted from the clock and not from when
        // a hero came in.
        int64_t played = int64_t(unix_time()) % (PLAY + LASTS);
        bool runs = played >= PLAY;
        // Sleeps until the current part is over. At 1700 of the cycle that is 1800 - 1700 + 1 =
        // 101 seconds, at 2000 it is 401. The extra second makes up for the fraction cut off the
        // time, so that the wait doesn't end just before the change.
        co_await seconds(double((runs ? PLAY + LASTS : PLAY) - played + 1));
        auto time = int64_t(unix_time());
        for (Hero* hero : world.heroes()) {
            // What runs was read before the wait, so it names the part that has just ended: "stop"
            // if that was the bonus, "start" if it was play. "login" is the beginning of the
            // current cycle.
            hero->say({{"t", "bonus"},
                       {"ev", runs ? "stop" : "start"},
                       {"now", time},
                       {"login", time - time % (PLAY + LASTS)}});
        }
    }
}

void show_bonus_time(Hero& hero, const Value&) {
    auto time = int64_t(unix_time());
    hero.say({{"t", "bonus"},
              {"ev", "time"},
              {"on", true},
              {"now", time},
              {"login", time - time % (PLAY + LASTS)},
              {"play", PLAY},
              {"bust", LASTS},
              {"lv0", 1},
              {"lv1", 60},
              {"exp", 0.5},
              {"item", 0.25}});
}

// ---- the best

struct Legend {
    std::string_view name;
    int class_number, level, kills;
    int64_t money;
};
// From the highest level to the lowest, which is also the order in which rank() sends them.
constexpr std::array<Legend, 14> LEGENDS{{{"พายุหมุน", 0, 58, 41, 900'000},
                                          {"ตะวันรอน", 1, 56, 7, 2'400'000},
                                          {"เกสรลม", 8, 55, 0, 310'000},
                                          {"โคมสุดท้าย", 9, 51, 88, 45'000},
                                          {"หินผา", 4, 49, 12, 620'000},
                                          {"ฝนเดือนหก", 3, 47, 3, 87'000},
                                          {"กระสุนจุก", 10, 44, 25, 150'000},
                                          {"เงาจันทร์", 12, 43, 63, 20'000},
                                          {"ไพ่ใบเดียว", 14, 40, 9, 1'200'000},
                                          {"หมัดลม", 6, 38, 17, 30'000},
                                          {"ดอกปีบ", 7, 33, 0, 78'000},
                                          {"ว่าวจุฬา", 2, 29, 1, 16'000},
                                          {"น้ำผึ้งป่า", 13, 24, 4, 9'000},
                                          {"มะลิลา", 11, 20, 0, 5'400}}};

// Deaths are made up from the kills, rounded down: 41 kills give 13 deaths, 1 gives none. Whoever
// has no kills is left out of "pk".
Value row(int64_t id, const Legend& one, int64_t school, bool is_here) {
    return {{"t", "rankRow"},
            {"fb", 1},
            {"r",
             {{"cha", id},
              {"name", one.name},
              {"lv", one.level},
              {"cls", one.class_number},
              {"school", school},
              {"online", is_here},
              {"level", true},
              {"pk", one.kills > 0},
              {"rich", true},
              {"kills", one.kills},
              {"deaths", one.kills / 3},
              {"money", one.money}}}};
}

// The list goes out as one message for each row between a begin and an end, which differ from rows
// by their "fb": 2, then 1 for each row, then 0.
void rank(World& world, Hero& hero, const Value&) {
    constexpr int BEGINS = 2, OVER = 0;
    constexpr int64_t LEGENDS_BEGIN = 800'000;
    hero.say({{"t", "rankRow"}, {"fb", BEGINS}});
    int64_t id = LEGENDS_BEGIN;
    for (const Legend& legend : LEGENDS) {
        // Counted up before use, so the first legend is 800001. The remainder by three spreads
        // them over schools 0, 1 and 2 in turn.
        ++id;
        hero.say(row(id, legend, id % 3, false));
    }
    for (const auto& [name, account] : world.accounts().all()) {
        for (const Record& character : account.characters) {
            // Kept characters follow in the order of their accounts, not sorted by level. Their
            // kills are always given as 0, so "pk" is false for them. The name is only a view into
            // the record, which outlives this row.
            Legend one{text(character, "name"), class_index(integer(character, "cls", 1)),
                       int(integer(character, "level", 1)), 0, integer(character, "money")};
            hero.say(row(integer(character, "id"), one, integer(character, "school"),
                         world.hero(integer(character, "id")) != nullptr));
        }
    }
    hero.say({{"t", "rankRow"}, {"fb", OVER}});
}

class News {
public:
    explicit News(World& world) {
        world.on("feed", show_activity);
        world.on("feed/war", show_war);
        world.on("sys/1130", show_bonus_time);
        world.on("rankings", rank);
        _life.start(announce_bonus_time(world));
    }

private:
    Life _life;
};

const WorldPart<News> MADE;

}  // namespace
}  // namespace gateway
