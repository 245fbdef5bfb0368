// From the sign-in page to the chosen character, and back to the sign-in page when the game is left or the connection
// breaks. The lobby says what the player wants, the server answers, and this class decides which page comes next.
#pragma once

#include "app_core/queue_card.h"
#include "engine/base/event.h"
#include "engine/net/dispatcher.h"

#include <optional>
#include <string>

namespace velkor {

using namespace engine;

class Notices;
class OwnCharacter;
class Screens;
class WorldEntry;
struct CurrentWorld;

class Session {
public:
    struct Neighbours {
        Dispatcher& dispatcher;
        const CurrentWorld& now;
        Screens& screens;
        Notices& notices;
        const OwnCharacter& own_character;
        WorldEntry& world_entry;
    };
    explicit Session(const Neighbours& neighbours);
    Session(const Session&) = delete;
    Session& operator=(const Session&) = delete;

    // ---- what the lobby asks for
    void login_req(const std::string& name, const std::string& password);
    void social_login(const std::string& provider);
    void lob_pick(int64_t channel);
    void lob_srv_quit();
    void lob_srv_back();
    void lob_start(int64_t index);
    void lob_delete(int64_t index);
    void create_req(const Record& choices);

    // Out of the game, to the sign-in page.
    void do_leave();
    // The connection was lost.
    void on_closed(int code, const std::string& reason);
    // The own character arrived in the world.
    void arrived() { _reconnects = 0; }

    // As it was typed, for those who ask the server about the account.
    const std::string& acc_name() const { return _acc_name; }

    Event<> leaving;  // the world is still there
    Event<> lost;     // the connection broke for good; the world is still there

private:
    // A move to another channel: the old connection ends, and the account has to come free there.
    struct Move {
        int64_t to;
        int tries = 0;
    };
    // Back to the same character after a lost connection.
    struct Rejoin {
        int64_t id;
        std::string pass2;
    };
};

}  // namespace velkor
