#include "gateway/downloads.h"

#include "engine/files/json_files.h"
#include "gateway/gateway.h"

namespace gateway {
namespace {

const std::string PACKS = "/files/app/", TABLES = "/assets/", MANIFEST = "manifest.json";

const GatewayPart<Downloads> MADE;

}  // namespace

Downloads::Downloads(Gateway& gateway) : _gateway(gateway), _release(gateway.folder.path("release")) {
    gateway.page(PACKS + MANIFEST,
                 [this](const std::shared_ptr<HttpCall>& call) { call->answer(200, write_json(manifest())); });
}

Value Downloads::manifest() {
    for (const std::string& file : _release.list()) {
        if (file.ends_with(".pck")) {
            offer(PACKS + file, file);
        }
    }
    std::vector<std::string> tables = _release.list("live");
    for (const std::string& file : tables) {
        offer(TABLES + file, "live/" + file);
    }
    Value made = read_json_file(_release, MANIFEST);
    Record manifest = as_record(made);
    // Whatever address the release is meant for, it is here.
    set(manifest, "base", Value("https://" + _gateway.address() + PACKS));
    if (tables.empty()) {
        set(manifest, "live_off", true);
    }
    return manifest;
}

void Downloads::offer(const std::string& path, const std::string& file) {
    _gateway.page(path, [this, file](const std::shared_ptr<HttpCall>& call) {
        if (std::optional<std::string> bytes = _release.read(file)) {
            call->answer_file(*bytes);
        }
    });
}

}  // namespace gateway
