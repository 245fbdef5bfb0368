#include "models/character_look.h"

#include "engine/base/text.h"

#include <limits>

namespace velkor {
namespace {

Worn shown_pieces(const Record& character) {
    Worn worn = Worn::from(at(character, "puton"));
    Worn costumes = Worn::from(at(character, "look"));
    for (int i = 0; i < SLOT_COUNT; ++i) {
        if (Id costume = costumes[Slot(i)]; costume && worn[Slot(i)]) {
            worn[Slot(i)] = costume;
        }
    }
    return worn;
}

}  // namespace

Look Look::from(const Value& character) { return from(as_record(character)); }

Look Look::from(const Record& character) {
    Look look;
    look.cls = uint32_t(std::clamp<int64_t>(integer(character, "cls", 1), 0, std::numeric_limits<uint32_t>::max()));
    look.puton = shown_pieces(character);
    look.hair = int(integer(character, "hair"));
    look.face = int(integer(character, "face"));
    look.hc = int(integer(character, "hairColor"));
    for (const auto& [slot, grade] : record(character, "grade")) {
        if (Slot place = slot_of(whole_number(slot, -1)); place != Slot::NONE) {
            look.grade[size_t(place)] = int(as_integer(grade));
        }
    }
    return look;
}

}  // namespace velkor
