#include "updates/pack_queue.h"

#include "engine/base/text.h"

#include <algorithm>

namespace velkor {
namespace {

// After a failure, before the next attempt.
constexpr double PAUSE = 20;

auto of_id(std::string_view id) {
    return [id](const Value& entry) { return text(entry, "id") == id; };
}

}  // namespace

void PackQueue::set_prefetch(bool on) {
    _prefetch = on;
    go_on();
}

void PackQueue::fill() {
    _waiting.clear();
    for (const Value& entry : list(_store.manifest, "packs")) {
        bool later = !truth(entry, "need", true) && !text(entry, "id").empty();
        if (later && text(entry, "id") != _current && !_store.folder.is_current(entry)) {
            _waiting.push_back(entry);
        }
    }
    go_on();
}

void PackQueue::want(std::string_view id) {
    _wanted.emplace(id);
    if (id == _current) {
        return;
    }
    if (auto found = std::ranges::find_if(_waiting, of_id(id)); found != _waiting.end()) {
        std::rotate(_waiting.begin(), found, found + 1);
        go_on();
        return;
    }
    if (_store.folder.has(id)) {
        return;
    }
    if (const Value& entry = _store.entry("packs", id); !entry.is_null()) {
        _waiting.push_front(entry);
        go_on();
    } else if (!_looking) {
        _looking = true;
        _life.start(look_again());
    }
}

std::string PackQueue::pack_status(std::string_view id) const {
    if (!id.empty() && id == _current) {
        return format("กำลังโหลด %d%%", 100 * _have / std::max<int64_t>(1, _size));
    }
    if (std::ranges::any_of(_waiting, of_id(id))) {
        return "รอคิว";
    }
    return _store.folder.has(id) ? "มีในเครื่อง" : "ไม่อยู่ในคิว";
}

void PackQueue::go_on() {
    auto next = std::ranges::find_if(_waiting, [this](const Value& entry) { return may_come(entry); });
    if (!_current.empty() || _pausing || next == _waiting.end()) {
        return;
    }
    Value entry = std::move(*next);
    _waiting.erase(next);
    _current = text(entry, "id");
    _have = 0;
    _size = integer(entry, "size");
    _life.start(bring(std::move(entry)));
}

bool PackQueue::may_come(const Value& entry) const {
    std::string_view id = text(entry, "id");
    return _prefetch || _wanted.contains(id) || !id.starts_with("outfit");
}

Task<> PackQueue::bring(Value entry) {
    Fetched result = co_await _store.get(entry, [this](int64_t have) { _have = have; });
    std::string id = std::exchange(_current, "");
    if (result == Fetched::WHOLE) {
        if (_store.mount(entry)) {
            pack_ready(id);
        }
    } else if (result != Fetched::WRONG) {
        _waiting.push_back(std::move(entry));
        _pausing = true;
        co_await seconds(PAUSE);
        _pausing = false;
    }
    go_on();
}

bool PackQueue::is_known(std::string_view id) const {
    return id == _current || std::ranges::any_of(_waiting, of_id(id)) || _store.folder.has(id);
}

// The manifest may be older than what someone wants, or there was none at the start.
Task<> PackQueue::look_again() {
    for (int attempt = 0; attempt < 3; ++attempt) {
        Value manifest = (co_await read_manifest()).value;
        if (!at(manifest, "packs").is_array()) {
            co_await seconds(PAUSE);
            continue;
        }
        for (const Value& entry : list(manifest, "packs")) {
            if (_wanted.contains(text(entry, "id")) && !is_known(text(entry, "id"))) {
                _waiting.push_front(entry);
            }
        }
        if (!at(_store.manifest, "packs").is_array()) {
            _store.manifest = std::move(manifest);
        }
        break;
    }
    _looking = false;
    go_on();
}

}  // namespace velkor
