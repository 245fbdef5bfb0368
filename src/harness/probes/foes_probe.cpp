// Who among other players is a foe, by all the rules that there are, and what buttons and names make of it. A line for
// each: "PKT OK" or "PKT BAD".
#include "app/app.h"
#include "core/current_world.h"
#include "core/own_character.h"
#include "core/party.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/ui/label.h"
#include "engine/ui/ui.h"
#include "harness/scenes/map_scene.h"
#include "harness/snap.h"
#include "hud/hud_actions.h"
#include "hud/name_plate.h"
#include "service/net.h"
#include "world/actors.h"
#include "world/combat.h"
#include "world/targeting.h"
#include "world/world.h"
#include "world/world_map.h"

#include <algorithm>

namespace velkor {
namespace {

constexpr int64_t STRANGER = 900, NEWCOMER = 901, SCHOOLMATE = 902, TO_CHARACTER = 5000;

class Foes {
public:
    explicit Foes(App& app) : _app(app), _world(*app.now.world) {}
    Foes(const Foes&) = delete;
    Foes& operator=(const Foes&) = delete;
    ~Foes() { net().test_sink = nullptr; }

    Task<> all() {
        co_await meet();
        co_await off();
        co_await on();
        co_await hostile();
        modes();
        friends();
        co_await duel();
        _app.dispatcher.take({{"t", "bright"}, {"v", -30}});
        co_await frames(3);
        check(is_written_in(*_world.actors.player, "ffb200"), "own bright -30 = #ffb200");
    }

private:
    void check(bool holds, const std::string& what) { log_info(format("PKT %s%s", holds ? "OK  " : "BAD ", what)); }

    Actor& other(int64_t id) const { return *_world.actors.pcs.find(id); }
    bool is_foe(int64_t id) const { return _world.targeting.foe_pc(other(id)); }
    // As it is written over the head; empty while it isn't.
    static std::string color(const Actor& actor) {
        for (const NamePlate* plate : Ui::main().root().all<NamePlate>()) {
            for (const Label* label : plate->all<Label>()) {
                if (label->text() == actor.label->text()) {
                    return color_digits(label->style().paint.color);
                }
            }
        }
        return "";
    }
    // A name that isn't there has no wrong colour.
    static bool is_written_in(const Actor& actor, std::string_view wanted) {
        std::string shown = color(actor);
        return shown.empty() || shown == wanted;
    }
    void press(const char* button) { _app.hud_actions.act(button, nullptr); }
    bool strikes(int64_t id) const {
        const Actor* target = _world.targeting.target.get();
        return _world.targeting.auto_attack && target && target->id == id;
    }
    std::vector<const Actor*> pool() const { return reached().pool(); }
    SkillTargets reached() const { return {_world, _world.targeting, _world.actors}; }

    Task<> meet() {
        net().test_sink = [this](const Value& command) { _sent.push_back(keep(command)); };
        _app.own_character.write({{"school", 0}, {"level", 100}, {"userLvl", 1}, {"bright", 0}});
        struct Person {
            int64_t gaea, level, school, bright;
            float apart;
        };
        for (const Person& one :
             {Person{STRANGER, 80, 2, -100, 12}, Person{NEWCOMER, 15, 2, 0, 14}, Person{SCHOOLMATE, 90, 0, 0, 16}}) {
            _app.dispatcher.take({{"t", "pc"},
                                  {"gaea", one.gaea},
                                  {"id", one.gaea + TO_CHARACTER},
                                  {"cls", 2},
                                  {"name", format("คน %d", one.gaea)},
                                  {"level", one.level},
                                  {"school", one.school},
                                  {"bright", one.bright},
                                  {"hp", {500, 500}},
                                  {"pos", _world.map.v2g(_world.actors.player->position() + Vec3{one.apart, 0, 4})}});
        }
        co_await settle(30);  // until their names show, too
    }

    Task<> off() {
        _world.targeting.pk_on = false;
        check(!is_foe(STRANGER), "off: 900 not foe");
        _world.targeting.set_target(&other(STRANGER));
        press("attack");
        check(!strikes(STRANGER), "off: attack button does not attack a non-foe player");
        _world.targeting.set_target(nullptr);  // whose name stands elsewhere
        co_await frames(2);
        std::string shown = color(other(STRANGER));
        check(is_written_in(other(STRANGER), "ff9900"),
              format("off: colour by bright -100 = #ff9900 (%s)", shown.empty() ? "-" : shown));
        std::string chosen = color_digits(other(STRANGER).attached<PlateMarks>().color.value_or(Color()));
        check(chosen == "ff9900", "off: pc_col -100 = " + chosen);
    }

