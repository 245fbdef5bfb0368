// Players who strike others outside of duels and wars: it costs them goodness, and those whom they struck may strike
// back for a while. Who does that loses none.
#include "engine/base/time.h"
#include "gateway/world/world.h"

namespace gateway {
namespace {

class Quarrels {
public:
    explicit Quarrels(World& world) {
        world.arrived.connect([this](Hero& hero) { join(hero); });
    }

private:
    void join(Hero& hero) {
        hero.struck.connect(_life, [this, &hero](Hero& by) { begin(hero, by); });
        hero.beaten.connect(_life, [this, &hero](Hero& by) { end(hero, by); });
    }

    using Pair = std::pair<int64_t, int64_t>;  // the victim's character, and that of who began

    static int64_t id(const Hero& hero) { return integer(hero.character, "id"); }
    bool may_strike(const Hero& victim, const Hero& back) const {
        auto found = _until.find({id(victim), id(back)});
        return found != _until.end() && found->second > now();
    }

    void begin(Hero& hero, Hero& by) {
        constexpr double LENGTH = 3600;
        constexpr int64_t COST = 5;
        if (by.is_opponent(hero) || may_strike(by, hero) || may_strike(hero, by)) {
            return;
        }
        _until[{id(hero), id(by)}] = now() + LENGTH;
        hero.say({{"t", "pkAdd"},
                  {"cha", id(by)},
                  {"name", at(by.character, "name")},
                  {"school", at(by.character, "school")},
                  {"time", int64_t(LENGTH)}});
        by.character["bright"] = integer(by.character, "bright") - COST;
        by.say({{"t", "bright"}, {"v", by.character["bright"]}});
        by.tell({{"t", "brightBrd"}, {"gaea", by.number}, {"v", by.character["bright"]}});
    }

    // They are even.
    void end(const Hero& beaten, Hero& by) {
        if (_until.erase({id(by), id(beaten)}) != 0) {
            by.say({{"t", "pkDel"}, {"cha", id(beaten)}});
        }
    }

    std::map<Pair, double> _until;
    Life _life;
};

const WorldPart<Quarrels> MADE;

}  // namespace
}  // namespace gateway
