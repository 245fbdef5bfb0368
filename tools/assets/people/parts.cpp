/*
 * Makes the files of hosts, faces, hairs and outfits, and of one whole person with a few clips. An
 * outfit is split into its pieces, and each piece is copied, dyed and saved once for each
 * coloring, with a rig cut down to the bones it needs. Dyed pieces also get a glow file, for which
 * one paint is picked while the piece is still undyed. Faces and hairs go without dyes; hair gets
 * its colour from the material.
 */
#include "assets/people/parts.h"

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

// With the paint that glows when its owner made it better.
void save_clothes(const Folder& folder, const Body& body, const std::string& name, Shape shape, const Paint& trim) {
    SourceModel model(name);
    model.set_rig(only_needed(body, shape));
    model.skin(name, shape);
    model.save(folder / "data/pc/parts" / (name + ".glb"));
    // Compares with the paints of the dyed shape, so the trim has to be given as the finished
    // cloth and not as a dye.
    model.save_glow(glow_file(folder, name), [&](const Paint& paint) { return paint == trim; });
}

// The last dye that it has, unless most of it is of that one: buckles, charms, seams. What isn't dyed has the paint
// that is rarest.
Paint trim_of(const Shape& undyed, const Dyes& dyes) {
    auto faces = [&](const Paint& paint) { return std::ranges::count(undyed.faces, paint, &Face::paint); };
    // Counts from one above the index, as an unsigned number can't go below 0 to end the loop.
    for (size_t i = dyes.size(); i > 0; --i) {
        auto dyed = faces(dye(int(i - 1)));
        // Strictly less than half: of 100 faces, 49 will do and 50 won't. A dye without faces is
        // passed over, so a piece that lacks the last one falls back to the one before.
        if (dyed > 0 && dyed * 2 < std::ssize(undyed.faces)) {
            return cloth(dyes[i - 1]);
        }
    }
    // Needs at least one face; save_outfit leaves out empty pieces before it gets here.
    Paint rarest = std::ranges::min(undyed.faces, {}, [&](const Face& face) { return faces(face.paint); }).paint;
    // The rarest may still be a dye, as in a piece that has a single one all over. Then it becomes
    // the cloth that the dyed piece will have.
    for (size_t i = 0; i < dyes.size(); ++i) {
        rarest = rarest == dye(int(i)) ? cloth(dyes[i]) : rarest;
    }
    return rarest;
}

void save_part(const Folder& folder, const Body& body, const std::string& name, Shape shape, Color tint = {}) {
    SourceModel model(name);
    model.set_rig(only_needed(body, shape));
    // Colours the whole piece at once and leaves its paints as they are. Hair uses this; faces
    // keep the default.
    model.parts.materials[SourceModel::PAINTED].look.base_color = tint;
    model.skin(name, shape);
    model.save(folder / "data/pc/parts" / (name + ".glb"));
}

void save_outfit(const Folder& folder, const Body& body, Outfit outfit, const std::vector<Coloring>& colorings) {
    std::pair<std::string, Shape*> pieces[] = {
        {"body", &outfit.body}, {"leg", &outfit.leg}, {"hand", &outfit.hand}, {"foot", &outfit.foot}};
    for (auto& [piece_name, piece] : pieces) {
        if (piece->faces.empty()) {
            continue;
        }
        for (const auto& [before, dyes] : colorings) {
            // A fresh copy for each coloring, because dyeing replaces the dyes. The piece itself
            // must stay undyed, also for picking the trim below.
            Shape dyed = *piece;
            give_colors(dyed, dyes);
            // Letter, coloring and piece: with the letter m, the legs of school1 become
            // m_school1_leg.
            std::string name = body.letter;
            name.append("_").append(before).append("_").append(piece_name);
            // Without dyes, as for the bare outfit, there is no trim to glow, so just the part is
            // saved.
            if (dyes == Dyes()) {
                save_part(folder, body, name, std::move(dyed));
            } else {
                save_clothes(folder, body, name, std::move(dyed), trim_of(*piece, dyes));
            }
        }
    }
}

// Makes 7 into 07 and leaves 12 as it is, so that the files sort by number.
std::string two_digits(int number) { return (number < 10 ? "0" : "") + std::to_string(number); }

const Color HAIR = "#6a4733"_color;
const Color MOSS = "#4f8052"_color, SAND = "#dcbf94"_color;

// All in the colours of the icon; what one learns shows in the buttons.
const Color JACKET = "#c24d3e"_color, DENIM = "#4762a6"_color;
// Jacket and denim stay the same; the third dye alone tells the four apart. The first one also
// dresses the placeholder.
const std::vector<Coloring> SCHOOL{{"school1", {JACKET, DENIM, color::BRASS}},
                                   {"school2", {JACKET, DENIM, color::GREEN}},
                                   {"school3", {JACKET, DENIM, color::SILVER}},
                                   {"school4", {JACKET, DENIM, color::CLOTH}}};

}  // namespace

