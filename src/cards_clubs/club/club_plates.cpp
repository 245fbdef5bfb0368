// Over the name of everybody who is in a club stand its mark and what the club calls him.
#include "app_core/current_world.h"
#include "app_core/own_character.h"
#include "cards_clubs/club/club_marks.h"
#include "engine/net/dispatcher.h"
#include "models/plate_marks.h"
#include "windows/club/club.h"
#include "world/world.h"

namespace velkor {
namespace {

// Server messages, remodelled actors, changed marks and changes in the own club all end in
// plate(), which reads the membership afresh through of(). Messages are therefore merged into the
// actor's record first, and the plate is drawn from there.
class ClubPlates {
public:
    explicit ClubPlates(GameHost& game) : _game(game) {
        game.dispatcher.on(_life, "pcClub", this, &ClubPlates::take_club);
        // Whoever comes into sight is dressed first.
        game.now.created.connect(_life, [this](World& world) {
            // Each world has its own looks, so this is connected again whenever one is created.
            world.looks.remodelled.connect(_life, [this](Actor& actor) { plate(actor); });
        });
        game.part<ClubMarks>().changed.connect(_life, [this](uint32_t club) { show_again(club); });
        game.part<Club>().changed.connect(_life, [this] {
            if (World* world = _game.now.world.get(); world && world->actors.player) {
                plate(*world->actors.player);
            }
        });
    }

private:
    // The nick is only a view: use it while the record it was read from is unchanged.
    struct Membership {
        uint32_t club;
        int64_t version;
        std::string_view nick;
    };

    Membership of(const Actor& actor) const {
        const Club& own = _game.part<Club>();
        // Others carry their club in their own record; for the own character the Club part is
        // asked instead.
        if (!actor.own) {
            return {Club::real_id(integer(actor.info, "club")), integer(actor.info, "markVer"),
                    text(actor.info, "nick")};
        }
        auto me = own.members.find(own.me());
        std::string_view nick = text(own.club, "nick");
        // The member's own nick goes first; the club's stands in when he isn't listed or has none.
        return {own.id(), integer(own.club, "markVer"),
                me == own.members.end() ? nick : text(me->second, "nick", nick)};
    }

    void plate(Actor& actor) {
        if (actor.kind != Actor::PC) {
            return;
        }
        Membership membership = of(actor);
        // Who never had marks gets none attached. Who has them goes on even with club 0, so that
        // leaving a club empties the nick.
        if (membership.club == 0 && !actor.find_attached<PlateMarks>()) {
            return;
        }
        auto& marks = actor.attached<PlateMarks>();
        marks.club_mark = _game.part<ClubMarks>().mark_tex(membership.club, membership.version);
        marks.club_nick = membership.club != 0 ? membership.nick : "";
    }

    void show_again(uint32_t club) {
        World* world = _game.now.world.get();
        if (!world) {
            return;
        }
        for (Actor* other : world->actors.pcs.all()) {
            if (of(*other).club == club) {
                plate(*other);
            }
        }
        // No comparison of clubs here, as plate() looks up the own club anyway.
        if (world->actors.player) {
            plate(*world->actors.player);
        }
    }

    void take_club(const Value& m) {
        World* world = _game.now.world.get();
        Actor* actor = world ? world->actors.pcs.find(integer(m, "gaea")) : nullptr;
        if (!actor) {
            return;
        }
        // Only fields that came are written: a message with just "markVer" leaves club and nick as
        // they were.
        for (std::string_view key : {"club", "markVer", "nick"}) {
            if (!at(m, key).is_null()) {
                set(actor->info, key, keep(at(m, key)));
            }
        }
        plate(*actor);
    }

    GameHost& _game;
    Life _life;
};

const GamePart<ClubPlates> MADE;

}  // namespace
}  // namespace velkor
