// Writes a pack. It appears under its name when it is whole, and replaces an older one only then.
//
//     PackWriter pack(files.path("live/live.pck"));
//     pack.add("data/items.json", text);
//     pack.add_file("data/shops.json", files.path("live/shops.json"));
//     if (!pack.finish()) ...                                  // also false when any step before it failed
//
// The same files in the same order give the same bytes.
#pragma once

#include "engine/files/new_file.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_set>

namespace engine {

class PackWriter {
public:
    // What is packed on a phone, within a frame, is better only stored.
    enum class Packing { DEFLATED, STORED };

    explicit PackWriter(const std::string& path, Packing packing = Packing::DEFLATED);

    // False when the pack can't be started, a path isn't one of the tree or was added before, a file can't be read,
    // the disk is full, or the pack grows over 65,535 files or 4 GB. After that nothing else succeeds.
    explicit operator bool() const { return bool(_file); }
    bool add(std::string_view path, std::string_view bytes);
    bool add_file(std::string_view path, const std::string& disk_file);
    bool finish();

private:
    bool fail(std::string_view what, std::string_view path);

    NewFile _file;
    Packing _packing;
    uint64_t _written = 0;
    std::string _directory;
    std::unordered_set<std::string> _paths;
};

}  // namespace engine
