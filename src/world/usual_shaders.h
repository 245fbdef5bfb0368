// Compiles the programs for what most worlds show sooner or later, a few a frame, so that nothing stops when the first
// ghost appears or the first rain falls. For when a map begins to load; those that are ready cost nothing.
#pragma once

namespace velkor {

void prepare_usual_shaders();

}  // namespace velkor
