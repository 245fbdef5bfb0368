/*
 * Compares the built pictures, models and maps with what the tables ask of them, and adds a line
 * to Problems for each mismatch. The checks get their files through two caches, image() and
 * model(), which give null for a file that is absent or can't be decoded. Icons, creatures,
 * vehicles and ground pass over a null without a word, because check_files and check_readable
 * report such files, while check_clothes also reports a null part itself. Failures are cached too,
 * so the folder of built files must be in resources() before the first call here. check_icons also
 * needs item_db() to be loaded.
 */
#include "check_tables/assets.h"

#include "engine/base/text.h"
#include "engine/files/tables.h"
#include "engine/nav/walk_mesh.h"
#include "engine/render/image.h"
#include "engine/scene/glb_reader.h"
#include "items/item_db.h"

#include <initializer_list>
#include <memory>

namespace tables_check {
namespace {

using namespace velkor;

// ---- files, each read once; those that are missing were complained about before

const Image* image(const std::string& path) {
    // The pointers handed out stay good while more pictures are added, because a std::map doesn't
    // move its entries. A container that moves them would leave dangling pointers.
    static std::map<std::string, std::optional<Image>> all;
    auto [known, is_new] = all.try_emplace(path);
    if (is_new) {
        known->second = decode_image(resources().read_bytes(path).value_or(""));
    }
    return known->second ? &*known->second : nullptr;
}

const ModelParts* model(const std::string& path) {
    static std::map<std::string, std::optional<ModelParts>> all;
    // The entry is made before anything is read. If reading fails, it stays empty, and the next
    // call returns null without another try.
    auto [known, is_new] = all.try_emplace(path);
    if (is_new && resources().exists(path)) {
        known->second = read_glb(resources().read_bytes(path).value_or(""));
    }
    return known->second ? &*known->second : nullptr;
}

// ---- what is in a model

bool has_clip(const ModelParts& parts, std::string_view name) {
    // The pointer to the clips is tested first, as a node may have none.
    return std::ranges::any_of(parts.nodes,
                               [&](const ModelNode& node) { return node.clips && node.clips->find(name); });
}

bool has_bone(const ModelParts& parts, std::string_view name) {
    return std::ranges::any_of(parts.nodes, [&](const ModelNode& node) {
        return std::ranges::find(node.bones, name, &Bone::name) != node.bones.end();
    });
}

// The beginning of a name is enough: "hat" is satisfied by a node "hat_01". Bones and clips, in
// contrast, are looked up by their whole name.
bool has_node(const ModelParts& parts, std::string_view beginning) {
    return std::ranges::any_of(parts.nodes, [&](const ModelNode& node) { return node.name.starts_with(beginning); });
}

void need_clips(const ModelParts& parts, std::initializer_list<std::string_view> names, const std::string& where,
                Problems& problems) {
    for (std::string_view name : names) {
        if (!has_clip(parts, name)) {
            problems.add(where, "its model has no clip " + std::string(name));
        }
    }
}

// ---- icons

void check_icon(const std::string& path, int column, int row, const std::string& where, Problems& problems) {
    const Image* sheet = image(path);
    if (!sheet) {
        return;
    }
    // Cells scale with the width of the sheet alone, in whole numbers. At a width of 512 they lie
    // 35 pixels apart and 34 are looked at; at 1024 it is 70 and 68. At 256 both come to 17, as
    // 17.5 is cut off.
    int cell = 35 * sheet->width / 512;
    int size = 34 * sheet->width / 512;
    int left = column * cell, top = row * cell;
    // This has to come before the pixels are read, which would otherwise go past the edge. On a
    // sheet 512 wide, column 13 ends at 455 + 34 = 489 and fits; column 14 ends at 490 + 34 = 524
    // and is reported.
    if (left + size > sheet->width || top + size > sheet->height) {
        problems.add(where, "its icon lies outside of " + path);
        return;
    }
    for (int y = top; y < top + size; ++y) {
        for (int x = left; x < left + size; ++x) {
            // One pixel whose fourth channel is above zero is enough, so the line below the loops
            // is reached only by a cell without any.
            if (sheet->at(x, y)[3] > 0) {
                return;
            }
        }
    }
    problems.add(where,
                 "its icon is empty, " + path + " [" + std::to_string(column) + ", " + std::to_string(row) + "]");
}

// ---- ground

// Can one walk to a place? Places are those of the server, which has north the other way round.
class Walks {
public:
    Walks(const ModelParts& ground, double x, double z) : _ground(corners_of(ground)), _start(at(x, z)) {}

