#include "play/events/relayed.h"

#include "core/own_character.h"
#include "core/sys_info.h"
#include "service/net.h"
#include "service/replies.h"

#include <algorithm>

namespace velkor {
namespace {

// More than the server keeps for being asked again.
constexpr size_t REMEMBERED = 400;

const GamePart<Relayed> RELAYED;

}  // namespace

Relayed::Relayed(GameHost& game) : _game(game) {
    game.own_character.anew.connect(_life, [this] {
        _heard.clear();
        _asked = false;
    });
    game.sys_info.changed.connect(_life, [this](const std::string&) { changed(); });
}

void Relayed::on(Life& life, const std::string& name, std::function<void(const Packet&)> take) {
    _names[name];
    _game.replies.packets.on(life, name, [this, take = std::move(take)](const Value& m) {
        Packet packet(m);
        remember(m, packet);
        take(packet);
        changed();
    });
}

void Relayed::on(Life& life, const std::string& name, int64_t kind, std::function<void(const Packet&)> take) {
    if (_names[name].empty()) {
        on(_life, name, this, &Relayed::hand_on);
    }
    _names[name].insert(kind);
    _kinds[{name, kind}].connect(life, std::move(take));
}

void Relayed::hand_on(const Packet& packet) {
    constexpr size_t HEADER = 8, LEAST = 12;
    if (packet.values.empty() && packet.bytes.size() < LEAST) {
        return;
    }
    int64_t kind = packet.values.empty() ? u32_at(packet.bytes, HEADER) : as_integer(packet.values[0], -1);
    if (auto found = _kinds.find({std::string(packet.name), kind}); found != _kinds.end()) {
        found->second(packet);
    }
}

// The last time counts, not the first: the same words come before each war.
void Relayed::remember(const Value& m, Packet& packet) {
    size_t key = std::hash<std::string>()(std::string(packet.name) + ' ' + packet.bytes + write_json(at(m, "mp")));
    if (!packet.live) {
        auto known = std::find_if(_heard.rbegin(), _heard.rend(), [key](const Heard& h) { return h.packet == key; });
        if (known != _heard.rend()) {
            packet.heard = known->at;
            packet.news = false;
            return;
        }
        packet.news = true;
    }
    _heard.push_back({key, packet.heard});
    if (_heard.size() > REMEMBERED) {
        _heard.pop_front();
    }
}

void Relayed::send(int type, std::string_view bytes) {
    net().send({{"c", "sys"}, {"type", type}, {"hex", to_hex(bytes)}});
}

void Relayed::send(int type, List values, std::string_view to) {
    net().send({{"c", "sys"}, {"type", type}, {"mp", std::move(values)}, {"to", to}});
}

void Relayed::ask_again() {
    if (!std::exchange(_asked, true)) {
        net().send({{"c", "sysReplay"}});
    }
}

}  // namespace velkor
