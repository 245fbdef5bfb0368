#include "engine/files/folder.h"

#include "engine/base/log.h"
#include "engine/files/descriptor.h"
#include "engine/files/new_file.h"

#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <cstring>
#include <filesystem>

namespace engine {
namespace {

int mode_of(Folder::Rights rights) {
    return rights == Folder::Rights::OWNER ? NewFile::FOR_OWNER : NewFile::FOR_EVERYONE;
}

bool complain(std::string_view what, std::string_view name) {
    log_warn("can't " + std::string(what) + " " + std::string(name) + ": " + std::strerror(errno));
    return false;
}

Folder& the_user_folder() {
    static Folder folder;
    return folder;
}

}  // namespace

bool stays_inside(std::string_view path) {
    if (path.find_first_of(std::string_view("\\\0", 2)) != path.npos) {
        return false;
    }
    while (true) {
        size_t end = std::min(path.find('/'), path.size());
        std::string_view part = path.substr(0, end);
        if (part.empty() || part == "." || part == "..") {
            return false;
        }
        if (end == path.size()) {
            return true;
        }
        path.remove_prefix(end + 1);
    }
}

Folder::Folder(std::string root, Rights rights) : _root(std::move(root)), _rights(rights) {}

std::string Folder::path(std::string_view name) const {
    if (_root.empty() || (!name.empty() && !stays_inside(name))) {
        return {};
    }
    return name.empty() ? _root : _root + "/" + std::string(name);
}

std::string Folder::path_to_change(std::string_view name) const {
    std::string where = name.empty() ? std::string() : path(name);
    if (where.empty()) {
        log_warn("not a name for a file: " + std::string(name));
    }
    return where;
}

bool Folder::exists(std::string_view name) const { return size(name) >= 0; }

int64_t Folder::size(std::string_view name) const {
    struct stat facts;
    bool found = stat(path(name).c_str(), &facts) == 0 && S_ISREG(facts.st_mode);
    return found ? int64_t(facts.st_size) : -1;
}

std::optional<std::string> Folder::read(std::string_view name) const {
    return Descriptor(path(name), O_RDONLY | O_NONBLOCK).read_whole();
}

bool Folder::read_blocks(std::string_view name, const std::function<void(std::string_view)>& take,
                         size_t block_size) const {
    Descriptor file(path(name), O_RDONLY | O_NONBLOCK);
    int64_t size = file.size();
    if (size < 0) {
        return false;
    }
    std::string block(block_size, '\0');
    for (int64_t done = 0; done < size;) {
        size_t got = file.read(block.data(), block.size(), uint64_t(done));
        if (got == 0) {
            return false;
        }
        take(std::string_view(block).substr(0, got));
        done += int64_t(got);
    }
    return true;
}

bool Folder::write(std::string_view name, std::string_view bytes) const {
    NewFile file(path_to_change(name), mode_of(_rights));
    return file.write(bytes) && file.commit();
}

bool Folder::append(std::string_view name, std::string_view bytes) const {
    std::string where = path_to_change(name);
    if (where.empty()) {
        return false;
    }
    std::error_code ignored;
    std::filesystem::create_directories(std::filesystem::path(where).parent_path(), ignored);
    Descriptor file(where, O_WRONLY | O_APPEND | O_CREAT | O_NONBLOCK, mode_of(_rights));
    int64_t before = file.size();
    if (before < 0) {
        return complain("append to", name);
    }
    if (file.write(bytes)) {
        return file.close() || complain("append to", name);
    }
    complain("append to", name);
    // All or nothing: half a record would spoil whatever is appended next.
    if (ftruncate(file.number(), before) != 0) {
        complain("shorten", name);
    }
    return false;
}

bool Folder::flush(std::string_view name) const {
    return Descriptor(path_to_change(name), O_WRONLY | O_NONBLOCK).flush() || complain("flush", name);
}

bool Folder::remove(std::string_view name) const {
    std::string where = path_to_change(name);
    return !where.empty() && unlink(where.c_str()) == 0;
}

bool Folder::rename(std::string_view from, std::string_view to) const {
    std::string old_path = path_to_change(from), new_path = path_to_change(to);
    if (old_path.empty() || new_path.empty()) {
        return false;
    }
    return std::rename(old_path.c_str(), new_path.c_str()) == 0 || complain("rename", from);
}

bool Folder::make_folder(std::string_view name) const {
    std::error_code failed;
    std::filesystem::path folder = path(name);
    std::filesystem::create_directories(folder, failed);
    return std::filesystem::is_directory(folder, failed);
}

std::vector<std::string> Folder::list(std::string_view name) const {
    std::vector<std::string> names;
    std::error_code failed;
    std::filesystem::directory_iterator here(path(name), failed), end;
    while (!failed && here != end) {
        std::error_code unknown;
        bool folder = here->is_directory(unknown);
        names.push_back(here->path().filename().string() + (folder ? "/" : ""));
        here.increment(failed);
    }
    std::sort(names.begin(), names.end());
    return names;
}

int64_t Folder::free_bytes() const {
    constexpr int64_t unknown = 1'000'000'000LL << 20;
    std::error_code failed;
    auto space = std::filesystem::space(_root, failed);
    return failed ? unknown : int64_t(std::min<uintmax_t>(space.available, unknown));
}

void set_user_folder(std::string root) { the_user_folder() = Folder(std::move(root), Folder::Rights::OWNER); }

const Folder& user_files() { return the_user_folder(); }

}  // namespace engine
