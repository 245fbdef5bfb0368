// The packaged fonts: Latin, Thai, signs and emoji, as one. With them come the Thai words that lines keep whole.
#pragma once

namespace velkor {

// Begins to unpack them, which takes as long as opening the window does.
void begin_loading_fonts();
// For all controls that are made from now on.
void load_fonts(float size);

}  // namespace velkor
