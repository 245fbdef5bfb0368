#include "gateway/world/warrior.h"

#include "engine/base/random.h"
#include "gateway/characters.h"
#include "gateway/world/area.h"
#include "gateway/world/base_stone.h"

#include <array>
#include <tuple>

namespace gateway {

Warrior::Warrior(const World& world, Area& area, Record character) : Fellow(world, area, std::move(character)) {
    hero().side = int64_t(school_of(hero().character)) + 1;
    hero().struck.connect(_life, [this](Hero& by) { _goal = &by; });
    _life.start(keep_playing());
}

// He stays with a stone until it is his school's, and leaves a foe who lies or runs away.
void Warrior::decide() {
    constexpr float FAR = 150;
    auto* stone = dynamic_cast<BaseStone*>(_goal.get());
    bool done = !_goal || !_goal->alive() || (stone && stone->owner == school_of(hero().character)) ||
                (!stone && ground_distance(_goal->place, hero().place) > FAR);
    if (!done) {
        return fight(*_goal);
    }
    std::vector<BaseStone*> stones = hero().area->all<BaseStone>();
    std::erase_if(stones, [this](const BaseStone* s) { return s->owner == school_of(hero().character); });
    _goal = stones.empty() ? nullptr : stones[size_t(random_integer(0, int64_t(stones.size()) - 1))];
    if (!_goal) {
        wait_for_others(1);
    }
}

std::vector<std::unique_ptr<Warrior>> make_warriors(const World& world, Area& area) {
    constexpr int64_t FIRST_ID = 910'001;
    constexpr float APART = 45, LINE = -400;
    constexpr std::array<std::tuple<std::string_view, int, int>, 6> THEM{
        {{"ไฟแรง", 0, 1}, {"คลื่นน้อย", 1, 2}, {"ใบไผ่", 2, 0}, {"ถ่านแดง", 0, 2}, {"ฝนโปรย", 1, 1}, {"เถาวัลย์", 2, 1}}};
    std::vector<std::unique_ptr<Warrior>> all;
    for (const auto& [name, school, class_index] : THEM) {
        auto number = int64_t(all.size());
        Record character =
            new_character(FIRST_ID + number,
                          {{"name", name}, {"cls", class_index}, {"level", 9}, {"school", school}, {"hair", number}});
        float x = (float(number) - float(THEM.size() - 1) / 2) * APART;
        character["pos"] = triple(area.ground().at(x, LINE));
        all.push_back(std::make_unique<Warrior>(world, area, std::move(character)));
    }
    return all;
}

}  // namespace gateway
