#include "world/actors.h"

#include "engine/base/text.h"
#include "items/item_db.h"
#include "models/pc_model.h"

namespace velkor {
namespace {

// In `act` of whoever moves.
constexpr int64_t RUNS = 1;

std::array<int64_t, 2> health(const Value& hp) {
    return {as_integer(at(hp, size_t(0)), 1), as_integer(at(hp, size_t(1)), 1)};
}

std::string crow_key(const Value& cid) {
    return std::to_string(as_integer(at(cid, size_t(0)))) + "," + std::to_string(as_integer(at(cid, size_t(1))));
}

}  // namespace

// ---- rosters

Actor* Roster::find(int64_t id) const {
    auto found = _by_id.find(id);
    return found == _by_id.end() ? nullptr : found->second;
}

void Roster::add(Actor& actor) {
    _all.push_back(&actor);
    _by_id[actor.id] = &actor;
}

void Roster::remove(const Actor& actor) {
    std::erase(_all, &actor);
    _by_id.erase(actor.id);
}

// ---- the own character

Actors::Actors(WorldBase& base, const WorldMap& map, Looks& looks) : _base(base), _map(map), _looks(looks) {
    base.on("pc", this, &Actors::pc);
    base.on("crow", this, &Actors::crow);
    base.on("out", this, &Actors::out);
    base.on("jump", this, &Actors::jump);
    base.on("pcputon", this, &Actors::dressed);
    base.on("pcPutUpd", this, &Actors::changed_piece);
    base.on("pmOpenBrd", this, &Actors::shop);
    base.on("pmCloseBrd", this, &Actors::shop);
    base.on("vehicleBrd", this, &Actors::other_rides);
    base.on("vehicleFb", this, &Actors::own_rides);
    base.events.on(base.life, "goto", [this](const Value& m) {
        Actor* walker = pcs.find(integer(m, "gaea"));
        if (walker && !walker->shop_tag) {
            pm_titles.erase(walker->id);  // his stall was closed out of sight
        }
        go(walker, m);
    });
    base.events.on(base.life, "cmove", [this](const Value& m) { go(crows.find(integer(m, "gid")), m); });
    base.events.on(base.life, "myputon", [this](const Value&) {
        if (player) {
            _looks.queue_look(*player);
        }
    });
}

void Actors::make_player() {
    player = &make_actor(Actor::PC, integer(_base.me, "gaea"));
    player->own = true;
    Velocity velocity = velocity_of(Look::from(_base.me).cls);
    player->walk_v = velocity.walk;
    player->run_v = velocity.run;
    player->set_label(std::string(text(_base.me, "name")), _base.tables.font, {});
    _looks.set_pc_model(*player);
}

void Actors::refresh_looks() {
    std::vector<Actor*> players = pcs.all();
    if (player) {
        players.push_back(player.get());
    }
    for (Actor* actor : players) {
        _looks.forget(*actor);
        _looks.queue_look(*actor);
    }
}

Actors::Velocity Actors::velocity_of(uint32_t cls) {
    static constexpr Velocity BY_CLASS[] = {
        {15, 42}, {12, 36}, {16, 42}, {13, 40}, {15, 41}, {15, 41}, {15, 42}, {12, 36}, {16, 42}, {13, 40},
        {15, 40}, {15, 40}, {12, 44}, {12, 44}, {15, 41}, {15, 41}, {15, 40}, {15, 40}, {14, 40}, {14, 40},
    };
    auto index = size_t(PcModel::class_index(cls));
    return index < std::size(BY_CLASS) ? BY_CLASS[index] : Velocity{12, 36};
}

bool Actors::is_own(int64_t id) const { return player && _base.me.contains("gaea") && id == player->id; }

Actor* Actors::actor_of(int64_t kind, int64_t id) const {
    if (kind != Actor::PC) {
        return crows.find(id);
    }
    return is_own(id) ? player.get() : pcs.find(id);
}

Actor* Actors::actor_of(const Value& kind_and_id) const {
    return actor_of(as_integer(at(kind_and_id, size_t(0)), -1), as_integer(at(kind_and_id, 1), -1));
}

bool Actors::owner_is_unseen(const Actor& companion) const {
    const Actor* owner = pcs.find(integer(companion.info, "owner", -1));
    return owner && owner->unseen;
}

// ---- coming

void Actors::pc(const Value& m) {
    int64_t id = integer(m, "gaea");
    if (is_own(id)) {
        return;
    }
    Actor* known = pcs.find(id);
    Actor& actor = known ? *known : make_pc(m);
    actor.info = as_record(keep(m));
    if (!known) {
        _looks.set_pc_model(actor);
    } else if (std::string_view name = text(m, "name"); !name.empty() && actor.label) {
        actor.label->set_text(std::string(name));
    }
    Vec3 here = _map.scene_point(at(m, "pos"));
    actor.hp = health(at(m, "hp"));
    if (actor.dead) {
        actor.revive();
    }
    actor.set_position(here);
    actor.move_to(here, integer(m, "act") & RUNS ? _map.goal_of(m) : std::nullopt, true);
    if (actor.hp[0] <= 0) {
        actor.kill();
    }
}

Actor& Actors::make_pc(const Value& m) {
    Actor& actor = make_actor(Actor::PC, integer(m, "gaea"));
    pcs.add(actor);
    Velocity velocity = velocity_of(Look::from(m).cls);
    actor.walk_v = velocity.walk;
    actor.run_v = velocity.run;
    actor.set_label(std::string(text(m, "name")), _base.tables.font, {1, 1, 0.85f});
    return actor;
}

void Actors::crow(const Value& m) {
    Actor* actor = crows.find(integer(m, "gid"));
    if (!actor) {
        actor = make_crow(m);
    }
    if (!actor) {
        return;
    }
    actor->info = as_record(keep(m));
    if (actor->dead) {
        actor->revive();
    }
    actor->hp[0] = integer(m, "hp", actor->hp[0]);
    Vec3 here = _map.scene_point(at(m, "pos"));
    actor->set_position(here);
    Vec3 looks_to = WorldMap::g2v(at(m, "dir"));
    actor->turn(looks_to == Vec3{} ? Vec3{0, 0, -1} : looks_to);
    actor->move_to(here, _map.goal_of(m), false);
}

Actor* Actors::make_crow(const Value& m) {
    std::string key = crow_key(at(m, "cid"));
    const Value& row = at(_base.tables.crow_tab, key);
    std::string file(text(row, "g"));
    if (!_base.tables.crow_tab.empty() && (text(row, "t") == "zone" || file.empty())) {
        return nullptr;
    }
    bool npc = text(row, "t") == "npc";
    Actor& actor = make_actor(npc ? Actor::NPC : Actor::MOB, integer(m, "gid"));
    crows.add(actor);
    actor.cid = key;
    actor.walk_v = float(real(row, "wv", 10));
    actor.run_v = float(real(row, "rv", 30));
    actor.body_r = float(real(at(_base.tables.combat, "br"), key, 5));
    actor.hp[0] = integer(m, "hp", 1);
    actor.hp[1] = std::max(actor.hp[0], integer(_base.tables.crow_hp, key, 1));
    actor.set_label(std::string(text(row, "n")), _base.tables.font, npc ? Color{0.7f, 1, 0.7f} : Color{1, 0.75f, 0.6f});
    auto scale = float(real(m, "scale"));
    _looks.assign_model(actor, file.empty() ? file : "data/crow/" + file, scale > 0 ? scale : 1,
                        npc ? Color{0.4f, 1, 0.5f} : Color{1, 0.4f, 0.3f});
    return &actor;
}

// ---- moving and leaving

void Actors::go(Actor* actor, const Value& m) const {
    if (actor) {
        actor->move_to(_map.scene_point(at(m, "pos")), _map.goal_of(m), integer(m, "act") & RUNS);
    }
}

void Actors::jump(const Value& m) {
    Actor* actor = pcs.find(integer(m, "gaea"));
    if (actor && at(m, "pos").is_array()) {
        actor->snap(_map.scene_point(at(m, "pos")));
    }
}

void Actors::out(const Value& m) {
    for (const Value& gone : list(m, "ids")) {
        int64_t kind = as_integer(at(gone, size_t(0)), -1);
        if (kind < Actor::PC || kind > Actor::MOB) {
            continue;
        }
        Roster& roster = kind == Actor::PC ? pcs : crows;
        if (Actor* actor = roster.find(as_integer(at(gone, size_t(1))))) {
            roster.remove(*actor);
            leaves(*actor);
            actor->free();
        }
    }
}

// ---- clothes and shops

void Actors::dressed(const Value& m) {
    int64_t character = integer(m, "id", -1);
    Look clothes = Look::from(m);
    _looks.pc_puton[character] = clothes.puton;
    _looks.pc_grade[character] = clothes.grade;
    _told[character] = clothes;
    for (Actor* actor : pcs.all()) {
        if (integer(actor->info, "id", -1) == character) {
            _looks.queue_look(*actor);
        }
    }
}

// A piece may come from another slot, or go away.
void Actors::changed_piece(const Value& m) {
    Actor* actor = pcs.find(integer(m, "gaea"));
    if (!actor) {
        return;
    }
    int64_t character = integer(actor->info, "id", -1);
    Worn& puton = _looks.pc_puton[character];
    auto& grades = _looks.pc_grade[character];
    Slot from = slot_of(integer(m, "rel", -1));
    if (from != Slot::NONE) {
        puton[from] = {};
        grades[size_t(from)] = 0;
    }
    if (Slot slot = slot_of(integer(m, "slot", -1)); slot != Slot::NONE) {
        puton[slot] = Id::from(at(m, "id"));
        grades[size_t(slot)] = grade_of(character, puton[slot], from);
    }
    _looks.queue_look(*actor);
}

int Actors::grade_of(int64_t character, Id piece, Slot from) const {
    auto told = _told.find(character);
    if (!piece || told == _told.end()) {
        return 0;
    }
    const Look& known = told->second;
    if (known.puton[from] == piece) {
        return known.grade[size_t(from)];
    }
    int grade = 0;
    for (int i = 0; i < SLOT_COUNT; ++i) {
        grade = known.puton[Slot(i)] == piece ? std::max(grade, known.grade[size_t(i)]) : grade;
    }
    return grade;
}

void Actors::shop(const Value& m) {
    int64_t id = integer(m, "gaea");
    bool open = text(m, "t") == "pmOpenBrd";
    std::string title(open ? text(m, "title", "ร้านค้า") : "");
    if (open) {
        pm_titles[id] = title;
    } else {
        pm_titles.erase(id);
    }
    if (Actor* actor = actor_of(Actor::PC, id)) {
        actor->set_shop(title, _base.tables.font);
    }
}

// ---- vehicles

void Actors::other_rides(const Value& m) {
    if (Actor* actor = pcs.find(integer(m, "gaea"))) {
        ride(*actor, truth(m, "on"));
    }
}

// The answer to the own character's wish.
void Actors::own_rides(const Value& m) {
    constexpr int64_t DONE = 1, SILENT = 5;
    constexpr std::string_view REFUSALS[] = {"ขึ้นยานพาหนะไม่สำเร็จ", "", "พลังงานยานพาหนะไม่พอ", "ใช้ยานพาหนะในแผนที่นี้ไม่ได้",
                                             "ไม่ได้สวมใส่ยานพาหนะ"};
    int64_t answer = integer(m, "fb");
    if (answer == SILENT) {
        return;
    }
    if (answer != DONE) {
        bool known = answer >= 0 && size_t(answer) < std::size(REFUSALS);
        _base.signals.sys_msg(known ? std::string(REFUSALS[answer]) : format("ยานพาหนะ: ผิดพลาด (%d)", answer));
        return;
    }
    if (player) {
        ride(*player, truth(m, "on"));
    }
}

void Actors::ride(Actor& rider, bool on) {
    rider.riding = on;
    _looks.show_ride(rider);
    if (rider.own) {
        _base.signals.sys_msg(on ? "ขึ้นยานพาหนะแล้ว" : "ลงจากยานพาหนะแล้ว");
        return;
    }
    // As fast as its vehicle, or it would stay behind what the server says.
    Item::Speed faster = item_db().get_def(_looks.worn(rider)[Slot::VEHICLE]).speed.value_or(Item::Speed());
    float run = velocity_of(Look::from(rider.info).cls).run;
    rider.run_v = run + (on ? float(run * faster.rate + faster.flat) : 0);
    rider.speed = rider.running ? rider.run_v : rider.walk_v;
}

}  // namespace velkor
