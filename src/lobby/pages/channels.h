// The channels of a server as the service lists them, and which of them to offer.
//
//     ChannelList channels(list(m, "list"));
//     const Channel* chosen = channels.best(wanted);
#pragma once

#include "engine/base/value.h"

#include <cstdint>
#include <vector>

namespace velkor {

using namespace engine;

// How full it is.
enum class Load : uint8_t { FREE, MEDIUM, BUSY, FULL };

struct Channel {
    int64_t n = 0;  // its number
    double cur = 0, max = 0;
    int64_t group = 0;
    bool pk = false;

    static Channel from(const Value& record);
    double ratio() const { return cur / (max > 1 ? max : 1); }
    Load load() const;
};

class ChannelList {
public:
    ChannelList() = default;
    // Those that can hold somebody.
    explicit ChannelList(const List& records);

    const std::vector<Channel>& all() const { return _channels; }
    const Channel* find(int64_t n) const;
    // The wanted one when there is room, else the emptiest; null when all are full.
    const Channel* best(int64_t wanted) const;

private:
    std::vector<Channel> _channels;
};

}  // namespace velkor
