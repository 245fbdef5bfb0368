#include "world/summons.h"

#include "engine/base/text.h"
#include "models/effects/fx_space.h"
#include "models/plate_marks.h"
#include "world/float_text.h"

#include <algorithm>

namespace velkor {
namespace {

// In messages, beside those of `Actor`.
constexpr int64_t SUMMON = 6;

constexpr std::string_view NOT_HIRED =
    "ยังไม่ได้จ้างสัตว์อัญเชิญ — ไปคุยกับ \"คนฝึกสัตว์\" ที่ศูนย์การศึกษาของสถาบัน (กลางห้องโถง หน้าตู้สื่อสาร)";

}  // namespace

// Places in them count from the first byte of the packet.
struct Summons::Kind {
    std::string_view name;
    size_t least;  // bytes; shorter ones say nothing
    size_t whose;  // where it names the creature whose state it tells; 0 when it is over in a moment
    void (Summons::*take)(const Packet&);
};

const Summons::Kind Summons::KINDS[] = {
    {"NET_MSG_GCTRL_DROP_SUMMON", 176, 12, &Summons::appear},
    {"NET_MSG_GCTRL_SUMMON_GOTO", 64, 8, &Summons::go},
    {"NET_MSG_GCTRL_SUMMON_ATTACK", 36, 0, &Summons::strike},
    {"NET_MSG_GCTRL_SUMMON_SKILL", 36, 0, &Summons::strike},
    {"NET_MSG_GCTRL_SUMMON_ATTACK_DAMAGE", 28, 0, &Summons::hurt},
    {"NET_MSG_GCTRL_SUMMON_ATTACK_AVOID", 20, 0, &Summons::miss},
    {"NET_MSG_GCTRL_SUMMON_UPDATE_STATE", 20, 8, &Summons::change_hp},
    {"NET_MSG_GCTRL_FAILED_DROP_SUMMON", 0, 0, &Summons::not_hired},
    {"NET_MSG_REQ_USE_SUMMON_FB", 40, 0, &Summons::refused},
};

Summons::Summons(WorldBase& base, Actors& actors, Looks& looks, const WorldMap& map)
    : _base(base), _actors(actors), _looks(looks), _map(map) {
    base.on("sys", this, &Summons::take);
    base.on("out", this, &Summons::out);
}

void Summons::take(const Value& m) {
    const Kind* kind = std::ranges::find(KINDS, text(m, "name"), &Kind::name);
    if (kind == std::end(KINDS)) {
        return;
    }
    Packet packet(m);
    bool is_old = !packet.live && (kind->whose == 0 || seen().contains(u32_at(packet.bytes, kind->whose)));
    if (packet.bytes.size() >= kind->least && !is_old) {
        (this->*kind->take)(packet);
    }
}

// One world follows the other, but what holds them stays.
std::set<int64_t>& Summons::seen() const {
    struct Seen {
        std::set<int64_t> ids;
    };
    return _base.parent()->attached<Seen>().ids;
}

void Summons::out(const Value& m) {
    for (const Value& gone : list(m, "ids")) {
        bool is_summon = as_integer(at(gone, size_t(0)), -1) == SUMMON;
        if (Actor* summon = is_summon ? _actors.summons.find(as_integer(at(gone, 1), -1)) : nullptr) {
            seen().insert(summon->id);
            _actors.summons.remove(*summon);
            summon->free();
        }
    }
}

// ---- whom and where

bool Summons::is_mine(const Actor& summon) const {
    return _actors.player && integer(summon.info, "owner", -1) == _actors.player->id;
}

Actor* Summons::target_at(const Packet& p, size_t at) const {
    int64_t kind = u32_at(p.bytes, at), id = u32_at(p.bytes, at + 4);
    if (kind == SUMMON) {
        return _actors.summons.find(id);
    }
    return kind <= Actor::MOB ? _actors.actor_of(kind, id) : nullptr;
}

std::optional<Vec3> Summons::point_at(const Packet& p, size_t at) const {
    std::optional<Vec3> place = place_at(p.bytes, at);
    return place ? std::optional(_map.scene_point({place->x, place->y, place->z})) : std::nullopt;
}

// ---- coming and moving

void Summons::appear(const Packet& p) {
    constexpr float NEAR_GROUND = 30;
    constexpr uint32_t MOVES = 1;
    constexpr double BIRTH = 3;
    std::optional<Vec3> here = point_at(p, 84);
    if (!here) {
        return;
    }
    std::optional<float> ground = _map.ground_y(here->x, here->z, here->y);
    if (ground && std::abs(*ground - here->y) < NEAR_GROUND) {
        here->y = *ground;
    }
    int64_t id = u32_at(p.bytes, 12);
    Actor* known = _actors.summons.find(id);
    Actor& summon = known ? *known : make(id, {u16_at(p.bytes, 16), u16_at(p.bytes, 18)});
    summon.info = {{"owner", int64_t(u32_at(p.bytes, 32))}};
    summon.set_position(*here);
    if (std::optional<Vec3> ahead = place_at(p.bytes, 96); ahead && (ahead->x != 0 || ahead->z != 0)) {
        summon.turn({ahead->x, 0, -ahead->z});
    }
    int64_t hp = u32_at(p.bytes, 124);
    summon.hp = {hp, std::max(hp, summon.hp[1])};
    summon.revive();
    summon.move_to(*here, u32_at(p.bytes, 116) == MOVES ? point_at(p, 140) : std::nullopt, true);
    if (!p.live) {
        return;
    }
    seen().insert(id);
    if (is_mine(summon) ? _base.options.fx_self : _base.options.fx_others && !_actors.owner_is_unseen(summon)) {
        auto place = [actor = Ref<Actor>(&summon)] {
            return actor ? std::optional(g2w(actor->position())) : std::nullopt;
        };
        _base.wfx.play("birth.egp", {.pos = place}, BIRTH);
    }
}

Actor& Summons::make(int64_t id, Id creature) {
    Actor& summon = _actors.make_actor(Actor::MOB, id);
    _actors.summons.add(summon);
    summon.cid = creature.key();
    const Value& kind = at(_base.tables.crow_tab, summon.cid);
    summon.walk_v = float(real(kind, "wv", 10));
    summon.run_v = float(real(kind, "rv", 30));
    summon.body_r = float(real(at(_base.tables.combat, "br"), summon.cid, 5));
    if (!truth(kind, "hn")) {
        std::string_view name = text(kind, "n");
        bool unnamed = name.empty() || name == "skip";
        constexpr Color CALLED{0.8f, 0.75f, 1};
        summon.set_label(std::string(unnamed ? "สัตว์อัญเชิญ" : name), _base.tables.font, CALLED);
        summon.attached<PlateMarks>().color = CALLED;
    }
    std::string file(text(kind, "g"));
    _looks.assign_model(summon, file.empty() ? file : "data/crow/" + file, 1, {0.6f, 0.45f, 1});
    return summon;
}

void Summons::go(const Packet& p) {
    Actor* summon = summon_at(p, 8);
    std::optional<Vec3> here = point_at(p, 32), there = point_at(p, 44);
    if (summon && here && there) {
        summon->move_to(*here, there, f32_at(p.bytes, 56) > summon->walk_v + 1);
    }
}

void Summons::change_hp(const Packet& p) {
    if (Actor* summon = summon_at(p, 8)) {
        int64_t hp = u32_at(p.bytes, 16);
        summon->hp = {hp, std::max(hp, summon->hp[1])};
    }
}

// ---- fighting

void Summons::strike(const Packet& p) {
    constexpr uint32_t CLIPS = 4;
    Actor* summon = summon_at(p, 8);
    if (!summon) {
        return;
    }
    if (const Actor* target = target_at(p, 12)) {
        summon->face(target->position());
    }
    summon->tar.reset();
    summon->play_once(format("att0%d", 1 + int(u32_at(p.bytes, 32) % CLIPS)));
    if (!summon->cur_anim.starts_with('#')) {
        summon->play_once("att");
    }
}

void Summons::hurt(const Packet& p) {
    Actor* target = target_at(p, 12);
    if (!target) {
        return;
    }
    const Actor* summon = summon_at(p, 8);
    bool mine = summon && is_mine(*summon);
    int64_t damage = s32_at(p.bytes, 20);
    if (mine || _base.options.dmg_num) {
        Floating hit{.kind = mine ? FloatKind::OUT : FloatKind::OTHER,
                     .amount = damage,
                     .critical = is_critical(u32_at(p.bytes, 24))};
        float_text(_base, *target, damage > 0 ? hit : MISSED);
    }
    if (damage <= 0) {
        return;
    }
    if (target->own) {
        hits_me(damage);
    } else if (target->kind == Actor::MOB) {
        target->hp[0] = std::max<int64_t>(0, target->hp[0] - damage);
    }
}

void Summons::miss(const Packet& p) {
    if (const Actor* target = target_at(p, 12)) {
        float_text(_base, *target, MISSED);
    }
}

// ---- why none comes

void Summons::not_hired(const Packet& p) {
    constexpr uint32_t TOO_STRONG = 1;
    _base.signals.sys_msg(u32_at(p.bytes, 12) == TOO_STRONG ? "เลเวลสัตว์อัญเชิญสูงกว่าที่สกิลอัญเชิญเรียกได้" : NOT_HIRED);
}

void Summons::refused(const Packet& p) {
    constexpr std::string_view REASONS[] = {"", "ใช้ที่นี่ไม่ได้", "ไม่มีข้อมูลสัตว์อัญเชิญ", "เรียกสัตว์อัญเชิญตอนขี่พาหนะไม่ได้",
                                            "เรียกสัตว์อัญเชิญระหว่างประลองไม่ได้"};
    uint32_t answer = u32_at(p.bytes, 36);
    if (answer == 0) {
        return;
    }
    bool known = answer < std::size(REASONS);
    _base.signals.sys_msg(known ? std::string(REASONS[answer]) : format("เรียกสัตว์อัญเชิญไม่สำเร็จ (%d)", answer));
}

}  // namespace velkor
