#include "world/picking.h"

namespace velkor {

void Picking::tap(Vec2) {}

}  // namespace velkor
