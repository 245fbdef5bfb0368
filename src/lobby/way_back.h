// Back to the character who was in the game when the line broke. For a while it is tried by itself, again and again;
// the player may hasten it by signing in, and comes back to the same one. Once it is given up he chooses anew: his
// channel may be full, or his map be what breaks the line.
//
//     if (_way_back.begin(_characters.played())) ...
//     if (_way_back.try_again()) ...             // that try was in vain, but it is not over
//     if (auto him = _way_back.take_up()) ...    // the list of characters is there
#pragma once

#include "engine/base/flow.h"
#include "lobby/account_characters.h"

#include <optional>
#include <string>

namespace velkor {

class WayBack {
public:
    WayBack();
    WayBack(const WayBack&) = delete;
    WayBack& operator=(const WayBack&) = delete;

    // False when he has come back often enough, and the line has broken each time at once.
    bool begin(PlayedCharacter whom);
    // Seconds until the first try.
    double pause() const { return _pause; }
    // False when nobody is on his way by himself, or the time for it is over.
    bool try_again();
    bool goes_by_itself() const { return _until.has_value(); }
    // Somebody was let in. True when his character is taken up without another question.
    bool leads_to(const std::string& account);
    std::optional<PlayedCharacter> take_up();

    // Somebody else signs in.
    void take_over() { _until.reset(); }
    // He stands in the world.
    void arrive();
    // True when somebody still counted on it.
    bool give_up();

private:
    Task<> see_whether_it_holds();

    PlayedCharacter _whom;
    bool _is_next = false;         // to be taken up from the next list of characters
    std::optional<double> _until;  // when it is no longer tried by itself
    bool _is_expected = false;     // neither there nor given up
    double _pause = 0;             // grows until the line holds
    Life _holding;
    Life _life;
};

}  // namespace velkor
