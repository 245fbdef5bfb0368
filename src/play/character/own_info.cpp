/*
 * Asks the server about the own character and keeps the last answer. One question at a time is
 * open: ask() does nothing until take() has its answer or PATIENCE has run out. A change of the
 * sheet in between marks the coming answer as old.
 */
#include "play/character/own_info.h"

#include "core/own_character.h"
#include "engine/base/time.h"
#include "service/net.h"
#include "service/replies.h"

namespace velkor {

OwnInfo::OwnInfo(GameHost& game) : _game(game) {
    game.replies.x43.on(_life, "referInfo", this, &OwnInfo::take);
    game.own_character.changed.connect(
        _life, [this](OwnCharacter::What what) { _is_old = _is_old || what == OwnCharacter::What::SHEET; });
    game.own_character.replaced.connect(_life, [this] {
        _info = nullptr;
        // Lets the new character ask at once, and makes take() refuse answers until then.
        _asked = -1e9;
    });
}

void OwnInfo::ask() {
    const Record& me = _game.own_character.me;
    if (now() - _asked > PATIENCE && !text(me, "name").empty()) {
        _asked = now();
        _is_old = false;
        net().send({{"c", "x43"}, {"op", "refer"}, {"name", text(me, "name")}, {"gaea", integer(me, "gaea")}});
    }
}

// The same is told about others, to whom somebody looks.
void OwnInfo::take(const Value& m) {
    if (text(m, "name") == _game.own_character.name() && now() - _asked <= PATIENCE) {
        _info = keep(m);
        _asked = -1e9;
        changed();
        // The answer is shown although it is outdated, and a new question follows; _asked was
        // reset above, or ask() would refuse.
        if (_is_old) {
            ask();
        }
    }
}

}  // namespace velkor
