// What game masters may do, and nobody else: see others and not be seen, make monsters and things, move about, and
// change the luck of the whole server.
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/files/tables.h"
#include "gateway/accounts.h"
#include "gateway/characters.h"
#include "gateway/world/bag.h"
#include "gateway/world/monster.h"
#include "gateway/world/travel.h"

#include <algorithm>

namespace gateway {
namespace {

// Separate bits, 1 << 10 and 1 << 11, so that one can be tested without the other.
constexpr int64_t HIDDEN = 1024, INVISIBLE = 2048;  // as messages have them

// ---- what he hears

void feed_back(Hero& master, std::string_view kind, Record fields) {
    master.say(family_news("gmFb", kind, std::move(fields)));
}

// Plain text for the master; every refusal in the functions below goes through here.
void answer(Hero& master, std::string text) { feed_back(master, "other", {{"msg", std::move(text)}}); }

// Names a map, a thing or a monster, depending on the command. A missing "mid" becomes -1, so that
// it isn't mistaken for kind 0.
Value id_in(const Value& command) { return {integer(command, "mid", -1), integer(command, "sid")}; }

// ---- cells of a map, 50 units wide

constexpr float CELL = 50;

// The corner from which cells are counted: the first "x" and the first "z" of the map's "minimap".
// The area must have a map record.
Vec3 first_cell(const Area& area) {
    const Value& land = at(*map_record(area.id), "minimap");
    return {float(as_real(at(list(land, "x"), 0))), 0, float(as_real(at(list(land, "z"), 0)))};
}

// The middle of a cell, on the highest ground there. With the first corner at 100, cell 3 gives
// 100 + 3.5 * 50 = 275. The command's "y" runs along z of the world, and numbers outside 0 to 9999
// are pulled to the nearest end.
Vec3 place_of_cell(Area& area, const Value& command) {
    constexpr int64_t MOST = 9999;
    auto along = [&](std::string_view axis) {
        return (float(std::clamp<int64_t>(integer(command, axis), 0, MOST)) + 0.5f) * CELL;
    };
    Vec3 first = first_cell(area);
    return area.ground().at(first.x + along("x"), first.z + along("y"));
}

// The way back from place_of_cell: (275 - 100) / 50 is 3.5, which is cut to cell 3.
int64_t cell(float place, float first) { return int64_t((place - first) / CELL); }

// ---- himself

void set_visibility(Hero& master, const Value& command) {
    std::string_view mode = text(command, "mode", "on");
    // Any mode but "off" and "none" makes him visible again. arrive relies on this pairing when it
    // turns the bits back into a mode.
    master.set_veil(mode == "off" ? INVISIBLE : mode == "none" ? HIDDEN : 0);
    master.say({{"t", "gmVis"}, {"bits", master.veil()}, {"mode", mode}});
}

void set_whispers(Hero& master, const Value& command) {
    // Kept the other way round: "on" means not deaf, and a command without "on" counts as on.
    master.kept()["deaf"] = !truth(command, "on", true);
    feed_back(master, "raw", {{"name", "NET_MSG_GM_WHISPER"}});
}

void go_to_place(World& world, Hero& master, const Value& command) {
    // Looks for the map in the master's own channel, so he never changes channel by this.
    if (Area* there = world.area(master.player->channel, id_in(command))) {
        world.send_to(master, there->id, place_of_cell(*there, command));
    } else {
        answer(master, "ไม่มีแผนที่นี้");
    }
}

void go_to_gate(World& world, Hero& master, const Value& command) {
    if (std::optional<Vec3> place = before_gate(*master.area, integer(command, "gate", -1))) {
        world.send_to(master, master.area->id, *place);
    } else {
        answer(master, "ไม่มีประตูนี้ในแผนที่");
    }
}

void take_mark(Hero& master, const Value&) { feed_back(master, "raw", {{"name", "NET_MSG_GM_MARK"}}); }

// ---- others

void tell_about(World& world, Hero& master, const Value& command) {
    constexpr int64_t NOBODY = 0xffffffff;
    std::string_view name = text(command, "name");
    Hero* other = world.hero(name);
    Account* account = nullptr;
    const Record* character = world.accounts().character(name, &account);
    // A hero in the world may have no character in the accounts. Then his own is used, account
    // stays null and is shown as "-".
    if (!character && other) {
        character = &other->character;
    }
    if (!character) {
        return answer(master, format("ไม่พบตัวละคร %s", name));
    }
    feed_back(master, "infoAgt",
              {{"name", at(*character, "name")},
               {"acc", account ? account->name : "-"},
               {"cha", at(*character, "id")},
               {"ch", other && other->player ? other->player->channel : 1},
               {"gaea", other ? other->number : NOBODY}});
    if (!other) {
        return;
    }
    Vec3 first = first_cell(*other->area);
    feed_back(master, "infoFld",
              {{"level", other->level()},
               {"map", other->area->id},
               {"x", cell(other->place.x, first.x)},
               {"y", cell(other->place.z, first.z)},
               {"hp", {other->hp, other->full_hp}},
               {"exp", at(*character, "exp")},
               {"club", text(record(other->kept(), "plate"), "nick")}});
}

void silence(World& world, Hero& master, const Value& command) {
    constexpr int64_t MINUTE = 60, LONGEST = 60 * 24 * 365;
    Account* account = nullptr;
    Record* character = world.accounts().character(text(command, "name"), &account);
    if (!character) {
        return answer(master, format("ไม่พบตัวละคร %s", text(command, "name")));
    }
    // The end is stored as a time in seconds: 5 minutes are now + 300. 0 minutes puts the end at
    // now, and the longest is 525600 minutes, a year.
    int64_t minutes = std::clamp<int64_t>(integer(command, "min"), 0, LONGEST);
    // Written to the stored character, so it also reaches one who isn't in the world.
    record_in(*character, "kept")["silentUntil"] = unix_time() + double(minutes * MINUTE);
    feed_back(master, "chatBlock", {{"name", at(*character, "name")}, {"acc", account->name}, {"min", minutes}});
}

void go_to_player(World& world, Hero& master, const Value& command) {
    enum Result { NOT_FOUND, DONE, ANOTHER_CHANNEL = 4 };
    Hero* other = world.hero(text(command, "name"));
    // Near means that the master's channel leads to the very same area object. This also works for
    // heroes without a player, who have no channel to compare.
    bool is_near = other && world.area(master.player->channel, other->area->id) == other->area;
    // The answer goes out before the move. For one in another channel it is all that happens.
    feed_back(master, "m2c", {{"fb", !other ? NOT_FOUND : is_near ? DONE : ANOTHER_CHANNEL}});
    if (is_near) {
        world.send_to(master, other->area->id, other->place);
    }
}

void fetch_player(World& world, Hero& master, const Value& command) {
    Hero* other = world.hero(text(command, "name"));
    // One with a player must be in the master's channel. One without has no channel, so he has to
    // stand in the same area already.
    bool can_come =
        other && (other->player ? other->player->channel == master.player->channel : other->area == master.area);
    if (!can_come) {
        return answer(master, format("ไม่พบ %s ในแชนแนลนี้", text(command, "name")));
    }
    world.send_to(*other, master.area->id, master.place);
    feed_back(master, "raw", {{"name", "NET_MSG_GM_GENCHAR"}});
}

void kick(World& world, Hero& master, const Value& command) {
    Hero* other = world.hero(text(command, "name"));
    if (!other || !other->player) {
        return answer(master, format("ไม่พบ %s ในเกม", text(command, "name")));
    }
    // Answered before the kick, while the hero is still there to give his name.
    feed_back(master, "webKick", {{"name", other->name()}});
    world.kick(*other);
}

// ---- things and monsters

void make_item(World& world, Hero& master, const Value& command) {
    constexpr int64_t MOST = 100;
    std::string_view name = text(command, "to");
    // Without "to" the master makes it for himself.
    Hero* owner = name.empty() ? &master : world.hero(name);
    Value id = id_in(command);
    int64_t count = std::clamp<int64_t>(integer(command, "n", 1), 1, MOST);
    if (!owner || !kind_of(id).known) {
        // The owner is looked at first, so an unknown name is reported even if the thing is
        // unknown too. All answers go to the master, also when the thing is for somebody else.
        return answer(master, owner ? "ไม่มีไอเทมนี้" : format("ไม่พบ %s ในเกม", name));
    }
    bool fits = Bag(*owner).put_in(piece(id, count), true);
    answer(master, fits ? format("สร้าง %s x%d แล้ว", kind_of(id).name, count) : "กระเป๋าเต็ม");
}

// Registers the commands and keeps what they share: the monsters that were made, and the events
// that run. Both belong to the whole world, not to one master.
class GameMasters {
public:
    explicit GameMasters(World& world) : _world(world) {
        on("visible", set_visibility);
        on("whisper", set_whispers);
        on("mark", take_mark);
        on("move2pos", go_to_place);
        on("move2gate", go_to_gate);
        on("charInfo", tell_about);
        on("chatBlock", silence);
        on("move2char", go_to_player);
        on("genchar", fetch_player);
        on("kick", kick);
        on("makeItem", make_item);
        on("mobGen", &GameMasters::make_monster);
        on("mobDel", &GameMasters::remove_monsters);
        // One function for all three, which tells them apart by "op" in the command.
        on("eventExp", &GameMasters::change_event);
        on("eventItem", &GameMasters::change_event);
        on("eventMoney", &GameMasters::change_event);
        world.landed.connect([this](Hero& hero) { arrive(hero); });
    }

private:
    // ---- for nobody else
    void on(const std::string& operation, World::Deed deed) {
        constexpr int64_t LEAST_LEVEL = 11;
        _world.on("gm/" + operation, [deed = std::move(deed)](Hero& hero, const Value& command) {
            // Every command passes this check, because the other two forms of on end here. It is
            // also what lets the functions above use master.player without asking; a command
            // registered with _world.on directly would have neither.
            if (integer(hero.character, "userLvl") < LEAST_LEVEL || !hero.player) {
                return feed_back(hero, "deny", {{"msg", "บัญชีนี้ไม่มีสิทธิ์ใช้คำสั่ง GM"}});
            }
            deed(hero, command);
        });
    }
    void on(const std::string& operation, void (*deed)(World&, Hero&, const Value&)) {
        on(operation, [this, deed](Hero& hero, const Value& command) { deed(_world, hero, command); });
    }
    void on(const std::string& operation, void (GameMasters::*deed)(Hero&, const Value&)) {
        on(operation, [this, deed](Hero& hero, const Value& command) { (this->*deed)(hero, command); });
    }

