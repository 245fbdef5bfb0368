// What the player has promised to whom, how far that has come, and what he gets for it.
//
// A way to those who have more to do for him shows as soon as somebody gave the key "QUEST_GIVERS" something to do, see
// menu_entry.h.
#pragma once

#include "core/game_host.h"
#include "core/quests.h"
#include "windows/game_window.h"

#include <string>
#include <vector>

namespace velkor {

class QuestWindow final : public GameWindow {
public:
    explicit QuestWindow(GameHost& game);

    std::string_view name() const override { return "quest"; }
    Heading heading() const override;
    void opened() override;
    void build(Column& body) override;

private:
    std::vector<int64_t> listed() const;
    void add_list(Row& to, const std::vector<int64_t>& quests);
    void add_details(Row& to);
    void add_step(Column& to, const QuestProgress& progress) const;
    void add_deeds(Column& to, const QuestProgress& progress);
    void add_guide(Control& to);
    void give_up();
    // Every line of the last step is ticked off.
    bool all_done(const QuestProgress& progress) const;

    GameHost& _game;
    int64_t& _chosen = _game.quests.looked_at;
    std::string _tab = "prog";
    Life _life;
};

}  // namespace velkor
