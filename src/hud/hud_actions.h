// What a press on the HUD does.
//
//     phone.act.connect(life, [&](auto& name, auto& argument) { actions.act(name, argument); });
//
// Each action has its line in `actions`. What stands in the menu says of itself what it does, see windows/menu_entry.h;
// only the oldest entries are in `menu`.
#pragma once

#include "engine/base/flow.h"
#include "items/id.h"

#include <string>
#include <string_view>

namespace velkor {

using namespace engine;

class Bag;
class Chat;
class HudFeed;
class Notices;
class OwnCharacter;
class Performance;
class Phone;
class Players;
class Screens;
class Session;
class WinLayer;
class World;
struct CurrentWorld;
struct GameHost;

class HudActions {
public:
    struct Neighbours {
        const CurrentWorld& now;
        const OwnCharacter& own_character;
        const Bag& bag;
        Notices& notices;
        Session& session;
        HudFeed& feed;
        WinLayer& winl;
        Performance& performance;
        Chat& chat;
        Players& players;
        Screens& screens;
    };
    explicit HudActions(const Neighbours& neighbours) : _at(neighbours) {}

    // The HUD shows buttons only for what is known here.
    void build(GameHost& game);

    // Nothing happens without a world.
    void act(std::string_view name, const Value& argument);
    // What the menu has by this key.
    void open(std::string_view key);
    static bool can_open(std::string_view key);
    // Mounts the vehicle that the character wears, or dismounts.
    void vehicle_toggle();

private:
    using Action = void (HudActions::*)(const Value&);
    // Null for a name that isn't known.
    static Action action(std::string_view name);
    using Entry = void (HudActions::*)();
    static Entry entry(std::string_view key);

    World& world() const;

    void attack(const Value&);
    void cast_slot(const Value& button);
    void next_page(const Value&);
    void target(const Value&);
    void pick(const Value&);
    void run(const Value&);
    void use_quick(const Value& slot);
    void vehicle(const Value&) { vehicle_toggle(); }
    void pk(const Value&);
    void peace(const Value&);
    void open_chat(const Value&);
    void close_chat(const Value&);
    void show_chat_tab(const Value& tab);
    void send_chat(const Value&);
    void send_line(const Value& line);
    void open_link(const Value& meta);
    void party_member(const Value& member);
    void layout_saved(const Value&);
    void open_character(const Value&);
    void open_map(const Value&) { open("MENU_LARGEMAP_BUTTON"); }
    void open_quests(const Value&) { open("MENU_QUEST_BUTTON"); }
    void open_menu(const Value&);
    void menu(const Value& key) { open(as_text(key)); }
    void bot(const Value&);

    void chat();
    void next_resolution();
    void arrange();
    void show_speed();
    void leave();
    void change_channel();

    Task<> toggle_vehicle();
    Id worn_vehicle() const;

    Neighbours _at;
    GameHost* _game = nullptr;
    Phone* _phone = nullptr;
    std::string _veh_got;  // the vehicle that the server was last told about
    Life _toggling;
    Life _life;
};

}  // namespace velkor
