// Rooms in which heroes talk from wherever they are. Each belongs to one hero and has the number of his character.
// Those who play by themselves like to come, and answer whoever speaks there.
#include "engine/base/text.h"
#include "engine/base/timers.h"
#include "gateway/world/clubs.h"
#include "gateway/world/world.h"

#include <algorithm>
#include <map>
#include <vector>

namespace gateway {
namespace {

Value card(const Hero& hero) { return {{"db", hero.id()}, {"name", hero.name()}}; }

// An invitation is noted in _invited, and answer turns it into a place in _rooms. The key of a
// room is the id of its owner, so a hero owns at most one.
class GroupChats {
public:
    explicit GroupChats(World& world) : _world(world) {
        world.on("x43/gcInvite", this, &GroupChats::invite);
        world.on("x43/gcAns", this, &GroupChats::answer);
        world.on("x43/gcMsg", this, &GroupChats::speak);
        world.on("x43/gcKick", this, &GroupChats::kick);
        world.on("x43/gcQuit", this, &GroupChats::quit);
    }

private:
    void invite(Hero& hero, const Value& command) {
        constexpr int NOT_FOUND = 2, FULL = 4;
        constexpr size_t MOST = 10;
        Hero* other = _world.hero(integer(command, "db"));
        int64_t key = hero.id();
        // Asked before a room is made, so a refusal leaves none behind.
        if (plays_elsewhere(_world, at(command, "db")) || (other && other->turns_away(hero))) {
            return hero.say({{"t", "x43"}, {"k", "gcInviteFb"}, {"ok", false}, {"key", key}});
        }
        std::vector<int64_t>& room = _rooms[key];
        // The first invitation opens the room with the owner as its first member. It stays open
        // even when the invited one isn't found.
        if (room.empty()) {
            room.push_back(key);
            show(key, hero);
        }
        bool is_there = other && std::ranges::find(room, other->id()) != room.end();
        if (!other || is_there || room.size() >= MOST) {
            // A full room is reported before anything else. One who is already in it gives the
            // same code as one who isn't found.
            return hero.say({{"t", "x43"}, {"k", "gcErr"}, {"code", room.size() >= MOST ? FULL : NOT_FOUND}});
        }
        // One invitation for each character: a newer one replaces the older, and an answer to the
        // older is then ignored.
        _invited[other->id()] = key;
        if (other->player) {
            return other->say(
                {{"t", "x43"}, {"k", "gcInvite"}, {"owner", hero.name()}, {"key", key}, {"whom", other->id()}});
        }
        // One without a player agrees by himself after a second, through the same checks as
        // everybody. He may be gone by then, so the reference is tested first.
        after(_life, 1, [this, who = Ref<Hero>(other), key] {
            if (who) {
                answer(*who, {{"key", key}, {"ok", true}});
            }
        });
    }

    void answer(Hero& hero, const Value& command) {
        int64_t key = integer(command, "key");
        auto invited = _invited.find(hero.id());
        // The answer must fit the noted invitation, and the room may have ended meanwhile.
        if (invited == _invited.end() || invited->second != key || !_rooms.contains(key)) {
            return;
        }
        _invited.erase(invited);
        bool comes = truth(command, "ok");
        if (Hero* owner = _world.hero(key)) {
            owner->say({{"t", "x43"}, {"k", "gcInviteFb"}, {"ok", comes}, {"key", key}});
        }
        if (comes) {
            // The others are told before he is added, so he doesn't hear of his own coming. He is
            // added before show, so the list he gets has him in it.
            tell_change(key, hero, true);
            _rooms[key].push_back(hero.id());
            show(key, hero);
        }
    }

    void speak(Hero& hero, const Value& command) {
        int64_t key = integer(command, "key");
        std::string said = trimmed(text(command, "text"));
        if (!is_in(key, hero.id()) || said.empty()) {
            return;
        }
        tell(key, {{"t", "x43"}, {"k", "gcMsg"}, {"key", key}, {"db", hero.id()}, {"text", said}});
        // Words of one without a player get no reply. Otherwise two of them in a room would answer
        // each other without end.
        if (!hero.player) {
            return;
        }
        for (int64_t id : _rooms[key]) {
            const Hero* other = _world.hero(id);
            if (other && !other->player) {
                // Keeps the id and a copy of the name, because both heroes may be gone in a
                // second. speak then checks again that he is still in the room.
                after(_life, 1, [this, id, key, name = std::string(hero.name())] {
                    if (Hero* fellow = _world.hero(id)) {
                        speak(*fellow, {{"key", key}, {"text", format("ได้ยินแล้ว %s! [ยิ้ม] เจอกันที่ทุ่ง", name)}});
                    }
                });
            }
        }
    }

    void kick(Hero& hero, const Value& command) {
        int64_t whom = integer(command, "db");
        // The room is looked up by the hero's own id, so he can only send people out of his own.
        // He can't name himself, which would end the room; that is what quit is for.
        if (whom != hero.id() && is_in(hero.id(), whom)) {
            part(hero.id(), whom);
        }
    }

    void quit(Hero& hero, const Value& command) {
        if (is_in(integer(command, "key"), hero.id())) {
            part(integer(command, "key"), hero.id());
        }
    }

    // Uses find, since [] would make an empty room for any key that is asked about.
    bool is_in(int64_t key, int64_t character) const {
        auto room = _rooms.find(key);
        return room != _rooms.end() && std::ranges::find(room->second, character) != room->second.end();
    }

    // Reaches the speaker too. Members who aren't in the world are passed over but keep their
    // place.
    void tell(int64_t key, const Value& event) {
        for (int64_t id : _rooms[key]) {
            if (Hero* hero = _world.hero(id)) {
                hero->say(event);
            }
        }
    }

    void tell_change(int64_t key, const Hero& hero, bool joins) {
        Record event = card(hero).as_object();
        event["key"] = key;
        event["join"] = joins;
        tell(key, family_news("x43", "gcUpd", std::move(event)));
    }

    // Everybody who is in it, for a newcomer.
    void show(int64_t key, Hero& hero) {
        List all;
        for (int64_t id : _rooms[key]) {
            if (const Hero* member = _world.hero(id)) {
                all.push_back(card(*member));
            }
        }
        hero.say({{"t", "x43"}, {"k", "gcSync"}, {"key", key}, {"list", std::move(all)}});
    }

    // Without its owner a room ends.
    void part(int64_t key, int64_t whom) {
        const Value end{{"t", "x43"}, {"k", "gcQuit"}, {"key", key}};
        if (whom == key) {
            // Told first, because the list of those to tell is lost with the room.
            tell(key, end);
            _rooms.erase(key);
            return;
        }
        // Taken out before the change is told, so he hears the end and the others hear that he
        // left.
        std::erase(_rooms[key], whom);
        if (Hero* hero = _world.hero(whom)) {
            hero->say(end);
            tell_change(key, *hero, false);
        }
    }

    const World& _world;
    std::map<int64_t, std::vector<int64_t>> _rooms;  // characters, by that of the owner
    std::map<int64_t, int64_t> _invited;             // into which room, by character
    Life _life;
};

const WorldPart<GroupChats> MADE;

}  // namespace
}  // namespace gateway
