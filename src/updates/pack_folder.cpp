#include "updates/pack_folder.h"

#include "engine/files/json_files.h"
#include "engine/files/pack.h"
#include "launcher/pack_name.h"

#include <algorithm>
#include <map>
#include <set>

namespace velkor {
namespace {

constexpr std::string_view STATE = "state.json";

// The file that the record names for a pack; empty for one that it may not name.
std::string_view file_of(const Value& entry) {
    std::string_view file = text(entry, "file");
    return is_pack_name(file) ? file : std::string_view();
}

// What lies beside a pack while it comes belongs to it.
std::string_view pack_of(std::string_view file) {
    for (std::string_view beside : {".part", ".chunk", ".lock"}) {
        file.remove_suffix(file.ends_with(beside) ? beside.size() : 0);
    }
    return file;
}

// Two ids may name one file.
void remove_unless_named(const Folder& files, const std::string& file, const Record& packs) {
    bool named = std::ranges::any_of(packs, [&](const auto& pack) { return file_of(pack.value()) == file; });
    if (!file.empty() && !named) {
        files.remove(file);
    }
}

// Pictures that can't be read are only missing; without its tables the game doesn't begin.
bool is_usable(const std::string& path) {
    std::unique_ptr<const Pack> pack = Pack::open(path);
    return pack && std::ranges::all_of(pack->entries(), [&](const Pack::Entry& entry) {
               return !entry.path.ends_with(".json") || pack->read(entry);
           });
}

template <class Take>
void each_entry(const Value& manifest, Take take) {
    for (std::string_view kind : {"packs", "lazy"}) {
        for (const Value& entry : list(manifest, kind)) {
            take(entry);
        }
    }
}

}  // namespace

PackFolder::PackFolder() : _files(user_files().path("packs"), Folder::Rights::OWNER) { _files.make_folder(""); }

std::string PackFolder::file(std::string_view id) const {
    return std::string(file_of(at(record(state(), "packs"), id)));
}

bool PackFolder::has(std::string_view id) const {
    std::string known = file(id);
    return !known.empty() && _files.exists(known);
}

bool PackFolder::is_current(const Value& entry) const {
    Record known = state();
    const Value& pack = at(record(known, "packs"), text(entry, "id"));
    return text(pack, "sha256") == text(entry, "sha256") && _files.size(file_of(pack)) == integer(entry, "size", -1);
}

bool PackFolder::empty() const { return record(state(), "packs").empty(); }

std::vector<std::string> PackFolder::all() const {
    std::map<std::string, std::string> by_id;
    Record known = state();
    for (const auto& [id, pack] : record(known, "packs")) {
        if (std::string file(file_of(pack)); !file.empty() && _files.exists(file)) {
            by_id[id] = _files.path(file);
        }
    }
    std::vector<std::string> paths;
    paths.reserve(by_id.size());
    for (const auto& [id, path] : by_id) {
        paths.push_back(path);
    }
    return paths;
}

void PackFolder::drop_damaged() const {
    Record known = state();
    for (const auto& [id, pack] : record(known, "packs")) {
        if (std::string_view file = file_of(pack); _files.exists(file) && !is_usable(_files.path(file))) {
            drop(id);
        }
    }
}

bool PackFolder::keep(const Value& entry) const {
    Record known = state();
    Record packs = record(known, "packs");
    std::string_view id = text(entry, "id");
    std::string before(file_of(at(packs, id)));
    set(packs, id, {{"file", text(entry, "file")}, {"sha256", text(entry, "sha256")}});
    set(known, "packs", packs);
    if (!save(known)) {
        return false;
    }
    remove_unless_named(_files, before, packs);
    return true;
}

void PackFolder::drop(std::string_view id) const {
    Record known = state();
    Record packs = record(known, "packs");
    std::string file(file_of(at(packs, id)));
    remove(packs, id);
    set(known, "packs", packs);
    if (save(known)) {
        remove_unless_named(_files, file, packs);
    }
}

int64_t PackFolder::content() const { return integer(state(), "content"); }

void PackFolder::set_content(int64_t content) const {
    Record known = state();
    set(known, "content", content);
    save(known);
}

void PackFolder::adopt(const Value& manifest) const {
    each_entry(manifest, [this](const Value& entry) {
        std::string file(file_of(entry));
        if (!file.empty() && !is_current(entry) && _files.size(file) == integer(entry, "size", -1)) {
            keep(entry);
        }
    });
}

void PackFolder::sweep(const Value& manifest) const {
    std::set<std::string, std::less<>> kept, current;
    Record known = state();
    for (const auto& [id, pack] : record(known, "packs")) {
        kept.emplace(file_of(pack));
    }
    each_entry(manifest, [&](const Value& entry) { current.emplace(file_of(entry)); });
    for (const std::string& file : _files.list()) {
        std::string_view pack = pack_of(file);
        bool resumable = file != pack && current.contains(pack);
        if (!kept.contains(file) && !resumable && (file != pack || pack.ends_with(".pck"))) {
            _files.remove(file);
        }
    }
}

Record PackFolder::state() const {
    Record known = read_state(_files, STATE, [](const Record& state) { return at(state, "packs").is_object(); });
    if (!at(known, "packs").is_object()) {
        set(known, "packs", Record());
    }
    return known;
}

bool PackFolder::save(const Record& state) const { return write_state(_files, STATE, state); }

}  // namespace velkor
