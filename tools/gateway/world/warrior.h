// A player who plays by himself and fights for his school in the power plant: for the stones, and against whoever hits
// him.
#pragma once

#include "gateway/world/fellow.h"

namespace gateway {

class Warrior final : public Fellow {
public:
    Warrior(const World& world, Area& area, Record character);

    Hero& fighter() const { return hero(); }

private:
    void decide() override;

    Ref<Creature> _goal;
    Life _life;
};

// Two of each school.
std::vector<std::unique_ptr<Warrior>> make_warriors(const World& world, Area& area);

}  // namespace gateway
