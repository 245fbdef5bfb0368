// Activities that the client knows nothing about: the server describes each as lines of text, with at most one field to
// type into and four buttons, and hears which of them was pressed.
//
//     auto& activity = game.part<Activity>();
//     activity.ask();                                          // at most every ten seconds
//     if (activity.on) show_button(activity.unread);
//     activity.press("greet", "สายฝน");
#pragma once

#include "core/game_host.h"
#include "engine/base/event.h"
#include "engine/base/value.h"
#include "service/feed.h"

#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace velkor {

class Activity {
public:
    explicit Activity(GameHost& game);

    std::vector<FeedLine> lines;  // of the last feed
    std::string url;              // its page in the web
    bool on = false;              // there is an activity at the moment
    bool unread = false;          // something was told while nobody looked

    void ask();
    // Right now.
    void refresh();
    // Until the next feed, which says what came of it.
    Task<> press(std::string command, std::string typed);

private:
    void take(const Value& m);
    void read(const FeedLine& line);
    void tell(const std::string& id, const std::string& notice);

    GameHost& _game;
    std::set<std::string> _seen;  // notices, by their ids
    double _last = -1e9;          // when the server was asked
    Life _life;
};

}  // namespace velkor
