// The page on which players look for a party or for members, see src/service/feed.h. Whoever wants to join a party is
// named to its leader, whose client invites him.
#include "engine/base/text.h"
#include "engine/base/timers.h"
#include "gateway/world/parties.h"
#include "gateway/world/typed.h"
#include "gateway/world/world.h"

#include <algorithm>
#include <array>
#include <map>

namespace gateway {
namespace {

struct Notice {
    // Zero for the notices in OTHERS, which belong to no character.
    int64_t by;  // the character
    std::string name, text;
    bool wants_members = true;  // otherwise a party
};

// Who wants what, from those who are never there.
constexpr std::array<std::tuple<std::string_view, std::string_view, bool>, 5> OTHERS{
    {{"พายุหมุน", "ลงถ้ำโคม ขาดคนรักษา 1", true},
     {"ตะวันรอน", "เก็บเลเวล 40+ ถึงเที่ยงคืน", true},
     {"เกสรลม", "ช่วยเพิ่มเลือดได้ ไปไหนก็ได้", false},
     {"หินผา", "ตีบอสตอนสองทุ่ม", true},
     {"ฝนเดือนหก", "เลเวล 47 หาปาร์ตี้ประจำ", false}}};

// Holds the notices of all players and, for each reader, the tab and page he is on. The buttons of
// the page carry short texts such as "tab 1" or "join 900001", which come back as "t" in the next
// command; answer() acts on them and then sends the page again with the outcome at its end.
// Parties are only looked up here, and the joining itself goes through an invitation.
class Finder {
public:
    explicit Finder(World& world) : _world(world), _parties(world.part<Parties>()) {
        world.on("feed/party", this, &Finder::answer);
        constexpr int64_t FIRST_FELLOW = 900'001;
        _notices = {{FIRST_FELLOW, "ต้นกล้า", "ล่าไก่หัวร้อนในทุ่ง มาด้วยกัน"},
                    {FIRST_FELLOW + 1, "น้ำค้าง", "ใครไปทุ่งปุยนุ่นบ้าง", false}};
        for (const auto& [name, text, wants_members] : OTHERS) {
            _notices.push_back({0, std::string(name), std::string(text), wants_members});
        }
    }

private:
    void answer(Hero& hero, const Value& command) {
        std::vector<std::string> pressed = split(text(command, "t"), " ");
        // The second word means a tab, a page or a character, depending on the first. Without one
        // it is 0.
        int64_t number = pressed.size() > 1 ? whole_number(pressed[1]) : 0;
        std::string result;
        Reader& reader = _readers[hero.id()];
        if (pressed[0] == "tab") {
            // Another tab begins at its first page, since the old page number belonged to a list
            // of another length.
            reader = {number, 0};
        } else if (pressed[0] == "page") {
            reader.page = number;
        } else if (pressed[0] == "post" || pressed[0] == "search") {
            result = post(hero, typed(text(command, "v")), pressed[0] == "post");
        } else if (pressed[0] == "remove") {
            remove_notice(hero.id());
            result = "R|s|ลบประกาศแล้ว\n";
        } else if (pressed[0] == "join") {
            result = join(hero, number);
        }
        show(hero, result);
    }

    struct Reader {
        int64_t tab = 0, page = 0;
    };

    void remove_notice(int64_t by) {
        std::erase_if(_notices, [by](const Notice& one) { return one.by == by; });
    }

    std::string post(Hero& hero, std::string words, bool wants_members) {
        if (words.empty()) {
            return "R|r|พิมพ์ข้อความก่อนนะ\n";
        }
        // Each character has one notice at a time, and join() relies on that when it takes the
        // first one by its writer. Empty words return before this, so they don't cost him his old
        // notice.
        remove_notice(hero.id());
        _notices.insert(_notices.begin(), {hero.id(), std::string(hero.name()), std::move(words), wants_members});
        // Runs on the hero's own life because it goes on using him after the wait.
        hero.life.start(find_somebody_for(hero));
        return "R|g|ลงประกาศแล้ว\n";
    }

    // One of those who play by themselves likes to come.
    Task<> find_somebody_for(Hero& hero) {
        constexpr double A_WHILE = 6;
        constexpr std::string_view WHO = "น้ำค้าง";
        co_await seconds(A_WHILE);
        // Looked for only after the wait, in the area where the hero is by then. If the fellow
        // isn't there or has found a party meanwhile, nothing happens.
        const Hero* fellow = hero.area->hero(WHO);
        if (fellow && !_parties.of(*fellow)) {
            ask_to_join(*fellow, hero);
        }
    }

