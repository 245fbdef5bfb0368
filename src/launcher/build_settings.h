// What the build decides for launcher and game alike, and what the environment may change for one run.
//
//     VK_HOME       where the user's files are
//     VK_PLAY       behave like the store's build
//     VK_NOCODE     use no code pack
//     VK_PRACTICE   accept code packs that are signed with the practice key, if the build has no key of its own
#pragma once

#include "launcher/boot.h"

#include <string>

namespace velkor {

// The folder for the user's settings and downloads.
std::string home_folder();
// The build for the store (STORE_BUILD), or a run that behaves like it.
bool is_play();
// The public key (PEM) against which this build checks downloaded code.
std::string_view code_key();
BootRules rules_of_this_build();

}  // namespace velkor
