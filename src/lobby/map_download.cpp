#include "lobby/map_download.h"

#include "core/notices.h"
#include "core/tables.h"
#include "engine/base/text.h"
#include "engine/files/resources.h"
#include "lobby/screens.h"
#include "updates/lazy_packs.h"
#include "updates/update_box.h"

#include <algorithm>
#include <vector>

namespace velkor {
namespace {

std::string pack_of(const Value& map) { return "map_" + std::string(text(map, "id")); }

std::string land_of(const Value& map) { return "data/maps/" + std::string(text(map, "id")) + "/map.glb"; }

bool has_land(const Value& map) { return !truth(map, "lazy") || resources().exists(land_of(map)); }

// The packs that hold the map's monsters, in the order in which the map names them. What is here needs none.
std::vector<std::string> missing_monster_packs(const Value& map, const Record& monsters) {
    std::vector<std::string> packs;
    for (const Value& key : list(map, "crows")) {
        std::string model(text(at(monsters, as_text(key)), "g"));
        if (model.empty() || resources().exists("data/crow/" + model)) {
            continue;
        }
        std::string pack = LazyPacks::crow_pack(model);
        if (!pack.empty() && std::ranges::find(packs, pack) == packs.end()) {
            packs.push_back(pack);
        }
    }
    return packs;
}

}  // namespace

// Ends with the flow, also when that is cut because the player has left.
class MapDownload::Running {
public:
    explicit Running(MapDownload& download) : _download(download) { _download._is_running = true; }
    Running(const Running&) = delete;
    ~Running() {
        _download._is_running = false;
        if (_download._question) {
            _download._question->free();
        }
    }

private:
    MapDownload& _download;
};

Task<Value> MapDownload::bring(Value map) {
    Running running(*this);
    if (!co_await fetch_land(map)) {
        _at.notices.toast(format("ดาวน์โหลดแผนที่ %s ไม่สำเร็จ — แสดงแผนที่แทนชั่วคราว", text(map, "name")));
        co_return nullptr;
    }
    co_await fetch_monsters(map);
    co_return map;
}

Task<bool> MapDownload::fetch_land(Value map) {
    if (has_land(map)) {
        co_return true;
    }
    progress(0, "ดาวน์โหลดแผนที่ครั้งแรก…");
    co_await fetch(pack_of(map), "");
    co_return resources().read_bytes(land_of(map)).has_value();  // one that was published damaged comes no better
}

bool MapDownload::drop_damaged(const Value& map) {
    bool damaged = !has_land(map);
    if (damaged) {
        _at.packs.drop(pack_of(map));
    }
    return damaged;
}

// Those that don't come are shown as well as can be.
Task<> MapDownload::fetch_monsters(Value map) {
    std::vector<std::string> packs = missing_monster_packs(map, _at.tables.crow_tab());
    for (size_t i = 0; i < packs.size(); ++i) {
        std::string counter = format(" (%d/%d)", i + 1, packs.size());
        progress(0, "โหลดมอนสเตอร์" + counter + "…");
        co_await fetch(packs[i], counter);
    }
}

Task<bool> MapDownload::fetch(std::string pack, std::string counter) {
    Life waiting;
    _at.packs.lazy_progress.connect(
        waiting, [this, counter](double part, const std::string& step) { progress(part, step + counter); });
    co_return co_await _at.packs.fetch_lazy(pack);
}

void MapDownload::ask_to_leave(std::function<void()> leave) {
    if (_question) {
        _question->free();
    } else if (_is_running) {
        _question =
            &_at.screens.root->add<UpdateBox>(UpdateQuestion{.title = "ออกจากเกม?",
                                                             .text = "แผนที่กำลังดาวน์โหลดอยู่ ครั้งหน้าจะโหลดต่อจากที่ค้างไว้",
                                                             .action = "ออกจากเกม",
                                                             .act = std::move(leave),
                                                             .kind = BoxKind::WARN,
                                                             .otherwise = "รอต่อ"});
    }
}

}  // namespace velkor
