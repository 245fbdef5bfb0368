#include "assets/people/parts.h"

#include "assets/kit/light.h"
#include "assets/kit/source_model.h"
#include "assets/people/colors.h"
#include "assets/people/face.h"
#include "assets/people/hair.h"
#include "assets/people/limbs.h"
#include "assets/people/moves.h"
#include "assets/people/outfits.h"
#include "assets/people/skeletons.h"

namespace assets {
namespace {

using Coloring = std::pair<std::string, Dyes>;  // and what stands before the piece in its name

void save_part(const Folder& folder, const std::string& name, const Rig& rig, const Shape& shape, Color tint = {}) {
    SourceModel model(name);
    model.set_rig(rig);
    model.parts.materials[SourceModel::PAINTED].look.base_color = tint;
    model.skin(name, shape);
    model.save(folder / "data/pc/parts" / (name + ".glb"));
}

void finish(Shape& shape, const Shape& around) {
    shade(shape);
    light(shape, {.reach = 4}, around);
}

void save_outfit(const Folder& folder, const Body& body, Outfit outfit, const std::vector<Coloring>& colorings) {
    std::pair<std::string, Shape*> pieces[] = {
        {"body", &outfit.body}, {"leg", &outfit.leg}, {"hand", &outfit.hand}, {"foot", &outfit.foot}};
    for (auto& [name, piece] : pieces) {
        if (piece->faces.empty()) {
            continue;
        }
        // Sleeves are not part of the shadow: a hand would lie in the dark.
        finish(*piece, name == "hand" ? Shape() : body.shadow);
        for (const auto& [before, dyes] : colorings) {
            Shape dyed = *piece;
            give_colors(dyed, dyes);
            save_part(folder, body.letter + "_" + before + "_" + name, body.bones, dyed);
        }
    }
}

std::string two_digits(int number) { return (number < 10 ? "0" : "") + std::to_string(number); }

Rig face_rig(const Body& body) {
    Rig rig = body.bones;
    add_eyes(rig);
    return rig;
}

const Color HAIR = "#6a4733"_color;

}  // namespace

void make_host(const Folder& folder, const Body& body) {
    SourceModel model("host_" + body.letter);
    Rig rig = host_rig(body);
    // Faces count the eyes after all bones of the body; here they stand still.
    Shape head = face(body, 0);
    for (Point& point : head.points) {
        for (uint8_t& bind : point.weights.binds) {
            bind = bind < body.bones.joints.size() ? bind : uint8_t(rig.at("Bip01_Head"));
        }
    }
    model.set_rig(rig);
    model.skin("head", head);
    model.save(folder / "data/pc" / ("host_" + body.letter + ".glb"));
}

void make_faces(const Folder& folder, const Body& body) {
    for (int i = 0; i < FACES; ++i) {
        save_part(folder, body.letter + "_face" + two_digits(i), face_rig(body), face(body, i));
    }
}

void make_hairs(const Folder& folder, const Body& body) {
    for (int i = 0; i < HAIRS; ++i) {
        save_part(folder, body.letter + "_hair" + two_digits(i), body.bones, hair(body, i), HAIR);
    }
}

void make_bare(const Folder& folder, const Body& body) { save_outfit(folder, body, bare(body), {{"bs", {}}}); }

void make_school(const Folder& folder, const Body& body) {
    Color navy = "#4b4a68"_color;
    save_outfit(folder, body, school(body),
                {{"school1", {color::BRICK, navy, color::BRASS}},
                 {"school2", {color::GREEN, color::DARK_WOOD, color::BRASS}},
                 {"school3", {color::INDIGO, "#8a8fa8"_color, color::BRASS}},
                 {"school4", {color::OCHRE, color::TEAL, color::CLOTH}}});
}

}  // namespace assets
