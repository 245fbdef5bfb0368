// The management of the own club: what it is, its members, wars and allies, its grades and its mark.
//
//     game.part<ClubDialog>().open();                              // where the player was last
//     game.part<ClubDialog>().open("war");
#pragma once

#include "core/game_host.h"
#include "engine/base/ref.h"
#include "play/clubs/info_tab.h"
#include "play/clubs/member_tab.h"
#include "windows/dialog.h"

#include <string>
#include <string_view>

namespace velkor {

class ClubDialog {
public:
    explicit ClubDialog(GameHost& game);

    // "info", "mem", "war", "ally" or "manage"; nothing stays at the last one.
    void open(std::string_view tab = "");

private:
    void add_head(Column& head);
    void add_foot(Column& foot);
    void choose(const std::string& tab);
    void build(Column& body);
    void add_wars(Column& body);
    void add_allies(Column& body);
    void add_management(Column& body);
    void add_end(Column& card);
    void redraw();

    GameHost& _game;
    InfoTab _info;
    MemberTab _members;
    std::string _tab = "info";
    Ref<Dialog> _dialog;
    Life _life;
};

}  // namespace velkor
