#include "engine/files/resources.h"

#include <algorithm>
#include <mutex>
#include <set>

namespace engine {
namespace {

std::string_view without_slash(std::string_view folder) {
    return folder.ends_with('/') ? folder.substr(0, folder.size() - 1) : folder;
}

// The part of a path below a folder; empty when it lies elsewhere.
std::string_view below(std::string_view path, std::string_view folder) {
    if (folder.empty()) {
        return path;
    }
    bool inside = path.size() > folder.size() && path.starts_with(folder) && path[folder.size()] == '/';
    return inside ? path.substr(folder.size() + 1) : std::string_view();
}

void walk_packaged(const PackagedFiles& files, const std::string& folder, std::set<std::string>& paths) {
    for (const std::string& name : files.list(folder)) {
        std::string path = folder.empty() ? name : folder + "/" + name;
        if (name.ends_with('/')) {
            walk_packaged(files, path.substr(0, path.size() - 1), paths);
        } else {
            paths.insert(std::move(path));
        }
    }
}

}  // namespace

void Resources::add_packaged(std::unique_ptr<const PackagedFiles> files) { _packaged.push_back(std::move(files)); }

bool Resources::mount(const std::string& pack_file, Mount how) {
    std::unique_ptr<const Pack> pack = Pack::open(pack_file);
    if (!pack) {
        return false;
    }
    std::unique_lock lock(_mounted_mutex);
    _mounted.reserve(_mounted.size() + pack->entries().size());
    for (const Pack::Entry& entry : pack->entries()) {
        Mounted mounted{pack.get(), &entry, how == Mount::REPLACE};
        if (how == Mount::REPLACE) {
            _mounted.insert_or_assign(entry.path, mounted);
        } else {
            _mounted.try_emplace(entry.path, mounted);
        }
    }
    _packs.push_back(std::move(pack));
    ++_mounts;
    return true;
}

Resources::Mounted Resources::find(std::string_view path) const {
    std::shared_lock lock(_mounted_mutex);
    auto found = _mounted.find(path);
    return found == _mounted.end() ? Mounted() : found->second;
}

const PackagedFiles* Resources::find_packaged(std::string_view path) const {
    if (!stays_inside(path)) {
        return nullptr;
    }
    auto found = std::find_if(_packaged.rbegin(), _packaged.rend(), [&](auto& files) { return files->exists(path); });
    return found == _packaged.rend() ? nullptr : found->get();
}

bool Resources::exists(std::string_view path) const { return find(path).pack || find_packaged(path); }

std::optional<std::string> Resources::read_bytes(std::string_view path) const {
    Mounted mounted = find(path);
    if (!mounted.over_packaged) {
        if (const PackagedFiles* packaged = find_packaged(path)) {
            return packaged->read(path);
        }
    }
    std::optional<std::string> bytes = mounted.pack ? mounted.pack->read(*mounted.entry) : std::nullopt;
    if (mounted.pack && !bytes) {
        forget(path, mounted.entry);
    }
    return bytes;
}

void Resources::forget(std::string_view path, const Pack::Entry* damaged) const {
    std::unique_lock lock(_mounted_mutex);
    auto found = _mounted.find(path);
    if (found != _mounted.end() && found->second.entry == damaged) {
        _mounted.erase(found);
    }
}

std::optional<std::string> Resources::read_text(std::string_view path) const {
    constexpr std::string_view mark = "\xEF\xBB\xBF";
    std::optional<std::string> text = read_bytes(path);
    if (text && text->starts_with(mark)) {
        text->erase(0, mark.size());
    }
    return text;
}

std::vector<std::string> Resources::list(std::string_view folder) const {
    folder = without_slash(folder);
    std::set<std::string> names;
    if (folder.empty() || stays_inside(folder)) {
        for (auto& files : _packaged) {
            for (std::string& name : files->list(folder)) {
                names.insert(std::move(name));
            }
        }
    }
    std::shared_lock lock(_mounted_mutex);
    for (auto& [path, mounted] : _mounted) {
        std::string_view name = below(path, folder);
        if (!name.empty()) {
            names.emplace(name.substr(0, name.find('/') == name.npos ? name.npos : name.find('/') + 1));
        }
    }
    return {names.begin(), names.end()};
}

std::vector<std::string> Resources::walk(std::string_view folder) const {
    folder = without_slash(folder);
    std::set<std::string> paths;
    if (folder.empty() || stays_inside(folder)) {
        for (auto& files : _packaged) {
            walk_packaged(*files, std::string(folder), paths);
        }
    }
    std::shared_lock lock(_mounted_mutex);
    for (auto& [path, mounted] : _mounted) {
        if (!below(path, folder).empty()) {
            paths.emplace(path);
        }
    }
    return {paths.begin(), paths.end()};
}

Resources& resources() {
    // Never destroyed: workers may still read while the program ends.
    static Resources& tree = *new Resources;
    return tree;
}

}  // namespace engine
