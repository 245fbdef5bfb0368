// How far something is.
//
//     auto& hp = row.add<ProgressBar>(1250);        // from 0 to 1250
//     hp.set_value(800);
#pragma once

#include "engine/ui/control.h"
#include "engine/ui/shared_look.h"

namespace engine {

class ProgressBar : public Control {
public:
    explicit ProgressBar(double most = 1);

    void set_value(double value);
    double value() const { return _value; }
    // At least 1 when it isn't a fraction, so that an unknown maximum divides nothing by zero.
    void set_most(double most);
    double most() const { return _most; }
    // The filled part lies within the margins of the back.
    void set_boxes(const StyleBox& back, const FlatBox& fill);

protected:
    void draw(Canvas& canvas) override;

private:
    double _value = 0, _most = 1;
    StyleBox _back;
    FlatBox _fill;
};

}  // namespace engine
