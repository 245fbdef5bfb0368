#include "world/effects/world_fx.h"

#include "engine/base/text.h"
#include "engine/base/timers.h"
#include "engine/files/tables.h"
#include "items/item_db.h"
#include "world/effects/elements.h"
#include "world/effects/stuck_arrows.h"

namespace velkor {
namespace {

// What a hit shows is over by then.
constexpr double LONGEST_HIT = 4;
constexpr float CHEST = 0.6f, MIDDLE = 0.5f;

// By kind of weapon.
enum { BOW = 7, FIRST_GUN = 9, LAST_GUN = 11 };
constexpr std::string_view ARROW = "asn0004.egp", BULLET = "gun_att_red.egp";

constexpr std::string_view HIT = "sk_normal.egp", DEATH = "gd_blood.egp", CRUSH = "power_shock08.egp",
                           LEVEL_UP = "level_up.egp";

bool is_ranged(int weapon_kind) { return weapon_kind == BOW || (weapon_kind >= FIRST_GUN && weapon_kind <= LAST_GUN); }

// Of an item: "te" is its hit, or what it shoots; "tbe" the arrow that it leaves.
std::string_view item_effect(std::string_view table, Id item) {
    return text(record(tables().record("data/fx/itembe.json"), table), item.key());
}

auto at_height(Actor& actor, float part) {
    return [actor = FxActor(&actor), part] { return actor.raised(part); };
}

}  // namespace

Ref<FxInst> WorldFx::play(std::string_view name, FxOptions options, double stop_after) {
    // What nobody sees isn't heard either.
    if (fx.freed() || (options.pos.changes() && !options.pos())) {
        return nullptr;
    }
    Ref<FxInst> effect = fx.play(name, std::move(options));
    if (effect && stop_after > 0) {
        after(fx.life, stop_after, [this, effect] { fx.stop(effect); });
    }
    return effect;
}

// ---- blows

void WorldFx::normal_hit(Actor& actor) { play(HIT, {.pos = at_height(actor, CHEST)}); }

void WorldFx::crush(Actor& actor) { play(CRUSH, {.pos = at_height(actor, MIDDLE)}); }

void WorldFx::level_up(Actor& actor, double stop_after) { play(LEVEL_UP, {.pos = at_height(actor, 0)}, stop_after); }

void WorldFx::death(Actor& actor) {
    remove_arrows(actor);
    if (actor.kind == Actor::MOB) {
        play(DEATH, {.pos = at_height(actor, MIDDLE)});
    }
}

void WorldFx::hit(const Worn& worn, Actor* from, Actor& to) {
    Id weapon = worn[Slot::RIGHT_HAND];
    int kind = item_db().get_def(weapon).att;
    if (from && is_ranged(kind)) {
        shoot(worn, kind, FxActor(from), FxActor(&to));
        return;
    }
    std::string_view own = item_effect("te", weapon);
    play(own.empty() ? hit_effect(elmt_of(weapon)) : own, {.pos = at_height(to, CHEST)}, LONGEST_HIT);
}

void WorldFx::shoot(const Worn& worn, int weapon_kind, FxActor from, FxActor to) {
    constexpr double FLIGHT = 0.22;
    std::string_view arrow = weapon_kind == BOW ? item_effect("te", worn[Slot::LEFT_HAND]) : "";
    std::string_view own = arrow.empty() ? item_effect("te", worn[Slot::RIGHT_HAND]) : arrow;
    std::optional<Vec3> hand = from.right_hand(), goal = to.raised(CHEST);
    if (hand && goal) {
        play(own.empty() ? (weapon_kind == BOW ? ARROW : BULLET) : own,
             {.pos = *hand,
              .rot_y = heading(*hand, *goal),
              .target = *goal,
              .target_id = [to] { return to.raised(CHEST); }},
             LONGEST_HIT);
    }
    std::string skin(weapon_kind == BOW ? item_effect("tbe", worn[Slot::LEFT_HAND]) : "");
    after(fx.life, FLIGHT, [this, from, to, skin, element = elmt_of(worn[Slot::RIGHT_HAND])] {
        play(hit_effect(element), {.pos = [to] { return to.raised(CHEST); }}, LONGEST_HIT);
        if (!skin.empty() && from.get() && to.get()) {
            stick_arrow(skin, *from.get(), *to.get());
        }
    });
}

// ---- clips

void WorldFx::anim_fx(Actor& actor, const Clip& clip) {
    std::string name = lower_case(clip.name);
    clip_sounds(list(tables().record("data/fx/animsnd.json"), name), FxActor(&actor));
    for (const Value& entry : list(tables().record("data/fx/animeff.json"), name)) {
        clip_effect(entry, FxActor(&actor), clip.length);
    }
}

void WorldFx::anim_fx(Actor& actor, std::string_view clip) {
    if (ClipPtr found = actor.ap ? actor.ap->clip(clip) : nullptr) {
        anim_fx(actor, *found);
    }
}

void WorldFx::clip_sounds(const List& sounds, FxActor actor) {
    constexpr double AT_ONCE = 0.02;
    auto start = [this, actor](const std::string& id) {
        // One's own are right in one's ears; of those who can't be seen one hears nothing.
        const Actor* who = actor.get();
        if (who && (who->own || actor.pos())) {
            fx.sound(id, who->own ? std::nullopt : actor.pos());
        }
    };
    for (const Value& sound : sounds) {
        double begins = as_real(at(sound, size_t(0)));
        std::string id = value_text(at(sound, 1));
        if (begins <= AT_ONCE) {
            start(id);
        } else {
            after(fx.life, begins, [start, id] { start(id); });
        }
    }
}

namespace {

// The places on a body that files of clips name.
std::optional<Vec3> clip_anchor(const FxActor& actor, const std::string& anchor) {
    constexpr std::string_view WEAPONS[] = {"magic_box", "magician_stick", "stick", "circle_knife",
                                            "gum",       "sickle",         "whal",  "two_sword01_r"};
    std::string name = lower_case(anchor);
    if (name == "scene_root" || name == "bip01_footsteps") {
        return actor.pos();
    }
    if (std::optional<Vec3> bone = actor.bone_pos(anchor)) {
        return bone;
    }
    bool left = name.find("l_hand") != std::string::npos || name.find("_l_") != std::string::npos;
    return actor.za(std::ranges::find(WEAPONS, name) != std::end(WEAPONS) ? "IMAGE01" : left ? "IMAGE12" : "IMAGE02");
}

}  // namespace

void WorldFx::clip_effect(const Value& entry, FxActor actor, double clip_seconds) {
    constexpr double TICKS = 4800, SHORTEST_CLIP = 0.3, FADES = 0.6, SHORTEST = 0.2;
    double from = as_real(at(entry, 3)), to = as_real(at(entry, 4));
    double start = std::max(0.0, from / TICKS);
    double end = to > from ? to / TICKS : std::max(SHORTEST_CLIP, clip_seconds);
    double lasts = std::max(SHORTEST, end - start + FADES);
    auto scale = float(as_real(at(entry, 5)));
    std::string name(as_text(at(entry, size_t(0)))), anchor(as_text(at(entry, 1)));
    auto begin = [=, this] {
        FxOptions options{.pos = [=] { return clip_anchor(actor, anchor); }, .rot_y = [=] { return actor.turn(); }};
        options.scale = scale > 0 ? scale : 1;
        play(name + ".egp", std::move(options), lasts);
    };
    if (start > 0) {
        after(fx.life, start, begin);
    } else {
        begin();
    }
}

// ---- before they are seen

void WorldFx::prepare_blows(const Worn& own) {
    for (std::string_view name : {DEATH, CRUSH, LEVEL_UP, ARROW, BULLET, std::string_view("move.egp")}) {
        fx.prepare(name);
    }
    for (int element = 0; element <= LAST_ELEMENT; ++element) {
        fx.prepare(hit_effect(element));
    }
    for (Slot hand : {Slot::RIGHT_HAND, Slot::LEFT_HAND}) {
        fx.prepare(item_effect("te", own[hand]));
    }
    if (std::string_view skin = item_effect("tbe", own[Slot::LEFT_HAND]); !skin.empty()) {
        prepare_arrow(skin);
    }
}

void WorldFx::prepare_clip(std::string_view clip) {
    std::string name = lower_case(clip);
    for (const Value& sound : list(tables().record("data/fx/animsnd.json"), name)) {
        fx.prepare_sound_of(value_text(at(sound, 1)));
    }
    for (const Value& entry : list(tables().record("data/fx/animeff.json"), name)) {
        fx.prepare(as_text(at(entry, size_t(0))));
    }
}

}  // namespace velkor
