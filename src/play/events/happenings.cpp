// What else lights up and sounds in the world: somebody gets on his vehicle, money or a thing is found, a monster
// appears, a thing does its work, an achievement is complete, and in the rain there is thunder.
#include "core/current_world.h"
#include "core/game_host.h"
#include "core/own_character.h"
#include "engine/files/tables.h"
#include "engine/tree/tween.h"
#include "engine/ui/picture_box.h"
#include "lobby/screens.h"
#include "models/effects/fx_space.h"
#include "service/replies.h"
#include "world/actors.h"
#include "world/scenery.h"
#include "world/world.h"
#include "world/world_map.h"

namespace velkor {
namespace {

constexpr std::string_view BOARDS = "board.egp";
constexpr double BOARDING = 3;
constexpr std::string_view FOUND = "07000570";

class Happenings {
public:
    explicit Happenings(GameHost& game) : _game(game) {
        Dispatcher& dispatcher = game.dispatcher;
        dispatcher.watch(_life, "vehicleFb", this, &Happenings::own_boards);
        dispatcher.watch(_life, "vehicleBrd", this, &Happenings::other_boards);
        dispatcher.watch(_life, "pickMoney", [this](const Value&) { sound(FOUND, 1); });
        dispatcher.watch(_life, "invadd", this, &Happenings::finds);
        dispatcher.watch(_life, "crow", this, &Happenings::appears);
        dispatcher.watch(_life, "fcBrd", this, &Happenings::works);
        dispatcher.watch(_life, "whimsical", this, &Happenings::thunders);
        for (const char* name : {"NET_MSG_ACTIVITY_COMPLETED", "NET_MSG_ACTIVITY_NOTIFY_COMPLETED",
                                 "NET_MSG_ACTIVITY_COMPLETED_FF", "NET_MSG_ACTIVITY_NOTIFY_COMPLETED_FF"}) {
            game.replies.packets.watch(_life, name, this, &Happenings::completes);
        }
    }

private:
    // ---- where somebody is
    void play_at(const Actor* actor, std::string_view effect, double lasts) const {
        if (actor) {
            _game.now.world->wfx.play(effect, {.pos = g2w(actor->position())}, lasts);
        }
    }
    void own_boards(const Value& m) {
        constexpr int64_t DONE = 1;
        World* world = _game.now.shown();
        if (world && integer(m, "fb") == DONE && truth(m, "on")) {
            play_at(world->actors.player.get(), BOARDS, BOARDING);
        }
    }
    void other_boards(const Value& m) {
        World* world = _game.now.shown();
        Actor* rider = world && truth(m, "on") ? world->actors.pcs.find(integer(m, "gaea")) : nullptr;
        if (rider && world->shows_fx(*rider)) {
            play_at(rider, BOARDS, BOARDING);
        }
    }
    void completes(const Value& m) {
        constexpr double LASTS = 5;
        World* world = _game.now.shown();
        if (world && !truth(m, "replay")) {
            play_at(world->actors.player.get(), "success_eff110124.egp", LASTS);
        }
    }

    // ---- somewhere on the map
    void play_there(const Value& place, std::string_view effect, double lasts) const {
        World* world = _game.now.shown();
        if (world && place.is_array() && !effect.empty()) {
            world->wfx.play(effect, {.pos = g2w(world->map.scene_point(place))}, lasts);
        }
    }
    void appears(const Value& m) {
        constexpr double LASTS = 4;
        if (truth(m, "gem")) {
            std::string_view own = text(m, "be");
            play_there(at(m, "pos"), own.empty() ? "mob_birth.egp" : own, LASTS);
        }
    }
    void works(const Value& m) {
        constexpr double LASTS = 8;
        const Record& by_item = record(tables().record("data/fx/itembe.json"), "te");
        play_there(at(m, "pos"), text(by_item, Id::from(at(m, "id")).key()), LASTS);
    }

    // ---- what is heard
    // Something new lies in the bag. What was only moved there makes no noise.
    void finds(const Value& m) {
        if (truth(m, "isNew") && at(at(m, "item"), "x").is_number()) {
            sound(FOUND, 0.85f);
        }
    }
    void sound(std::string_view id, float volume) const {
        if (World* world = _game.now.shown()) {
            world->wfx.fx.sound(id, {}, volume);
        }
    }
    void thunders(const Value& m) {
        constexpr int64_t THUNDER = 16;
        constexpr float VOLUME = 0.7f;
        World* world = _game.now.shown();
        Id there = Id::from(at(m, "map"));
        bool is_here = !there || there == _game.own_character.map();
        if (world && is_here && integer(m, "w") & THUNDER && world->scenery.weather &&
            world->scenery.weather->falls(Weather::RAIN)) {
            sound("thunder", VOLUME);
            // Behind the windows, in which somebody reads.
            Control& hud = *_game.screens.hud;
            auto& sky = hud.insert(hud.child("windows")->index(), make<ColorBox>(Color{0.92f, 0.94f, 1}));
            sky.set_pointer_mode(PointerMode::IGNORE);
            sky.set_anchors(Anchors::fill());
            sky.set_opacity(0);
            sky.life.start(flash(&sky));
        }
    }
    static Task<> flash(Ref<ColorBox> sky) {
        constexpr std::pair<float, double> STEPS[] = {{0.75f, 0.01}, {0.1f, 0.13}, {0.55f, 0.09}, {0, 0.65}};
        float before = 0;
        for (auto [light, length] : STEPS) {
            co_await tween(length, ease::linear, [=](float t) { sky->set_opacity(mix(before, light, t)); });
            before = light;
        }
        sky->free();
    }

    GameHost& _game;
    Life _life;
};

const GamePart<Happenings> MADE;

}  // namespace
}  // namespace velkor
