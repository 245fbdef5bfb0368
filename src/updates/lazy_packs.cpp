#include "updates/lazy_packs.h"

#include "engine/base/text.h"
#include "engine/files/tables.h"

#include <algorithm>

namespace velkor {

std::string LazyPacks::crow_pack(std::string_view glb) {
    return std::string(text(tables().record("data/crowpack.json"), file_name(glb)));
}

Task<bool> LazyPacks::fetch_lazy(std::string id) {
    if (_store.folder.has(id)) {
        co_return true;
    }
    // The download goes on when the one who asked first has gone: others may be waiting too.
    if (_busy.insert(id).second) {
        _life.start(bring(id));
    }
    while (true) {
        auto [ready, ok] = co_await lazy_done;
        if (ready == id) {
            co_return ok;
        }
    }
}

Task<> LazyPacks::bring(std::string id) {
    co_await next_frame();
    bool ok = co_await download(id);
    _busy.erase(id);
    lazy_done(id, ok);
}

Task<bool> LazyPacks::download(std::string id) {
    Value entry = _store.entry("lazy", id);
    if (entry.is_null()) {
        co_return false;
    }
    const char* line = id.starts_with("crow") ? "ดาวน์โหลดมอนสเตอร์ %.1f / %.1f MB" : "ดาวน์โหลดแผนที่ %.1f / %.1f MB";
    double size = real(entry, "size");
    Fetched result = co_await _store.get(entry, [this, line, size](int64_t have) {
        constexpr double MIB = 1 << 20;
        lazy_progress(double(have) / std::max(1.0, size), format(line, double(have) / MIB, size / MIB));
    });
    if (result == Fetched::NO_SPACE) {
        lazy_progress(0, "พื้นที่ในเครื่องไม่พอสำหรับดาวน์โหลด");
    }
    co_return result == Fetched::WHOLE&& _store.mount(entry);
}

}  // namespace velkor
