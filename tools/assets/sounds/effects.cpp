#include "assets/sounds/effects.h"

#include "assets/sounds/instruments.h"

#include <cmath>

namespace sounds {
namespace {

// ---- pieces

// Something soft and heavy: a short low tone that falls.
Tone thump(float from, float to, float seconds) {
    return shaped(glide(seconds, [=](float along) { return mix(to, from, std::exp(-along * 7)); }),
                  {1, 0.75f, 0.45f, 0.25f, 0.12f, 0.05f, 0});
}

// A puff of noise around a pitch.
Tone puff(float pitch, float seconds, std::string_view seed, float narrow = 1.2f) {
    return shaped(around(hiss(seconds, seed), {pitch, pitch * 0.7f}, narrow), {0, 1, 0.6f, 0.3f, 0.14f, 0.05f, 0});
}

// Air that is cut: the pitches are those at its beginning, middle and end.
Tone swish(float seconds, const std::vector<float>& pitches, std::string_view seed) {
    return shaped(around(hiss(seconds, seed), pitches, 2.2f), {0, 0.16f, 0.5f, 1, 0.7f, 0.3f, 0.1f, 0});
}

// Pitches one after the other.
Tone run(const std::vector<int>& keys, float apart, Tone (*instrument)(float pitch)) {
    Tone all;
    for (size_t i = 0; i < keys.size(); ++i) {
        mix_in(all, instrument(pitch_of(keys[i])), float(i) * apart);
    }
    return all;
}

Tone small_bell(float pitch) { return bell(pitch, 1.1f); }

// ---- moving

Tone fall() {
    Tone all = shaped(glide(0.42f, [](float along) { return 620 - 400 * along + 14 * std::sin(along * 60); }),
                      {0, 0.5f, 0.5f, 0.45f, 0.3f, 0});
    mix_in(all, thump(130, 52, 0.26f), 0.42f, 1.1f);
    mix_in(all, puff(500, 0.22f, "dust"), 0.43f, 0.9f);
    return all;
}

// ---- fighting

Tone swing_light() { return swish(0.24f, {700, 2600, 1200}, "light swing"); }

Tone swing_heavy() {
    Tone all = swish(0.4f, {260, 1100, 380}, "heavy swing");
    mix_in(all, swish(0.4f, {130, 420, 160}, "heavy air"), 0, 0.7f);
    return all;
}

Tone bow_shot() {
    Tone all = shaped(string(196, 0.75f), {1, 0.3f, 0.1f, 0.03f, 0.01f, 0, 0, 0, 0, 0, 0, 0, 0, 0});
    mix_in(all, swish(0.28f, {1400, 3600, 2200}, "arrow"), 0.01f, 0.5f);
    return all;
}

Tone pop_shot() {
    Tone all = shaped(glide(0.06f, [](float along) { return 330 + 900 * along; }), {0, 1, 0.9f, 0.5f, 0.15f, 0});
    mix_in(all, puff(1300, 0.1f, "cork"), 0.02f, 0.7f);
    mix_in(all, thump(190, 110, 0.09f), 0, 0.5f);
    return all;
}

Tone cast() {
    Tone all = shaped(around(hiss(0.9f, "magic"), {600, 1500, 4200}, 3), {0, 0.2f, 0.5f, 0.8f, 0.5f, 0.2f, 0});
    mix_in(all, run({74, 78, 81, 86, 90}, 0.075f, small_bell), 0.06f, 0.5f);
    return all;
}

// Loud for longer: what is short has to stand out from everything else.
Tone dense(Tone tone) {
    for (float& value : tone) {
        value = std::tanh(1.6f * value);
    }
    return tone;
}

// What a phone's small speaker gives of a hit: it has nothing below 500 Hz.
Tone slap(float seconds, std::string_view seed) {
    Tone all = puff(1500, seconds, seed, 1);
    mix_in(all, ring({{640, 0.5f, 0.11f}, {1180, 0.34f, 0.08f}, {2300, 0.16f, 0.05f}}), 0.002f);
    return all;
}

Tone hit_soft() {
    Tone all = thump(210, 92, 0.13f);
    mix_in(all, slap(0.1f, "soft hit"), 0, 4.5f);
    return dense(std::move(all));
}

Tone hit_hard() {
    Tone all = thump(170, 54, 0.24f);
    mix_in(all, slap(0.15f, "hard hit"), 0, 4.5f);
    mix_in(all, ring({{410, 0.5f, 0.12f}, {980, 0.3f, 0.07f}}), 0.004f);
    return dense(std::move(all));
}

// Surprised rather than hurt.
Tone mob_hurt() {
    Tone voice(0);
    for (int k = 1; k <= 4; ++k) {
        auto n = float(k);
        mix_in(voice, glide(0.2f, [=](float along) { return n * (760 - 300 * along + 26 * std::sin(along * 34)); }), 0,
               0.8f / (n * n));
    }
    return shaped(std::move(voice), {0, 1, 0.9f, 0.7f, 0.4f, 0.1f, 0});
}

// ---- things

// Far away, behind the hills.
Tone thunder() {
    Tone rumble = below(below(hiss(4.2f, "thunder"), 240), 420);
    Dice dice("rolling");
    std::vector<float> rolling{0, 1};
    for (int i = 1; i < 26; ++i) {
        rolling.push_back(dice.real(0.35f, 1) * std::pow(1 - float(i) / 26, 1.2f));
    }
    rolling.push_back(0);
    Tone all = shaped(std::move(rumble), rolling);
    mix_in(all, shaped(around(hiss(1.1f, "crack"), {1800, 1100, 500}, 1), {0, 1, 0.3f, 0.6f, 0.25f, 0.1f, 0}), 0.02f,
           0.15f);
    return all;
}

Tone coins() {
    Tone all;
    float at = 0;
    for (float pitch : {2350.f, 2790.f, 3520.f}) {
        mix_in(all, ring({{pitch, 1, 0.4f}, {pitch * 1.47f, 0.5f, 0.25f}, {pitch * 2.31f, 0.25f, 0.12f}}), at, 0.7f);
        at += 0.062f;
    }
    return all;
}

Tone breaks() {
    Tone all = puff(1900, 0.09f, "crack");
    mix_in(all, thump(240, 110, 0.1f), 0, 0.8f);
    Dice dice("shards");
    for (int i = 0; i < 8; ++i) {
        float pitch = dice.real(1100, 3400);
        mix_in(all, ring({{pitch, 1, 0.12f}, {pitch * 2.4f, 0.4f, 0.05f}}),
               0.04f + 0.42f * std::pow(float(i) / 8, 1.4f), 0.35f / (1 + float(i) * 0.3f));
    }
    return all;
}

// ---- news

Tone success() {
    Tone all = run({74, 78, 81, 86}, 0.085f, xylophone);
    mix_in(all, run({86, 90}, 0.085f, small_bell), 0.255f, 0.3f);
    return all;
}

Tone failure() { return below(run({76, 74}, 0.14f, xylophone), 2800); }

Tone falls_back() {
    Tone all;
    float at = 0, before = pitch_of(74);
    for (int key : {74, 71, 69, 66}) {
        float pitch = pitch_of(key), length = key == 66 ? 0.7f : 0.2f;
        mix_in(all, flute(pitch, length, before), at, 0.7f);
        before = pitch;
        at += length;
    }
    return all;
}

Tone level_up() {
    Tone all = run({62, 66, 69, 74, 78, 81}, 0.09f, xylophone);
    mix_in(all, run({86, 90, 93}, 0.05f, small_bell), 0.54f, 0.4f);
    for (int key : {62, 69, 74, 78}) {
        mix_in(all, string(pitch_of(key), 0.5f), 0.54f, 0.4f);
    }
    mix_in(all, shaped(around(hiss(1.2f, "glitter"), {3000, 7000}, 4), {0, 0.4f, 1, 0.5f, 0.2f, 0}), 0.2f, 0.16f);
    return all;
}

}  // namespace

const std::vector<Effect>& effects() {
    static const std::vector<Effect> ALL{
        {"fall", fall, 0.45f},
        {"swing_light", swing_light, 0.3f},
        {"swing_heavy", swing_heavy, 0.38f},
        {"bow_shot", bow_shot, 0.4f},
        {"pop_shot", pop_shot, 0.45f},
        {"cast", cast, 0.4f},
        {"hit_soft", hit_soft, 0.45f},
        {"hit_hard", hit_hard, 0.4f},
        {"mob_hurt", mob_hurt, 0.32f},
        {"thunder", thunder, 0.55f},
        {"level_up", level_up, 0.5f},
        // Known by number.
        {"07000570", coins, 0.3f},
        {"06000199", success, 0.42f},
        {"06000195", failure, 0.3f},
        {"06000211", breaks, 0.4f},
        {"02000207", falls_back, 0.22f},
    };
    return ALL;
}

Tone finished(const Effect& effect) {
    Tone tone = effect.make();
    auto louder = [](float than) { return [than](float value) { return std::abs(value) > than; }; };
    float highest = std::abs(*std::ranges::max_element(tone, {}, [](float value) { return std::abs(value); }));
    auto end = std::find_if(tone.rbegin(), tone.rend(), louder(highest * 0.002f)).base();
    tone.erase(end, tone.end());
    // Nothing may end with a click.
    size_t fading = std::min(tone.size(), samples(0.01f));
    for (size_t i = 0; i < fading; ++i) {
        tone[tone.size() - 1 - i] *= float(i) / float(fading);
    }
    for (float& value : tone) {
        value *= effect.peak / highest;
    }
    return tone;
}

}  // namespace sounds
