// What the service offers for download, and how an offered pack becomes part of the resource tree. The manifest is a
// record:
//
//     packs, lazy    the entries: id, file, size, sha256; those in `packs` with "need": false may come later
//     base           stands before each `file` to make its address
//
//     if (co_await store.get(entry, on_bytes) == Fetched::WHOLE) store.mount(entry);
#pragma once

#include "engine/base/value.h"
#include "engine/net/net.h"
#include "updates/fetch.h"
#include "updates/pack_folder.h"

#include <functional>
#include <set>
#include <string>
#include <string_view>

namespace velkor {

using namespace engine;

struct Manifest {
    Value value;  // null when none came, also when something else came in its place
    NetError error = NetError::NONE;
};
Task<Manifest> read_manifest();

class PackStore {
public:
    Value manifest;  // null until one was read
    const PackFolder folder;

    // Of the list "packs" or "lazy"; null when there is none of that id.
    const Value& entry(std::string_view kind, std::string_view id) const;

    // Bytes of it that haven't come yet.
    int64_t missing(const Value& entry) const { return to_fetch(entry).missing(); }

    // Downloads a pack and enters it into the record. One that turned out to be another isn't downloaded again.
    Task<Fetched> get(Value entry, std::function<void(int64_t)> on_bytes = nullptr);
    // From now on it is, for the service may have mended it.
    void forget_wrong_packs() { _wrong.clear(); }
    // Fills gaps only: what came with the app stays.
    bool mount(const Value& entry) const;
    void mount_all() const;

private:
    FileToFetch to_fetch(const Value& entry) const;

    std::set<std::string, std::less<>> _wrong;  // by SHA-256
};

}  // namespace velkor
