// Words with villagers. For those among players see chats.cpp.
#include "gateway/world/villager.h"
#include "gateway/world/world.h"

namespace gateway {

// Null both for a number the hero's area does not have and for a villager 45 units away or more,
// so one test serves callers for both.
Villager* villager_near(const Hero& hero, int64_t number) {
    constexpr float EARSHOT = 45;
    auto* villager = hero.area->find<Villager>(Thing::VILLAGER, number);
    return villager && ground_distance(villager->place, hero.place) < EARSHOT ? villager : nullptr;
}

namespace {

void talk_to(Hero& hero, const Value& command) {
    const Villager* villager = villager_near(hero, integer(command, "id"));
    // Answered in either case; mid and sid go back as the command gave them.
    hero.say({{"t", "npcfb"}, {"fb", villager ? 1 : 0}, {"npc", {integer(command, "mid"), integer(command, "sid")}}});
    if (villager) {
        hero.talked_to(villager->type);
    }
}

struct Talks {
    explicit Talks(World& world) { world.on("npc", talk_to); }
};
const WorldPart<Talks> MADE;

}  // namespace
}  // namespace gateway
