// What the bot does while all is well: it keeps up what strengthens the character, picks up, chooses a monster, and
// fights it with skills and blows. One step of it at a time.
//
//     hunt.begin(place);                                       // it stays around there
//     hunt.go_on(world);                                       // four times a second
#pragma once

#include "engine/base/ref.h"
#include "play/bot/bot_loot.h"

#include <array>
#include <string>
#include <unordered_map>

namespace velkor {

class Actor;
class World;

class BotHunt {
public:
    BotHunt(GameHost& game, const BotSettings& settings) : loot(game, settings), _game(game), _s(settings) {}

    BotLoot loot;
    std::string status;  // what it does, in a word for the player

    void begin(Vec3 anchor);
    Vec3 anchor() const { return _anchor; }
    void go_on(World& world);

    // True for the monster that it was after.
    bool killed(const Actor& prey);
    // The server refused a skill: what it lacks doesn't come back at once.
    void rest_skill(const std::string& key);
    // The player has something else to do with the character.
    void rest() {
        _engaged = {};
        status = "รอคุณอยู่ ทำต่อเมื่อคุณว่าง";
    }
    // The character died, and everything is different now.
    void let_go() {
        _engaged = {};
        _buff_at = {};
    }

private:
    void clean_up(const World& world);
    bool strengthen();
    bool hit_me(const World& world, const Actor& monster) const;
    // Whether the monster that it fights is still one.
    bool goes_on(const World& world, const Actor& target) const;
    Actor* choose(const World& world) const;
    void go_home(World& world);
    // False when nothing comes of it.
    bool gets_on(World& world, Actor& target);
    bool use_skill(const World& world, const Actor& target);
    bool is_buff(int slot) const;

    GameHost& _game;
    const BotSettings& _s;
    Vec3 _anchor;

    struct Engaged {
        Ref<Actor> monster;
        int64_t hp = 0;
        double at = 0;  // when it last lost some
    };
    Engaged _engaged;
    std::unordered_map<int64_t, double> _ignore;       // monsters, and until when
    std::unordered_map<std::string, double> _refused;  // skills, and until when
    std::array<double, 3> _buff_at{};                  // not before
    int _atk_rot = 0;                                  // where the next look for a skill begins
    double _last_attack = 0;
    double _home_at = 0;
    double _purge_at = 0;
};

}  // namespace velkor
