// One character that changes clothes, hair and weapon while one looks on. The same look also stands on a turntable, as
// windows show it.
#pragma once

#include "models/model_view.h"
#include "showroom/scene_page.h"

namespace showroom {

class WardrobePage : public ScenePage {
public:
    WardrobePage();

    bool complete() const override { return _dressed; }
    std::string report() const override;

protected:
    void update(double seconds) override;

private:
    void put_on(size_t outfit);
    void show_model(Own<Node3D> model);

    size_t _outfit = 0;
    double _since = 0;  // it was put on
    bool _dressed = false;
    Node3D& _place;
    ModelView& _turntable;
};

}  // namespace showroom
