// Parts of a character that move by themselves: wings, a weapon that floats. Their file has a bone "vk_att", further
// bones "vkA_...", and a clip. On a character each gets bones and a player of its own, so that two of them never move
// each other.
#pragma once

#include "engine/scene/clip.h"
#include "engine/scene/skeleton.h"

#include <string>
#include <string_view>

namespace velkor {

using namespace engine;

class Attachment {
public:
    // `part` is an instance of the part's file that was made for `character`. Its bones get names of their own.
    Attachment(Node3D& character, Node3D& part);

    // False for all other parts.
    explicit operator bool() const { return !_prefix.empty(); }
    // What the names of its bones begin with: "a1_" for the first of a character.
    const std::string& prefix() const { return _prefix; }

    // Once the character's skeleton has the bones: the part moves from now on.
    void start(Skeleton& skeleton, std::string_view part_name) const;

private:
    ClipPtr clip_for(const Skeleton& skeleton) const;

    Node3D& _character;
    Node3D& _part;
    std::string _prefix;
};

}  // namespace velkor
