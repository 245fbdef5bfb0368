// The clubs with which the own one stands together.
#pragma once

#include "core/game_host.h"
#include "engine/base/event.h"
#include "engine/base/value.h"

#include <cstdint>
#include <string>
#include <vector>

namespace velkor {

class Alliance {
public:
    explicit Alliance(GameHost& game);

    struct Ally {
        uint32_t id;
        std::string name, master;  // the club's, and that of who leads it
    };
    // In the order in which they joined; with the own club.
    std::vector<Ally> allies;
    uint32_t chief = 0;  // the club that leads; 0 without an alliance

    bool has(int64_t club) const;
    // The own club is the chief.
    bool leads() const;

    // Asks the player, and then that other club's master.
    void ask(int64_t character, const std::string& name);

private:
    void ask_to_join(const Value& m);
    void add(const Value& m);
    void remove(const Value& m);
    void dissolve(const Value& m);
    void take_leave(const Value& m);
    void put(uint32_t id, std::string_view name, std::string_view master);
    void forget();

    GameHost& _game;
    double _club_came = 0;  // told by the server, which then names all who were in the alliance before
    Life _life;
};

}  // namespace velkor
