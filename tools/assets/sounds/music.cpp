#include "assets/sounds/music.h"

#include "assets/sounds/instruments.h"

#include <map>

namespace sounds {
namespace {

// ---- the theme

// A sign for each eighth: a digit is one of the five tones, counted upwards from D, a dot holds it, a dash is silence.
constexpr std::string_view FIRST_HALF = "2.3.5... 4.3.2... 1.2.4.3. 3.....1. 2.3.5... 6..54... 3.4.2.1. 0.....--";
constexpr std::string_view SECOND_HALF = "5..67... 6.5.3... 4..56... 5.4.2... 5..67.8. 7.6.5.3. 4.5.4.3. 1...0.1.";
// A stranger one between them, which leads back to the first.
constexpr std::string_view BETWEEN = "4...5.4. 6....... 7.6.5.4. 3....... 4...5.4. 6...8.6. 4.6.5.4. 3.....--";

struct Note {
    int at = 0, length = 0;  // in eighths
    int tone = 0;
};

std::vector<Note> notes(std::string_view tune) {
    std::vector<Note> all;
    int at = 0;
    for (char sign : tune) {
        if (sign == ' ') {
            continue;
        }
        if (sign == '.') {
            ++all.back().length;
        } else if (sign != '-') {
            all.push_back({at, 1, sign - '0'});
        }
        ++at;
    }
    return all;
}

int key_of(int tone) {
    constexpr int STEPS[] = {0, 2, 4, 7, 9};
    return 62 + 12 * (tone / 5) + STEPS[tone % 5];
}

// One a bar, from its lowest key.
struct Chord {
    int key;
    bool minor = false;

    // 0 is its ground, 1 the third, 2 the fifth, 3 the ground an octave higher...
    int tone(int number) const {
        const int steps[] = {0, minor ? 3 : 4, 7};
        return key + 12 * (number / 3) + steps[number % 3];
    }
};

constexpr Chord D{50}, B_MINOR{47, true}, G{43}, A{45}, E_MINOR{52, true};
constexpr Chord UNDER_FIRST[] = {D, B_MINOR, G, A, D, B_MINOR, A, D};
constexpr Chord UNDER_SECOND[] = {B_MINOR, D, E_MINOR, B_MINOR, D, B_MINOR, G, A};
constexpr Chord UNDER_BETWEEN[] = {G, A, B_MINOR, D, G, A, E_MINOR, A};

// ---- playing it

constexpr int BAR = 8, HALF = 8 * BAR;  // in eighths

class Players {
public:
    // `eighth` in seconds.
    Players(int bars, float eighth) : _eighth(eighth), _dry(float(bars * BAR) * eighth, true), _far(_dry) {}

    // Nobody plays exactly in time, or twice in the same way.
    void play(const Tone& tone, float eighth, float volume, float side, float distance = 0.3f) {
        float at = eighth * _eighth + _dice.real(-0.006f, 0.006f);
        volume *= _dice.real(0.86f, 1.08f);
        _dry.add(tone, at, volume, side);
        _far.add(tone, at, volume * distance, side);
    }

    void strings(int key, float at, float volume, float side, float bright = 0.5f) {
        play(kept(_strings, key + int(bright * 10) * 1000, [&] { return string(pitch_of(key), bright); }), at, volume,
             side);
    }
    void wood(int key, float at, float volume, float side) {
        play(kept(_wood, key, [&] { return xylophone(pitch_of(key)); }), at, volume, side);
    }
    // Each tone slides out of the one before.
    void blow(const std::vector<Note>& tune, int start, float volume, float side, int higher = 0) {
        int before = tune.front().tone;
        for (const Note& note : tune) {
            float pitch = pitch_of(key_of(note.tone) + higher);
            play(flute(pitch, float(note.length) * _eighth * 0.98f, pitch_of(key_of(before) + higher)),
                 float(start + note.at), volume, side, 0.6f);
            before = note.tone;
        }
    }
    // The ground below everything, a chord for each bar.
    void hum(const Chord& chord, int start, float volume) {
        float seconds = float(BAR) * _eighth * 1.5f;
        for (int i = 2; i < 6; ++i) {
            int key = chord.tone(i);
            play(kept(_choir, key, [&] { return choir(pitch_of(key), seconds); }), float(start) - 0.25f * BAR,
                 volume / (i < 4 ? 1.f : 1.8f), i % 2 ? 0.6f : -0.6f, 0.5f);
        }
    }

    Track finish(float fading, float loudness) {
        Track all = _dry;
        all.add(_far.echo(fading), 0.8f);
        all.brighten(1500, 2);
        all.level(loudness);
        return all;
    }

private:
    template <class Make>
    const Tone& kept(std::map<int, Tone>& all, int key, const Make& make) {
        auto [place, is_new] = all.try_emplace(key);
        if (is_new) {
            place->second = make();
        }
        return place->second;
    }

