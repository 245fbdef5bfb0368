// What a map needs and isn't on the device yet: its land, and then its monsters.
//
//     Value shown = co_await _download.bring(map);      // null when the land didn't come
#pragma once

#include "engine/base/event.h"
#include "engine/base/ref.h"
#include "engine/ui/control.h"

#include <functional>
#include <string>

namespace velkor {

using namespace engine;

class LazyPacks;
class Notices;
class Screens;
class Tables;

class MapDownload {
public:
    struct Neighbours {
        const Tables& tables;
        Notices& notices;
        Screens& screens;
        LazyPacks& packs;
    };
    explicit MapDownload(const Neighbours& neighbours) : _at(neighbours) {}
    MapDownload(const MapDownload&) = delete;
    MapDownload& operator=(const MapDownload&) = delete;

    Task<Value> bring(Value map);
    Event<double, const std::string&> progress;  // from 0 to 1, and what is being done
    // Could the land that was here not be read? Then it comes anew.
    bool drop_damaged(const Value& map);

    // It may take longer than the player wants to wait. Asked once more, he stays; without a download nobody asks.
    void ask_to_leave(std::function<void()> leave);

private:
    class Running;

    Task<bool> fetch_land(Value map);
    Task<> fetch_monsters(Value map);
    Task<bool> fetch(std::string pack, std::string counter);

    Neighbours _at;
    bool _is_running = false;
    Ref<Control> _question;
};

}  // namespace velkor
