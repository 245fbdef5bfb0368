// The skills of the class: levels are picked, and then learned in one go; what can be used is laid on a button of the
// HUD.
#pragma once

#include "core/game_host.h"
#include "engine/ui/containers.h"
#include "play/character/skill_tree.h"
#include "windows/deeds.h"

#include <string>

namespace velkor {

class GameWindow;

class SkillsTab {
public:
    SkillsTab(GameHost& game, GameWindow& window);

    void build(Column& body);
    // Another character has come.
    void forget();
    // The server may have taken points away: what was picked last goes first.
    void fit();
    // No button is being chosen any more.
    void stop_binding() { _pick.clear(); }

private:
    // Until the answer comes, what was confirmed shows as it was picked: no point seems to be free again.
    bool is_on_its_way() const { return _deeds.running(CONFIRM); }
    const SkillBatch& batch() const { return is_on_its_way() ? _confirmed : _picked; }
    SkillTree tree() const;

    void add_pages(Column& to, const SkillTree& tree);
    void add_list(Column& to, const SkillTree& tree, int64_t left);
    void add_skill(Column& to, const SkillTree& tree, const SkillTree::Row& row, int64_t left);
    void add_texts(Control& to, const SkillTree::Row& row, const std::string& missing) const;
    void add_foot(Column& to, int64_t left);
    void show_tip(const std::string& key);
    Task<> commit();

    void add_picker(Column& body);
    void set_slot(int slot);

    GameHost& _game;
    GameWindow& _window;
    int _page = 0;
    static constexpr char CONFIRM[] = "confirm skills";
    SkillBatch _picked, _confirmed;
    std::string _pick;  // the skill that gets a button
    Deeds _deeds;
    Life _life;
};

}  // namespace velkor
