// An animation: how bones and nodes move over time.
//
//     auto nod = std::make_shared<Clip>();
//     nod->name = "nod";
//     nod->length = 1;
//     nod->loops = true;
//     nod->tracks.push_back({.path = "Skeleton:head", .turns = keys<Quat>({0, 0.5f, 1}, {up, down, up})});
//
//     auto mine = std::make_shared<Clip>(*nod);                 // a copy of its own
//     mine->tracks[0].path = "Skeleton:a1_head";
//
// A player takes the tracks as they are when it starts the clip; `loops` counts at once.
#pragma once

#include "engine/base/math.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Values at their times, in seconds, in order; in between they are mixed. They never change, so that copies of clips
// share them, and so do the times of tracks that were recorded together.
template <class T>
struct Keys {
    std::shared_ptr<const std::vector<float>> times;
    std::shared_ptr<const std::vector<T>> values;  // as many

    explicit operator bool() const { return times && !times->empty(); }
};

template <class T>
Keys<T> keys(std::vector<float> times, std::vector<T> values) {
    return {std::make_shared<std::vector<float>>(std::move(times)),
            std::make_shared<std::vector<T>>(std::move(values))};
}

struct Track {
    // "Skeleton:head" is a bone, "doors/left" a node; nodes are named from the player's root on. Names of bones may
    // hold any letters, those of nodes no ":".
    std::string path;
    // What has no keys stays as it is at rest.
    Keys<Vec3> positions;
    Keys<Quat> turns;
    Keys<Vec3> sizes;

    // The part after the first ":", or the last part of the path.
    std::string_view target() const;
};

struct Clip {
    std::string name;
    double length = 0;
    bool loops = false;
    std::vector<Track> tracks;
};
using ClipPtr = std::shared_ptr<Clip>;

// Clips under the names by which they are played, which may differ from their own. Any number of players share a
// library; what is added later can be played by all of them at once.
class ClipLibrary {
public:
    struct Entry {
        std::string name;
        ClipPtr clip;
    };

    // In the order in which they were added.
    const std::vector<Entry>& entries() const { return _entries; }
    bool empty() const { return _entries.empty(); }
    ClipPtr find(std::string_view name) const;
    // A clip of the same name gives its place to the new one.
    void add(std::string_view name, ClipPtr clip);
    void remove(std::string_view name);

private:
    std::vector<Entry> _entries;
};
using ClipLibraryPtr = std::shared_ptr<ClipLibrary>;

}  // namespace engine
