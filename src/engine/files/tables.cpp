#include "engine/files/tables.h"

#include "engine/base/log.h"

#include <utility>

namespace engine {

struct Tables::Table {
    Table(const std::optional<std::string>& text, int mounts_then)
        : memory(text ? text->size() : 0), value(parse(text)), found(text.has_value()), mounts(mounts_then) {}

    Value parse(const std::optional<std::string>& text) {
        std::optional<Value> parsed = text ? parse_json(*text, &memory) : std::nullopt;
        return parsed ? std::move(*parsed) : Value();
    }

    boost::json::monotonic_resource memory;
    Value value;
    bool found;
    int mounts;  // when it was looked for
    bool complained = false;
};

Tables::Tables(const Resources& resources) : _resources(resources) {}
Tables::~Tables() = default;

const Record& Tables::record(std::string_view path) {
    Table& found = table(path);
    if (!found.value.is_object()) {
        complain(found, path);
    }
    return as_record(found.value);
}

const List& Tables::list(std::string_view path) {
    Table& found = table(path);
    if (!found.value.is_array()) {
        complain(found, path);
    }
    return as_list(found.value);
}

void Tables::forget() { _current.clear(); }

Tables::Table& Tables::table(std::string_view path) {
    Table*& current = _current[std::string(path)];
    int mounts = _resources.mounts();
    if (current && (current->found || current->mounts == mounts)) {
        return *current;
    }
    bool complained = current && current->complained;
    current = _all.emplace_back(std::make_unique<Table>(_resources.read_text(path), mounts)).get();
    current->complained = complained;
    return *current;
}

void Tables::complain(Table& table, std::string_view path) {
    if (std::exchange(table.complained, true)) {
        return;
    }
    std::string_view fault = !table.found ? "missing" : table.value.is_null() ? "broken" : "of another kind";
    log_warn("table " + std::string(path) + " reads as empty: " + std::string(fault));
}

Tables& tables() {
    static Tables tables(resources());
    return tables;
}

}  // namespace engine
