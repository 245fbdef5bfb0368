// Members who play somewhere else: they exist only in the list of their club. Two find their way into every club soon
// after its founding. They come and go, and write a line now and then.
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "gateway/characters.h"
#include "gateway/world/clubs.h"

#include <array>

namespace gateway {
namespace {

constexpr size_t COMPANY = 2;
constexpr std::array<std::string_view, 8> NAMES{"ปลาทู", "ข้าวปั้น", "มะลิ", "ก้านกล้วย", "ตะวัน", "หมอกเช้า", "ถั่วแดง", "ขนมชั้น"};
constexpr std::array<std::string_view, 3> GREETINGS{"มาแล้วจ้า มีใครอยู่บ้าง", "หวัดดีทุกคน", "กลับมาแล้ว วันนี้ทำอะไรกันดี"};
constexpr std::array<std::string_view, 5> WORDS{"ใครว่างไปตีปุยนุ่นกันไหม", "โลโก้คลับเราน่ารักดีนะ", "เมื่อกี้เกือบได้ของดีแล้วเชียว",
                                                "ใครมียาเหลือ แบ่งหน่อย", "เย็นนี้รวมพลที่ลานนะ"};

template <size_t N>
std::string_view any(const std::array<std::string_view, N>& of) {
    return of[size_t(random_integer(0, int64_t(N) - 1))];
}

Value member(std::string_view name) {
    return {{"name", name}, {"lv", random_integer(5, 40)}, {"grade", 0}, {"nick", ""}, {"elsewhere", true}};
}

void say(const Club& club, const Value& who, std::string_view words) {
    club.tell({{"t", "chat"}, {"type", 6}, {"name", at(who, "name")}, {"text", words}});
}

void come(const Club& club, int64_t id, Record& who) {
    who["online"] = true;
    who["map"] = {random_integer(1, 2), 0};
    who["ch"] = 0;
    club.tell(club_news("chaOn", {{"db", id}, {"map", who["map"]}, {"ch", 0}}));
    say(club, who, any(GREETINGS));
}

void go(const Club& club, int64_t id, Record& who) {
    who["online"] = false;
    club.tell(club_news("chaOff", {{"db", id}}));
}

void join(const Club& club) {
    constexpr int64_t FIRST = 900'100, EACH = 10;
    auto number = integer(club.kept(), "company");
    club.kept()["company"] = number + 1;
    int64_t id = FIRST + club.id() * EACH + number;
    std::string_view name = NAMES[size_t(club.id() * int64_t(COMPANY) + number) % NAMES.size()];
    club.members()[std::to_string(id)] = member(name);
    club.note(format("%s เข้าร่วมคลับ", name));
    club.tell({{"t", "clubMembers"}, {"list", List{club.card(id)}}});
    come(club, id, record_in(club.members(), std::to_string(id)));
}

// One thing at a time, as long as somebody is there to see it.
void live(World& world, const Club& club) {
    std::vector<int64_t> company;
    bool has_players = false;
    for (const auto& [id, one] : club.members()) {
        const Hero* hero = world.hero(whole_number(id));
        has_players = has_players || (hero && hero->player);
        if (truth(one, "elsewhere")) {
            company.push_back(whole_number(id));
        }
    }
    if (!has_players) {
        return;
    }
    if (integer(club.kept(), "company") < int64_t(COMPANY)) {
        return join(club);
    }
    if (company.empty()) {
        return;  // they were sent away
    }
    int64_t id = company[size_t(random_integer(0, int64_t(company.size()) - 1))];
    Record& who = record_in(club.members(), std::to_string(id));
    if (!truth(who, "online")) {
        come(club, id, who);
    } else if (random_real() < 0.6) {
        say(club, who, any(WORDS));
    } else {
        go(club, id, who);
    }
}

Task<> live_on(World& world) {
    while (true) {
        co_await seconds(random_real(15, 35));
        std::vector<int64_t> ids;
        for (const auto& [id, club] : world.common("clubs")) {
            ids.push_back(whole_number(id));
        }
        for (int64_t id : ids) {
            live(world, {world, id});
        }
    }
}

class ClubCompany {
public:
    explicit ClubCompany(World& world) {
        // Nothing happens before somebody has come.
        world.landed.connect([this, &world](Hero&) {
            if (!std::exchange(_lives, true)) {
                _life.start(live_on(world));
            }
        });
    }

private:
    bool _lives = false;
    Life _life;
};

const WorldPart<ClubCompany> MADE;

}  // namespace

void found_rivals(World& world) {
    Club club(world, RIVALS);
    if (club.exists()) {
        return;
    }
    Value master = member("ชาเย็น");
    club.kept() = {{"name", "ดาวเหนือ"},
                   {"master", RIVAL_MASTER},
                   {"masterName", "ชาเย็น"},
                   {"rank", 2},
                   {"notice", ""},
                   {"company", int64_t(COMPANY)},
                   {"members", {{std::to_string(RIVAL_MASTER), std::move(master)}}}};
}

bool plays_elsewhere(const World& world, const Value& who) {
    for (const auto& [club, kept] : world.common("clubs")) {
        for (const auto& [id, member] : record(kept, "members")) {
            bool meant = same(who, whole_number(id)) || same(who, at(member, "name"));
            if (meant && truth(member, "elsewhere") && truth(member, "online")) {
                return true;
            }
        }
    }
    return false;
}

}  // namespace gateway
