#include "updates/pack_store.h"

#include "engine/base/log.h"
#include "engine/base/time.h"
#include "engine/files/resources.h"
#include "engine/net/http_request.h"
#include "launcher/pack_name.h"
#include "service/service.h"
#include "updates/app_cfg.h"

#include <algorithm>

namespace velkor {
namespace {

bool mount_file(const std::string& path) {
    if (resources().mount(path, Mount::KEEP)) {
        return true;
    }
    log_warn("pack failed " + path);
    return false;
}

}  // namespace

Task<Manifest> read_manifest() {
    HttpRequest request;
    request.time_limit = 30;
    std::string address = app_cfg().text("patch", "url", web_address("/files/app/manifest.json"));
    HttpAnswer answer =
        co_await request.get(address + "?t=" + std::to_string(int64_t(unix_time())), {{"User-Agent", user_agent()}});
    std::optional<Value> manifest = answer.ok() ? parse_json(answer.body) : std::nullopt;
    co_return Manifest{manifest && manifest->is_object() ? std::move(*manifest) : Value(), answer.error};
}

const Value& PackStore::entry(std::string_view kind, std::string_view id) const {
    static const Value NONE;
    const List& all = list(manifest, kind);
    auto found = std::ranges::find_if(all, [id](const Value& v) { return text(v, "id") == id; });
    return found == all.end() ? NONE : *found;
}

Task<Fetched> PackStore::get(Value entry, std::function<void(int64_t)> on_bytes) {
    if (!is_pack_name(text(entry, "file"))) {
        log_warn("not a name for a pack: " + std::string(text(entry, "file")));
        co_return Fetched::FAILED;
    }
    if (_wrong.contains(text(entry, "sha256"))) {
        co_return Fetched::WRONG;
    }
    Fetched result = co_await fetch(to_fetch(entry), std::move(on_bytes));
    if (result == Fetched::WRONG) {
        _wrong.emplace(text(entry, "sha256"));
    }
    if (result == Fetched::WHOLE && !folder.keep(entry)) {
        co_return Fetched::NO_SPACE;
    }
    co_return result;
}

bool PackStore::mount(const Value& entry) const { return mount_file(folder.files().path(text(entry, "file"))); }

void PackStore::mount_all() const {
    for (const std::string& path : folder.all()) {
        mount_file(path);
    }
}

FileToFetch PackStore::to_fetch(const Value& entry) const {
    std::string file(text(entry, "file"));
    return {.folder = folder.files(),
            .name = file,
            .address = std::string(text(manifest, "base")) + file,
            .size = integer(entry, "size"),
            .sha256 = std::string(text(entry, "sha256"))};
}

}  // namespace velkor
