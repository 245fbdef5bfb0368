// Sounds made by code: a tone is one channel at 44,100 values a second, a track is two.
//
//     Tone knock = ring({{420, 1, 0.08f}, {1650, 0.3f, 0.03f}});
//     Track song(64, true);                                   // in seconds; what rings on at its end is heard again
//     song.add(knock, 2.5f, 0.4f, -0.3f);                     // at its beginning, as music that loops has no seam
#pragma once

#include "assets/kit/chance.h"

#include <functional>
#include <vector>

namespace sounds {

using namespace assets;

constexpr int RATE = 44100;

using Tone = std::vector<float>;

inline size_t samples(float seconds) { return size_t(seconds * RATE); }

// ---- sources
// Something that was struck rings in several pitches at once, each with a fading of its own.
struct Mode {
    float pitch = 440;  // in Hz
    float volume = 1;
    float fading = 1;  // seconds until it is a thousand times weaker
};
Tone ring(const std::vector<Mode>& modes);
// A soft sine whose pitch changes on its way from 0 to 1.
Tone glide(float seconds, const std::function<float(float along)>& pitch);
Tone hiss(float seconds, std::string_view seed);

// ---- changes
// Volumes spread evenly over its length and mixed in between.
Tone shaped(Tone tone, const std::vector<float>& volumes);
Tone below(Tone tone, float pitch);
Tone above(Tone tone, float pitch);
// Only what is near a pitch that may change; `narrow` from 1 (wide) upwards.
Tone around(Tone tone, const std::vector<float>& pitches, float narrow);
// Makes it longer when needed.
void mix_in(Tone& all, const Tone& tone, float at = 0, float volume = 1);

class Track {
public:
    Track(float seconds, bool loops);

    // `side` from -1 (left) to 1 (right).
    void add(const Tone& tone, float at, float volume = 1, float side = 0);
    void add(const Track& other, float volume = 1);
    // What a room with soft walls answers; `fading` as for modes.
    Track echo(float fading) const;
    // So much more of all that is above a pitch.
    void brighten(float pitch, float more);
    // As loud as this on average, with soft peaks.
    void level(float loudness);

    const Tone& left() const { return _left; }
    const Tone& right() const { return _right; }

private:
    Tone _left, _right;
    bool _loops;
};

}  // namespace sounds
