// The page of the club's members, each with a menu of what the player may do with him.
#pragma once

#include "core/game_host.h"
#include "core/prompts.h"
#include "engine/base/value.h"
#include "engine/ui/containers.h"

#include <vector>

namespace velkor {

class MemberTab {
public:
    explicit MemberTab(GameHost& game) : _game(game) {}
    void build(Column& body);

private:
    // The online ones first, then by rank.
    std::vector<int64_t> in_order() const;
    std::string about(const Value& member) const;
    void mem_menu(const Value& member);
    std::vector<Prompts::Choice> mem_acts(const Value& member);
    void grade_ask(const Value& member);
    void ask_to_kick(const Value& member);

    GameHost& _game;
};

}  // namespace velkor
