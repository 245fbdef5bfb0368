// What is seen of others and of the own things around: devices, the bot's hunt, a pet that follows, wishes, lockers,
// the queue, and creatures that fight for players. It judges nothing.
#include "core/current_world.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "harness/scenes/cards_stages.h"
#include "harness/scenes/fed_scene.h"
#include "harness/snap.h"
#include "hud/diagnostics.h"
#include "lobby/queue_card.h"
#include "lobby/session.h"
#include "play/activity/activity.h"
#include "play/bag/wish_list.h"
#include "play/bot/bot.h"
#include "play/bot/bot_window.h"
#include "play/villagers/talk_conditions.h"
#include "windows/win_layer.h"
#include "world/actors.h"
#include "world/movement.h"
#include "world/world.h"

#include <set>

namespace velkor {
namespace {

constexpr int64_t OTHER = 900, PET = 77, SUMMON = 4242;

class ExtrasScene : FedScene {
public:
    explicit ExtrasScene(App& a) : FedScene(a, "b4_") {}

    Task<> all() {
        meet_all();
        co_await bot();
        co_await pet();
        log_info("SYSCHECK " + app.diagnostics.sys_check());
        co_await own_things();
        co_await queue();
        co_await summon();
        world().host.cd_open(*world().actors.player);
        co_await picture("cd", 6);
        app.winl.close();
        constexpr std::string_view TEACHER = "teacher";
        Value offer{{"n", 2}, {"a", 3}, {"q", {5}}};
        int64_t said = npc_case(app, TEACHER, 1, 2);
        log_info(format("NPCCOND case %d talk_ok %s", said, talk_ok(app, TEACHER, 1, said, offer)));
    }

private:
    void meet_all() {
        constexpr int64_t HOLSTERED = 4;
        feed({{"t", "devs"}, {"list", {{500, "m"}, {501, "w"}, {502, "p"}, {503, "h"}}}});
        meet(OTHER, "เสือดำ", {14, 0, 6}, {{"id", 500}, {"school", 2}, {"act", HOLSTERED}});
        call_pet(PET, {10, 0, 10}, {{"style", 2}, {"full", 150}});
        for (int slot = 0; Id skill : {Id{1, 1}, {2, 0}, {3, 0}, {6, 0}, {10, 0}, {32, 0}, {45, 0}}) {
            feed({{"t", "skillhold"},
                  {"crow", 0},
                  {"id", gaea()},
                  {"skill", skill.pair()},
                  {"lv", 1},
                  {"slot", slot++}});
        }
    }

    Task<> bot() {
        auto& activity = app.part<Activity>();
        activity.on = activity.unread = true;
        app.part<Bot>().s.radius = 150;
        app.part<BotWindow>().bot_tab = "hunt";
        co_await show("AUTOPLAY", "bot", 10);
        co_await picture("hud", 12);
    }

    Task<> pet() {
        Ref<Actor> pet = world().actors.pets.find(PET);
        if (!pet) {
            co_return;
        }
        const Actor& player = *world().actors.player;
        auto distance = [&] { return flat(pet->position(), player.position()); };
        float before = distance();
        world().movement.walk_to(player.position() + Vec3{90, 0, 30});
        std::set<std::string> seen;
        for (int frame = 0; frame < 150 && pet; ++frame) {
            seen.insert(pet->cur_anim);
            co_await settle(1);
        }
        if (!pet) {
            co_return;
        }
        log_info(format("PETFOLLOW d0=%.1f d1=%.1f anims=%s clips=%s", before, distance(),
                        join(std::vector(seen.begin(), seen.end()), " "), pet->ap ? join(pet->ap->clips(), " ") : ""));
        co_await picture("pet", 2);
    }

    Task<> own_things() {
        constexpr Id ARMOUR{0, 14};
        auto& wishes = app.part<WishList>();
        if (!wishes.has(ARMOUR)) {
            wishes.toggle(ARMOUR, 5000, "ร้าน NPC");
        }
        co_await show("BAG_WISHES", "wish", 6);
        co_await show("BAG_LOCKER", "locker", 6);
    }

    Task<> queue() {
        feed({{"t", "queue"}, {"pos", 12}, {"len", 40}});
        co_await picture("queue", 4);
        if (QueueCard* card = app.session.queue_card()) {
            card->free();
        }
    }

    std::string summons() const {
        std::vector<std::string> ids;
        for (const Actor* one : world().actors.summons.all()) {
            ids.push_back(std::to_string(one->id));
        }
        return join(ids, " ");
    }

    Task<> summon() {
        constexpr int64_t THUNDER = 16, BOOST = 7, SUMMONED = 6;
        ByteRecord appears(176);
        List place = beside({-12, 0, 8});
        appears.u32(12, SUMMON).u16(16, 9).u16(18, 2).u32(32, gaea()).u32(124, 500);
        for (size_t i = 0; i < place.size(); ++i) {
            appears.f32(84 + 4 * i, float(as_real(place[i])));
        }
        packet("NET_MSG_GCTRL_DROP_SUMMON", appears);
        log_info("SUMMONS " + summons());
        feed({{"t", "whimsical"}, {"w", THUNDER}});
        feed({{"t", "qfact"}, {"gaea", gaea()}, {"type", BOOST}, {"time", 0}});
        co_await picture("summon", 10);
        feed({{"t", "out"}, {"ids", {{SUMMONED, SUMMON}}}});
        log_info("SUMMONS after out " + summons());
    }
};

}  // namespace

Task<> extras_stage(App& app) {
    ExtrasScene scene(app);
    co_await scene.all();
}

}  // namespace velkor
