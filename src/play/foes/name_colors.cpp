// The colours of players' names: red for foes, green for the own party, one for each club at war, and for everybody
// else how good he has been.
#include "core/current_world.h"
#include "core/own_character.h"
#include "core/party.h"
#include "engine/base/timers.h"
#include "engine/net/dispatcher.h"
#include "models/plate_marks.h"
#include "play/foes/pk_rules.h"
#include "world/actors.h"
#include "world/targeting.h"
#include "world/world.h"

#include <iterator>

namespace velkor {
namespace {

constexpr int64_t GAME_MASTER = 11;
constexpr Color OF_PARTY = "#adff2f"_color, OF_GAME_MASTER = "#1e90ff"_color;

Color pk_color(int64_t goodness) {
    struct Step {
        int64_t least;
        Color color;
    };
    constexpr Step STEPS[] = {{0, "#ffffff"_color},
                              {-20, "#ffff00"_color},
                              {-80, "#ffb200"_color},
                              {-160, "#ff9900"_color},
                              {-300, "#ff6600"_color}};
    for (const Step& step : STEPS) {
        if (goodness >= step.least) {
            return step.color;
        }
    }
    return "#eb0000"_color;
}

Color color_of_enemy(size_t war) {
    constexpr Color COLORS[] = {"#ff8c00"_color, "#00ced1"_color, "#da70d6"_color, "#7fff00"_color,
                                "#ff69b4"_color, "#1e90ff"_color, "#ffd700"_color, "#adff2f"_color};
    return COLORS[war % std::size(COLORS)];
}

class NameColors {
public:
    explicit NameColors(GameHost& game) : _game(game), _rules(game.part<PkRules>()) {
        _rules.changed.connect(_life, [this] { recolor(); });
        game.party.changed.connect(_life, [this] { recolor(); });
        game.dispatcher.on(_life, "brightBrd", this, &NameColors::take_goodness);
        game.own_character.changed.connect(_life, [this](OwnCharacter::What what) {
            if (what == OwnCharacter::What::PLATE) {
                recolor();
            }
        });
        game.dispatcher.watch(_life, "pc", [this](const Value& m) { recolor_one(integer(m, "gaea", -1)); });
        _life.start(keep_fresh());
    }

private:
    void take_goodness(const Value& m) {
        int64_t gaea = integer(m, "gaea", -1), goodness = integer(m, "v");
        if (gaea == _game.own_character.gaea()) {
            _game.own_character.write({{"bright", goodness}});
        } else if (Actor* other = find(gaea)) {
            set(other->info, "bright", goodness);
            recolor_one(gaea);
        }
    }

    Actor* find(int64_t gaea) const {
        World* world = _game.now.world.get();
        return world ? world->actors.pcs.find(gaea) : nullptr;
    }

    // Parties, clubs, wars and maps change too.
    Task<> keep_fresh() {
        while (true) {
            co_await seconds(1);
            recolor();
        }
    }

    void recolor_one(int64_t gaea) {
        if (Actor* other = find(gaea)) {
            other->attached<PlateMarks>().color = pc_col(*other);
        }
    }

    void recolor() {
        World* world = _game.now.world.get();
        if (!world) {
            return;
        }
        for (Actor* other : world->actors.pcs.all()) {
            other->attached<PlateMarks>().color = pc_col(*other);
        }
        if (Actor* player = world->actors.player.get()) {
            player->attached<PlateMarks>().color = own_col();
        }
        // What glows at his feet is red for foes too.
        if (Actor* target = world->targeting.target.get(); target && target->kind == Actor::PC) {
            world->signals.target_changed(target);
        }
    }

    // Game masters see all names alike, but for those of each other.
    Color pc_col(const Actor& other) const {
        if (truth(other.info, "gm")) {
            return OF_GAME_MASTER;
        }
        if (_game.own_character.user_level() > GAME_MASTER) {
            return "#d3d3d3"_color;
        }
        if (_game.party.has(other.id)) {
            return OF_PARTY;
        }
        if (std::optional<size_t> war = _rules.cb_idx(other)) {
            return color_of_enemy(*war);
        }
        return _rules.name_foe(other) ? "#ff0000"_color : pk_color(integer(other.info, "bright"));
    }

    Color own_col() const {
        const Record& me = _game.own_character.me;
        return _game.party.joined()                    ? OF_PARTY
               : integer(me, "userLvl") >= GAME_MASTER ? OF_GAME_MASTER
                                                       : pk_color(integer(me, "bright"));
    }

    GameHost& _game;
    PkRules& _rules;
    Life _life;
};

const GamePart<NameColors> MADE;

}  // namespace
}  // namespace velkor
