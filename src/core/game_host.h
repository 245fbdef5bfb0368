// The whole game, for those who are built on it: windows, and what has a state of its own behind them. They take one
// `GameHost&` and reach their neighbours through it.
//
//     class Locker {
//     public:
//         explicit Locker(GameHost& game);
//         ...
//     };
//     const GamePart<Locker> LOCKER;                    // in locker.cpp: it lives from the start, and hears messages
//
//     game.part<Locker>().put(cell);                    // whoever wants something of it
//     game.bag.changed.connect(_life, [this] { ... });
//
// The classes behind the names are only declared here: include the header of the one that you call.
#pragma once

#include "core/game_parts.h"

namespace engine {
class Dispatcher;
}

namespace velkor {

using namespace engine;

class Bag;
class BagSort;
class Chat;
class Diagnostics;
class GateCard;
class HudActions;
class HudFeed;
class Notices;
class OwnCharacter;
class Party;
class Performance;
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
class Updates;
class WinLayer;
struct CurrentWorld;

struct GameHost {
    Dispatcher& dispatcher;  // messages of the server ...
    Replies& replies;        // ... and those that are told apart by a second word
    SysInfo& sys_info;
    CurrentWorld& now;  // the world in which the player is
    Tables& tables;
    Settings& settings;
    Notices& notices;  // toasts and lines in the chat
    Screens& screens;
    OwnCharacter& own_character;
    Quests& quests;
    Revive& revive;
    Bag& bag;
    BagSort& bag_sort;
    ServiceAnswers& service_answers;
    Updates& updates;
    Session& session;
    HudFeed& hud_feed;
    HudActions& hud_actions;
    WinLayer& winl;  // windows, dialogs and questions
    GateCard& gate_card;
    Party& party;
    Chat& chat;
    Players& players;
    Performance& performance;
    Diagnostics& diagnostics;
    GameParts& parts;
    Phone* phone = nullptr;  // the HUD

    // The one object of this class. It is made when it is first asked for.
    template <class T>
    T& part() {
        return parts.get<T>(*this);
    }
};

}  // namespace velkor
