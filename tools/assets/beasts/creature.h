// A creature in the making: skin on bones, what is stuck to it, what shines, and its clips.
//
//     Creature puff("mob_puff", rig);
//     puff.sways = {{"leaf", 3}};
//     puff.cover(fur, {"body", "arm_L"});                  // bends softly
//     puff.stick(leaf, "leaf");                            // stiff, in the same light
//     puff.shade();                                        // light falls on it
//     puff.see(skin, {1.2f, 4.7f}, {.lid = 0.3f});         // eyes, without shadows
//     puff.shine(flame, {"tail"});
//     puff.clip({.name = "stay", .length = 4, .loops = true}, [](Pose& pose, float t) { ... });
//     puff.save(folder / "data/crow");
#pragma once

#include "assets/beasts/face.h"
#include "assets/beasts/gait.h"
#include "assets/beasts/sway.h"
#include "assets/kit/light.h"
#include "assets/kit/source_model.h"

namespace beasts {

class Creature {
public:
    Creature(std::string name, Rig rig);

    std::vector<Sway> sways;  // in all clips

    // Skin that bends with these bones (those of the left side mean both). Clothes follow the last one. `stiff` says
    // from 0 to 1 where the first bone alone holds it.
    void cover(Shape skin, const std::vector<std::string>& bones, float softness = 1,
               const std::function<float(Vec3)>& stiff = {});
    void dress(Shape clothes);
    // Pieces beside each other, such as feathers, which bend together where one of these bones ends and the next
    // begins.
    void hang(Shape shape, const std::vector<std::string>& bones, float softness = 1);
    void stick(Shape shape, std::string_view bone);
    // Light falls on what came since the last time, and its pieces throw shadows on each other.
    void shade(const LightOptions& options = {.reach = 4});
    // Two eyes on bones `eye_L` and `eye_R`, which add_eyes made.
    void see(const Solid& skin, Vec2 at, const EyeLook& look);
    // Stays bright at night and in all lights.
    void shine(Shape shape, const std::vector<std::string>& bones, float softness = 1);

    // What was there so far becomes a mesh of this name; what follows, another one.
    void finish(std::string mesh);

    void clip(ClipOptions options, const Motion& motion);

    void save(const std::filesystem::path& folder);

private:
    void bind_in_row(Shape& shape, const std::vector<std::string>& bones, float softness) const;

    std::string _name;
    Rig _rig;
    std::unique_ptr<Flesh> _flesh;
    Shape _fresh, _matte, _glow;
    struct Part {
        std::string name;
        Shape matte, glow;
    };
    std::vector<Part> _parts;
    std::vector<ClipPtr> _clips;
};

// Bones for eyes, on the skin seen from the front.
void add_eyes(Rig& rig, std::string_view head, const Solid& skin, Vec2 at);

// ---- for clips

// 1 is wide open.
void open_eyes(Pose& pose, float open);
// 1, except for a moment at each of these times, when eyes shut.
float blink(float t, const ClipOptions& clip, std::initializer_list<float> times);
// As tall as this, and wider or narrower so that nothing is lost.
void squash(Pose& pose, std::string_view bone, float height);

// Wherever its parents are.
void put(Pose& pose, std::string_view bone, Vec3 place);
// Turns the bone towards a place, by this share of the way.
void point(Pose& pose, std::string_view bone, Vec3 place, float share = 1);

}  // namespace beasts
