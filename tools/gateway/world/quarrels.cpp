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

    bool may_strike(const Hero& victim, const Hero& back) const {
        auto found = _until.find({victim.id(), back.id()});
        return found != _until.end() && found->second > now();
    }

    void begin(Hero& hero, Hero& by) {
        constexpr double LENGTH = 3600;
        constexpr int64_t COST = 5;
        if (by.is_opponent(hero) || may_strike(by, hero) || may_strike(hero, by)) {
            return;
        }
        _until[{hero.id(), by.id()}] = now() + LENGTH;
        hero.say({{"t", "pkAdd"},
                  {"cha", by.id()},
                  {"name", by.name()},
                  {"school", at(by.character, "school")},
                  {"time", int64_t(LENGTH)}});
        by.character["bright"] = integer(by.character, "bright") - COST;
        by.say({{"t", "bright"}, {"v", by.character["bright"]}});
        by.tell({{"t", "brightBrd"}, {"gaea", by.number}, {"v", by.character["bright"]}});
    }

    // They are even.
    void end(const Hero& beaten, Hero& by) {
        if (_until.erase({by.id(), beaten.id()}) != 0) {
            by.say({{"t", "pkDel"}, {"cha", beaten.id()}});
        }
    }

    std::map<Pair, double> _until;
    Life _life;
};

const WorldPart<Quarrels> MADE;

}  // namespace
}  // namespace gateway
