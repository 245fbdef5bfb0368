// What lies behind the lobby: the village, in the light that goes with the theme. The picture breathes slowly, the sun
// in it sends out rays, and sparks and petals rise before it.
#pragma once

#include "engine/ui/control.h"

#include <string_view>

namespace velkor {

using namespace engine;

class Backdrop final : public Control {
public:
    Backdrop();

    // Behind a figure it is blurred and darker, so that the figure stands out.
    void set_soft(bool soft);

protected:
    void draw(Canvas& canvas) override;
    void update(double seconds) override;

private:
    void let_go();

    TexturePtr _art;
    std::string_view _theme;
    float _softness = 0, _wanted_softness = 0;
    float _seen = 0;  // it comes out of the dark once it was loaded
};

}  // namespace velkor
