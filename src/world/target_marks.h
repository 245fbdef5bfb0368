// What glows at the feet of the target and points down at it: blue for villagers, red for foes, green for friends.
#pragma once

#include "world/targeting.h"

namespace velkor {

class TargetMarks {
public:
    TargetMarks(WorldBase& base, Targeting& targeting);

    // So that the first target is marked at once.
    void prepare();

private:
    void mark(Actor* target);
    std::string_view color_of(const Actor& target) const;
    Ref<FxInst> play(const std::string& name, Actor& target, float height, float scale);

    WorldBase& _base;
    Targeting& _targeting;
    Ref<Actor> _marked;
    std::string_view _color;
    Ref<FxInst> _foot, _arrow;
};

}  // namespace velkor
