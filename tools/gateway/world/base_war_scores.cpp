#include "gateway/world/base_war_scores.h"

#include "gateway/world/clubs.h"
#include "gateway/world/relay.h"

#include <algorithm>

namespace gateway {

BaseWarScores::Score& BaseWarScores::of(const Hero& hero) {
    auto [entry, is_new] = _all.try_emplace(hero.id());
    if (is_new) {
        Club club = club_of(_world, hero);
        entry->second = {.name = std::string(hero.name()),
                         .club = club ? std::string(club.name()) : "",
                         .club_id = club ? club.id() : 0,
                         .class_bit = hero.class_bit(),
                         .school = school_of(hero.character)};
    }
    return entry->second;
}

std::vector<BaseWarScores::Score> BaseWarScores::best(Whose whose) const {
    constexpr size_t MOST = 20;
    std::map<int64_t, Score> all;
    for (const auto& [character, one] : _all) {
        if (whose == CLUBS && one.club_id == 0) {
            continue;
        }
        auto [entry, is_new] = all.try_emplace(whose == CLUBS ? one.club_id : character, one);
        Score& sum = entry->second;
        if (!is_new) {
            sum.kills += one.kills;
            sum.deaths += one.deaths;
            sum.damage += one.damage;
            sum.points += one.points;
        }
        sum.club_id = whose == CLUBS ? one.club_id : 0;
    }
    std::vector<Score> sorted;
    sorted.reserve(all.size());
    for (auto& [key, one] : all) {
        sorted.push_back(std::move(one));
    }
    std::ranges::sort(sorted, std::greater(), &Score::points);
    sorted.resize(std::min(sorted.size(), MOST));
    return sorted;
}

Value BaseWarScores::statistics(Whose whose) const {
    constexpr size_t BEGIN = 16, WIDTH = 104, NAME = 33;
    std::vector<Score> some = best(whose);
    ByteRecord packet(BEGIN + WIDTH * some.size());
    packet.u16(8, whose).u32(12, int64_t(some.size()));
    for (size_t at = BEGIN; const Score& s : some) {
        packet.u32(at, s.kills).u32(at + 4, s.deaths).u32(at + 8, s.deaths).u32(at + 12, s.damage);
        packet.u32(at + 20, s.points)
            .u32(at + 24, s.club_id)
            .u32(at + 28, s.class_bit)
            .u16(at + 32, uint32_t(s.school));
        packet.text(at + 34, NAME, s.name).text(at + 67, NAME, s.club);
        at += WIDTH;
    }
    return relayed("NET_MSG_CTF_STATISTICS_FC", packet);
}

Value BaseWarScores::ranking() const {
    constexpr size_t BEGIN = 12, WIDTH = 48, NAME = 33, MOST = 10;
    std::vector<Score> some = best(PLAYERS), clubs = best(CLUBS);
    some.resize(std::min(some.size(), MOST));
    some.insert(some.end(), clubs.begin(), clubs.begin() + ptrdiff_t(std::min(clubs.size(), MOST)));
    ByteRecord packet(BEGIN + WIDTH * some.size());
    packet.u32(8, int64_t(some.size()));
    for (size_t at = BEGIN; const Score& s : some) {
        packet.u16(at, uint32_t(s.school)).u32(at + 4, s.class_bit).u32(at + 44, s.club_id);
        packet.text(at + 8, NAME, s.club_id != 0 ? s.club : s.name);
        at += WIDTH;
    }
    return relayed("NET_MSG_CTF_RANKING_FAC", packet);
}

}  // namespace gateway
