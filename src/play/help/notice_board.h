// What the service wants to tell everybody: announcements and promotions. They show when the player first comes into
// the world, those that he knows already only from the menu: "NOTICE".
//
//     game.part<NoticeBoard>().open(true);                      // all of them, also those hidden for today
//     game.part<NoticeBoard>().show(list(reply, "list"));
#pragma once

#include "core/game_host.h"
#include "engine/base/event.h"
#include "engine/base/flow.h"
#include "engine/base/ref.h"
#include "engine/base/value.h"
#include "engine/render/texture.h"

#include <map>
#include <string>
#include <vector>

namespace engine {
class Column;
class Row;
}  // namespace engine

namespace velkor {

class Dialog;

class NoticeBoard {
public:
    explicit NoticeBoard(GameHost& game);

    // Once in a run it happens by itself.
    bool asked = false;
    // Silent when the service has nothing to say, or doesn't answer.
    void open(bool all);
    // The time is what the server says that it is, in seconds since 1970.
    void show(List notices, double server_says = 0);

    // "**so**" becomes bold; other markup counts as text.
    static std::string markup_of(std::string_view body);

private:
    Task<> ask(bool all);
    bool is_wanted(const Value& notice) const;

    void build(Column& body);
    void build_foot(Column& foot);
    void see(const Value& notice);
    void add_picture(Column& to, const std::string& address);
    void add_turning(Row& row);
    void add_link(Column& to, const Value& notice);
    void turn(int by);
    void leave();

    Task<> fetch_picture(std::string address);
    Task<> report(std::string kind, List ids);
    void remember(std::string_view what, const Value& notice);

    GameHost& _game;
    Record _known;  // "seen:" and "hide:" with a notice's key: on which day
    // ---- those on the screen
    List _notices;
    size_t _at = 0;
    bool _not_today = false;
    List _viewed;  // ids
    std::map<std::string, TexturePtr> _pictures;
    Ref<Dialog> _dialog;
    Life _asking;
    Life _life;
};

}  // namespace velkor