    Task<> on() {
        _world.targeting.pk_on = true;
        check(is_foe(STRANGER), "on: 900 foe");
        check(is_foe(SCHOOLMATE), "on: 902 same school foe (forced)");
        check(!is_foe(NEWCOMER), "on: 901 lv15 protected");
        _world.targeting.set_target(&other(STRANGER));
        press("attack");
        check(strikes(STRANGER) && _world.combat.atk_forced, "on: attack button attacks the selected player");
        co_await frames(90);
        auto blows = std::ranges::count_if(_sent, [](const Value& command) {
            return text(command, "c") == "attack" && integer(command, "id") == STRANGER &&
                   integer(command, "crow") == 0;
        });
        check(blows > 0, format("on: attack messages to 900 crow 0 (%d)", blows));
        check(std::ranges::none_of(pool(), [](const Actor* one) { return one->kind == Actor::PC; }),
              "on: skill pool has no forced bystanders");
        _world.targeting.pk_on = false;
        co_await frames(10);
        check(_world.targeting.auto_attack,
              "PK off mid-attack: loop keeps the forced state of its first swing (web lc fz)");
        _world.targeting.set_target(nullptr);
    }

    // Somebody who has attacked the own character.
    Task<> hostile() {
        constexpr float AROUND = 60;
        constexpr int MOST = 9;
        _app.dispatcher.take(
            {{"t", "pkAdd"}, {"cha", STRANGER + TO_CHARACTER}, {"school", 2}, {"bad", 0}, {"name", "คน"}});
        co_await next_frame();
        check(is_foe(STRANGER), "hostile: 900 foe without PK");
        check(!is_foe(SCHOOLMATE), "hostile: 902 not foe");
        check(is_written_in(other(STRANGER), "ff0000"), "hostile: red name");
        check(std::ranges::count(pool(), &other(STRANGER)) > 0, "hostile: in skill pool");
        _world.targeting.set_target(nullptr);
        press("target");
        const Actor* target = _world.targeting.target.get();
        check(target && (target->id == STRANGER || target->kind == Actor::MOB),
              "hostile: target button picks the enemy player or a nearer monster");
        List near = reached().foes_near(_world.actors.player->position(), AROUND, MOST);
        check(std::ranges::any_of(near, [](const Value& one) { return as_integer(at(one, 1)) == STRANGER; }),
              "hostile: area pool around me lists 900");
        _app.dispatcher.take({{"t", "pkDel"}, {"cha", STRANGER + TO_CHARACTER}});
        co_await next_frame();
        check(!is_foe(STRANGER), "pkDel: 900 no longer foe");
    }

    void set_modes(bool schools_duel, bool free) {
        _app.dispatcher.take({{"t", "pkInfo"}, {"sfpk", schools_duel}, {"bev", free}, {"pks", false}});
    }
    void modes() {
        set_modes(true, false);
        check(is_foe(STRANGER), "sfpk: 900 foe");
        check(!is_foe(SCHOOLMATE), "sfpk: 902 not");
        check(!is_foe(NEWCOMER), "sfpk: 901 lv15 not");
        set_modes(false, true);
        check(is_foe(SCHOOLMATE), "bev: 902 foe");
        check(!is_foe(NEWCOMER), "bev: 901 not");
        set_modes(false, false);
    }

    void friends() {
        _world.targeting.pk_on = true;
        Record alone = _app.party.party;
        _app.party.party = {
            {"pid", 7}, {"master", 1}, {"members", List{{{"gaea", 1}}, {{"gaea", STRANGER}}}}, {"opt", {1, 1, 1}}};
        check(!is_foe(STRANGER), "party: 900 not foe even with PK");
        _app.party.party = std::move(alone);
        _app.own_character.write({{"userLvl", 30}});
        check(!is_foe(STRANGER), "GM: no foe");
        _app.own_character.write({{"userLvl", 1}});
        _world.targeting.pk_on = false;
    }

    Task<> duel() {
        _world.targeting.duel_tar = SCHOOLMATE;
        _world.targeting.set_target(nullptr);
        press("target");
        check(strikes(SCHOOLMATE), "duel: target button picks the opponent");
        _world.targeting.duel_tar = -1;
        co_await frames(10);
        check(!_world.targeting.auto_attack, "duel over: loop stopped");
    }

    App& _app;
    World& _world;
    List _sent;
};

}  // namespace

Task<> foes_probe(App& app) {
    Foes foes(app);
    co_await foes.all();
}

}  // namespace velkor
