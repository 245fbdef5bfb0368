#include "play/events/records/achievements.h"

#include "core/notices.h"
#include "core/own_character.h"
#include "core/sys_info.h"
#include "engine/base/text.h"
#include "engine/files/tables.h"
#include "play/events/relayed.h"

#include <algorithm>
#include <tuple>

namespace velkor {
namespace {

const GamePart<Achievements> MADE;

constexpr std::string_view ACHIEVEMENTS = "act";

}  // namespace

Achievements::Achievements(GameHost& game) : _game(game) {
    auto& relayed = game.part<Relayed>();
    relayed.on(_life, "NET_MSG_ACTIVITY_UPDATE_VALUE", this, &Achievements::take_value);
    relayed.on(_life, "NET_MSG_ACTIVITY_UPDATE_COMPLETED", this, &Achievements::take_completed);
    relayed.on(_life, "NET_MSG_ACTIVITY_REWARD_POINT_SYNC", this, &Achievements::take_points);
    game.sys_info.changed.connect(_life, [this](const std::string& key) {
        if (key == ACHIEVEMENTS) {
            take_answer(_game.sys_info.info(key));
        }
    });
    game.own_character.replaced.connect(_life, [this] {
        _answered = {};
        _live.clear();
        _points.reset();
    });
}

// ---- what there is

void Achievements::load() {
    if (!_all.empty()) {
        return;
    }
    for (const Value& row : list(tables().record("data/activity.json"), "a")) {
        int64_t id = integer(row, "id", -1);
        _all[id] = {.id = id,
                    .kind = integer(row, "m"),
                    .needed = integer(row, "r"),
                    .place = integer(row, "s"),
                    .name = std::string(text(row, "t")),
                    .about = std::string(text(row, "d")),
                    .title = std::string(text(row, "rt")),
                    .points = integer(row, "p"),
                    .grade = integer(row, "c"),
                    .first_only = integer(row, "o"),
                    .listed = integer(row, "v") != 0};
    }
    for (const auto& [id, achievement] : _all) {
        if (achievement.listed) {
            _listed.push_back(&achievement);
        }
    }
    std::ranges::sort(_listed, {},
                      [](const Achievement* a) { return std::tuple(a->kind, a->needed, a->place, a->id); });
}

const std::vector<const Achievement*>& Achievements::listed() {
    load();
    return _listed;
}

const Achievement* Achievements::find(int64_t id) {
    load();
    auto found = _all.find(id);
    return found == _all.end() ? nullptr : &found->second;
}

// ---- how far the character is

// The answer to a question may be older than what was told since, and the other way round.
Achievements::Progress Achievements::progress(int64_t id) const {
    auto told = _live.find(id);
    Progress progress = told == _live.end() ? Progress() : told->second;
    auto answered = _answered.progress.find(id);
    if (answered != _answered.progress.end()) {
        progress.done |= answered->second.done;
        progress.value = std::max(progress.value, answered->second.value);
    }
    return progress;
}

bool Achievements::closed(int64_t id) const { return _answered.closed.contains(id); }

std::optional<int64_t> Achievements::achieved_by(int64_t id) const {
    auto found = _answered.achieved_by.find(id);
    return found == _answered.achieved_by.end() ? std::nullopt : std::optional(found->second);
}

std::array<int64_t, GRADES.size()> Achievements::points() const {
    std::array<int64_t, GRADES.size()> points{};
    const List& answered = list(_game.sys_info.info(ACHIEVEMENTS), "pt");
    for (size_t i = 0; i < points.size(); ++i) {
        points[i] = _points ? (*_points)[i] : as_integer(at(answered, i));
    }
    return points;
}

// ---- what the server tells

// The first row about an achievement counts.
void Achievements::take_answer(const Record& answer) {
    _answered = {};
    for (const Value& row : list(answer, "a")) {
        if (as_list(row).size() >= 3) {
            _answered.progress.try_emplace(as_integer(at(row, size_t(0)), -1),
                                           Progress{as_integer(at(row, 1)) > 0, as_integer(at(row, 2))});
        }
    }
    for (const Value& id : list(answer, "closed")) {
        _answered.closed.insert(as_integer(id, -1));
    }
    for (const Value& row : list(answer, "o")) {
        if (as_list(row).size() >= 2) {
            _answered.achieved_by.try_emplace(as_integer(at(row, size_t(0)), -1), as_integer(at(row, 1)));
        }
    }
}

void Achievements::take_value(const Packet& p) {
    constexpr size_t ID = 8, VALUE = 12;
    _live[u32_at(p.bytes, ID)] = {false, u32_at(p.bytes, VALUE)};
}

void Achievements::take_completed(const Packet& p) {
    constexpr size_t IDS = 8, MOST = 30, COUNT = 128;
    size_t count = p.bytes.size() < COUNT + 4 ? 0 : u32_at(p.bytes, COUNT);
    for (std::string_view row : records(p.bytes, IDS, 4, count, MOST)) {
        int64_t id = u32_at(row, 0);
        const Achievement* known = find(id);
        _live[id] = {true, known ? known->needed : 0};
        if (known && p.news) {
            std::string title = known->title.empty() ? "" : format(" — ได้ฉายา「%s」", known->title);
            _game.notices.sys_line(format("🏅 ทำสำเร็จ: %s%s (+%d แต้ม)", known->name, title, known->points));
        }
    }
}

void Achievements::take_points(const Packet& p) {
    // The hardest come first.
    constexpr size_t FIRST = 8, WIDTH = 8, LENGTH = FIRST + GRADES.size() * WIDTH;
    if (p.bytes.size() < LENGTH) {
        return;
    }
    _points.emplace();
    for (size_t i = 0; i < GRADES.size(); ++i) {
        (*_points)[i] = s64_at(p.bytes, LENGTH - WIDTH * (i + 1));
    }
}

}  // namespace velkor
