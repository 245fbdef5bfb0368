#include "world/pets.h"

#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/scene/model.h"
#include "items/item_db.h"
#include "service/net.h"

#include <cmath>

namespace velkor {
namespace {

constexpr std::string_view UNNAMED = "สัตว์เลี้ยง";
constexpr Color NAME_COLOR{1, 0.9f, 0.5f};

// In `flag` of messages about steps.
enum Steps { MOVES = 1, STOPS = 4, RUNS = 16 };

// Skills by which a pet brings things, the second number of their ids.
constexpr int FETCHING = 26;
enum Fetching { EVERYTHING = 6, RARE_THINGS, POTIONS, MONEY, MATERIALS, SURPRISES };

bool brings(int skill, const Drop& drop) {
    const Item& item = item_db().get_def(drop.item);
    bool money = drop.kind == Drop::MONEY;
    switch (skill) {
        case EVERYTHING:
            return true;
        case RARE_THINGS:
            return !money && item.grade > 0;
        case POTIONS:
            return !money && item.type == Item::POTION;
        case MONEY:
            return money;
        case MATERIALS:
            return !money && (item.type == Item::STONE || item.type == Item::ORE);
        case SURPRISES:
            return !money && item.type == Item::SURPRISE;
        default:
            return false;
    }
}

List pair_of(const Value& pair) { return {keep(at(pair, size_t(0))), keep(at(pair, 1))}; }

List with_accessory(const Value& before, int64_t suit, Id accessory) {
    constexpr int64_t SECOND = 10;
    List worn = pair_of(before);
    worn[suit == SECOND ? 1 : 0] = accessory ? Value(accessory.pair()) : Value();
    return worn;
}

// Messages name either both accessories or the one that changed.
List accessories_after(const Value& before, const Value& m) {
    return at(m, "puton").is_array() ? pair_of(at(m, "puton"))
                                     : with_accessory(before, integer(m, "suit"), Id::from(at(m, "item")));
}

// Its own one, or that of the creature whose skin it wears.
struct Figure {
    std::string path;  // empty without a model
    float scale = 1;
    bool disguised = false;
};
Figure figure_of(const Record& creatures, const Record& pet) {
    const Value& kind = at(creatures, Id::from(at(pet, "petId")).key());
    std::string_view file = text(kind, "g");
    Figure figure{.scale = float(real(kind, "sc", 1))};
    if (std::optional<PetDressing::Skin> skin = PetDressing::skin_of(text(pet, "skin"))) {
        figure.scale *= skin->scale;
        std::string_view worn = text(at(creatures, skin->creature.key()), "g");
        if (!worn.empty()) {
            file = worn;
            figure.disguised = true;
        }
    }
    figure.path = file.empty() ? "" : "data/crow/" + std::string(file);
    return figure;
}

// The own pet comes along to the next map. Its model stays in memory meanwhile, as the clothes of its owner do, or each
// world would load it anew and show a capsule until then.
void keep_model(const std::string& path) {
    static Loading<Model> kept;
    kept = load_model(path);
}

}  // namespace

Pets::Pets(WorldBase& base, Drops& drops, const Movement& movement, Actors& actors, const Holsters& holsters,
           Looks& looks, const WorldMap& map)
    : _base(base), _drops(drops), _movement(movement), _actors(actors), _holsters(holsters), _looks(looks), _map(map) {
    base.on("petMe", this, &Pets::called_out);
    base.on("petAny", this, &Pets::in_sight);
    base.on("petGoto", this, &Pets::walks);
    base.on("petStop", this, &Pets::walks);
    base.on("petGone", this, &Pets::put_away);
    base.on("out", this, &Pets::out);
    base.on("petFoodFb", this, &Pets::fed);
    base.on("petFact", this, &Pets::learned);
    base.on("petFactOff", this, &Pets::forgot);
    base.on("petLook", this, &Pets::changed_look);
    base.on("petAcc", this, &Pets::changed_accessory);
    looks.remodelled.connect(base.life, [this](const Actor& actor) {
        if (&actor == own_pet()) {
            keep_model(figure_of(_base.tables.crow_tab, my_pet).path);
        }
    });
    base.events.on(base.life, "petFull", [this](const Value& m) { pet_full = integer(m, "full", pet_full); });
}

// ---- coming and going

void Pets::called_out(const Value& m) {
    constexpr int64_t NOBODY = 4294967295;
    if (integer(m, "guid", NOBODY) == NOBODY || !Id::from(at(m, "petId"))) {
        return;
    }
    if (Actor* former = own_pet(); former && former->id != integer(m, "guid")) {
        remove(*former);
    }
    bool is_new = !is_own(integer(m, "guid"));  // else it has only learned something
    my_pet = as_record(keep(m));
    pet_full = integer(m, "full");
    show(my_pet);
    if (is_new) {
        _base.signals.sys_msg(format("เรียก %s ออกมาแล้ว", text(m, "name", UNNAMED)));
    }
}

void Pets::in_sight(const Value& m) {
    if (at(m, "guid").is_null()) {
        return;
    }
    bool mine = _base.me.contains("gaea") && integer(m, "owner", -1) == integer(_base.me, "gaea");
    if (!mine) {
        show(as_record(m));
        if (integer(m, "flag") & MOVES && at(m, "tar").is_array()) {
            walks(m);
        }
        return;
    }
    if (own_pet()) {
        return;
    }
    for (const auto& [key, value] : as_record(m)) {
        set(my_pet, key, keep(value));
    }
    show(my_pet);
}

// The own one goes where this program lets it go.
void Pets::walks(const Value& m) {
    int64_t guid = integer(m, "guid", -1);
    Actor* pet = _actors.pets.find(guid);
    if (pet && !is_own(guid)) {
        pet->move_to(_map.scene_point(at(m, "pos")), _map.goal_of(m), integer(m, "flag") & RUNS);
    }
}

void Pets::put_away(const Value& m) {
    bool mine = !my_pet.empty() && (at(m, "guid").is_null() || is_own(integer(m, "guid")));
    if (Actor* pet = mine ? own_pet() : _actors.pets.find(integer(m, "guid", -1))) {
        remove(*pet);
    }
    if (!mine) {
        return;
    }
    my_pet.clear();
    if (!truth(m, "moveMap")) {
        _base.signals.sys_msg("เก็บสัตว์เลี้ยงแล้ว");
    }
}

void Pets::out(const Value& m) {
    constexpr int64_t PET = 5;
    for (const Value& gone : list(m, "ids")) {
        int64_t guid = as_integer(at(gone, 1), -1);
        Actor* pet = as_integer(at(gone, size_t(0))) == PET ? _actors.pets.find(guid) : nullptr;
        if (pet && !is_own(guid)) {
            remove(*pet);
        }
    }
}

// ---- food and skills

void Pets::fed(const Value& m) {
    enum Answer { FED, FED_TOO, FULL, WRONG_FOOD };
    int64_t answer = integer(m, "fb"), full = integer(m, "full", -1);
    if (full >= 0 && !my_pet.empty()) {
        pet_full = full;
    }
    if (answer == FED || answer == FED_TOO) {
        if (!pet_feed_quiet) {
            std::string_view more = my_pet.empty() ? " — เรียกสัตว์เลี้ยงออกมาได้แล้ว" : "";
            _base.signals.sys_msg(format("ให้อาหารแล้ว · อิ่ม %d%%%s", std::lround(double(full) / 10), more));
        }
    } else if (answer == FULL) {
        _base.signals.sys_msg("ให้อาหารไม่ได้ (สัตว์เลี้ยงอิ่มแล้ว)");
    } else if (answer == WRONG_FOOD) {
        _base.signals.sys_msg("อาหารนี้ใช้กับสัตว์เลี้ยงตัวนี้ไม่ได้");
    } else {
        _base.signals.sys_msg(format("ให้อาหารไม่สำเร็จ (%d)", answer));
    }
}

void Pets::learned(const Value& m) {
    if (my_pet.empty()) {
        return;
    }
    for (const Value& entry : list(m, "f")) {
        set_skill(integer(entry, "i", -1), at(entry, "id"));
    }
    _pet_fetch.reset();
}

void Pets::use_skill(int64_t slot, Id skill) {
    if (!my_pet.empty()) {
        set_skill(slot, skill.pair());
        _pet_fetch.reset();
    }
}

void Pets::forgot(const Value& m) {
    int64_t slot = integer(m, "slot", -1);
    if (!my_pet.empty() && (slot == 0 || slot == 1)) {
        set_skill(slot, Id().pair());
    }
}

void Pets::set_skill(int64_t slot, const Value& skill) {
    if (slot == 0 || slot == 1) {
        List skills = pair_of(at(my_pet, "act"));
        skills[size_t(slot)] = keep(skill);
        set(my_pet, "act", std::move(skills));
    }
}

// ---- looks

void Pets::changed_look(const Value& m) { change_look(integer(m, "guid", -1), as_record(m)); }

void Pets::change_look(const Record& news) {
    Record known;
    for (const auto& [key, value] : news) {
        if (!value.is_null()) {
            set(known, key, value);
        }
    }
    if (!my_pet.empty()) {
        change_look(integer(my_pet, "guid"), known);
    }
}

void Pets::change_look(int64_t guid, const Record& news) {
    bool mine = is_own(guid);
    for (std::string_view key : {"name", "style", "color", "maxSlot", "skin"}) {
        if (mine && !at(news, key).is_null()) {
            set(my_pet, key, keep(at(news, key)));
        }
    }
    Actor* pet = _actors.pets.find(guid);
    if (pet && at(news, "skin").is_null()) {
        PetDressing::change(*pet, news);
        pet->set_label(std::string(text(news, "name")), _base.tables.font, NAME_COLOR);
    } else if (pet) {
        // In its new skin it is another figure. The server sends those of others anew.
        Vec3 here = pet->position();
        remove(*pet);
        if (mine) {
            show(my_pet).snap(here);
        }
    }
}

void Pets::changed_accessory(const Value& m) {
    int64_t guid = integer(m, "guid", -1);
    if (!my_pet.empty() && (truth(m, "own") || is_own(guid))) {
        wear(accessories_after(at(my_pet, "puton"), m));
    } else if (Actor* pet = _actors.pets.find(guid)) {
        const Value& before = at(PetDressing::look_of(*pet), "puton");
        PetDressing::change(*pet, {{"puton", accessories_after(before, m)}});
    }
}

void Pets::dress(int64_t suit, Id accessory) {
    if (!my_pet.empty()) {
        wear(with_accessory(at(my_pet, "puton"), suit, accessory));
    }
}

void Pets::wear(List accessories) {
    if (Actor* pet = own_pet()) {
        PetDressing::change(*pet, {{"puton", accessories}});
    }
    set(my_pet, "puton", std::move(accessories));
}

// ---- pets on the map

Actor& Pets::show(const Record& pet) {
    Actor* known = _actors.pets.find(integer(pet, "guid"));
    Actor& actor = known ? *known : make(pet);
    PetDressing::change(actor, pet);
    set(actor.info, "owner", integer(pet, "owner", -1));
    std::string name(text(pet, "name"));
    if (name.empty()) {
        name = text(at(_base.tables.crow_tab, Id::from(at(pet, "petId")).key()), "n", UNNAMED);
        bool mine = _base.me.contains("gaea") && integer(pet, "owner", -1) == integer(_base.me, "gaea");
        name += mine ? " (ของคุณ)" : "";
    }
    actor.set_label(std::move(name), _base.tables.font, NAME_COLOR);
    return actor;
}

Actor& Pets::make(const Record& pet) {
    Actor& actor = _actors.make_actor(Actor::NPC, integer(pet, "guid"));
    _actors.pets.add(actor);
    actor.cid = "pet";
    actor.height = 10;
    const Value& kind = at(_base.tables.crow_tab, Id::from(at(pet, "petId")).key());
    actor.walk_v = float(real(pet, "walk", real(kind, "wv", 10)));
    actor.run_v = float(real(pet, "run", real(kind, "rv", 30)));

    Figure figure = figure_of(_base.tables.crow_tab, pet);
    if (figure.disguised) {
        PetDressing::set_disguised(actor);
    }
    _looks.assign_model(actor, std::move(figure.path), figure.scale, {1, 0.8f, 0.3f});

    constexpr Vec3 BESIDE{6, 0, 6};
    bool placed = !at(pet, "pos").is_null();
    Vec3 beside = _actors.player ? _actors.player->position() + BESIDE : Vec3{};
    actor.snap(placed ? _map.scene_point(at(pet, "pos")) : beside);
    return actor;
}

void Pets::remove(Actor& pet) {
    _actors.pets.remove(pet);
    pet.free();
}

// ---- the own one's steps

void Pets::tick(double seconds) {
    constexpr double EVERY = 0.25;
    _dressing.tick();
    _pet_acc += seconds;
    if (_pet_acc < EVERY) {
        return;
    }
    _pet_acc = 0;
    Actor* pet = own_pet();
    if (pet && _actors.player && !fetch(*pet)) {
        follow(*pet);
    }
}

void Pets::follow(Actor& pet) {
    constexpr float LOST = 260, FAR = 60, NEAR = 40;
    const Placement& player = _actors.player->placement();
    float far = flat(pet.position(), player.origin);
    if (far > LOST) {
        pet.snap(player.origin - player.z * 10);
        tell_stop(pet);
    } else if (far > NEAR || is_in_the_way(pet)) {
        float side = pet.id % 2 ? 7 : -7;
        Vec3 goal = player.origin - player.z * 12 + player.x * side;
        goal.y = _map.ground_y(goal.x, goal.z, goal.y + 4).value_or(goal.y);
        go(pet, goal, far > FAR || _movement.run);
    } else if (_pet_moving && !pet.moving()) {
        tell_stop(pet);
    }
}

bool Pets::is_in_the_way(const Actor& pet) const {
    constexpr float TOO_NEAR = 5;
    const Actor& player = *_actors.player;
    if (pet.moving() || player.moving()) {
        return false;
    }
    // The server lets it appear in the very place where the player stands, and what it fetches lies where he fights.
    bool in_front = dot(pet.position() - player.position(), player.placement().z) > 0;
    return flat(pet.position(), player.position()) < TOO_NEAR || (in_front && !_holsters.at_peace(player));
}

void Pets::go(Actor& pet, Vec3 place, bool run) {
    pet.move_to(pet.position(), place, run);
    _pet_moving = true;
    net().send({{"c", "petGoto"},
                {"guid", pet.id},
                {"pos", _map.v2g(pet.position())},
                {"tar", _map.v2g(place)},
                {"flag", run ? MOVES | RUNS : MOVES}});
}

void Pets::tell_stop(const Actor& pet) {
    _pet_moving = false;
    net().send({{"c", "petStop"}, {"guid", pet.id}, {"flag", int(STOPS)}, {"pos", _map.v2g(pet.position())}});
}

bool Pets::wants(const Drop& drop) const {
    if (_drops.was_put_down(drop)) {
        return false;
    }
    bool wanted = std::ranges::any_of(list(my_pet, "act"), [&drop](const Value& skill) {
        Id id = Id::from(skill);
        return id.main == FETCHING && brings(id.sub, drop);
    });
    bool surprise = wanted && item_db().get_def(drop.item).type == Item::SURPRISE;
    return wanted && (!surprise || (_drops.pick_ok(drop) && _base.host.bot_q_ok(drop)));
}

const Drop* Pets::nearest_wanted() const {
    float nearest = 110;
    const Drop* found = nullptr;
    for (const Drop& drop : _drops.drops) {
        float far = flat(drop.place, _actors.player->position());
        if (far <= nearest && !_pet_tried.contains(drop.id) && wants(drop)) {
            nearest = far;
            found = &drop;
        }
    }
    return found;
}

bool Pets::fetch(Actor& pet) {
    constexpr double PATIENCE = 6, SULKS = 15, AFTER_A_TRY = 4;
    constexpr float REACH = 10;
    std::erase_if(_pet_tried, [](const auto& tried) { return tried.second <= now(); });
    const Drop* drop = _pet_fetch ? _drops.find(_pet_fetch->drop) : nullptr;
    if (drop && now() - _pet_fetch->since > PATIENCE) {
        _pet_tried[drop->id] = now() + SULKS;
        drop = nullptr;
    }
    if (drop && !wants(*drop)) {
        drop = nullptr;  // it has unlearned that meanwhile
    }
    if (!drop) {
        drop = nearest_wanted();
        _pet_fetch = drop ? std::optional(Fetched{drop->id, now()}) : std::nullopt;
    }
    if (!drop) {
        return false;
    }
    if (flat(pet.position(), drop->place) <= REACH) {
        _drops.ask_for(*drop, true);
        _pet_tried[drop->id] = now() + AFTER_A_TRY;
        _pet_fetch.reset();
    } else if (!pet.moving()) {
        go(pet, drop->place, true);
    }
    return true;
}

}  // namespace velkor
