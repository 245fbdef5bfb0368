#include "harness/scenes/map_scene.h"

#include "app/app.h"
#include "core/current_world.h"
#include "core/settings.h"
#include "core/tables.h"
#include "engine/app/app.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/files/json_files.h"
#include "engine/files/tables.h"
#include "engine/net/dispatcher.h"
#include "engine/os/device.h"
#include "harness/shot_test.h"
#include "harness/snap.h"
#include "hud/performance.h"
#include "models/gfx.h"
#include "service/net.h"
#include "world/actors.h"
#include "world/pet_dressing.h"
#include "world/weather.h"
#include "world/world.h"
#include "world/world_map.h"

#include <algorithm>

namespace velkor {
namespace {

constexpr int64_t PET = 77;

// The first of these that is asked for is all that happens on the map.
struct Probe {
    const char* variable;
    Task<> (*play)(App& app);
};
constexpr Probe ALONE[] = {{"VK_PETAUTO", pet_feeding_probe},
                           {"VK_PRODTEST", production_probe},
                           {"VK_QTEST", q_box_probe},
                           {"VK_PKTEST", foes_probe}};

bool is_on(const char* variable) { return !environment(variable).empty(); }

// The first one for an unknown name.
const Value& map_named(const List& maps, std::string_view id) {
    auto found = std::ranges::find(maps, id, [](const Value& map) { return value_text(at(map, "id")); });
    return found == maps.end() ? at(maps, size_t(0)) : *found;
}

// ---- who comes, and where

List place_to_stand(const Value& map) {
    constexpr int BESIDE = 20;
    std::vector<std::string> chosen = split(environment("VK_POS"), ",");
    if (chosen.size() == 3) {
        return {real_number(chosen[0]), real_number(chosen[1]), real_number(chosen[2])};
    }
    Value found = read_json_file(Folder("/tmp"), "crowpos_all.json");
    if (const Record& monsters = record(found, Id::of_map(map).key()); !monsters.empty()) {
        const Value& first = at(monsters.begin()->value(), size_t(0));
        return {as_real(at(first, size_t(0))) + BESIDE, 0, as_real(at(first, 1))};
    }
    return at(map, "spawn").is_array() ? list(map, "spawn") : List{0, 0, 0};
}

Record newcomer(const Value& map) {
    return {{"name", "ทดสอบ"},
            {"level", 50},
            {"pos", place_to_stand(map)},
            {"map", Id::of_map(map).pair()},
            {"exp", {900, 1565}},
            {"puton", Record()},
            {"money", 1000}};
}

// ---- in the world

Value pet_beside(const World& world) {
    List place = world.map.v2g(world.actors.player->position());
    return {{"t", "petMe"},
            {"guid", PET},
            {"petId", {64, 2}},
            {"type", 0},
            {"style", 2},
            {"puton", {{143, 1}, {143, 2}}},
            {"name", "ช้างน้อยใบบัว"},
            {"owner", 1},
            {"pos", {as_real(place[0]) + 15, place[1], as_real(place[2]) + 20}}};
}

// Before the own character, in clothes of all kinds, so many as `VK_PLAYERS` says. False without it.
bool feed_players(App& app) {
    constexpr int CLOTHES[] = {1, 4, 5}, HAIR_COLORS[] = {0, 31744, 992, 31};
    constexpr Id WEAPONS[] = {{0, 1}, {11, 1}, {13, 1}, {20, 1}, {12, 4}, {77, 44}, {19, 8}};
    constexpr float APART = 8, GOLDEN_ANGLE = 2.4f;
    const World& world = *app.now.world;
    int count = int(whole_number(environment("VK_PLAYERS")));
    for (int i = 0; i < count; ++i) {
        Vec3 away = Vec3{std::sin(GOLDEN_ANGLE * float(i)), 0, std::cos(GOLDEN_ANGLE * float(i))} * APART;
        Vec3 place = world.actors.player->position() + Vec3{0, 0, -30} + away * std::sqrt(float(i));
        place.y = world.map.ground_y(place.x, place.z, place.y).value_or(place.y);
        int kind = CLOTHES[i / 2 % 3], body = kind == 1 ? 50 : 51, grade = i % 3 * 6;
        app.dispatcher.take({{"t", "pc"},
                             {"gaea", 100 + i},
                             {"id", 100 + i},
                             {"name", format("ผู้เล่น%d", i)},
                             {"cls", 1 << i % 16},
                             {"hair", i % 4},
                             {"face", i % 3},
                             {"hairColor", HAIR_COLORS[i % 4]},
                             {"hp", {10, 10}},
                             {"pos", world.map.v2g(place)}});
        app.dispatcher.take({{"t", "pcputon"},
                             {"id", 100 + i},
                             {"puton",
                              {{"1", {body, kind}},
                               {"2", {body + 3, kind}},
                               {"3", {33, kind}},
                               {"4", {body + 6, kind}},
                               {"5", WEAPONS[i % int(std::size(WEAPONS))].pair()}}},
                             {"grade", {{"1", grade}, {"2", grade}, {"4", grade}, {"5", grade}}}});
    }
    return count > 0;
}

Task<> show_pet(World& world) {
    Actor* pet = world.actors.pets.find(PET);
    if (!pet || !pet->model) {
        co_return;
    }
    Vec3 player = world.actors.player->position();
    log_info(format("PETLOOK key=%s parts=%d pos=%s player=%s", value_text(PetDressing::look_of(*pet)),
                    std::ranges::count_if(pet->model->all<MeshNode>(),
                                          [](MeshNode* mesh) { return !mesh->tag("pet_part").is_null(); }),
                    pet->position(), player));
    pet->set_position(player + Vec3{0, 0, 18});
    co_await frames(30);
}

// How many of the own character's materials are not lit, and what else the tier gives it.
std::string light_on(World& world) {
    Actor& player = *world.actors.player;
    int count = 0, unshaded = 0;
    const Node* shadow = player.child("vk_blob");
    for (const MeshNode* mesh : player.all<MeshNode>()) {
        if (mesh != shadow && mesh->mesh() && !mesh->mesh()->surfaces().empty() && mesh->shown_material(0)) {
            ++count;
            unshaded += !mesh->shown_material(0)->lit;
        }
    }
    return format("unshaded %d/%d blob=%s sun=%s", unshaded, count, shadow != nullptr,
                  world.child("vk_sun") != nullptr);
}

Task<> back_to_usual_tier(App& app, std::string map) {
    log_info("HQBACK on: " + light_on(*app.now.world));
    set(app.settings.stg, "gq", 2);
    app.settings.cfg_apply();
    co_await frames(10);
    log_info("HQBACK off: " + light_on(*app.now.world) +
             format(" lit=%d char_lit=%s", Gfx::lit_materials(), Gfx::char_lit));
    co_await snap(app.program, "map_" + map + "_back");
}

}  // namespace

const Record& monster_places(const Value& map) {
    return record(tables().record("data/crowpos.json"), Id::of_map(map).key());
}

void feed_dwellers(App& app, const Value& map) {
    constexpr float ABOVE = 20;
    const World& world = *app.now.world;
    int64_t id = 1000;
    for (const auto& [monster, places] : monster_places(map)) {
        for (const Value& place : as_list(places)) {
            double x = as_real(at(place, size_t(0))), z = as_real(at(place, 1));
            double y = world.map.ground_y(float(x), float(-z), ABOVE).value_or(0);
            app.dispatcher.take({{"t", "crow"},
                                 {"gid", id++},
                                 {"cid", Id::from_key(monster).pair()},
                                 {"pos", {x, y, z}},
                                 {"dir", {0, 0, -1}},
                                 {"hp", 100}});
        }
    }
}

void feed_monsters(App& app, const Value& map, const Ring& ring) {
    const List& kinds = list(map, "crows");
    World& world = *app.now.world;
    List middle = world.map.v2g(world.actors.player->position());
    for (int i = 0; i < ring.count && !kinds.empty(); ++i) {
        float angle = ring.angle_step * float(i), radius = ring.radius(i);
        app.dispatcher.take({{"t", "crow"},
                             {"gid", ring.first_id + i},
                             {"cid", Id::from_key(as_text(kinds[size_t(i) % kinds.size()])).pair()},
                             {"hp", 100},
                             {"dir", {0, 0, 1}},
                             {"pos",
                              {as_real(middle[0]) + radius * std::sin(angle), middle[1],
                               as_real(middle[2]) + radius * std::cos(angle)}}});
    }
}

Task<> map_scene(App& app, std::string wished) {
    Value map = map_named(app.tables.maps(), wished);
    std::string id = value_text(at(map, "id"));
    if (!co_await enter_world(app, newcomer(map))) {
        co_return;
    }
    if (is_on("VK_WEATHER")) {
        Weather::hear({{"t", "weather"}, {"w", whole_number(environment("VK_WEATHER"))}});
    }
    if (is_on("VK_CROWS") && is_on("VK_PLACES")) {
        feed_dwellers(app, map);
    } else if (is_on("VK_CROWS")) {
        constexpr int MOST = 8;
        int count = std::min(MOST, int(list(map, "crows").size()));
        feed_monsters(app, map, {7000, count, 2 * PI / MOST, [](int) { return 40.f; }});
        if (is_on("VK_PET")) {
            app.dispatcher.take(pet_beside(*app.now.world));
        }
    }
    bool crowded = feed_players(app);
    co_await settle(crowded ? 300 : 120);
    for (const Probe& probe : ALONE) {
        if (is_on(probe.variable)) {
            co_await probe.play(app);
            co_return;
        }
    }
    if (is_on("VK_PERF")) {
        co_await perf_probe(app, map);
        co_return;
    }
    if (is_on("VK_WINDOWS") || is_on("VK_CARDS") || is_on("VK_GALLERY")) {
        app.performance.toggle_overlay();  // it would lie over what players see
    }
    if (is_on("VK_WINDOWS")) {
        co_await show_windows(app);
        co_return;
    }
    if (is_on("VK_CARDS") && !is_on("VK_GALONLY")) {
        co_await cards_scene(app);
    }
    if (is_on("VK_GALLERY")) {
        co_await gallery(app);
    }
    if (is_on("VK_CARDS") || is_on("VK_GALLERY")) {
        co_return;
    }
    if (is_on("VK_PLACES")) {
        co_await show_places(app, id);
        co_return;
    }
    if (is_on("VK_PET")) {
        co_await show_pet(*app.now.world);
    }
    if (is_on("VK_PCHAIN")) {
        co_await show_gear(app);
    }
    if (is_on("VK_SAVER")) {
        co_await saver_probe(app);
    }
    if (is_on("VK_TOUCH")) {
        co_await touch_probe(app);
    }
    if (is_on("VK_KSCROLL")) {
        co_await scroll_probe(app);
    }
    if (is_on("VK_BOTBACK")) {
        co_await way_back_probe(app);
    }
    if (is_on("VK_BOTBUFF")) {
        co_await bot_skills_probe(app);
    }
    if (is_on("VK_MENUSRCH")) {
        co_await menu_search_probe(app);
    }
    if (is_on("VK_UI28")) {
        co_await chat_probe(app);
    }
    co_await snap(app.program, "map_" + id);
    if (is_on("VK_HQBACK")) {
        co_await back_to_usual_tier(app, id);
    }
    log_info(format("MAPTEST %s stand_in=%s fps=%.0f", id, !app.now.world->tables.move_ok, app.program.frame_rate()));
}

}  // namespace velkor
