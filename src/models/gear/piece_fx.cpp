/*
 * Gives the surfaces of worn pieces extra passes for upgrade glow, picture layers and neon.
 * PieceFx::apply walks the meshes that are tagged with a part, piece_of gathers what the look and
 * the tables say about each, and Shared::get finds or makes the material. decorated builds it as a
 * copy of the piece's own material with the passes chained behind. One cache serves all models, so
 * a finished material must not be changed for a single mesh; what differs from mesh to mesh goes
 * through set_numbers.
 */
#include "models/gear/piece_fx.h"

#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/files/tables.h"
#include "engine/render/shader.h"
#include "engine/scene/mesh_node.h"
#include "models/gear/glow_level.h"

#include <array>
#include <charconv>
#include <tuple>

namespace velkor {
namespace {

using namespace engine;

const ShaderFamily glow_family("piece_glow",
#include "models/gear/piece_glow.glsl"
);
const ShaderFamily neon_family("piece_neon",
#include "models/gear/piece_neon.glsl"
);

constexpr TextureOptions FLOWING = TextureOptions::surface(Filter::SMOOTH);

// ---- the glow of each level

struct Glow {
    Vec3 color;  // up to 255, as the flow's
    float base, depth;
    Vec3 flow;
};
// From this level on light flows through the piece.
constexpr int FLOWS_FROM = 4;
// Level 1 is the first row. There must be as many rows as glow_level has levels above 0, which is
// 11, and those below FLOWS_FROM need no flow colour.
constexpr Glow GLOWS[] = {
    {{97, 101, 87}, 0.3f, 0.7f, {}},
    {{85, 97, 92}, 0.5f, 0.8f, {}},
    {{73, 81, 97}, 0.8f, 1, {}},
    {{96, 69, 57}, 0.8f, 0.4f, {255, 70, 0}},
    {{77, 63, 42}, 0.5f, 1.5f, {255, 180, 0}},
    {{41, 78, 78}, 0.5f, 1.5f, {0, 128, 128}},
    {{41, 41, 78}, 0.5f, 1.5f, {0, 0, 128}},
    {{41, 78, 41}, 0.5f, 1.5f, {0, 128, 0}},
    {{78, 41, 41}, 0.5f, 1.5f, {128, 0, 0}},
    {{78, 41, 78}, 0.5f, 1.5f, {128, 0, 128}},
    {{78, 78, 41}, 0.5f, 1.5f, {128, 128, 0}},
};

// ---- what the tables say about a piece

struct Piece {
    std::string part;
    bool attached = false;  // moves by itself
    int level = 0;          // 0 for parts that never glow
    // -1 when the item brings nothing. It stands for `worn` in the key of the cache, so two items
    // with the same effect share a material.
    int64_t worn_effect = -1;
    const Record* worn = nullptr;  // what the item brings, whatever its part has
};

// `part` comes in lower case and the names are compared as they stand, so the table has to have
// them in lower case.
bool glows(std::string_view part) {
    const List& parts = tables().list("data/partlv.json");
    return std::ranges::any_of(parts, [&](const Value& name) { return as_text(name) == part; });
}

Piece piece_of(const MeshNode& mesh, const Look& look) {
    Piece piece{.part = lower_case(as_text(mesh.tag("part"))), .attached = as_truth(mesh.tag("att"))};
    Slot slot = slot_of(as_integer(mesh.tag("slot"), -1));
    // Without a slot there is neither grade nor item, but layers and neon can still come from the
    // part's name.
    if (slot == Slot::NONE) {
        return piece;
    }
    // Grade 7 gives 1 + 6 / 2 = 4, the first level at which light flows; grade 15 gives 11, the
    // last row of GLOWS.
    piece.level = glows(piece.part) ? glow_level(look.grade[size_t(slot)]) : 0;
    const Record& items = tables().record("data/fx/itembe.json");
    // Two steps: "be" leads from the item's key to the number of an effect, and "fx" from that
    // number, as text, to its record.
    const Value& effect = at(record(items, "be"), look.puton[slot].key());
    if (!effect.is_null()) {
        piece.worn_effect = as_integer(effect);
        piece.worn = &record(record(items, "fx"), value_text(effect));
    }
    return piece;
}

// The number at the end of a material's name, before words like "_alpha"; else its place in the mesh.
size_t material_index(std::string_view material, size_t place) {
    std::vector<std::string> words = split(lower_case(material), "_");
    auto all = [](const std::string& word, auto fits) { return !word.empty() && std::ranges::all_of(word, fits); };
    // "blade_02_alpha" loses "alpha" and gives 2. "blade02" is a single word, so it gives `place`.
    // The first word always stays, even if it is all letters.
    while (words.size() > 1 && all(words.back(), [](char c) { return c >= 'a' && c <= 'z'; })) {
        words.pop_back();
    }
    bool numbered = words.size() > 1 && all(words.back(), [](char c) { return is_digit(char32_t(c)); });
    return numbered ? size_t(whole_number(words.back())) : place;
}

bool is_on(const Value& layer, size_t index) {
    const List& switches = list(layer, "en");
    // A material beyond the end of the switches counts as on, so a layer without any switches is
    // for all materials.
    return index >= switches.size() || as_integer(switches[index]) != 0;
}

// Null without layers.
const Value& layers_of(const Piece& piece, size_t index) {
    // The item's own layer goes before those of the part, and its switches aren't asked.
    if (piece.worn && !list(*piece.worn, "mt").empty()) {
        return list(*piece.worn, "mt")[0];
    }
    const List& layers = list(tables().record("data/partmt.json"), piece.part);
    auto found = std::ranges::find_if(layers, [&](const Value& layer) { return is_on(layer, index); });
    // Reading one past the end gives a null value that can be returned by reference, which a
    // temporary could not.
    return found == layers.end() ? at(layers, layers.size()) : *found;
}

// Null without neon.
const Value& neon_of(const Record& part, size_t index) {
    constexpr int64_t ALWAYS = 4096, BY_MATERIAL = 8192;
    const List& all = list(part, "n");
    auto found = std::ranges::find_if(all, [&](const Value& neon) {
        int64_t flag = integer(neon, "flag");
        // An entry with neither flag fits every material. With BY_MATERIAL alone it fits only
        // where "ty" is 1 at this index; with ALWAYS set as well, "ty" doesn't matter.
        return flag & ALWAYS || !(flag & BY_MATERIAL) || integer(at(list(neon, "m"), index), "ty") == 1;
    });
    return found == all.end() ? at(all, all.size()) : *found;
}

// ---- passes

Vec3 vector(const Value& numbers, size_t count, float otherwise) {
    // Places from `count` on are 0, and missing numbers before that become `otherwise`: a missing
    // "uv1" with count 2 and 1 gives {1, 1, 0}.
    auto number = [&](size_t i) { return i < count ? float(as_real(at(numbers, i), double(otherwise))) : 0; };
    return {number(0), number(1), number(2)};
}

// Such a pass lies over the piece itself. It writes no depth, so it hides nothing that is drawn
// after it.
MaterialPtr new_pass(std::string_view family, Blending blending) {
    auto pass = std::make_shared<Material>();
    pass->family = family;
    pass->transparency = Transparency::BLEND;
    pass->blending = blending;
    pass->two_sided = true;
    pass->depth_write = false;
    pass->lit = false;
    return pass;
}

void add_glow(Material& pass, const TexturePtr& mask, int level) {
    // `level` must be from 1 to 11. At 0 the index would wrap round to a huge one; layer_pass
    // prevents that by loading a mask only above level 0.
    const Glow& glow = GLOWS[size_t(level - 1)];
    pass.features.set("GLOW");
    pass.parameters.set("msk", mask);
    pass.parameters.set("la", glow.color * (1 / 255.f));
    pass.parameters.set("lb", glow.base);
    pass.parameters.set("ld", glow.depth);
    if (level >= FLOWS_FROM) {
        pass.features.set("FLOW");
        pass.parameters.set("flw", PieceFx::tex("level_flow", FLOWING));
        pass.parameters.set("fc", glow.flow * (1 / 255.f));
    }
}

void add_layers(Material& pass, const Value& layer, const TexturePtr& first) {
    constexpr int64_t MASKED = 256;
    constexpr float BRIGHT = 0.867f;
    pass.features.set("LAYERS");
    pass.features.set("SOFT_LAYERS", integer(layer, "blend") == 0);
    pass.parameters.set("t1", first);
    pass.parameters.set("d1", vector(at(layer, "d1"), 3, BRIGHT));
    pass.parameters.set("uv1", vector(at(layer, "uv1"), 2, 1));
    pass.parameters.set("v1", vector(at(layer, "v1"), 2, 0));
    // Without "num" there is one layer. A second one needs both the number and a picture that
    // exists, or its feature stays off and the shader isn't given half of its values.
    if (TexturePtr second = integer(layer, "num", 1) >= 2 ? PieceFx::tex(text(layer, "t2"), FLOWING) : nullptr) {
        pass.features.set("SECOND_LAYER");
        pass.parameters.set("t2", std::move(second));
        // Without a "d2" of its own the second layer takes the numbers of the first, and BRIGHT
        // only where those are missing too.
        pass.parameters.set("d2", vector(at(layer, as_record(layer).contains("d2") ? "d2" : "d1"), 3, BRIGHT));
        pass.parameters.set("uv2", vector(at(layer, "uv2"), 2, 1));
        pass.parameters.set("v2", vector(at(layer, "v2"), 2, 0));
    }
    bool masked = integer(layer, "flag") & MASKED;
    if (TexturePtr mask = masked ? PieceFx::tex(text(layer, "tex"), FLOWING) : nullptr) {
        pass.features.set("LAYER_MASK");
        pass.parameters.set("tm", std::move(mask));
    }
}

// Null when nothing of it could be seen.
MaterialPtr layer_pass(const Material& base, const Value& layer, std::string_view mask_name, int level) {
    // The glow needs both a level and a mask; a piece that was never upgraded can still have
    // layers, which depend on `first` alone.
    TexturePtr mask = level > 0 && !mask_name.empty()
                          ? PieceFx::tex("lvm_" + std::string(mask_name), TextureOptions::values())
                          : nullptr;
    TexturePtr first = PieceFx::tex(text(layer, "t1"), FLOWING);
    if (!mask && !first) {
        return nullptr;
    }
    // Premultiplied colour lets a single pass both add light and cover what is beneath, by how
    // much alpha goes with it.
    MaterialPtr pass = new_pass("piece_glow", Blending::PREMULTIPLIED);
    pass->parameters.set("alb", base.base_texture);
    if (mask) {
        add_glow(*pass, mask, level);
    }
    if (first) {
        add_layers(*pass, layer, first);
    }
    return pass;
}

// "ff6b4a1c": the first two digits don't count.
Vec3 neon_color(std::string_view digits) {
    uint32_t bits = 0xffffff;
    // "ff6b4a1c" gives 107, 74 and 28 before the division; the mask drops the leading "ff". Text
    // that isn't a hexadecimal number leaves `bits` as it was, so the colour is white.
    std::from_chars(digits.data(), digits.data() + digits.size(), bits, 16);
    return Vec3{float(bits >> 16 & 255), float(bits >> 8 & 255), float(bits & 255)} * (1 / 255.f);
}

MaterialPtr neon_pass(const Material& base, const Value& neon) {
    constexpr int64_t OWN_PICTURE = 131072, BURNS = 2097152;
    constexpr float GAIN = 0.9f;
    int64_t flag = integer(neon, "flag");
    TexturePtr picture =
        flag & OWN_PICTURE ? PieceFx::tex(text(neon, "tex"), TextureOptions::surface(Filter::MIPMAPS)) : nullptr;
    MaterialPtr pass = new_pass("piece_neon", Blending::ADD);
    // If the neon's own picture is missing, it shines in the shape of the piece's picture.
    pass->base_texture = picture ? picture : base.base_texture;
    pass->features.set("BURNS", flag & BURNS);
    pass->parameters.set("col", neon_color(text(neon, "col")));
    pass->parameters.set("gain", GAIN);
    return pass;
}

// ---- whole materials

// Parts that move by themselves may show another picture than their own.
TexturePtr new_picture(const Piece& piece, const Value& layer) {
    // An item that brings an effect keeps the part's own picture, even if the part moves by
    // itself.
    bool may = piece.attached && piece.worn_effect < 0;
    return may ? PieceFx::tex(as_text(at(list(layer, "mtex"), size_t(0))), TextureOptions::surface()) : nullptr;
}

// Null when the piece shows nothing but itself.
MaterialPtr decorated(const MaterialPtr& own, const Piece& piece, size_t index, bool lite) {
    const Record& part = record(tables().record("data/partfx93.json"), piece.part);
    const Value& layer = layers_of(piece, index);
    const Value& neon = lite ? at(layer, "") : neon_of(part, index);
    TexturePtr picture = new_picture(piece, layer);
    MaterialPtr glow = layer_pass(*own, layer, as_text(at(list(part, "lv"), index)), piece.level);
    if (!picture && !glow && neon.is_null()) {
        return nullptr;
    }
    // Changes go into a copy, because the own material is also the key in the cache and may be in
    // use elsewhere.
    auto copy = std::make_shared<Material>(*own);
    if (picture) {
        copy->base_texture = std::move(picture);
        copy->transparency = Transparency::PREPASS;
        copy->two_sided = true;
    }
    // `last` points at the link to fill next, so the glow comes first and the neon behind it.
    // Without a glow the neon hangs directly on the copy.
    MaterialPtr* last = &copy->next_pass;
    for (const MaterialPtr& pass : {glow, neon.is_null() ? nullptr : neon_pass(*own, neon)}) {
        if (pass) {
            prepare_shader(*pass, true);
            *last = pass;
            last = &pass->next_pass;
        }
    }
    return copy;
}

// Kept for good like the models themselves, and made anew after a pack came, which may have brought what was missing.
class Shared {
public:
    // The reference holds until a later call empties the map; new entries don't move old ones.
    const MaterialPtr& get(const MaterialPtr& own, const Piece& piece, size_t index, bool lite) {
        if (int mounts = resources().mounts(); std::exchange(_mounts, mounts) != mounts) {
            _made.clear();
        }
        auto [place, is_new] = _made.try_emplace({own, piece.part, index, piece.level, piece.worn_effect, lite});
        // Null is kept as a result too, so a piece without decoration isn't looked up in the
        // tables again.
        if (is_new) {
            place->second = decorated(own, piece, index, lite);
        }
        return place->second;
    }

private:
    using Key = std::tuple<MaterialPtr, std::string, size_t, int, int64_t, bool>;

