// Shows a player's character on a turntable, which the finger turns.
//
//     auto& view = card.add<ModelView>();
//     view.show_char(look);
#pragma once

#include "models/figure_maker.h"
#include "models/turntable.h"

namespace velkor {

class ModelView : public Turntable {
public:
    explicit ModelView(Vec2 least_size = {170, 230});

    // Once all its parts are loaded; until then the last one stays. Class 0 shows nobody.
    void show_char(const Look& look);

protected:
    void update(double seconds) override;
    void take_over(Control& old) override;

private:
    void stand(Own<Node3D> model);
    // As near as the whole of it allows.
    void aim_camera(const Node3D& model);

    Look _look;
    Look _shown;  // the last one whose parts were loaded
    FigureMaker _maker;
};

}  // namespace velkor
