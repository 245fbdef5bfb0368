// The files that all this becomes.
#pragma once

#include "assets/people/body.h"

#include <filesystem>

namespace assets {

using Folder = std::filesystem::path;  // of all that is made; see tools/assets/README.md

// Where a part of this name glows when its owner made it better.
inline Folder glow_file(const Folder& folder, const std::string& name) {
    return folder / "data/fx/efftex" / ("lvm_" + name + ".webp");
}

// Skeleton, and a head for those whose face is missing.
void make_host(const Folder& folder, const Body& body);
void make_faces(const Folder& folder, const Body& body);
void make_hairs(const Folder& folder, const Body& body);
void make_bare(const Folder& folder, const Body& body);
void make_school(const Folder& folder, const Body& body);
void make_guard(const Folder& folder, const Body& body);
void make_trail(const Folder& folder, const Body& body);
void make_mystic(const Folder& folder, const Body& body);
void make_shade(const Folder& folder, const Body& body);
void make_festival(const Folder& folder, const Body& body);

// Somebody in one piece, for whoever can't wait for parts.
void make_placeholder(const Folder& folder, const Body& body);

}  // namespace assets
