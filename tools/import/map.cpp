#include "import/map.h"

#include "import/map_groups.h"
#include "models/map_tags.h"

#include <regex>

namespace packaging {
namespace {

using namespace velkor;

constexpr float CELL = 400;
constexpr float SPLIT = 600;
constexpr size_t INST_MIN = 10;
constexpr float MM_CELL = 1200;
constexpr float PROP_RANGE = 520;
constexpr float MERGED_RANGE = PROP_RANGE * 1.6f;
constexpr size_t DENSE = 3000;  // indices

// A mesh as it stands in the map.
struct Piece {
    int mesh;
    Placement at;
    Box box;

    float size() const { return length(box.size()); }
};

int cell(float at, float size) { return int(std::floor(at / size)); }

bool is_plant(const std::string& material) {
    static const std::regex plants("(weed|grass|bush|flower|fern|straw|reed|plant_(?!pine|tree|stump))",
                                   std::regex::icase);
    return std::regex_search(material, plants);
}

bool has_feature(const ModelMaterial& material, std::string_view feature) {
    return std::ranges::find(material.features, feature) != material.features.end();
}

// ---- materials

ModelMaterial convert(const ModelMaterial& from) {
    const MaterialData& look = from.look;
    if (look.family != "standard") {
        return from;
    }
    ModelMaterial to;
    to.look.name = look.name;
    to.look.family = MAP_FAMILY;
    to.look.lit = false;
    to.look.transparency = look.transparency == Transparency::OPAQUE ? Transparency::OPAQUE : Transparency::CUT;
    to.look.two_sided = look.two_sided;
    to.look.emission = look.emission;
    to.tags = from.tags;
    to.values.emplace_back("tint", Vec4{look.base_color.r, look.base_color.g, look.base_color.b, look.base_color.a});
    for (const auto& [name, texture] : from.textures) {
        if (name == "base_texture") {
            to.features.emplace_back(TEXTURED);
            to.textures.emplace_back("tex", texture);
        } else if (name == "emission_texture") {
            to.textures.emplace_back(name, texture);
        } else if (name == "occlusion_texture" && look.occlusion_on_uv2) {
            to.features.emplace_back(LIGHTMAP);
            to.values.emplace_back("lm_level", Vec4{LM_LEVEL, 0, 0, 0});
            auto options = TextureOptions::surface(Filter::SMOOTH, Wrap::CLAMP);
            to.textures.emplace_back("lm", ModelTexture{texture.picture, options});
        }
    }
    return to;
}

// ---- the whole map

class MapImport {
public:
    explicit MapImport(const ModelParts& source) : _source(source) {}

    ModelParts run() {
        _map.pictures = _source.pictures;
        _map.add(ModelNode{.name = "MapOpt"});
        collect();
        for (const Piece& piece : _pieces) {
            if (_uses[piece.mesh] >= INST_MIN && piece.size() < CELL) {
                Vec3 middle = piece.box.centre();
                _props[{piece.mesh, cell(middle.x, MM_CELL), cell(middle.z, MM_CELL)}].push_back(piece.at);
            } else {
                join(piece);
            }
        }
        add_merged();
        add_houses();
        add_props();
        return std::move(_map);
    }

private:
    void collect() {
        std::vector<Placement> places;
        for (const ModelNode& node : _source.nodes) {
            places.push_back(node.parent < 0 ? node.placement : places[size_t(node.parent)] * node.placement);
            if (node.mesh < 0) {
                continue;
            }
            if (node.tags.contains(HOUSE_TAG)) {
                _houses.push_back(node);
                _houses.back().placement = places.back();
            } else if (node.copies.empty()) {
                add_piece(node.mesh, places.back());
            }
            for (const Placement& copy : node.copies) {
                add_piece(node.mesh, places.back() * copy);
            }
        }
    }

    void add_piece(int mesh, const Placement& at) {
        const Box& box = _source.meshes[size_t(mesh)].mesh->box();
        if (!box.empty()) {
            _pieces.push_back({mesh, at, box.placed(at)});
            ++_uses[mesh];
        }
    }

    // The number of what a material of the source becomes; -1 is that of surfaces without one.
    int converted(int material) {
        auto [known, is_new] = _materials.try_emplace(material, 0);
        if (is_new) {
            ModelMaterial to = convert(material < 0 ? ModelMaterial() : _source.materials[size_t(material)]);
            to.next_pass = to.next_pass < 0 ? -1 : converted(to.next_pass);
            known->second = _map.add(std::move(to));
        }
        return known->second;
    }

    // ---- joining

