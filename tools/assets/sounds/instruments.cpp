#include "assets/sounds/instruments.h"

#include <cmath>
#include <complex>

namespace sounds {

float pitch_of(int key) { return 440 * std::pow(2.f, float(key - 69) / 12); }

Tone string(float pitch, float bright) {
    constexpr float PLUCKED_AT = 0.22f;  // of its length
    std::vector<Mode> modes;
    float longest = std::clamp(3.6f * std::sqrt(220 / pitch), 1.2f, 4.f);
    for (int k = 1; k <= 16; ++k) {
        auto n = float(k);
        modes.push_back({.pitch = pitch * n * (1 + 0.00008f * n * n),
                         .volume = std::abs(std::sin(n * PI * PLUCKED_AT)) * std::pow(bright, 0.6f * (n - 1)) / n,
                         .fading = longest / (1 + 0.16f * n * n * (pitch / 440 + 0.3f))});
    }
    Tone tone = ring(modes);
    mix_in(tone, shaped(below(hiss(0.012f, "nail"), 2600), {0, 1, 0.3f, 0}), 0, 0.3f * bright);
    return shaped(below(std::move(tone), 5000), {1, 1, 1, 1, 0.9f, 0.7f, 0.4f, 0});
}

Tone xylophone(float pitch) {
    float fading = std::clamp(0.9f * std::sqrt(440 / pitch), 0.4f, 1.4f);
    Tone tone = ring({{pitch, 1, fading}, {pitch * 3.93f, 0.2f, fading * 0.3f}, {pitch * 9.2f, 0.05f, 0.06f}});
    mix_in(tone, shaped(below(hiss(0.02f, "mallet"), 900), {0, 1, 0.4f, 0}), 0, 0.7f);
    return tone;
}

Tone gong(float pitch) {
    return ring({{pitch, 1, 2.6f},
                 {pitch * 1.004f, 0.5f, 2.4f},
                 {pitch * 2.01f, 0.3f, 1.4f},
                 {pitch * 2.78f, 0.16f, 0.9f},
                 {pitch * 4.1f, 0.07f, 0.4f}});
}

Tone bell(float pitch, float fading) {
    return ring({{pitch, 1, fading},
                 {pitch * 1.003f, 0.4f, fading},
                 {pitch * 2.76f, 0.26f, fading * 0.5f},
                 {pitch * 5.4f, 0.08f, fading * 0.25f}});
}

Tone cymbals(bool held) {
    float fading = held ? 0.09f : 1.5f;
    return ring(
        {{3150, 0.6f, fading}, {3166, 0.6f, fading}, {5480, 0.35f, fading * 0.7f}, {7920, 0.2f, fading * 0.4f}});
}

Tone flute(float pitch, float seconds, float from) {
    float whole = seconds + 0.12f;
    Tone breath = around(hiss(whole, "breath"), {pitch * 2}, 3);
    Tone tone(samples(whole));
    double turned = 0;
    for (size_t i = 0; i < tone.size(); ++i) {
        float t = float(i) / RATE;
        float sliding = std::exp(-t / 0.028f);
        float trembling = 0.006f * smooth_step(0.3f, 0.9f, t) * std::sin(2 * PI * 4.8f * t);
        turned += 2 * PI * double(mix(pitch, from, sliding) * (1 + trembling)) / RATE;
        float full = smooth_step(0, 0.09f, t) * smooth_step(whole, seconds * 0.92f, t) * (1 + 6 * trembling);
        double x = turned;
        tone[i] = full * float(std::sin(x) + 0.2 * std::sin(2 * x) + 0.1 * std::sin(3 * x) + 0.02 * std::sin(4 * x)) +
                  full * 0.05f * breath[i];
    }
    return tone;
}

Tone choir(float pitch, float seconds) {
    Tone tone(samples(seconds));
    for (float detuned : {0.9965f, 1.f, 1.0036f}) {
        for (int k = 1; k <= 5; ++k) {
            std::complex<double> turn = std::polar(1.0, 2 * PI * double(pitch * detuned * float(k)) / RATE);
            std::complex<double> at = std::polar(1.0 / (k * k * 3), double(detuned) * 900 * k);
            for (float& value : tone) {
                value += float(at.imag());
                at *= turn;
            }
        }
    }
    return shaped(std::move(tone), {0, 0.5f, 0.85f, 1, 1, 0.85f, 0.5f, 0});
}

Tone drum(float pitch) {
    Tone tone = shaped(glide(0.34f, [&](float along) { return pitch * (1 + 0.5f * std::exp(-along * 14)); }),
                       {1, 0.6f, 0.34f, 0.18f, 0.09f, 0.04f, 0});
    mix_in(tone, shaped(below(hiss(0.03f, "palm"), 1500), {0, 1, 0.3f, 0}), 0, 0.9f);
    return tone;
}

}  // namespace sounds
