// What runs last when no scene was asked for: the own character in fine clothes, what villagers and cards offer, a
// ride, what it suffers, and the way to another map. `VK_PFX=0,14` puts a weapon into its hand, `VK_VEH=1,1` lets it
// ride, and `VK_RAIN=1` lets it rain.
#include "core/current_world.h"
#include "core/own_character.h"
#include "core/quests.h"
#include "core/revive.h"
#include "core/tables.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/os/device.h"
#include "engine/scene/stage.h"
#include "engine/ui/ui.h"
#include "harness/scenes/fed_scene.h"
#include "harness/shot_test.h"
#include "harness/snap.h"
#include "hud/gate_card.h"
#include "hud/hud_actions.h"
#include "hud/peace_mode.h"
#include "lobby/lobby_ui.h"
#include "lobby/pages/create_page.h"
#include "lobby/screens.h"
#include "models/gear/part_bones.h"
#include "models/peace_mod.h"
#include "play/bot/bot.h"
#include "play/clubs/club_storage.h"
#include "play/crafting/rebuild.h"
#include "play/rides/boost.h"
#include "play/rides/boost_button.h"
#include "windows/game_deed.h"
#include "windows/win_layer.h"
#include "world/actors.h"
#include "world/camera_rig.h"
#include "world/looks.h"
#include "world/movement.h"
#include "world/skills.h"
#include "world/targeting.h"
#include "world/weather.h"
#include "world/world.h"

#include <algorithm>

namespace velkor {
namespace {

constexpr int64_t OTHER = 10;  // of the players who are there since the beginning

class LastScene : FedScene {
public:
    explicit LastScene(App& a) : FedScene(a, "") {}

    Task<> all() {
        app.winl.close();
        co_await fine_clothes();
        co_await gate();
        co_await finds();
        co_await new_options();
        co_await ranks_and_recipes();
        co_await club_storage();
        if (Id vehicle = Id::from_key(environment("VK_VEH"))) {
            co_await ride(vehicle);
        }
        co_await out_of_sight();
        co_await harm();
        co_await another_character();
        if (!environment("VK_RAIN").empty()) {
            Weather::hear({{"t", "weather"}, {"w", Weather::RAIN}});
            co_await picture("rain", 60);
        }
        co_await duel();
        co_await bot();
        tell_all();
        co_await another_map();
    }

private:
    Actor& player() const { return *world().actors.player; }

    void wear(std::string_view slot, Id item) const {
        Record worn = record(app.own_character.me, "puton");
        set(worn, slot, item.pair());
        own("puton", std::move(worn));
        world().looks.queue_look(player());
    }

    // ---- what it wears

    Task<> fine_clothes() {
        constexpr float NEAR = 34;
        own("grade", Value{{"1", 12}, {"2", 12}, {"3", 11}, {"4", 11}, {"5", 11}});
        wear("14", {183, 272});
        if (Id weapon = Id::from_key(environment("VK_PFX"))) {
            wear("5", weapon);
        }
        take_up_arms(true);
        co_await picture("aura", 30);
        float distance = std::exchange(world().camera.cam_dist, NEAR);
        co_await picture("aura_close", 12);
        tell_clothes();
        take_up_arms(false);
        co_await picture("peace_close", 12);
        take_up_arms(true);
        world().camera.cam_dist = distance;
    }

    void take_up_arms(bool fights) const {
        if (app.own_character.peace == fights) {
            app.part<PeaceMode>().toggle();
        }
    }

    void tell_clothes() const {
        int shining = 0;
        std::vector<std::string> parts;
        for (const MeshNode* mesh : player().all<MeshNode>()) {
            if (mesh->tag("part").is_null() || !mesh->mesh()) {
                continue;
            }
            parts.push_back(format("%s@%d", text(mesh->tags(), "part"), integer(mesh->tags(), "slot", -9)));
            for (size_t i = 0; i < mesh->mesh()->surfaces().size(); ++i) {
                shining += mesh->shown_material(i) && mesh->shown_material(i)->next_pass;
            }
        }
        const Record& me = app.own_character.me;
        bool has_holsters = player().first<PeaceMod>() != nullptr;
        log_info(format("PFX surfaces with overlay: %d peace_mod=%s none=%s parts=%s cls=%d puton5=%s", shining,
                        has_holsters, player().model && !has_holsters, join(parts, " "), integer(me, "cls"),
                        value_text(at(record(me, "puton"), "5"))));
    }

    // ---- what it meets

    Task<> gate() {
        app.gate_card.show({{"id", 1}, {"dests", {{{"mid", 1}, {"sid", 0}}}}});
        co_await picture("gatecard", 3);
        app.gate_card.hide();
    }

    void drop(int64_t id, Vec3 where, Record what) {
        set(what, "t", "drop");
        set(what, "gid", id);
        set(what, "pos", beside(where));
        feed(Value(std::move(what)));
    }

