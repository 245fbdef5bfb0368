// What the player typed, in the form in which the server's feeds want it: each letter one byte of the old Thai code
// page, written as two digits. At most 64 letters; what isn't in that page becomes a question mark.
//
//     net().send({{"c", "feed"}, {"t", command}, {"v", thai_hex("กab")}});           // "a16162"
#pragma once

#include <string>
#include <string_view>

namespace velkor {

std::string thai_hex(std::string_view text);

}  // namespace velkor
