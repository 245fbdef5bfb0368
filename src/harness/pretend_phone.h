// A phone where there is none, to see how the screen suits one:
//
//     VK_PHONE=400,100 VK_SIZE=2400x1080 VK_SHOT=1 VK_MAP=village ./play
//
// It has 400 dots an inch, by which the HUD chooses the size of its buttons, and a notch that takes 100 pixels on the
// left. With a third number its keyboard covers so many pixels from below while one writes; nobody can type on it.
#pragma once

namespace engine {
class App;
}

namespace velkor {

// Does nothing when no phone was asked for.
void pretend_phone(engine::App& program);

}  // namespace velkor