void make_host(const Folder& folder, const Body& body) {
    SourceModel model("host_" + body.letter);
    Rig rig = host_rig(body);
    Shape head = face(body, 0);
    bind(head, rig, "Bip01_Head");  // without bones for the eyes
    model.set_rig(rig);
    model.skin("head", head);
    model.save(folder / "data/pc" / ("host_" + body.letter + ".glb"));
}

void make_faces(const Folder& folder, const Body& body) {
    for (int i = 0; i < FACES; ++i) {
        save_part(folder, body, body.letter + "_face" + two_digits(i), face(body, i));
    }
}

void make_hairs(const Folder& folder, const Body& body) {
    for (int i = 0; i < HAIRS; ++i) {
        save_part(folder, body, body.letter + "_hair" + two_digits(i), hair(body, i), HAIR);
    }
}

void make_placeholder(const Folder& folder, const Body& body) {
    Shape hair_shape = hair(body, 0);
    for (Face& of_hair : hair_shape.faces) {
        // All of the placeholder shares one material, so the hair can't be tinted there as in
        // save_part. The colour is multiplied into its paints instead.
        of_hair.paint = {of_hair.paint.from * HAIR, of_hair.paint.to * HAIR};
    }
    Outfit outfit = school(body);
    Shape all = outfit.body.add(outfit.leg).add(outfit.foot).add(hands(body));
    // Comes before face and hair are added, so that the dyes go to clothes and hands alone.
    give_colors(all, SCHOOL[0].second);
    all.add(face(body, 0)).add(hair_shape);

    SourceModel model(body.letter + "_0");
    Rig rig = only_needed(body, all);
    model.set_rig(rig);
    model.skin(body.letter + "_0", all);
    std::vector<Move> moves = base_moves();
    for (const Move& move : fist_moves()) {
        moves.push_back(move);
    }
    for (std::string name : {"stay", "walk", "run", "att01", "shock", "die"}) {
        // Each of these names must be in one of the two lists, with base_ before it, as the result
        // is used without a check.
        auto move = std::ranges::find(moves, "base_" + name, &Move::name);
        ClipPtr clip = make_clip(body, *move);
        // Replaces the name with the letter of the body that make_clip gave it; inside this file
        // the clips go by their short names.
        clip->name = name;
        // The clip is made for the full moving rig, while this model has just the bones it needs.
        // Tracks for the others would have no target.
        std::erase_if(clip->tracks, [&](const Track& track) { return rig.find(track.target()) < 0; });
        model.add(clip);
    }
    model.save(folder / "data/char" / (body.letter + "_0.glb"));
}

void make_bare(const Folder& folder, const Body& body) { save_outfit(folder, body, bare(body), {{"bs", {}}}); }

void make_school(const Folder& folder, const Body& body) { save_outfit(folder, body, school(body), SCHOOL); }

// ---- for journeys: each trade has its own cut, all in the colours of the icons

void make_guard(const Folder& folder, const Body& body) {
    // The order has to match the numbers of the dyes in the outfit. The second coloring swaps
    // green for moss and straw for sand, and keeps the brass.
    save_outfit(folder, body, guard(body),
                {{"guard1", {color::GREEN, color::STRAW, color::BRASS}}, {"guard2", {MOSS, SAND, color::BRASS}}});
}

void make_trail(const Folder& folder, const Body& body) {
    save_outfit(folder, body, trail(body),
                {{"trail1", {color::GREEN, color::STRAW, color::BRASS}}, {"trail2", {MOSS, SAND, color::BRASS}}});
}

void make_mystic(const Folder& folder, const Body& body) {
    // Here the light colour comes first, as the first dye is the robe, and the green is left for
    // its trim.
    save_outfit(folder, body, mystic(body),
                {{"mystic1", {color::STRAW, color::GREEN, color::GLOW}}, {"mystic2", {SAND, MOSS, color::GLOW}}});
}

void make_shade(const Folder& folder, const Body& body) {
    save_outfit(
        folder, body, shadow(body),
        {{"shade1", {color::STRAW, color::GREEN, color::DARK_WOOD}}, {"shade2", {SAND, MOSS, color::DARK_WOOD}}});
}

void make_festival(const Folder& folder, const Body& body) {
    // One coloring only, so its name has no number.
    save_outfit(folder, body, festival(body), {{"festival", {"#83497b"_color, "#ec9150"_color, color::GLOW}}});
}

}  // namespace assets
