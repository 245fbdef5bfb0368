// What players play on: everyone may know it of everyone else who doesn't hide it.
#include "gateway/world/world.h"

#include <map>
#include <memory>

namespace gateway {
namespace {

using Kinds = std::map<int64_t, std::string>;  // by character

void report(Kinds& kinds, Hero& hero, const Value& command) {
    kinds[integer(hero.character, "id")] = truth(command, "hide") ? "h" : text(command, "k", "p");
    List all;
    for (const auto& [character, kind] : kinds) {
        all.push_back({character, kind});
    }
    Value list{{"t", "devs"}, {"list", std::move(all)}};
    hero.announce(list);
}

}  // namespace

void add_devices(World& world) {
    world.on("dev",
             [kinds = std::make_shared<Kinds>()](Hero& hero, const Value& command) { report(*kinds, hero, command); });
}

}  // namespace gateway
