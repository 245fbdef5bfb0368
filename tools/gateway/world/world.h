// The world of the practice game: maps on channels, and the heroes who act in them. What heroes can do is added by
// parts, one for each subject, and each is its own .cpp file and nothing else:
//
//     #include "gateway/world/world.h"
//
//     namespace gateway {
//     namespace {
//
//     class Greetings {
//     public:
//         explicit Greetings(World& world) { world.on("wave", this, &Greetings::wave); }
//
//     private:
//         void wave(Hero& hero, const Value& command) {
//             hero.announce({{"t", "wave"}, {"gaea", hero.number}, {"hand", at(command, "hand")}, {"n", ++_waved}});
//         }
//         int _waved = 0;  // parts live as long as the world
//     };
//     const WorldPart<Greetings> MADE;
//
//     }  // namespace
//     }  // namespace gateway
//
// They are made in any order, so none may count on hearing of something before another one does. The players' clients
// send these commands, and so do the practice players who walk about by themselves.
#pragma once

#include "engine/base/event.h"
#include "engine/base/parts.h"
#include "gateway/answers.h"
#include "gateway/world/area.h"
#include "gateway/world/hero.h"
#include "gateway/world/timetable.h"

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace gateway {

class Fellow;
class Accounts;
class Gateway;

class World {
public:
    explicit World(Gateway& gateway);
    ~World();

    // Heard only from those who are in the world. For one of a family: "x45/partyAuth".
    using Deed = std::function<void(Hero&, const Value&)>;
    void on(std::string command, Deed deed);
    void on(std::string command, void (*deed)(World&, Hero&, const Value&));
    // The same for a function of a part, with the command or without it:  world.on("wave", this, &Greetings::wave);
    template <class T, class Function>
    void on(std::string command, T* part, Function T::* deed) {
        on(std::move(command), Deed([part, deed](Hero& hero, const Value& m) {
               if constexpr (std::invocable<Function T::*, T*, Hero&, const Value&>) {
                   (part->*deed)(hero, m);
               } else {
                   (part->*deed)(hero);
               }
           }));
    }
    void act(Hero& hero, const Value& command) const;

    // A new hero stands on his map: comes once for each, so this is the place to connect to his events.
    Event<Hero&> arrived;
    // His player's client shows the map. After a broken connection it says so again, and the hero is the same.
    Event<Hero&> landed;
    // His player has ended the game, and he is gone from the map.
    Event<Hero&> left;

    // Somebody goes through a gate. Who keeps him out may let him in later.
    Event<Hero&, const Value&, bool&> at_gate;

    // What happens by itself.
    Timetable timetable;

    // The one object of a class that is a part of this world.
    template <class T>
    T& part() {
        return _parts.get<T>(*this);
    }

    // To another place, maybe on another map, whose client then lands anew.
    void send_to(Hero& hero, const Value& map, Vec3 place);
    Area* area(int64_t channel, const Value& map);
    // By a game master. Only for one who has a player.
    void kick(Hero& hero);
    // What is kept and belongs to nobody alone.
    Record& common(std::string_view part) const;
    Accounts& accounts() const;
    // Wherever he is; null when he isn't in the world.
    Hero* hero(std::string_view called) const;
    Hero* hero(int64_t id) const;  // of the character
    std::vector<Hero*> heroes() const;
    // To every player.
    void say_all(const Value& event) const;

private:
    void land(Player& player);
    // He walks where he isn't: word of his journey got lost, or his of the arrival.
    static void remind(Player& player);
    void leave(Player& player);
    Hero* hero_of(const Player& player) const;
    void tick(double seconds);
    void change_weather(double seconds);
    void say_weather(Player& to) const;

    Gateway& _gateway;
    Parts<World> _parts;  // goes after those who walk about in the world
    Answers<Deed> _deeds;
    std::vector<std::unique_ptr<Fellow>> _fellows;
    std::map<std::pair<int64_t, std::string>, std::unique_ptr<Area>> _areas;  // by channel and map
    std::map<const Player*, Ref<Hero>> _heroes;
    double _until_save = 0;
    double _until_weather = 0;
    int _weather = 0;
    Life _life;
};

// A constant of some .cpp file: this class, which has a constructor from `World&`, is made with the world.
template <class T>
using WorldPart = Part<World, T>;

}  // namespace gateway
