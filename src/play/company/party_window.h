// Who is in the own party, and by which rules it shares what it finds.
#pragma once

#include "core/game_host.h"
#include "windows/game_window.h"

namespace velkor {

class PartyWindow final : public GameWindow {
public:
    explicit PartyWindow(GameHost& game);

    std::string_view name() const override { return "party"; }
    Heading heading() const override;
    void build(Column& body) override;

private:
    void add_member(Column& to, const Value& member);
    void ask_for_rule(size_t which);

    GameHost& _game;
};

}  // namespace velkor
