// Sparks of lanterns and petals of the flame tree that rise before a picture.
#pragma once

#include "engine/base/random.h"
#include "engine/ui/control.h"

#include <vector>

namespace velkor {

using namespace engine;

class RisingSparks final : public Control {
public:
    RisingSparks();

protected:
    void draw(Canvas& canvas) override;
    void update(double seconds) override;

private:
    // Places are in units of which the height has 390.
    struct Spark {
        Vec2 at;
        float depth = 0;  // 1 is near: large and fast
        float phase = 0;
        Color color;
        bool petal = false;
    };

    Spark new_spark(Vec2 room) const;
    void draw_spark(Canvas& canvas, const Spark& spark, float scale) const;

    std::vector<Spark> _sparks;
    float _time = 0;
};

}  // namespace velkor
