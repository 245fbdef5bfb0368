// What the build for the app store may not show: offers to pay, and links to them.
//
//     if (is_play() && pay_text(notice.title)) continue;
//     open_url(web_address("/guide"));                   // does nothing when the store forbids the link
#pragma once

#include "launcher/build_settings.h"

#include <string>
#include <string_view>

namespace velkor {

// The text speaks of paying, in whatever case and within whatever word.
bool pay_text(std::string_view text);
// False when this build must not open the link.
bool link_ok(std::string_view url);
// In the browser or the store.
void open_url(const std::string& url);

}  // namespace velkor
