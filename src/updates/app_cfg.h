// The app's own notes, `app.cfg`: what the sign-in page and the session remember from one run to the next. Passwords
// and tokens never get there.
//
//     int64_t channel = app_cfg().integer("login", "vkch", -1);
//     set_app_cfg("login", "vkch", 3);
//
//     [login]
//     user=somchai       the account name, when it shall be remembered
//     save=true
//     vkch=3             the last channel
//     last_char=1024     the last character
//     music=false        the music of the lobby
#pragma once

#include "engine/files/ini_file.h"

#include <string_view>

namespace velkor {

using namespace engine;

// As it is on disk at this moment.
IniFile app_cfg();

// One key; the others stay as they are. When the file can't be written, the change is lost with a line in the log.
template <class T>
void set_app_cfg(std::string_view section, std::string_view key, const T& value) {
    IniFile file = app_cfg();
    file.set(section, key, value);
    file.save();
}

}  // namespace velkor
