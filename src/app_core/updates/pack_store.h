// What the service offers for download, and how an offered pack becomes part of the resource tree. The manifest is a
// record:
//
//     packs, lazy    the entries: id, file, size, sha256; those in `packs` with "need": false may come later
//     base           stands before each `file` to make its address
//
//     if (store.has_room(entry)) result = co_await store.get(entry, on_bytes);
//     if (result == Fetched::WHOLE) store.mount(entry);
#pragma once

#include "app_core/updates/fetch.h"
#include "app_core/updates/pack_folder.h"
#include "engine/base/value.h"

#include <functional>
#include <string_view>

namespace velkor {

using namespace engine;

// Null when none came, also when something else came in its place.
Task<Value> read_manifest();

class PackStore {
public:
    Value manifest;  // null until one was read
    const PackFolder folder;

    // Of the list "packs" or "lazy"; null when there is none of that id.
    const Value& entry(std::string_view kind, std::string_view id) const;

    // Bytes of it that haven't come yet.
    int64_t missing(const Value& entry) const { return to_fetch(entry).missing(); }
    // For so many more bytes. Some space is left over for everything else on the device.
    bool has_room(int64_t missing) const;
    static constexpr int64_t HEADROOM = 64 << 20;

    // Downloads a pack and enters it into the record.
    Task<Fetched> get(Value entry, std::function<void(int64_t)> on_bytes = nullptr) const;
    // Fills gaps only: what came with the app stays.
    bool mount(const Value& entry) const;
    void mount_all() const;

private:
    FileToFetch to_fetch(const Value& entry) const;
};

}  // namespace velkor
