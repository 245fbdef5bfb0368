// Competitions, dungeons, daily tasks and achievements, as the game's servers tell of them; and the way to a quest. It
// judges nothing.
#include "core/current_world.h"
#include "core/own_character.h"
#include "core/tables.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/files/tables.h"
#include "harness/fresh_hand.h"
#include "harness/scenes/cards_stages.h"
#include "harness/scenes/fed_scene.h"
#include "hud/centre_banner.h"
#include "hud/hud_feed.h"
#include "hud/map_marks.h"
#include "play/events/comp_tab.h"
#include "play/events/names.h"
#include "play/events/school_war/base_war.h"
#include "play/guide/givers.h"
#include "play/guide/guide.h"
#include "play/guide/quest_goals.h"
#include "play/guide/route.h"
#include "windows/win_layer.h"
#include "world/actors.h"
#include "world/world.h"

namespace velkor {
namespace {

constexpr int64_t OTHER = 900;
constexpr uint16_t WAR_MAP = 222, ARENA_MAP = 2;
constexpr int64_t QUEST = 1;

class EventsScene : FedScene {
public:
    explicit EventsScene(App& a) : FedScene(a, "b3_"), _home(a.own_character.map()) {}

    Task<> all() {
        co_await base_war();
        co_await arena();
        co_await dungeon();
        co_await records();
        own("map", _home.pair());
        co_await ways();
    }

private:
    Task<> competitions(std::string_view tab, std::string name) {
        open_competitions(app, tab);
        co_await picture(std::move(name));
        app.winl.close();
    }

    // The scores over the world, with large words and without.
    Task<> board(std::string_view name) {
        constexpr double PATIENCE = 30;
        if (app.part<CentreBanner>().busy()) {
            co_await picture(format("words_%s", name), 40);
        }
        co_await until([this] { return !app.part<CentreBanner>().busy(); }, PATIENCE);
        co_await picture(format("board_%s", name), 70);
    }

    // ---- the schools' war

    Task<> base_war() {
        own("map", List{WAR_MAP, 0});
        constexpr uint32_t RUNS = 2;
        packet("NET_MSG_CTF_SYNC_STATUS_AC", ByteRecord(84)
                                                 .u32(8, RUNS)
                                                 .u32(12, int64_t(unix_time()) - 600)
                                                 .u16(16, 150)
                                                 .u16(18, NO_SCHOOL)
                                                 .u32(32, 45)
                                                 .u32(36, 1)
                                                 .u32(64, 30));
        for (uint32_t i = 0; i < BaseWar::STONES; ++i) {
            constexpr std::array<uint32_t, BaseWar::STONES> OWNERS{0, 1, NO_SCHOOL};
            packet("NET_MSG_CTF_CROW_AUTHED", ByteRecord(48)
                                                  .u16(16, 51)
                                                  .u16(18, 29 + i)
                                                  .u32(20, 5000 - 1500 * i)
                                                  .u32(24, 3000 + 800 * i)
                                                  .u32(28, 5000)
                                                  .u16(32, OWNERS[i]));
        }
        ByteRecord best(156);
        best.u32(8, 3);
        constexpr std::array<uint32_t, 3> CLASSES{2, 256, 1};
        constexpr std::array NAMES{"Malila", "Saithan", "Ploy"};
        for (uint32_t i = 0; i < 3; ++i) {
            size_t at = 12 + 48 * i;
            best.u16(at, i).u32(at + 4, CLASSES[i]).text(at + 8, 33, NAMES[i]);
        }
        packet("NET_MSG_CTF_RANKING_FAC", best);
        co_await board("ctf");
        co_await competitions("ctf", "comp_ctf");
        co_await war_results();

        const Actor* other = world().actors.pcs.find(OTHER);
        std::optional<bool> foe = other ? app.part<BaseWar>().ctf_foe(*other) : std::nullopt;
        log_info("CTFFOE " + (foe ? format("%s", *foe) : "-"));
        own("map", List{ARENA_MAP, 0});
    }