    void join(const Piece& piece) {
        const ModelMesh& mesh = _source.meshes[size_t(piece.mesh)];
        for (size_t i = 0; i < mesh.mesh->surfaces().size(); ++i) {
            MeshArrays surface = placed_surface(mesh.mesh->surface(i), piece.at);
            int material = converted(mesh.materials[i]);
            if (piece.size() > SPLIT * 2 && surface.indices.size() > DENSE) {
                cut_into_tiles(surface, material);
                continue;
            }
            GroupKey key{material};
            if (piece.size() <= CELL * 0.75f) {
                Vec3 middle = piece.box.centre();
                key = {material, GroupKey::SMALL, cell(middle.x, CELL), cell(middle.z, CELL)};
            }
            SurfaceSplitter splitter(surface);
            for (size_t k = 0; k < surface.indices.size(); k += 3) {
                splitter.add_triangle(_groups.at(key), k);
            }
        }
    }

    void cut_into_tiles(const MeshArrays& surface, int material) {
        SurfaceSplitter splitter(surface);
        for (size_t i = 0; i < surface.indices.size(); i += 3) {
            Vec3 middle;
            for (size_t k = i; k < i + 3; ++k) {
                middle += surface.positions[surface.indices[k]] / 3;
            }
            GroupKey key{material, GroupKey::TILE, cell(middle.x, SPLIT), cell(middle.z, SPLIT)};
            splitter.add_triangle(_groups.at(key), i);
        }
    }

    MapTile tile_kind(int material) const {
        const ModelMaterial& from = _map.materials[size_t(material)];
        if (has_feature(from, LIGHTMAP)) {
            return LIGHTMAPPED_TILE;
        }
        return is_plant(from.look.name) ? PLANT_TILE : OTHER_TILE;
    }

    // ---- what comes out

    void add_merged() {
        for (const Group& group : _groups.all()) {
            std::string name = "m" + std::to_string(_merged++);
            MeshPtr mesh = make_mesh(group.arrays);
            mesh->name = name;
            ModelNode node{.name = name, .parent = 0};
            if (group.key.kind == GroupKey::TILE) {
                MapTile kind = tile_kind(group.key.material);
                node.tags[TILE_TAG] = int(kind);
                node.range = kind == LIGHTMAPPED_TILE ? 0 : MERGED_RANGE;
            } else if (group.key.kind == GroupKey::SMALL && length(mesh->box().size()) < CELL * 0.9f) {
                node.range = MERGED_RANGE;
            }
            node.mesh = _map.add(ModelMesh{mesh, {group.key.material}});
            _map.add(std::move(node));
        }
    }

    void add_houses() {
        for (ModelNode& house : _houses) {
            house.parent = 0;
            house.mesh = add_whole_mesh(_source.meshes[size_t(house.mesh)]);
            _map.add(std::move(house));
        }
    }

    void add_props() {
        std::map<int, int> meshes;
        int64_t copies = 0;
        int number = 0;
        for (auto& [key, places] : _props) {
            int from = std::get<0>(key);
            if (!meshes.contains(from)) {
                meshes[from] = add_whole_mesh(_source.meshes[size_t(from)]);
            }
            copies += int64_t(places.size());
            _map.add(ModelNode{.name = "mm" + std::to_string(number++),
                               .parent = 0,
                               .mesh = meshes[from],
                               .copies = std::move(places),
                               .range = PROP_RANGE});
        }
        _map.nodes[0].tags["vk_stats"] =
            Record{{"in_nodes", int64_t(_pieces.size())}, {"merged", _merged}, {"mm", number}, {"mm_inst", copies}};
    }

    int add_whole_mesh(const ModelMesh& from) {
        ModelMesh mesh{std::make_shared<Mesh>(), {}};
        mesh.mesh->name = from.mesh->name;
        for (size_t i = 0; i < from.mesh->surfaces().size(); ++i) {
            mesh.mesh->add(Surface(placed_surface(from.mesh->surface(i), {}), nullptr));
            mesh.materials.push_back(converted(from.materials[i]));
        }
        return _map.add(std::move(mesh));
    }

    const ModelParts& _source;
    ModelParts _map;
    std::vector<Piece> _pieces;
    std::vector<ModelNode> _houses;
    std::map<int, size_t> _uses;    // of each mesh
    std::map<int, int> _materials;  // from those of the source
    Groups _groups;
    std::map<std::tuple<int, int, int>, std::vector<Placement>> _props;  // by mesh and cell
    int _merged = 0;
};

}  // namespace

ModelParts import_map(const ModelParts& source) { return MapImport(source).run(); }

}  // namespace packaging
