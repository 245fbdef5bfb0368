// Who looks for company, and who has a place left in a party. The server writes the whole page and hears which button
// was pressed; whoever asks to join the own party is invited by himself. It opens with the menu's "PARTYFIND".
//
//     game.part<PartyFinder>().open();
#pragma once

#include "core/game_host.h"
#include "engine/base/event.h"
#include "engine/base/flow.h"
#include "engine/base/ref.h"
#include "engine/base/value.h"
#include "engine/ui/containers.h"
#include "service/feed.h"
#include "style/vk_theme.h"

#include <map>
#include <set>
#include <string>
#include <vector>

namespace velkor {

class Dialog;
class KitButton;

class PartyFinder {
public:
    explicit PartyFinder(GameHost& game);

    void open();

private:
    Task<> keep_asking();
    void ask();
    void press(const std::string& command);
    void send(const Record& more);

    void take(const Value& m);
    // The page answers a press of the player's own, or comes by itself.
    void read(const FeedLine& line, bool by_finger);
    void invite(int64_t character, bool by_finger);
    void tell(const std::string& news) const;
    void redraw();

    // ---- the page
    void add_head(Column& to);
    void build(Column& body);
    void add_foot(Column& to);
    void add_notice(Column& to, const FeedLine& line);
    void add_pager(Column& to, const FeedLine& pager);
    // They sleep while the server works on what was pressed.
    Own<KitButton> button(const std::string& label, const std::string& command, BoxKind kind);
    // Nothing without a label, or without something to send.
    void add_button(Control& to, const std::string& label, const std::string& command, BoxKind kind);

    GameHost& _game;
    std::vector<FeedLine> _lines;        // of the last whole page
    int64_t _mode = 0;                   // how busy it is, from 0 to 2
    std::set<std::string> _seen;         // notices, by their ids
    std::map<int64_t, double> _invited;  // characters, and when
    std::string _typed;
    double _asked = -1e9;
    double _until_next;     // seconds
    bool _pressed = false;  // and the page that answers hasn't come
    Ref<Dialog> _dialog;
    Life _life;
};

}  // namespace velkor
