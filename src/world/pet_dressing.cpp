#include "world/pet_dressing.h"

#include "engine/base/bytes.h"
#include "engine/files/tables.h"
#include "models/gfx.h"
#include "models/pc_model.h"

namespace velkor {
namespace {

constexpr std::string_view PART = "pet_part";

const Record& part_table() { return tables().record("data/petpart.json"); }

std::string path_of(std::string_view part) { return "data/petparts/" + std::string(part) + ".glb"; }

bool is_among(const MeshNode& mesh, const std::vector<std::string_view>& prefixes) {
    return std::ranges::any_of(prefixes, [&mesh](std::string_view prefix) {
        return prefix == "*" || mesh.name.starts_with(prefix) || mesh.parent()->name.starts_with(prefix);
    });
}

// Pure colours would leave nothing of eyes and shadows.
Color paint_of(int64_t color) {
    constexpr float PURE = 0.75f, BRIGHTER = 1.12f;
    Color paint = mix(Color(), Color::rgb15(uint32_t(color)), PURE);
    return {paint.r * BRIGHTER, paint.g * BRIGHTER, paint.b * BRIGHTER};
}

}  // namespace

std::optional<PetDressing::Skin> PetDressing::skin_of(std::string_view digits) {
    constexpr size_t LENGTH = 24, SCALE = 4, IN_USE = 12;
    std::string bytes = from_hex(digits);
    Skin skin{Id::from_packed(u32_at(bytes, 0)), f32_at(bytes, SCALE)};
    if (bytes.size() < LENGTH || !skin.creature || !u8_at(bytes, IN_USE)) {
        return std::nullopt;
    }
    bool sane = skin.scale > 0.05f && skin.scale < 20;
    skin.scale = sane ? skin.scale : 1;
    return skin;
}

void PetDressing::change(Actor& pet, const Record& look) {
    auto& wardrobe = pet.attached<Wardrobe>();
    for (std::string_view key : {"type", "style", "color", "puton", "petId"}) {
        if (look.contains(key)) {
            set(wardrobe.look, key, keep(at(look, key)));
        }
    }
    wardrobe.changed = true;
}

void PetDressing::tick() {
    for (Actor* pet : _pets.all()) {
        auto& wardrobe = pet->attached<Wardrobe>();
        if (!wardrobe.changed || !pet->model) {
            continue;
        }
        if (wardrobe.model != pet->model) {
            wardrobe.model = pet->model;
            wardrobe.parts.clear();
        }
        wardrobe.changed = !dress(wardrobe);
    }
}

// ---- one pet

PetDressing::Outfit PetDressing::outfit_for(const Wardrobe& wardrobe) const {
    constexpr std::string_view COAT = "7";
    const Record& look = wardrobe.look;
    std::string_view kind = text(at(_base.tables.crow_tab, Id::from(at(look, "petId")).key()), "skin");
    // What it was born with: for each place the part, and the names of its meshes.
    const Record& born_with = record(record(part_table(), "base"), kind);
    Outfit outfit;
    if (born_with.empty() || wardrobe.disguised) {
        return outfit;
    }
    auto add = [&](std::string_view part, std::string_view place) {
        outfit.parts.emplace_back(part);
        for (const Value& prefix : as_list(at(at(born_with, place), 1))) {
            outfit.hidden.push_back(as_text(prefix));
        }
    };
    for (const Value& prefix : as_list(at(at(born_with, COAT), 1))) {
        outfit.skin.push_back(as_text(prefix));
    }
    const Value& coats = at(record(part_table(), "sty"), value_text(at(look, "type")));
    std::string_view coat = as_text(at(coats, size_t(integer(look, "style", -1))));
    if (!coat.empty() && born_with.contains(COAT) && coat != as_text(at(at(born_with, COAT), size_t(0)))) {
        add(coat, COAT);
        outfit.coat = coat;
    }
    for (const Value& item : list(look, "puton")) {
        const Value& worn = at(record(part_table(), "acc"), Id::from(item).key());
        if (std::string_view part = as_text(at(worn, size_t(0))); !part.empty()) {
            add(part, value_text(at(worn, 1)));
        }
    }
    return outfit;
}

bool PetDressing::dress(Wardrobe& wardrobe) {
    Outfit outfit = outfit_for(wardrobe);
    bool loading = false;
    for (const std::string& part : outfit.parts) {
        loading |= _shelf.ask(path_of(part)) == ModelShelf::LOADING;
    }
    auto* skeleton = wardrobe.model->first<Skeleton>();
    if (loading || !skeleton) {
        return !loading;
    }
    if (outfit.parts != wardrobe.parts) {
        change_parts(wardrobe, *skeleton, outfit);
    }
    paint(*wardrobe.model, outfit, integer(wardrobe.look, "color", -1));
    return true;
}

void PetDressing::change_parts(Wardrobe& wardrobe, Skeleton& skeleton, const Outfit& outfit) {
    for (MeshNode* mesh : wardrobe.model->all<MeshNode>()) {
        if (mesh->tag(PART).is_null()) {
            mesh->set_visible(!is_among(*mesh, outfit.hidden));
        } else {
            mesh->free();
        }
    }
    for (const std::string& part : outfit.parts) {
        put_on(skeleton, part);
    }
    Gfx::lit_model(*wardrobe.model, Gfx::char_lit);
    wardrobe.parts = outfit.parts;
}

void PetDressing::put_on(Skeleton& skeleton, const std::string& part) {
    ModelPtr model = _shelf.get(path_of(part));
    if (!model) {
        return;
    }
    Own<Node3D> piece = model->instantiate();
    if (auto* bones = piece->first<Skeleton>()) {
        PcModel::merge_bones(skeleton, *bones);
    }
    for (MeshNode* mesh : piece->all<MeshNode>()) {
        mesh->move_under(skeleton);
        mesh->set_skeleton(&skeleton);
        mesh->set_placement({});
        mesh->set_tag(PART, Value(part));
    }
}

void PetDressing::paint(const Node3D& model, const Outfit& outfit, int64_t color) {
    for (MeshNode* mesh : model.all<MeshNode>()) {
        const Value& part = mesh->tag(PART);
        bool is_coat =
            part.is_null() ? outfit.skin.empty() || is_among(*mesh, outfit.skin) : as_text(part) == outfit.coat;
        for (size_t i = 0; is_coat && mesh->mesh() && i < mesh->mesh()->surfaces().size(); ++i) {
            const MaterialPtr& own = mesh->mesh()->surface(i).material;
            if (color <= 0 || !own || own->family != "standard") {
                mesh->set_surface_material(i, nullptr);
                continue;
            }
            MaterialPtr& painted = _painted[{own, color}];
            if (!painted) {
                painted = std::make_shared<Material>(*own);
                painted->base_color = paint_of(color);
            }
            mesh->set_surface_material(i, painted);
        }
    }
}

}  // namespace velkor
