// The player's friends, who of them is here, and whom he doesn't want to hear.
#pragma once

#include "core/game_host.h"
#include "windows/game_window.h"

#include <string>
#include <vector>

namespace velkor {

class FriendWindow final : public GameWindow {
public:
    explicit FriendWindow(GameHost& game);

    std::string_view name() const override { return "friend"; }
    Heading heading() const override;
    void opened() override;
    void build(Column& body) override;

private:
    void add_name_field(Column& to);
    // By their names, those who are online first.
    std::vector<std::string> listed() const;
    void add_one(Column& to, const std::string& name);
    std::string about(const Value& record) const;

    GameHost& _game;
    std::string _tab = "friend";
    std::string _written;
    Life _life;
};

}  // namespace velkor
