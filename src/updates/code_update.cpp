#include "updates/code_update.h"

#include "launcher/boot.h"
#include "launcher/pack_name.h"
#include "updates/store_rules.h"

#include <set>

namespace velkor {
namespace {

Folder code_folder() { return Folder(user_files().path("code"), Folder::Rights::OWNER); }

// Null when the manifest has none for this app.
Value offered(const Value& manifest) {
    const Value& code = at(manifest, "code");
    bool for_us = integer(code, "cv") > BUILTIN_CV && integer(code, "apk_min") <= APK_CODE &&
                  integer(code, "apk_max", APK_CODE) >= APK_CODE && (!is_play() || truth(code, "play"));
    return for_us && !truth(manifest, "code_off") && is_pack_name(text(code, "file")) ? code : Value();
}

// Away with all packs but those that this start uses or the next one may.
void sweep(const Record& state) {
    std::set<std::string, std::less<>> kept{boot().mounted};
    for (std::string_view which : {"active", "pending"}) {
        kept.emplace(text(at(state, which), "file"));
    }
    Folder folder = code_folder();
    for (const std::string& file : folder.list()) {
        std::string_view pack = file;
        for (std::string_view beside : {".part", ".lock", ".runs"}) {
            pack.remove_suffix(pack.ends_with(beside) ? beside.size() : 0);
        }
        if (pack.ends_with(".pck") && !kept.contains(pack)) {
            folder.remove(file);
        }
    }
}

// A pack that a start may still use keeps its file until a newer one was proved good, also when both have one name.
std::string free_name(std::string file, const Record& state) {
    auto taken = [&] {
        return file == boot().mounted || file == text(at(state, "active"), "file") ||
               file == text(at(state, "pending"), "file");
    };
    while (taken()) {
        file.insert(0, "new-");
    }
    return file;
}

}  // namespace

Task<CodeUpdate> update_code(Value manifest, Patience patience, std::function<void()> before_download) {
    Value entry = offered(manifest);
    if (entry.is_null()) {
        boot().clear(truth(manifest, "code_off") ? "off" : "manifest");
        sweep(boot().state());
        co_return CodeUpdate::NOTHING_NEW;
    }
    // The service takes back a release by offering an older one.
    boot().clear("taken back", integer(entry, "cv"));
    Record state = boot().state();
    std::string digest(text(entry, "sha256"));
    if (boot().is_bad(entry)) {
        sweep(state);
        co_return CodeUpdate::NOTHING_NEW;
    }
    if (text(at(state, "pending"), "sha256") == digest) {
        co_return CodeUpdate::NEEDS_RESTART;
    }
    if (text(at(state, "active"), "sha256") == digest && !boot().mounted.empty()) {
        co_return CodeUpdate::NOTHING_NEW;
    }
    if (before_download) {
        before_download();
    }
    std::string address = std::string(text(manifest, "base")) + std::string(text(entry, "file"));
    std::string file = free_name(std::string(text(entry, "file")), state);
    set(entry.get_object(), "file", Value(std::string_view(file)));
    Fetched result = co_await fetch({code_folder(), file, address, integer(entry, "size"), digest}, nullptr, patience);
    if (result == Fetched::FAILED) {
        co_return CodeUpdate::UNFINISHED;
    }
    if (result != Fetched::WHOLE) {
        boot().refuse_download(entry, "download");
        co_return CodeUpdate::NOTHING_NEW;
    }
    if (std::string reason = boot().check(entry); !reason.empty()) {
        boot().refuse_download(entry, reason);
        code_folder().remove(file);
        co_return CodeUpdate::NOTHING_NEW;
    }
    state = boot().state();
    set(state, "pending", entry);
    if (!boot().save_state(state)) {
        co_return CodeUpdate::NOTHING_NEW;
    }
    sweep(state);
    co_return CodeUpdate::NEEDS_RESTART;
}

}  // namespace velkor
