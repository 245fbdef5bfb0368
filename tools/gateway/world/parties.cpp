// Parties: invitations, who leads, and how everyone is.
#include "gateway/world/parties.h"

#include "gateway/world/world.h"

#include <algorithm>

namespace gateway {
namespace {

// Checked when inviting and again when the answer comes, because others may have joined in
// between.
constexpr size_t MOST = 6;

// Why nobody joins.
constexpr int REFUSED = 1, FULL = 2, HAS_ONE = 3, UNKNOWN = 4;

Record card_of(const Hero& hero) {
    return {{"gaea", hero.number}, {"name", hero.name()}, {"lv", hero.level()}, {"hp", {hero.hp, hero.full_hp}}};
}

// The marks are set before anyone is told, so each present member already knows whether he leads
// when the event goes out.
void set_master(Group& group, int64_t gaea) {
    int64_t old = std::exchange(group.master, gaea);
    group.mark();
    group.tell({{"t", "partyMaster"}, {"pid", group.id}, {"master", gaea}, {"old", old}});
}

void unmark(const Group::Member& member) {
    if (member.hero) {
        member.hero->party = 0;
        member.hero->leads_party = false;
    }
}

const WorldPart<Parties> MADE;

}  // namespace

// ---- a party

void Group::tell(const Value& event) {
    for (Member& member : members) {
        if (member.hero) {
            member.hero->say(event);
        }
        // Who is between two maps can't be told. For party events a flag is enough, since land()
        // then sends the whole party as it is by that time.
        member.missed_something |= !member.hero && text(event, "t").starts_with("party");
        // Dice events are not part of look(), so they are kept one by one, in order, and said
        // again when he lands.
        if (!member.hero && text(event, "t") == "x45") {
            member.missed_dice.push_back(keep(event));
        }
    }
}

// Built from the cards and not from the heroes, so that members who are away are still listed, as
// they were last known.
Value Group::look() const {
    List cards;
    for (const Member& member : members) {
        cards.push_back(member.card);
    }
    return {{"t", "party"}, {"pid", id}, {"master", master}, {"opt", rules}, {"members", std::move(cards)}};
}

// The heroes carry a copy of their party's number and of who leads. It has to be renewed whenever
// a member joins, the master changes or a hero lands, as the callers do.
void Group::mark() const {
    for (const Member& member : members) {
        if (member.hero) {
            member.hero->party = id;
            member.hero->leads_party = member.hero->number == master;
        }
    }
}

// Compares the cards, because a member who is away has no hero to ask.
std::vector<Group::Member>::iterator Group::find(int64_t gaea) {
    return std::ranges::find_if(members, [gaea](const Member& m) { return integer(m.card, "gaea") == gaea; });
}

// ---- all of them

Parties::Parties(World& world) : _world(world) {
    world.on("partyInvite", this, &Parties::invite);
    world.on("partyAnswer", this, &Parties::answer);
    world.on("partyLeave", this, &Parties::leave);
    world.on("partyOption", this, &Parties::set_rules);
    world.on("x45/partyAuth", this, &Parties::hand_over);
    world.landed.connect([this](Hero& hero) { land(hero); });
    _life.start(tell_hp());
    _life.start(drop_the_lost());
}

Group* Parties::of(const Hero& hero) {
    auto found = std::ranges::find_if(_groups, [&hero](Group& group) { return group.has(hero.number); });
    return found == _groups.end() ? nullptr : &*found;
}

// Whoever has to remember a party while others change should keep its number and look it up here:
// the parties lie in a vector, where adding or erasing one can move the rest.
Group* Parties::find(int64_t id) {
    auto found = std::ranges::find(_groups, id, &Group::id);
    return found == _groups.end() ? nullptr : &*found;
}

Hero* Parties::other_of(const Hero& hero, const std::function<bool(const Hero&)>& is_meant) const {
    for (Hero* other : _world.heroes()) {
        // Those who play by themselves are on every channel.
        bool is_here = other->area == hero.area ||
                       (other->player && hero.player && other->player->channel == hero.player->channel);
        if (is_here && other != &hero && is_meant(*other)) {
            return other;
        }
    }
    return nullptr;
}

void Parties::invite(Hero& hero, const Value& command) {
    Hero* other = other_of(hero, [&command](const Hero& one) { return one.id() == integer(command, "cha"); });
    const Group* own = of(hero);
    // The first problem that applies is the one told. A missing hero must come first, since the
    // later cases look at him. No own party is no problem: one is made when the invitation is
    // accepted.
    int problem = !other                               ? UNKNOWN
                  : of(*other)                         ? HAS_ONE
                  : own && own->members.size() >= MOST ? FULL
                  : other->turns_away(hero)            ? REFUSED
                                                       : 0;
    if (problem != 0) {
        hero.say({{"t", "partyLureFb"}, {"ans", problem}, {"name", other ? other->name() : ""}});
        return;
    }
    // The invitation isn't stored. answer() reads "gaea" and "opt" out of the "inv" that comes
    // with the reply, and checks the state of both parties anew.
    other->say({{"t", "partyInvite"}, {"name", hero.name()}, {"gaea", hero.number}, {"opt", at(command, "opt")}});
}

void Parties::answer(Hero& hero, const Value& command) {
    const Value& invitation = at(command, "inv");
    Hero* host = other_of(hero, [&invitation](const Hero& one) { return one.number == integer(invitation, "gaea"); });
    if (!host || of(hero)) {
        return;
    }
    // Zero accepts; anything else is passed on to the host as a refusal.
    if (integer(command, "ans") != 0) {
        host->say({{"t", "partyLureFb"}, {"ans", REFUSED}, {"name", hero.name()}});
        return;
    }
    Group* group = of(*host);
    if (group && group->members.size() >= MOST) {  // others were quicker
        hero.say({{"t", "partyLureFb"}, {"ans", FULL}, {"name", host->name()}});
        return;
    }
    if (!group) {
        // The first guest brings the party into being, with the host as its master and the rules
        // from the invitation. The host is shown a party of one, and then hears of the guest like
        // any other member.
        group = &_groups.emplace_back(Group{new_number(), host->number, at(invitation, "opt"), {}});
        group->members.push_back({host, card_of(*host)});
        host->say(group->look());
    }
    // Told before the newcomer is in the list: the old members get just his card, while he gets
    // the whole party. When a third joins, two hear "partyAdd" and he receives three cards.
    group->tell({{"t", "partyAdd"}, {"m", card_of(hero)}});
    group->members.push_back({&hero, card_of(hero)});
    group->mark();
    hero.say(group->look());
}

void Parties::leave(Hero& hero, const Value& command) {
    int64_t gaea = integer(command, "gaea");
    Group* group = of(hero);
    // Anyone may leave by himself, and the master may also send another away. The last test is
    // needed because part() takes for granted that the member is there.
    if (group && (gaea == hero.number || group->master == hero.number) && group->has(gaea)) {
        part(*group, gaea);
    } else {
        hero.say({{"t", "partyError"}, {"code", UNKNOWN}});
    }
}

void Parties::part(Group& group, int64_t gaea) {
    // Comes first so that the one who goes hears it too. His marks must be cleared before the
    // erasure, after which the party no longer knows his hero.
    group.tell({{"t", "partyDel"}, {"gaea", gaea}});
    unmark(*group.find(gaea));
    group.members.erase(group.find(gaea));
    // Nor do those who play by themselves stay together when no player is left: they would be of no use to the next
    // one.
    bool is_played =
        std::ranges::any_of(group.members, [](const Group::Member& m) { return !m.hero || m.hero->player; });
    // A party of two ends when one goes. A member who is away counts as a player here, so a party
    // isn't lost while its last player changes maps.
    if (group.members.size() < 2 || !is_played) {
        group.tell({{"t", "partyDissolve"}});
        std::ranges::for_each(group.members, unmark);
        // The reference to the party is good for nothing after this, so callers must not touch it
        // once part() returns.
        std::erase_if(_groups, [&group](const Group& g) { return &g == &group; });
    } else if (gaea == group.master) {
        // Members are added at the back, so the front one has been in it longest. This works only
        // because the old master has already been erased.
        set_master(group, integer(group.members.front().card, "gaea"));
    }
}

void Parties::hand_over(Hero& hero, const Value& command) {
    Group* group = of(hero);
    int64_t gaea = integer(command, "gaea");
    if (group && group->master == hero.number && group->has(gaea)) {
        set_master(*group, gaea);
    }
}

void Parties::set_rules(Hero& hero, const Value& command) {
    constexpr int64_t LOOT_RULES = 5, MONEY_RULES = 3;
    Group* group = of(hero);
    int64_t loot = as_integer(at(at(command, "opt"), size_t(0))), money = as_integer(at(at(command, "opt"), 1));
    if (group && group->master == hero.number && loot >= 1 && loot <= LOOT_RULES && money >= 1 &&
        money <= MONEY_RULES) {
        // Rebuilt from the three numbers instead of keeping what was sent; a missing third becomes
        // 1. Rules out of range, or from someone who isn't the master, change nothing. A first
        // number of 5 makes rolls_dice() true.
        group->rules = {loot, money, as_integer(at(at(command, "opt"), 2), 1)};
        group->tell({{"t", "partyOpt"}, {"opt", group->rules}});
    }
}

// Who only comes from another map knows his party, and would be told that he has joined it.
void Parties::land(Hero& hero) {
    if (Group* group = of(hero)) {
        Group::Member& member = *group->find(hero.number);
        member.hero = &hero;
        group->mark();
        // The exchange stands on the left of the || so that the flag is cleared in every case. A
        // new player needs the party even if nothing happened while he was away.
        if (std::exchange(member.missed_something, false) || (hero.player && hero.player->is_new)) {
            hero.say(group->look());
        }
        for (const Value& event : std::exchange(member.missed_dice, {})) {
            hero.say(event);
        }
    } else if (_dropped.erase(hero.number) > 0) {
        // drop_the_lost() left his number here; erasing it makes sure he is told once.
        hero.say({{"t", "partyDissolve"}});
    }
}

// Whoever loses the connection has a while to come back.
Task<> Parties::drop_the_lost() {
    constexpr double PAUSE = 1, PATIENCE = 30;
    while (true) {
        co_await seconds(PAUSE);
        // Collected first and parted afterwards, since part() erases members and even whole
        // parties, which would break the loops over them.
        std::vector<std::pair<int64_t, int64_t>> lost;  // a party, and who is no longer with it
        for (Group& group : _groups) {
            for (Group::Member& member : group.members) {
                // Any sight of the hero sets the count back to zero. It grows by one a second and
                // must exceed 30, so he is dropped at the 31st count in a row.
                member.away = member.hero ? 0 : member.away + PAUSE;
                if (member.away > PATIENCE) {
                    lost.emplace_back(group.id, integer(member.card, "gaea"));
                }
            }
        }
        for (const auto& [id, gaea] : lost) {
            // Looked up anew for each, because parting with the one before may have dissolved this
            // party or moved it.
            if (Group* group = find(id)) {
                part(*group, gaea);
                _dropped.insert(gaea);
            }
        }
    }
}

Task<> Parties::tell_hp() {
    while (true) {
        co_await seconds(0.5);
        for (Group& group : _groups) {
            for (Group::Member& member : group.members) {
                // The card holds what the others were last told, so nothing is sent while life and
                // full life stay the same. The level goes along with such a change but doesn't
                // cause one.
                if (member.hero && !same(at(card_of(*member.hero), "hp"), at(member.card, "hp"))) {
                    member.card = card_of(*member.hero);
                    group.tell({{"t", "partyHp"},
                                {"gaea", member.hero->number},
                                {"hp", at(member.card, "hp")},
                                {"lv", at(member.card, "lv")}});
                }
            }
        }
    }
}

}  // namespace gateway
