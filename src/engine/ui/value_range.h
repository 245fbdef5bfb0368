// The numbers that a slider or number box can stand on.
#pragma once

#include <algorithm>
#include <cmath>

namespace engine {

struct ValueRange {
    double least = 0, most = 1;
    double step = 0;  // 0: any number

    // The nearest one. Steps such as 0.1 give 0.3 and not 0.30000000000000004.
    double fitted(double value) const {
        if (step <= 0 || std::isnan(value)) {
            return std::isnan(value) ? least : std::clamp(value, least, std::max(least, most));
        }
        double steps = std::round((std::clamp(value, least, std::max(least, most)) - least) / step);
        double in_one = std::round(1 / step);
        bool decimal = in_one >= 1 && std::abs(in_one * step - 1) < 1e-9;
        double exact = least + steps * step;
        return std::min(decimal ? std::round(exact * in_one) / in_one : exact, std::max(least, most));
    }
    // From 0 to 1.
    double part(double value) const { return most > least ? (value - least) / (most - least) : 0; }
};

}  // namespace engine
