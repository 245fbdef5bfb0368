// What is written and drawn over the head of an actor beside its name, by whoever knows of it. The plate follows:
//
//     auto& marks = actor.attached<PlateMarks>();
//     marks.title = "ผู้กล้า";
//     marks.opacity = 0.4f;                                   // a ghost has a pale name
#pragma once

#include "engine/render/texture.h"

#include <optional>
#include <string>

namespace velkor {

using namespace engine;

struct PlateMarks {
    std::optional<Color> color;  // of the name; otherwise that of the actor's label
    float opacity = 1;           // of all of it
    std::string title;           // before the name, without brackets
    Picture club_mark;
    std::string club_nick;  // above the name, beside the mark
    Picture device;         // what the player plays on
    std::string state;      // why the own character doesn't obey: "แช่แข็ง"
};

}  // namespace velkor
