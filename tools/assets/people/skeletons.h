// Which bones there are besides those of the body: holders of things, and what swings by itself.
//
// A figure has those of its body and the holders; parts bring what else they need. Clips move all of them, and leave
// out what is not there.
#pragma once

#include "assets/people/body.h"

#include <string>
#include <vector>

namespace assets {

// How a thing is turned that points there, with its edge or underside as near as possible to `edge`.
Quat facing(Vec3 ahead, Vec3 edge);

// How far behind its grip the string of the bow is.
constexpr float BOW_STRING = 1.9f;

// The skeleton of a host file.
Rig host_rig(const Body& body);

// All that any clip may move; those of the body come first. Whatever is worn is bound to these.
const Rig& moving_rig(const Body& body);
// Only those of the body, and what else the shape hangs on; renumbers its weights.
Rig only_needed(const Body& body, Shape& shape);

// ---- bones that hang in chains from the body, see swinging.h
enum class Cloth { SKIRT, CAPE, SCARF, SASH, CHARM, PONYTAIL, PIGTAILS };

struct Chain {
    Cloth cloth;
    std::vector<std::string> bones;  // from the top
};
const std::vector<Chain>& chains();

// Binds to the chains of this cloth, softly, and to the body where they begin.
void hang(Shape& shape, const Body& body, Cloth cloth);

}  // namespace assets