    // The key holds the material itself, so its address can't pass to another one while the entry
    // exists. Whatever changes the result of decorated has to be part of the key.
    std::map<Key, MaterialPtr> _made;
    int _mounts = 0;
};

// Never freed: the graphics card may be gone by then.
Shared& shared() {
    static auto& all = *new Shared;
    return all;
}

int apply_to(MeshNode& mesh, const Look& look, bool lite) {
    constexpr double PULSE = 2;
    int changed = 0;
    Piece piece = piece_of(mesh, look);
    for (size_t i = 0; i < mesh.mesh()->surfaces().size(); ++i) {
        MaterialPtr own = mesh.shown_material(i);
        // Passes are built on the piece's picture, so surfaces without one, or with a shader of
        // another family, stay as they are.
        if (!own || own->family != "standard" || !own->base_texture) {
            continue;
        }
        // Two indices are at work: the tables go by the number in the material's name, the mesh by
        // the surface's place. A material "blade_3" on surface 0 is looked up at 3 and replaced at
        // 0.
        if (const MaterialPtr& shining = shared().get(own, piece, material_index(own->name, i), lite)) {
            mesh.set_surface_material(i, shining);
            ++changed;
        }
    }
    if (changed > 0) {
        // Set once for the mesh and not in the material, which other meshes share.
        mesh.set_numbers({float(random_real(0, PULSE)), 0, 0});
    }
    return changed;
}

}  // namespace

int PieceFx::apply(Node3D& model, const Look& look, bool lite) {
    int changed = 0;
    for (MeshNode* mesh : model.all<MeshNode>()) {
        if (mesh->mesh() && !as_text(mesh->tag("part")).empty()) {
            changed += apply_to(*mesh, look, lite);
        }
    }
    return changed;
}

std::string PieceFx::path(std::string_view name) {
    constexpr std::array<std::string_view, 6> ENDINGS{"dds", "tga", "bmp", "png", "jpg", "psd"};
    std::string key = lower_case(name);
    // Only known picture endings are cut off: "Flow.TGA" becomes "data/fx/efftex/flow.webp", while
    // a dot elsewhere in a name stays.
    if (std::ranges::find(ENDINGS, file_extension(key)) != ENDINGS.end()) {
        key.resize(key.find_last_of('.'));
    }
    return "data/fx/efftex/" + key + ".webp";
}

// Null for an empty name or a file that isn't there. Callers count on this and leave the feature
// out, so no placeholder may be returned here.
TexturePtr PieceFx::tex(std::string_view name, const TextureOptions& options) {
    std::string file = name.empty() ? "" : path(name);
    return !file.empty() && resources().exists(file) ? load_texture(file, options) : nullptr;
}

}  // namespace velkor
