// Characters: everything that is kept of one, under the names by which the client knows it from "me". Later pieces of
// the game add keys of their own.
//
//     Record character = new_character(7, {{"name", "ลมหนาว"}, {"cls", 1}, {"school", 0}});
//     player.say(me(character));
#pragma once

#include "engine/base/value.h"

#include <cstdint>
#include <string_view>

namespace gateway {

using namespace engine;

// The wishes are those of the command "create", with the number of the class and not its bit; a level may be among
// them.
Record new_character(int64_t id, const Record& wishes);
// One piece of everything that does something, for trying it out, and clothes of high grades.
void give_every_card(Record& character);
// What a character out of a file lacks, because it was written by hand or is older than this program, is added.
Record completed(Record character);

// A part of one that may not be there yet.
List& list_in(Record& character, std::string_view key);
Record& record_in(Record& character, std::string_view key);

// Has one more line in the bag for a while.
bool has_premium(const Record& character);

// Why a name can't be had: a code that the client knows, or 0.
int name_problem(std::string_view name);

// By which others know a character in the world. Never the id of a monster.
int64_t gaea_of(const Record& character);

// ---- messages
// For the list from which players choose.
Record list_entry(const Record& character);
// The character as its player knows it in the game.
Record me(const Record& character);

}  // namespace gateway