    // With whoever wrote that notice.
    std::string join(Hero& hero, int64_t writer) {
        auto notice = std::ranges::find(_notices, writer, &Notice::by);
        // The notice alone isn't enough: its writer has to be in the same area. So notices by 0
        // end here unless someone near has that id, and so does one's own.
        Hero* other = somebody_near(hero, writer);
        if (notice == _notices.end() || !other || other == &hero) {
            return "R|r|ผู้ประกาศไม่อยู่แล้ว\n";
        }
        // The writer looks for a party, so the roles are turned round: the J line goes back to the
        // hero who pressed, and names the writer as the one to invite.
        if (!notice->wants_members) {
            return "J|" + std::to_string(writer) + "\n";
        }
        if (_parties.of(hero)) {
            return "R|o|คุณอยู่ในปาร์ตี้แล้ว\n";
        }
        ask_to_join(hero, *other);
        return "R|g|ส่งคำขอถึง " + notice->name + " แล้ว รอคำเชิญ\n";
    }

    static Hero* somebody_near(const Hero& hero, int64_t id) {
        std::vector<Hero*> all = hero.area->all<Hero>();
        auto found = std::ranges::find(all, id, [](const Hero* one) { return one->id(); });
        return found == all.end() ? nullptr : *found;
    }

    // Who plays by himself invites as a client would.
    void ask_to_join(const Hero& who, Hero& leader) {
        // A player's client gets the page with the J line, at the tab and page the leader had
        // open. For the others the command is given here, with the same "cha" that Parties::invite
        // reads; the 5 in front makes the party roll dice.
        if (leader.player) {
            show(leader, "J|" + std::to_string(who.id()) + "\n");
        } else {
            _world.act(leader, {{"c", "partyInvite"}, {"cha", who.id()}, {"opt", {5, 1, 1}}});
        }
    }

    std::string summary() const {
        return _notices.empty() ? "ยังไม่มีประกาศ ลงประกาศแรกได้เลย"
                                : format("มี %d ประกาศ · แตะปุ่มเพื่อขอเข้าร่วมหรือชวน", _notices.size());
    }

    void show(Hero& hero, const std::string& more) {
        constexpr size_t TO_A_PAGE = 4;
        constexpr std::array<std::string_view, 3> TABS{"ทั้งหมด", "หาสมาชิก", "หาปาร์ตี้"};
        Reader& reader = _readers[hero.id()];
        std::vector<const Notice*> shown;
        bool has_own = false;
        for (const Notice& notice : _notices) {
            // Looked for among all notices, whatever the tab, so that his own is found even where
            // it isn't shown.
            has_own = has_own || notice.by == hero.id();
            // Tab 0 shows all, tab 1 those who want members, and any other those who want a party.
            if (reader.tab == 0 || notice.wants_members == (reader.tab == 1)) {
                shown.push_back(&notice);
            }
        }
        // Rounded up: 7 notices make (7 + 3) / 4 = 2 pages. An empty list still has one, so that
        // the last page below is never less than 0.
        size_t pages = std::max<size_t>((shown.size() + TO_A_PAGE - 1) / TO_A_PAGE, 1);
        // The number comes from the client or from a time when the list was longer, so it is
        // brought into range here: of 2 pages, -1 gives the first and 9 the last.
        size_t page = std::min(size_t(std::max<int64_t>(reader.page, 0)), pages - 1);
        std::string lines = format("E|1\nA|%d\nS|g|%s\n", has_own ? 2 : 1, summary());
        for (size_t i = 0; i < TABS.size(); ++i) {
            lines += format("G|%s|tab %d|%d\n", TABS[i], i, int64_t(i) == reader.tab ? 1 : 0);
        }
        // With 7 notices the second page runs from 4 up to min(8, 7), and so shows three.
        for (size_t i = page * TO_A_PAGE; i < std::min((page + 1) * TO_A_PAGE, shown.size()); ++i) {
            lines += line_of(*shown[i], hero.id());
        }
        // An empty text stands for no page on that side. The numbers shown count from 1, those in
        // the buttons from 0.
        lines += format("P|หน้า %d/%d|%s|%s\n", page + 1, pages, page > 0 ? format("page %d", page - 1) : "",
                        page + 1 < pages ? format("page %d", page + 1) : "");
        lines += "I|40\nB|ประกาศหาสมาชิก|post\nB|ประกาศหาปาร์ตี้|search\nN|finder|ลงประกาศหาเพื่อนร่วมทางได้แล้ว\n";
        hero.say({{"t", "feed"}, {"kind", "party"}, {"text", lines + more}});
    }

    static std::string line_of(const Notice& notice, int64_t reader) {
        // One's own notice gets a button that removes it, any other one that carries its writer's
        // number back to answer().
        std::string button = notice.by == reader
                                 ? "||ลบ|remove"
                                 : format("%s|join %d", notice.wants_members ? "ขอเข้าร่วม" : "ชวน", notice.by);
        return format("W|%s|%s|%s|%s\n", notice.wants_members ? "y" : "b", notice.text,
                      notice.name + (notice.wants_members ? " · หาสมาชิก" : " · หาปาร์ตี้"), button);
    }

    World& _world;
    Parties& _parties;
    std::vector<Notice> _notices;
    std::map<int64_t, Reader> _readers;  // by character
};

const WorldPart<Finder> MADE;

}  // namespace
}  // namespace gateway
