// Packs that come only when someone needs them: maps ("map_12") and the models of monsters ("crow_3").
//
//     LazyPacks& lazy = updates.updater.lazy;
//     lazy.lazy_progress.connect(life, [this](double part, const std::string& text) { ... });
//     bool there = co_await lazy.fetch_lazy("map_12");           // at once when it is here already
//     if (std::string id = lazy.crow_pack("data/crow/wolf.glb"); !id.empty()) {
//         co_await lazy.fetch_lazy(id);
//     }
#pragma once

#include "engine/base/event.h"
#include "updates/pack_store.h"

#include <set>
#include <string>
#include <string_view>

namespace velkor {

class LazyPacks {
public:
    explicit LazyPacks(PackStore& store) : _store(store) {}

    // The pack that holds a monster's model, by its path or its file name; empty when none does.
    static std::string crow_pack(std::string_view glb);
    // True when the pack is part of the resource tree, false when it can't be had now: ask again at the next occasion.
    // Any number may wait for the same one, and it comes to its end also when nobody waits any more.
    Task<bool> fetch_lazy(std::string id);
    // It is damaged, and comes anew when it is needed again.
    void drop(std::string_view id) { _store.folder.drop(id); }

    // How much has come, of 1, and what to tell the player. Several downloads mix here.
    Event<double, const std::string&> lazy_progress;
    Event<const std::string&, bool> lazy_done;

private:
    Task<> bring(std::string id);
    Task<bool> download(std::string id);

    PackStore& _store;
    std::set<std::string, std::less<>> _busy;
    Life _life;
};

}  // namespace velkor
