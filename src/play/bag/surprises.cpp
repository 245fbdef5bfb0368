// Boxes with a surprise: what is in them takes hold of whoever opened one, for a while. All see it on him; the player
// who did it also reads what it is, and is faster meanwhile.
#include "core/current_world.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "engine/tree/tween.h"
#include "engine/ui/picture_box.h"
#include "hud/overlay_of.h"
#include "world/actors.h"
#include "world/movement.h"
#include "world/world.h"

#include <algorithm>
#include <cmath>

namespace velkor {
namespace {

struct Surprise {
    std::string_view told = "ได้รับผล", picture, effect;
    bool moves_faster = false, strikes_faster = false;
};
// By the type that messages give, from 1 on.
constexpr Surprise SURPRISES[] = {
    {"ความเร็วเพิ่มขึ้น", "SPEED_UP", "", true},
    {"คลั่ง! เร็ว+โจมตีเร็ว", "CRAZY_TIME", "", true, true},
    {"พลังโจมตีเพิ่ม", "POWER_UP"},
    {"EXP เพิ่ม", "EXP_TIME"},
    {"ได้รับ EXP", "EXP_GET", "qi_expget.egp"},
    {"โชคดี! ดรอปเพิ่ม", "LUCKY"},
    {"ระเบิด!", "BOMB", "qi_bomb.egp"},
    {"มอนสเตอร์ปรากฏ!", "OHNO"},
    {"ความเร็วเพิ่มขึ้น", "SPEED_UP_M", "", true},
    {"คลั่ง!", "MADNESS", "", true, true},
    {"พลังโจมตีเพิ่ม", "ATTACK_UP_M"},
    {"ฟื้นฟู HP", "HEAL", "qi_heal.egp"},
};

const Surprise& surprise(int64_t type) {
    static constexpr Surprise UNKNOWN;
    return type >= 1 && type <= int64_t(std::size(SURPRISES)) ? SURPRISES[size_t(type - 1)] : UNKNOWN;
}

Task<> come_and_go(Ref<Control> banner) {
    constexpr float SMALL = 0.6f;
    co_await tween(0.18, ease::back_out, [banner](float t) { banner->set_scale(mix(SMALL, 1, t)); });
    co_await seconds(2.4);
    co_await tween(0.8, ease::linear, [banner](float t) { banner->set_opacity(1 - t); });
    banner->free();
}

class Surprises {
public:
    explicit Surprises(GameHost& game) : _game(game) {
        game.dispatcher.on(_life, "qfact", this, &Surprises::begin);
        game.dispatcher.on(_life, "qfactEnd", this, &Surprises::end);
    }

private:
    void begin(const Value& m);
    void end(const Value& m);
    void hasten(World& world, const Surprise& what, const Value& m) const;
    void show_banner(const Surprise& what);

    GameHost& _game;
    Ref<PictureBox> _banner;
    Life _life;
};
const GamePart<Surprises> MADE;

void Surprises::begin(const Value& m) {
    constexpr double SEEN_FOR = 4;
    World* world = _game.now.world.get();
    if (!world) {
        return;
    }
    const Surprise& what = surprise(integer(m, "type"));
    int64_t who = integer(m, "gaea", -1);
    if (const Actor* actor = world->actors.actor_of(Actor::PC, who); actor && !what.effect.empty()) {
        world->wfx.play(what.effect, {.pos = g2w(actor->position())}, SEEN_FOR);
    }
    if (who != _game.own_character.gaea()) {
        return;
    }
    show_banner(what);
    hasten(*world, what, m);
    int64_t length = std::llround(std::clamp(real(m, "time"), 0.0, 1e9));
    std::string until = length > 0 ? format(" (%d วินาที)", length) : "";
    _game.notices.sys_line(format("[กล่อง Q] %s%s", what.told, until));
}

void Surprises::hasten(World& world, const Surprise& what, const Value& m) const {
    constexpr double AFTER_IT = 0.1;
    double length = real(m, "time");
    Bonus& bonus = world.bonus;
    bonus.qkind = integer(m, "type");
    if (what.strikes_faster) {
        bonus.qatk = real(m, "p2") / 100;
        bonus.qatk_until = now() + length;
    }
    if (what.moves_faster) {
        bonus.qspeed = real(m, "p1") / 100;
        bonus.qspeed_until = now() + length;
        world.movement.update_speed();
        after(world.life, length + AFTER_IT, [&world] { world.movement.update_speed(); });
    }
}

void Surprises::end(const Value& m) {
    World* world = _game.now.world.get();
    if (world && integer(m, "gaea", -1) == _game.own_character.gaea()) {
        world->bonus.qkind = 0;
        world->bonus.qspeed = world->bonus.qatk = 0;
        world->movement.update_speed();
    }
}

void Surprises::show_banner(const Surprise& what) {
    constexpr float SIDE = 80, DOWN = 0.24f, OWN_NAME = 0.35f;  // of the height
    HudOverlay* overlay = overlay_of(_game);
    Picture picture = overlay && !what.picture.empty()
                          ? _game.phone->atlas.region("QUESTION_ITEM_" + std::string(what.picture))
                          : Picture();
    if (!picture) {
        return;
    }
    if (_banner) {
        _banner->free();
    }
    _banner = &overlay->add<PictureBox>(std::move(picture), Vec2{SIDE, SIDE});
    _banner->set_pointer_mode(PointerMode::IGNORE);
    // On low screens it would cover the own name, and why the character doesn't obey.
    Vec2 screen = overlay->size();
    float top = std::min(screen.y * DOWN, screen.y * OWN_NAME - SIDE);
    _banner->set_rect({std::floor((screen.x - SIDE) / 2), std::floor(top), SIDE, SIDE});
    _banner->life.start(come_and_go(_banner));
}

}  // namespace
}  // namespace velkor
