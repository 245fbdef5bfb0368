// Words: with villagers, and among those who see each other.
#include "gateway/world/villager.h"
#include "gateway/world/world.h"

namespace gateway {
namespace {

void talk_to(Hero& hero, const Value& command) {
    constexpr float EARSHOT = 45;
    auto* villager = hero.area->find<Villager>(Thing::VILLAGER, integer(command, "id"));
    bool listens = villager && ground_distance(villager->place, hero.place) < EARSHOT;
    hero.say({{"t", "npcfb"}, {"fb", listens ? 1 : 0}, {"npc", {integer(command, "mid"), integer(command, "sid")}}});
    if (listens) {
        hero.talked_to(villager->type);
    }
}

// The speaker's client shows his own words by itself.
void chat(Hero& hero, const Value& command) {
    constexpr int64_t NEAR = 2;
    hero.tell({{"t", "chat"},
               {"type", integer(command, "type", NEAR)},
               {"name", at(hero.character, "name")},
               {"text", text(command, "text")}});
}

}  // namespace

void add_talks(World& world) {
    world.on("npc", talk_to);
    world.on("chat", chat);
    world.on("friendList", [](Hero& hero, const Value&) { hero.say({{"t", "friends"}, {"list", List()}}); });
}

}  // namespace gateway
