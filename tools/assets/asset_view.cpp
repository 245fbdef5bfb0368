// Pictures of a model from all sides, and of its clips over time, on one sheet:
//
//     asset_view FILE.glb -o OUT.png                        all around, and each clip in a row of its own
//     asset_view FILE.glb --clip walk --frames 12 -o OUT.png
//     asset_view HOST.glb --part HAT.glb BODY.glb --clip WALK.glb -o OUT.png
//
// Parts are put on the host's bones by their names. A clip is a name, or another file whose first clip is played.
#include "engine/files/folder.h"
#include "engine/os/window.h"
#include "engine/scene/animation_player.h"
#include "engine/scene/camera_node.h"
#include "engine/scene/light_node.h"
#include "engine/scene/mesh_node.h"
#include "engine/scene/model.h"
#include "engine/scene/skeleton.h"
#include "engine/tree/tree.h"
#include "show_models.h"

#include <cstdio>
#include <filesystem>

using namespace engine;

namespace {

// Draws a model into square pictures and joins them into one PNG. The command line becomes a
// Wishes, which main hands to show once the headless window and the graphics are up. There the
// figure is loaded, dressed and measured. The Sheet sets its camera by that box, so whatever
// should be in view has to be in the box before the Sheet is made. The turns are drawn first,
// before any clip is played; then the clips are moved on by hand from picture to picture.
constexpr const char* HELP =
    "asset_view FILE.glb -o OUT.png\n"
    "  --clip NAME...     only these clips, from the front and from the side; or files with a clip\n"
    "  --part FILE...     worn by the model, on bones of the same names\n"
    "  --turns 8          how many sides; 0 for none\n"
    "  --frames 6         how many moments of a clip\n"
    "  --sides 35 90      from where clips are seen, in degrees: 0 is the front, 90 the left\n"
    "  --tile 300         pixels of each picture\n"
    "  --zoom 1           nearer; with --at HEIGHT for the middle of the picture\n"
    "  --above 12         how many degrees the camera looks down\n"
    "  --flat, --lit      colours as they are, or in the light of the sun; else figures are flat and things are lit\n"
    "  --bare             without the host's own meshes\n"
    "  --person           with a grey figure beside it, as tall as a character\n"
    "  --no-ground\n";

// A negative `at` means that no height was given, and the Sheet then aims at the middle of the
// box; 0 is a real height.
struct Wishes {
    std::string file, output;
    std::vector<std::string> clips, parts;
    std::vector<float> sides;
    int turns = 8, frames = 6, tile = 300;
    float zoom = 1, at = -1, above = 12;
    bool flat = false, lit = false, bare = false, person = false, ground = true;
};

// None when something was not understood.
std::optional<Wishes> read_wishes(int count, char** words) {
    Wishes wishes;
    // The list that plain words belong to. It stays in force through other options, so in `--clip
    // walk --frames 12 run` both walk and run are clips; the model's file therefore has to come
    // before the first list.
    std::string list;
    for (int i = 1; i < count; ++i) {
        std::string word = words[i];
        // Takes the next word whatever it looks like, so `--above -10` gives -10 and not an
        // unknown option. Without a next word, or with one that is no number, the value is 0.
        auto number = [&] { return i + 1 < count ? float(std::atof(words[++i])) : 0; };
        if (word == "--clip" || word == "--part" || word == "--sides") {
            list = word;
        } else if (word == "-o") {
            wishes.output = i + 1 < count ? words[++i] : "";
        } else if (word == "--turns") {
            wishes.turns = int(number());
        } else if (word == "--frames") {
            wishes.frames = std::max(1, int(number()));
        } else if (word == "--tile") {
            wishes.tile = std::clamp(int(number()), 50, 1600);
        } else if (word == "--zoom") {
            wishes.zoom = std::max(0.01f, number());
        } else if (word == "--at") {
            wishes.at = number();
        } else if (word == "--above") {
            wishes.above = number();
        } else if (word == "--flat") {
            wishes.flat = true;
        } else if (word == "--lit") {
            wishes.lit = true;
        } else if (word == "--bare") {
            wishes.bare = true;
        } else if (word == "--person") {
            wishes.person = true;
        } else if (word == "--no-ground") {
            wishes.ground = false;
        } else if (word.starts_with("-")) {
            return {};
        } else if (list == "--clip") {
            wishes.clips.push_back(word);
        } else if (list == "--sides") {
            wishes.sides.push_back(float(std::atof(word.c_str())));
        } else if (list == "--part") {
            wishes.parts.push_back(word);
        } else {
            wishes.file = word;
        }
    }
    return wishes.file.empty() || wishes.output.empty() ? std::nullopt : std::optional(wishes);
}

ModelPtr open_model(const std::string& path) { return std::make_shared<Model>(read_model(path)); }

// ---- the world

MaterialPtr ground_material(float cell) {
    Image squares(64, 64);
    for (int y = 0; y < 64; ++y) {
        for (int x = 0; x < 64; ++x) {
            bool line = x == 0 || y == 0 || x == 63 || y == 63;
            squares.set(x, y, line ? "#9fb0a4"_color : "#b9c7b8"_color);
        }
    }
    auto material = std::make_shared<Material>();
    material->base_texture = make_texture(std::move(squares), TextureOptions::surface());
    material->lit = false;
    material->name = std::to_string(int(cell));
    return material;
}

void add_ground(Node3D& world, float cell) {
    float half = cell * 40;
    MeshArrays plane = plane_shape({half * 2, half * 2});
    // Texture coordinates come from the position, so one copy of the picture covers one cell and
    // its border falls on multiples of the cell: with a cell of 10, x = 20 gives u = 2.
    for (size_t i = 0; i < plane.uv.size(); ++i) {
        plane.uv[i] = Vec2{plane.positions[i].x, plane.positions[i].z} / cell;
    }
    world.add<MeshNode>(make_mesh(plane, ground_material(cell)));
}

void add_light(Node3D& world) {
    Environment& environment = Stage::main().view.environment;
    environment.background = Background::COLOR;
    environment.background_color = "#cfdcdf"_color;
    environment.ambient_color = "#c9cfe0"_color;
    environment.ambient_energy = 0.62f;
    world.add<LightNode>("#fff0d6"_color, 0.75f).set_placement(Placement::turned(Vec3{radians(-48), radians(-32), 0}));
}

// Both capsules hang on one node, so that the Sheet can move them together. The lower one goes
// from 0 to 12.5, the upper one up to 15.3 + 5.4 / 2 = 18, the height that show reserves in the
// box; change both together.
Node3D& add_person(Node3D& world) {
    Node3D& person = world.add<Node3D>();
    auto grey = std::make_shared<Material>();
    grey->base_color = "#8d949c"_color;
    grey->lit = false;
    auto add = [&](float radius, float height, float middle) {
        person.add<MeshNode>(make_mesh(capsule_shape(radius, height, 16, 6), grey)).set_position({0, middle, 0});
    };
    add(2.4f, 12.5f, 6.25f);
    add(2.6f, 5.4f, 15.3f);
    return person;
}

// ---- the model

// Bones that only the part has hang below the bone that they know from the host.
void lend_bones(Skeleton& host, const Skeleton& part) {
    for (int i = 0; i < part.bone_count(); ++i) {
        const Bone& bone = part.bone(i);
        if (host.find_bone(bone.name) < 0) {
            // The parent is looked for in the host, which by now also has the bones lent in
            // earlier rounds. A chain of new bones thus stays a chain, as long as the part lists
            // parents before children; a parent that is not found gives -1, as for a root.
            int parent = bone.parent < 0 ? -1 : host.find_bone(part.bone(bone.parent).name);
            host.add_bone(bone.name, parent, bone.rest);
        }
    }
}

void put_on(Node3D& figure, const std::string& path) {
    // Looked up before the part joins the figure, or the search could find the part's skeleton in
    // a host without one.
    auto* host = figure.first<Skeleton>();
    Node3D& part = figure.add(open_model(path)->instantiate());
    auto* skeleton = part.first<Skeleton>();
    if (!host || !skeleton) {
        std::fprintf(stderr, "%s has no bones in common with the model\n", path.c_str());
        std::exit(1);
    }
    // First the bones, then the meshes: a mesh that follows the host's skeleton needs its bones
    // there. The meshes must also have left the part before it is freed.
    lend_bones(*host, *skeleton);
    for (MeshNode* mesh : part.all<MeshNode>()) {
        mesh->move_under(*host);
        mesh->set_skeleton(host);
    }
    part.free();
}

struct Figure {
    Node3D* node = nullptr;
    AnimationPlayer* player = nullptr;
    std::vector<std::string> clips;
    Box box;
};

void load_clips(Figure& figure, const std::vector<std::string>& wanted) {
    figure.player = figure.node->first<AnimationPlayer>();
    if (!figure.player) {
        figure.player = &figure.node->add<AnimationPlayer>();
    }
    // Time moves by the calls of advance in add_clip instead, so the pictures fall on exact
    // moments.
    figure.player->set_self_running(false);
    auto others = std::make_shared<ClipLibrary>();
    for (const std::string& name : wanted) {
        // A name is not checked here but when add_clip plays it. A file gives its first clip to
        // the library "other", so its walk is played as other/walk, apart from the model's own
        // walk. A file without clips adds no row.
        if (!name.ends_with(".glb")) {
            figure.clips.push_back(name);
        } else if (ClipPtr clip = open_model(name)->first_clip()) {
            others->add(clip->name, clip);
            figure.clips.push_back("other/" + clip->name);
        }
    }
    figure.player->set_library(others, "other");
    if (wanted.empty()) {
        figure.clips = figure.player->clips();
    }
}

// Changes the materials themselves, so whatever shares one changes with it. Has to run after
// put_on, which brings the parts' meshes under the figure's node.
void show_without_light(Node& figure) {
    for (MeshNode* mesh : figure.all<MeshNode>()) {
        for (size_t i = 0; mesh->mesh() && i < mesh->mesh()->surfaces().size(); ++i) {
            if (const MaterialPtr& material = mesh->mesh()->surface(i).material) {
                material->lit = false;
            }
        }
    }
}

Figure add_figure(Node3D& world, const Wishes& wishes) {
    Figure figure;
    figure.node = &world.add(open_model(wishes.file)->instantiate());
    // Hidden before the parts are put on, so `--bare` leaves those visible. The box and the count
    // of triangles below pass over hidden meshes.
    if (wishes.bare) {
        for (MeshNode* mesh : figure.node->all<MeshNode>()) {
            mesh->hide();
        }
    }
    for (const std::string& part : wishes.parts) {
        put_on(*figure.node, part);
    }
    load_clips(figure, wishes.clips);
    size_t triangles = 0;
    for (MeshNode* mesh : figure.node->all<MeshNode>()) {
        if (mesh->visible() && mesh->mesh()) {
            figure.box.add(mesh->box());
            for (const Surface& surface : mesh->mesh()->surfaces()) {
                triangles += surface.triangles().size() / 3 * std::max<size_t>(1, mesh->copies().size());
            }
        }
    }
    auto* skeleton = figure.node->first<Skeleton>();
    // Bones make a model a figure, which is drawn flat unless `--lit` is given; `--flat` wins over
    // `--lit`.
    if (wishes.flat || (skeleton && !wishes.lit)) {
        show_without_light(*figure.node);
    }
    Vec3 size = figure.box.size();
    std::printf("%.1f wide, %.1f high, %.1f deep, from y = %.2f; %zu triangles, %d bones\n", double(size.x),
                double(size.y), double(size.z), double(figure.box.low.y), triangles,
                skeleton ? skeleton->bone_count() : 0);
    return figure;
}

// ---- pictures

class Sheet {
public:
    Sheet(Node3D& world, const Wishes& wishes, const Box& box)
        : _camera(world.add<CameraNode>()), _wishes(wishes), _middle(box.centre()) {
        Vec3 size = box.size();
        float across = length(Vec2{size.x, size.z}) / 2;
        _camera.angle = radians(28);
        // Far enough for the height and for the width, whichever needs more. The height is
        // reckoned at the near side of the box, hence the added `across`. A box 6 wide, 8 deep and
        // 20 high has across = 5: upright is 10 / 0.249 + 5 = 45.1, the width needs 5 / 0.242 =
        // 20.7, so the distance is 45.1 * 1.06 = 47.8, or 23.9 with a zoom of 2.
        float upright = size.y / 2 / std::tan(_camera.angle / 2) + across;
        _distance = std::max(upright, across / std::sin(_camera.angle / 2)) * 1.06f / wishes.zoom;
        _camera.near = _distance * 0.05f;
        _camera.far = _distance * 20;
        if (wishes.at >= 0) {
            _middle.y = wishes.at;
        }
        _camera.make_current();
    }

