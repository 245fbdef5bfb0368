// The own party, and the invitations to one.
//
//     if (party.leads()) party.send_away(member);
//     party.changed.connect(life, [this] { show_rows(); });
#pragma once

#include "engine/base/event.h"
#include "engine/base/flow.h"
#include "engine/net/dispatcher.h"

#include <string>

namespace velkor {

using namespace engine;

class Notices;
class OwnCharacter;
class Prompts;

class Party {
public:
    struct Neighbours {
        Dispatcher& dispatcher;
        const OwnCharacter& own_character;
        Notices& notices;
        Prompts& prompts;
    };
    explicit Party(const Neighbours& neighbours);
    Party(const Party&) = delete;
    Party& operator=(const Party&) = delete;

    static constexpr char QUESTION[] = "party";  // the kind of its invitations, see Prompts

    // "pid", which is 0 without a party; "master", who leads it; "opt", the rules by which it shares; and "members"
    // with "gaea", "name", "lv" and "hp", the own character among them.
    Record party;

    bool joined() const { return id() != 0; }
    int64_t id() const { return integer(party, "pid"); }
    // How it shares what it finds. Without a party, how a new one would.
    const Value& rules() const;
    // The own character leads it.
    bool leads() const;
    bool has(int64_t gaea) const;

    void leave();
    void send_away(int64_t gaea);

    // A member is called otherwise now.
    void rename(const std::string& before, const std::string& now);

    void forget();

    Event<> changed;

private:
    void ask_player(const Value& invitation);
    void take(const Value& m);
    void add(const Value& m);
    void take_leave(const Value& m);
    void take_master(const Value& m);
    void take_hp(const Value& m);
    void say_why_not(const Value& m);

    List& members() { return party["members"].as_array(); }
    void clear();
    void end(const std::string& told);
    Task<> leave_party();

    Neighbours _at;
    bool _may_be_over = false;  // nothing was heard of it since the line broke
    Life _life;
};

}  // namespace velkor
