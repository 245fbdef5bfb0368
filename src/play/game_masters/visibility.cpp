#include "play/game_masters/visibility.h"

#include "core/current_world.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "engine/base/timers.h"
#include "engine/net/dispatcher.h"
#include "hud/diagnostics.h"
#include "models/ghost.h"
#include "models/plate_marks.h"
#include "play/game_masters/game_master.h"
#include "world/actors.h"
#include "world/looks.h"
#include "world/world.h"

namespace velkor {
namespace {

const GamePart<Visibility> MADE;

// On those who are, or were, harder to see than others.
struct Ghost {
    float opacity = 1;
};

float opacity_of(const Actor& actor, int64_t bits) {
    constexpr float OWN = 0.22f, INVISIBLE = 0.4f;
    return bits & Visibility::HIDDEN ? (actor.own ? OWN : 0) : bits & Visibility::INVISIBLE ? INVISIBLE : 1;
}

}  // namespace

Visibility::Visibility(GameHost& game) : _game(game) {
    game.dispatcher.on(_life, "gmVis", this, &Visibility::take_own);
    game.own_character.anew.connect(_life, [this] {
        _own = 0;
        _mode = "on";
    });
    game.now.created.connect(_life, [this](World& world) {
        for (const char* type : {"pc", "movestate"}) {
            world.events.watch(world.life, type, [&world](const Value& m) { take_other(world, m); });
        }
        world.looks.remodelled.connect(world.life, [this](Actor& actor) {
            if (actor.own) {
                show(actor, _own);
            } else if (const Ghost* ghost = actor.find_attached<Ghost>(); ghost && !actor.unseen) {
                fade(actor, ghost->opacity);
            }
        });
    });
    game.diagnostics.vis_me = [this] { return _own; };
    _life.start(keep_faded());
}

void Visibility::gm_vis_set(std::string_view mode) {
    auto& gm = _game.part<GameMaster>();
    if (!gm.is_gm()) {
        _game.notices.toast("ใช้ได้เฉพาะบัญชี GM");
        return;
    }
    gm.gm_send("visible", {{"mode", mode}});
    gm.gm_say(mode == "on"    ? "กลับมามองเห็นปกติ (/visible on)"
              : mode == "off" ? "ล่องหน (/visible off)"
                              : "ซ่อนสนิท (/visible none)");
}

void Visibility::take_own(const Value& m) {
    _own = integer(m, "bits") & (HIDDEN | INVISIBLE);
    _mode = text(m, "mode", "on");
    _game.notices.sys_line(_mode == "on"    ? "[GM] มองเห็นปกติ"
                           : _mode == "off" ? "[GM] ล่องหน: มอนไม่เลือกเป็นเป้า ผู้เล่นทั่วไปมองไม่เห็น"
                                            : "[GM] ซ่อนสนิท");
    if (World* world = _game.now.world.get(); world && world->actors.player) {
        show(*world->actors.player, _own);
    }
    changed();
}

void Visibility::take_other(World& world, const Value& m) {
    if (Actor* actor = world.actors.pcs.find(integer(m, "gaea", -1))) {
        show(*actor, integer(m, "act"));
    }
}

void Visibility::show(Actor& actor, int64_t bits) {
    float opacity = opacity_of(actor, bits);
    if (opacity == 1 && !actor.find_attached<Ghost>()) {
        return;
    }
    actor.attached<Ghost>().opacity = opacity;
    actor.unseen = opacity == 0;
    actor.attached<PlateMarks>().opacity = actor.unseen ? 0 : 1;
    if (actor.unseen) {
        // At once; whether he is seen again is decided with all others.
        actor.hide();
        return;
    }
    fade(actor, opacity);
    if (opacity == 1) {
        actor.detach<Ghost>();
    }
}

// Vehicles and new pieces of clothing come without a word.
Task<> Visibility::keep_faded() {
    constexpr double PAUSE = 0.5;
    while (true) {
        co_await seconds(PAUSE);
        World* world = _game.now.shown();
        if (!world) {
            continue;
        }
        if (world->actors.player) {
            show(*world->actors.player, _own);
        }
        for (const Actor* other : world->actors.pcs.all()) {
            if (const Ghost* ghost = other->find_attached<Ghost>(); ghost && !other->unseen) {
                fade(*other, ghost->opacity);
            }
        }
    }
}

}  // namespace velkor
