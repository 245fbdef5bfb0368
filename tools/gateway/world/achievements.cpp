/*
 * Keeps how far a hero has come with the achievements of the activity table, and tells the player
 * of progress, points and titles. Signals connected in watch, and the counting done in land, end
 * in achieve or achieve_all, and achieve_all is where a count is stored. Points and owned titles
 * are kept nowhere: they are worked out from the counts whenever they are needed, so they cannot
 * disagree with them. Of titles, the chosen one is stored, by its key for later comparison and by
 * its name in the character.
 */
#include "gateway/world/achievements.h"

#include "engine/base/text.h"
#include "engine/files/tables.h"
#include "gateway/characters.h"
#include "gateway/world/relay.h"
#include "gateway/world/world.h"

#include <algorithm>
#include <array>
#include <vector>

namespace gateway {
namespace {

constexpr size_t GRADES = 3;

const List& all() { return list(tables().record("data/activity.json"), "a"); }
const Value& achievement(int64_t id) {
    // Static, so that the reference returned for an unknown id stays valid after the call.
    static const Value NONE;
    auto found = std::ranges::find_if(all(), [id](const Value& one) { return integer(one, "id") == id; });
    return found == all().end() ? NONE : *found;
}

// ---- what a hero has achieved

Record& counts(Hero& hero) { return record_in(hero.kept(), "achieved"); }
int64_t count_of(Hero& hero, int64_t id) { return integer(counts(hero), std::to_string(id)); }
// A record whose "r" is 0 is never achieved. Without the first test a count of 0 would already
// satisfy it.
bool has(Hero& hero, const Value& one) {
    return integer(one, "r") > 0 && count_of(hero, integer(one, "id")) >= integer(one, "r");
}

// Sums "p" by the grade in "c", with the easiest in slot 0. Grades out of range are clamped and
// not dropped: a "c" of 5 adds to slot 2, which also keeps the index inside the array.
std::array<int64_t, GRADES> points_of(Hero& hero) {
    std::array<int64_t, GRADES> points{};
    for (const Value& one : all()) {
        if (has(hero, one)) {
            points[size_t(std::clamp<int64_t>(integer(one, "c"), 0, GRADES - 1))] += integer(one, "p");
        }
    }
    return points;
}

// ---- titles

struct Title {
    size_t index;  // in the table
    std::string key, name;
    int64_t grade;
    bool chosen;
};

// A title belongs to the first achievement whose "rt" is the title's name, and is owned once that
// achievement is reached. The index is the position among the titles of the table, not among the
// owned ones: a hero who has just the third title gets one entry with index 2. The player chooses
// by that number.
std::vector<Title> titles_of(Hero& hero) {
    std::vector<Title> owned;
    size_t index = 0;
    for (const auto& [key, name] : record(tables().record("data/activity.json"), "titles")) {
        auto by = std::ranges::find_if(all(), [&](const Value& one) { return text(one, "rt") == as_text(name); });
        if (by != all().end() && has(hero, *by)) {
            bool chosen = text(hero.kept(), "title") == std::string_view(key);
            owned.push_back({index, std::string(key), std::string(as_text(name)), integer(*by, "c"), chosen});
        }
        // Counts titles that aren't owned too, so it has to stay outside the condition.
        ++index;
    }
    return owned;
}

void tell_titles(Hero& hero) {
    // After the head, a title takes 48 bytes: three numbers of four bytes, then the key in the
    // remaining 36. Two titles make 20 + 96 = 116 bytes, and the key of the second begins at 68 +
    // 12 = 80.
    constexpr size_t HEAD = 20, WIDTH = 48, KEY = 12;
    std::vector<Title> owned = titles_of(hero);
    ByteRecord packet(HEAD + WIDTH * owned.size());
    packet.u16(8, 1).u16(10, 1).u32(12, int64_t(owned.size()));
    for (size_t i = 0; i < owned.size(); ++i) {
        size_t at = HEAD + WIDTH * i;
        packet.u32(at, int64_t(owned[i].index)).u32(at + 4, owned[i].grade).u32(at + 8, owned[i].chosen ? 1 : 0);
        packet.text(at + KEY, WIDTH - KEY, owned[i].key);
    }
    hero.say(relayed("NET_MSG_ACTIVITY_REWARD_BADGE_SYNC", packet));
}

// Takes an index as tell_titles sent it, or -1 to wear none. The list of owned titles is built
// anew here, so an index of a title that the hero lacks changes nothing and is answered with 0.
void choose_title(Hero& hero, const Value& command) {
    constexpr int64_t NO_TITLE = -1;
    int64_t index = body_number(command);
    std::vector<Title> owned = titles_of(hero);
    auto title = std::ranges::find_if(owned, [index](const Title& t) { return int64_t(t.index) == index; });
    bool may = title != owned.end() || index == NO_TITLE;
    if (may) {
        // With -1 nothing is found and title is the end of the list, which must not be
        // dereferenced; key and name then become empty.
        std::string key = title == owned.end() ? "" : title->key;
        hero.kept()["title"] = key;
        hero.character["title"] = title == owned.end() ? "" : title->name;
        hero.tell(relayed("NET_MSG_TITLE_NOTIFY_CHANGE", ByteRecord(48).u32(8, hero.number).text(12, 36, key)));
    }
    hero.say(relayed("NET_MSG_ACTIVITY_CHANGE_BADGE_FB", ByteRecord(12).u32(8, may ? 1 : 0)));
}

// ---- what its player hears

void tell_points(Hero& hero) {
    // The array runs from easy to hard, the packet from hard to easy.
    auto [easy, usual, hard] = points_of(hero);
    hero.say(relayed("NET_MSG_ACTIVITY_REWARD_POINT_SYNC", ByteRecord(32).u32(8, hard).u32(16, usual).u32(24, easy)));
}

void answer(Hero& hero, const Value&) {
    List progress, titles, points;
    for (const Value& one : all()) {
        int64_t id = integer(one, "id");
        progress.push_back({id, has(hero, one) ? 1 : 0, count_of(hero, id)});
    }
    for (const Title& title : titles_of(hero)) {
        titles.push_back({title.key, title.grade, title.chosen});
    }
    // Here the grades go out from easy to hard, the reverse of the packet in tell_points.
    for (int64_t of_grade : points_of(hero)) {
        points.push_back(of_grade);
    }
    // Somebody else was the first, long ago.
    constexpr int64_t FIRST_OF_ALL = 33, FIRST_TEN = 3;
    hero.say({{"t", "sysInfo"},
              {"k", "act"},
              {"a", std::move(progress)},
              {"closed", List{FIRST_OF_ALL}},
              {"o", {{FIRST_TEN, 4}, {FIRST_OF_ALL, 1}}},
              {"pt", std::move(points)},
              {"b", std::move(titles)}});
}

void tell_done(Hero& hero, const Value& one) {
    hero.say(relayed("NET_MSG_ACTIVITY_UPDATE_COMPLETED", ByteRecord(132).u32(8, integer(one, "id")).u32(128, 1)));
    hero.say(relayed("NET_MSG_ACTIVITY_COMPLETED", ByteRecord(8)));
    tell_points(hero);
    // An achievement without "rt" gives no title, so the list that the player has is still right.
    if (!text(one, "rt").empty()) {
        tell_titles(hero);
    }
}

// ---- what counts

struct Counted {
    int64_t achievement;
    std::string_view kind;  // of monsters or things; empty for any
};
// In these tables an achievement may stand more than once, as 51 does in USED, so that either kind
// raises it. A kind may also raise several: picking up "300,5" counts for 41, 42 and 43.
constexpr Counted BEATEN[] = {{11, "0,1"}, {12, "0,2"}, {13, "0,8"}};
constexpr Counted PICKED_UP[] = {{41, ""}, {42, "300,5"}, {43, ""}};
constexpr Counted USED[] = {{51, "1,18"}, {51, "1,19"}, {52, "1,30"}};

// The function returned refers to the hero and to the table and copies neither, so the table has
// to outlive the connection, as the constants above do.
template <size_t N>
std::function<void(const Value&)> counter(Hero& hero, const Counted (&what)[N]) {
    return [&hero, &what](const Value& kind) {
        for (const Counted& counted : what) {
            if (counted.kind.empty() || counted.kind == key_of(kind)) {
                achieve(hero, counted.achievement);
            }
        }
    };
}

// Gives the level as a total and not as an increase, so it can run after each defeat: achieve_all
// ignores a total that isn't higher than the stored one.
void count_level(Hero& hero) {
    for (int64_t achievement : {1, 2, 3}) {
        achieve_all(hero, achievement, hero.level());
    }
}

void count_map(Hero& hero) {
    constexpr int64_t THE_FOREST = 31, ALL_MAPS = 32;
    Record& seen = record_in(hero.kept(), "maps");
    // The record serves as a set: a map visited again keeps its one key. Visiting 1,0 then 2,0
    // then 1,0 makes a size of 2. The key goes in before the size is read, so the present map
    // counts.
    seen[key_of(hero.area->id)] = true;
    auto maps = int64_t(seen.size());
    achieve_all(hero, THE_FOREST, seen.contains("2,0") ? 1 : 0);
    achieve_all(hero, ALL_MAPS, maps);
}

void watch(Hero& hero) {
    hero.defeated.connect(counter(hero, BEATEN));
    hero.defeated.connect([&hero](const Value&) { count_level(hero); });
    hero.picked_up.connect(counter(hero, PICKED_UP));
    hero.used.connect(counter(hero, USED));
    hero.won_duel.connect([&hero] {
        for (int64_t achievement : {21, 22, 23}) {
            achieve(hero, achievement);
        }
    });
}

void land(Hero& hero) {
    // The starting state goes out before the counting below, which may itself complete something
    // and send newer points and titles.
    if (hero.player->is_new) {
        tell_points(hero);
        tell_titles(hero);
    }
    count_level(hero);
    count_map(hero);
}

struct Achievements {
    explicit Achievements(World& world) {
        world.arrived.connect(watch);
        world.landed.connect(land);
        world.on("sys/1411", choose_title);
        world.on("sysInfo/act", answer);
    }
};
const WorldPart<Achievements> MADE;

}  // namespace

// Builds on the stored count, which stops at "r", so further calls after completion have no
// effect.
void achieve(Hero& hero, int64_t id, int64_t more) { achieve_all(hero, id, count_of(hero, id) + more); }

// Stores a new total, cut to what the achievement needs, and only if it is higher than before. If
// 10 are needed and 9 are stored, a total of 12 stores 10 and completes it. A later total of 13 is
// cut to 10 again, is no higher, and returns early, which is why completion is told once.
void achieve_all(Hero& hero, int64_t id, int64_t so_far) {
    const Value& one = achievement(id);
    int64_t count = std::min(so_far, integer(one, "r"));
    if (count <= count_of(hero, id)) {
        return;
    }
    // Has to come before the test below, since has reads the stored count.
    counts(hero)[std::to_string(id)] = count;
    if (has(hero, one)) {
        tell_done(hero, one);
    } else {
        hero.say(relayed("NET_MSG_ACTIVITY_UPDATE_VALUE", ByteRecord(16).u32(8, id).u32(12, count)));
    }
}

}  // namespace gateway
