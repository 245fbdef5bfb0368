// All effects of the game in turn. Five people stand in a row and show the same one, each a little further on, so that
// one picture tells the whole story. They stand as far from the camera as in a fight.
//
//     VK_PAGE=effects VK_FX=sk_fire ./play showroom          only this one, or "sk_*"
#pragma once

#include "engine/sound/sounds.h"
#include "models/effects/fx.h"
#include "showroom/scene_page.h"

namespace showroom {

class EffectsPage : public ScenePage {
public:
    EffectsPage();

    bool complete() const override { return _time >= BEFORE_PICTURE; }
    std::string report() const override;

protected:
    void update(double seconds) override;

private:
    static constexpr double BEFORE_PICTURE = 1.2;

    struct Stand {
        Node3D* place;
        double begin;  // in seconds after the effect was chosen
        Ref<FxInst> effect;
        bool began = false;
    };

    void add_stand(double age);
    void show(size_t effect);
    void play(Stand& stand);

    std::vector<std::string> _names;
    std::vector<Stand> _stands;
    Sounds _sounds;
    Fx& _fx;
    Label* _title;
    size_t _shown = 0;
    double _time = 0;
    size_t _most_quads = 0;
    bool _dressed = false;
};

}  // namespace showroom
