// How a club lives: its notice and its members' nicknames, its grades and what each may do, its mark, who leads it, and
// how it ends.
#include "engine/base/bytes.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "gateway/characters.h"
#include "gateway/world/clubs.h"

#include <algorithm>
#include <array>

namespace gateway {
namespace {

// Codes are read together with the kind of message: 2 is MAY_NOT here, but some functions below
// have their own 2, such as TOO_SOON or CALLED_OFF.
constexpr int FAILED = 0, DONE = 1, MAY_NOT = 2;
// Bits of a grade's "flag", tested by Club::may. The other bits that grades carry aren't checked
// in these functions.
enum Right { NOTICE = 4, MARK = 8, GRADE = 64 };

// Gives the kept entry itself, so writing through the pointer changes the club. Null if nobody
// with that id is a member.
Record* member(const Club& club, int64_t id) {
    auto found = club.members().find(std::to_string(id));
    return found == club.members().end() ? nullptr : &found->value().as_object();
}

// New clubs have five grades: each may a little more than the one below.
List& grades(const Club& club) {
    // With the bits above, 128 and 129 allow none of the three. 135 is 128 + 4 + 2 + 1, so it
    // allows the notice, and 4095 - 16 has all three.
    constexpr std::array<int, 5> RIGHTS{0, 128, 129, 135, 4095 - 16};
    List& all = list_in(club.kept(), "grades");
    // Starts at the present size, so it adds just the missing grades and leaves changed names and
    // flags alone. Calling it again does nothing.
    for (size_t i = all.size(); i < RIGHTS.size(); ++i) {
        all.push_back({{"name", ""}, {"flag", RIGHTS[i]}});
    }
    return all;
}

// A kite over a green hill, for those who never drew one.
std::string first_mark() {
    // Four bytes for each of 16 x 11 points make 704, the size that take_mark demands.
    constexpr int WIDTH = 16, HEIGHT = 11, HILL = 8;
    std::string bytes;
    for (int row = 0; row < HEIGHT; ++row) {
        for (int column = 0; column < WIDTH; ++column) {
            // Points within three steps of column 9, row 3 are the kite. It is tested before the
            // tail, so at column 9 row 6 is still kite and row 7 is tail.
            bool kite = std::abs(column - 9) + std::abs(row - 3) <= 3, tail = column == 9 && row < HILL && row > 5;
            // Appending stops at a zero byte, so a colour that contains one would shorten the
            // picture.
            bytes += kite          ? "\x4d\xd3\xff\xff"
                     : tail        ? "\xff\xff\xff\xff"
                     : row >= HILL ? "\x5a\x8f\x1f\xff"
                                   : "\xff\xb8\x4a\xff";
        }
    }
    return to_base64(bytes);
}

Value info(const Club& club) {
    const Record& kept = club.kept();
    Record fields{{"id", club.id()}};
    // A key the club doesn't have yet goes out as 0, so the message has the same fields for old
    // and new clubs.
    for (std::string_view key :
         {"name", "master", "masterName", "rank", "markVer", "cd", "dis", "org", "w", "l", "d"}) {
        fields[key] = kept.contains(key) ? kept.at(key) : Value(0);
    }
    return club_news("clubInfo", std::move(fields));
}

Value more_info(const Club& club) {
    const Record& kept = club.kept();
    return club_news(
        "clubInfoEx",
        {{"notice", text(kept, "notice")}, {"at", integer(kept, "noticeAt")}, {"by", text(kept, "noticeBy")}});
}

// ---- words

void write_notice(World&, const Club& club, Hero& hero, const Value& command) {
    if (!club.may(hero, NOTICE)) {
        return club_answer(hero, "noticeFb", MAY_NOT);
    }
    constexpr size_t LONGEST = 200;
    Record& kept = club.kept();
    // Text that is too long is shortened, not refused. The answer below therefore carries the kept
    // text, not what was sent.
    kept["notice"] = text_cut(text(command, "text"), LONGEST);
    kept["noticeAt"] = int64_t(unix_time());
    kept["noticeBy"] = hero.name();
    club.note(format("%s แก้ประกาศคลับ", hero.name()));
    club_answer(hero, "noticeFb", DONE, {{"text", kept["notice"]}});
    club.tell(more_info(club));
}

void take_nick(World&, const Club& club, Hero& hero, const Value& command) {
    constexpr size_t LONGEST = 12;
    constexpr int BAD = 6;
    // on_club has already found him among the members, so the entry that member() looks up further
    // down is there and isn't checked for null.
    int64_t id = hero.id();
    std::string_view nick = text(command, "nick");
    if (nick.empty() || text_length(nick) > LONGEST) {
        return club_answer(hero, "nickFb", BAD);
    }
    (*member(club, id))["nick"] = nick;
    club_answer(hero, "nickFb", DONE, {{"nick", nick}});
    club.tell({{"t", "clubMembers"}, {"list", List{club.card(id)}}});
    // Comes after the nickname is stored, because show_plate reads it from the member's entry and
    // compares it with the plate he had.
    show_plate(club, hero);
}

void tell_log(World&, const Club& club, Hero& hero, const Value&) {
    // One message an entry, oldest first, because Club::note appends at the end.
    for (const Value& entry : list(club.kept(), "log")) {
        hero.say(club_news("log", entry.as_object()));
    }
}

void tell_online(World&, const Club& club, Hero& hero, const Value&) {
    List all;
    for (const auto& [id, known] : club.members()) {
        // Pairs of id and whether he is online. The ids are text as keys and become numbers again
        // here.
        all.push_back({whole_number(id), club.is_online(whole_number(id))});
    }
    hero.say(club_news("clubOnline", {{"list", std::move(all)}}));
}

// ---- the mark

void show_mark(World& world, Hero& hero, const Value& command) {
    // Registered without on_club, so those who are in no club can ask too, and about clubs other
    // than their own.
    int64_t id = integer(command, "id");
    const Value& club = at(world.common("clubs"), std::to_string(id));
    // Once club 1 has a "mark" of its own, that one is sent instead of the kite.
    bool is_first = id == 1 && !as_record(club).contains("mark");
    hero.say({{"t", "clubMark"},
              {"club", id},
              {"own", club_of(world, hero).id() == id},
              {"ver", integer(club, "markVer")},
              {"argb", is_first ? first_mark() : std::string(text(club, "mark"))}});
}

void take_mark(World& world, const Club& club, Hero& hero, const Value& command) {
    constexpr size_t BYTES = 704;
    constexpr int TOO_SOON = 2;
    constexpr double PAUSE = 120;
    std::string_view mark = text(command, "argb");
    Record& kept = club.kept();
    bool fits = club.may(hero, MARK) && from_base64(mark).size() == BYTES;
    // A missing right or a wrong size is answered with FAILED, even during the pause. TOO_SOON
    // means that the mark itself would do: after a change at 1000, one at 1119 is too soon and one
    // at 1120 is taken.
    if (!fits || unix_time() - real(kept, "markAt") < PAUSE) {
        return club_answer(hero, "markFb", fits ? TOO_SOON : FAILED);
    }
    kept["mark"] = mark;
    kept["markAt"] = int64_t(unix_time());
    // Has to grow before the messages below. The head carries it, and show_plate sends a plate
    // again because this number differs from the last one.
    kept["markVer"] = integer(kept, "markVer") + 1;
    club.note(format("%s เปลี่ยนโลโก้คลับ", hero.name()));
    club_answer(hero, "markFb", DONE);
    club.tell(club.head());
    for (const auto& [id, known] : club.members()) {
        if (Hero* other = world.hero(whole_number(id))) {
            show_plate(club, *other);
        }
    }
}

// ---- grades

void name_grade(World&, const Club& club, Hero& hero, const Value& command) {
    // A missing index becomes -1, which the range check refuses. With five grades, 0 to 4 pass.
    int64_t i = integer(command, "i", -1);
    bool may = club.may(hero, GRADE) && i >= 0 && i < int64_t(grades(club).size());
    // He is answered either way. The members hear of it below only if the name was changed.
    hero.say(club_news("gradeNameFb", {{"ok", may}}));
    if (may) {
        grades(club)[size_t(i)].as_object()["name"] = text(command, "name");
        club.tell(club_news("gradeName", {{"i", i}, {"name", text(command, "name")}}));
    }
}

void set_rights(World&, const Club& club, Hero& hero, const Value& command) {
    // Refused without an answer, unlike the name of a grade.
    if (!club.may(hero, GRADE)) {
        return;
    }
    List& all = grades(club);
    List told;
    for (const Value& entry : list(command, "list")) {
        // An entry is a pair of index and flag. One with an unusable index is skipped, and the
        // rest still count.
        int64_t i = as_integer(at(entry, size_t(0)), -1), flag = as_integer(at(entry, 1));
        if (i >= 0 && i < int64_t(all.size())) {
            all[size_t(i)].as_object()["flag"] = flag;
            told.push_back({i, flag});
        }
    }
    // Tells what was really set, so skipped entries aren't in the list.
    club.tell(club_news("gradeFlags", {{"list", std::move(told)}, {"by", hero.name()}}));
}

void promote(World&, const Club& club, Hero& hero, const Value& command) {
    int64_t id = integer(command, "db"), i = integer(command, "i", -1);
    Record* known = member(club, id);
    // The grade is an index into the club's grades, where Club::may looks up the flag. It doesn't
    // limit the master, who may do everything whatever his grade.
    if (club.may(hero, GRADE) && known && i >= 0 && i < int64_t(grades(club).size())) {
        (*known)["grade"] = i;
        club.tell(club_news("memberGrade", {{"db", id}, {"i", i}}));
    }
}

void give_disc(World&, const Club& club, Hero& hero, const Value& command) {
    constexpr int TAKEN_BACK = 3;
    int64_t id = integer(command, "db");
    // Taking it back must name a member as well, since this check comes before "on" is read.
    if (!club.is_master(hero) || !member(club, id)) {
        return club_answer(hero, "cdFb", MAY_NOT);
    }
    bool gets = truth(command, "on");
    // There is one holder at a time: giving it to another member replaces the last, and 0 means
    // nobody.
    club.kept()["cd"] = gets ? id : 0;
    club_answer(hero, "cdFb", gets ? DONE : TAKEN_BACK);
    club.tell(club_news("cdCert", {{"db", gets ? id : 0}}));
}

// ---- who leads

void offer_lead(World& world, const Club& club, Hero& hero, const Value& command) {
    constexpr int REFUSED = 2, NO_MASTER = 3, OFFLINE = 4, AT_WAR = 6;
    int64_t id = integer(command, "db");
    Hero* other = member(club, id) ? world.hero(id) : nullptr;
    bool only_listed = !other && club.is_online(id);  // those who exist nowhere else are too modest
    // The first problem that applies is told. A member whose entry says he is online, but who has
    // no Hero, gives REFUSED, and one who is simply away gives OFFLINE.
    int problem = !club.is_master(hero)      ? NO_MASTER
                  : only_listed              ? REFUSED
                  : !other || other == &hero ? OFFLINE
                  : is_at_war(club)          ? AT_WAR
                                             : 0;
    if (problem != 0) {
        return club_answer(hero, "authFb", problem);
    }
    // Nothing changes hands yet. There is room for one heir, so a new offer replaces the last, and
    // the master hears the outcome from take_lead.
    club.kept()["heir"] = id;
    other->say(club_news("authAsk"));
}

void take_lead(World& world, const Club& club, Hero& hero, const Value& command) {
    constexpr int REFUSED = 2;
    Record& kept = club.kept();
    // Anyone but the one who was asked last is ignored.
    if (integer(kept, "heir") != hero.id()) {
        return;
    }
    // Cleared whatever he says, so an offer can be answered once.
    kept["heir"] = 0;
    bool agrees = truth(command, "ok");
    // Must come before "master" is overwritten, or the answer would go to the new master instead
    // of the one who offered.
    if (Hero* before = world.hero(integer(kept, "master"))) {
        club_answer(*before, "authFb", agrees ? DONE : REFUSED);
    }
    if (agrees) {
        kept["master"] = hero.id();
        kept["masterName"] = hero.name();
        club.note(format("%s เป็นหัวหน้าคลับคนใหม่", hero.name()));
        club.tell(club_news("authNew", {{"db", kept["master"]}}));
    }
}

// ---- the end

constexpr int TO_CHANGE_ONES_MIND = 10;

void plan_end(World&, const Club& club, Hero& hero, const Value& command) {
    constexpr int CALLED_OFF = 2, AT_WAR = 3;
    bool stays = truth(command, "cancel");
    // A war blocks calling it off as well as planning it.
    if (!club.is_master(hero) || is_at_war(club)) {
        return club_answer(hero, "disFb", club.is_master(hero) ? AT_WAR : FAILED);
    }
    int64_t end = stays ? 0 : int64_t(unix_time()) + TO_CHANGE_ONES_MIND;
    // "dis" is the moment that members are told, while "left" is what end_clubs counts down. Asked
    // at 1000, they become 1010 and 10. Both go to 0 when it is called off.
    club.kept()["dis"] = end;
    club.kept()["left"] = stays ? 0 : TO_CHANGE_ONES_MIND;  // seconds
    club_answer(hero, "disFb", stays ? CALLED_OFF : DONE, {{"at", end}});
    club.tell(club_news("disInfo", {{"at", end}}));
}

Task<> end_clubs(World& world) {
    while (true) {
        co_await seconds(1);
        // Gathered first, because dissolve removes the club from the very record that the loop is
        // walking through.
        std::vector<int64_t> over;
        for (auto&& [id, club] : world.common("clubs")) {
            int64_t left = integer(club, "left");
            set(club.as_object(), "left", std::max<int64_t>(left - 1, 0));
            // Acts on the step from 1 to 0, so a club that rests at 0 isn't ended. A count of 10
            // reaches this on the tenth round.
            if (left == 1) {
                over.push_back(whole_number(id));
            }
        }
        for (int64_t id : over) {
            dissolve(world, {world, id});
        }
    }
}

class ClubWays {
public:
    explicit ClubWays(World& world) {
        on_club(world, "x43/notice", write_notice);
        on_club(world, "x43/nick", take_nick);
        on_club(world, "x43/log", tell_log);
        on_club(world, "clubOnline", tell_online);
        on_club(world, "x43/mark", take_mark);
        on_club(world, "x43/gradeName", name_grade);
        on_club(world, "x43/gradeFlag", set_rights);
        on_club(world, "x43/memberGrade", promote);
        on_club(world, "x43/cd", give_disc);
        on_club(world, "x43/auth", offer_lead);
        on_club(world, "x43/authAns", take_lead);
        on_club(world, "x43/dis", plan_end);
        world.on("clubMark", show_mark);
        _life.start(end_clubs(world));
    }

private:
    Life _life;
};

// ClubWays can't be named outside this namespace, so without this object none of its commands
// would be heard and no countdown would run.
const WorldPart<ClubWays> MADE;

}  // namespace

void show_ways(const Club& club, Hero& hero) {
    // Filled in the first time the club is shown. It has to happen before info, which would
    // otherwise send 0.
    if (!club.kept().contains("org")) {
        club.kept()["org"] = int64_t(unix_time());
    }
    hero.say(info(club));
    hero.say(more_info(club));
    // Also gives a club its grades if it has none. Club::may reads the kept list without filling
    // it, so this matters before members use their rights.
    const List& all = grades(club);
    for (size_t i = 0; i < all.size(); ++i) {
        // The index sent here is the one that clients give back when they rename a grade, change
        // its flag or promote somebody.
        hero.say(club_news("grade", {{"i", i}, {"name", at(all[i], "name")}, {"flag", at(all[i], "flag")}}));
    }
}

}  // namespace gateway
