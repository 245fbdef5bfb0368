// Which bones there are besides those of the body: holders of things, and what swings by itself.
//
// Clips move all of them. A figure has those of its body and the holders; parts bring what they need, and a clip leaves
// out what is not there.
#pragma once

#include "assets/people/body.h"

#include <string>
#include <vector>

namespace assets {

// The skeleton of a host file.
Rig host_rig(const Body& body);
// All that any clip may move.
Rig moving_rig(const Body& body);

void add_eyes(Rig& rig);

// ---- bones that hang in chains from the body, see swinging.h
enum class Cloth { SKIRT, CAPE, SCARF, SASH, CHARM, PONYTAIL, PIGTAILS };
void add_cloth(Rig& rig, Cloth cloth);

struct Chain {
    Cloth cloth;
    std::vector<std::string> bones;  // from the top
};
const std::vector<Chain>& chains();

}  // namespace assets
