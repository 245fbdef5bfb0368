// Two loops on one theme, with five tones in an octave as people in the valley sing: one to dream in the lobby, one to
// walk to.
#pragma once

#include "assets/sounds/tone.h"

namespace sounds {

Track evening_song();
Track walking_song();

}  // namespace sounds
