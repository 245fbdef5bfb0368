// What the bot picks up: things, money, and of the boxes with a surprise only those that the player wants. A line for
// each check: "QT OK" or "QT BAD".
#include "app/app.h"
#include "core/current_world.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "harness/scenes/map_scene.h"
#include "play/bot/bot.h"
#include "service/net.h"
#include "world/actors.h"
#include "world/movement.h"
#include "world/world.h"
#include "world/world_map.h"

#include <map>

namespace velkor {
namespace {

enum Lying : int64_t { SWORD = 1, SPEED, BOMB, MONSTER, OF_NO_GROUP, LUCKY, MONEY };

void check(bool holds, const std::string& what, const std::string& value) {
    log_info(format("QT %s%s %s", holds ? "OK  " : "BAD ", what, value));
}

void put_down(World& world, Vec3 around) {
    struct Thing {
        Lying gid;
        Id item;
        Vec3 offset;
    };
    for (const Thing& thing : {Thing{SWORD, {0, 0}, {3, 0, 2}},
                               {SPEED, {9, 1}, {6, 0, 2}},
                               {BOMB, {9, 7}, {7, 0, 2}},
                               {MONSTER, {9, 10}, {8, 0, 2}},
                               {OF_NO_GROUP, {9, 0}, {9, 0, 2}},
                               {LUCKY, {9, 6}, {10, 0, 2}},
                               {MONEY, {}, {4, 0, -2}}}) {
        Record drop{{"t", "drop"}, {"gid", int64_t(thing.gid)}, {"pos", world.map.v2g(around + thing.offset)}};
        if (thing.gid == MONEY) {
            drop["kind"] = "money";
            drop["amount"] = 10;
        } else {
            drop["kind"] = "item";
            drop["id"] = thing.item.pair();
        }
        world.on_event(drop);
    }
}

// What the character asked the server for, by hand.
struct Asked {
    int64_t first = -1;
    std::map<int64_t, int> times;

    bool has(Lying gid) const { return times.contains(gid); }
    std::string text() const {
        std::string all;
        for (const auto& [gid, count] : times) {
            all += format("%s%d: %d", all.empty() ? "" : ", ", gid, count);
        }
        return "{" + all + "}";
    }
};

Task<Asked> run(App& app, Vec3 base, double length) {
    Asked asked;
    net().test_sink = [&asked](const Value& command) {
        if (text(command, "c") == "pickup" && !truth(command, "pet")) {
            int64_t gid = integer(command, "id");
            asked.first = asked.times.empty() ? gid : asked.first;
            ++asked.times[gid];
        }
    };
    Bot& bot = app.part<Bot>();
    bot.s.hunt = false;
    bot.toggle_run(true);
    co_await seconds(length);
    bot.toggle_run(false);
    net().test_sink = [](const Value&) {};
    app.now.world->movement.halt();
    app.now.world->actors.player->set_position(base);
    co_return asked;
}

void want(BotSettings& s, bool items, bool money, bool boxes) {
    s.pick_item = items;
    s.pick_money = money;
    s.pick_q = boxes;
}

Task<> check_groups(App& app, Vec3 base) {
    BotSettings& s = app.part<Bot>().s;
    want(s, false, false, true);
    s.qlock = false;
    s.q_off = {"bomb", "mob"};
    Asked asked = co_await run(app, base, 6);
    check(asked.has(SPEED) && asked.has(LUCKY), "Q only: speed+lucky picked", asked.text());
    bool others =
        asked.has(BOMB) || asked.has(MONSTER) || asked.has(OF_NO_GROUP) || asked.has(SWORD) || asked.has(MONEY);
    check(!others, "Q only: bomb / mob / none / sword / money left", asked.text());

    want(s, true, true, true);
    asked = co_await run(app, base, 3);
    check(asked.first == SPEED || asked.first == LUCKY, "all on: first request is a Q box (sword is nearer)",
          std::to_string(asked.first));

    want(s, false, false, true);
    s.q_off = {"speed", "mob", "lucky"};
    asked = co_await run(app, base, 6);
    check(asked.has(BOMB) && !asked.has(SPEED) && !asked.has(LUCKY) && !asked.has(MONSTER),
          "groups: bomb picked, speed / lucky / mob not", asked.text());
}

Task<> check_switches(App& app, Vec3 base) {
    constexpr int64_t BAG_FULL = 2;
    Bot& bot = app.part<Bot>();
    want(bot.s, true, false, false);
    bot.s.q_off = {"bomb", "mob"};
    Asked asked = co_await run(app, base, 6);
    check(asked.has(SWORD) && !asked.has(SPEED) && !asked.has(BOMB) && !asked.has(LUCKY), "Q off: sword yes, no Q box",
          asked.text());

    want(bot.s, false, false, true);
    bot.s.qlock = true;
    asked = co_await run(app, base, 4);
    check(asked.times.empty(), "Q lock: nothing", asked.text());
    bot.s.qlock = false;

    bot.toggle_run(true);
    app.dispatcher.take({{"t", "takeFb"}, {"fb", BAG_FULL}});
    bot.toggle_run(false);
    want(bot.s, true, true, true);
    asked = co_await run(app, base, 6);
    check(!asked.has(SWORD) && asked.has(MONEY) && (asked.has(SPEED) || asked.has(LUCKY)),
          "bag full: no sword, Q + money yes", asked.text());
}

}  // namespace

Task<> q_box_probe(App& app) {
    World& world = *app.now.world;
    for (Actor* actor : world.actors.crows.all()) {
        actor->dead = true;  // nothing to hunt
    }
    BotSettings& settings = app.part<Bot>().s;
    const BotSettings kept = settings;
    const Vec3 base = world.actors.player->position();
    put_down(world, base);
    co_await check_groups(app, base);
    co_await check_switches(app, base);
    settings = kept;
    settings.save();
    net().test_sink = nullptr;
}

}  // namespace velkor
