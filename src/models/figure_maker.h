// Makes the figure for a picture of a character: once all that it wears is loaded, and again when a pack has brought
// what it lacked.
//
//     _maker.dress(look);
//     ...
//     if (std::optional<Own<Node3D>> figure = _maker.made()) show(std::move(*figure));
#pragma once

#include "engine/scene/node3d.h"
#include "models/character_look.h"

#include <optional>
#include <string>
#include <vector>

namespace velkor {

using namespace engine;

class FigureMaker {
public:
    // In place of the last one.
    void dress(const Look& look);
    // The first figure in this look isn't there yet.
    bool waits() const { return _is_new; }
    // Ask once a frame. Nothing while there is nothing new to show, and null for those without a body.
    std::optional<Own<Node3D>> made();

private:
    Look _look;
    bool _is_new = false;
    std::vector<std::string> _lacks;  // parts whose packs haven't come
    int _mounts = 0;                  // so many packs were there when it was made
};

}  // namespace velkor
