// Brings the app up to date at the start, and fetches what is needed later.
//
//     updater.done.connect(life, [this](bool ok, const std::string& message) { ... });
//     updater.run();                              // again after a failure: downloads go on where they broke off
//     co_await updater.lazy.fetch_lazy("map_12");
//     updater.queue.want("outfit_7");
//
// A run reads the manifest, fetches new code for the next start, the packs that the game can't do without, and the
// tables of the day. Without a network it makes do with what is here. Besides the lists of packs (pack_store.h) the
// manifest has:
//
//     app_min     the oldest app that may still play
//     apk         the newest one: code, file, name
//     content     which data the packs are
//     code, code_off, live_url, live_off
#pragma once

#include "updates/lazy_packs.h"
#include "updates/live_tables.h"
#include "updates/pack_queue.h"
#include "updates/pack_store.h"

#include <string>
#include <vector>

namespace velkor {

class Updater {
public:
    void run();
    // After `ask`; it holds for further attempts too.
    void confirm() { _agreed = true; }

    Event<double, const std::string&> progress;  // of 1, and a line for the player
    Event<double> ask;                           // so many MiB are to come: does the player agree?
    Event<bool, const std::string&> done;

    // ---- known once it is done
    // Where to get a newer app: an address, "play" for the store, or nothing.
    std::string apk_url, apk_name;
    // New code waits for the next start.
    bool code_restart = false;
    // It failed for want of a network, which may be back at any time.
    bool lacks_network = false;

    // Something large is on its way. Phones close what takes long in the background.
    bool downloads = false;

private:
    PackStore _store;

public:
    LazyPacks lazy{_store};
    PackQueue queue{_store};
    LiveTables live;

private:
    struct Ending {
        bool ok = false;
        std::string message;
        bool outdated = false;  // the server has other packs by now
        bool lacks_network = false;
    };

    Task<> bring_up_to_date();
    Task<Ending> update();
    Ending go_on_without_network(NetError why);
    Task<> update_code_quickly();
    void look_for_newer_app();
    Task<Ending> fetch_packs();
    Task<Ending> fetch_packs(std::vector<Value> missing);
    void forget_outdated_lazy_packs();

    bool _agreed = false;
    bool _code_is_late = false;
    Life _life;
};

}  // namespace velkor
