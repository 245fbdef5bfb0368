#include "play/bot/bot_loot.h"

#include "core/notices.h"
#include "engine/base/time.h"
#include "items/item_db.h"
#include "play/bot/q_boxes.h"
#include "world/actors.h"
#include "world/drops.h"
#include "world/movement.h"
#include "world/world.h"

namespace velkor {
namespace {

bool is_q_box(const Drop& drop) {
    return drop.kind == Drop::ITEM && item_db().get_def(drop.item).type == Item::SURPRISE;
}

}  // namespace

bool BotLoot::wants(const World& world, const Drop& drop) const {
    if (world.drops.was_put_down(drop)) {
        return false;
    }
    if (drop.kind == Drop::MONEY) {
        return _s.pick_money;
    }
    if (is_q_box(drop)) {
        return _s.pick_q && world.drops.pick_ok(drop) && q_box_ok(_s.q_off, drop.item);
    }
    return _s.pick_item && now() >= _refused_until[FULL];
}

bool BotLoot::was_tried(const Drop& drop) const {
    constexpr int MOST = 6;
    constexpr double FOR_THE_ANSWER = 1;
    auto tried = _tries.find(drop.id);
    return tried != _tries.end() && (tried->second.times >= MOST || now() - tried->second.asked < FOR_THE_ANSWER);
}

bool BotLoot::pick_up(World& world, Vec3 anchor) {
    constexpr float AROUND = 90, OUTSIDE = 30, BEFORE_ALL = 1000, AT_HAND = 18, IN_REACH = 12;
    if (!_s.pick_item && !_s.pick_money && !_s.pick_q) {
        return false;
    }
    Vec3 here = world.actors.player->position();
    const Drop* best = nullptr;
    float best_rank = 0;
    for (const Drop& drop : world.drops.drops) {
        float far = flat(drop.place, here);
        if (far > AROUND || flat(drop.place, anchor) > float(_s.radius) + OUTSIDE || !wants(world, drop) ||
            was_tried(drop)) {
            continue;
        }
        float rank = far - (is_q_box(drop) ? BEFORE_ALL : 0);
        if (!best || rank < best_rank) {
            best = &drop;
            best_rank = rank;
        }
    }
    if (!best) {
        return false;
    }
    bool stands = world.movement.path().empty();
    // Only what could have worked counts: on the way there nobody has tried yet.
    float far = flat(best->place, here);
    if (stands || far < AT_HAND) {
        Try& tried = _tries[best->id];
        ++tried.times;
        tried.asked = far <= IN_REACH ? now() : tried.asked;
    }
    if (stands || best_rank < AT_HAND) {
        world.drops.pickup(best->id);
    }
    return true;
}

bool BotLoot::refused(int64_t code) {
    constexpr double PAUSE = 60;
    if (code < 0 || code >= int64_t(_refused_until.size())) {
        return false;
    }
    double& until = _refused_until[size_t(code)];
    bool told = now() < until;
    until = now() + PAUSE;
    if (code == FULL && !told) {
        _game.notices.toast("กระเป๋าเต็ม — บอทจะข้ามไอเทม 1 นาที (ยังเก็บเงินและกล่อง Q)");
    }
    return told || code == FULL;
}

void BotLoot::clean_up(const World& world) {
    std::erase_if(_tries, [&](const auto& tried) { return !world.drops.find(tried.first); });
}

}  // namespace velkor
