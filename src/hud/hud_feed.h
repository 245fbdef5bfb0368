// Keeps what the HUD shows in step with the game: the target, the map, skills and their rests, the potion slots,
// the own character, what holds on it, its party, and quests.
//
//     feed.build(phone);
//     bag.changed.connect(life, [&] { feed.refresh_pots(); });
#pragma once

#include "core/own_character.h"
#include "hud/phone.h"

#include <string>

namespace velkor {

class Bag;
class BuffRow;
class DamageNumbers;
class Party;
class Quests;
struct CurrentWorld;

class HudFeed {
public:
    struct Neighbours {
        const CurrentWorld& now;
        OwnCharacter& own_character;
        const Bag& bag;
        const Quests& quests;
        const Party& party;
    };
    explicit HudFeed(const Neighbours& neighbours) : _at(neighbours) {}

    void build(Phone& phone);

    // The numbers of a fight; behind everything else.
    DamageNumbers& numbers() const { return *_numbers; }

    // The player stands in a new world.
    void enter();
    // Once a frame there.
    void tick(double seconds);

    // ---- the ten buttons for skills, of which there are several pages
    static constexpr int PAGES = 4;
    void next_page();
    int skill_page() const { return _skill_page; }
    // The skill on a button, empty without one.
    std::string slot_key(int64_t button) const;
    void refresh_skills();

    void show_again(OwnCharacter::What what);
    void refresh_pots();
    void refresh_status();
    void refresh_buffs();
    void refresh_quests();
    // Who leads the player to a quest says here which one it is, and how far they are; nothing when it is over.
    void set_guide(std::optional<int64_t> quest, std::string status);
    const std::string& guide_status() const { return _guide_status; }
    void refresh_party();

private:
    void refresh_target();
    void refresh_place();

    Neighbours _at;
    Phone* _phone = nullptr;
    DamageNumbers* _numbers = nullptr;
    BuffRow* _buffs = nullptr;
    int _skill_page = 0;
    std::optional<int64_t> _guided_to;
    std::string _guide_status;
    double _since_refresh = 0;
};

}  // namespace velkor
