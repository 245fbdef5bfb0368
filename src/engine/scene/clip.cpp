#include "engine/scene/clip.h"

#include <algorithm>

namespace engine {

std::string_view Track::target() const {
    size_t bone = path.find(':');
    size_t part = bone != std::string::npos ? bone : path.rfind('/');
    return part == std::string::npos ? std::string_view(path) : std::string_view(path).substr(part + 1);
}

ClipPtr ClipLibrary::find(std::string_view name) const {
    for (const Entry& entry : _entries) {
        if (entry.name == name) {
            return entry.clip;
        }
    }
    return nullptr;
}

void ClipLibrary::add(std::string_view name, ClipPtr clip) {
    for (Entry& entry : _entries) {
        if (entry.name == name) {
            entry.clip = std::move(clip);
            return;
        }
    }
    _entries.push_back({std::string(name), std::move(clip)});
}

void ClipLibrary::remove(std::string_view name) {
    std::erase_if(_entries, [name](const Entry& entry) { return entry.name == name; });
}

}  // namespace engine
