/*
 * Puts heroes and computer-played fighters on one map, gives each a side, counts who beats whom,
 * and sends the players home. fetch() notes the sides and sends the players over; when one lands,
 * the landed handler finds his side and calls enter(), which add_fellow() also uses for its
 * fighters. enter() opens the score, listens for defeats and tells the players who their foes are.
 * A Fighter fights whoever is close and otherwise walks where the field's wish points. close()
 * forgets the sides first and then empties the map.
 */
#include "gateway/world/match_field.h"

#include "engine/base/random.h"
#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "gateway/characters.h"
#include "gateway/world/relay.h"
#include "gateway/world/travel.h"

#include <algorithm>

namespace gateway {
namespace {

// Each picks another one, so that they don't all fall on the player.
Hero* foe_near(const Hero& hero, float sight) {
    std::vector<Hero*> foes = hero.area->near<Hero>(hero.place, sight);
    std::erase_if(foes, [&hero](const Hero* other) { return !other->alive() || !hero.may_hit(*other); });
    // The number spreads the choice: with three foes near, hero 7 takes the second (7 % 3 = 1) and
    // hero 8 the third.
    return foes.empty() ? nullptr : foes[size_t(hero.number) % foes.size()];
}

}  // namespace

// ---- who plays by himself

Fighter::Fighter(const World& world, Area& area, Record character, const Wish& wish)
    : Fellow(world, area, std::move(character)), _wish(wish) {
    // The wish is kept by reference, so it has to outlive the fighter. For fellows it is the
    // field's own member, and setting that anew redirects those already playing.
    _life.start(keep_playing());
}

// With a goal, only foes within 45 distract him; without one he looks as far as 400. A fight ends
// the decision, so he walks only when nobody is near enough, and stands still once within 15 of
// the goal.
void Fighter::decide() {
    constexpr float IN_THE_WAY = 45, SIGHT = 400, NEAR = 15;
    constexpr double A_MOMENT = 0.5;
    std::optional<Vec3> goal = _wish(hero());
    if (Hero* foe = foe_near(hero(), goal ? IN_THE_WAY : SIGHT)) {
        return fight(*foe);
    }
    wait_for_others(A_MOMENT);
    if (goal && ground_distance(*goal, hero().place) > NEAR) {
        act({{"c", "move"},
             {"from", triple(hero().place)},
             {"to", triple(hero().area->ground().at(goal->x, goal->z))},
             {"run", true}});
    }
}

// ---- the field

MatchField::MatchField(World& world, int64_t channel, const Value& map)
    : _world(world), _area(*world.area(channel, map)) {
    // Fires for whoever lands on whatever map, hence both checks. A player who comes back lands
    // again and gets the same side, as long as close() hasn't cleared the list.
    world.landed.connect(_life, [this](Hero& hero) {
        auto side = _sides.find(hero.id());
        if (hero.area == &_area && side != _sides.end()) {
            enter(hero, side->second);
        }
    });
}

// The count is static and so runs on through all fields: no two fellows share an id. The fifth has
// number 4, id 920005 and class 1.
void MatchField::add_fellow(std::string_view name, int64_t side) {
    constexpr int64_t FIRST_ID = 920'001;
    constexpr int CLASSES = 3;
    static int64_t count = 0;
    int64_t number = count++;
    Record character = new_character(FIRST_ID + number, {{"name", name},
                                                         {"cls", number % CLASSES},
                                                         {"level", 3},
                                                         {"school", number % CLASSES},
                                                         {"hair", number % CLASSES}});
    character["pos"] = triple(place_for(side));
    _fellows.push_back(std::make_unique<Fighter>(_world, _area, std::move(character), wish));
    enter(_fellows.back()->fighter(), side);
}

// Each beside the others.
Vec3 MatchField::place_for(int64_t side) {
    // Up to 30 to either side along x, then moved to the nearest ground. A side without a
    // beginning gets a zero one from the map's operator[].
    return _area.ground().nearest(begins[side] + Vec3{float(random_real(-30, 30)), 0, 0});
}

Task<> MatchField::fetch(std::map<int64_t, int64_t> sides) {
    constexpr double LONGEST = 25;
    // Must be set before anybody is sent, since the landed handler looks here for the side.
    _sides = sides;
    for (auto [character, side] : sides) {
        if (Hero* hero = _world.hero(character)) {
            _world.send_to(*hero, _area.id, place_for(side));
        }
    }
    // Looks once a second, 25 times at most. Somebody who isn't in the world still counts among
    // the expected, so the others then wait the full time.
    for (double left = LONGEST; left > 0 && players().size() < sides.size(); --left) {
        co_await seconds(1);
    }
}

void MatchField::enter(Hero& hero, int64_t side) {
    hero.side = side;
    // After the side is set, because a new score copies it.
    score(hero);
    // The slot is empty on the first visit only. Connecting again when he lands a second time
    // would count each defeat twice.
    if (!std::exchange(_watched[&hero], &hero)) {
        hero.beaten.connect(_life, [this, &hero](Hero& by) {
            ++score(hero).deaths;
            ++score(by).kills;
            // Raised after both counts, so listeners already see the new score.
            beaten(hero, by);
        });
    }
    // Everybody's list is sent anew, as the newcomer may be a foe to those who were here before
    // him.
    for (Hero* player : players()) {
        show_foes(*player);
    }
    if (hero.player) {
        came(hero);
    }
}

// Clients ask nobody but the list of enemies.
void MatchField::show_foes(Hero& hero) const {
    for (const Hero* other : all()) {
        if (other->side != hero.side) {
            hero.say({{"t", "pkAdd"}, {"cha", other->id()}, {"name", other->name()}, {"bad", true}});
        }
    }
}

std::vector<Hero*> MatchField::all() const { return _area.all<Hero>(); }

std::vector<Hero*> MatchField::players() const {
    std::vector<Hero*> some = all();
    std::erase_if(some, [](const Hero* hero) { return !hero->player; });
    return some;
}

// Asking also notes the time when players were last seen, so it has to be asked regularly. If the
// last one loses his line at 100, it stays true until 130; if all of them are in the world but on
// other maps, it is false at once.
bool MatchField::is_played() {
    constexpr double PATIENCE = 30;
    if (!players().empty()) {
        _played = now();
    }
    return now() < _played + PATIENCE && std::ranges::any_of(
                                             _sides,
                                             [this](const auto& side) {
                                                 const Hero* hero = _world.hero(side.first);
                                                 return !hero || hero->area == &_area;
                                             });
}

void MatchField::say(const Value& event) const {
    for (Hero* hero : players()) {
        hero->say(event);
    }
}

void MatchField::end_fights() const {
    for (const auto& fellow : _fellows) {
        fellow->fighter().side = 0;
    }
}

Task<> MatchField::close() {
    constexpr double A_MOMENT = 1;
    // First, so that whoever still lands here isn't entered again.
    _sides.clear();
    for (Hero* hero : players()) {
        leave_field(_world, *hero);
    }
    for (const auto& fellow : _fellows) {
        fellow->fighter().vanish();
    }
    co_await seconds(A_MOMENT);  // the last of them is still leaving
}

MatchField::Score& MatchField::score(const Hero& hero) {
    int64_t character = hero.id();
    // The details are copied on the first call and kept, so a row outlives its hero's visit.
    // References stay valid while other rows are added.
    auto [entry, is_new] = _scores.try_emplace(character);
    if (is_new) {
        entry->second = {.character = character,
                         .number = hero.number,
                         .side = hero.side,
                         .class_bit = hero.class_bit(),
                         .name = std::string(hero.name())};
    }
    return entry->second;
}

void leave_field(World& world, Hero& hero) {
    constexpr int OVER = 49;
    hero.say(relayed("NET_MSG_GCTRL_MATCHING_SYSTEM", ByteRecord(12).u32(8, OVER)));
    // Whoever leaves later meets him only on other maps, where he has to know it already.
    for (Hero* other : hero.area->all<Hero>()) {
        hero.say({{"t", "pkDel"}, {"cha", other->id()}});
        other->say({{"t", "pkDel"}, {"cha", hero.id()}});
    }
    // Before he goes home, and after the loop above, which still needs the field as his area.
    hero.side = 0;
    go_home(world, hero);
}

}  // namespace gateway
