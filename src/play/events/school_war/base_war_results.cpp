#include "play/events/school_war/base_war_results.h"

#include "core/own_character.h"
#include "play/events/school_war/base_war_result_window.h"

#include <algorithm>

namespace velkor {
namespace {

const GamePart<BaseWarResults> MADE;

constexpr double A_MINUTE = 60;

}  // namespace

BaseWarResults::BaseWarResults(GameHost& game) : _game(game), _war(game.part<BaseWar>()) {
    auto on = [&](const char* what, void (BaseWarResults::*take)(const Packet&)) {
        game.part<Relayed>().on(_life, std::string("NET_MSG_CTF_") + what, this, take);
    };
    on("STATISTICS_FC", &BaseWarResults::add_lines);
    on("RANKING_FAC", &BaseWarResults::take_top);
    on("REWARD_INFO", &BaseWarResults::take_buffs);
    _war.began.connect(_life, [this] { result.reset(); });
    _war.rewarded.connect(_life, [this](const Packet& p) { reward(p); });
    game.own_character.replaced.connect(_life, [this] { result.reset(); });
}

void BaseWarResults::open() const { _game.part<BaseWarResultWindow>().come(); }

// They may come in several packets, of which the first begins anew.
void BaseWarResults::add_lines(const Packet& p) {
    constexpr uint16_t FIRST = 1;
    constexpr size_t BEGIN = 16, WIDTH = 104, MOST = 20, NAME = 33;
    if (!result || u16_at(p.bytes, 8) <= FIRST) {
        double stop = result && result->stop > 0 ? result->stop : p.heard + A_MINUTE;
        result = {.winner = _war.status.holder, .stop = stop};
    }
    for (std::string_view r : records(p.bytes, BEGIN, WIDTH, u32_at(p.bytes, 12), MOST)) {
        result->lines.push_back({.kills = u32_at(r, 0),
                                 .deaths = u32_at(r, 4),
                                 .revives = u32_at(r, 8),
                                 .damage = u32_at(r, 12),
                                 .healing = u32_at(r, 16),
                                 .points = u32_at(r, 20),
                                 .club = u32_at(r, 24),
                                 .class_bit = u32_at(r, 28),
                                 .school = school_at(r, 32),
                                 .name = text_at(r, 34, NAME),
                                 .club_name = text_at(r, 67, NAME)});
    }
    if (p.live) {
        open();
    }
}

void BaseWarResults::reward(const Packet& p) {
    if (!p.live) {
        return;
    }
    if (!result) {
        result = Result{};
    }
    result->winner = _war.status.holder;
    result->stop = p.heard + A_MINUTE * double(std::max<int64_t>(1, _war.status.reward_minutes));
    open();
}

void BaseWarResults::take_top(const Packet& p) {
    constexpr size_t BEGIN = 12, WIDTH = 48, MOST = 20, NAME = 33;
    top.clear();
    for (std::string_view r : records(p.bytes, BEGIN, WIDTH, u32_at(p.bytes, 8), MOST)) {
        top.push_back({school_at(r, 0), u32_at(r, 4), text_at(r, 8, NAME), u32_at(r, 44) != 0});
    }
}

void BaseWarResults::take_buffs(const Packet& p) {
    constexpr size_t BEGIN = 16, WIDTH = 8, MOST = 10, MAY_MISS = 2;
    buffs.clear();
    for (std::string_view r : records(p.bytes, BEGIN, WIDTH, u32_at(p.bytes, 12), MOST, MAY_MISS)) {
        buffs.push_back({Id::from_packed(u32_at(r, 0)), u16_at(r, 4)});
    }
}

}  // namespace velkor
