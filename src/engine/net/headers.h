// The headers of requests and answers.
#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

// {{"Origin", "app://here"}, {"User-Agent", "Client/1.0"}}
using Headers = std::vector<std::pair<std::string, std::string>>;

// False when a name or value could smuggle something else into the request.
bool valid_headers(const Headers& headers);

// The value of the first header of that name, without regard to case, out of lines like "Etag: abc"; empty when
// there is none.
std::string_view header_value(const std::vector<std::string>& lines, std::string_view name);

}  // namespace engine
