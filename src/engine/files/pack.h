// One pack: a zip file with the ending .pck, as the pack writer makes them. Its file stays open, so that a pack can be
// read after its file was deleted or replaced. Reading is safe from any thread.
//
// Packs come from outside. One with names that lead out of the tree, impossible sizes, or entries that overlap or lie
// outside the file isn't opened at all.
#pragma once

#include "engine/files/descriptor.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Pack {
public:
    struct Entry {
        std::string_view path;  // lives as long as the pack
        uint32_t at = 0;
        uint32_t packed = 0;
        uint32_t size = 0;
        uint32_t checksum = 0;
        bool deflated = false;
    };

    // None, and a line in the log, when it can't be used.
    static std::unique_ptr<const Pack> open(const std::string& path);

    const std::vector<Entry>& entries() const { return _entries; }
    // None, and a line in the log, when the entry is damaged.
    std::optional<std::string> read(const Entry& entry) const;

private:
    Pack() = default;
    // These say what is wrong, or nothing.
    std::string_view read_directory();
    std::string_view read_entries(size_t count, uint64_t directory_at);
    std::string_view add_entry(const char* header, std::string_view path, uint64_t directory_at);

    static uint64_t end_of(const Entry& entry);
    bool overlapping() const;
    bool unpack(const Entry& entry, uint64_t at, std::string& out) const;

    Descriptor _file;
    std::string _directory;
    std::vector<Entry> _entries;
};

}  // namespace engine
