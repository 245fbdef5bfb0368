#include "play/clubs/player_plates.h"

#include "core/current_world.h"
#include "core/own_character.h"
#include "engine/net/dispatcher.h"
#include "models/plate_marks.h"
#include "play/clubs/club.h"
#include "play/clubs/club_marks.h"
#include "world/actors.h"
#include "world/looks.h"
#include "world/world.h"

namespace velkor {
namespace {

const GamePart<PlayerPlates> MADE;

}  // namespace

PlayerPlates::PlayerPlates(GameHost& game) : _game(game) {
    game.dispatcher.on(_life, "pcClub", this, &PlayerPlates::take_club);
    game.now.created.connect(_life, [this](World& world) {
        // Whoever comes into sight is dressed first.
        world.looks.remodelled.connect(_life, [this](Actor& actor) { plate(actor); });
        // What is known of him may have changed since.
        world.events.watch(_life, "pc", [this, &world](const Value& m) {
            if (Actor* actor = world.actors.pcs.find(integer(m, "gaea"))) {
                plate(*actor);
            }
        });
    });
    game.part<ClubMarks>().changed.connect(_life, [this](uint32_t club) { show_again(club); });
    game.part<Club>().changed.connect(_life, [this] { plate_own(); });
    game.own_character.changed.connect(_life, [this](OwnCharacter::What what) {
        if (what == OwnCharacter::What::PLATE) {
            plate_own();
        }
    });
}

void PlayerPlates::plate_own() {
    if (World* world = _game.now.world.get(); world && world->actors.player) {
        plate(*world->actors.player);
    }
}

struct PlayerPlates::Membership {
    uint32_t club;
    int64_t version;
    std::string_view nick;
};

PlayerPlates::Membership PlayerPlates::membership_of(const Actor& actor) const {
    if (!actor.own) {
        return {Club::real_id(integer(actor.info, "club")), integer(actor.info, "markVer"), text(actor.info, "nick")};
    }
    const Club& own = _game.part<Club>();
    auto me = own.members.find(own.me());
    std::string_view nick = text(own.club, "nick");
    return {own.id(), integer(own.club, "markVer"), me == own.members.end() ? nick : text(me->second, "nick", nick)};
}

void PlayerPlates::plate(Actor& actor) {
    if (actor.kind != Actor::PC) {
        return;
    }
    Membership membership = membership_of(actor);
    std::string_view title = text(actor.own ? _game.own_character.me : actor.info, "title");
    if (membership.club == 0 && title.empty() && !actor.find_attached<PlateMarks>()) {
        return;
    }
    auto& marks = actor.attached<PlateMarks>();
    marks.title = title;
    marks.club_mark = _game.part<ClubMarks>().mark_tex(membership.club, membership.version);
    marks.club_nick = membership.club != 0 ? membership.nick : "";
}

void PlayerPlates::show_again(uint32_t club) {
    World* world = _game.now.world.get();
    if (!world) {
        return;
    }
    for (Actor* other : world->actors.pcs.all()) {
        if (membership_of(*other).club == club) {
            plate(*other);
        }
    }
    plate_own();
}

void PlayerPlates::take_club(const Value& m) {
    World* world = _game.now.world.get();
    Actor* actor = world ? world->actors.pcs.find(integer(m, "gaea")) : nullptr;
    if (!actor) {
        return;
    }
    for (std::string_view key : {"club", "markVer", "nick"}) {
        if (!at(m, key).is_null()) {
            set(actor->info, key, keep(at(m, key)));
        }
    }
    plate(*actor);
}

}  // namespace velkor
