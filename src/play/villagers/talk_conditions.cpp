/*
 * Decides which version of a dialogue a player hears and which answers he is offered. Two sources
 * are asked: a separate table of conditions, and the conditions inside the conversations, which
 * count only when the first table doesn't know the set. talk_case picks the version and talk_ok
 * then judges each answer of it, both through cond_ok, which joins the small checks on character,
 * quests, skills, bag and party. Nothing here changes the game's state, so the result holds only
 * for the moment of asking.
 */
#include "play/villagers/talk_conditions.h"

#include "core/bag.h"
#include "core/own_character.h"
#include "core/party.h"
#include "core/quests.h"
#include "engine/base/calendar.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/files/tables.h"
#include "play/villagers/talk_table.h"
#include "service/server_time.h"

#include <algorithm>

namespace velkor {
namespace {

// The tables store these as plain numbers from 0 to 5, so the order must not change.
enum Sign : int64_t { ALWAYS, EQUAL, MORE, LESS, AT_LEAST, AT_MOST };

// The last argument is the verdict for a sign outside that range. The conversations' own
// conditions let such a sign pass, those of the other table refuse it.
bool holds(int64_t sign, int64_t own, int64_t wanted, bool otherwise) {
    switch (sign) {
        case ALWAYS:
            return true;
        case EQUAL:
            return own == wanted;
        case MORE:
            return own > wanted;
        case LESS:
            return own < wanted;
        case AT_LEAST:
            return own >= wanted;
        case AT_MOST:
            return own <= wanted;
        default:
            return otherwise;
    }
}

int64_t level_of(const Record& me) { return integer(me, "level", 1); }

// ---- conditions in the table of conversations itself

bool is_for(const Record& me, const Value& condition) {
    constexpr uint32_t NOBODY = 0, ALL = 0xffffffff, ALL_OF_OLD = 0xffff;
    constexpr int64_t SCHOOLS = 3, ANY_SCHOOL = 65535;
    // Classes are a set of bits, and one shared bit is enough: a mask of 6 takes a player with 2
    // but not one with 1. Three special values of the mask stand for everybody, zero among them.
    auto classes = uint32_t(integer(condition, "cls"));
    bool any_class = classes == NOBODY || classes == ALL || classes == ALL_OF_OLD;
    int64_t school = integer(condition, "school", ANY_SCHOOL);
    return holds(integer(condition, "signLv"), level_of(me), integer(condition, "lv"), true) &&
           (any_class || (uint32_t(integer(me, "cls")) & classes) != 0) &&
           (school < 0 || school >= SCHOOLS || integer(me, "school") == school);
}

// A case whose condition fits goes before one without a condition, even if it comes later in the
// list. If neither is found the answer is 0, also for an empty list, so the index isn't proof that
// a case exists.
int64_t case_by_table(const Record& me, const List& cases) {
    auto fits = [&](const Value& one) { return at(one, "c").is_object() && is_for(me, at(one, "c")); };
    auto found = std::ranges::find_if(cases, fits);
    if (found == cases.end()) {
        found = std::ranges::find_if(cases, [](const Value& one) { return !at(one, "c").is_object(); });
    }
    return found == cases.end() ? 0 : found - cases.begin();
}

// ---- those of data/npccond.json

// Null for a set without any.
const Value& conditions_of(std::string_view set) { return at(tables().record("data/npccond.json"), lower_case(set)); }

// A list with nothing in it holds, which is how a condition leaves out a demand.
template <class Check>
bool all_of(const Value& condition, std::string_view key, Check check) {
    return std::ranges::all_of(list(condition, key), check);
}

// The level must always pass, but the second value is compared only for a player whose record has
// it; without it that part is skipped.
bool is_old_enough(const Record& me, const Value& c) {
    int64_t sign = integer(c, "se");
    return holds(integer(c, "sl"), level_of(me), integer(c, "lv"), false) &&
           (sign == ALWAYS || !me.contains("bright") || holds(sign, integer(me, "bright"), integer(c, "el"), false));
}

// Unlike in is_for, a mask of 0 fits nobody here; only a mask that is no number leaves the class
// open. A school of 3 or more, or none given, means any.
bool is_one_of(const Record& me, const Value& c) {
    constexpr int64_t SCHOOLS = 3;
    bool classes = !at(c, "cls").is_number() || (uint32_t(integer(me, "cls")) & uint32_t(integer(c, "cls"))) != 0;
    int64_t school = integer(c, "sc", SCHOOLS);
    return classes && (school >= SCHOOLS || integer(me, "school") == school);
}

// Both ends count, in whole hours of the server's time: from 9 to 17 holds until 17:59. Anything
// but a pair of hours is no restriction.
bool is_the_hour(const Value& c) {
    const List& hours = list(c, "t");
    int64_t hour = local_date(server_time()).hour;
    return hours.size() != 2 || (hour >= as_integer(hours[0]) && hour <= as_integer(hours[1]));
}

const Quests::Ended* ended(const Quests& quests, int64_t quest) {
    auto found = std::ranges::find(quests.q_ends, quest, &Quests::Ended::id);
    return found == quests.q_ends.end() ? nullptr : &*found;
}

// False both for a quest that never ended and for one that ended in failure.
bool was_completed(const Quests& quests, int64_t quest) {
    const Quests::Ended* end = ended(quests, quest);
    return end && end->completed;
}

bool is_at_step(const Quests& quests, int64_t quest, int64_t step) {
    const QuestProgress* progress = quests.progress(quest);
    return progress && progress->step == step;
}

// The pair in q needs a quest running at exactly that step. Those in dq must all have been
// completed, and those in xq be neither running nor completed, so a failed one doesn't stand in
// the way.
bool quests_fit(const Quests& quests, const Value& c) {
    const List& running = list(c, "q");
    return (running.size() != 2 || is_at_step(quests, as_integer(running[0]), as_integer(running[1]))) &&
           all_of(c, "dq", [&](const Value& quest) { return was_completed(quests, as_integer(quest)); }) &&
           all_of(c, "xq", [&](const Value& quest) {
               return !quests.progress(as_integer(quest)) && !was_completed(quests, as_integer(quest));
           });
}

bool has_learned(const Record& learned, const Value& skill) {
    constexpr int64_t LOW_BITS = 0xffff;
    const Value& level = at(learned, Id::from(skill).key());
    // Only the low 16 bits of the third entry are the level, and the stored level may be one less:
    // 0x10003 gives 3, so a stored 2 is enough.
    return level.is_number() && as_integer(level) >= (as_integer(at(skill, 2)) & LOW_BITS) - 1;
}

// Skills in sk must be learned well enough, those in xs not at all, whatever their level. Those in
// f must be active as buffs whose time hasn't run out.
bool skills_fit(const OwnCharacter& own, const Value& c) {
    auto is_held = [&](const Value& skill) {
        return std::ranges::any_of(own.buffs, [&](const Value& buff) {
            return text(buff, "key") == Id::from(skill).key() && real(buff, "until") > now();
        });
    };
    return all_of(c, "sk", [&](const Value& skill) { return has_learned(own.learned, skill); }) &&
           all_of(c, "xs", [&](const Value& skill) { return !own.learned.contains(Id::from(skill).key()); }) &&
           all_of(c, "f", is_held);
}

bool belongings_fit(const Bag& bag, const Value& c) {
    auto has = [&](const Value& item) {
        // An amount of 0 still asks for one piece.
        return bag.count_of(Id::from(item)) >= std::max<int64_t>(1, as_integer(at(item, 2)));
    };
    int64_t money = integer(c, "m");
    return all_of(c, "it", has) && (money == 0 || bag.money() >= money);
}

}  // namespace

bool may_begin(const Quests& quests, int64_t quest) {
    enum Again { AFTER_SUCCESS = 1, AFTER_FAILURE = 2 };
    if (quests.progress(quest)) {
        return false;
    }
    const Quests::Ended* end = ended(quests, quest);
    // A quest that never ended may begin without a look at its flags. After an end, the bit for
    // that kind of end decides: with fl at 1 it can be repeated after success but not after
    // failure, with 3 after both.
    return !end || (integer(quest_def(quest), "fl") & (end->completed ? AFTER_SUCCESS : AFTER_FAILURE)) != 0;
}

bool cond_ok(GameHost& game, const Value& c) {
    if (!c.is_object()) {
        return true;
    }
    const Record& me = game.own_character.me;
    // A u of 0 refuses whatever the rest says. All the other demands must hold together.
    return integer(c, "u") != 0 && is_old_enough(me, c) && is_one_of(me, c) && is_the_hour(c) &&
           quests_fit(game.quests, c) && skills_fit(game.own_character, c) && belongings_fit(game.bag, c) &&
           int64_t(list(game.party.party, "members").size()) >= integer(c, "pt");
}

int64_t npc_case(GameHost& game, std::string_view set, int64_t dialogue, int64_t count) {
    const Value& all = conditions_of(set);
    if (!all.is_object()) {
        return -1;
    }
    // Remembers the first case without a condition, in case none fits. If case 0 fails, 1 has no
    // condition and 2 fits, the result is 2; if 2 fails as well, it is 1. With no such case
    // either, it is 0.
    int64_t without = -1;
    for (int64_t i = 0; i < count; ++i) {
        const Value& condition = at(all, format("%d_%d", dialogue, i));
        if (condition.is_object() && cond_ok(game, condition)) {
            return i;
        }
        if (condition.is_null() && without < 0) {
            without = i;
        }
    }
    return std::max<int64_t>(0, without);
}

int64_t talk_case(GameHost& game, std::string_view set, int64_t dialogue) {
    const List& cases = talk_cases(set, dialogue);
    int64_t found = npc_case(game, set, dialogue, int64_t(cases.size()));
    return found >= 0 ? found : case_by_table(game.own_character.me, cases);
}

bool talk_ok(GameHost& game, std::string_view set, int64_t dialogue, int64_t case_index, const Value& answer) {
    constexpr int64_t OFFER = 3, REPORT = 4;
    std::string key = format("%d_%d_%d", dialogue, case_index, integer(answer, "n"));
    if (!cond_ok(game, at(conditions_of(set), key))) {
        return false;
    }
    switch (integer(answer, "a")) {
        case OFFER: {
            std::vector<int64_t> quests = offered_quests(answer);
            // An offer that names no quests stays open; otherwise one that can be begun is enough.
            return quests.empty() ||
                   std::ranges::any_of(quests, [&](int64_t quest) { return may_begin(game.quests, quest); });
        }
        case REPORT:
            return is_at_step(game.quests, integer(answer, "p1"), integer(answer, "p2"));
        default:
            return true;
    }
}

}  // namespace velkor
