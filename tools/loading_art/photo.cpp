#include "loading_art/photo.h"

#include "assets/kit/workshop.h"
#include "engine/base/workers.h"
#include "engine/files/folder.h"
#include "engine/render/graphics.h"
#include "engine/scene/animation_player.h"
#include "engine/scene/glb_reader.h"
#include "engine/scene/model.h"
#include "engine/scene/stage.h"
#include "engine/tree/tree.h"
#include "models/gfx.h"

namespace loading_art {
namespace {

constexpr int BEST = velkor::Gfx::TIERS - 1;

}  // namespace

Photo::Photo(std::string assets, const Spot& spot)
    : _assets(std::move(assets)), _world(Tree::main().root().add<Node3D>()), _camera(_world.add<CameraNode>()) {
    using velkor::Gfx;
    View& view = Stage::main().view;
    Stage::main().resize(SIZE);
    _camera.look(spot.from, spot.to);
    _camera.angle = radians(spot.angle);
    Gfx::apply_viewport(view, BEST);
    set_texture_limits({.memory = size_t(512) << 20});
    Gfx::apply_env(view.environment, _camera, Record{{"fog", List{spot.haze.r, spot.haze.g, spot.haze.b}}}, BEST);
    view.environment.background = Background::TRANSPARENT;
    velkor::MapState map = Gfx::upgrade_map(add_model("data/maps/" + std::string(spot.map) + "/map.glb"), BEST);
    Gfx::apply_ranges(map, BEST);
    Gfx::apply_shaders(map, BEST);
    Gfx::sun(_world, true);
}

Photo::~Photo() { Tree::main().clear(); }

Node3D& Photo::add_model(std::string_view file) {
    std::optional<ModelParts> parts = read_glb(Folder(_assets).read(file).value_or(""));
    if (!parts) {
        assets::fail("there is no " + _assets + "/" + std::string(file));
    }
    return _world.add(Model(std::move(*parts)).instantiate());
}

void Photo::add(const Guest& guest) {
    Node3D& model = add_model("data/crow/" + std::string(guest.name) + ".glb");
    model.set_placement(Placement::turned(Vec3{0, radians(guest.turn), 0}).at(guest.at));
    velkor::Gfx::lit_model(model, true);
    velkor::Gfx::blob(model, guest.width, true);
    if (auto* player = model.first<AnimationPlayer>()) {
        player->set_self_running(false);
        player->play(guest.clip, 0);
        player->advance(guest.moment);
    }
}

Image Photo::take() {
    View& view = Stage::main().view;
    settle_scenes();
    do {
        finish_background_work();
        prepare_graphics();
    } while (texture_memory().waiting > 0);
    Stage::main().aim();
    view.picture(SIZE);
    return view.capture();
}

Vec2 Photo::place(Vec3 at) const { return _camera.project(at); }

}  // namespace loading_art
