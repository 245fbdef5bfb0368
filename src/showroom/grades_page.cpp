/*
 * Stands the same outfit on a row of people who differ in the grade of their gear. A view's button
 * calls put_on, which makes one Look for each grade and clears _dressed; update then waits until
 * pc_model is ready for all looks and calls dress, which builds the figures. The steps share
 * _outfit, _looks and _since.
 */
#include "showroom/grades_page.h"

#include "engine/base/text.h"
#include "engine/os/device.h"
#include "engine/scene/animation_player.h"
#include "models/effects/fx_files.h"
#include "models/gear/gear.h"
#include "models/pc_model.h"
#include "models/peace_mod.h"
#include "showroom/outfits.h"

namespace showroom {
namespace {

constexpr float APART = 18;

std::vector<std::string> grades() {
    // VK_GRADES=3,9 gives two people; unset, there are the usual four.
    std::string chosen = environment("VK_GRADES");
    return split_filled(chosen.empty() ? "0,7,11,12" : chosen, ",");
}

}  // namespace

GradesPage::GradesPage() : _fx(_world.add<Fx>()), _people(_world.add<Node3D>()) {
    constexpr uint32_t SWORDSMAN = 1 << 1, ARCHER = 1 << 2;
    constexpr Id SWORD{0, 4}, MOON_SWORD{0, 14}, WINGS{183, 272};
    set_tier(2);
    add_ground();
    add_view("ดาบ", [=, this] { put_on({SWORDSMAN, SWORD, {}, "stay", false}); });
    add_view("ดาบจันทร์กับปีก", [=, this] { put_on({SWORDSMAN, MOON_SWORD, WINGS, "stay", false}); });
    add_view("วิ่ง", [=, this] { put_on({SWORDSMAN, MOON_SWORD, {}, "run", false}); });
    add_view("เก็บอาวุธ", [=, this] { put_on({SWORDSMAN, MOON_SWORD, {}, "stay", true}); });
    add_view("ธนู", [=, this] { put_on({ARCHER, weapon_for(ARCHER), {}, "stay", false}); });
    look_at({{0, 9, 0}, 95, 0, 22});
    show_view(0);
    set_updating(true);
}

void GradesPage::put_on(const Outfit& outfit) {
    _outfit = outfit;
    // The figures of the last outfit stay until dress frees them. Setting _since back makes
    // complete() false again, so a picture waits for the new ones.
    _since = 0;
    _dressed = false;
    _looks.clear();
    for (const std::string& grade : grades()) {
        Look look{.cls = outfit.cls, .hair = 1, .face = 1, .hc = 0x2d49};
        wear(look, Clothes::TRAVEL);
        look.puton[Slot::RIGHT_HAND] = outfit.weapon;
        look.puton[Slot::BELT] = outfit.back;
        look.grade.fill(int(whole_number(grade)));
        _looks.push_back(look);
    }
}

void GradesPage::update(double seconds) {
    if (!_dressed && std::ranges::all_of(_looks, [](const Look& look) { return pc_model().ready(look); })) {
        dress();
    }
    // The clock stands still until figures and effect files are there; the 1.5 seconds of
    // complete() begin after that.
    _since += _dressed && fx_files().complete() ? seconds : 0;
}

void GradesPage::dress() {
    // Set before the loop, so that a model that can't be built isn't tried again in the next
    // frame.
    _dressed = true;
    _people.free_children();
    // Centres the row: four looks start at -18 * 3 / 2 = -27 and go on to -9, 9 and 27.
    float x = -APART * float(_looks.size() - 1) / 2;
    for (const Look& look : _looks) {
        Own<Node3D> model = pc_model().build(look);
        if (!model) {
            return lacks("data/pc");
        }
        add_gear(*model, look, {.fx = &_fx, .own = true});
        if (PeaceMod* holsters = PeaceMod::attach(*model)) {
            holsters->peace = _outfit.peace;
        }
        // With the back towards the viewer one sees what hangs there.
        model->set_placement(Placement::turned(Vec3{0, _outfit.peace ? PI : 0.4f, 0}).at({x, 0, 0}));
        model->first<AnimationPlayer>()->play(_outfit.clip);
        _people.add(std::move(model));
        x += APART;
    }
}

}  // namespace showroom
