#include "world/drop_looks.h"

#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/files/tables.h"
#include "engine/scene/label_node.h"
#include "items/item_db.h"
#include "style/ui_kit.h"

namespace velkor {
namespace {

constexpr float ICON_WIDTH = 4;
// Names stand clear of the icon, also of one that stands on a model.
constexpr float ABOVE_ICON = 6.4f, ABOVE_MODEL = 8.8f;
constexpr Color GOLD = "#ffd24a"_color, BOX_BLUE = "#7fd0ff"_color;

Color grade_color(int grade) {
    constexpr Color BY_GRADE[] = {"#7fd0ff"_color, "#c08cff"_color, "#ffd36a"_color, "#ff9a4a"_color, "#ff6a6a"_color};
    return BY_GRADE[std::clamp(grade, 1, 5) - 1];
}

SpriteNode& add_icon(Node3D& drop, Picture picture) {
    auto& icon = drop.add<SpriteNode>(std::move(picture));
    icon.set_width(ICON_WIDTH);
    icon.set_position({0, 2.6f, 0});
    return icon;
}

// Large enough for a phone.
void add_name(Node3D& drop, const FontPtr& font, std::string name, Color color, float height) {
    auto& label = drop.add<LabelNode>(font, std::move(name));
    label.set_look({.size = 28, .unit = 0.085f, .color = color, .outline = 5, .on_top = true});
    label.set_position({0, height, 0});
}

// ---- the gleam on the ground

TexturePtr soft_spot() {
    constexpr int SIZE = 64;
    constexpr float MIDDLE = (SIZE - 1) / 2.f;
    Image image(SIZE, SIZE);
    for (int y = 0; y < SIZE; ++y) {
        for (int x = 0; x < SIZE; ++x) {
            float out = distance(Vec2{float(x), float(y)}, {MIDDLE, MIDDLE}) / MIDDLE;
            image.set(x, y, Color{1, 1, 1, 0.9f * std::max(0.f, 1 - out)});
        }
    }
    return make_texture(std::move(image), TextureOptions::surface(Filter::MIPMAPS, Wrap::CLAMP));
}

MaterialPtr gleam(const TexturePtr& spot, Color color) {
    auto material = std::make_shared<Material>();
    material->base_texture = spot;
    material->base_color = color;
    material->lit = false;
    material->transparency = Transparency::BLEND;
    material->blending = Blending::ADD;
    return material;
}

// ---- coins

MaterialPtr coin_material() {
    auto material = std::make_shared<Material>();
    material->base_texture = load_texture("ui/coin.webp", TextureOptions::surface(Filter::MIPMAPS, Wrap::CLAMP));
    material->transparency = Transparency::CUT;
    material->alpha_cut = 0.4f;
    material->two_sided = true;
    // Gold that shines by itself, also in the shade; in one plain colour it would look like clay.
    material->emission = {0.85f, 0.78f, 0.6f};
    material->emission_texture = material->base_texture;
    material->roughness = 0.6f;
    material->specular = 0.2f;
    return material;
}

// From flat lists of places, places in the picture, and corners. The scene's z runs the other way.
MeshArrays pile_shape(const Value& lists) {
    const List& places = as_list(at(lists, size_t(0)));
    const List& uv = as_list(at(lists, 1));
    auto number = [](const List& from, size_t place) { return float(as_real(at(from, place))); };
    MeshArrays shape;
    for (const Value& index : as_list(at(lists, 2))) {
        auto i = size_t(as_integer(index));
        shape.positions.push_back({number(places, i * 3), number(places, i * 3 + 1), -number(places, i * 3 + 2)});
        shape.uv.push_back({number(uv, i * 2), number(uv, i * 2 + 1)});
    }
    shape.positions.resize(shape.positions.size() / 3 * 3);
    shape.uv.resize(shape.positions.size());
    shape.compute_normals();
    return shape;
}

std::vector<MeshPtr> read_coin_piles() {
    std::vector<MeshPtr> piles;
    MaterialPtr coin = coin_material();
    for (const Value& lists : tables().list("data/moneygeo.json")) {
        piles.push_back(make_mesh(pile_shape(lists), coin));
    }
    return piles;
}

}  // namespace

DropLooks::DropLooks() : _square(make_mesh(plane_shape({5, 5}))) {
    TexturePtr spot = soft_spot();
    _item_gleam = gleam(spot, {0.4f, 0.85f, 1, 0.8f});
    _money_gleam = gleam(spot, {1, 0.8f, 0.2f, 0.8f});
}

void DropLooks::add_gleam(Node3D& drop, const MaterialPtr& color) const {
    auto& spot = drop.add<MeshNode>(_square);
    spot.set_material(color);
    spot.set_position({0, 0.3f, 0});
}

// ---- money

MeshPtr DropLooks::coin_pile(int64_t amount) {
    constexpr int64_t MANY = 60, VERY_MANY = 200;
    if (!_coin_piles) {
        _coin_piles = read_coin_piles();
    }
    size_t size = size_t(amount > MANY) + size_t(amount > VERY_MANY);
    return size < _coin_piles->size() ? (*_coin_piles)[size] : nullptr;
}

void DropLooks::show_money(Node3D& drop, int64_t amount, const FontPtr& font) {
    if (MeshPtr pile = coin_pile(amount)) {
        auto turn = float(random_real(0, TAU));
        drop.add<MeshNode>(pile).set_placement(Placement::turned(Vec3{0, turn, 0}).at({0, 0.35f, 0}));
    } else {
        add_icon(drop, UiKit::icon("star", GOLD, 64));
        add_gleam(drop, _money_gleam);
    }
    add_name(drop, font, with_commas(amount) + " Gold", GOLD, ABOVE_ICON);
}

// ---- items

void DropLooks::show_item(Node3D& drop, Id item, const FontPtr& font, bool name_only) {
    std::string_view model = name_only ? "" : text(tables().record("data/dropx.json"), item.key());
    const Item& kind = item_db().get_def(item);
    if (kind.grade > 0) {
        add_name(drop, font, kind.name, grade_color(kind.grade), model.empty() ? ABOVE_ICON : ABOVE_MODEL);
    }
    if (name_only) {
        return;
    }
    Picture picture = item_db().icon(item);
    SpriteNode& icon = add_icon(drop, picture ? picture : UiKit::icon("box", BOX_BLUE, 64));
    add_gleam(drop, _item_gleam);
    if (!model.empty()) {
        drop.life.start(add_model(&drop, &icon, "data/dropx/" + std::string(model) + ".glb"));
    }
}

Task<> DropLooks::add_model(Ref<Node3D> drop, Ref<SpriteNode> icon, std::string path) {
    while (_shelf.ask(path) == ModelShelf::LOADING) {
        co_await next_frame();
    }
    if (ModelPtr model = _shelf.get(path)) {
        drop->add(model->instantiate());
        icon->set_width(ICON_WIDTH * 0.6f);
        icon->set_position({0, 6, 0});
    }
}

}  // namespace velkor
