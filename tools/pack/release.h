// Makes the packs of a release, and the manifest by which the app finds them. A plan says what goes where:
//
//     {"base": "https://velkor.example/files/app/", "content": 31,
//      "packs": [{"id": "music", "need": false, "files": {"data/bgm": "build/release/assets/data/bgm"}}],
//      "lazy": [{"id": "map_forest", "files": {"data/maps/forest": "build/release/assets/data/maps/forest"}}],
//      "code": {"cv": 2001, "files": {"data": "data", "lib/linux-x86_64/libgame.so": "build/release/libgame.so"}}}
//
// `files` names what the pack holds and where that is taken from, a file or a whole folder, seen from the plan's own
// folder. In the manifest `file`, `size`, `sha256` and, for code, `sig` take its place; all else stays as it is. Code
// packs also hold what the manifest says of them, so that the signature covers it (launcher/code_facts.h).
#pragma once

#include "engine/base/value.h"
#include "engine/crypto/signature.h"
#include "engine/files/folder.h"

#include <string>

namespace pack {

using namespace engine;

// Writes the packs and then `manifest.json`. Packs are named after what is in them, so those of an older release stay
// good until nobody asks for them any more. False, with a line in the log, as soon as anything is missing.
bool make_release(const Record& plan, const std::string& plan_folder, const Folder& to, const PrivateKey& key);

// Adds to an entry what the app checks a file by: size, sha256 and, with a usable key, sig.
bool describe_file(Record& entry, const Folder& folder, std::string_view file, const PrivateKey& key);

}  // namespace pack
