// What a player typed into a page that the server described: clients send it as the bytes of the old Thai code page,
// two digits each. What would end a field of such a page is a blank.
//
//     typed("a16162")            // "กab"
#pragma once

#include <string>
#include <string_view>

namespace gateway {

std::string typed(std::string_view hex);

}  // namespace gateway
