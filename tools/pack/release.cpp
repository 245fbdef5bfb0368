#include "pack/release.h"

#include "engine/base/bytes.h"
#include "engine/base/log.h"
#include "engine/crypto/digest.h"
#include "engine/files/json_files.h"
#include "engine/files/pack_writer.h"
#include "launcher/code_facts.h"
#include "launcher/pack_name.h"

#include <filesystem>

namespace pack {
namespace {

bool complain(const std::string& what) {
    log_warn(what);
    return false;
}

// A file, or all files of a folder.
bool add(PackWriter& pack, const std::string& path, const std::string& source) {
    if (!std::filesystem::is_directory(source)) {
        return pack.add_file(path, source);
    }
    Folder folder(source);
    for (const std::string& name : folder.list()) {
        std::string below = "/" + (name.ends_with('/') ? name.substr(0, name.size() - 1) : name);
        if (!add(pack, path + below, source + below)) {
            return false;
        }
    }
    return true;
}

class Release {
public:
    Release(std::string from, const Folder& to, const PrivateKey& key) : _from(std::move(from)), _to(to), _key(key) {}

    // Makes the pack of an entry, and the entry what the manifest needs.
    bool make(Record& entry, const std::string& id, const PrivateKey& key) const {
        std::string unnamed = id + ".new.pck";
        if (id.empty() || !velkor::is_pack_name(unnamed)) {
            return complain("not a name for a pack: \"" + id + "\"");
        }
        PackWriter pack(_to.path(unnamed));
        if (key) {
            pack.add(velkor::CODE_FACTS, write_json(velkor::code_facts(entry)));
        }
        for (const auto& [path, source] : record(entry, "files")) {
            if (!add(pack, std::string(path), _from + "/" + std::string(as_text(source)))) {
                return complain("no pack " + id + " without " + std::string(path));
            }
        }
        remove(entry, "files");
        if (!pack.finish() || !describe_file(entry, _to, unnamed, key)) {
            return complain("no pack " + id);
        }
        std::string file = id + "-" + std::string(text(entry, "sha256").substr(0, 12)) + ".pck";
        set(entry, "file", Value(std::string_view(file)));
        return _to.rename(unnamed, file);
    }

    bool make_data(Value& list) const {
        for (Value& entry : list.as_array()) {
            if (!entry.is_object()) {
                return complain("a pack needs an entry, not " + write_json(entry));
            }
            if (!make(entry.get_object(), std::string(text(entry, "id")), PrivateKey(""))) {
                return false;
            }
        }
        return true;
    }

    bool make_code(Value& entry) const {
        if (!_key || !entry.is_object()) {
            return complain("code needs an entry, and a key to sign it with");
        }
        return make(entry.get_object(), "code", _key);
    }

private:
    std::string _from;
    const Folder& _to;
    const PrivateKey& _key;
};

}  // namespace

bool make_release(const Record& plan, const std::string& plan_folder, const Folder& to, const PrivateKey& key) {
    Release release(plan_folder, to, key);
    Record manifest = plan;
    for (auto& [name, value] : manifest) {
        bool is_data = (name == "packs" || name == "lazy") && value.is_array();
        if ((is_data && !release.make_data(value)) || (name == "code" && !release.make_code(value))) {
            return false;
        }
    }
    return write_json_file(to, "manifest.json", manifest);
}

bool describe_file(Record& entry, const Folder& folder, std::string_view file, const PrivateKey& key) {
    Sha256 sum;
    if (!folder.read_blocks(file, [&](std::string_view block) { sum.add(block); })) {
        return false;
    }
    std::string digest = sum.digest();
    set(entry, "file", Value(file));
    set(entry, "size", folder.size(file));
    set(entry, "sha256", Value(std::string_view(to_hex(digest))));
    if (key) {
        set(entry, "sig", Value(std::string_view(to_base64(key.sign(digest)))));
    }
    return true;
}

}  // namespace pack
