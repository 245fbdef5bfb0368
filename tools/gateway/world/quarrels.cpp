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
        world.landed.connect([this](Hero& hero) { remind(hero); });
    }

private:
    void join(Hero& hero) {
        hero.struck.connect(_life, [this, &hero](Hero& by) { begin(hero, by); });
        hero.beaten.connect(_life, [this, &hero](Hero& by) { end(hero, by); });
    }

    using Pair = std::pair<int64_t, int64_t>;  // the victim's character, and that of who began
    struct Quarrel {
        double until;
        std::string name;  // of who began
        int64_t school;
    };

    bool may_strike(const Hero& victim, const Hero& back) const {
        auto found = _quarrels.find({victim.id(), back.id()});
        return found != _quarrels.end() && found->second.until > now();
    }

    void begin(Hero& hero, Hero& by) {
        constexpr double LENGTH = 3600;
        constexpr int64_t COST = 5;
        if (by.is_opponent(hero) || may_strike(by, hero) || may_strike(hero, by)) {
            return;
        }
        Quarrel& quarrel = _quarrels[{hero.id(), by.id()}];
        quarrel = {now() + LENGTH, std::string(by.name()), integer(by.character, "school")};
        tell(hero, by.id(), quarrel);
        by.character["bright"] = integer(by.character, "bright") - COST;
        by.say({{"t", "bright"}, {"v", by.character["bright"]}});
        by.tell({{"t", "brightBrd"}, {"gaea", by.number}, {"v", by.character["bright"]}});
    }

    static void tell(Hero& victim, int64_t who, const Quarrel& quarrel) {
        victim.say({{"t", "pkAdd"},
                    {"cha", who},
                    {"name", quarrel.name},
                    {"school", quarrel.school},
                    {"time", int64_t(quarrel.until - now())}});
    }

    // A client that has just started knows of none.
    void remind(Hero& hero) const {
        for (const auto& [pair, quarrel] : _quarrels) {
            if (hero.player->is_new && pair.first == hero.id() && quarrel.until > now()) {
                tell(hero, pair.second, quarrel);
            }
        }
    }

    // They are even.
    void end(const Hero& beaten, Hero& by) {
        if (_quarrels.erase({by.id(), beaten.id()}) != 0) {
            by.say({{"t", "pkDel"}, {"cha", beaten.id()}});
        }
    }

    std::map<Pair, Quarrel> _quarrels;
    Life _life;
};

const WorldPart<Quarrels> MADE;

}  // namespace
}  // namespace gateway