    Task<> war_results() {
        ByteRecord result(224);
        result.u16(8, 1).u32(12, 2);
        for (uint32_t i = 0; i < 2; ++i) {
            size_t at = 16 + 104 * i;
            result.u32(at, 5 + i).u32(at + 4, 2).u32(at + 12, 12'000 * (i + 1)).u32(at + 20, 300 - 50 * i);
            result.u32(at + 28, 2).u16(at + 32, i).text(at + 34, 33, i == 0 ? "Malila" : "Saithan");
        }
        packet("NET_MSG_CTF_STATISTICS_FC", result);
        co_await picture("ctf_res");
        app.winl.close();
    }

    // ---- the clubs' arena, and matches for which one registers

    void announce(int64_t id, int64_t map, std::array<std::string_view, 3> names, List times, int64_t places) {
        packet("NET_MSG_GCTRL_MATCHING_MSGPACK_SYSTEM", {12,
                                                         0,
                                                         id,
                                                         1,
                                                         0,
                                                         {map, 0},
                                                         names[0],
                                                         names[1],
                                                         names[2],
                                                         "",
                                                         "",
                                                         "",
                                                         0,
                                                         std::move(times),
                                                         0,
                                                         0,
                                                         0,
                                                         0,
                                                         places});
    }

    Task<> arena() {
        ByteRecord points(172);
        points.u32(16, 12).u32(20, 30).u32(24, 3);
        for (uint32_t i = 0; i < 3; ++i) {
            size_t at = 28 + 48 * i;
            points.u32(at + 4, 100 + i).u32(at + 8, 80 + 15 * i).text(at + 12, 33, "Club" + std::to_string(i));
        }
        packet("NET_MSG_GCTRL_INSTANCE_CONTENTS", points);
        announce(7, 180, {"CVC_MAIN", "CVC_LOBBY", CLUB_ARENA}, {{1, 21, 20, 30}, {4, 21, 20, 30}}, 40);
        announce(8, 190, {"CTF_MAIN", "CTF_LOBBY", BASE_WAR}, {{0, 14, 0, 30}}, 10);
        co_await board("arena");
        co_await competitions("arena", "comp_arena");
        co_await competitions("tour", "comp_tour");

        packet("NET_MSG_GCTRL_MATCHING_SYSTEM", ByteRecord(25).u32(8, 8).u32(16, 8).f32(20, 15));
        co_await picture("ruok");
        co_await press("ไม่เข้า");
        packet("NET_MSG_GCTRL_INSTANCE_SYSTEM_MSGPACK", {26, 0, "จะออกจากสนามเลยไหม", "ออก", "อยู่ต่อ", 1, 5, 9, 0, 20});
        co_await picture("timer");
        co_await press("อยู่ต่อ");
    }

    // ---- dungeons, and what has been achieved

    Task<> dungeon() {
        constexpr int WORDS_OF_THE_DUNGEON = 2;
        packet("NET_MSG_GCTRL_INSTANCE_SYSTEM_MSGPACK", {21, 0, {"WIND_RISES", WORDS_OF_THE_DUNGEON, 0, List()}});
        packet("NET_MSG_PVE_ENTRANCE_STATE_FC", {3, 5, 600, 4});
        co_await show("PVE", "pve");
    }

    Task<> records() {
        ByteRecord tasks(140);
        tasks.u32(12, 2).u32(16, 2);
        tasks.u32(24, 0).u32(28, 0).u32(32, 30).u32(36, 30).u32(40, 1).u32(44, 10).u32(52, 50'000);
        tasks.u32(84, 1).u32(88, 3).u32(92, 5).u32(96, 2).u32(104, 10).u32(112, 50'000).u16(120, 1).u16(122, 30);
        packet("NET_MSG_ATTENDANCE_SYNC_FAC", tasks);
        co_await show("ATTEND", "att");

        ByteRecord titles(116);
        titles.u16(8, 1).u16(10, 1).u32(12, 2);
        for (uint32_t i = 0; i < 2; ++i) {
            size_t at = 20 + 48 * i;
            titles.u32(at, i).u32(at + 4, i + 1).u32(at + 8, i == 0 ? 1 : 0);
            titles.text(at + 12, 36, format("ACTIVITY_REWARDTITLE_0_%d", i));
        }
        packet("NET_MSG_ACTIVITY_REWARD_BADGE_SYNC", titles);
        co_await show("RECORD", "rec");
        co_await show("TITLE", "title");
        std::array<int, SCHOOLS.size()> owned = app.part<BaseWar>().owned();
        log_info(format("B3 seen %d title %s owned [%d, %d, %d]", heard(), text(app.own_character.me, "title"),
                        owned[0], owned[1], owned[2]));
    }

    // ---- where to go

    // The first one that is not next door.
    std::vector<RouteStep> far_route() const {
        for (const auto& [key, gates] : tables().record("data/gates.json")) {
            std::vector<RouteStep> route = find_route(app.tables, _home, {Id::from_key(key)});
            if (route.size() >= 2) {
                return route;
            }
        }
        return {};
    }

    Task<> ways() {
        std::vector<std::string> maps{_home.key()};
        for (const RouteStep& step : far_route()) {
            maps.push_back(step.map.key());
        }
        bool found = maps.size() > 1;
        log_info(format("NAV here %s route to %s = %s", _home.key(), found ? maps.back() : "",
                        found ? join(maps, " > ") : ""));
        size_t marks = 0;
        for (const MapMarks* some : MapMarks::all()) {
            marks += some->find(app).size();
        }
        log_info(format("GIVERS %d marks %d", app.part<Givers>().on_map(_home).size(), marks));

        feed({{"t", "questProg"}, {"qid", QUEST}, {"step", 0}});
        Goal goal = quest_goal(app, QUEST);
        std::vector<std::string> where;
        where.reserve(goal.places.size());
        for (const auto& [map, places] : goal.places) {
            where.push_back(map.key());
        }
        where.resize(std::min<size_t>(where.size(), 3));
        log_info(format("QGOAL %s maps %s", goal.why_not.empty() ? goal.label : goal.why_not, join(where, " ")));
        auto& guide = app.part<Guide>();
        if (goal.why_not.empty()) {
            guide.lead_to(goal, QUEST);
            co_await frames(30);
            log_info("NAVST " + app.hud_feed.guide_status());
        }
        co_await show("MENU_QUEST_BUTTON", "quest");
        guide.stop();
        co_await show("MENU_LARGEMAP_BUTTON", "map");
        co_await show("QUEST_GIVERS", "givers");
    }

    Id _home;
};

}  // namespace

Task<> events_stage(App& app) {
    EventsScene scene(app);
    co_await scene.all();
}

}  // namespace velkor
