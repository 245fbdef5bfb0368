// The tools of game masters, on five tabs. What he typed and chose stays for the next time.
#pragma once

#include "play/game_masters/game_master.h"
#include "play/game_masters/visibility.h"
#include "windows/game_window.h"

#include <functional>
#include <string>
#include <utility>
#include <vector>

namespace velkor {

// Names by their ids, in the order of a table.
using GmNames = std::vector<std::pair<Id, std::string>>;
// Those whose name has `query` in it, 30 at most; or the one that "12 3", "12,3" or "12/3" names.
GmNames gm_find(std::string_view query, const GmNames& table);

class GmWindow final : public GameWindow {
public:
    explicit GmWindow(GameHost& game);

    // From where he stands. Those who are no game masters are told so.
    void gm_open();

    std::string_view name() const override { return "gm"; }
    Heading heading() const override;
    void build(Column& body) override;

private:
    void add_log(Column& body) const;
    // ---- the tabs
    void add_status(Column& list);
    void add_events(Column& list);
    void add_monsters(Column& list);
    void add_items(Column& list);
    void add_players(Column& list);
    void add_places(Column& list);
    void add_notes(Column& list);

    // A field, a button, and what was found.
    struct Search {
        std::string query;
        GmNames found;
        std::pair<Id, std::string> chosen;
    };
    void add_search(Column& card, const std::string& hint, Search& search, GmNames (*table)(const GameHost&));
    void add_choice_and_count(Column& card, const Search& search, int& count, int most) const;
    void redraw();

    // ---- deeds
    void spawn();
    void preview();
    void remove_chosen();
    void make_item();
    void begin_event(std::string_view operation, const std::string& called);
    // With the name that he typed.
    void with_player(const std::function<void(const std::string&)>& act);
    void make_sure(std::string title, std::string about, std::string yes, std::function<void()> act);
    void say_where();
    void mark();

    GameHost& _game;
    GameMaster& _gm;
    Visibility& _visibility;
    std::string _tab = "st";
    double _rate = 2;
    Search _monsters, _items;
    int _monster_count = 1, _item_count = 1;
    std::string _recipient, _player, _note;
    Id _map;
    int _x = 0, _y = 0, _gate = 0;
    Life _life;
};

}  // namespace velkor
