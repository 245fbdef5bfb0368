#include "app/app.h"
#include "core/current_world.h"
#include "engine/app/app.h"
#include "engine/base/log.h"
#include "engine/base/prof.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/files/tables.h"
#include "engine/os/device.h"
#include "engine/scene/stage.h"
#include "engine/ui/label.h"
#include "engine/ui/ui.h"
#include "harness/scenes/map_scene.h"
#include "harness/snap.h"
#include "hud/name_plates.h"
#include "hud/phone.h"
#include "lobby/screens.h"
#include "world/actors.h"
#include "world/camera_rig.h"
#include "world/scenery.h"
#include "world/world.h"

#include <algorithm>
#include <ranges>

namespace velkor {
namespace {

template <class T>
const T& any_of(const std::vector<T>& list) {
    return list[size_t(random_integer(0, int64_t(list.size()) - 1))];
}

// ---- the processor

// Everyone's share of the work, the largest first, in milliseconds a frame.
std::string counters(int frames) {
    std::vector<std::pair<int64_t, std::string>> sorted;
    sorted.reserve(Prof::t.size());
    for (const auto& [name, microseconds] : Prof::t) {
        sorted.emplace_back(microseconds, name);
    }
    std::ranges::sort(sorted, std::greater());
    std::string line;
    for (const auto& [microseconds, name] : sorted) {
        line += format("%s %.2f  ", name, double(microseconds) / 1000 / frames);
    }
    return line;
}

Task<> measure_processor(engine::App& program) {
    constexpr int FRAMES = 120;
    double work = 0, drawing = 0;
    Prof::t.clear();
    Prof::on = true;
    for (int i = 0; i < FRAMES; ++i) {
        co_await next_frame();
        work += program.work_seconds();
        drawing += Stage::main().view.statistics().seconds;
    }
    Prof::on = false;
    log_info(format("PERF cpu ms/frame: process %.2f  render-cpu %.2f | %s", (work - drawing) * 1000 / FRAMES,
                    drawing * 1000 / FRAMES, counters(FRAMES)));
}

// ---- effects

// All that skills play.
std::vector<std::string> effect_names() {
    constexpr size_t MOST = 400;
    std::vector<std::string> names;
    for (const auto& [key, skill] : tables().record("data/skills.json")) {
        for (const auto& [field, values] : record(skill, "x")) {
            const List& list = as_list(values);
            std::string_view name = list.empty() ? "" : as_text(list.back());
            if (name.ends_with(".egp")) {
                names.emplace_back(name);
            }
        }
        if (names.size() > MOST) {
            break;
        }
    }
    return names;
}

// So many skills that one begins every fifteenth of a second.
Task<> measure_effects(engine::App& program, World& world) {
    constexpr int WARM_UP = 120, FRAMES = 120, EVERY = 4;
    constexpr double LASTS = 3;
    std::vector<std::string> names = effect_names();
    const std::vector<Actor*>& monsters = world.actors.crows.all();
    double work = 0, drawing = 0, draw_calls = 0;
    Prof::t.clear();
    Prof::on = true;
    for (int i = 0; i < WARM_UP + FRAMES; ++i) {
        if (i % EVERY == 0 && !monsters.empty() && !names.empty()) {
            Vec3 place = any_of(monsters)->position() + Vec3{0, 8, 0};
            world.wfx.play(any_of(names), {.pos = g2w(place)}, LASTS);
        }
        co_await next_frame();
        if (i >= WARM_UP) {
            work += program.work_seconds();
            drawing += Stage::main().view.statistics().seconds;
            draw_calls += Stage::main().view.statistics().draw_calls + Ui::main().draw_calls();
        }
    }
    Prof::on = false;
    log_info(format("PERF fx: live %d  draw avg %d | cpu process %.2f render %.2f | %s", world.wfx.fx.live(),
                    int(draw_calls / FRAMES), (work - drawing) * 1000 / FRAMES, drawing * 1000 / FRAMES,
                    counters(WARM_UP + FRAMES)));
}

// ---- the picture, taken apart

Task<> measure(std::string label) {
    co_await frames(4);
    const ViewStatistics& view = Stage::main().view.statistics();
    bool seen = Stage::main().shown;
    log_info(format("PERF %-28s draw %5d  tri %6dk", label, (seen ? view.draw_calls : 0) + Ui::main().draw_calls(),
                    (seen ? view.primitives : 0) / 1000));
}

size_t controls_below(const Node& node) {
    size_t count = 0;
    for (const Node* child : node.children()) {
        count += 1 + controls_below(*child);
    }
    return count;
}

// What each part of the HUD adds to the drawing calls.
Task<> take_hud_apart(Phone& phone) {
    std::vector<std::pair<int, std::string>> parts;
    int all = Ui::main().draw_calls();
    for (size_t i = 0; i < phone.children().size(); ++i) {
        Node& part = *phone.children()[i];
        if (!part.visible()) {
            continue;
        }
        part.hide();
        co_await frames(3);
        int saved = all - Ui::main().draw_calls();
        parts.emplace_back(saved, format("%s:%s (%d)", part.name, part.class_name(), controls_below(part)));
        part.show();
        co_await frames(2);
    }
    constexpr size_t SHOWN = 18;
    std::ranges::sort(parts, std::greater());
    std::string line;
    for (const auto& [saved, name] : parts | std::views::take(SHOWN)) {
        line += format("%d %s  ", saved, name);
    }
    log_info("PERF HUD draw by child: " + line);
}

size_t visible_controls(const Node& node) {
    if (!node.visible()) {
        return 0;
    }
    size_t count = 1;
    for (const Node* child : node.children()) {
        count += visible_controls(*child);
    }
    return count;
}

// Who has how many controls on the screen.
void count_controls(const Screens& screens) {
    std::string line;
    for (const Node* above : {screens.root, screens.hud}) {
        for (const Node* top : above->children()) {
            if (top != screens.hud && top->visible()) {
                line += format("%s:%s %d  ", top->name, top->class_name(), visible_controls(*top));
            }
        }
    }
    log_info("PERF visible canvas items by top node: " + line);
}

void look_at_lines(const Screens& screens) {
    Node* panel = screens.hud->find("perf");
    if (auto* lines = panel ? panel->first<Label>() : nullptr) {
        log_info(
            format("PERF perf_lbl visible=%s lines=%d", lines->visible_in_tree(), split(lines->text(), "\n").size()));
    }
}

Task<> measure_without(std::vector<Control*> parts, std::string label) {
    for (Control* part : parts) {
        part->hide();
    }
    co_await measure(std::move(label));
    for (Control* part : parts) {
        part->show();
    }
}

Task<> take_apart(World& world, const Screens& screens, Phone& phone) {
    NamePlates& plates = *screens.hud->first<NamePlates>();
    co_await measure_without({&plates}, "all minus plates");
    // It decides who is seen, several times a second.
    world.set_updating(false);
    for (Actor* monster : world.actors.crows.all()) {
        monster->hide();
    }
    co_await measure("no monsters");
    world.actors.player->hide();
    co_await measure("no monsters, no player");
    if (world.scenery.map_root) {
        world.scenery.map_root->hide();
    }
    co_await measure("nothing but sky / fx");
    Stage::main().shown = false;
    co_await measure("2D only (HUD + plates)");
    co_await take_hud_apart(phone);
    look_at_lines(screens);
    co_await measure_without({&plates}, "2D without plates");
    co_await measure_without({&phone}, "2D without HUD");
    co_await measure_without({&phone, &plates}, "2D without HUD, plates");
    count_controls(screens);

    Stage::main().shown = true;
    if (world.scenery.map_root) {
        world.scenery.map_root->show();
    }
    world.actors.player->show();
    world.set_updating(true);
}

// ---- the map's meshes

size_t meshes_of(const Actor& actor) { return actor.model ? actor.model->all<MeshNode>().size() : 0; }

// Roughly: before the camera, and not too far away.
bool may_be_seen(const World& world, const MeshNode& node) {
    constexpr float ASIDE = 1.2f;
    Placement eye = world.camera.cam.global();
    Vec3 there = eye.inverse() * node.box().centre();
    float radius = length(node.box().size()) / 2;
    return (node.range() == 0 || length(there) < node.range()) && std::abs(there.x) < -there.z * ASIDE + radius;
}

struct Row {
    size_t triangles = 0;
    std::string line;
};

std::string material_name(const Surface& surface) {
    return surface.material && !surface.material->name.empty() ? surface.material->name : surface.name;
}

Row row_of(const MeshNode& node, Vec3 player) {
    Row row;
    std::string materials;
    for (const Surface& surface : node.mesh()->surfaces()) {
        row.triangles += (surface.indices.empty() ? surface.vertex_count() : surface.indices.size()) / 3;
        materials += material_name(surface) + ",";
    }
    // Copies are drawn in one go, but each has its triangles.
    row.triangles *= std::max<size_t>(1, node.copies().size());
    Box box = node.box();
    row.line = format("PERF  %7d %-24s r=%6.0f vr=%5.0f d=%5.0f %s", row.triangles, text_cut(node.name, 24),
                      length(box.size()) / 2, node.range(), distance(box.centre(), player), text_cut(materials, 70));
    return row;
}

void list_meshes(const World& world) {
    size_t of_monsters = 0;
    for (const Actor* monster : world.actors.crows.all()) {
        of_monsters += meshes_of(*monster);
    }
    log_info(format("PERF mesh instances: monsters %d (%d)  player %d", of_monsters, world.actors.crows.all().size(),
                    meshes_of(*world.actors.player)));
    if (!world.scenery.map_root) {
        return;
    }
    size_t single = 0, surfaces = 0, copied = 0, triangles = 0;
    std::vector<Row> rows;
    std::map<std::string, size_t> seen;
    for (const MeshNode* node : world.scenery.map_root->all<MeshNode>()) {
        if (!node->mesh()) {
            continue;
        }
        bool many = !node->copies().empty();
        copied += many;
        single += !many;
        surfaces += many ? 0 : node->mesh()->surfaces().size();
        rows.push_back(row_of(*node, world.actors.player->position()));
        triangles += rows.back().triangles;
        seen[node->mesh()->name] += may_be_seen(world, *node) ? rows.back().triangles : 0;
    }
    log_info(format("PERF map nodes: mesh %d (surfaces %d)  multimesh %d", single, surfaces, copied));
    log_info(format("PERF map tris total %d", triangles));
    constexpr size_t SHOWN = 25, SHOWN_KINDS = 40;
    std::vector<std::pair<size_t, std::string>> kinds;
    kinds.reserve(seen.size());
    for (const auto& [name, count] : seen) {
        kinds.emplace_back(count, name);
    }
    std::ranges::sort(kinds, std::greater());
    std::string line;
    for (const auto& [count, name] : kinds | std::views::take(SHOWN_KINDS)) {
        line += format("%s %d  ", name, count);
    }
    log_info("PERF triangles in view: " + line);
    std::ranges::sort(rows, std::greater(), &Row::triangles);
    for (const Row& row : rows | std::views::take(SHOWN)) {
        log_info(row.line);
    }
}

float ring_radius(int index) { return 30 + 90 * float(index % 3) / 2; }

}  // namespace

Task<> perf_probe(App& app, Value map) {
    constexpr int MONSTERS = 30;
    if (environment("VK_PLAYERS").empty()) {
        feed_monsters(app, map, {8000, MONSTERS, 2 * PI / MONSTERS, ring_radius});
    }
    co_await settle(90);
    World& world = *app.now.world;
    log_info(format("PERF gq=%d crows=%d scale=%s", world.options.gq, world.actors.crows.all().size(),
                    Stage::main().view.render_scale));
    app.program.draw_unseen(true);
    co_await measure_processor(app.program);
    co_await measure_effects(app.program, world);
    co_await measure("all");
    co_await app.program.save_picture("perf_" + environment("VK_PERFTAG"));
    co_await take_apart(world, app.screens, *app.phone);
    app.program.draw_unseen(false);
    list_meshes(world);
}

}  // namespace velkor
