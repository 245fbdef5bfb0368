#include "models/actor.h"

#include "engine/base/time.h"
#include "models/gfx.h"

#include <cmath>

namespace velkor {
namespace {

constexpr float LABEL_ABOVE = 6;

float ground_length(Vec3 way) { return std::hypot(way.x, way.z); }

// The clip of that name, or the first that `fits`; empty without one.
template <class Fits>
std::string find_clip(const AnimationPlayer& player, std::string_view name, Fits fits) {
    if (player.has(name)) {
        return std::string(name);
    }
    std::vector<std::string> clips = player.clips();
    auto found = std::ranges::find_if(clips, fits);
    return found == clips.end() ? std::string() : *found;
}

}  // namespace

// ---- walking

void Actor::move_to(Vec3 here, std::optional<Vec3> there, bool run) {
    // Smaller differences disappear while it walks on.
    constexpr float TOO_FAR = 60, NO_WAY = 1;
    if (distance(position(), here) > TOO_FAR) {
        set_position(here);
    }
    running = run;
    speed = run ? run_v : walk_v;
    tar = there && distance(position(), *there) > NO_WAY ? there : std::nullopt;
    play_state();
}

void Actor::snap(Vec3 place) {
    set_position(place);
    tar.reset();
    play_state();
}

void Actor::face(Vec3 point) {
    Vec3 way = point - position();
    if (ground_length(way) > 0.1f) {
        turn(way);
    }
}

void Actor::turn(Vec3 direction) {
    set_placement(Placement::turned(Vec3{0, std::atan2(direction.x, direction.z), 0}).at(position()));
}

void Actor::step(double seconds) {
    if (!tar || dead || mv_rate <= 0) {
        return;
    }
    constexpr float ARRIVED = 0.5f;
    Vec3 way = *tar - position();
    float left = ground_length(way);
    float pace = speed * float(seconds) * mv_rate;
    if (left <= pace || left < ARRIVED) {
        snap(*tar);
        return;
    }
    set_position(position() + way * (pace / left));
    turn(way);
}

// ---- life and death

void Actor::kill() {
    dead = true;
    tar.reset();
    start("die");
}

void Actor::revive() {
    dead = false;
    cur_anim.clear();
    play_state();
}

// ---- what it shows

void Actor::set_model(Own<Node3D> new_model, float scale) {
    if (model) {
        model->free();
    }
    if (_placeholder) {
        _placeholder->free();
    }
    ap = nullptr;
    if (!new_model) {
        return;
    }
    new_model->set_placement(new_model->placement().scaled({scale, scale, scale}));
    model = &add(std::move(new_model));
    if (kind == MOB) {
        measure();
    }
    if (Gfx::char_lit) {
        Gfx::lit_model(*model, true);
    }
    ap = model->first<AnimationPlayer>();
    if (ap) {
        ap->set_self_running(false);
        ap->default_blend = 0.12;
    }
    cur_anim.clear();
    if (dead) {
        start("die");
    } else {
        play_state();
    }
}

// Standing, as the model was made.
void Actor::measure() {
    constexpr float LEAST = 6, MOST = 60;
    Box box;
    for (const MeshNode* mesh : model->all<MeshNode>()) {
        box.add(mesh->box());
    }
    if (box.empty()) {
        return;
    }
    height = std::clamp(box.high.y - global_position().y, LEAST, MOST);
    if (label) {
        label->set_position({0, height + LABEL_ABOVE, 0});
    }
}

void Actor::set_placeholder(MeshPtr mesh, MaterialPtr material) {
    if (!_placeholder) {
        _placeholder = &add<MeshNode>();
    }
    _placeholder->set_mesh(std::move(mesh));
    _placeholder->set_material(std::move(material));
    _placeholder->set_position({0, height / 2, 0});
}

// ---- clips

void Actor::play_state() {
    if (dead) {
        return;
    }
    bool once = cur_anim.starts_with('#');
    if (once && !tar && now() < attack_until) {
        return;
    }
    if (tar && mv_rate > 0) {
        start(running ? "run" : "walk");
    } else {
        start("stay");
    }
}

void Actor::start(std::string_view clip) {
    if (!ap || cur_anim == clip) {
        return;
    }
    std::string found = find_clip(
        *ap, clip, [clip](const std::string& other) { return other.ends_with(clip) || other.starts_with(clip); });
    if (found.empty()) {
        return;
    }
    cur_anim = clip;
    ap->play(found);
    ap->advance(0);
}

void Actor::play_once(std::string_view clip) {
    if (!ap) {
        return;
    }
    std::string found = find_clip(*ap, clip, [clip](const std::string& other) { return other.starts_with(clip); });
    if (found.empty()) {
        return;
    }
    cur_anim = "#" + std::string(clip);
    ap->play(found, 0.1);
    ap->advance(0);
    attack_until = now() + anim_len(found);
}

double Actor::anim_len(std::string_view clip) const {
    ClipPtr found = ap ? ap->clip(clip) : nullptr;
    return found ? found->length : 1;
}

void Actor::anim_tick(double seconds) {
    if (!ap) {
        return;
    }
    if (ap->playing()) {
        ap->advance(cur_anim.starts_with("#att") ? seconds * atk_rate : seconds);
    }
    bool over = !ap->playing() || (ap->current_clip()->loops && now() >= attack_until);
    if (over && !dead && cur_anim.starts_with('#')) {
        cur_anim.clear();
        play_state();
    }
}

// ---- above its head

std::string_view Actor::known_as(std::string_view otherwise) const {
    std::string_view known = text(info, "name");
    if (known.empty() && label) {
        known = label->text();
    }
    return known.empty() ? otherwise : known;
}

void Actor::set_label(std::string text, FontPtr font, Color color) {
    if (text.empty()) {
        return;
    }
    if (!label) {
        label = &add<LabelNode>(std::move(font));
        label->set_look({.size = 36, .unit = 0.09f, .outline = 8});
        label->set_position({0, height + LABEL_ABOVE, 0});
        label->hide();
    }
    label->set_text(std::move(text));
    label->set_color(color);
}

void Actor::set_shop(std::string_view title, FontPtr font) {
    if (title.empty()) {
        if (shop_tag) {
            shop_tag->free();
        }
        return;
    }
    if (!shop_tag) {
        shop_tag = &add<LabelNode>(std::move(font));
        shop_tag->set_look({.size = 34,
                            .unit = 0.085f,
                            .color = "#ffd36a"_color,
                            .outline = 10,
                            .outline_color = {0.25f, 0.12f, 0},
                            .on_top = true});
        shop_tag->set_position({0, height + 9, 0});
    }
    shop_tag->set_text("🛒 " + std::string(title));
}

}  // namespace velkor
