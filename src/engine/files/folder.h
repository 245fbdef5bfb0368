// A folder on disk and everything that is done with the files in it: the user's own files, pictures of tests.
//
//     const Folder& files = user_files();
//     files.write("notes.txt", text);                                   // whole or not at all
//     std::optional<std::string> text = files.read("notes.txt");
//     resources().mount(files.path("packs/maps.pck"), Mount::KEEP);
//
// Names are relative to the folder, with "/" between their parts. A name that would lead out of it ("../x", "/x")
// names nothing: there is no such file, and writing it fails. Reading fails silently, writing with a line in the log.
// A Folder is only a name with rights: copy it freely, also to worker threads.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// A relative path that can't lead out: no empty, "." or ".." parts, no backslash, no NUL.
bool stays_inside(std::string_view path);

class Folder {
public:
    enum class Rights { EVERYONE, OWNER };

    Folder() = default;
    // With Rights::OWNER nobody else on the machine can read what is written here.
    explicit Folder(std::string root, Rights rights = Rights::EVERYONE);

    // The real path, for whoever needs one; empty when the name leads out of the folder.
    std::string path(std::string_view name) const;
    Rights rights() const { return _rights; }

    bool exists(std::string_view name) const;
    int64_t size(std::string_view name) const;  // -1 without such a file
    // None also for files over 256 MiB: those are read in blocks.
    std::optional<std::string> read(std::string_view name) const;
    // For files of any size. False when it can't be opened or read to its end.
    bool read_blocks(std::string_view name, const std::function<void(std::string_view)>& take,
                     size_t block_size = 1 << 20) const;

    // Missing folders are made. When the disk is full or a right is missing, an existing file stays as it was.
    bool write(std::string_view name, std::string_view bytes) const;
    bool append(std::string_view name, std::string_view bytes) const;
    // Waits until the disk has what was appended: before a rename after which a power cut must not cost it. Slow.
    bool flush(std::string_view name) const;
    bool remove(std::string_view name) const;
    // Replaces a file that has the new name already.
    bool rename(std::string_view from, std::string_view to) const;
    bool make_folder(std::string_view name) const;

    // What lies directly in a folder, sorted; names of folders end with "/".
    std::vector<std::string> list(std::string_view name = {}) const;
    // Of the volume that holds the folder; 1,000,000,000 MiB when unknown.
    int64_t free_bytes() const;

private:
    // For changes: complains about a name that isn't one of this folder.
    std::string path_to_change(std::string_view name) const;

    std::string _root;
    Rights _rights = Rights::EVERYONE;
};

// The folder for this user's settings and downloads, readable by the user alone. The program names it at its start,
// before any other thread runs.
void set_user_folder(std::string root);
const Folder& user_files();

}  // namespace engine
