// The developers' page of the engine: its controls, its drawing and a 3D world, to try things out and to look at.
// Without a display it saves pictures of all its pages and ends.
#pragma once

namespace engine {
class App;
}

namespace showroom {

void open(engine::App& app);
// Only the pages, for tests that use them by themselves.
void add_pages();

}  // namespace showroom
