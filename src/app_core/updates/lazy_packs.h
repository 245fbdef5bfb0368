// Packs that come only when someone needs them: maps ("map_12") and the models of monsters ("crow_3").
//
//     if (std::string id = lazy.crow_pack("data/crow/wolf.glb"); !id.empty()) {
//         bool there = co_await lazy.fetch_lazy(id);         // at once when it is here already
//     }
#pragma once

#include "app_core/updates/pack_store.h"
#include "engine/base/event.h"

#include <set>
#include <string>
#include <string_view>

namespace velkor {

class LazyPacks {
public:
    explicit LazyPacks(const PackStore& store) : _store(store) {}

    // The pack that holds a monster's model; empty when none does.
    static std::string crow_pack(std::string_view glb);
    // True when the pack is part of the resource tree. Any number may wait for the same one.
    Task<bool> fetch_lazy(std::string id);

    // How much has come, of 1, and what to tell the player. Several downloads mix here.
    Event<double, const std::string&> lazy_progress;
    Event<const std::string&, bool> lazy_done;

private:
    Task<> bring(std::string id);
    Task<bool> download(std::string id);

    const PackStore& _store;
    std::set<std::string, std::less<>> _busy;
    Life _life;
};

}  // namespace velkor
