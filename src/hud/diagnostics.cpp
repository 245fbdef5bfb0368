#include "hud/diagnostics.h"

#include "core/current_world.h"
#include "core/settings.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/files/resources.h"
#include "engine/files/tables.h"
#include "launcher/boot.h"
#include "models/gfx.h"
#include "models/pc_model.h"
#include "service/service.h"
#include "updates/pack_folder.h"
#include "world/actors.h"
#include "world/looks.h"
#include "world/pets.h"
#include "world/skills.h"
#include "world/world.h"

#include <algorithm>
#include <map>

namespace velkor {
namespace {

const char* mark(bool good) { return good ? "✓" : "✗"; }

std::string money() {
    bool there = resources().exists("ui/coin.webp") && !tables().list("data/moneygeo.json").empty();
    return format("กองเงิน %s", mark(there));
}

// As seen on the first ten classes.
std::string board() {
    constexpr std::string_view BOARD = "703,658";
    constexpr size_t CLASSES = 10;
    int wanted = 0, there = 0;
    for (size_t i = 0; i < CLASSES; ++i) {
        std::string_view part = as_text(at(at(PcModel::wear(), BOARD), i));
        if (!part.empty()) {
            ++wanted;
            there += pc_model().scene(part) || pc_model().loading(part);
        }
    }
    return format(" · บอร์ด %s (%d/%d)", mark(wanted > 0 && there == wanted), there, wanted);
}

std::string pet(const World* world) {
    if (!world || world->pets.my_pet.empty()) {
        return " · สัตว์เลี้ยง (ยังไม่ได้เรียก)";
    }
    const Actor* pet = world->actors.pets.find(integer(world->pets.my_pet, "guid"));
    if (!pet) {
        return " · สัตว์เลี้ยง ✗ (ไม่มีตัวในฉาก)";
    }
    size_t clips = pet->ap ? pet->ap->clips().size() : 0;
    const Actor* player = world->actors.player.get();
    return format(" · สัตว์เลี้ยง %s (โมเดล %s ท่า %d [%s] ห่าง %.0f)", mark(pet->model && clips > 0), mark(bool(pet->model)),
                  clips, pet->cur_anim, player ? flat(pet->position(), player->position()) : -1.f);
}

// "31" for "data-31.pck".
std::string data_pack() {
    std::string name = PackFolder().file("data");
    if (name.ends_with(".pck")) {
        name.resize(name.size() - 4);
    }
    if (name.starts_with("data-")) {
        name.erase(0, 5);
    }
    return name.empty() ? "?" : name;
}

size_t visible_meshes(const Actor& player) {
    std::vector<MeshNode*> meshes = player.model ? player.model->all<MeshNode>() : std::vector<MeshNode*>();
    return size_t(std::ranges::count_if(meshes, [](const MeshNode* mesh) { return mesh->visible_in_tree(); }));
}

// How many parts of the look each pack still owes.
std::map<std::string_view, int> awaited_packs(const Look& look) {
    std::map<std::string_view, int> awaited;
    for (const PcModel::Part& part : PcModel::part_list(look)) {
        std::string name = lower_case(part.name);
        std::string_view pack = text(tables().record("data/pc/partpack.json"), name);
        if (!pack.empty() && !resources().exists("data/pc/parts/" + name + ".glb")) {
            ++awaited[pack];
        }
    }
    return awaited;
}

}  // namespace

std::string Diagnostics::fx_diag() {
    int64_t content = PackFolder().content();
    std::string lines =
        format("แอป %s (%d) · ข้อมูล v%s", APP_VERSION, APK_CODE, content > 0 ? std::to_string(content) : "?");
    bool has_effects = resources().exists("data/fx/effsnd.json") && resources().exists("data/fx/eff/sk_normal.json");
    lines += std::string(" · เอฟเฟกต์ ") + (has_effects ? "พร้อม" : "ไม่พบข้อมูล");
    if (const World* world = _now.world.get()) {
        const Fx& fx = world->wfx.fx;
        int sounds = 0;
        for (const auto& [sound, times] : fx.sounds()) {
            sounds += times;
        }
        lines += format(" (เล่นอยู่ %d, เล่นแล้ว %d, เสียง %d)", fx.live(), fx.played(), sounds);
        const Skills::Stat& skills = world->skills.sk_stat();
        lines += format(" · สกิล ส่ง %d ผ่าน %d ไม่ผ่าน %d ไม่ตอบ %d", skills.sent, skills.ok, skills.fail, skills.noans);
    }
    return lines + "\n" + sys_check();
}

const std::string& Diagnostics::sys_check() {
    constexpr double STAYS_TRUE = 2;
    if (!_checked.empty() && now() - _checked_at < STAYS_TRUE) {
        return _checked;
    }
    const World* world = _now.world.get();
    _checked = "ตรวจระบบ: " + money() + board() + pet(world) + " · แพ็ก " + data_pack();
    if (world && world->actors.player) {
        _checked += clothes(*world);
    }
    _checked_at = now();
    return _checked;
}

std::string Diagnostics::clothes(const World& world) const {
    constexpr size_t BARE_BODY = 2;
    const Actor& player = *world.actors.player;
    std::string awaited;
    for (const auto& [pack, parts] : awaited_packs(world.looks.look_of(player))) {
        awaited += (awaited.empty() ? " · รอชุด: " : ", ") + format("%s %d ชิ้น (%s)", pack, parts, pack_status(pack));
    }
    size_t seen = visible_meshes(player);
    return format(" · ตัวละคร %s (ชิ้นที่เห็น %d%s)", mark(awaited.empty() && seen > BARE_BODY), seen, awaited) +
           format(" · กราฟิก q%d%s", integer(_settings.stg, "gq", 2), Gfx::char_lit ? " แสงตัวละคร" : "") +
           (vis_me() != 0 ? format(" · GM ซ่อนตัว %x", vis_me()) : "");
}

}  // namespace velkor
