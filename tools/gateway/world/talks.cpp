// Words: with villagers, and among those who see each other.
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "gateway/world/bag.h"
#include "gateway/world/clothes.h"
#include "gateway/world/clubs.h"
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

// The pieces that a text names, each as the speaker has it at this moment: {from, to, piece}.
List links_in(Hero& hero, const Value& command) {
    constexpr size_t MOST = 3;
    constexpr int64_t IN_BAG = 1, WORN = 2, ROW = 16;
    List links;
    for (const Value& link : list(command, "links")) {
        int64_t kind = as_integer(at(link, size_t(0))), place = as_integer(at(link, 3));
        Record item;
        if (kind == IN_BAG) {
            const Record* lies = Bag(hero).at({place & 0xffff, place >> ROW});
            item = lies ? *lies : Record();
        } else if (kind == WORN) {
            item = worn(hero, std::to_string(place));
        }
        if (!item.empty() && links.size() < MOST) {
            links.push_back({{"s", at(link, 1)}, {"e", at(link, 2)}, {"item", std::move(item)}});
        }
    }
    return links;
}

// Wherever they are. Those who play by themselves listen to players.
void tell_club(World& world, const Hero& hero, const Value& message) {
    Club club = club_of(world, hero);
    for (const auto& [id, member] : club ? club.members() : Record()) {
        Hero* listener = world.hero(whole_number(id));
        if (listener && listener != &hero && (hero.player || listener->player)) {
            listener->say(message);
        }
    }
}

// The speaker's client shows his own words by itself.
void chat(World& world, Hero& hero, const Value& command) {
    constexpr int64_t NEAR = 2, WHISPER = 3, CLUB = 6;
    constexpr float EARSHOT = 150;
    if (real(hero.kept(), "silentUntil") > unix_time()) {
        return;
    }
    int64_t type = integer(command, "type", NEAR);
    Value message{{"t", "chat"}, {"type", type}, {"name", at(hero.character, "name")}, {"text", text(command, "text")}};
    if (List links = links_in(hero, command); !links.empty()) {
        set(message.as_object(), "links", std::move(links));
    }
    if (type == WHISPER) {
        Hero* listener = hero.area->hero(text(command, "to"));
        if (listener && !truth(listener->kept(), "deaf")) {
            listener->say(message);
        }
        return;
    }
    if (type == CLUB) {
        return tell_club(world, hero, message);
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
    world.on("chat", [&world](Hero& hero, const Value& command) { chat(world, hero, command); });
}

}  // namespace gateway
