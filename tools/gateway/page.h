// Plain pages for the browser.
//
//     call.answer(200, page("ลงทะเบียน", "<p>" + escaped(name) + "</p>"), HTML);
#pragma once

#include "engine/net/headers.h"

#include <string>
#include <string_view>

namespace gateway {

extern const engine::Headers HTML, JSON;

std::string escaped(std::string_view text);
std::string page(std::string_view title, std::string_view body);

}  // namespace gateway
