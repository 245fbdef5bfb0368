#include "world/drops.h"

#include "engine/base/time.h"
#include "items/item_db.h"
#include "service/net.h"

namespace velkor {
namespace {

// How far the own character reaches.
constexpr float ARM = 12;

}  // namespace

Drops::Drops(WorldBase& base, Movement& movement, const Actors& actors, const WorldMap& map, const CameraRig& camera)
    : _base(base), _movement(movement), _actors(actors), _map(map), _camera(camera) {
    base.on("drop", this, &Drops::add_drop);
    base.on("out", this, &Drops::out);
    base.signals.me_dead.connect(base.life, [this] { _pick_q.clear(); });
}

// ---- coming and going

void Drops::add_drop(const Value& m) {
    int64_t id = integer(m, "gid");
    if (find(id)) {
        return;
    }
    Drop drop{.id = id, .place = lying_place(at(m, "pos"))};
    auto& node = _base.add<Node3D>();
    node.set_position(drop.place);
    if (text(m, "kind") == "money") {
        drop.kind = Drop::MONEY;
        _looks.show_money(node, integer(m, "amount"), _base.tables.font);
    } else {
        drop.item = Id::from(at(m, "id"));
        bool plays = play_effect(node, drop);
        _looks.show_item(node, drop.item, _base.tables.font, plays);
        recognise(drop);
    }
    drop.node = &node;
    drops.push_back(std::move(drop));
}

// It ends with the node.
bool Drops::play_effect(Node3D& node, const Drop& drop) {
    auto place = [lying = Ref<Node3D>(&node), at = g2w(drop.place)] {
        return lying ? std::optional(at) : std::nullopt;
    };
    return bool(_base.wfx.play(item_db().get_def(drop.item).drop_effect, {.pos = place, .loop = true}));
}

// Messages don't say who dropped something.
void Drops::recognise(const Drop& drop) {
    constexpr float NEAR = 40;
    std::erase_if(_on_their_way, [](const auto& one) { return one.second < now(); });
    auto thrown = std::ranges::find(_on_their_way, drop.item, &std::pair<Id, double>::first);
    if (thrown != _on_their_way.end() && _actors.player && way_to(drop) < NEAR) {
        _on_their_way.erase(thrown);
        _put_down.insert(drop.id);
    }
}

void Drops::put_down(Id item) {
    constexpr double PATIENCE = 5;
    _on_their_way.emplace_back(item, now() + PATIENCE);
}

// On the ground, unless that is far from where the server put it.
Vec3 Drops::lying_place(const Value& place) const {
    constexpr float ABOVE = 4, FAR = 30;
    Vec3 point = _map.scene_point(place);
    std::optional<float> ground = _map.ground_y(point.x, point.z, point.y + ABOVE);
    bool near = ground && std::abs(*ground - point.y) < FAR;
    return near ? Vec3{point.x, *ground, point.z} : point;
}

void Drops::out(const Value& m) {
    for (const Value& gone : list(m, "ids")) {
        int64_t kind = as_integer(at(gone, size_t(0)), -1);
        auto drop = std::ranges::find(drops, as_integer(at(gone, 1)), &Drop::id);
        if ((kind == Drop::ITEM || kind == Drop::MONEY) && drop != drops.end()) {
            drop->node->free();
            drops.erase(drop);
        }
    }
}

const Drop* Drops::find(int64_t id) const {
    auto found = std::ranges::find(drops, id, &Drop::id);
    return found == drops.end() ? nullptr : &*found;
}

const Drop* Drops::at_pixel(Vec2 pixel) const {
    float nearest = 60;
    const Drop* found = nullptr;
    for (const Drop& drop : drops) {
        std::optional<Vec2> shown = _camera.project(drop.place);
        if (shown && distance(*shown, pixel) < nearest) {
            nearest = distance(*shown, pixel);
            found = &drop;
        }
    }
    return found;
}

// ---- picking up

bool Drops::pick_ok(const Drop& drop) const {
    return !_base.host.qlock() || drop.kind != Drop::ITEM || item_db().get_def(drop.item).type != Item::SURPRISE;
}

float Drops::way_to(const Drop& drop) const { return flat(drop.place, _actors.player->position()); }

void Drops::ask_for(const Drop& drop, bool pet) {
    _for_pet = pet;
    net().send({{"c", "pickup"}, {"crow", int(drop.kind)}, {"id", drop.id}, {"pet", pet}});
}

void Drops::pickup(int64_t id) {
    const Drop* drop = find(id);
    if (!drop || !_actors.player) {
        return;
    }
    if (!pick_ok(*drop)) {
        _base.signals.sys_msg("ล็อกกล่อง Q อยู่ — ไม่เก็บกล่อง ? (ปลดล็อกได้ที่หน้าต่างออโต้)");
        return;
    }
    bool goes_there =
        fetching() && _movement.fate_of(_way) == Movement::WALKS && flat(_movement.path().back(), drop->place) < ARM;
    _pick_q = {id};
    if (!goes_there) {
        walk_to_next();
    }
}

void Drops::pick_all() {
    constexpr float AROUND = 120;
    if (!_actors.player) {
        return;
    }
    std::vector<const Drop*> wanted;
    for (const Drop& drop : drops) {
        if (way_to(drop) < AROUND && pick_ok(drop)) {
            wanted.push_back(&drop);
        }
    }
    std::ranges::sort(wanted, {}, [this](const Drop* drop) { return way_to(*drop); });
    _pick_q.clear();
    for (const Drop* drop : wanted) {
        _pick_q.push_back(drop->id);
    }
    walk_to_next();
}

void Drops::walk_to_next() {
    const Drop* next = _pick_q.empty() ? nullptr : find(_pick_q.front());
    if (next) {
        _way = way_to(*next) > ARM ? _movement.walk_to(next->place) : _movement.walk_near(next->place, ARM);
    }
}

void Drops::tick() {
    constexpr double PAUSE = 0.3;
    if (_pick_q.empty()) {
        return;
    }
    const Movement::Fate fate = _movement.fate_of(_way);
    if (fate == Movement::LOST) {
        _pick_q.clear();
        return;
    }
    const Drop* drop = find(_pick_q.front());
    if (drop && way_to(*drop) <= ARM) {
        if (now() - _pick_t <= PAUSE) {
            return;
        }
        _pick_t = now();
        _movement.stop_here();
        ask_for(*drop, false);
    } else if (drop && fate != Movement::ARRIVED) {
        if (fate == Movement::STOPPED) {
            walk_to_next();
        }
        return;
    }
    _pick_q.pop_front();
    walk_to_next();
}

}  // namespace velkor
