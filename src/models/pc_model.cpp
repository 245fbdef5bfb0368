/*
 * Puts a character together from files that the shelf holds. part_list turns a look into names of
 * parts, gather asks the shelf for them and for the clips, and build hangs the loaded parts on the
 * bones of the body. ready and build both go through gather, so either one starts the loading and
 * moves it on. The shelf, the clip libraries and the tinted materials live in the one PcModel that
 * pc_model returns, and characters share them.
 */
#include "models/pc_model.h"

#include "engine/base/text.h"
#include "engine/files/resources.h"
#include "engine/files/tables.h"
#include "models/attachment.h"

#include <bit>

namespace velkor {
namespace {

const std::string FOLDER = "data/pc/";

std::string part_path(std::string_view name) { return FOLDER + "parts/" + lower_case(name) + ".glb"; }
std::string body_path(std::string_view sex) { return FOLDER + "host_" + std::string(sex) + ".glb"; }

const Record& class_table() { return tables().record("data/pc/classanim.json"); }

// Slots that show on the body, in the order of their parts.
constexpr Slot SHOWN[] = {Slot::HAT,           Slot::TOP,          Slot::TROUSERS,    Slot::GLOVES,
                          Slot::SHOES,         Slot::RIGHT_HAND,   Slot::LEFT_HAND,   Slot::BELT,
                          Slot::RIGHT_EARRING, Slot::LEFT_EARRING, Slot::RIGHT_CHARM, Slot::LEFT_CHARM};

// What is seen where nothing is worn; empty for slots that need nothing.
std::string bare_part(std::string_view sex, Slot slot) {
    // The slot's number is the index here, so the numbers of TOP to SHOES must stay in step with
    // this list. For "m", the entry "leg" gives m_bs_leg.
    constexpr std::string_view BARE[] = {"", "body", "leg", "hand", "foot"};
    bool on_body = slot >= Slot::TOP && slot <= Slot::SHOES;
    return on_body ? std::string(sex) + "_bs_" + std::string(BARE[size_t(slot)]) : std::string();
}

std::string_view worn_part(const Record& table, Id item, int class_index) {
    return as_text(at(at(table, item.key()), size_t(class_index)));
}

// The first of the list when there are not so many.
std::string_view style(const Value& names, int number) {
    size_t i = number >= 0 && size_t(number) < as_list(names).size() ? size_t(number) : 0;
    return as_text(at(names, i));
}

void add_head(const Look& look, std::vector<PcModel::Part>& parts) {
    int class_index = PcModel::class_index(look.cls);
    std::string_view sex = PcModel::sex_of(class_index);
    std::string hair = format("%s_hair%02d", sex, std::clamp(look.hair, 0, 8));
    std::string face = format("%s_face%02d", sex, std::clamp(look.face, 0, 6));
    // The class's own styles replace both names made above, so the clamping counts only for
    // classes without an entry: there, hair 12 of an "m" becomes m_hair08. An empty name leaves
    // the part out.
    const Value& styles = at(tables().record("data/pc/headhair.json"), std::to_string(class_index));
    if (!styles.is_null()) {
        face = style(at(styles, size_t(0)), look.face);
        hair = style(at(styles, 1), look.hair);
    }
    if (!hair.empty()) {
        parts.push_back({.name = std::move(hair)});
    }
    if (!face.empty()) {
        parts.push_back({.name = std::move(face), .face = true});
    }
}

std::vector<MeshNode*> meshes_of(const Skeleton& skeleton) {
    std::vector<MeshNode*> meshes;
    for (Node* child : skeleton.children()) {
        if (auto* mesh = dynamic_cast<MeshNode*>(child)) {
            meshes.push_back(mesh);
        }
    }
    return meshes;
}

std::vector<MeshNode*> put_on(Node3D& character, Skeleton& skeleton, const PcModel::Part& part, const Model& model) {
    Own<Node3D> piece = model.instantiate();
    Attachment attachment(character, *piece);
    if (auto* bones = piece->first<Skeleton>()) {
        PcModel::merge_bones(skeleton, *bones);
    }
    if (attachment) {
        attachment.start(skeleton, part.name);
    }
    std::string name = lower_case(part.name);
    std::vector<MeshNode*> meshes = piece->all<MeshNode>();
    for (MeshNode* mesh : meshes) {
        // Moved out of the piece, the mesh outlives it; what is left in the piece goes when this
        // function returns.
        mesh->move_under(skeleton);
        mesh->set_skeleton(&skeleton);
        mesh->set_placement({});
        mesh->set_tag("part", Value(name));
        mesh->set_tag("slot", int(part.slot));
        if (attachment) {
            mesh->set_tag("att", true);
            mesh->set_tag("att_pre", Value(attachment.prefix()));
        }
    }
    return meshes;
}

// Comes before those of parts that move by themselves, so that it is the first to be found.
AnimationPlayer& player_of(Node3D& character) {
    auto* player = character.first<AnimationPlayer>();
    return player ? *player : character.add<AnimationPlayer>();
}

}  // namespace

PcModel& pc_model() {
    static PcModel models;
    return models;
}

bool PcModel::available() { return !class_table().empty() && resources().exists(body_path("m")); }

// Class 8 has a bit width of 4 and so index 3. Class 0 gets index 0, the same as class 1.
int PcModel::class_index(uint32_t cls) { return cls ? std::bit_width(cls) - 1 : 0; }

std::string_view PcModel::sex_of(int class_index) {
    constexpr uint32_t MEN =
        1 << 0 | 1 << 1 | 1 << 4 | 1 << 8 | 1 << 9 | 1 << 10 | 1 << 12 | 1 << 14 | 1 << 16 | 1 << 18;
    const Value& sex = at(at(class_table(), std::to_string(class_index)), "sex");
    // The table decides where it has an entry, and anything but "w" there is a man. Otherwise the
    // bit in MEN does: that of index 4 is set, that of index 2 is not.
    bool man = sex.is_null() ? MEN >> class_index & 1 : as_text(sex) != "w";
    return man ? "m" : "w";
}

// ---- which parts a look is made of

const Record& PcModel::wear() { return tables().record("data/pc/itemwear.json"); }

std::vector<PcModel::Part> PcModel::part_list(const Look& look) {
    const Record& extras = tables().record("data/pc/itemwearex.json");
    int index = class_index(look.cls);
    std::vector<Part> parts;
    for (Slot slot : SHOWN) {
        Id item = look.puton[slot];
        // An item that has no part for this class counts as nothing worn, so the bare part shows
        // instead of a gap.
        std::string name(worn_part(wear(), item, index));
        if (name.empty()) {
            name = bare_part(sex_of(index), slot);
        }
        if (!name.empty()) {
            parts.push_back({.name = std::move(name), .slot = slot});
        }
        if (std::string_view extra = worn_part(extras, item, index); !extra.empty()) {
            parts.push_back({.name = std::string(extra), .slot = slot, .extra = true});
        }
    }
    add_head(look, parts);
    return parts;
}

Color PcModel::hair_color(int hc) {
    if (hc == 0) {
        return {0.32f, 0.22f, 0.16f};
    }
    // Five bits for each channel, red highest: 31744 is 31 << 10 and gives pure red, {1, 0, 0}.
    auto channel = [hc](int place) { return float(hc >> place & 31) / 31; };
    return {channel(10), channel(5), channel(0)};
}

// ---- whole characters

PcModel::Needs PcModel::gather(const Look& look) {
    int index = class_index(look.cls);
    Needs needs;
    needs.body = find(body_path(sex_of(index)), needs);
    for (Part& part : part_list(look)) {
        // A missing part that a pack can bring is noted as pending, and the bare one stands in for
        // it. Where there is no bare one, as for extras and weapons, the name becomes empty and
        // the part is left out. A part that no pack brings keeps its name, finds no model and is
        // left out too.
        if (_shelf.ask(part_path(part.name)) == ModelShelf::MISSING && ask_for_pack(part.name)) {
            needs.pending.push_back(lower_case(part.name));
            part.name = part.extra ? "" : bare_part(sex_of(index), part.slot);
        }
        if (ModelPtr model = part.name.empty() ? nullptr : find(part_path(part.name), needs)) {
            needs.parts.emplace_back(std::move(part), std::move(model));
        }
    }
    needs.clips = lib_for(index, sub_type(index, look.puton));
    // A null library means that clips are still loading; one that is there but empty does not hold
    // the look up.
    needs.loading |= !needs.clips;
    return needs;
}

ModelPtr PcModel::find(const std::string& path, Needs& needs) {
    needs.loading |= _shelf.ask(path) == ModelShelf::LOADING;
    return _shelf.get(path);
}

bool PcModel::ask_for_pack(std::string_view part) const {
    // True as soon as the table names a pack, even when want is not set. want is called again at
    // each question while the part is missing, so it must bear repeats.
    std::string_view pack = text(tables().record("data/pc/partpack.json"), lower_case(part));
    if (!pack.empty() && want) {
        want(pack);
    }
    return !pack.empty();
}

bool PcModel::ready(const Look& look) { return !gather(look).loading; }

Own<Node3D> PcModel::build(const Look& look) {
    Needs needs = gather(look);
    Own<Node3D> character = needs.loading || !needs.body ? nullptr : needs.body->instantiate();
    auto* skeleton = character ? character->first<Skeleton>() : nullptr;
    if (!skeleton) {
        return nullptr;
    }
    AnimationPlayer& player = player_of(*character);
    // Without clips for the class, the player keeps what the body brought.
    if (!needs.clips->empty()) {
        player.remove_libraries();
        player.set_root(skeleton->parent());
        player.set_library(needs.clips);
    }
    // Collected before any part is put on: later the parts' meshes hang below the skeleton too and
    // would be hidden with the body's own. These are hidden only once a face has been put on.
    std::vector<MeshNode*> bare = meshes_of(*skeleton);
    bool has_face = false;
    for (const auto& [part, model] : needs.parts) {
        std::vector<MeshNode*> meshes = put_on(*character, *skeleton, part, *model);
        has_face |= part.face && !meshes.empty();
        if (look.hc != 0 && contains(part.name, "hair")) {
            tint_hair(meshes, look.hc);
        }
    }
    for (MeshNode* mesh : bare) {
        mesh->set_visible(!has_face);
    }
    _last_pending = std::move(needs.pending);
    return character;
}

void PcModel::tint_hair(const std::vector<MeshNode*>& meshes, int hc) {
    for (MeshNode* mesh : meshes) {
        for (size_t i = 0; i < mesh->mesh()->surfaces().size(); ++i) {
            const MaterialPtr& own = mesh->mesh()->surface(i).material;
            if (!own || own->family != "standard") {
                continue;
            }
            // One copy for each material and colour serves all who wear it, so changing it later
            // would change every one of them. The key holds the original, so its address cannot
            // pass to another material meanwhile.
            MaterialPtr& tinted = _tinted[{own, hc}];
            if (!tinted) {
                tinted = std::make_shared<Material>(*own);
                tinted->base_color = hair_color(hc);
            }
            mesh->set_surface_material(i, tinted);
        }
    }
}

// ---- more parts

ModelPtr PcModel::scene(std::string_view name) {
    std::string path = part_path(name);
    if (_shelf.ask(path) == ModelShelf::MISSING) {
        ask_for_pack(name);
    }
    return _shelf.get(path);
}

bool PcModel::loading(std::string_view name) { return _shelf.ask(part_path(name)) == ModelShelf::LOADING; }

std::vector<MeshNode*> PcModel::add_part(Node3D& root, std::string_view name, Slot slot) {
    auto* skeleton = root.first<Skeleton>();
    ModelPtr model = skeleton && !name.empty() ? scene(name) : nullptr;
    return model ? put_on(root, *skeleton, {.name = std::string(name), .slot = slot}, *model)
                 : std::vector<MeshNode*>();
}

void PcModel::merge_bones(Skeleton& skeleton, const Skeleton& part) {
    for (int i = 0; i < part.bone_count(); ++i) {
        const Bone& bone = part.bone(i);
        if (skeleton.find_bone(bone.name) < 0) {
            // Indices differ between the two skeletons, so the parent is found by name. That needs
            // parents to stand before their children in the part: one that is itself still to be
            // added would not be found here.
            int parent = bone.parent < 0 ? -1 : skeleton.find_bone(part.bone(bone.parent).name);
            int added = skeleton.add_bone(bone.name, parent, bone.rest);
            skeleton.set_local_pose(added, part.local_pose(i));
        }
    }
}

}  // namespace velkor
