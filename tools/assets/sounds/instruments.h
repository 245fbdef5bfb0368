// The orchestra: a tone for a pitch in Hz.
#pragma once

#include "assets/sounds/tone.h"

namespace sounds {

// Counted in half tones, 69 is the A of 440 Hz.
float pitch_of(int key);

Tone string(float pitch, float bright = 0.5f);  // plucked
Tone xylophone(float pitch);                    // wood, struck with soft mallets
Tone gong(float pitch);                         // small, with a boss
Tone bell(float pitch, float fading = 1.6f);
Tone cymbals(bool held);                             // two little ones, as big as a palm
Tone flute(float pitch, float seconds, float from);  // slides in from another pitch
Tone choir(float pitch, float seconds);              // far away: a soft ground to play on
Tone drum(float pitch);                              // with a hand

}  // namespace sounds
