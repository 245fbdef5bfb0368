#include "world/picking.h"

#include "engine/base/prof.h"

namespace velkor {
namespace {

bool can_be_met(const Actor& actor) { return !actor.dead && actor.in_sight(); }

Vec3 sign_of(const Actor& seller) { return seller.position() + Vec3{0, seller.height + 9, 0}; }

float distance_to_line(Vec2 point, Vec2 from, Vec2 to) {
    Vec2 way = to - from;
    float whole = dot(way, way);
    float part = whole > 0 ? std::clamp(dot(point - from, way) / whole, 0.f, 1.f) : 0;
    return distance(point, from + way * part);
}

}  // namespace

void Picking::tap(Vec2 pixel) {
    if (Prof::on) {
        Prof::add("tap", 1);
    }
    if (!_rooms.actors.player || _rooms.actors.dead()) {
        return;
    }
    if (_rooms.movement.still && is_own_stall(pixel)) {
        return _base.signals.shop_tapped(*_rooms.actors.player);
    }
    Actor* actor = seller_at(pixel);  // his sign hides who stands behind it
    if (!actor) {
        actor = villager_at(pixel);
    }
    if (!actor) {
        actor = actor_near(pixel);
    }
    if (actor) {
        meet(*actor);
    } else if (const Drop* drop = _rooms.drops.at_pixel(pixel)) {
        _rooms.drops.pickup(drop->id);
    } else {
        walk_to(pixel);
    }
}

// ---- who is meant

Actor* Picking::seller_at(Vec2 pixel) const {
    Actor* nearest = nullptr;
    float least = slack() / 2;
    for (Actor* actor : _rooms.actors.pcs.all()) {
        bool shows = actor->shop_tag && can_be_met(*actor) && _rooms.camera.project(sign_of(*actor));
        float missed = shows ? miss_sign(*actor, pixel) : least;
        if (missed < least) {
            nearest = actor;
            least = missed;
        }
    }
    return nearest;
}

Actor* Picking::villager_at(Vec2 pixel) const {
    const Record& boxes = tables().record("data/npcpick.json");
    Vec3 eye = _rooms.camera.cam.global().origin, along = _rooms.camera.ray(pixel);
    Actor* nearest = nullptr;
    float nearest_at = 0;
    for (Actor* crow : _rooms.actors.crows.all()) {
        const List& size = list(boxes, crow->cid);
        if (crow->kind != Actor::NPC || !can_be_met(*crow) || size.empty()) {
            continue;
        }
        auto half = float(as_real(size[0])) / 2, height = float(as_real(at(size, 1)));
        Vec3 foot = crow->position() + Vec3{0, float(as_real(at(size, 2))), 0};
        float entered = Box{foot - Vec3{half, 0, half}, foot + Vec3{half, height, half}}.hit(eye, along);
        if (entered > 0 && (!nearest || entered < nearest_at)) {
            nearest = crow;
            nearest_at = entered;
        }
    }
    return nearest;
}

float Picking::slack() const {
    constexpr float SLACK = 0.55f, LEAST_PIXELS = 70, OF_HEIGHT = 0.1f;
    return SLACK * std::max(LEAST_PIXELS, OF_HEIGHT * _rooms.camera.cam.view_size().y);
}

// Whoever strikes again and again where other players stand means none of them.
Actor* Picking::actor_near(Vec2 pixel) const {
    Actor* foe = _rooms.targeting.auto_attack ? nearest_to(pixel, true) : nullptr;
    return foe ? foe : nearest_to(pixel, false);
}

Actor* Picking::nearest_to(Vec2 pixel, bool must_be_foe) const {
    Actor* best = nullptr;
    float best_miss = 0;
    for (const Roster* roster : {&_rooms.actors.crows, &_rooms.actors.pcs}) {
        for (Actor* actor : roster->all()) {
            bool is_there = can_be_met(*actor) && (!must_be_foe || _rooms.targeting.may_attack(*actor));
            std::optional<float> missed = is_there ? miss(*actor, pixel) : std::nullopt;
            if (missed && (!best || *missed < best_miss)) {
                best = actor;
                best_miss = *missed;
            }
        }
    }
    return best;
}

std::optional<float> Picking::miss(const Actor& actor, Vec2 pixel) const {
    constexpr float LEAST_HEIGHT = 4, LEAST_WIDTH = 2, OFF_CENTRE = 0.15f;
    Vec3 at_foot = actor.position();
    std::optional<Vec2> foot = _rooms.camera.project(at_foot);
    std::optional<Vec2> head = _rooms.camera.project(at_foot + Vec3{0, std::max(LEAST_HEIGHT, actor.height), 0});
    if (!foot || !head) {
        return std::nullopt;
    }
    Vec3 side = at_foot + _rooms.camera.cam.right() * std::max(LEAST_WIDTH, actor.body_r);
    float width = distance(*foot, _rooms.camera.cam.project(side));
    float outside = std::max(0.f, distance_to_line(pixel, *foot, *head) - width);
    if (outside > slack()) {
        return std::nullopt;
    }
    return outside + OFF_CENTRE * distance(pixel, mix(*foot, *head, 0.5f));
}

float Picking::miss_sign(const Actor& seller, Vec2 pixel) const {
    constexpr float HALF_WIDTH = 14;
    if (const Rect& sign = seller.shop_sign; sign.w > 0) {
        float middle = sign.centre().y;
        return distance_to_line(pixel, {sign.x, middle}, {sign.right(), middle});
    }
    const CameraNode& eye = _rooms.camera.cam;
    Vec3 sign = sign_of(seller), side = eye.right() * HALF_WIDTH;
    return distance_to_line(pixel, eye.project(sign - side), eye.project(sign + side));
}

bool Picking::is_own_stall(Vec2 pixel) const {
    const Actor& own = *_rooms.actors.player;
    const CameraNode& eye = _rooms.camera.cam;
    float from_body = distance_to_line(pixel, eye.project(own.position()), eye.project(sign_of(own)));
    return from_body < slack() / 2 || miss_sign(own, pixel) < slack();  // customers stand close by
}

// ---- what is meant

void Picking::meet(Actor& actor) {
    _rooms.targeting.set_target(&actor);
    if (actor.kind == Actor::NPC) {
        _rooms.talk.talk_npc(actor);
    } else if (_rooms.targeting.may_attack(actor)) {
        _rooms.combat.start_attack();
    } else if (_rooms.actors.pm_titles.contains(actor.id)) {
        _base.signals.shop_tapped(actor);
    } else {
        _base.signals.pc_tapped(actor);
    }
}

void Picking::walk_to(Vec2 pixel) {
    constexpr float FARTHEST = 2000;
    Vec3 eye = _rooms.camera.cam.global().origin;
    std::optional<Vec3> place = _rooms.map.hit(eye, eye + _rooms.camera.ray(pixel) * FARTHEST);
    if (place && _rooms.movement.send_to(*place)) {
        _rooms.movement.click_fx(*place);
    }
}

}  // namespace velkor
