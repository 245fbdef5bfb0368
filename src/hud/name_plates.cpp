#include "hud/name_plates.h"

#include "core/current_world.h"
#include "engine/base/prof.h"
#include "engine/base/time.h"
#include "hud/phone.h"
#include "windows/free_place.h"
#include "world/actors.h"
#include "world/camera_rig.h"
#include "world/holsters.h"
#include "world/pets.h"
#include "world/targeting.h"
#include "world/world.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <ranges>

namespace velkor {
namespace {

int64_t school_of(const World& world, const Actor& actor) {
    return actor.kind == Actor::PC ? integer(actor.own ? world.me : actor.info, "school", -1) : -1;
}

// Labels stand over heads of one height, while creatures have all sizes.
float taller_than_others(const Actor& actor) {
    Box box;
    if (actor.kind != Actor::PC && actor.model) {
        for (const MeshNode* mesh : actor.model->all<MeshNode>()) {
            box.add(mesh->box());
        }
    }
    return box.empty() ? 0 : box.high.y - actor.global_position().y - actor.height;
}

}  // namespace

NamePlates::NamePlates(Phone& phone, const CurrentWorld& now, HeadChat& head_chat)
    : _phone(phone), _now(now), _head_chat(head_chat) {
    name = "name_plates";
    set_pointer_mode(PointerMode::IGNORE);
    set_blank(true);
    set_pivot({0, 0});
    set_updating(true);
}

void NamePlates::update(double seconds) {
    constexpr double SLOWNESS = 0.08;
    Prof::Span span("name_plates");
    _glide = float(1 - std::exp(-seconds / SLOWNESS));
    const World* world = _now.shown();
    set_visible(world && world->actors.player);
    if (!visible()) {
        free_children();
        _plates.clear();
        _bubbles.clear();
        return;
    }
    set_rect(_phone.rect());
    set_scale(_phone.k);
    refresh_plates(*world);
    refresh_bubbles(*world);
    relayout();
}

// ---- names

void NamePlates::refresh_plates(const World& world) {
    for (Plate& plate : _plates) {
        plate.seen = false;
    }
    refresh_plate(world, *world.actors.player);
    for (const Roster* roster : {&world.actors.pcs, &world.actors.crows, &world.actors.pets, &world.actors.summons}) {
        for (Actor* actor : roster->all()) {
            refresh_plate(world, *actor);
        }
    }
    std::erase_if(_plates, [](const Plate& plate) {
        if (!plate.seen) {
            plate.control->free();
        }
        return !plate.seen;
    });
    put_near_ones_on_top(world);
    hide_covered(world);
}

void NamePlates::hide_covered(const World& world) {
    _hud = _phone.covered_areas();
    for (const Plate& plate : _plates) {
        const Actor& actor = *plate.actor;
        std::optional<Vec2> head = project(world, actor.global_position() + Vec3{0, actor.height, 0});
        plate.control->set_visible(head &&
                                   std::ranges::none_of(_hud, [&](const Rect& box) { return box.contains(*head); }));
    }
}

std::optional<Vec2> NamePlates::name_place(const World& world, const Plate& plate) const {
    return project(world, plate.actor->label->global_position() + Vec3{0, plate.taller, 0});
}

void NamePlates::put_near_ones_on_top(const World& world) {
    Vec3 eye = world.camera.cam.global_position();
    auto away = [eye](const Plate& plate) { return distance(plate.actor->global_position(), eye); };
    if (std::ranges::is_sorted(_plates, std::greater(), away)) {
        return;
    }
    std::ranges::sort(_plates, std::greater(), away);
    for (size_t i = 0; i < _plates.size(); ++i) {
        _plates[i].control->move_to(i);
    }
}

void NamePlates::refresh_plate(const World& world, Actor& actor) {
    if (!actor.label) {
        return;
    }
    bool needed = needs_plate(world, actor);
    actor.label->set_layers(0);
    if (actor.shop_tag) {
        actor.shop_tag->set_layers(needed ? 0 : 1);
    }
    actor.shop_sign = {};
    if (needed) {
        show_plate(actor, school_of(world, actor));
    }
}

void NamePlates::show_plate(Actor& actor, int64_t school) {
    Plate* plate = plate_of(actor);
    if (!plate) {
        plate = &_plates.emplace_back(&actor);
    } else if (!plate->control->fits(actor, school)) {
        plate->control->free();
        plate->control = nullptr;
    }
    if (!plate->control) {
        // Below the bubbles.
        plate->control = &insert(0, make<NamePlate>(actor, school, _phone.atlas));
    }
    if (plate->model != actor.model) {
        plate->model = actor.model;
        plate->taller = taller_than_others(actor);
    }
    plate->control->show_life(actor);
    actor.shop_sign = plate->control->shop_sign();
    plate->seen = true;
}

bool NamePlates::needs_plate(const World& world, const Actor& actor) const {
    constexpr float ABOVE = 60;
    constexpr float LEAST_OPACITY = 0.02f;
    float opacity = std::min(actor.label->look().color.a, NamePlate::marks_of(actor).opacity);
    if (actor.unseen || !actor.label->visible_in_tree() || opacity < LEAST_OPACITY) {
        return false;
    }
    if (actor.kind == Actor::PC ? !actor.own && !show_pc : actor.dead) {
        return false;
    }
    // It would stand in the middle of the fight, and everybody knows his own pet.
    if (world.pets.own_pet() == &actor && !world.holsters.at_peace(*world.actors.player)) {
        return false;
    }
    // Its name stands on the target's own box.
    if (!actor.own && world.targeting.target == &actor && _phone.target.visible_in_tree()) {
        return false;
    }
    std::optional<Vec2> foot = project(world, actor.label->global_position());
    return foot && foot->x > 0 && foot->x < size().x && foot->y > -ABOVE && foot->y < size().y + ABOVE;
}

NamePlates::Plate* NamePlates::plate_of(const Actor& actor) {
    auto found = std::ranges::find_if(_plates, [&](const Plate& plate) { return plate.actor == &actor; });
    return found == _plates.end() ? nullptr : &*found;
}

// ---- what is said

void NamePlates::refresh_bubbles(const World& world) {
    const std::vector<HeadChat::Line>& lines = _head_chat.lines();
    std::erase_if(_bubbles, [&](const Bubble& bubble) {
        bool over = std::ranges::find(lines, bubble.line) == lines.end();
        if (over) {
            bubble.control->free();
        }
        return over;
    });
    for (const HeadChat::Line& line : lines) {
        if (std::ranges::find(_bubbles, line, &Bubble::line) == _bubbles.end()) {
            _bubbles.push_back({line, &add<SpeechBubble>(line.name, line.text, line.color), {}});
        }
    }
    for (const Bubble& bubble : _bubbles) {
        const Actor& speaker = *bubble.line.speaker;
        // Of whoever stands below the screen's edge one would read only half, and not know who says it.
        std::optional<Vec2> head = over_head(world, speaker);
        bubble.control->set_visible(!speaker.unseen && speaker.visible_in_tree() && head && head->y <= size().y);
    }
}

// ---- places

void NamePlates::arrange() {
    constexpr double FADING = 0.4;
    const World* world = _now.shown();
    if (!world) {
        return;
    }
    std::vector<Rect> boxes = _hud;
    if (_phone.target.visible_in_tree()) {
        boxes.push_back(_phone.target.area());
    }
    std::vector<Rect> all;  // the boxes, and then the names
    all.reserve(boxes.size() + _plates.size());
    all = boxes;
    for (Plate& plate : _plates | std::views::reverse) {  // the nearest one keeps its place
        plate.placed = plate.actor && plate.control->visible() && place_plate(*world, plate, boxes, all);
        // Only here: to and fro in every frame, the whole screen would be drawn anew even when nothing moves.
        plate.control->set_opacity(plate.placed ? NamePlate::marks_of(*plate.actor).opacity : 0);
    }
    if (_bubbles.empty()) {
        return;
    }
    std::vector<Rect> taken = _phone.fixed_areas();
    taken.insert(taken.end(), boxes.begin(), boxes.end());
    add_self(*world, taken);
    for (Bubble& bubble : _bubbles | std::views::reverse) {
        if (bubble.line.speaker && bubble.control->visible()) {
            bool placed = place_bubble(*world, bubble, taken, std::span(all).subspan(boxes.size()));
            double left = placed ? bubble.line.until - now() : 0;
            bubble.control->set_opacity(float(std::clamp(left / FADING, 0.0, 1.0)));
        }
    }
}

// What others say covers neither the own character nor his name.
void NamePlates::add_self(const World& world, std::vector<Rect>& taken) {
    constexpr float WIDE = 44;
    const Actor& self = *world.actors.player;
    std::optional<Vec2> top = project(world, self.global_position() + Vec3{0, self.height, 0});
    std::optional<Vec2> feet = project(world, self.global_position());
    if (top && feet) {
        taken.push_back({feet->x - WIDE / 2, top->y, WIDE, feet->y - top->y});
    }
    if (const Plate* own = plate_of(self); own && own->placed) {
        Vec2 corner = own->control->position(), room = own->control->least_size();
        taken.push_back({corner.x, corner.y, room.x, room.y});
    }
}

// Whole on the screen as long as the head is there.
Vec2 NamePlates::on_screen(Vec2 corner, Vec2 room) const {
    constexpr float EDGE = 2;
    return {std::max(std::min(corner.x, size().x - room.x - EDGE), EDGE), std::max(corner.y, EDGE)};
}

void NamePlates::make_way(Vec2& aside, Vec2 wanted) const { aside += (wanted - aside) * _glide; }

// Over the head, or a little beside that when somebody nearer has his name there, or a box would cover it. False when
// there is no place but under a box.
bool NamePlates::place_plate(const World& world, Plate& plate, std::span<const Rect> boxes, std::vector<Rect>& taken) {
    constexpr AsideCosts COSTS{.up = 1, .down = 1.5f, .sideways = 1.2f, .most = 80, .gap = 0};
    constexpr float SPACE = 6;  // two names without it read as one
    std::optional<Vec2> foot = name_place(world, plate);
    if (!foot) {
        return false;
    }
    Vec2 room = plate.control->least_size();
    Vec2 corner = on_screen({foot->x - room.x / 2, foot->y - room.y}, room);
    Rect wanted{corner.x, corner.y, room.x, room.y};
    std::optional<Vec2> found = free_place(wanted, taken, size(), COSTS);
    if (!found && std::ranges::any_of(boxes, [&](const Rect& box) { return box.overlaps(wanted); })) {
        return false;
    }
    Vec2 free = found.value_or(corner);
    taken.push_back({free.x - SPACE, free.y, room.x + 2 * SPACE, room.y});
    make_way(plate.aside, free - corner);
    place(*plate.control, corner + plate.aside);
    return true;
}

// On top of the speaker's name, or near it where it covers no other one, as far as there is room. False when there is
// none but over a button or a box: further away it would seem to be somebody else's, and the chat says it too.
bool NamePlates::place_bubble(const World& world, Bubble& bubble, std::vector<Rect>& taken,
                              std::span<const Rect> names) {
    constexpr float GAP = 3;
    constexpr AsideCosts NEAR{.up = 1, .down = 2, .sideways = 1, .most = 90, .gap = 2};
    const Actor& speaker = *bubble.line.speaker;
    std::optional<Vec2> foot = over_head(world, speaker);
    if (!foot) {
        return false;
    }
    const Plate* plate = plate_of(speaker);
    float bottom = plate && plate->placed ? plate->control->position().y - GAP : foot->y;
    Vec2 room = bubble.control->least_size();
    Vec2 corner = on_screen({foot->x - room.x / 2, bottom - room.y}, room);
    Rect wanted{corner.x, corner.y, room.x, room.y};

    std::vector<Rect> all(taken);
    all.insert(all.end(), names.begin(), names.end());
    std::optional<Vec2> free = free_place(wanted, all, size(), NEAR);
    free = free ? free : free_place(wanted, taken, size(), NEAR);
    if (!free) {
        return false;
    }
    taken.push_back({free->x, free->y, room.x, room.y});
    make_way(bubble.aside, *free - corner);
    place(*bubble.control, on_screen(corner + bubble.aside, room));
    return true;
}

std::optional<Vec2> NamePlates::over_head(const World& world, const Actor& speaker) const {
    constexpr float GAP = 14;
    return project(world, speaker.global_position() + Vec3{0, speaker.height + GAP, 0});
}

std::optional<Vec2> NamePlates::project(const World& world, Vec3 point) const {
    std::optional<Vec2> pixel = world.camera.project(point);
    return pixel ? std::optional((*pixel - position()) / scale().x) : std::nullopt;
}

// On whole pixels, so that letters don't tremble.
void NamePlates::place(Control& control, Vec2 corner) {
    Vec2 pixel = corner * scale().x;
    Vec2 room = control.least_size();
    place_child(control, {std::round(pixel.x) / scale().x, std::round(pixel.y) / scale().x, room.x, room.y});
}

}  // namespace velkor
