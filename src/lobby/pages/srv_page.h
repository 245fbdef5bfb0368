// The page of channels: how full each one is, and which one to play on.
#pragma once

#include "lobby/pages/channels.h"
#include "lobby/pages/pc_page.h"

namespace engine {
class Grid;
}

namespace velkor {

class SrvPage final : public PcPage {
public:
    SrvPage();

    Event<int64_t> pick_req;
    Event<> server_quit;
    Event<std::string, Color> said;

    // `current`, `group` and `wanted` are -1 when unknown. While the server waits for a choice, the player is nowhere
    // yet, whatever it calls the current one.
    void set_channels(const List& channels, int64_t current, int64_t group, bool picking, int64_t wanted);
    std::string srv_name() const;
    static std::string ch_name(const Channel& channel);

    void paint();

private:
    class ChannelCard;

    void tap(int64_t channel);
    void connect();

    ChannelList _channels;
    int64_t _group = 0;
    int64_t _current = -1, _selected = -1;
    Grid* _cards = nullptr;
};

}  // namespace velkor
