// Gives the engine's own controls (text fields, switches, lists ...) the colours of the theme.
#pragma once

namespace velkor {

// For all that are made from now on.
void style_controls();

}  // namespace velkor