    void make_monster(Hero& master, const Value& command) {
        constexpr size_t MOST = 200;
        Value type = id_in(command);
        std::string_view sort = text(creature_kind(type), "t");
        // Those that are gone are dropped before counting, so that only living ones use up the
        // limit of 200. The limit holds for all masters and maps together.
        std::erase_if(_made, [](const Ref<Monster>& monster) { return !monster || monster->gone; });
        if (sort != "mob" || _made.size() >= MOST) {
            return answer(master, sort == "mob" ? "มอนสเตอร์ที่เสกไว้เยอะเกินไป" : "ไม่มีมอนสเตอร์นี้");
        }
        _made.emplace_back(&master.area->add<Monster>(type, place_of_cell(*master.area, command)));
    }

    // Of a kind all, also those that live there; otherwise only those that were made.
    void remove_monsters(Hero& master, const Value& command) {
        int64_t removed = 0;
        for (Monster* monster : master.area->all<Monster>()) {
            bool is_made = std::ranges::any_of(_made, [&](const Ref<Monster>& one) { return one.get() == monster; });
            // Whether "mid" is in the command decides, not its value. With it the kind is
            // compared, without it the monster must be in _made. Either way only the master's own
            // area is searched.
            if (command.as_object().contains("mid") ? same(monster->type(), id_in(command)) : is_made) {
                monster->vanish();
                ++removed;
            }
        }
        answer(master, format("ลบมอนสเตอร์ %d ตัว", removed));
    }

