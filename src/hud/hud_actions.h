// What a press on the HUD does.
//
//     phone.act.connect(life, [&](auto& name, auto& argument) { actions.act(name, argument); });
//
// Each action has its line in `action`. What stands in the menu says of itself what it does, see windows/menu_entry.h.
#pragma once

#include "engine/base/value.h"

#include <string>
#include <string_view>

namespace velkor {

using namespace engine;

class Bag;
class Chat;
class HudFeed;
class Notices;
class OwnCharacter;
class Phone;
class Players;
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
        HudFeed& feed;
        Chat& chat;
        Players& players;
    };
    explicit HudActions(const Neighbours& neighbours) : _at(neighbours) {}

    // The HUD shows buttons only for what is known here.
    void build(GameHost& game);

    // Nothing happens without a world.
    void act(std::string_view name, const Value& argument);
    // What the menu has by this key.
    void open(std::string_view key);
    static bool can_open(std::string_view key);

private:
    using Action = void (HudActions::*)(const Value&);
    // Null for a name that isn't known.
    static Action action(std::string_view name);

    World& world() const;

    void attack(const Value&);
    void cast_slot(const Value& button);
    void next_page(const Value&);
    void target(const Value&);
    void pick(const Value&);
    void run(const Value&);
    void use_quick(const Value& slot);
    void vehicle(const Value&) { open("VEHICLE"); }
    void pk(const Value&);
    void peace(const Value&);
    void open_chat(const Value& line);
    void close_chat(const Value&);
    void show_chat_tab(const Value& tab);
    void send_chat(const Value&);
    void send_line(const Value& line);
    void open_link(const Value& meta);
    void party_member(const Value& member);
    void layout_saved(const Value&);
    void open_character(const Value&) { open("CHARACTER_EQUIPMENT"); }
    void open_map(const Value&) { open("MENU_LARGEMAP_BUTTON"); }
    void open_quests(const Value& quest);
    void open_menu(const Value&) { open("MENU"); }
    void menu(const Value& key) { open(as_text(key)); }
    void bot(const Value&) { open("BOT"); }

    Neighbours _at;
    GameHost* _game = nullptr;
    Phone* _phone = nullptr;
};

}  // namespace velkor
