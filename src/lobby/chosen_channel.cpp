#include "lobby/chosen_channel.h"

#include "engine/base/text.h"
#include "lobby/lobby_ui.h"
#include "lobby/screens.h"
#include "service/net.h"
#include "updates/app_cfg.h"

#include <algorithm>

namespace velkor {

void ChosenChannel::begin(bool picks) {
    end_move();
    _is_asked = picks;
    if (picks) {
        _current = -1;  // it may be another account
    }
    // Another client of the same player may have chosen another one since.
    net().want_ch = _current >= 0 ? _current : app_cfg().integer("login", "vkch", -1);
    net().pick = picks;
}

void ChosenChannel::take_list(const Value& m) {
    _list = keep(list(m, "list")).as_array();
    int64_t current = integer(m, "cur", -1);
    _current = current >= 0 ? current : _current;
    _is_asked = truth(m, "pick");
    int64_t last = app_cfg().integer("login", "vkch", -1);
    _screens.lobby->set_channels(_list, _current, integer(m, "grp", -1), _is_asked, last);
    show_current();
}

void ChosenChannel::show_list() {
    _screens.lobby->set_channels(_list, _current, -1, false, _current);
    _screens.show(Screen::SRV);
}

void ChosenChannel::pick(int64_t channel) {
    _is_asked = false;
    set_current(channel);
    net().send({{"c", "pick"}, {"ch", channel}});
}

void ChosenChannel::set_current(int64_t channel) {
    _current = channel;
    show_current();
}

// For the pages of the characters.
void ChosenChannel::show_current() {
    LobbyUi& lobby = *_screens.lobby;
    auto current = std::ranges::find_if(_list, [this](const Value& channel) { return is(integer(channel, "n", -1)); });
    if (current == _list.end()) {
        lobby.set_server_text("VELKOR");
    } else if (_list.size() == 1) {
        lobby.set_server_text(lobby.srv_name());
    } else {
        lobby.set_server_text(lobby.srv_name() + "  " + lobby.ch_name(*current));
    }
}

// ---- to another one

void ChosenChannel::move_to(int64_t channel) {
    _failed_moves = 0;
    set_current(channel);
    net().want_ch = channel;
    net().pick = false;
}

bool ChosenChannel::may_try_again() {
    constexpr int MOST = 24;
    if (!is_moving() || *_failed_moves >= MOST) {
        return false;
    }
    ++*_failed_moves;
    std::string please_wait = _screens.lobby->gtext("WAITSERVER_MESSAGE", 0, "กรุณารอสักครู่");
    _screens.say(please_wait + format(" (%d วินาที)", int(*_failed_moves * NEXT_TRY)));
    return true;
}

}  // namespace velkor