    // ---- events
    void change_event(Hero& master, const Value& command) {
        constexpr double MOST = 10;
        std::string_view operation = text(command, "op");
        // Whatever is neither "eventExp" nor "eventItem" counts as money.
        std::string_view key = operation == "eventExp" ? "exp" : operation == "eventItem" ? "item" : "money";
        if (truth(command, "end")) {
            // An event that ended is taken out instead of set to 1. tell_events reads a missing
            // one as 1, and arrive can see from an empty record that nothing runs.
            remove(_events, key);
        } else {
            set(_events, key, {{"r", std::clamp(real(command, "rate", 1), 1.0, MOST)}});
        }
        // Everybody has to be told, since tell_events is also what changes the rates of each hero.
        for (Hero* hero : _world.heroes()) {
            tell_events(*hero, true);
        }
        feed_back(master, "raw", {{"name", "NET_MSG_GM_EVENT"}});
    }

    void arrive(Hero& hero) {
        if (!_events.empty()) {
            tell_events(hero, false);
        }
        // Sets and tells the veil again on each landing. 1024 becomes "none", which set_visibility
        // turns into 1024 again; 2048 goes by way of "off".
        if (hero.veil() != 0) {
            set_visibility(hero, {{"mode", hero.veil() & HIDDEN ? "none" : "off"}});
        }
    }

    // Sets the hero's rates and tells him of them in one step, so the two can't differ. is_news
    // tells a change from what a newcomer finds running.
    void tell_events(Hero& hero, bool is_news) const {
        auto rate = [this](std::string_view key) { return real(at(_events, key), "r", 1); };
        hero.rates = {rate("exp"), rate("item"), rate("money")};
        hero.say({{"t", "gmEvent"}, {"ev", _events}, {"live", is_news}});
    }

    World& _world;
    std::vector<Ref<Monster>> _made;
    Record _events;  // those that run, as messages have them
};

const WorldPart<GameMasters> MADE;

}  // namespace
}  // namespace gateway
