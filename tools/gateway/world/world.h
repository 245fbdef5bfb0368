// The world of the practice game: maps on channels, and the heroes who act in them. What heroes can do is added by a
// function for each field (fights.cpp, travel.cpp, pets.cpp ...):
//
//     void add_greetings(World& world) {
//         world.on("wave", [](Hero& hero, const Value& command) { hero.tell({{"t", "wave"}, {"gaea", hero.number}});
//         });
//     }
//
// The players' clients send these commands, and so do the practice players who walk about by themselves.
#pragma once

#include "engine/base/event.h"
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
    Answers<Deed> _deeds;
    std::vector<std::unique_ptr<Fellow>> _fellows;
    std::map<std::pair<int64_t, std::string>, std::unique_ptr<Area>> _areas;  // by channel and map
    std::map<const Player*, Ref<Hero>> _heroes;
    double _until_save = 0;
    double _until_weather = 0;
    int _weather = 0;
    Life _life;
};

// ---- what heroes can do
void add_fights(World& world);
void add_skills(World& world);
void add_travel(World& world);
void add_belongings(World& world);
void add_item_uses(World& world);
void add_clothes(World& world);
void add_growth(World& world);
void add_rides(World& world);
void add_pets(World& world);
void add_pet_care(World& world);
void add_talks(World& world);
void add_chats(World& world);
void add_services(World& world);
void add_shops(World& world);
void add_lockers(World& world);
void add_quests(World& world);
void add_parties(World& world);
void add_friends(World& world);
void add_friend_groups(World& world);
void add_group_chats(World& world);
void add_player_search(World& world);
void add_duels(World& world);
void add_quarrels(World& world);
void add_shared_rides(World& world);
void add_vehicle_parts(World& world);
void add_clubs(World& world);
void add_club_ways(World& world);
void add_club_wars(World& world);
void add_club_company(World& world);
void add_club_storage(World& world);
void add_hiring(World& world);
void add_stalls(World& world);
void add_mail(World& world);
void add_exchange(World& world);
void add_buses(World& world);
void add_production(World& world);
void add_smithy(World& world);
void add_item_bank(World& world);
void add_point_shop(World& world);
void add_looks(World& world);
void add_target_cards(World& world);
void add_hero_cards(World& world);
void add_rebuy(World& world);
void add_news(World& world);
void add_trades(World& world);
void add_devices(World& world);
void add_achievements(World& world);
void add_attendance(World& world);
void add_dungeons(World& world);
void add_game_masters(World& world);
void add_base_war(World& world);
void add_matches(World& world);
void add_land_war(World& world);
void add_certifying(World& world);

}  // namespace gateway
