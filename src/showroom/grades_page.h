// What upgrades are worth: the same person four times, with clothes and weapon of grade 0, 7, 11 and 12, as far from
// the camera as in the game.
#pragma once

#include "models/character_look.h"
#include "models/effects/fx.h"
#include "showroom/scene_page.h"

namespace showroom {

class GradesPage : public ScenePage {
public:
    GradesPage();

    // Sparks and lightning need a while until all of them are there.
    bool complete() const override { return _since > 1.5; }

protected:
    void update(double seconds) override;

private:
    struct Outfit {
        uint32_t cls;
        Id weapon, back;
        const char* clip;
        bool peace;  // the weapon is put away
    };

    void put_on(const Outfit& outfit);
    void dress();

    Fx& _fx;
    Node3D& _people;
    std::vector<Look> _looks;
    Outfit _outfit{};
    double _since = 0;
    bool _dressed = false;
};

}  // namespace showroom
