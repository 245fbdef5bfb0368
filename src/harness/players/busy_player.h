// A player who does all that there is to do in the world, one thing after the other, with fingers on the glass, and who
// remembers what of it was seen to work.
//
//     BusyPlayer player(app, "lom:lom");
//     co_await player.play(60);                               // seconds; signs in again whenever it was thrown out
//     log_info(player.feats());                               // "walks 3, blows 41, gates 0 ..."
//
// The places that it goes to are those of the practice game.
#pragma once

#include "engine/base/event.h"
#include "engine/base/flow.h"
#include "engine/base/math.h"
#include "engine/base/ref.h"
#include "engine/base/value.h"
#include "engine/ui/finger.h"
#include "items/id.h"

#include <map>
#include <optional>
#include <string>
#include <vector>

namespace velkor {

using namespace engine;

class Actor;
class App;
class World;

class BusyPlayer {
public:
    // With an account "name:password", or "name:password:1" for its second character.
    BusyPlayer(App& app, std::string account);
    BusyPlayer(const BusyPlayer&) = delete;
    BusyPlayer& operator=(const BusyPlayer&) = delete;

    Task<> play(double length);
    // From now on it only does what it hasn't succeeded in yet, and what leads there.
    bool hurries = false;
    // Alive in the world, unless that takes too long.
    Task<> be_there();
    // How far the character stands from where the server has it; none when nobody gets in again.
    Task<std::optional<float>> drift();
    // Once all that changes the bag, over a slow network that loses nothing. Then what the game and the server say of
    // the bag and the money where they differ; empty when they agree.
    Task<std::string> run_errands();

    std::string feats() const;
    // Each kind of feat was seen at least once.
    bool did_everything() const;

private:
    // In the middle of the village, where people are and see a stall.
    static constexpr Vec3 SQUARE{40, 0, 40};

    struct Deed {
        const char* map;  // where it can be done; empty means everywhere
        Task<> (BusyPlayer::*begin)(World& world);
        const char* feats = "";  // what it is done for
    };
    bool was_seen(const Deed& deed) const;
    static const std::vector<Deed>& day();

    void watch(World& world);
    void arrived();
    bool is_there() const;
    // One step on the way back to life and into the world.
    Task<> come_back();
    // One step towards the world, from whatever page shows.
    Task<> go_on();
    // Until it is over or the world is left.
    Task<> live(Deed deed);
    Task<> finish(Deed deed, World& world);

    // ---- deeds; they end with their world
    Task<> look_around(World& world);
    Task<> steer(World& world);
    Task<> tap_ground(World& world);
    Task<> chat(World& world);
    Task<> open_menu(World& world);
    Task<> meet_somebody(World& world);
    Task<> hunt(World& world);
    Task<> pick_up(World& world);
    Task<> ride(World& world);
    Task<> go_through_gate(World& world);
    Task<> die(World& world);
    Task<> get_up(World& world);
    Task<> lose_network(World& world);

    // ---- with what it owns; see busy_player_errands.cpp
    Task<> learn(World& world);
    Task<> change_clothes(World& world);
    Task<> tidy_bag(World& world);
    Task<> go_shopping(World& world);
    Task<> visit_locker(World& world);
    Task<> trade();

    // ---- what it makes, sells and sends; see busy_player_trades.cpp
    Task<> feed_pet(World& world);
    Task<> craft(World& world);
    Task<> sell_at_stall(World& world);
    Task<> write_letter(World& world);
    Task<> buy_cotton(World& world);
    // From the point shop.
    Task<> buy_card(Id card, std::string tab, std::string price);
    Task<> take_letters();
    Task<> close_stall();

    // ---- with others from afar; see busy_player_company.cpp
    Task<> search_market(World& world);
    Task<> talk_in_group(World& world);
    Task<> write_notice(World& world);

    // ---- in matches and dungeons, and on the way; see busy_player_events.cpp
    void count_events(const Value& m);
    Task<> join_match(World& world);
    Task<> end_match(World& world);
    Task<> enter_dungeon(World& world);
    Task<> clear_dungeon(World& world);
    Task<> be_led(World& world);

    Task<bool> talk_with(World& world, std::string kind);
    Task<std::string> compare_belongings();

    // ---- parts of them
    // Null when nobody is near.
    static Actor* nearest_player(const World& world);
    Task<> tap_on(World& world, Actor& other);
    // Until his menu is open, if he can be caught.
    Task<> greet_somebody(World& world);
    Task<> strike(World& world);
    int64_t any_skill() const;
    Task<> walk(World& world, Vec3 place);
    Task<> push_stick(Vec2 way, double length);
    Task<> tap(Vec2 pixel);
    // A button of the HUD; nothing happens when it isn't there.
    Task<> press(std::string action, int64_t argument = 0);
    void let_go();

    App& _app;
    std::string _account;
    std::map<std::string, int> _feats;
    size_t _next = 0;        // in the day
    bool _busy = false;      // with a deed
    bool _was_lost = false;  // the connection, since the last arrival
    bool _wants_company = false;
    bool _awaits_parcel = false;
    std::string _map;  // of the last arrival
    Ref<Actor> _prey;
    Finger _thumb, _other_thumb;
    Life _life;
};

}  // namespace velkor
