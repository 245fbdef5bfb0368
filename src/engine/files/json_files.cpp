#include "engine/files/json_files.h"

#include "engine/base/log.h"
#include "engine/files/new_file.h"

namespace engine {
namespace {

// "packs/state.json" becomes "packs/state.bak.json".
std::string backup_name(std::string_view name) {
    size_t file = name.rfind('/') == name.npos ? 0 : name.rfind('/') + 1;
    size_t ending = name.rfind('.');
    if (ending == name.npos || ending < file) {
        ending = name.size();
    }
    return std::string(name.substr(0, ending)) + ".bak" + std::string(name.substr(ending));
}

}  // namespace

Value read_json_file(const Folder& folder, std::string_view name) {
    std::optional<std::string> text = folder.read(name);
    if (!text) {
        return nullptr;
    }
    std::optional<Value> value = parse_json(*text);
    if (!value) {
        log_warn("broken, so read as empty: " + std::string(name));
        return nullptr;
    }
    return std::move(*value);
}

bool write_json_file(const Folder& folder, std::string_view name, const Value& value, JsonStyle style) {
    return folder.write(name, write_json(value, style));
}

Record read_state(const Folder& folder, std::string_view name, const std::function<bool(const Record&)>& fits) {
    for (const std::string& version : {std::string(name), backup_name(name)}) {
        Value value = read_json_file(folder, version);
        if (value.is_object() && (!fits || fits(value.get_object()))) {
            return std::move(value.get_object());
        }
    }
    return {};
}

bool write_state(const Folder& folder, std::string_view name, const Record& state) {
    NewFile file(folder.path(name),
                 folder.rights() == Folder::Rights::OWNER ? NewFile::FOR_OWNER : NewFile::FOR_EVERYONE);
    if (!file.write(write_json(state, JsonStyle::INDENTED)) || !file.flush()) {
        return false;
    }
    // Whatever happens between these lines, one of the two is whole: a broken version never becomes the backup.
    if (!read_json_file(folder, name).is_null()) {
        folder.rename(name, backup_name(name));
    }
    return file.commit();
}

}  // namespace engine
