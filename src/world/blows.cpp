#include "world/blows.h"

#include "engine/base/time.h"
#include "models/plate_marks.h"
#include "world/effects/fx_actor.h"

#include <algorithm>

namespace velkor {
namespace {

struct Kind {
    std::string_view name;
    std::string_view effect;
    std::optional<Color> color;
    size_t place;
};
// In the order of `Conditions::Blow`.
constexpr Kind KINDS[] = {
    {"มึนงง", "PAYNE_LIGHT_P.egp", Color{0.55f, 0.75f, 1}, 0},
    {"สตั้น", "", Color{0.5f, 0.5f, 1}, 0},
    {"กลายเป็นหิน", "payne_stone_p.egp", Color{0.6f, 0.6f, 0.6f}, 0},
    {"ไฟไหม้", "PAYNE_FIRE_P.egp", Color{1, 0.6f, 0.5f}, 0},
    {"แช่แข็ง", "PAYNE_ICE_P.egp", Color{0.55f, 0.85f, 1}, 0},
    {"คลั่ง", "", Color{1, 0.5f, 0.5f}, 1},
    {"พิษ", "PAYNE_POISON_P.egp", Color{0.55f, 1, 0.55f}, 2},
    {"คำสาป", "", {}, 3},
    {"เหนื่อยล้า", "", {}, 3},
};

const Kind& kind_of(int64_t blow) { return KINDS[size_t(blow - 1)]; }
bool is_known(int64_t blow) { return blow >= Conditions::DAZED && blow <= Conditions::WEARY; }
bool ends_others(int64_t blow) { return blow <= Conditions::FROZEN; }

}  // namespace

Blows::Blows(WorldBase& base, const Rooms& rooms)
    : _base(base), _paces(rooms.paces), _movement(rooms.movement), _targeting(rooms.targeting), _actors(rooms.actors) {
    base.on("blow", this, &Blows::suffer);
    base.on("blowCure", this, &Blows::cure);
    rooms.looks.remodelled.connect(base.life, [this](Actor& actor) { renew(actor); });
}

void Blows::prepare() const {
    for (const Kind& kind : KINDS) {
        _base.wfx.fx.prepare(kind.effect);
    }
}

// ---- what it does

void Blows::suffer(const Value& m) {
    constexpr double USUAL = 3, SHORTEST = 0.5, LONGEST = 120;
    int64_t blow = integer(m, "blow");
    Actor* actor = _actors.actor_of(integer(m, "crow", Actor::NPC), integer(m, "id", -1));
    if (!is_known(blow) || !actor) {
        return;
    }
    double length = std::clamp(real(m, "age", USUAL), SHORTEST, LONGEST);
    if (actor->own) {
        suffer_myself(blow, m, length);
        length = _base.host.conditions().until(blow) - now();
    } else {
        slow_down(*actor, blow, real(m, "v1"), length);
        constexpr float ABOVE = 1.15f;
        _base.signals.floated(actor->position() + Vec3{0, ABOVE * actor->height, 0},
                              {.kind = FloatKind::MISS, .words = std::string(kind_of(blow).name)});
    }
    show(*actor, blow, length);
}

void Blows::suffer_myself(int64_t blow, const Value& m, double seconds) {
    _base.host.conditions().suffer(blow, real(m, "v1"), real(m, "v2"), seconds);
    _movement.update_speed();
    if (blow == Conditions::STUNNED) {
        _movement.halt();
        _targeting.auto_attack = false;
    }
}

void Blows::slow_down(Actor& other, int64_t blow, double slower, double seconds) {
    if (ends_others(blow)) {
        double rate = blow == Conditions::STUNNED ? 0 : blow == Conditions::BURNING ? 1 : 1 + slower;
        _paces.change(other, rate, seconds);
    }
}

void Blows::cure(const Value& m) {
    Actor* actor = _actors.actor_of(integer(m, "crow", Actor::NPC), integer(m, "id", -1));
    if (!actor) {
        return;
    }
    if (actor->own) {
        _base.host.conditions().cure();
        _movement.update_speed();
    } else if (actor->find_attached<MoveHolds>()) {
        _paces.change(*actor, 1, 0);
    }
    if (Signs* signs = actor->find_attached<Signs>()) {
        std::ranges::for_each(signs->places, [this](Signs::Sign& sign) { end(sign); });
        refresh(*actor);
    }
}

// ---- how it looks

void Blows::show(Actor& actor, int64_t blow, double seconds) {
    constexpr float MIDDLE = 0.5f;
    const Kind& kind = kind_of(blow);
    auto& signs = actor.attached<Signs>();
    for (size_t i = 0; i < signs.places.size(); ++i) {
        if (ends_others(blow) || i == kind.place) {
            end(signs.places[i]);
        }
    }
    Signs::Sign& sign = signs.places[kind.place];
    sign.blow = blow;
    sign.number = ++signs.last_number;
    if (!kind.effect.empty() && (actor.own || (actor.in_sight() && _base.options.fx_others))) {
        auto middle = [who = FxActor(&actor)] { return who.raised(MIDDLE); };
        sign.effect = _base.wfx.play(kind.effect, {.pos = middle, .loop = true});
    }
    if (kind.color) {
        signs.color_of = blow;
    }
    refresh(actor);
    actor.life.start(end_later(&actor, kind.place, sign.number, seconds));
}

Task<> Blows::end_later(Ref<Actor> actor, size_t place, int number, double length) {
    co_await seconds(length);
    Signs::Sign& sign = actor->attached<Signs>().places[place];
    if (sign.number == number) {
        end(sign);
        refresh(*actor);
    }
}

void Blows::end(Signs::Sign& sign) const {
    _base.wfx.fx.stop(sign.effect);
    sign = {};
}

void Blows::refresh(Actor& actor) const {
    auto& signs = actor.attached<Signs>();
    const Signs::Sign* latest = &*std::ranges::max_element(signs.places, {}, &Signs::Sign::number);
    if (actor.own) {
        actor.attached<PlateMarks>().state = latest->blow ? kind_of(latest->blow).name : "";
    }
    signs.color_of = latest->blow ? signs.color_of : 0;
    signs.tint.reset();
    if (signs.color_of && actor.model) {
        signs.tint.emplace(*actor.model, *kind_of(signs.color_of).color);
    }
}

// The own character comes to a new map with all that it still suffers.
void Blows::renew(Actor& actor) {
    if (actor.find_attached<Signs>()) {
        return refresh(actor);
    }
    for (int64_t blow = Conditions::DAZED; actor.own && blow <= Conditions::WEARY; ++blow) {
        if (double left = _base.host.conditions().until(blow) - now(); left > 0) {
            show(actor, blow, left);
        }
    }
}

}  // namespace velkor