    // Always on the right in the picture, so far from the middle.
    void set_companion(Node3D& person, float away) {
        _person = &person;
        _away = away;
    }

    // Has to be called before the first add, which puts its picture into the last row.
    void begin_row() { _rows.emplace_back(); }

    // `side` in degrees: 0 sees the face, 90 the figure's left.
    void add(float side) {
        Vec3 way = Placement::turned(Vec3{radians(-_wishes.above), radians(side), 0}).direction({0, 0, 1});
        _camera.look(_middle + way * _distance, _middle);
        if (_person) {
            // Comes after look, since the camera's right depends on where it now stands.
            _person->set_position(Vec3{_middle.x, 0, _middle.z} + _camera.right() * _away);
        }
        auto tile = float(_wishes.tile);
        _rows.back().push_back(draw_stage({tile, tile}));
    }

    bool save() const {
        size_t columns = 0;
        for (const auto& row : _rows) {
            columns = std::max(columns, row.size());
        }
        int tile = _wishes.tile;
        Image sheet(tile * int(columns), tile * int(_rows.size()));
        for (size_t row = 0; row < _rows.size(); ++row) {
            for (size_t column = 0; column < _rows[row].size(); ++column) {
                const Image& picture = _rows[row][column];
                for (int y = 0; y < picture.height; ++y) {
                    std::copy_n(picture.at(0, y), picture.width * 4, sheet.at(int(column) * tile, int(row) * tile + y));
                }
            }
        }
        // A bare name such as OUT.png has no parent folder until it is made absolute.
        std::filesystem::path file = std::filesystem::absolute(_wishes.output);
        return Folder(file.parent_path()).write(file.filename().string(), encode_png(sheet));
    }

private:
    CameraNode& _camera;
    const Wishes& _wishes;
    Vec3 _middle;
    float _distance = 0;
    Node3D* _person = nullptr;
    float _away = 0;
    std::vector<std::vector<Image>> _rows;
};

void add_turns(Sheet& sheet, int turns) {
    constexpr int ROW = 6;
    // Rounds up twice, to spread the pictures over rows of at most six: 8 turns give two rows of 4
    // instead of 6 and 2, and 13 give 5, 5 and 3. For 0 turns `each` is 0, but the loop does not
    // run, so nothing is divided by it.
    int rows = (turns + ROW - 1) / ROW, each = rows > 0 ? (turns + rows - 1) / rows : 0;
    for (int i = 0; i < turns; ++i) {
        if (i % each == 0) {
            sheet.begin_row();
        }
        sheet.add(360 * float(i) / float(turns));
    }
}

bool add_clip(Sheet& sheet, Figure& figure, const std::string& name, float side, int frames) {
    // Tried before begin_row, so an unknown name leaves no empty row.
    if (!figure.player->play(name, 0)) {
        std::fprintf(stderr, "there is no clip \"%s\"\n", name.c_str());
        return false;
    }
    ClipPtr clip = figure.player->current_clip();
    std::printf("a row: %s, %.2f s%s\n", name.c_str(), clip->length, clip->loops ? ", loops" : "");
    sheet.begin_row();
    // The end of a loop is its beginning.
    double step = clip->length / std::max(1, clip->loops ? frames : frames - 1);
    for (int i = 0; i < frames; ++i) {
        // With 6 frames, a clip of 1.2 s moves by 0.2 s if it loops, ending at 1.0, and by 0.24 s
        // if not, ending at 1.2. The first advance, by 0, is for the opening pose.
        figure.player->advance(i == 0 ? 0 : step);
        sheet.add(side);
    }
    return true;
}

bool show(const Wishes& wishes) {
    Node3D& world = Tree::main().root().add<Node3D>();
    Stage::main().view.samples = 4;
    Stage::main().resize({float(wishes.tile), float(wishes.tile)});
    add_light(world);
    Figure figure = add_figure(world, wishes);
    float size = length(figure.box.size());
    float cell = size < 15 ? 1.f : size < 60 ? 2.f : size < 300 ? 10.f : 100.f;
    if (wishes.ground) {
        add_ground(world, cell);
        std::printf("squares of %.0f\n", double(cell));
    }
    // Reckoned from the model alone, before the box is widened for the person. A model 6 wide and
    // 8 deep gives 5 + 3 = 8; the 3 leaves room for the person's radius of 2.6.
    Vec3 half = figure.box.size() / 2;
    float beside = length(Vec2{half.x, half.z}) + 3;
    if (wishes.person) {
        Vec3 middle = figure.box.centre();
        figure.box.add(Box{{middle.x - beside, 0, middle.z}, {middle.x + beside, 18, middle.z}});
    }
    Sheet sheet(world, wishes, figure.box);
    if (wishes.person) {
        sheet.set_companion(add_person(world), beside);
    }
    add_turns(sheet, wishes.turns);
    bool all = true;
    std::vector<float> sides = wishes.sides;
    if (sides.empty()) {
        sides = wishes.clips.empty() ? std::vector<float>{35} : std::vector<float>{35, 90};
    }
    for (const std::string& clip : figure.clips) {
        for (float side : sides) {
            // `&=` calls add_clip even after a failure, so one wrong name does not cost the other
            // rows. The sheet is still saved, and main returns 1.
            all &= add_clip(sheet, figure, clip, side, wishes.frames);
        }
    }
    return sheet.save() && all;
}

}  // namespace

int main(int count, char** words) {
    std::optional<Wishes> wishes = read_wishes(count, words);
    if (!wishes) {
        std::fputs(HELP, stderr);
        return 2;
    }
    auto tile = float(wishes->tile);
    auto window = Window::open({.title = "asset_view", .size = {tile, tile}, .headless = true});
    if (!window) {
        return 1;
    }
    start_graphics();
    bool done = show(*wishes);
    Tree::main().clear();
    return done ? 0 : 1;
}
