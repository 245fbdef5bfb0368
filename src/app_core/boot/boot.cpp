/*
 * Decides whether a downloaded code pack runs in place of the built-in code, and keeps what it
 * knows in a state file. `start` makes a pending pack the active one, checks it, counts the try
 * and only then names it in `mounted`. `continue_from` mounts the pack it is given, and
 * `mark_good` sets the tries back to 0. A pack that uses up its tries goes on the bad list.
 */
#include "app_core/boot/boot.h"

#include "app_core/boot/build_settings.h"
#include "app_core/boot/game_library.h"
#include "app_core/boot/pack_name.h"
#include "engine/base/bytes.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/crypto/digest.h"
#include "engine/crypto/signature.h"
#include "engine/files/folder.h"
#include "engine/files/json_files.h"
#include "engine/files/resources.h"
#include "module/interface.h"

#include <algorithm>

namespace velkor {
namespace {

// Starts that a pack may make without getting as far as the sign-in page.
constexpr int64_t MAX_TRIES = 2;
constexpr std::string_view STATE_FILE = "code/state.json";

std::string file_of(const Value& entry) { return "code/" + std::string(text(entry, "file")); }

bool is_marked_bad(const Record& state, std::string_view digest) {
    const List& bad = list(state, "bad");
    return std::any_of(bad.begin(), bad.end(), [&](const Value& v) { return as_text(v) == digest; });
}

void mark_bad(Record& state, std::string_view digest) {
    List bad = list(state, "bad");
    bad.emplace_back(digest);
    set(state, "bad", std::move(bad));
}

// What was downloaded in the last run takes the place of what ran then.
void promote_pending(Record& state) {
    Value pending = at(state, "pending");
    if (!pending.is_object()) {
        return;
    }
    // One that can't be used here is downloaded again and again, until its tries have run out.
    if (text(pending, "sha256") != text(at(state, "active"), "sha256")) {
        set(state, "tries", 0);
    }
    set(state, "active", std::move(pending));
    remove(state, "pending");
}

}  // namespace

void Boot::start() {
    if (_rules.off) {
        return;
    }
    Record s = state();
    promote_pending(s);
    // A copy, so that `digest` stays valid when "active" is removed from `s`.
    Value active = at(s, "active");
    if (!active.is_object()) {
        return;
    }
    std::string_view digest = text(active, "sha256");
    int64_t tries = integer(s, "tries");
    // Each start counts a try before the pack runs. With a limit of 2, two starts without
    // `mark_good` leave 2 in the file, and the third start drops the pack.
    if (tries >= MAX_TRIES) {
        mark_bad(s, digest);
        remove(s, "active");
        set(s, "tries", 0);
        save_state(s);
        log_warn("the code pack never reached the sign-in page, so it is dropped");
        status = "reverted";
        return;
    }
    std::string reason = check(active);
    // The list goes by digest, so the same contents are refused again under any file name.
    if (reason.empty() && is_marked_bad(s, digest)) {
        reason = "marked bad";
    }
    if (!reason.empty()) {
        remove(s, "active");
        save_state(s);
        reject(reason);
        return;
    }
    set(s, "tries", tries + 1);
    if (!save_state(s)) {
        // A pack that crashes would do so at every start, for nobody could count them.
        reject("state");
        return;
    }
    // Nothing is mounted yet: this only sets the name from which `pack_path` makes the path.
    mounted = text(active, "file");
    code_cv = integer(active, "cv");
    status = "pack";
}

void Boot::reject(std::string_view reason) {
    log_warn("no code pack: " + std::string(reason));
    // With no name, `pack_path` is empty and `mark_good` does nothing.
    mounted.clear();
    code_cv = BUILTIN_CV;
    status = "rejected:" + std::string(reason);
}

// Unlike `reject`, this leaves `mounted` and `code_cv` alone, so the pack in use stays.
void Boot::refuse_download(std::string_view reason) {
    log_warn("code pack rejected: " + std::string(reason));
    status = "rejected:" + std::string(reason);
}

std::string Boot::pack_path() const { return mounted.empty() ? "" : user_files().path("code/" + mounted); }

void Boot::continue_from(const LaunchInfo& info) {
    status = info.status ? info.status : "builtin";
    if (!info.pack) {
        return;
    }
    // `mounted` is set only after this succeeds, because `mark_good` takes a name there to mean
    // that a pack is in use.
    if (!resources().mount(info.pack, Mount::REPLACE)) {
        reject("mount");
        return;
    }
    mounted = file_name(info.pack);
    code_cv = integer(at(state(), "active"), "cv", BUILTIN_CV);
}

void Boot::mark_good() {
    // Without a pack in use there is nothing to confirm: one that was rejected must not get its tries back.
    if (_marked || mounted.empty()) {
        return;
    }
    _marked = true;
    Record s = state();
    if (integer(s, "tries") != 0) {
        set(s, "tries", 0);
        save_state(s);
    }
}

Record Boot::state() const { return read_state(user_files(), STATE_FILE); }

bool Boot::save_state(const Record& state) const { return write_state(user_files(), STATE_FILE, state); }

// Gives the reason against a pack, or an empty text when there is none. The comparisons come
// first, the reading of the file last. If APK_CODE were 12, an "apk_min" of 13 or an "apk_max" of
// 11 would fail; a missing "apk_max" sets no upper limit.
std::string Boot::check(const Value& entry) const {
    if (!entry.is_object()) {
        return "no entry";
    }
    if (integer(entry, "cv") <= BUILTIN_CV) {
        return "older than the app";
    }
    if (integer(entry, "apk_min") > APK_CODE) {
        return "needs a newer app";
    }
    if (integer(entry, "apk_max", APK_CODE) < APK_CODE) {
        return "made for an older app";
    }
    // The name must pass before `check_file` builds a path from it.
    return is_pack_name(text(entry, "file")) ? check_file(entry) : "file name";
}

std::string Boot::check_file(const Value& entry) const {
    const Folder& files = user_files();
    std::string file = file_of(entry);
    if (!files.exists(file)) {
        return "file missing";
    }
    // A missing "size" becomes -1, which no file has, so the entry fails.
    if (files.size(file) != integer(entry, "size", -1)) {
        return "size";
    }
    Sha256 sum;
    // Hashed block by block, so the pack need not be in memory as a whole.
    bool whole = files.read_blocks(file, [&](std::string_view block) { sum.add(block); });
    std::string digest = sum.digest();
    if (!whole || to_hex(digest) != text(entry, "sha256")) {
        return "sha256";
    }
    PublicKey key(_rules.key);
    if (!key) {
        return "key";
    }
    // The signature covers the raw digest, not its hex form, which serves only for the comparison
    // above.
    if (!key.verifies(digest, from_base64(text(entry, "sig")))) {
        return "signature";
    }
    return _rules.store && holds_library(files.path(file)) ? "library" : "";
}

void Boot::clear(std::string_view why) {
    Record s = state();
    // Both removals must run, so their results are kept first; calling them inside the `||` would
    // skip the second whenever the first succeeds.
    bool had_active = remove(s, "active");
    bool had_pending = remove(s, "pending");
    if (had_active || had_pending) {
        set(s, "tries", 0);
        set(s, "cleared", Value(why));
        save_state(s);
    }
}

Boot& boot() {
    // Made at the first call and then shared, so all callers see the same `mounted` and `status`.
    static Boot the_boot(rules_of_this_build());
    return the_boot;
}

}  // namespace velkor
