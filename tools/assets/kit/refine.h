// Smaller faces where the border of a solid bends, so that small and round patches of paint stay round.
#pragma once

#include "assets/kit/solid.h"

namespace assets {

void refine_along(Shape& shape, const Solid& solid);

}  // namespace assets