    float _eighth;
    Track _dry, _far;
    Dice _dice{"players"};
    std::map<int, Tone> _strings, _wood, _choir;
};

}  // namespace

Track evening_song() {
    Players players(24, 60 / 68.f / 2);
    std::vector<Note> first = notes(FIRST_HALF), second = notes(SECOND_HALF);
    for (int bar = 0; bar < 24; ++bar) {
        const Chord& chord = bar / 8 == 1 ? UNDER_SECOND[bar % 8] : UNDER_FIRST[bar % 8];
        players.hum(chord, bar * BAR, 0.05f);
        constexpr int UP_AND_DOWN[] = {0, 2, 3, 4, 5, 4, 3, 2};
        for (int i = 0; i < BAR; ++i) {
            int key = chord.tone(UP_AND_DOWN[i]) + (chord.key < 46 ? 12 : 0);
            players.strings(key, float(bar * BAR + i), i == 0 ? 0.2f : 0.12f, i % 2 ? 0.35f : -0.35f, 0.3f);
        }
        players.strings(chord.key - (chord.key > 48 ? 12 : 0), float(bar * BAR), 0.2f, 0, 0.5f);
    }
    for (const Note& note : first) {
        players.strings(key_of(note.tone), float(note.at), 0.42f, -0.12f, 0.6f);
        players.strings(key_of(note.tone), float(2 * HALF + note.at), 0.26f, -0.2f, 0.6f);
    }
    players.blow(second, HALF, 0.15f, 0.15f);
    players.blow(first, 2 * HALF, 0.13f, 0.2f);
    Tone far_bell = bell(pitch_of(86), 2.6f);
    for (int bar : {0, 4, 8, 12, 16, 20}) {
        players.play(far_bell, float(bar * BAR), 0.022f, 0.5f, 1);
    }
    Tone low_gong = gong(pitch_of(50));
    for (int half : {0, 1, 2}) {
        players.play(low_gong, float(half * HALF), 0.1f, -0.3f, 0.6f);
    }
    return players.finish(2.6f, 0.085f);
}

// Whoever hunts hears it for hours: it has seven parts, and one of them is nearly still.
Track walking_song() {
    constexpr int REST = 4, PARTS = 7, BARS = 8;
    constexpr const Chord* UNDER[PARTS] = {UNDER_FIRST, UNDER_SECOND,  UNDER_FIRST, UNDER_SECOND,
                                           UNDER_FIRST, UNDER_BETWEEN, UNDER_FIRST};
    Players players(PARTS * BARS, 60 / 102.f / 2);
    std::vector<Note> first = notes(FIRST_HALF), second = notes(SECOND_HALF), between = notes(BETWEEN);
    Tone low_drum = drum(88), high_drum = drum(170), open = cymbals(false), closed = cymbals(true);
    auto beat = [&](int bar, float start) {
        players.play(low_drum, start, 0.24f, -0.1f, 0.2f);
        players.play(high_drum, start + 3, 0.09f, 0.1f, 0.2f);
        players.play(low_drum, start + 4, 0.15f, -0.1f, 0.2f);
        players.play(high_drum, start + 6, 0.11f, 0.1f, 0.2f);
        if (bar % 4 == 3) {
            players.play(high_drum, start + 7, 0.09f, 0.1f, 0.2f);
        }
        players.play(open, start + 2, 0.007f, 0.5f, 0.5f);
        players.play(closed, start + 6, 0.012f, 0.5f, 0.5f);
    };
    for (int bar = 0; bar < PARTS * BARS; ++bar) {
        const Chord& chord = UNDER[bar / BARS][bar % BARS];
        auto start = float(bar * BAR);
        bool rests = bar / BARS == REST;
        int ground = chord.key - (chord.key > 48 ? 12 : 0);
        players.strings(ground, start, 0.34f, 0, 0.6f);
        players.strings(ground + 7, start + 4, 0.24f, 0, 0.6f);
        for (int i : {1, 3, 5, 7}) {
            int low = i == 3 || i == 7 ? 4 : 3, higher = chord.key < 46 ? 12 : 0;
            players.strings(chord.tone(low) + higher, start + float(i), 0.16f, 0.4f, 0.4f);
            players.strings(chord.tone(low + 1) + higher, start + float(i), 0.1f, 0.45f, 0.4f);
        }
        players.hum(chord, bar * BAR, rests ? 0.05f : 0.022f);
        if (!rests) {
            beat(bar, start);
        }
    }
    auto strike = [&](const std::vector<Note>& tune, int begin, float volume) {
        for (const Note& note : tune) {
            int key = key_of(note.tone);
            players.wood(key, float(begin + note.at), volume, -0.25f);
            players.wood(key + 12, float(begin + note.at), volume * 0.35f, -0.15f);
            // Long tones are struck again and again, softly, an octave apart.
            for (int i = 2; i < note.length * 2 - 1 && note.length > 2; ++i) {
                players.wood(key + (i % 2 ? 12 : 0), float(begin + note.at) + float(i) / 2, volume * 0.22f, -0.2f);
            }
        }
    };
    auto pluck = [&](const std::vector<Note>& tune, int begin, float volume) {
        for (const Note& note : tune) {
            players.strings(key_of(note.tone), float(begin + note.at), volume, -0.12f, 0.7f);
        }
    };
    strike(first, 0, 0.4f);
    players.blow(second, HALF, 0.15f, 0.15f);
    strike(first, 2 * HALF, 0.4f);
    players.blow(first, 2 * HALF, 0.08f, 0.2f);
    strike(second, 3 * HALF, 0.34f);
    players.blow(second, 3 * HALF, 0.1f, 0.2f);
    players.play(bell(pitch_of(86), 2.6f), REST * HALF, 0.03f, 0.5f, 1);
    players.play(bell(pitch_of(81), 2.6f), (REST + 0.5f) * HALF, 0.025f, -0.5f, 1);
    players.blow(between, 5 * HALF, 0.13f, 0.15f);
    pluck(between, 5 * HALF, 0.2f);
    pluck(first, 6 * HALF, 0.44f);
    return players.finish(1.3f, 0.095f);
}

}  // namespace sounds
