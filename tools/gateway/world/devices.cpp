// What players play on: everyone may know it of everyone else who doesn't hide it.
#include "gateway/world/world.h"

#include <map>

namespace gateway {
namespace {

class Devices {
public:
    explicit Devices(World& world) { world.on("dev", this, &Devices::report); }

private:
    void report(Hero& hero, const Value& command) {
        _kinds[hero.id()] = truth(command, "hide") ? "h" : text(command, "k", "p");
        List all;
        for (const auto& [character, kind] : _kinds) {
            all.push_back({character, kind});
        }
        hero.announce({{"t", "devs"}, {"list", std::move(all)}});
    }

    std::map<int64_t, std::string> _kinds;  // by character
};

const WorldPart<Devices> MADE;

}  // namespace
}  // namespace gateway
