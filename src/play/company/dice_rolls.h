// What the party found and rolls dice for: whoever rolls the most gets it. A small box over the world asks for each
// thing, and the chat tells who got it.
#pragma once

#include "core/game_host.h"
#include "engine/base/event.h"
#include "engine/base/ref.h"
#include "engine/base/value.h"
#include "engine/ui/containers.h"
#include "items/item.h"
#include "windows/deeds.h"

#include <string>
#include <vector>

namespace velkor {

class DiceRolls {
public:
    explicit DiceRolls(GameHost& game);

private:
    struct Roll {
        int64_t id;
        OwnedItem item;
        enum { OPEN, ROLLED, PASSED } own = OPEN;
        int rolled = 0;  // by how many
    };

    void add(const Value& m);
    void count(const Value& m);
    void end(const Value& m);
    void drop(const Value& m);
    void forget();
    std::string name_of(int64_t player) const;

    void choose(int64_t id, bool rolls);
    Task<> throw_away(int64_t id) const;

    void draw();
    void add_roll(Column& to, const Roll& roll, const std::string& sign);

    GameHost& _game;
    std::vector<Roll> _rolls;  // in the order in which they came
    Ref<Control> _box;
    Deeds _deeds;
    bool _leads = false;  // the party, when the box was drawn: who does may throw things away
    Life _life;
};

}  // namespace velkor
