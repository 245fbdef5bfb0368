// Pictures of a map at all four graphics tiers, as the game shows it:
//
//     map_view MAP.glb -o FOLDER                                  from the usual camera, looking at the origin
//     map_view MAP.glb -o FOLDER --at 620 0 -110 --turn 90        looking at this place, from the east
//     map_view MAP.glb -o FOLDER --with data/crow/mob_puff.glb    somebody stands there
//
// Source models are imported first.
#include "engine/base/text.h"
#include "engine/files/folder.h"
#include "engine/os/window.h"
#include "engine/scene/model.h"
#include "engine/tree/tree.h"
#include "import/figures.h"
#include "import/map.h"
#include "models/gfx.h"
#include "show_models.h"

#include <cstdio>

using namespace velkor;

namespace {

constexpr const char* HELP =
    "map_view MAP.glb -o FOLDER\n"
    "  --at X Y Z          the place in the middle, in the scene\n"
    "  --turn 0            degrees: 0 looks north, from the south\n"
    "  --above 25          degrees: how much the camera looks down\n"
    "  --away 95           how far it stands away\n"
    "  --tier 2            only at this tier\n"
    "  --sky #9cc4de --fog #f0dcb8\n"
    "  --with FILE...      stand there, side by side\n";

constexpr Vec2 SIZE{1600, 720};

struct Wishes {
    std::string file, output;
    std::vector<std::string> others;
    Vec3 at;
    float turn = 0, above = 25, away = 95;
    int first_tier = 0, last_tier = Gfx::TIERS - 1;
    Color sky = "#9cc4de"_color, fog = "#f0dcb8"_color;
};

std::optional<Wishes> read_wishes(int count, char** words) {
    Wishes wishes;
    bool others = false;
    for (int i = 1; i < count; ++i) {
        std::string word = words[i];
        auto next = [&] { return std::string(i + 1 < count ? words[++i] : ""); };
        auto number = [&] { return float(real_number(next())); };
        if (word == "-o") {
            wishes.output = next();
        } else if (word == "--at") {
            wishes.at.x = number();
            wishes.at.y = number();
            wishes.at.z = number();
        } else if (word == "--turn") {
            wishes.turn = number();
        } else if (word == "--above") {
            wishes.above = number();
        } else if (word == "--away") {
            wishes.away = number();
        } else if (word == "--tier") {
            wishes.first_tier = wishes.last_tier = std::clamp(int(number()), 0, Gfx::TIERS - 1);
        } else if (word == "--sky") {
            wishes.sky = color_of(next());
        } else if (word == "--fog") {
            wishes.fog = color_of(next());
        } else if (word == "--with") {
            others = true;
        } else if (word.starts_with("-")) {
            return {};
        } else if (others) {
            wishes.others.push_back(word);
        } else {
            wishes.file = word;
        }
    }
    return wishes.file.empty() || wishes.output.empty() ? std::nullopt : std::optional(wishes);
}

Node3D& add_map(Node3D& world, const std::string& path) {
    ModelParts parts = read_model(path);
    if (!parts.nodes[0].tags.contains("vk_stats")) {
        parts = packaging::import_map(parts);
    }
    std::printf("%s\n", write_json(parts.nodes[0].tags.at("vk_stats")).c_str());
    return world.add(Model(std::move(parts)).instantiate());
}

std::vector<Node3D*> add_others(Node3D& world, const Wishes& wishes) {
    std::vector<Node3D*> others;
    for (const std::string& path : wishes.others) {
        ModelParts parts = read_model(path);
        packaging::import_actor(parts);  // changes nothing in what was imported
        Node3D& other = world.add(Model(std::move(parts)).instantiate());
        float beside = (float(others.size()) - float(wishes.others.size() - 1) / 2) * 20;
        other.set_position(wishes.at + Vec3{beside, 0, 0});
        others.push_back(&other);
    }
    return others;
}

bool show(const Wishes& wishes) {
    Node3D& world = Tree::main().root().add<Node3D>();
    View& view = Stage::main().view;
    Stage::main().resize(SIZE);
    CameraNode& camera = world.add<CameraNode>();
    Vec3 way = Placement::turned(Vec3{radians(-wishes.above), radians(wishes.turn), 0}).direction({0, 0, 1});
    camera.look(wishes.at + Vec3{0, 12, 0} + way * wishes.away, wishes.at + Vec3{0, 12, 0});

    auto channels = [](Color c) { return List{c.r, c.g, c.b}; };
    Record map_record{{"sky", channels(wishes.sky)}, {"fog", channels(wishes.fog)}};
    MapState map = Gfx::upgrade_map(add_map(world, wishes.file), 0);
    std::vector<Node3D*> others = add_others(world, wishes);
    for (int tier = wishes.first_tier; tier <= wishes.last_tier; ++tier) {
        Gfx::apply_viewport(view, tier);
        Gfx::apply_env(view.environment, camera, map_record, tier);
        Gfx::apply_ranges(map, tier);
        Gfx::apply_shaders(map, tier);
        Gfx::sun(world, tier == 3);
        for (Node3D* other : others) {
            Gfx::lit_model(*other, tier == 3);
            Gfx::blob(*other, 5, tier == 3);
        }
        if (!Folder(wishes.output).write(format("tier%d.png", tier), encode_png(draw_stage(SIZE)))) {
            return false;
        }
        std::printf("tier %d: %d draw calls, %d triangles\n", tier, view.statistics().draw_calls,
                    view.statistics().primitives);
    }
    return true;
}

}  // namespace

int main(int count, char** words) {
    std::optional<Wishes> wishes = read_wishes(count, words);
    if (!wishes) {
        std::fputs(HELP, stderr);
        return 2;
    }
    auto window = Window::open({.title = "map_view", .size = SIZE, .headless = true});
    if (!window) {
        return 1;
    }
    start_graphics();
    bool done = show(*wishes);
    Tree::main().clear();
    return done ? 0 : 1;
}
