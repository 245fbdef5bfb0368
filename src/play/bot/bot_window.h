// How the bot plays, and its switch. What is changed here counts at once, also while it runs, and is saved at once.
#pragma once

#include "core/game_host.h"
#include "windows/game_window.h"

namespace velkor {

class Bot;

class BotWindow final : public GameWindow {
public:
    explicit BotWindow(GameHost& game);
    std::string_view name() const override { return "bot"; }
    Heading heading() const override;
    void build(Column& body) override;
    void opened() override;

    // "gen", "hunt", "skill" or "buff"; it reopens where it was.
    std::string bot_tab = "gen";

private:
    Task<> keep_up();
    void add_general(Column& list);
    void add_potion(Column& card, size_t gauge);
    void add_safety(Column& card);
    void add_q_boxes(Column& card);
    void add_hunting(Column& list);
    void add_monsters(Column& card);
    void add_attacks(Column& list);
    void add_buffs(Column& list);
    void add_buff(Column& card, size_t rule);
    void add_footer(Column& body);

    // Ten places of a page of skills.
    struct SlotGrid {
        int page, columns;
        float side;
        std::function<bool(int)> is_on;
        std::function<void(int)> tapped;
    };
    void add_slots(Column& card, const SlotGrid& grid);

    // A change of the settings, after which the window may look different.
    template <class T>
    std::function<void(T)> to(T& setting, bool redraw = false);
    void save(bool redraw = false);
    std::vector<std::string> monsters_around() const;
    std::string potion_in(int slot) const;

    GameHost& _game;
    Bot& _bot;
    Life _life, _shown;
};

}  // namespace velkor
