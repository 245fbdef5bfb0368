// Whether somebody still gets closer to where he wants to be; a stop that is shorter than his patience doesn't count.
//
//     Progress progress(3);                                    // seconds
//     while (progress.goes_on(distance_left())) ...
#pragma once

#include "engine/base/time.h"

#include <limits>

namespace velkor {

class Progress {
public:
    explicit Progress(double patience) : _patience(patience) {}

    bool goes_on(float far) {
        constexpr float STEP = 2;
        if (far < _nearest - STEP) {
            _nearest = far;
            _at = engine::now();
        }
        return engine::now() - _at < _patience;
    }

private:
    double _patience;
    float _nearest = std::numeric_limits<float>::infinity();
    double _at = engine::now();
};

}  // namespace velkor
