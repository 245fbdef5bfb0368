// The names over the heads of those who are near, and what they say. They lie over the world and below the HUD, in the
// HUD's units, so that they are sharp and of one size however far away somebody stands.
//
//     auto& plates = layer.insert(phone.index(), make<NamePlates>(phone, now, head_chat));
//     plates.show_pc = false;                                   // no names of other players
//
// Whose name is shown decides the world, by the labels of its actors. These labels themselves are not drawn any more.
// Who knows more about somebody writes it into his PlateMarks. Names and bubbles make room for each other.
#pragma once

#include "hud/head_chat.h"
#include "hud/name_plate.h"

#include <span>
#include <vector>

namespace velkor {

class Phone;
class World;

class NamePlates final : public Control {
public:
    NamePlates(Phone& phone, const CurrentWorld& now, HeadChat& head_chat);

    bool show_pc = true;

protected:
    // Decides who has a plate. They get their places after everyone and the camera moved, when all is laid out.
    void update(double seconds) override;
    void arrange() override;

private:
    struct Plate {
        Ref<Actor> actor;
        NamePlate* control;
        bool seen;  // in this frame
        // How much higher than others it is; known again with each model.
        float taller = 0;
        Ref<Node3D> model;
        Vec2 aside;           // moved out of the way of others
        bool placed = false;  // there was room for it in this frame
    };
    struct Bubble {
        HeadChat::Line line;
        SpeechBubble* control;
        Vec2 aside;
    };

    void refresh_plates(const World& world);
    void refresh_plate(const World& world, Actor& actor);
    void show_plate(Actor& actor, int64_t school);
    void put_near_ones_on_top(const World& world);
    void refresh_bubbles(const World& world);
    bool needs_plate(const World& world, const Actor& actor) const;
    Plate* plate_of(const Actor& actor);

    // Whose head is under a box of the HUD isn't seen, and would only write across it.
    void hide_covered(const World& world);
    // Where the name stands as long as nothing is in its way.
    std::optional<Vec2> name_place(const World& world, const Plate& plate) const;

    // Where one speaks.
    std::optional<Vec2> over_head(const World& world, const Actor& speaker) const;
    // In own units; none for what lies behind the eye.
    std::optional<Vec2> project(const World& world, Vec3 place) const;
    Vec2 on_screen(Vec2 corner, Vec2 room) const;
    void add_self(const World& world, std::vector<Rect>& taken);
    bool place_plate(const World& world, Plate& plate, std::span<const Rect> boxes, std::vector<Rect>& taken);
    bool place_bubble(const World& world, Bubble& bubble, std::vector<Rect>& taken, std::span<const Rect> names);
    // Glides, so that nothing jumps when two pass each other.
    void make_way(Vec2& aside, Vec2 wanted) const;
    void place(Control& control, Vec2 corner);

    Phone& _phone;
    const CurrentWorld& _now;
    HeadChat& _head_chat;
    std::vector<Plate> _plates;
    std::vector<Bubble> _bubbles;
    std::vector<Rect> _hud;  // what no name may cover, in own units
    float _glide = 1;        // the part of its way that something moves aside in this frame
};

}  // namespace velkor