    // Reports at most one thing for a place: no ground, or else no way from the start. If the
    // start itself has no ground, ways can't be looked for, and only places without ground are
    // reported.
    void need(double x, double z, const std::string& where, Problems& problems) {
        std::optional<Vec3> place = at(x, z);
        std::string shown = " (" + number_text(x) + ", " + number_text(z) + ")";
        if (!place) {
            problems.add(where, "has no ground under it" + shown);
        } else if (_start && _ground.path(*_start, *place).empty()) {
            problems.add(where, "can't be reached" + shown);
        }
    }

private:
    std::optional<Vec3> at(double x, double z) const {
        // North is turned round here and nowhere else: the server's (12, 30) is looked up at (12,
        // -30). Both ends of a path come from this method, so they agree with each other and with
        // the mesh.
        std::optional<float> height = _ground.height(float(x), float(-z), 1000, -1000);
        return height ? std::optional(Vec3{float(x), *height, float(-z)}) : std::nullopt;
    }

    // Must stay above _start: members are built in this order, and the constructor calls at(),
    // which reads the mesh, to find the start.
    WalkMesh _ground;
    std::optional<Vec3> _start;
};

void check_map_ground(const Value& map, Problems& problems) {
    std::string id(text(map, "id"));
    // Villagers and gates are filed under both numbers, such as "3,0", whereas the folder of the
    // map is named by its id.
    std::string key = std::to_string(integer(map, "mid")) + "," + std::to_string(integer(map, "sid"));
    const ModelParts* ground = model("data/maps/" + id + "/nav.glb");
    if (!ground) {
        return;
    }
    const Value& spawn = at(map, "spawn");
    Walks walks(*ground, as_real(at(spawn, size_t(0))), as_real(at(spawn, 2)));
    // The start is checked like any other place. Without this call, a spawn over a hole would go
    // unmentioned, and would silently switch off the search for ways.
    walks.need(as_real(at(spawn, size_t(0))), as_real(at(spawn, 2)), "data/maps.json " + id + " spawn", problems);
    for (const auto& [creature, places] : record(tables().record("data/crowpos.json"), key)) {
        for (const Value& place : as_list(places)) {
            // Places in this table keep their second coordinate at index 1; the spawn and the
            // corners of gates have it at index 2, behind the height.
            walks.need(as_real(at(place, size_t(0))), as_real(at(place, 1)),
                       "data/crowpos.json " + id + " " + std::string(creature), problems);
        }
    }
    for (const Value& gate : list(tables().record("data/gates.json"), key)) {
        const Value &min = at(gate, "min"), &max = at(gate, "max");
        // Only the middle of the gate is tried: corners at (10, 20) and (14, 30) give (12, 25).
        walks.need((as_real(at(min, size_t(0))) + as_real(at(max, size_t(0)))) / 2,
                   (as_real(at(min, 2)) + as_real(at(max, 2))) / 2,
                   "data/gates.json " + id + " " + std::to_string(integer(gate, "id")), problems);
    }
}

}  // namespace

void check_readable(const std::map<std::string, std::string>& files, Problems& problems) {
    for (const auto& [path, where] : files) {
        bool is_model = path.ends_with(".glb");
        bool is_image = path.ends_with(".webp") || path.ends_with(".png");
        // Null can mean absent as well as broken, so existence is asked first; otherwise an absent
        // file would be reported a second time. Files with other endings are not opened.
        if (resources().exists(path) && ((is_model && !model(path)) || (is_image && !image(path)))) {
            problems.add(where, path + " is broken");
        }
    }
}

void check_icons(Problems& problems) {
    for (const Item& item : item_db().all()) {
        // Items without a sheet are left to check_items, which reports them.
        if (!item.icon_sheet.empty()) {
            check_icon("data/itemicon/" + item.icon_sheet + ".webp", item.icon_column, item.icon_row,
                       "data/items.json " + item.id.key(), problems);
        }
    }
    for (const auto& [key, cuts] : tables().record("data/pc/cuticon.json")) {
        const Item& item = item_db().get_def(Id::from_key(key));
        for (const Value& column : list(cuts, "columns")) {
            // A negative column stands for no picture and is skipped. The others all lie in the
            // one row of this entry, on the sheet of the item itself.
            if (as_integer(column) >= 0) {
                check_icon("data/itemicon/" + item.icon_sheet + ".webp", int(as_integer(column)),
                           int(integer(cuts, "row")), "data/pc/cuticon.json " + std::string(key), problems);
            }
        }
    }
    for (const auto& [key, skill] : tables().record("data/skills.json")) {
        const Value& icon = at(skill, "i");
        check_icon("ui/skillicon/" + std::string(as_text(at(icon, size_t(0)))) + ".webp", int(as_integer(at(icon, 1))),
                   int(as_integer(at(icon, 2))), "data/skills.json " + std::string(key), problems);
    }
}

void check_creatures(Problems& problems) {
    const Record& sets = record(tables().record("data/petpart.json"), "base");
    const Record& attacks = tables().record("data/crowatk.json");
    for (const auto& [key, creature] : tables().record("data/crows.json")) {
        std::string where = "data/crows.json " + std::string(key);
        const ModelParts* parts = model("data/crow/" + std::string(text(creature, "g")));
        if (!parts) {
            continue;
        }
        need_clips(*parts, {"stay"}, where, problems);
        // Creatures with no speed here may lack the clips for moving, as only "stay" is asked of
        // everyone.
        if (real(creature, "wv") > 0) {
            need_clips(*parts, {"walk", "run"}, where, problems);
        }
        if (text(creature, "t") == "mob") {
            need_clips(*parts, {"att01", "die"}, where, problems);
        }
        for (const Value& clip : list(attacks, key)) {
            need_clips(*parts, {as_text(clip)}, where, problems);
        }
        for (const auto& [slot, part] : record(sets, text(creature, "skin"))) {
            // The second element of a part lists beginnings of node names in the creature's model.
            // "*" is no name, so it isn't looked up.
            for (const Value& hidden : as_list(at(part, 1))) {
                if (as_text(hidden) != "*" && !has_node(*parts, as_text(hidden))) {
                    problems.add(where, "its model has no mesh " + std::string(as_text(hidden)));
                }
            }
        }
    }
}

void check_clothes(Problems& problems) {
    const ModelParts* hosts[] = {model("data/pc/host_m.glb"), model("data/pc/host_w.glb")};
    // Skinned parts can only be judged against both bodies, so without either of them no clothes
    // are checked at all.
    if (!hosts[0] || !hosts[1]) {
        return;
    }
    // From the name of a part to the first row that asks for it. emplace keeps that row, so a part
    // shared by ten items is loaded and reported once.
    std::map<std::string, std::string> worn;
    for (const auto& [item, parts] : tables().record("data/pc/itemwear.json")) {
        for (const Value& part : as_list(parts)) {
            std::string name = lower_case(as_text(part));
            // Parts of a vehicle lie beside clothes, though their names end otherwise.
            name = name.ends_with(".vps") ? without_extension(name) : name;
            worn.emplace(std::move(name), "data/pc/itemwear.json " + std::string(item));
        }
    }
    // Adds the eight parts from "m_bs_body" to "w_bs_foot", which are needed even if no item names
    // them.
    for (std::string_view sex : {"m", "w"}) {
        for (std::string_view piece : {"body", "leg", "hand", "foot"}) {
            worn.emplace(std::string(sex) + "_bs_" + std::string(piece), "data/pc/parts");
        }
    }
    const Record& put_away = tables().record("data/peacewpn.json");
    for (const auto& [name, where] : worn) {
        // Names ending in .vcf are whole vehicles, which check_items looks up in their own table.
        if (name.empty() || name.ends_with(".vcf")) {
            continue;
        }
        const ModelParts* part = model("data/pc/parts/" + name + ".glb");
        if (!part || part->meshes.empty()) {
            problems.add(where, "there is no part " + name + ", or nothing in it");
            continue;
        }
        // Names beginning with "w_" are held against host_w, all others against host_m, parts of
        // vehicles included.
        const ModelParts& host = *hosts[name.starts_with("w_") ? 1 : 0];
        for (const ModelMesh& mesh : part->meshes) {
            // Both branches give a vector by value, which the loop keeps alive until it ends. A
            // mesh without a skin has nothing to bind and passes.
            for (const Skin::Bind& bind : mesh.mesh->skin ? mesh.mesh->skin->binds : std::vector<Skin::Bind>()) {
                if (!has_bone(host, bind.bone) && !has_bone(*part, bind.bone)) {
                    problems.add(where, name + " hangs on a bone that is nowhere: " + bind.bone);
                }
            }
        }
        // Here the bone must be in the part itself; one that only the body has doesn't count.
        // Parts without a bone in the table are skipped.
        if (std::string bone(as_text(at(at(put_away, name), 1))); !bone.empty() && !has_bone(*part, bone)) {
            problems.add("data/peacewpn.json " + name, "has no bone " + bone);
        }
    }
}

void check_vehicles(Problems& problems) {
    for (const auto& [name, vehicle] : record(tables().record("data/vehicles.json"), "vcf")) {
        std::string where = "data/vehicles.json " + std::string(name);
        const ModelParts* parts = model("data/veh/" + std::string(text(vehicle, "glb")));
        std::string_view seat = text(vehicle, "bone");
        // A seat may be a bone, by its whole name, or a node, by the beginning of its name.
        if (parts && !has_bone(*parts, seat) && !has_node(*parts, seat)) {
            problems.add(where, "has no seat " + std::string(seat));
        }
    }
}

void check_ground(Problems& problems) {
    for (const Value& map : list(tables().record("data/maps.json"), "maps")) {
        check_map_ground(map, problems);
    }
}

}  // namespace tables_check
