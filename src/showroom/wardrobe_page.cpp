/*
 * Shows the outfits of a fixed table one after another, in the world and on a turntable. put_on()
 * chooses one and clears _dressed; update() then asks at each call whether the models are ready,
 * builds the figure once and lets it stand for its time before the next. Picking a view goes
 * through the same put_on(), so the round goes on from there.
 */
#include "showroom/wardrobe_page.h"

#include "models/pc_model.h"
#include "models/peace_mod.h"
#include "showroom/outfits.h"

namespace showroom {
namespace {

constexpr double SECONDS_EACH = 2.5;

constexpr uint32_t SWORDSMAN = 1 << 1, ARCHER = 1 << 2, MAGICIAN = 1 << 14;
constexpr Id NGOB{30, 1}, CAP{30, 2}, WREATH{30, 3}, WINGS{183, 272};
// Three parts of five bits each, 0 to 31: RED is 25, 8 and 5, which makes 25861.
constexpr int RED = 25 << 10 | 8 << 5 | 5, GREEN = 9 << 10 | 20 << 5 | 13, VIOLET = 20 << 10 | 13 << 5 | 24;

struct Outfit {
    const char* title;
    uint32_t cls;
    Clothes clothes;
    int hair, face, hc;
    bool armed;
    Id hat, back;
    const char* clip;
    bool peace;  // the weapon is put away
};
constexpr Outfit OUTFITS[] = {
    {"ไม่สวมอะไร", SWORDSMAN, Clothes::NONE, 0, 0, 0, false, {}, {}, "stay", false},
    {"ชุดนักเรียน", SWORDSMAN, Clothes::SCHOOL, 0, 0, 0, false, CAP, {}, "stay", false},
    {"ถือดาบ", SWORDSMAN, Clothes::TRAVEL, 1, 1, RED, true, {}, {}, "stay", false},
    {"เก็บดาบ", SWORDSMAN, Clothes::TRAVEL, 1, 1, GREEN, true, {}, {}, "walk", true},
    {"งานลอยโคม", SWORDSMAN, Clothes::FESTIVAL, 2, 2, VIOLET, true, NGOB, WINGS, "run", false},
    {"ธนูกับปีก", ARCHER, Clothes::TRAVEL, 1, 0, 0, true, WREATH, WINGS, "stay", false},
    {"เก็บธนู", ARCHER, Clothes::FESTIVAL, 2, 1, RED, true, {}, {}, "run", true},
    {"นักเล่นกล", MAGICIAN, Clothes::FESTIVAL, 3, 2, VIOLET, true, CAP, {}, "att01", false},
};

Look look_of(const Outfit& outfit) {
    Look look{.cls = outfit.cls, .hair = outfit.hair, .face = outfit.face, .hc = outfit.hc};
    // Must come first: the three slots below are then set in any case, with an empty Id where the
    // outfit has nothing for them.
    wear(look, outfit.clothes);
    look.puton[Slot::HAT] = outfit.hat;
    look.puton[Slot::BELT] = outfit.back;
    look.puton[Slot::RIGHT_HAND] = outfit.armed ? weapon_for(outfit.cls) : Id();
    return look;
}

}  // namespace

WardrobePage::WardrobePage() : _place(_world.add<Node3D>()), _turntable(add<ModelView>()) {
    _turntable.set_anchors({1, 0, 1, 1, -260, 60, -20, -80});
    for (size_t i = 0; i < std::size(OUTFITS); ++i) {
        add_view(OUTFITS[i].title, [this, i] { put_on(i); });
    }
    set_tier(2);
    look_at({{4, 8.5f, 0}, 28, 20, 8});
    put_on(0);
    set_updating(true);
}

// The turntable is told at once, but the old figure stays in the world until update() has the new
// one.
void WardrobePage::put_on(size_t outfit) {
    _outfit = outfit;
    _since = 0;
    _dressed = false;
    _turntable.show_char(look_of(OUTFITS[outfit]));
}

void WardrobePage::update(double seconds) {
    const Outfit& outfit = OUTFITS[_outfit];
    if (!_dressed && pc_model().ready(look_of(outfit))) {
        // Set even if the build gives nothing, so that a lacking model is reported once and not at
        // each update.
        _dressed = true;
        show_model(pc_model().build(look_of(outfit)));
    }
    // Waiting for the models does not count towards the time on show.
    _since += _dressed ? seconds : 0;
    if (_since > SECONDS_EACH) {
        // After outfit 7 of 0 to 7 comes (7 + 1) % 8 = 0.
        put_on((_outfit + 1) % std::size(OUTFITS));
    }
}

void WardrobePage::show_model(Own<Node3D> model) {
    _place.free_children();
    if (!model) {
        lacks(OUTFITS[_outfit].title);
        return;
    }
    // Has to happen before the move below, which leaves model empty.
    if (PeaceMod* holsters = PeaceMod::attach(*model)) {
        holsters->peace = OUTFITS[_outfit].peace;
    }
    model->first<AnimationPlayer>()->play(OUTFITS[_outfit].clip);
    _place.add(std::move(model));
}

std::string WardrobePage::report() const { return ScenePage::report() + " for one character and nothing else"; }

}  // namespace showroom
