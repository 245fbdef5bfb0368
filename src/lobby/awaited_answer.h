// What the server still owes whoever is on his way into the game. It is one answer at a time, and it may take only so
// long.
//
//     _answer.expect(Awaited::JOIN);
//     _answer.came(Awaited::JOIN);                                       // it is there, or a refusal
//     _answer.missing.connect(life, [this](Awaited, bool again) { ... });  // the server is silent
#pragma once

#include "engine/base/event.h"

#include <cstdint>

namespace velkor {

using namespace engine;

enum class Awaited : uint8_t {
    NOTHING,
    WAY_IN,    // whatever leads from the sign-in to the list of characters
    NEWCOMER,  // the list with the character that was just created
    // What becomes of a wish.
    CREATION,
    DELETION,
    JOIN,
};

class AwaitedAnswer {
public:
    static constexpr double PATIENCE = 20;  // seconds; connections have a shorter limit of their own
    static constexpr double ENDLESS = 1e9;  // where others watch the time, or the player does

    // In place of the one that was awaited before.
    void expect(Awaited answer, double patience = PATIENCE);
    bool is(Awaited answer) const { return _awaited == answer; }
    // Until then there is no second one.
    bool is_to_a_wish() const { return _awaited >= Awaited::CREATION; }
    // One that comes late, to an earlier wish, leaves the present one waiting.
    void came(Awaited answer);
    // Nobody waits any more.
    void stop();
    // Nor was the server silent: it has just spoken, or the connection is a new one.
    void reset();

    // None came, for the first time since the server was last heard on this connection or again.
    Event<Awaited, bool> missing;

private:
    Task<> wait(double patience);

    Awaited _awaited = Awaited::NOTHING;
    bool _was_silent = false;
    Life _patience;
};

}  // namespace velkor
