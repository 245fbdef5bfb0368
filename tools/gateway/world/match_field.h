// Where a match is played: a map on which everybody fights for one side, and from which all are sent home.
//
//     MatchField field(world, channel, {190, 0});
//     field.add_fellow("โคมน้อย", 1);
//     co_await field.fetch({{character, 2}});
//     field.say(relayed("NET_MSG_GCTRL_INSTANCE_CONTENTS", ByteRecord(12).u32(8, 7)));
//     ...
//     co_await field.close();
#pragma once

#include "engine/base/flow.h"
#include "gateway/world/fellow.h"
#include "gateway/world/world.h"

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace gateway {

const Value FLAG_FIELD{190, 0}, ARENA_FIELD{180, 0};

// Plays by himself, for his side: he goes where he is needed, and fights whoever is in his way.
class Fighter final : public Fellow {
public:
    using Wish = std::function<std::optional<Vec3>(const Hero&)>;
    Fighter(const World& world, Area& area, Record character, const Wish& wish);
    Hero& fighter() const { return hero(); }

private:
    void decide() override;

    const Wish& _wish;
    Life _life;
};

class MatchField {
public:
    MatchField(World& world, int64_t channel, const Value& map);

    // Each side begins at its own place, which is the map's middle until it is set.
    std::map<int64_t, Vec3> begins;
    Fighter::Wish wish = [](const Hero&) { return std::nullopt; };

    void add_fellow(std::string_view name, int64_t side);
    // Characters with their sides, until they have come, or long enough.
    Task<> fetch(std::map<int64_t, int64_t> sides);

    std::vector<Hero*> players() const;
    // Somebody is here, or has lost the line and may come back.
    bool is_played();
    std::vector<Hero*> all() const;
    void say(const Value& event) const;
    // Those who play by themselves fight no more.
    void end_fights() const;
    // Everybody leaves.
    Task<> close();
    Area& area() const { return _area; }

    struct Score {
        int64_t character = 0, number = 0, side = 0, class_bit = 0;
        std::string name;
        int64_t kills = 0, deaths = 0, points = 0;
    };
    Score& score(const Hero& hero);
    const std::map<int64_t, Score>& scores() const { return _scores; }
    // Who was beaten, and by whom.
    Event<Hero&, Hero&> beaten;
    // A player, perhaps for the second time: his client knows nothing yet.
    Event<Hero&> came;

private:
    Vec3 place_for(int64_t side);
    void enter(Hero& hero, int64_t side);
    void show_foes(Hero& hero) const;

    World& _world;
    Area& _area;
    std::vector<std::unique_ptr<Fighter>> _fellows;
    std::map<int64_t, int64_t> _sides;  // of players, by character
    std::map<int64_t, Score> _scores;   // by character
    std::map<const Hero*, Ref<Hero>> _watched;
    double _played = -1e9;  // when somebody was last here
    Life _life;
};

// Home, where nobody is his foe any more.
void leave_field(World& world, Hero& hero);

}  // namespace gateway
