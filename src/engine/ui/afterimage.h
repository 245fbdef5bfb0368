// What the player has just seen. The eye and the hand take longer than the screen, so who presses something means what
// lay there a blink ago: where that was something else, the press does nothing. It doesn't matter whether a thing was
// opened, built anew, moved or uncovered. A part of the Ui.
#pragma once

#include "engine/base/math.h"

#include <cstddef>
#include <optional>
#include <vector>

namespace engine {

class Control;

class Afterimage {
public:
    static constexpr double BLINK = 0.35;

    // Whenever somebody lies elsewhere than before. Who has changed it himself, by a tap or a key, knows what comes:
    // then only a second tap in the same place has to wait.
    void look(const Control& root, std::optional<Vec2> tapped);
    // He has moved all of it with his finger.
    void forget() { _moments.clear(); }
    // What he has tapped there was done, and maybe nothing shows it: it isn't done again by the next quick tap.
    void has_done(Vec2 tapped);
    // What acts there had been there for a whole blink when the finger came down.
    bool holds(Vec2 pixel, double pressed_at) const;

private:
    struct Seen {
        Rect place;
        size_t meaning;
        bool operator==(const Seen&) const = default;
    };
    using Picture = std::vector<Seen>;  // in the order of drawing
    struct Moment {
        double since;
        Picture picture;
        std::optional<Vec2> tapped;
    };
    struct Above;

    static void add(const Control& control, Above above, Picture& picture);
    static size_t meaning_at(const Picture& picture, Vec2 pixel);

    std::vector<Moment> _moments;  // the first may be older than a blink, the last is now
    Picture _spare;                // its memory is used again
    Vec2 _done_there;
    double _done_at = -BLINK;
};

}  // namespace engine
