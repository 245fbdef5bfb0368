// The own club and its members. Other files add what can be done there: see club_actions.h.
#pragma once

#include "core/game_host.h"
#include "play/clubs/club.h"
#include "windows/game_window.h"

#include <vector>

namespace velkor {

class ClubWindow final : public GameWindow {
public:
    explicit ClubWindow(GameHost& game);

    std::string_view name() const override { return "club"; }
    Heading heading() const override;
    void build(Column& body) override;

private:
    void add_club(Column& to);
    // Those who are online first, then by their levels.
    std::vector<int64_t> listed() const;
    void add_member(Column& to, int64_t id);
    std::string about(const Value& member) const;
    void ask_to_kick(int64_t id);

    GameHost& _game;
    Club& _club;
};

}  // namespace velkor
