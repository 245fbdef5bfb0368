/*
 * Plays the chosen effects one after another on five dressed figures whose starts are staggered.
 * show() picks an effect and sets the clock to zero, and update() then starts it at each stand
 * once that stand's moment has come. The clock waits until the figures and the effect files are
 * ready. After EACH seconds the next effect follows, and after the last one the first.
 */
#include "showroom/effects_page.h"

#include "engine/base/text.h"
#include "engine/files/resources.h"
#include "engine/os/device.h"
#include "engine/scene/animation_player.h"
#include "engine/scene/camera_node.h"
#include "engine/scene/stage.h"
#include "engine/ui/button.h"
#include "models/effects/fx_files.h"
#include "models/pc_model.h"
#include "showroom/outfits.h"

namespace showroom {
namespace {

// How far each of them is when the picture is taken, 0.4 seconds after the page is complete.
constexpr double AGES[] = {0.05, 0.17, 0.35, 0.65, 1.1};
constexpr double PICTURE_AFTER = 0.4, EACH = 3;
constexpr float APART = 40;

// Built once, because update() needs the very same look for ready() and for build().
const Look& dressed() {
    static const Look look = [] {
        Look wanted{.cls = 1, .hair = 1, .face = 1, .hc = 0x2d49};
        wear(wanted, Clothes::TRAVEL);
        wanted.puton[Slot::RIGHT_HAND] = weapon_for(wanted.cls);
        return wanted;
    }();
    return look;
}

std::vector<std::string> effect_names() {
    std::string wanted = environment("VK_FX");
    std::vector<std::string> names;
    for (const std::string& file : resources().list("data/fx/eff")) {
        std::string name = without_extension(file);
        // Skins of effects lie there too.
        bool effect = file.ends_with(".json") && !contains(name, "effskin");
        // An empty VK_FX lets all names through. The name is moved away only after the tests that
        // read it.
        if (effect && (wanted.empty() || matches(name, wanted))) {
            names.push_back(std::move(name));
        }
    }
    return names;
}

// Blows are seen where they hit and what flies comes out of the hand; all else stands on the ground.
bool is_high(std::string_view name) {
    // A definition that can't be loaded counts as not flying, and the start of the name alone
    // decides. The flag test binds tighter than &&, so it is made only on a loaded file.
    constexpr std::string_view BLOWS[] = {"sk_", "gd_", "power_shock", "payne_", "burst", "powder_cloud", "bell_"};
    std::shared_ptr<const EffectFile> file = fx_files().load_def(name);
    bool flies = file && file->flags & EffectFile::TARGETPOS;
    return flies || std::ranges::any_of(BLOWS, [&](std::string_view start) { return name.starts_with(start); });
}

}  // namespace

EffectsPage::EffectsPage() : _names(effect_names()), _fx(_world.add<Fx>()), _title(&add<Label>("", 15.f)) {
    set_tier(2);
    add_ground();
    _title->set_anchors({0, 0, 1, 0, 14, 52, -14, 76});
    _title->set_color("#3a2c1c"_color);
    _fx.ground_cb = [](float, float, float) { return 0.f; };
    _fx.play_sound = [this](const std::string& path, std::optional<Vec3> place, float volume) {
        _sounds.play(path, {volume, place});
    };
    _fx.prepare_sound = [this](const std::string& path) { _sounds.prepare(path); };
    // add_stand() centres the row for exactly five ages; another number would need another offset
    // there.
    for (double age : AGES) {
        add_stand(age);
    }
    for (size_t i = 0; i < _names.size(); ++i) {
        add_view("", [this, i] { show(i); });
    }
    // Adding the size before taking 1 away keeps the unsigned index from wrapping below zero: of 5
    // effects, 0 goes to 4.
    add_button("‹", [this] { show((_shown + _names.size() - 1) % _names.size()); });
    add_button("›", [this] { show((_shown + 1) % _names.size()); });
    look_at({{0, 14, 0}, 95, 0, 22});
    if (_names.empty()) {
        lacks("data/fx/eff");
    } else {
        show(0);
    }
    set_updating(true);
}

// An older effect has to begin earlier. Age 0.05 begins at 1.2 + 0.4 - 0.05 = 1.55 seconds and age
// 1.1 at 0.5, so at 1.6 both have their age. The x runs from -80 to 80.
void EffectsPage::add_stand(double age) {
    auto& place = _world.add<Node3D>();
    place.set_position({(float(_stands.size()) - 2) * APART, 0, 0});
    _stands.push_back({&place, BEFORE_PICTURE + PICTURE_AFTER - age, nullptr});
}

// Stops what still runs and only marks the stands as not begun; update() plays them when their
// time comes. Setting _time back also makes complete() false again.
void EffectsPage::show(size_t effect) {
    _shown = effect;
    _time = 0;
    _most_quads = 0;
    _fx.prepare(_names[effect]);
    _title->set_text(format("%d/%d  %s", effect + 1, _names.size(), _names[effect]));
    for (Stand& stand : _stands) {
        _fx.stop(stand.effect);
        stand.began = false;
    }
}

// The height of 11 lifts blows and flying effects from the feet; the target is at that height too,
// 25 to the side.
void EffectsPage::play(Stand& stand) {
    Vec3 feet = stand.place->global_position();
    Vec3 at = feet + Vec3{0, is_high(_names[_shown]) ? 11.f : 0.f, 0};
    stand.effect = _fx.play(_names[_shown], {.pos = g2w(at), .rot_y = 0, .target = g2w(feet + Vec3{25, 11, 0})});
    stand.began = true;
}

void EffectsPage::update(double seconds) {
    // Returning before the clock moves keeps loading time out of the effects' ages.
    if (!pc_model().ready(dressed()) || !fx_files().complete()) {
        return;
    }
    if (!_dressed) {
        for (Stand& stand : _stands) {
            auto& person = stand.place->add(pc_model().build(dressed()));
            Gfx::blob(*stand.place, 5, false);
            if (auto* player = person.first<AnimationPlayer>()) {
                player->play("stay");
            }
        }
        _dressed = true;
    }
    // The clock runs on without effects, since complete() depends on it and would otherwise stay
    // false.
    if (_names.empty()) {
        _time += seconds;
        return;
    }
    _time += seconds;
    _sounds.listen_from(Stage::main().camera()->global());
    // Keeps the peak since show(), which sets it back to 0 for the next effect.
    _most_quads = std::max(_most_quads, _fx.quads());
    for (Stand& stand : _stands) {
        if (!stand.began && _time >= stand.begin) {
            play(stand);
        }
    }
    if (_time > EACH) {
        show((_shown + 1) % _names.size());
    }
}

std::string EffectsPage::report() const {
    return ScenePage::report() + ", " + (_names.empty() ? "no effects" : _names[_shown]) + ": " +
           std::to_string(_most_quads) + " quads for five";
}

}  // namespace showroom
