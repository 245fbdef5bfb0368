// The game: it owns everything that lives for the whole run, and says in which order things are built, start, and have
// their turn in a frame. Each member does one thing, in a pair of files named like it.
//
//     app.screens.show(Screen::LOGIN);
//     app.session.do_leave();
//
// What they tell each other is in `wire`, which reads like a table.
#pragma once

#include "engine/tree/node.h"

#include <memory>
#include <string>

namespace engine {
class App;
class Dispatcher;
}  // namespace engine

namespace velkor {

using namespace engine;

class Bag;
class BagSort;
class Chat;
class Duel;
class GateCard;
class HudActions;
class HudFeed;
class Notices;
class OwnCharacter;
class Party;
class Phone;
class Players;
class Quests;
class Replies;
class Revive;
class Screens;
class ServiceAnswers;
class Session;
class Settings;
class SysInfo;
class Tables;
class TouchInput;
class Updates;
class WinLayer;
class World;
class WorldEntry;
struct CurrentWorld;

class App final : public Node {
    struct Members;
    std::unique_ptr<Members> _members;

public:
    explicit App(engine::App& program);

    engine::App& program;

    Dispatcher& dispatcher;
    Replies& replies;
    SysInfo& sys_info;
    CurrentWorld& now;
    Tables& tables;
    Settings& settings;
    Notices& notices;
    Screens& screens;
    TouchInput& touch_input;
    OwnCharacter& own_character;
    Quests& quests;
    Revive& revive;
    Bag& bag;
    BagSort& bag_sort;
    ServiceAnswers& service_answers;
    Updates& updates;
    WorldEntry& world_entry;
    Session& session;
    HudFeed& hud_feed;
    HudActions& hud_actions;
    WinLayer& winl;
    GateCard& gate_card;
    Party& party;
    Chat& chat;
    Players& players;
    Phone* phone = nullptr;  // the HUD

    // Builds everything and shows the sign-in page.
    void start();
    // The same, but brings the app up to date before.
    void start_up_to_date();

private:
    ~App() override;
    void leaving() override;
    void update(double seconds) override;

    void build();
    void build_ui();
    void wire();
    // Each new world: what it tells the rest of the game, and what it asks.
    void wire(World& world);
    void host(World& world);
    void forget_character();
    void show_sign_in(const std::string& message);
    bool go_back();
};

}  // namespace velkor
