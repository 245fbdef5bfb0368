// The clubs' war for the land of the village, which two clubs of their own fight: there is news of it.
#include "engine/base/random.h"
#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "gateway/world/relay.h"
#include "gateway/world/world.h"

#include <array>

namespace gateway {
namespace {

constexpr std::string_view AREA = "หมู่บ้านลมทอง";
constexpr std::array<std::pair<std::string_view, std::string_view>, 2> MASTERS{
    {{"กัปตันโมจิ", "เรือใบกระดาษ"}, {"นกฮูก", "ชมรมคนนอนดึก"}}};

Value news(std::string_view what, size_t size, int64_t minutes = 0) {
    return relayed("NET_MSG_GCTRL_CLUB_GUID_BATTLE_" + std::string(what),
                   ByteRecord(size).u32(8, minutes).text(12, 33, AREA));
}

Task<> certify(const World* world, size_t who) {
    constexpr int BEGUN = 1;
    constexpr double TAKES = 10;
    auto [master, club] = MASTERS[who];
    world->say_all(relayed("NET_MSG_CLUB_CD_CERTIFY_ING_BRD", {BEGUN, AREA, master, club}));
    co_await seconds(TAKES);
    world->say_all(relayed("NET_MSG_GCTRL_CLUB_CD_CERTIFY_BRD",
                           ByteRecord(107).text(8, 33, AREA).text(41, 33, master).text(74, 33, club)));
}

class LandWar {
public:
    explicit LandWar(World& world) : _world(world) {
        world.timetable.add("land", 5, [this] { begin(); }, [this] { _runs ? _hurried() : begin(); });
    }

private:
    void begin() {
        if (!std::exchange(_runs, true)) {
            _life.start(fight());
        }
    }

    Task<> fight() {
        constexpr double A_MINUTE = 60, LENGTH = 75, PAUSE = 15;
        _world.say_all(news("START_BRD", 45, 1));
        co_await within(_hurried, A_MINUTE);
        _world.say_all(news("START_BRD", 45));
        double ends = now() + LENGTH;
        size_t holder = 0;
        while (now() < ends) {
            _world.say_all(relayed("NET_MSG_GCTRL_CLUB_GUID_BATTLE_REMAIN_BRD", just(just({AREA, ends - now()}))));
            holder = size_t(random_integer(0, int64_t(MASTERS.size()) - 1));
            co_await certify(&_world, holder);
            co_await seconds(PAUSE);
        }
        _world.say_all(relayed("NET_MSG_GCTRL_CLUB_GUID_BATTLE_END_BRD",
                               ByteRecord(74).text(8, 33, AREA).text(41, 33, MASTERS[holder].second)));
        _runs = false;
    }

    World& _world;
    bool _runs = false;
    Event<> _hurried;
    Life _life;
};

const WorldPart<LandWar> MADE;

}  // namespace
}  // namespace gateway
