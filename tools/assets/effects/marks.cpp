// What goes on until somebody stops it. Few quads each: they share the room for effects with the blows of a fight.
#include "assets/effects/effects.h"

namespace assets {
namespace {

// A common length for pieces that need no rhythm of their own, in seconds.
constexpr float PERIOD = 2;

// Marks must begin with this and not with a plain Show, which would be made without NEVERDIE.
Show endless() { return Show(EffectFile::NEVERDIE); }

// ---- on the ground

void ways(const Folder& folder) {
    // Ring, corners and chevron have the same life of 0.7, which keeps them in step.
    Show move = endless();
    move.ground_ring({.color = GOLD.bright, .size = 10, .life = 0.7f});
    move.ground_sign({.color = GOLD.bright, .size = 5.5f, .life = 0.7f, .picture = "corners"}, 90);
    move.sign({.color = GOLD.white, .size = 4, .life = 0.7f, .at = {0, 5, 0}, .picture = "chevron"}, {0, 2, 0});
    move.save(folder, "move");

    Show gate = endless();
    gate.ground_sign({.color = BLUE.deep, .size = 40, .life = PERIOD}, 25);
    gate.ground_ring({.color = BLUE.bright, .size = 44, .life = PERIOD});
    gate.column({.color = BLUE.bright, .size = 50, .life = PERIOD, .opacity = 0.5f}, 30);
    // About 6 * 1.8 = 11 specks are in the air at once. The product of rate and life is what a
    // drift costs, so raise one with an eye on the other.
    gate.drift({.color = BLUE.white, .size = 2.6f, .life = PERIOD},
               {.rate = 6, .life = 1.8f, .area = {28, 2, 28}, .speed = 14});
    gate.save(folder, "world_gate");
}

// Around and above whom one has chosen, in three colours.
void targets(const Folder& folder) {
    const std::pair<const char*, Tones> COLORS[]{{"blue", BLUE}, {"red", RED}, {"green", GREEN}};
    // The colour's word ends both file names, as in add_target_red and target_arrow_red, so a new
    // row in the table gives two more files.
    for (const auto& [color, tones] : COLORS) {
        Show feet = endless();
        feet.ground_sign({.color = tones.deep, .size = 20, .life = PERIOD, .picture = "corners"}, 40);
        feet.save(folder, std::string("add_target_") + color);
        Show head = endless();
        head.sign({.color = tones.deep, .size = 6, .life = 0.8f, .at = {0, 2, 0}, .picture = "chevron"}, {0, 2, 0});
        // A smaller, white chevron on the deep one, 0.3 higher, which leaves a coloured border.
        // Life and movement must be the same for both, or they would drift apart.
        head.sign({.color = tones.white, .size = 3.6f, .life = 0.8f, .at = {0, 2.3f, 0}, .picture = "chevron"},
                  {0, 2, 0});
        head.save(folder, std::string("target_arrow_") + color);
    }
    Show quest = endless();
    quest.glow({.color = GOLD.bright, .size = 13, .life = 1, .at = {0, 5, 0}, .opacity = 0.3f});
    quest.sign({.color = {}, .size = 8, .life = 1, .at = {0, 5, 0}, .picture = "sign_quest"}, {0, 1.5f, 0});
    quest.save(folder, "clearquest");
}

// ---- on people and things; illnesses are shown at half the height of who has them

void illnesses(const Folder& folder) {
    Show dazed = endless();
    // The frame has to exist first, because the signs name it by this number. Their places are
    // then counted from it, which is why they have a height of 0 and still circle at 11.
    size_t around = dazed.frame({0, 11, 0}, PERIOD, {0, 4, 0});
    for (int i = 0; i < 4; ++i) {
        // Quarter turns: (5, 0, 0), (0, 0, 5), (-5, 0, 0) and (0, 0, -5), white and gold by turns.
        float angle = TAU * float(i) / 4;
        dazed.sign({.color = i % 2 ? GOLD.bright : GOLD.white,
                    .size = 4,
                    .life = PERIOD,
                    .at = {5 * std::cos(angle), 0, 5 * std::sin(angle)},
                    .picture = "burst",
                    .in = around});
    }
    dazed.save(folder, "payne_light_p");

    struct Illness {
        const char* name;
        Piece piece;
        Show::Drift drift;
    };
    // Rate and life are balanced so that the four cost about the same: stone keeps 14 * 0.8 = 11
    // pieces in the air, the others about 14. Their life as a piece is left out here and set in
    // the loop.
    const Illness ALL[]{
        {"stone",
         {.color = STONE.deep, .size = 3.2f, .picture = "burst"},
         {.rate = 14,
          .life = 0.8f,
          .area = {15, 12, 15},
          .hollow = 0.6f,
          .speed = 9,
          .wind = {0, -2, 0},
          .covers = true}},
        {"fire",
         {.color = FIRE.bright, .size = 5, .picture = "ember"},
         {.rate = 24, .life = 0.6f, .area = {14, 11, 14}, .hollow = 0.5f, .speed = 16}},
        {"ice",
         {.color = ICE.bright, .size = 5, .picture = "star"},
         {.rate = 16, .life = 0.9f, .area = {16, 14, 16}, .hollow = 0.6f, .speed = 5, .wind = {0, -2, 0}}},
        {"poison",
         {.color = POISON.deep, .size = 3, .picture = "ember"},
         {.rate = 18, .life = 0.8f, .area = {14, 10, 14}, .hollow = 0.5f, .speed = 12, .covers = true}},
    };
    // A copy, since the life is filled in below and ALL is const.
    for (Illness its : ALL) {
        Show show = endless();
        its.piece.life = PERIOD;
        show.drift(its.piece, its.drift);
        show.save(folder, "payne_" + std::string(its.name) + "_p");
    }
}

// Stands for a dear thing on the ground, which is hidden while this is seen.
Show treasure(const Tones& tones, float height) {
    // The height goes to the column alone; light and signs keep their size, so a dearer thing
    // shows further without hiding more of the ground.
    Show gleam = endless();
    gleam.column({.color = tones.bright, .size = height, .life = 1.2f, .opacity = 0.4f}, 5);
    gleam.glow({.color = tones.bright, .size = 14, .life = 1.2f, .at = {0, 3, 0}, .opacity = 0.18f});
    // Signs come towards the camera, and so upwards: this one stays below the name of the thing.
    gleam.sign({.color = {}, .size = 5, .life = 1.2f, .at = {0, -0.8f, 0}, .picture = "sign_treasure"}, {0, 0.6f, 0});
    // With 0.8 seconds against 1.2 for the rest, the star falls out of step and meets the others
    // again after 2.4, which keeps the gleam from looking stiff.
    gleam.star({.color = GOLD.white, .size = 5, .life = 0.8f, .at = {2.2f, 0, 0}});
    return gleam;
}

// What hangs on a body is hidden by it, or else wings would shine through the face.
Show& in_its_place(Show& worn, float before = 0) {
    // Reaches just the parts that are already in the show, so it must be called after the last
    // piece is added and before save(). get_if gives null for parts of another kind, and these are
    // left as they are.
    for (EffectPart& part : worn.file.parts) {
        if (auto* sprite = std::get_if<velkor::SpriteDef>(&part.what)) {
            sprite->towards_camera = before;
        }
    }
    return worn;
}

void things(const Folder& folder) {
    treasure(GOLD, 24).save(folder, "drop_gleam");
    Show blaze = treasure(FIRE, 40);
    // Moves only what names it with .in, here the two stars on opposite sides; what treasure()
    // made stays where it was.
    size_t around = blaze.frame({0, 3, 0}, 1.2f, {0, 3, 0});
    for (float side : {-1.f, 1.f}) {
        blaze.star({.color = GOLD.bright, .size = 5, .life = 1.2f, .at = {side * 6, 0, 0}, .in = around});
    }
    blaze.save(folder, "drop_blaze");

    Show twinkle = endless();
    twinkle.star({.color = GOLD.white, .size = 4, .life = 0.9f});
    twinkle.drift({.color = ELECTRIC.bright, .size = 1.4f, .life = 1.6f},
                  {.rate = 3, .life = 0.9f, .area = {4, 4, 4}, .speed = 2});
    // The show is changed itself and handed back, so save() can follow directly.
    in_its_place(twinkle).save(folder, "gear_twinkle");

    // Rise where somebody sets his feet.
    Show blossoms = endless();
    blossoms.drift({.color = PINK.bright, .size = 1.5f, .life = 2.4f, .picture = "petal"},
                   {.rate = 4, .life = 1.6f, .area = {9, 1, 9}, .speed = 3, .wind = {0.3f, 0, 0.2f}, .covers = true});
    blossoms.drift({.color = GOLD.bright, .size = 1, .life = 1.6f, .picture = "ember"},
                   {.rate = 2, .life = 1, .area = {8, 1, 8}, .speed = 5});
    blossoms.save(folder, "gear_blossoms");

    Show lamp = endless();
    lamp.glow({.color = GOLD.deep, .size = 10, .life = 1.4f, .opacity = 0.7f});
    lamp.drift({.color = GOLD.bright, .size = 1, .life = 1.4f, .picture = "ember"},
               {.rate = 3, .life = 0.8f, .area = {2, 1, 2}, .speed = 5});
    // Unlike the twinkle, the lamp comes 1.5 towards the camera, so that its light lies before the
    // lantern and not within it.
    in_its_place(lamp, 1.5f).save(folder, "gear_lantern");
}

void lands(const Folder& folder) {
    // Longer than what drifts in these three shows lives, 6, 3 and 7 seconds. The other drifts of
    // this file keep to the same rule: the piece outlasts its specks.
    constexpr float LONG = 8;
    Show petals = endless();
    petals.drift(
        {.color = PINK.bright, .size = 2.4f, .life = LONG, .picture = "petal"},
        {.rate = 7, .life = 6, .area = {110, 8, 110}, .speed = 4.5f, .wind = {0.5f, -2, 0.3f}, .covers = true});
    petals.save(folder, "land_petals");
    Show fireflies = endless();
    fireflies.drift({.color = "#e8ff8a"_color, .size = 2.2f, .life = LONG, .picture = "ember"},
                    {.rate = 4, .life = 3, .area = {60, 10, 60}, .speed = 2, .wind = {0.5f, -1, 0.5f}});
    fireflies.save(folder, "land_fireflies");
    Show mist = endless();
    // One cloud a second with a life of 7 makes about 7 at once. They are large and faint, so few
    // are enough to cover 90 by 90.
    mist.drift({.color = "#eef6f4"_color, .size = 30, .life = LONG, .picture = "dot", .opacity = 0.28f},
               {.rate = 1, .life = 7, .area = {90, 3, 90}, .speed = 1.5f, .wind = {1, -1, 0}, .covers = true});
    mist.save(folder, "land_mist");
}

}  // namespace

// The order is free, as these write separate files and share nothing but the folder. Pictures such
// as sign_quest and sign_treasure are asked for by name and come from make_emblems().
void make_marks(const Folder& folder) {
    ways(folder);
    targets(folder);
    illnesses(folder);
    things(folder);
    lands(folder);
}

}  // namespace assets
