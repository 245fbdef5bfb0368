// With whom the player talks or trades. He may leave meanwhile.
#pragma once

#include "engine/base/ref.h"
#include "items/id.h"
#include "models/actor.h"

#include <string>

namespace velkor {

using namespace engine;

struct Villager {
    Ref<Actor> actor;
    Id kind;

    // His number in the world; 0 when he has gone.
    int64_t id() const { return actor ? actor->id : 0; }
    std::string name(std::string_view otherwise) const;
};

}  // namespace velkor
