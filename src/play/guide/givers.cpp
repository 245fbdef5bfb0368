#include "play/guide/givers.h"

#include "core/current_world.h"
#include "core/own_character.h"
#include "core/quests.h"
#include "engine/base/time.h"
#include "hud/map_marks.h"
#include "play/villagers/talk_conditions.h"
#include "play/villagers/talk_table.h"
#include "world/actors.h"
#include "world/world.h"

#include <algorithm>
#include <cmath>

namespace velkor {
namespace {

enum Answer : int64_t { OFFER = 3, REPORT = 4 };

// Null without such a quest, or when its steps are over.
const Value& present_step(int64_t quest, const QuestProgress& progress) {
    return at(list(quest_def(quest), "s"), size_t(progress.step));
}

bool is_ready(const Quests& quests, int64_t quest) {
    const QuestProgress* progress = quests.progress(quest);
    return progress && !quest_def(quest).empty() && is_done_but_for_talk(present_step(quest, *progress), *progress);
}

bool is_last(const Quests& quests, int64_t quest) {
    const QuestProgress* progress = quests.progress(quest);
    return progress && progress->step + 1 >= int64_t(list(quest_def(quest), "s").size());
}

// Nobody stands where a map is only shown in place of another one.
const MapMarks SIGNS{[](GameHost& game) {
    std::vector<MapMark> marks;
    if (!game.now.shown()->tables.move_ok) {
        return marks;
    }
    for (const Giver& giver : game.part<Givers>().on_map(game.own_character.map())) {
        marks.push_back({.place = {giver.place.x, 0, -giver.place.y},
                         .color = giver.color(),
                         .ring = true,
                         .glyph = std::string(giver.sign())});
    }
    return marks;
}};

// What the player can say in a dialogue, with the numbers of quests that it is about.
template <class Tell>
void each_offered(GameHost& game, std::string_view set, int64_t dialogue, Tell tell) {
    int64_t shown = talk_case(game, set, dialogue);
    for (const Value& answer : list(at(talk_cases(set, dialogue), size_t(shown)), "t")) {
        int64_t kind = integer(answer, "a");
        if ((kind == OFFER || kind == REPORT) && talk_ok(game, set, dialogue, shown, answer)) {
            tell(answer);
        }
    }
}

}  // namespace

QuestBusiness quest_business(GameHost& game, Id villager) {
    QuestBusiness business;
    auto offer = [&](int64_t quest) {
        bool is_listed = std::ranges::count(business.begin, quest) > 0;
        if (!is_listed && !quest_def(quest).empty() && may_begin(game.quests, quest)) {
            business.begin.push_back(quest);
        }
    };
    each_offered(game, talk_set(villager), 1, [&](const Value& answer) {
        if (integer(answer, "a") == OFFER) {
            std::ranges::for_each(offered_quests(answer), offer);
            return;
        }
        int64_t quest = integer(answer, "p1", -1);
        bool is_over = is_last(game.quests, quest) && is_ready(game.quests, quest);
        (is_over ? business.hand_in : business.go_on).push_back(quest);
    });
    return business;
}

bool can_report(GameHost& game, Id villager) {
    std::string set = talk_set(villager);
    bool can = false;
    for (int64_t dialogue : talk_dialogues(set)) {
        each_offered(game, set, dialogue, [&](const Value& answer) {
            can |= integer(answer, "a") == REPORT && is_ready(game.quests, integer(answer, "p1", -1));
        });
    }
    return can;
}

// ---- those of a map

std::string_view Giver::sign() const { return !business.hand_in.empty() ? "?" : !business.begin.empty() ? "!" : "…"; }

Color Giver::color() const {
    return !business.hand_in.empty() ? "#7ef0a8"_color : !business.begin.empty() ? "#ffd75a"_color : "#87cefa"_color;
}

Givers::Givers(GameHost& game) : _game(game), _found(-1e9) {
    game.quests.changed.connect(_life, [this] { _map = {}; });
}

const std::vector<Giver>& Givers::on_map(Id map) {
    constexpr double FRESH = 2;
    if (_map != map || now() - _found >= FRESH) {
        _givers = find(map);
        _map = map;
        _found = now();
    }
    return _givers;
}

std::vector<Giver> Givers::find(Id map) const {
    const World* world = _game.now.shown();
    std::optional<Vec2> here;
    if (world && world->actors.player && _game.own_character.map() == map) {
        Vec3 place = world->actors.player->position();
        here = Vec2{place.x, -place.z};
    }
    std::vector<Giver> givers;
    for (const auto& [key, places] : record(tables().record("data/crowpos.json"), map.key())) {
        Id villager = Id::from_key(key);
        std::vector<Vec2> all = crow_places(map, villager);
        QuestBusiness business = all.empty() ? QuestBusiness() : quest_business(_game, villager);
        if (!business.any()) {
            continue;
        }
        auto far = [&](Vec2 place) { return here ? distance(*here, place) : 0; };
        Giver giver{.villager = villager,
                    .name = Tables::crow_name(villager, "NPC"),
                    .place = *std::ranges::min_element(all, {}, far),
                    .business = std::move(business)};
        if (here) {
            giver.metres = int(std::lround(far(giver.place) / 10));
        }
        givers.push_back(std::move(giver));
    }
    std::ranges::sort(givers, {}, [](const Giver& giver) {
        return std::tuple(-int(giver.business.hand_in.size()), -int(giver.business.begin.size()),
                          giver.metres.value_or(-1), giver.villager);
    });
    return givers;
}

}  // namespace velkor
