/*
 * Keeps the latest "me" message as the character's record, and raises `arrived` once it is stored.
 */
#include "app_core/own_character.h"

namespace velkor {

OwnCharacter::OwnCharacter(Dispatcher& dispatcher) {
    dispatcher.on(_life, "me", [this](const Value& m) {
        me = keep(m).as_object();
        arrived();
    });
}

int64_t OwnCharacter::cha() const { return integer(me, "cha", integer(me, "id", -1)); }

}  // namespace velkor
