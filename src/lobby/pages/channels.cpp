#include "lobby/pages/channels.h"

#include <algorithm>

namespace velkor {

Channel Channel::from(const Value& record) {
    return {.n = integer(record, "n"),
            .cur = real(record, "cur"),
            .max = real(record, "max"),
            .group = integer(record, "g"),
            .pk = truth(record, "pk") || integer(record, "pk") != 0};
}

Load Channel::load() const {
    return ratio() < 0.4 ? Load::FREE : ratio() < 0.7 ? Load::MEDIUM : ratio() < 0.95 ? Load::BUSY : Load::FULL;
}

ChannelList::ChannelList(const List& records) {
    for (const Value& record : records) {
        Channel channel = Channel::from(record);
        if (channel.max > 0) {
            _channels.push_back(channel);
        }
    }
}

const Channel* ChannelList::find(int64_t n) const {
    auto found = std::ranges::find(_channels, n, &Channel::n);
    return found == _channels.end() ? nullptr : &*found;
}

const Channel* ChannelList::best(int64_t wanted) const {
    const Channel* emptiest = nullptr;
    for (const Channel& channel : _channels) {
        if (channel.load() == Load::FULL) {
            continue;
        }
        if (channel.n == wanted) {
            return &channel;
        }
        emptiest = !emptiest || channel.ratio() < emptiest->ratio() ? &channel : emptiest;
    }
    return emptiest;
}

}  // namespace velkor
