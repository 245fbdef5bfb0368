// Where the files come from that the program was delivered with: folders while it is developed, on phones the app's
// own package. All functions are called from any thread, with paths that stay inside the tree.
#pragma once

#include "engine/files/folder.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class PackagedFiles {
public:
    virtual ~PackagedFiles() = default;

    virtual bool exists(std::string_view path) const = 0;
    virtual std::optional<std::string> read(std::string_view path) const = 0;
    // What lies directly in a folder, in any order; names of folders end with "/". An empty name is the whole tree.
    virtual std::vector<std::string> list(std::string_view folder) const = 0;
};

class PackagedFolder final : public PackagedFiles {
public:
    explicit PackagedFolder(std::string root) : _folder(std::move(root)) {}

    bool exists(std::string_view path) const override { return !path.empty() && _folder.exists(path); }
    std::optional<std::string> read(std::string_view path) const override { return _folder.read(path); }
    std::vector<std::string> list(std::string_view folder) const override { return _folder.list(folder); }

private:
    Folder _folder;
};

}  // namespace engine
