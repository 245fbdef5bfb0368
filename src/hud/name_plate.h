// What is written over one head: the name in the colours of whoever bears it, a player's shop, club, school, title and
// device, and what is left of a monster's life. And the bubble with what somebody says.
//
//     auto& plate = layer.add<NamePlate>(actor, school, atlas);
//     if (!plate.fits(actor, school)) plate.free();            // it never changes; make another one
#pragma once

#include "engine/ui/containers.h"
#include "engine/ui/label.h"
#include "engine/ui/progress_bar.h"
#include "hud/hud_atlas.h"
#include "models/actor.h"
#include "models/plate_marks.h"

#include <string>

namespace velkor {

class NamePlate final : public Column {
public:
    // Somebody with a label. Players of no known school have -1.
    NamePlate(const Actor& actor, int64_t school, HudAtlas& atlas);

    bool fits(const Actor& actor, int64_t school) const;
    void show_life(const Actor& actor);
    // Where the title of the shop can be read on the screen; empty when it can't.
    Rect shop_sign() const { return _sign && visible() && tint().a > 0 ? _sign->screen_rect() : Rect(); }

    // The actor's own ones, or plain ones.
    static const PlateMarks& marks_of(const Actor& actor);

private:
    void write_player(HudAtlas& atlas);
    void write_club();
    void show_device(Control& name);
    void write_other(const Actor& actor);

    std::string _text;
    std::string _shop;
    Color _color;
    PlateMarks _marks;
    int64_t _school;
    Label* _sign = nullptr;
    ProgressBar* _life = nullptr;
};

class SpeechBubble final : public Panel {
public:
    SpeechBubble(const std::string& speaker, const std::string& said, Color color);
};

}  // namespace velkor
