// Plays while the player doesn't: it hunts around the place where it was started, and gets up again after a death. It
// does nothing that the player couldn't do by hand, and the server decides what comes of it.
//
//     Bot& bot = game.part<Bot>();
//     bot.toggle_run();                                        // the button
//     bot.s.radius = 200;                                      // at once, also while it runs
//     bot.s.save();
//     bot.switched.connect(life, [&] { watch(bot.on()); });
//
// Whatever makes it stop is told in one line. It outlives the world: after a lost connection it goes on where it was.
#pragma once

#include "engine/base/event.h"
#include "play/bot/bot_hunt.h"
#include "play/bot/bot_potions.h"
#include "play/bot/bot_settings.h"

#include <deque>
#include <functional>
#include <optional>
#include <string>

namespace velkor {

class Bot {
public:
    explicit Bot(GameHost& game);
    Bot(const Bot&) = delete;
    Bot& operator=(const Bot&) = delete;

    BotSettings s;

    void toggle_run() { toggle_run(!_on); }
    // Nothing happens when it is so already. It may refuse to start, and says why.
    void toggle_run(bool on);
    bool on() const { return _on; }
    Event<> switched;

    const std::string& status() const { return _hunt.status; }
    int kills() const { return _kills; }
    // "0:12:30", and with what came of it.
    std::string run_time() const;
    std::string run_text() const;
    // The middle of where it hunts, and on which map.
    Vec3 anchor() const { return _hunt.anchor(); }
    const std::string& anchor_map() const { return _anchor_map; }
    std::string map_key() const;
    // It got up on another map, and is being led back to where it hunted.
    bool returns() const { return _on_its_way_back; }

    // Leads the character to a place on another map. Without such a guide the bot stops where the character got up.
    struct Guide {
        std::function<void(const std::string& map, Vec3 place)> start;
        std::function<bool()> leads;
        std::function<void()> stop;
    };
    Guide guide;

private:
    void start();
    void stop();
    // Says why.
    void give_up(const std::string& why);
    void tell();

    Task<> think();
    void tick();
    // The player has sent the character somewhere, or does something there by hand.
    bool serves_player(const World& world);
    void wait_for_life();
    void die();
    bool dies_too_often();
    void live_again(World& world);
    bool is_back(const World& world);

    void follow_features();
    void join(World& world);
    void arrive();

    GameHost& _game;
    BotHunt _hunt{_game, s};
    BotPotions _potions{_game, s};

    bool _on = false;
    bool _allowed = true;  // by the server
    std::string _anchor_map;
    double _started = 0;
    int _kills = 0, _deaths = 0;
    std::deque<double> _death_times;
    struct Death {
        double at;
        bool asked = false;  // to get up
    };
    std::optional<Death> _death;
    bool _on_its_way_back = false;   // from another map
    std::optional<double> _told_at;  // the player steers the character, or sent it somewhere: that goes first
    std::optional<double> _met_at;   // the last touch of a player who talks or shops

    Life _thinking;
    Life _life;
};

}  // namespace velkor
