#include "play/events/club_arena/club_arena.h"

#include "core/current_world.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "engine/base/text.h"
#include "items/id.h"
#include "play/attention/called_away.h"
#include "play/events/club_arena/arena_rank_window.h"
#include "play/events/event_banner.h"
#include "play/events/names.h"
#include "play/events/on_this_map.h"
#include "windows/win_layer.h"

#include <algorithm>
#include <ranges>

namespace velkor {
namespace {

const GamePart<ClubArena> MADE;

constexpr Color GOLD = "#ffd75a"_color, ORANGE = "#ff6a2b"_color, WHITE{1, 1, 1};

// Whatever was said longer ago has ended, and the word of it was lost.
constexpr double FORGOTTEN = 900;

}  // namespace

ClubArena::ClubArena(GameHost& game) : _game(game) {
    constexpr const char* CONTENTS = "NET_MSG_GCTRL_INSTANCE_CONTENTS";
    auto& relayed = game.part<Relayed>();
    relayed.on(_life, CONTENTS, 0, this, &ClubArena::take_points);
    relayed.on(_life, CONTENTS, 1, this, &ClubArena::end);
    relayed.on(_life, CONTENTS, 3, [this](const Packet& p) {
        if (p.live) {
            _game.part<ArenaRankWindow>().come();
        }
    });
    relayed.on(_life, CONTENTS, 7, this, &ClubArena::begin);
    relayed.on(_life, CONTENTS, 8, [this](const Packet& p) {
        if (here()) {
            event_banner(_game, p, upper_case(CLUB_ARENA), "จบการแข่งขัน", WHITE);
        }
    });
    auto on_values = [&](int64_t kind, size_t least, void (ClubArena::*take)(const Packet&)) {
        relayed.on(_life, "NET_MSG_GCTRL_INSTANCE_CONTENTS_MSGPACK", kind, [this, least, take](const Packet& p) {
            if (p.values.size() >= least) {
                (this->*take)(p);
            }
        });
    };
    on_values(2, 2, &ClubArena::take_place);
    on_values(4, 5, &ClubArena::take_field);
    on_values(9, 5, &ClubArena::take_names);
    on_values(10, 2, &ClubArena::double_them);
    on_values(11, 5, &ClubArena::take_last_time);

    auto on_news = [&](const char* what, void (ClubArena::*take)(const Packet&)) {
        relayed.on(_life, std::string("NET_MSG_GCTRL_CLUB_ARENA_") + what, this, take);
    };
    on_news("START_BRD", &ClubArena::announce);
    on_news("END_BRD", &ClubArena::end_news);
    on_news("REMAIN_BRD", &ClubArena::take_time);
    on_news("MYRANK_UPDATE", &ClubArena::take_own_rank);
    on_news("RANKING_UPDATE", &ClubArena::take_ranks);
    game.own_character.anew.connect(_life, [this] { news = {}; });
}

bool ClubArena::here() const {
    constexpr std::array<uint16_t, 2> MAPS = {180, 181};
    return _game.now.in_world && std::ranges::count(MAPS, _game.own_character.map().main) > 0;
}

// ---- for those who fight in it

bool ClubArena::runs() const {
    return _runs && unix_time() - _heard < FORGOTTEN && _game.part<OnThisMap>().holds(_first);
}

void ClubArena::see_running(const Packet& p) {
    if (!_runs || unix_time() - _heard >= FORGOTTEN) {
        _first = OnThisMap::NEVER;
    }
    if (_game.part<OnThisMap>().begins(_first, p)) {
        // Those of the last time.
        clubs.clear();
        _places.clear();
        double_points = false;
    }
    _runs = true;
    _heard = OnThisMap::time_of(p);
}

void ClubArena::take_points(const Packet& p) {
    constexpr size_t LEAST = 28, MOST_CLUBS = 64, WIDTH = 48, SHORT_WIDTH = 45, MAY_MISS = 3, NAME = 12,
                     NAME_WIDTH = 33;
    constexpr double AN_HOUR = 3600, A_MINUTE = 60;
    const std::string& b = p.bytes;
    if (b.size() < LEAST) {
        return;
    }
    see_running(p);
    time = TimeLeft(AN_HOUR * s32_at(b, 12) + A_MINUTE * s32_at(b, 16) + s32_at(b, 20), p.heard);
    size_t count = u32_at(b, 24);
    size_t width = (b.size() - LEAST) / WIDTH >= count ? WIDTH : SHORT_WIDTH;
    std::vector<Club> all;
    for (std::string_view one : records(b, LEAST, width, count, MOST_CLUBS, MAY_MISS)) {
        all.push_back({u32_at(one, 4), text_at(one, NAME, NAME_WIDTH), u32_at(one, 8)});
    }
    if (!all.empty()) {
        clubs = std::move(all);
    }
}

void ClubArena::end(const Packet& p) {
    constexpr size_t WHOLE = 77, LONG = 80;
    const std::string& b = p.bytes;
    if (b.size() < WHOLE) {
        return;
    }
    _runs = false;
    last_time.reset();
    if (!p.live) {
        return;
    }
    size_t numbers = b.size() >= LONG ? 56 : 53;
    std::string winner = text_at(b, 20, 33);
    int32_t own_rank = s32_at(b, numbers + 4);
    std::string says = format("🛡 %s จบแล้ว", CLUB_ARENA);
    if (!winner.empty()) {
        says += format(" — อันดับ 1: %s (%d แต้ม)", winner, s32_at(b, numbers));
    }
    if (own_rank > 0) {
        says += format(" · คลับของเราอันดับ %d (%d แต้ม)", own_rank, u32_at(b, numbers + 8));
    }
    _game.notices.sys_line(says);
}

void ClubArena::begin(const Packet& p) {
    if (here()) {
        see_running(p);
        if (p.live) {
            _game.part<CalledAway>().to_fight();
        }
        event_banner(_game, p, upper_case(CLUB_ARENA), "เริ่มการแข่งขัน!", GOLD);
    }
}

void ClubArena::take_field(const Packet& p) { field = {packet_text(p.values[1]), as_integer(p.values[4])}; }

void ClubArena::double_them(const Packet& p) {
    double_points = packet_truth(p.values[1]);
    if (double_points) {
        event_banner(_game, p, "DOUBLE POINT", "แต้มสังหารคูณ 2!", ORANGE);
    }
}

// ---- how the clubs did

void ClubArena::take_place(const Packet& p) {
    constexpr size_t WHOLE = 9;
    const List& m = as_list(p.values[1]);
    if (m.size() < WHOLE) {
        return;
    }
    int64_t club = as_integer(m[2]);
    _places[club] = {.rank = as_integer(m[0]),
                     .club = club,
                     .name = packet_text(m[3]),
                     .master = packet_text(m[4]),
                     .points = as_integer(m[5]),
                     .kills = as_integer(m[6]),
                     .deaths = as_integer(m[7]),
                     .revives = as_integer(m[8])};
}

std::vector<ClubArena::Place> ClubArena::places() const {
    std::vector<Place> all;
    std::ranges::copy(std::views::values(_places), std::back_inserter(all));
    std::ranges::sort(all, {}, [](const Place& place) { return std::pair(place.rank, place.club); });
    return all;
}

void ClubArena::take_names(const Packet& p) {
    const List &ids = as_list(p.values[1]), &names = as_list(p.values[2]);
    _names.clear();
    for (size_t i = 0; i < std::min(ids.size(), names.size()); ++i) {
        _names.try_emplace(as_integer(ids[i]), packet_text(names[i]));
    }
}

void ClubArena::take_last_time(const Packet& p) {
    const List &ids = as_list(p.values[3]), &ranks = as_list(p.values[4]);
    std::vector<Rank>& all = last_time.emplace();
    for (size_t i = 0; i < ids.size(); ++i) {
        all.push_back({as_integer(at(ranks, i)), as_integer(ids[i])});
    }
    std::ranges::sort(all, {}, [](const Rank& rank) { return std::pair(rank.rank, rank.club); });
}

std::string ClubArena::club_name(int64_t id) const {
    if (auto club = std::ranges::find(clubs, id, &Club::id); club != clubs.end()) {
        return club->name;
    }
    if (auto place = _places.find(id); place != _places.end()) {
        return place->second.name;
    }
    auto name = _names.find(id);
    return name == _names.end() ? format("คลับ #%d", id) : name->second;
}

// ---- for everybody

std::string ClubArena::News::Own::written() const {
    return format("คลับฉันอันดับ %d · ฆ่า %d · ตาย %d", rank, kills, deaths);
}

// Its end isn't told again to those who were away.
bool ClubArena::News::last() const {
    constexpr double SILENT = 60;
    return runs && (!time.over() || (!ranks.empty() && unix_time() - heard < SILENT));
}

void ClubArena::go_on(const Packet& p) {
    news.runs = true;
    news.heard = OnThisMap::time_of(p);
}

void ClubArena::announce(const Packet& p) {
    if (!p.live) {
        return;
    }
    _places.clear();  // of the last time
    int32_t minutes = s32_at(p.bytes, 8);
    std::string name = text_at(p.bytes, 12, 33);
    _game.notices.sys_line(format("🛡 %s %s", name.empty() ? std::string(CLUB_ARENA) : name,
                                  minutes > 0 ? format("จะเริ่มในอีก %d นาที", minutes) : "เริ่มแล้ว!"));
}

void ClubArena::end_news(const Packet& p) {
    news.runs = false;
    last_time.reset();
    if (p.live) {
        std::string winner = text_at(p.bytes, 8, 33);
        _game.notices.sys_line(format("🛡 %s จบแล้ว%s", CLUB_ARENA, winner.empty() ? "" : " — ชนะ: " + winner));
    }
}

void ClubArena::take_time(const Packet& p) {
    if (!p.values.empty()) {
        news.time = TimeLeft(as_real(p.values[0]), p.heard);
        go_on(p);
    }
}

void ClubArena::take_own_rank(const Packet& p) {
    news.own = {u16_at(p.bytes, 8), u16_at(p.bytes, 10), u16_at(p.bytes, 12)};
    go_on(p);
}

void ClubArena::take_ranks(const Packet& p) {
    constexpr size_t FIRST = 12, NAME = 6, MOST = 10;
    size_t count = u16_at(p.bytes, 8);
    size_t width = count > 0 && p.bytes.size() > FIRST ? (p.bytes.size() - FIRST) / count : 0;
    news.ranks.clear();
    if (width > NAME) {
        for (std::string_view one : records(p.bytes, FIRST, width, count, MOST)) {
            news.ranks.push_back({u16_at(one, 4), text_at(one, NAME)});
        }
    }
    std::ranges::sort(news.ranks, {}, &News::Rank::rank);
    go_on(p);
}

}  // namespace velkor
