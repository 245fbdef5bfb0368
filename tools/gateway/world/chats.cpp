// What players say: to those who see them, to one, and to all who belong together.
#include "engine/base/time.h"
#include "gateway/world/bag.h"
#include "gateway/world/clothes.h"
#include "gateway/world/clubs.h"
#include "gateway/world/world.h"

namespace gateway {
namespace {

// As clients number them. Whatever isn't here is heard by those near by.
enum Kind { NEAR = 2, WHISPER = 3, PARTY = 4, CLUB = 6, ALLIANCE = 7, AREA = 8, PARTY_SEARCH = 9, YELL = 10 };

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

bool hear_each_other(const Club& one, const Club& other) {
    return one && other && (one.id() == other.id() || are_allies(one, other));
}

// Those who play by themselves hear what is said in their ear's reach.
bool is_near(const Hero& listener, const Hero& speaker) {
    constexpr float EARSHOT = 150;
    return listener.player ? listener.seen.contains({speaker.kind, speaker.number})
                           : ground_distance(listener.place, speaker.place) < EARSHOT;
}

bool reaches(World& world, int64_t kind, const Hero& speaker, const Hero& listener) {
    switch (kind) {
        case PARTY:
            return speaker.party != 0 && speaker.party == listener.party;
        case CLUB: {
            Club club = club_of(world, speaker);
            return club && club.members().contains(std::to_string(listener.id()));
        }
        case ALLIANCE:
            return hear_each_other(club_of(world, speaker), club_of(world, listener));
        case AREA:
        case PARTY_SEARCH:
        case YELL:
            return speaker.area == listener.area;
        default:
            return speaker.area == listener.area && is_near(listener, speaker);
    }
}

void whisper(const World& world, const Hero& hero, std::string_view to, const Value& message) {
    Hero* near = hero.area->hero(to);
    Hero* listener = near ? near : world.hero(to);  // those who play by themselves are on every channel
    if (listener && !truth(listener->kept(), "deaf") && !listener->ignores(hero)) {
        listener->say(message);
    }
}

// The speaker's client shows his own words by itself.
void chat(World& world, Hero& hero, const Value& command) {
    if (real(hero.kept(), "silentUntil") > unix_time()) {
        return;
    }
    int64_t kind = integer(command, "type", NEAR);
    Value message{{"t", "chat"}, {"type", kind}, {"name", hero.name()}, {"text", text(command, "text")}};
    if (List links = links_in(hero, command); !links.empty()) {
        set(message.as_object(), "links", std::move(links));
    }
    if (kind == WHISPER) {
        return whisper(world, hero, text(command, "to"), message);
    }
    for (Hero* listener : world.heroes()) {
        // Those who play by themselves listen to players, and not to each other: they would never stop.
        bool listens = listener != &hero && (listener->player || (hero.player && listener->area == hero.area));
        if (listens && !listener->ignores(hero) && reaches(world, kind, hero, *listener)) {
            listener->say(message);
        }
    }
}

struct Chats {
    explicit Chats(World& world) { world.on("chat", chat); }
};
const WorldPart<Chats> MADE;

}  // namespace
}  // namespace gateway
