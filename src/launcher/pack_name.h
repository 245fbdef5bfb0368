// The names that packs may have on this device. Manifests and state files come from outside, and each `file` in them
// goes through here before it becomes part of a path:
//
//     if (!is_pack_name(text(entry, "file"))) ...              // a failed download; no file is touched
#pragma once

#include <string_view>

namespace velkor {

// A plain name that ends in ".pck": no folders, no drives, nothing that a file system reads in a way of its own.
bool is_pack_name(std::string_view name);

}  // namespace velkor
