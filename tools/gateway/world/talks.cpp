// Words: with villagers, and among those who see each other.
#include "gateway/world/villager.h"
#include "gateway/world/world.h"

namespace gateway {

Villager* villager_near(const Hero& hero, int64_t number) {
    constexpr float EARSHOT = 45;
    auto* villager = hero.area->find<Villager>(Thing::VILLAGER, number);
    return villager && ground_distance(villager->place, hero.place) < EARSHOT ? villager : nullptr;
}

namespace {

void talk_to(Hero& hero, const Value& command) {
    const Villager* villager = villager_near(hero, integer(command, "id"));
    hero.say({{"t", "npcfb"}, {"fb", villager ? 1 : 0}, {"npc", {integer(command, "mid"), integer(command, "sid")}}});
    if (villager) {
        hero.talked_to(villager->type);
    }
}

// The speaker's client shows his own words by itself.
void chat(Hero& hero, const Value& command) {
    constexpr int64_t NEAR = 2, WHISPER = 3;
    constexpr float EARSHOT = 150;
    int64_t type = integer(command, "type", NEAR);
    Value message{{"t", "chat"}, {"type", type}, {"name", at(hero.character, "name")}, {"text", text(command, "text")}};
    if (type == WHISPER) {
        if (Hero* listener = hero.area->hero(text(command, "to"))) {
            listener->say(message);
        }
        return;
    }
    hero.tell(message);
    // Those who play by themselves listen to players, and not to each other: they would never stop.
    for (Hero* listener : hero.area->near<Hero>(hero.place, EARSHOT)) {
        if (hero.player && !listener->player) {
            listener->say(message);
        }
    }
}

}  // namespace

void add_talks(World& world) {
    world.on("npc", talk_to);
    world.on("chat", chat);
}

}  // namespace gateway
