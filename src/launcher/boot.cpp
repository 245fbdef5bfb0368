#include "launcher/boot.h"

#include "engine/base/bytes.h"
#include "engine/base/log.h"
#include "engine/crypto/digest.h"
#include "engine/crypto/signature.h"
#include "engine/files/folder.h"
#include "engine/files/json_files.h"
#include "engine/files/resources.h"
#include "launcher/build_settings.h"
#include "launcher/code_facts.h"
#include "launcher/game_library.h"
#include "launcher/interface.h"
#include "launcher/pack_name.h"

#include <algorithm>

namespace velkor {
namespace {

// Starts that a pack may make without getting as far as the sign-in page.
constexpr int64_t MAX_TRIES = 2;
constexpr std::string_view STATE_FILE = "code/state.json";

std::string file_of(const Value& entry) { return "code/" + std::string(text(entry, "file")); }

bool holds(const Record& state, std::string_view key, std::string_view word) {
    return std::ranges::any_of(list(state, key), [&](const Value& v) { return as_text(v) == word; });
}

// Only the last ones: the service may go on for years.
void remember(Record& state, std::string_view key, std::string_view word) {
    constexpr size_t MOST = 20;
    List words = list(state, key);
    words.emplace_back(word);
    if (words.size() > MOST) {
        words.erase(words.begin(), words.end() - MOST);
    }
    set(state, key, std::move(words));
}

// What a download turns out to be however often it comes.
bool stays(std::string_view reason) {
    return reason == "signature" || reason == "mount" || reason == "release" || reason == "library";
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
    Value active = at(s, "active");
    if (!active.is_object()) {
        return;
    }
    std::string_view digest = text(active, "sha256");
    int64_t tries = integer(s, "tries");
    _speaks = std::make_unique<FileLock>(user_files().path(file_of(active) + ".runs"));
    bool counts = _speaks->take();
    if (counts && tries >= MAX_TRIES) {
        remember(s, "bad", digest);
        remove(s, "active");
        set(s, "tries", 0);
        save_state(s);
        log_warn("the code pack never reached the sign-in page, so it is dropped");
        status = "reverted";
        return;
    }
    _pack.emplace();
    std::string reason = check(active, *_pack);
    if (reason.empty() && holds(s, "bad", digest)) {
        reason = "marked bad";
    }
    if (!reason.empty()) {
        remove(s, "active");
        save_state(s);
        reject(reason);
        return;
    }
    set(s, "tries", tries + (counts ? 1 : 0));
    if (!save_state(s)) {
        // A pack that crashes would do so at every start, for nobody could count them.
        reject("state");
        return;
    }
    mounted = text(active, "file");
    code_cv = integer(active, "cv");
    status = "pack";
}

void Boot::reject(std::string_view reason) {
    log_warn("no code pack: " + std::string(reason));
    mounted.clear();
    code_cv = BUILTIN_CV;
    status = "rejected:" + std::string(reason);
}

void Boot::refuse_download(const Value& entry, std::string_view reason) {
    log_warn("code pack rejected: " + std::string(reason));
    status = "rejected:" + std::string(reason);
    if (stays(reason)) {
        Record s = state();
        remember(s, "refused", offer(entry));
        save_state(s);
    }
}

// The same file may be offered again with the right signature, and an app with another key may accept this one.
std::string Boot::offer(const Value& entry) const {
    std::string all = _rules.key + write_json(code_facts(entry));
    return to_hex(sha256(all.append(text(entry, "sha256")).append(text(entry, "sig"))));
}

bool Boot::is_bad(const Value& entry) const {
    Record s = state();
    return holds(s, "bad", text(entry, "sha256")) || holds(s, "refused", offer(entry));
}

std::string Boot::pack_path() const { return mounted.empty() || !_pack ? "" : _pack->path(); }

void Boot::continue_from(const LaunchInfo& info) {
    status = info.status ? info.status : "builtin";
    if (!info.pack) {
        return;
    }
    if (!resources().mount(info.pack, Mount::REPLACE)) {
        reject("mount");
        return;
    }
    Record s = state();
    mounted = text(at(s, "active"), "file");
    code_cv = integer(at(s, "active"), "cv", BUILTIN_CV);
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

void Boot::set_counted(bool counted) {
    if (_marked || mounted.empty() || counted == _counted) {
        return;
    }
    Record s = state();
    if (text(at(s, "active"), "file") != mounted) {
        return;
    }
    set(s, "tries", std::max<int64_t>(0, integer(s, "tries") + (counted ? 1 : -1)));
    if (save_state(s)) {
        _counted = counted;
    }
}

Record Boot::state() const { return read_state(user_files(), STATE_FILE); }

bool Boot::save_state(const Record& state) const { return write_state(user_files(), STATE_FILE, state); }

std::string Boot::check(const Value& entry) const {
    MemoryFile copy;
    return check(entry, copy);
}

std::string Boot::check(const Value& entry, MemoryFile& copy) const {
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
    return is_pack_name(text(entry, "file")) ? check_file(entry, copy) : "file name";
}

std::string Boot::check_file(const Value& entry, MemoryFile& copy) const {
    const Folder& files = user_files();
    std::string file = file_of(entry);
    if (!files.exists(file)) {
        return "file missing";
    }
    if (files.size(file) != integer(entry, "size", -1)) {
        return "size";
    }
    Sha256 sum;
    bool whole = files.read_blocks(file, [&](std::string_view block) {
        sum.add(block);
        copy.write(block);
    });
    std::string digest = sum.digest();
    if (!whole || to_hex(digest) != text(entry, "sha256")) {
        return "sha256";
    }
    PublicKey key(_rules.key);
    if (!key) {
        return "key";
    }
    if (!key.verifies(digest, from_base64(text(entry, "sig")))) {
        return "signature";
    }
    return copy.seal() ? check_contents(entry, copy) : "memory";
}

std::string Boot::check_contents(const Value& entry, const MemoryFile& copy) const {
    std::unique_ptr<const Pack> pack = Pack::open(copy.path());
    if (!pack) {
        return "mount";
    }
    auto facts = std::ranges::find(pack->entries(), CODE_FACTS, &Pack::Entry::path);
    std::optional<std::string> told = facts == pack->entries().end() ? std::nullopt : pack->read(*facts);
    if (!told || code_facts(parse_json(*told).value_or(nullptr)) != code_facts(entry)) {
        return "release";
    }
    return _rules.store && holds_library(*pack) ? "library" : "";
}

void Boot::clear(std::string_view why, int64_t above) {
    Record s = state();
    bool changed = false;
    for (std::string_view which : {"active", "pending"}) {
        changed |= integer(at(s, which), "cv") > above && remove(s, which);
    }
    if (!changed) {
        return;
    }
    if (at(s, "active").is_null()) {
        set(s, "tries", 0);
    }
    set(s, "cleared", Value(why));
    save_state(s);
}

Boot& boot() {
    static Boot the_boot(rules_of_this_build());
    return the_boot;
}

}  // namespace velkor
