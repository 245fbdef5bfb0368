// The packs that were downloaded, and the record of which is which.
//
//     PackFolder packs;
//     if (!packs.is_current(entry)) ...                            // an entry of the manifest: id, file, size, sha256
//     packs.keep(entry);                                    // it has come, and takes the place of an older one
//     for (const std::string& file : packs.all()) resources().mount(file, Mount::KEEP);
//
//     packs/state.json    {"packs": {"map_12": {"file": "map_12_3.pck", "sha256": "..."}}, "content": 31}
//
// Every question reads the record from the disk: several downloads change it, each in its own time.
#pragma once

#include "engine/base/value.h"
#include "engine/files/folder.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace velkor {

using namespace engine;

class PackFolder {
public:
    PackFolder();
    const Folder& files() const { return _files; }

    // Is a pack of that id here, in any version?
    bool has(std::string_view id) const;
    // In exactly this one, and whole as far as one can see at once?
    bool is_current(const Value& entry) const;
    bool empty() const;
    // The name of its file; empty when it isn't known.
    std::string file(std::string_view id) const;
    // The paths of all that are here, by their ids.
    std::vector<std::string> all() const;
    // Away with those that can't be used, so that they come again.
    void drop_damaged() const;

    // False when it can't be written down: then the older one stays.
    bool keep(const Value& entry) const;
    // Takes the id and its file away.
    void drop(std::string_view id) const;

    // Which data the packs are, in all; 0 before the first complete update.
    int64_t content() const;
    void set_content(int64_t content) const;

    // Files that lie here without being in the record, for example because it was lost.
    void adopt(const Value& manifest) const;
    // Away with what neither the record nor the manifest knows.
    void sweep(const Value& manifest) const;

private:
    Record state() const;
    bool save(const Record& state) const;

    Folder _files;
};

}  // namespace velkor
