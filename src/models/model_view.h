// Shows a player's character on a turntable, which the finger turns.
//
//     auto& view = card.add<ModelView>();
//     view.show_char(look);
#pragma once

#include "models/look.h"
#include "models/turntable.h"

namespace velkor {

class ModelView : public Turntable {
public:
    explicit ModelView(Vec2 least_size = {170, 230});

    // Once all its parts are loaded; until then the last one stays. Class 0 shows nobody.
    void show_char(const Look& look);

protected:
    void update(double seconds) override;

private:
    // As near as the whole of it allows.
    void aim_camera(const Node3D& model);

    Look _look;
};

}  // namespace velkor
