// Where weapons hang while their owner is at peace: on the back, at the hip, instead of in the hands.
//
//     PeaceMod* holsters = PeaceMod::attach(*model);          // null when there is nothing to put away
//     ...
//     if (holsters) holsters->peace = true;
//
// For models of PcModel. It goes with the model.
#pragma once

#include "engine/scene/skeleton_modifier.h"

#include <vector>

namespace velkor {

using namespace engine;

class PeaceMod : public SkeletonModifier {
public:
    static PeaceMod* attach(Node& root);

    bool peace = false;

protected:
    void modify(Skeleton& skeleton) override;

private:
    // A bone that carries a weapon, where it hangs, and how.
    struct Hung {
        int weapon = -1;
        int holster = -1;
        Placement offset;
    };

    static Hung find_holster(const Node& mesh, const Skeleton& skeleton);

    std::vector<Hung> _items;
    bool _hung = false;
};

}  // namespace velkor
