#include "assets/sounds/tone.h"

#include "assets/kit/forms.h"

#include <array>
#include <cmath>
#include <complex>

namespace sounds {

// ---- sources

Tone ring(const std::vector<Mode>& modes) {
    float longest = std::ranges::max_element(modes, {}, &Mode::fading)->fading;
    Tone tone(samples(longest));
    for (const Mode& mode : modes) {
        if (mode.pitch > RATE * 0.45f) {
            continue;
        }
        double weaker = std::pow(0.001, 1 / (double(mode.fading) * RATE));
        std::complex<double> turn = std::polar(weaker, 2 * PI * double(mode.pitch) / RATE), at{double(mode.volume), 0};
        for (size_t i = 0; i < std::min(tone.size(), samples(mode.fading * 1.3f)); ++i) {
            tone[i] += float(at.imag());
            at *= turn;
        }
    }
    return shaped(std::move(tone), {1, 1, 1, 1, 1, 1, 1, 0.8f, 0});
}

Tone glide(float seconds, const std::function<float(float along)>& pitch) {
    Tone tone(samples(seconds));
    double turned = 0;
    for (size_t i = 0; i < tone.size(); ++i) {
        tone[i] = float(std::sin(turned));
        turned += 2 * PI * double(pitch(float(i) / float(tone.size()))) / RATE;
    }
    return tone;
}

Tone hiss(float seconds, std::string_view seed) {
    Dice dice(seed);
    Tone tone(samples(seconds));
    for (float& value : tone) {
        value = dice.real(-1, 1);
    }
    return tone;
}

// ---- changes

Tone shaped(Tone tone, const std::vector<float>& volumes) {
    for (size_t i = 0; i < tone.size(); ++i) {
        tone[i] *= spread(volumes, float(i) / float(tone.size()));
    }
    return tone;
}

// Two steps, each of which takes half of what lies an octave above.
Tone below(Tone tone, float pitch) {
    float share = 1 - std::exp(-2 * PI * pitch / RATE);
    for (int pass = 0; pass < 2; ++pass) {
        float kept = 0;
        for (float& value : tone) {
            value = kept += share * (value - kept);
        }
    }
    return tone;
}

Tone above(Tone tone, float pitch) {
    Tone low = below(tone, pitch);
    for (size_t i = 0; i < tone.size(); ++i) {
        tone[i] -= low[i];
    }
    return tone;
}

Tone around(Tone tone, const std::vector<float>& pitches, float narrow) {
    float low = 0, band = 0;
    for (size_t i = 0; i < tone.size(); ++i) {
        float pitch = spread(pitches, float(i) / float(tone.size()));
        float step = 2 * std::sin(PI * std::min(pitch, RATE / 6.f) / RATE);
        low += step * band;
        band += step * (tone[i] - low - band / narrow);
        tone[i] = band / std::sqrt(narrow);
    }
    return tone;
}

void mix_in(Tone& all, const Tone& tone, float at, float volume) {
    size_t start = samples(at);
    all.resize(std::max(all.size(), start + tone.size()));
    for (size_t i = 0; i < tone.size(); ++i) {
        all[start + i] += tone[i] * volume;
    }
}

// ---- tracks

Track::Track(float seconds, bool loops) : _left(samples(seconds)), _right(_left), _loops(loops) {}

void Track::add(const Tone& tone, float at, float volume, float side) {
    float angle = (side + 1) * PI / 4, left = std::cos(angle) * volume, right = std::sin(angle) * volume;
    auto length = int64_t(_left.size()), place = int64_t(std::lround(at * RATE));
    for (float value : tone) {
        if (_loops || (place >= 0 && place < length)) {
            auto i = size_t((place % length + length) % length);
            _left[i] += value * left;
            _right[i] += value * right;
        }
        ++place;
    }
}

void Track::add(const Track& other, float volume) {
    for (size_t i = 0; i < _left.size(); ++i) {
        _left[i] += other._left[i] * volume;
        _right[i] += other._right[i] * volume;
    }
}

// Eight ways through the room, of different lengths. At each end the sound spreads evenly over all of them.
Track Track::echo(float fading) const {
    constexpr std::array<size_t, 8> WAYS{1447, 1693, 1931, 2179, 2411, 2683, 2953, 3251};
    std::array<Tone, 8> ways;
    std::array<float, 8> weaker, dull{};
    for (size_t k = 0; k < 8; ++k) {
        ways[k].resize(WAYS[k]);
        weaker[k] = std::pow(0.001f, float(WAYS[k]) / (fading * RATE));
    }
    Track answer(*this);
    // The first round of a loop only fills the room.
    for (size_t i = 0, end = _left.size() * (_loops ? 2 : 1); i < end; ++i) {
        size_t at = i % _left.size();
        std::array<float, 8> out;
        float sum = 0;
        for (size_t k = 0; k < 8; ++k) {
            float heard = ways[k][i % WAYS[k]];
            out[k] = dull[k] += 0.45f * (heard - dull[k]);
            sum += out[k];
        }
        for (size_t k = 0; k < 8; ++k) {
            float in = k % 2 ? _right[at] : _left[at];
            ways[k][i % WAYS[k]] = in + weaker[k] * (out[k] - sum / 4);
        }
        answer._left[at] = (out[0] - out[2] + out[4] - out[7]) / 2;
        answer._right[at] = (out[1] - out[3] + out[5] - out[6]) / 2;
    }
    return answer;
}

void Track::brighten(float pitch, float more) {
    constexpr float SETTLED = 0.1f;
    for (Tone* tone : {&_left, &_right}) {
        // Before the beginning of a loop comes its end: from silence the first sample would be a click each time.
        auto before = ptrdiff_t(std::min(samples(SETTLED), tone->size()));
        Tone round(tone->end() - before, tone->end());
        round.insert(round.end(), tone->begin(), tone->end());
        Tone high = above(std::move(round), pitch);
        high.erase(high.begin(), high.begin() + before);
        mix_in(*tone, high, 0, more);
    }
}

void Track::level(float loudness) {
    double power = 0;
    for (size_t i = 0; i < _left.size(); ++i) {
        power += double(_left[i]) * double(_left[i]) + double(_right[i]) * double(_right[i]);
    }
    float factor = loudness / float(std::sqrt(power / double(2 * _left.size())) + 1e-9);
    for (Tone* tone : {&_left, &_right}) {
        for (float& value : *tone) {
            value = 0.8f * std::tanh(value * factor / 0.8f);
        }
    }
}

}  // namespace sounds
