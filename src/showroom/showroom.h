// The developers' page of the engine: its controls, its drawing and a 3D world, to try things out and to look at.
// Without a display it saves pictures of all its pages and ends.
#pragma once

namespace engine {
class App;
}

namespace showroom {

void open(engine::App& app);

}  // namespace showroom
