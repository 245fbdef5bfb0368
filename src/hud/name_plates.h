// The names over the heads of those who are near, and what they say. They lie over the world and below the HUD, in the
// HUD's units, so that they are sharp and of one size however far away somebody stands.
//
//     auto& plates = layer.insert(phone.index(), make<NamePlates>(phone, now, head_chat));
//     plates.show_pc = false;                                   // no names of other players
//
// Whose name is shown decides the world, by the labels of its actors. These labels themselves are not drawn any more.
#pragma once

#include "hud/head_chat.h"
#include "hud/name_plate.h"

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
    };
    struct Bubble {
        HeadChat::Line line;
        SpeechBubble* control;
    };

    void refresh_plates(const World& world);
    void refresh_plate(const World& world, Actor& actor);
    void show_plate(Actor& actor, int64_t school);
    void put_near_ones_on_top(const World& world);
    void refresh_bubbles(const World& world);
    bool needs_plate(const World& world, const Actor& actor) const;
    Plate* plate_of(const Actor& actor);

    // In own units; none for what lies behind the eye.
    std::optional<Vec2> project(const World& world, Vec3 place) const;
    void place_bubble(const World& world, const Bubble& bubble);
    void place(Control& control, Vec2 corner);

    Phone& _phone;
    const CurrentWorld& _now;
    HeadChat& _head_chat;
    std::vector<Plate> _plates;
    std::vector<Bubble> _bubbles;
};

}  // namespace velkor
