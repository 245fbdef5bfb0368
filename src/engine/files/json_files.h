// JSON files in a folder of the user's: settings, and state that must survive a crash.
//
//     Value settings = read_json_file(files, "settings.json");       // null when missing or broken
//     int64_t volume = integer(settings, "volume", 60);              // and so every setting has its default
//     write_json_file(files, "settings.json", settings);
//
// State files keep their previous version beside them ("state.bak.json" for "state.json"), and it steps in when the
// file itself is missing or broken.
#pragma once

#include "engine/base/value.h"
#include "engine/files/folder.h"

#include <functional>
#include <string_view>

namespace engine {

// Broken means one line in the log. A file may also hold a list or a single value: the caller's readers decide.
Value read_json_file(const Folder& folder, std::string_view name);
bool write_json_file(const Folder& folder, std::string_view name, const Value& value,
                     JsonStyle style = JsonStyle::INDENTED);

// Empty when neither version is a record, or one that `fits`.
Record read_state(const Folder& folder, std::string_view name,
                  const std::function<bool(const Record&)>& fits = nullptr);
// Returns when the disk has it. When it fails, the last good state is what will be read.
bool write_state(const Folder& folder, std::string_view name, const Record& state);

}  // namespace engine
