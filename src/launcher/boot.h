// The start-up rules for downloaded code: which pack, if any, this start uses. A code pack brings files that take the
// place of packaged ones and, for the systems that it names, the game library itself, so only a signed one counts, and
// one that doesn't get as far as the sign-in page is dropped after two starts.
//
// The launcher decides, and the game goes on with what was decided:
//
//     Boot boot(rules_of_this_build());          boot().continue_from(*info);
//     boot.start();                              boot().mark_good();              // the sign-in page was seen
//
// `code/state.json` in the user's folder, a record:
//     pending   the entry of a pack that lies in `code/`, verified; the next start takes it
//     active    the entry of the pack in use
//     tries     its starts since it last reached the sign-in page
//     bad       SHA-256 of packs never to use again
//     refused   downloads that weren't what they were offered as
//     cleared   why there is no pack any more
// An entry is the manifest's, as it came: cv, apk_min, apk_max, play, file, size, sha256, sig.
#pragma once

#include "engine/base/value.h"
#include "engine/files/file_lock.h"
#include "launcher/memory_file.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

struct LaunchInfo;

namespace velkor {

using namespace engine;

// The version of this app, which manifests and code packs are compared with.
constexpr int64_t APK_CODE = 40;
// The version of the code that is built in; a pack must have a higher one.
constexpr int64_t BUILTIN_CV = 2000;

struct BootRules {
    // PEM; without one no pack is accepted.
    std::string key;
    // The store's build takes no pack that holds a library.
    bool store = false;
    // Every start goes as if there had never been a pack.
    bool off = false;
};

class Boot {
public:
    explicit Boot(BootRules rules) : _rules(std::move(rules)) {}

    // ---- what came of this start
    int64_t code_cv = BUILTIN_CV;
    // "builtin", "pack", "reverted", or "rejected:" and the reason, also for a pack that came in this run.
    std::string status = "builtin";
    // File name of the pack in use; empty without one.
    std::string mounted;

    // ---- for the launcher
    // Chooses the pack and counts the start. The count is on the disk before anything of the pack is used. While
    // another client of the same player runs it, that one's start speaks for it.
    void start();
    // The pack chosen by `start` is of no use after all. Its start stays counted.
    void reject(std::string_view reason);
    // Where the pack in use lies, as it was verified: in memory, as long as this object lives. Empty without one.
    std::string pack_path() const;

    // ---- for the game
    // Takes over what the launcher decided, and mounts the pack. Before anything that a pack may replace is read.
    void continue_from(const LaunchInfo& info);
    // The running pack got as far as the sign-in page. Only the first call counts.
    void mark_good();
    // While the player is asked something, waits for a download or has no network, the end of the program says nothing
    // about the pack, and this start isn't counted.
    void set_counted(bool counted);

    // ---- for the updates
    Record state() const;
    bool save_state(const Record& state) const;
    // Why the pack of an entry, which lies in `code/`, can't be used; or nothing.
    std::string check(const Value& entry) const;
    // A new pack isn't kept for the next start. The one in use stays.
    void refuse_download(const Value& entry, std::string_view reason);
    // Is there no point in downloading it? It never reached the sign-in page, or was refused before.
    bool is_bad(const Value& entry) const;
    // Packs with a higher `cv` than this aren't started any more. The one in use stays until the program ends.
    void clear(std::string_view why, int64_t above = -1);

private:
    std::string offer(const Value& entry) const;
    std::string check(const Value& entry, MemoryFile& copy) const;
    // What is wrong with the file itself, of which it makes a copy.
    std::string check_file(const Value& entry, MemoryFile& copy) const;
    std::string check_contents(const Value& entry, const MemoryFile& copy) const;

    BootRules _rules;
    std::optional<MemoryFile> _pack;
    std::unique_ptr<FileLock> _speaks;
    bool _marked = false, _counted = true;
};

// The game's own.
Boot& boot();

}  // namespace velkor
