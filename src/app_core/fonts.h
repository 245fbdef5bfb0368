// The packaged fonts: Latin, Thai, signs and emoji, as one.
#pragma once

namespace velkor {

// For all controls that are made from now on.
void load_fonts(float size);

}  // namespace velkor
