#include "updates/live_tables.h"

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/files/json_files.h"
#include "engine/files/pack_writer.h"
#include "engine/files/resources.h"
#include "engine/net/http_request.h"
#include "engine/os/device.h"
#include "service/service.h"
#include "updates/fetch.h"

#include <algorithm>

namespace velkor {
namespace {

constexpr LiveTables::Table TABLES[] = {
    {"recipes", "data/recipes.json"},   {"npctrade", "data/npctrade.json"}, {"npccond", "data/npccond.json"},
    {"crowpos", "data/crowpos.json"},   {"instxt", "data/instxt.json"},     {"crowhp", "data/crowhp.json"},
    {"crowsale", "data/crowsale.json"}, {"items", "data/items.json"},       {"itemwear", "data/pc/itemwear.json"},
    {"prodcfg", "data/prodcfg.json"},
};
constexpr double LONGEST = 15;  // seconds; a request that is under way then may end
constexpr double LONGEST_REQUEST = 8;
constexpr size_t COMPARED_KEYS = 20;
constexpr std::string_view PACK = "live.pck", FACTS = "meta.json";

std::string file_of(const LiveTables::Table& table) { return std::string(table.name) + ".json"; }

// The server knows how the hit points of a monster grow; the app reads the first.
void take_first_hit_points(Value& table) {
    for (auto& monster : table.get_object()) {
        if (const List& steps = as_list(monster.value()); !steps.empty()) {
            monster.value() = Value(steps.front());
        }
    }
}

// It lies over all packaged files, so only these tables are its business, and they have to be whole.
bool is_usable(const std::string& path) {
    std::unique_ptr<const Pack> pack = Pack::open(path);
    return pack && std::ranges::all_of(pack->entries(), [&](const Pack::Entry& entry) {
               return std::ranges::find(TABLES, entry.path, &LiveTables::Table::path) != std::end(TABLES) &&
                      pack->read(entry);
           });
}

size_t size_of(const Value& table) { return table.is_object() ? as_record(table).size() : as_list(table).size(); }

}  // namespace

LiveTables::LiveTables() : _files(user_files().path("live"), Folder::Rights::OWNER) {}

Task<> LiveTables::update(Value manifest, int64_t content) {
    if (off(manifest) || _mounted) {
        co_return;
    }
    _etags = record(read_json_file(_files, FACTS), "etag");
    std::string address(text(manifest, "live_url"));
    std::vector<Table> fetched = co_await fetch_all(address.empty() ? game_address("/assets/") : address);
    if (fetched.empty()) {
        mount(manifest, content);
    } else if (pack(fetched, content)) {
        mount_pack();
    }
}

void LiveTables::mount(const Value& manifest, int64_t content) {
    if (!off(manifest) && integer(read_json_file(_files, FACTS), "content", -1) >= content) {
        mount_pack();
    }
}

void LiveTables::mount_pack() {
    bool good = !_mounted && _files.exists(PACK) && is_usable(_files.path(PACK));
    if (good && resources().mount(_files.path(PACK), Mount::REPLACE)) {
        _mounted = true;
        _count = integer(read_json_file(_files, FACTS), "n");
    }
}

bool LiveTables::off(const Value& manifest) const {
    return truth(manifest, "live_off") || !environment("VK_NOLIVE").empty();
}

// Gives those of which there is a good copy in the folder.
Task<std::vector<LiveTables::Table>> LiveTables::fetch_all(std::string address) {
    std::vector<Table> fetched;
    HttpRequest request;
    request.time_limit = LONGEST_REQUEST;
    double end = now() + LONGEST;
    for (const Table& table : TABLES) {
        if (now() >= end) {
            break;
        }
        std::string file = file_of(table);
        Headers headers{{"User-Agent", DOWNLOAD_AGENT}};
        std::string etag(text(_etags, table.name));
        // Of a copy that was damaged here the server must not say that it is still the newest.
        if (!etag.empty() && converted(table, _files.read(file).value_or(""))) {
            headers.emplace_back("If-None-Match", etag);
        }
        HttpAnswer answer = co_await request.get(address + file, headers);
        if (answer.error != NetError::NONE) {
            log_warn(format("live %s request %d", table.name, int(answer.error)));
        } else if (answer.status == 304) {
            fetched.push_back(table);
        } else if (answer.ok() && converted(table, answer.body) && _files.write(file, answer.body)) {
            set(_etags, table.name, Value(answer.header("ETag")));
            fetched.push_back(table);
        }
    }
    co_return fetched;
}

bool LiveTables::pack(const std::vector<Table>& fetched, int64_t content) {
    PackWriter pack(_files.path(PACK), PackWriter::Packing::STORED);
    int64_t count = 0;
    for (const Table& table : fetched) {
        std::optional<std::string> copy = converted(table, _files.read(file_of(table)).value_or(""));
        if (copy && pack.add(table.path, *copy)) {
            ++count;
        }
    }
    return count > 0 && pack.finish() &&
           write_json_file(_files, FACTS, {{"etag", _etags}, {"content", content}, {"at", unix_time()}, {"n", count}});
}

std::optional<std::string> LiveTables::converted(const Table& table, std::string_view copy) {
    std::optional<Value> value = parse_json(copy);
    if (!value) {
        return std::nullopt;
    }
    bool changes = table.name == "crowhp" && value->is_object();
    if (changes) {
        take_first_hit_points(*value);
    }
    if (!may_replace(table, *value)) {
        return std::nullopt;
    }
    return changes ? write_json(*value, JsonStyle::SORTED) : std::string(copy);
}

bool LiveTables::may_replace(const Table& table, const Value& copy) {
    const Facts& known = packaged(table);
    auto is_there = [&](const std::string& key) { return as_record(copy).contains(key); };
    return known.kind != boost::json::kind::null && copy.kind() == known.kind && size_of(copy) >= known.entries / 2 &&
           size_t(std::ranges::count_if(known.first_keys, is_there)) >= known.first_keys.size() / 2;
}

const LiveTables::Facts& LiveTables::packaged(const Table& table) {
    auto [found, is_new] = _packaged.try_emplace(table.path);
    Facts& facts = found->second;
    if (!is_new) {
        return facts;
    }
    Value value = parse_json(resources().read_text(table.path).value_or("")).value_or(nullptr);
    facts.kind = value.kind();
    facts.entries = size_of(value);
    for (const auto& [key, entry] : as_record(value)) {
        if (facts.first_keys.size() < COMPARED_KEYS) {
            facts.first_keys.emplace_back(key);
        }
    }
    return facts;
}

}  // namespace velkor
