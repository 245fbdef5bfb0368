// A conversation with a villager: what he says, and what one may answer. It opens when the server says that he is ready
// to talk. What an answer does beyond words is in villager_service.h.
#pragma once

#include "core/game_host.h"
#include "play/villagers/villager_service.h"
#include "windows/game_window.h"

namespace velkor {

class TalkWindow final : public GameWindow {
public:
    explicit TalkWindow(GameHost& game);

    std::string_view name() const override { return "talk"; }
    Heading heading() const override { return {_villager.name("NPC")}; }
    float most_width() const override { return 480; }
    void build(Column& body) override;

private:
    void talk_open(Id kind);
    void add_answer(Column& to, Asked asked);
    void choose(const Asked& asked);
    void go_on(int64_t dialogue);
    void serve(const Asked& asked);
    void ask_for_quests(const Asked& asked);

    GameHost& _game;
    Villager _villager;
    int64_t _dialogue = 1;
    int _said = 0;  // so many times he has spoken
    Life _life;
};

}  // namespace velkor