    Task<> finds() {
        constexpr float BEFORE = -12;
        drop(90'001, {-10, 0, BEFORE}, {{"id", {1, 18}}, {"n", 1}});
        drop(90'002, {0, 0, BEFORE}, {{"id", {0, 4}}, {"n", 1}});
        drop(90'003, {10, 0, BEFORE}, {{"kind", "money"}, {"amount", 1234}});
        co_await picture("drops", 6);
        feed({{"t", "qfact"}, {"gaea", gaea()}, {"type", 2}, {"time", 10}, {"p1", 20}, {"p2", 20}});
        co_await picture("qbox");
    }

    // ---- what villagers and cards open

    Task<> new_options() {
        constexpr BagCell CARD{.y = 5, .x = 5}, SWORD{.y = 5, .x = 0};
        feed({{"t", "invadd"},
              {"item", {{"x", 0}, {"y", 5}, {"id", {0, 14}}, {"n", 1}, {"dmg", 4}, {"ro", {{1, 5}, {2, 3}, {3, 8}}}}}});
        feed({{"t", "invadd"}, {"item", {{"x", 1}, {"y", 5}, {"id", {51, 4}}, {"n", 1}, {"ro", {{4, 2}}}}}});
        feed({{"t", "invadd"}, {"item", {{"x", CARD.x}, {"y", CARD.y}, {"id", {200, 44}}, {"n", 1}}}});
        auto& rebuild = app.part<Rebuild>();
        rebuild.open(BagSpot(app.bag, CARD));
        feed({{"t", "remodelFb"}, {"fb", 1}});
        co_await picture("rb_pick");

        start_flow(app, rebuild.put(BagSpot(app.bag, SWORD)));
        feed({{"t", "rebuildMove"}, {"x", SWORD.x}, {"y", SWORD.y}});
        feed({{"t", "rebuildCost"}, {"cost", 25000}});
        feed({{"t", "rebuildResult"}, {"result", 2}, {"item", {{"id", {0, 14}}, {"ro", {{5, 7}, {6, 2}, {1, 9}}}}}});
        co_await picture("rb");
        app.winl.close();
    }

    Task<> ranks_and_recipes() {
        constexpr int ROWS = 14, SELF_AT = 3, CLASSES = 8, SCHOOLS = 3, FIGHTERS = 6;
        app.hud_actions.open("RANK");
        for (int row = 0; row < ROWS; ++row) {
            feed({{"t", "rankRow"},
                  {"fb", 1},
                  {"r",
                   {{"cha", row + 1},
                    {"name", row == SELF_AT ? app.own_character.name() : format("นักเดินทาง%d", row)},
                    {"lv", 190 - 3 * row},
                    {"cls", row % CLASSES},
                    {"school", row % SCHOOLS},
                    {"online", row % 3 == 0},
                    {"pk", row < FIGHTERS},
                    {"kills", 50 - row},
                    {"deaths", row},
                    {"money", 1000 * (1000 - row)},
                    {"level", true},
                    {"rich", true}}}});
        }
        feed({{"t", "rankRow"}, {"fb", 0}});
        co_await picture("rank");
        co_await show("PRODUCT", "prod");
        app.winl.close();
    }

    Task<> club_storage() {
        app.part<ClubStorage>().open();
        feed({{"t", "cstMoney"}, {"money", 350000}, {"income", 1000}});
        feed({{"t", "cstItem"}, {"ch", 0}, {"item", {{"x", 1}, {"y", 0}, {"id", {1, 18}}, {"n", 3}}}});
        co_await picture("cst");
        app.winl.close();
    }

    // ---- a ride

    // Where wings hang.
    std::string wings() const {
        for (const MeshNode* mesh : player().all<MeshNode>()) {
            PartBone bone = truth(mesh->tags(), "att") ? find_part_bone(*player().model, *mesh, "vk_att") : PartBone();
            if (bone) {
                Vec3 place = bone.place() - player().position();
                return format("vk_att y=%.1f d=%.1f", place.y, flat(place, {}));
            }
        }
        return "no vk_att";
    }

    Task<> ride(Id vehicle) {
        log_info("WING before " + wings());
        wear("13", vehicle);
        feed({{"t", "vehicleFb"}, {"fb", 1}, {"on", true}});
        world().movement.walk_to(player().position() + Vec3{40, 0, 10});
        co_await picture("veh", 40);
        log_info(format("VEH meta %s", player().riding));
        log_info("WING mounted " + wings());
        co_await boost();
        feed({{"t", "vehicleFb"}, {"fb", 1}, {"on", false}});
        world().movement.walk_to(player().position() + Vec3{-20, 0, 6});
        co_await picture("veh_off", 40);
        log_info("WING after " + wings());
    }

    Task<> boost() {
        app.part<Boost>().boost_id = 1;
        co_await picture("boost_ready", 12);
        feed({{"t", "boostFb"}, {"fb", 1}});
        co_await picture("boost_on", 15);
        constexpr std::array STATES{"ready", "on", "rest", "off"};
        const auto* button = Ui::main().root().first<BoostButton>();
        log_info(format("BOOST btn %s st=%s vt=%d", button && button->visible_in_tree(),
                        button ? STATES[button->state()] : "-", app.part<Boost>().veh_type()));
    }

    // ---- what befalls it

    Task<> out_of_sight() {
        feed({{"t", "gmVis"}, {"bits", 2048}, {"mode", "off"}});
        co_await picture("gm_off", 30);
        feed({{"t", "gmVis"}, {"bits", 0}, {"mode", "on"}});
        co_await picture("gm_on", 30);
    }

    Task<> harm() {
        feed({{"t", "skillhold"}, {"crow", 0}, {"id", gaea()}, {"skill", {3, 0}}, {"lv", 2}, {"slot", 0}});
        feed({{"t", "skillhold"}, {"crow", 0}, {"id", gaea()}, {"skill", {7, 1}}, {"lv", 0}, {"slot", 1}});
        feed({{"t", "skillfact"}, {"crow", 0}, {"id", gaea()}, {"acrow", 0}, {"aid", gaea()}, {"hp", 55}});
        co_await picture("buff", 4);

        constexpr int AT_THE_START = 1, WITH_AN_ITEM = 4, BY_ITSELF = 16;
        feed({{"t", "resState"}, {"state", AT_THE_START + WITH_AN_ITEM + BY_ITSELF}, {"time", 30}});
        world().signals.me_dead();
        co_await picture("revive", 6);
        app.revive.hide();
    }

    Task<> another_character() {
        LobbyUi& lobby = *app.screens.lobby;
        int64_t remain = lobby.create_page().remain;
        log_info(format("REMAIN %d", remain));
        lobby.set_remain(std::max<int64_t>(1, remain));
        lobby.new_char();
        co_await picture("create", 40);
        lobby.set_remain(remain);
        app.screens.show(Screen::GAME);
    }

    Task<> duel() {
        feed({{"t", "conftStart"}, {"tar", OTHER}, {"name", "ผู้เล่น0"}, {"type", 1}, {"pos", beside({})}});
        co_await picture("duel", 10);
        feed({{"t", "conftFight"}});
        feed({{"t", "conftEnd"}, {"why", 1}});
    }

    Task<> bot() {
        Skills& skills = world().skills;
        skills.sk_lock_until = 0;
        skills.cooldown.clear();
        Bot& bot = app.part<Bot>();
        bot.toggle_run(true);
        co_await settle(120);
        log_info(format("BOT status=%s target=%s sent=%s", bot.status(), bool(world().targeting.target),
                        answers_to(skills)));
        bot.toggle_run(false);
    }

    // ---- the end

    void tell_all() const {
        std::vector<std::string> running, shown, ended;
        for (const Quests::Running& quest : app.quests.q_prog) {
            running.push_back(format("%d:%d", quest.id, quest.progress.step));
        }
        for (int64_t quest : app.quests.q_help) {
            shown.push_back(std::to_string(quest));
        }
        for (const Quests::Ended& quest : app.quests.q_ends) {
            ended.push_back(std::to_string(quest.id));
        }
        log_info(format("QUEST prog %s help %s ends %s", join(running, " "), join(shown, " "), join(ended, " ")));
        log_info(format("SHOT done dc %d target %s path %d",
                        Stage::main().view.statistics().draw_calls + Ui::main().draw_calls(),
                        bool(world().targeting.target), world().movement.path().size()));
    }

    // The server says it twice, and yet there is one new world.
    Task<> another_map() {
        const List& maps = app.tables.maps();
        const Value& next = maps[std::min<size_t>(1, maps.size() - 1)];
        drop(99'001, {6, 0, 6}, {{"id", {0, 4}}, {"n", 1}});
        drop(99'002, {-6, 0, 6}, {{"kind", "money"}, {"amount", 500}});
        for (int time = 0; time < 2; ++time) {
            feed({{"t", "resurrect"}, {"hp", 100}, {"gmap", Id::of_map(next).pair()}, {"pos", {0, 0, 0}}});
        }
        co_await until_entered(app);
        co_await settle(30);
        const Node* parent = app.now.world ? app.now.world->parent() : nullptr;
        log_info(format("REVIVE map %s in_world=%s worlds=%d", value_text(at(app.own_character.me, "map")),
                        app.now.in_world, parent ? parent->all<World>().size() : 0));
    }
};

}  // namespace

Task<> last_scene(App& app) {
    LastScene scene(app);
    co_await scene.all();
}

}  // namespace velkor
