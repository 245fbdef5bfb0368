// The resource tree: everything that the program reads and never writes. The packaged files and all mounted packs are
// one tree of case-sensitive paths with "/" between their parts.
//
//     std::optional<std::string> text = resources().read_text("data/maps.json");
//     if (resources().exists("music/town.ogg")) ...
//     resources().mount(user_files().path("packs/maps.pck"), Mount::KEEP);     // counts at once
//
// Mounting and naming the packaged files belong to the main thread. Reading is free for all threads, also meanwhile.
#pragma once

#include "engine/files/pack.h"
#include "engine/files/packaged.h"

#include <atomic>
#include <memory>
#include <optional>
#include <shared_mutex>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace engine {

// What happens to files that are in the tree already: the pack's take their place, or only fill the gaps.
enum class Mount { REPLACE, KEEP };

class Resources {
public:
    Resources() = default;
    Resources(const Resources&) = delete;
    Resources& operator=(const Resources&) = delete;

    // At the start of the program, before anything is read. Later ones lie over earlier ones.
    void add_packaged(std::unique_ptr<const PackagedFiles> files);
    // For good. The pack's file may be deleted or replaced afterwards.
    bool mount(const std::string& pack_file, Mount how);
    // How many packs were mounted: who remembers that a file was missing looks again when this changed.
    int mounts() const { return _mounts; }

    bool exists(std::string_view path) const;
    // None when there is no such file, or a damaged one. In a pack that one is as good as missing from then on: the
    // next pack that has it fills the gap.
    std::optional<std::string> read_bytes(std::string_view path) const;
    // Without the mark that some editors put before UTF-8.
    std::optional<std::string> read_text(std::string_view path) const;

    // What lies directly in a folder, sorted; names of folders end with "/". An empty name is the whole tree.
    // Both look at every file of every pack: fine for tools and start-up, not for every frame.
    std::vector<std::string> list(std::string_view folder) const;
    // The paths of all files in a folder and in the folders within it, sorted.
    std::vector<std::string> walk(std::string_view folder) const;

private:
    struct Mounted {
        const Pack* pack = nullptr;
        const Pack::Entry* entry = nullptr;
        bool over_packaged = false;
    };

    Mounted find(std::string_view path) const;
    void forget(std::string_view path, const Pack::Entry* damaged) const;
    const PackagedFiles* find_packaged(std::string_view path) const;

    std::vector<std::unique_ptr<const PackagedFiles>> _packaged;
    std::vector<std::unique_ptr<const Pack>> _packs;
    // The keys lie in the packs, which stay for good.
    mutable std::unordered_map<std::string_view, Mounted> _mounted;
    mutable std::shared_mutex _mounted_mutex;
    std::atomic<int> _mounts = 0;
};

// The program's own tree. Tests make others.
Resources& resources();

}  // namespace engine
