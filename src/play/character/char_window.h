// The own character: what it wears, its stats and its skills, a tab for each.
//
//     game.part<CharWindow>().mc_open(CharWindow::SKILLS);
//
// What the tabs do is in equipment_tab.h, stats_tab.h and skills_tab.h; the numbers are in char_nums.h.
#pragma once

#include "core/game_host.h"
#include "play/character/equipment_tab.h"
#include "play/character/skills_tab.h"
#include "play/character/stats_tab.h"
#include "windows/game_window.h"

#include <string>

namespace velkor {

class World;

class CharWindow final : public GameWindow {
public:
    static constexpr char EQUIPMENT[] = "eq", STATS[] = "st", SKILLS[] = "sk";

    explicit CharWindow(GameHost& game);

    // Points that were given out but not confirmed are forgotten; levels of skills are not.
    void mc_open(std::string tab);

    std::string_view name() const override { return "mc"; }
    Heading heading() const override;
    void build(Column& body) override;

private:
    void follow_looks(World& world);
    void ask_for_info();

    GameHost& _game;
    std::string _tab = STATS;
    EquipmentTab _equipment;
    StatsTab _stats;
    SkillsTab _skills;
    Life _life;
};

}  // namespace velkor
