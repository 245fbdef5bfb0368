// One of the three stones for which the schools fight, and which are there while they do. Each school has to break what
// it still has to break of it; whoever is first holds it until another one has done the same.
#pragma once

#include "engine/base/event.h"
#include "gateway/world/creature.h"

#include <array>
#include <optional>

namespace gateway {

class Hero;

constexpr size_t SCHOOLS = 3, NO_SCHOOL = 3;
inline size_t school_of(const Record& character) { return size_t(integer(character, "school")) % SCHOOLS; }

class BaseStone : public Creature {
public:
    static constexpr int64_t WHOLE = 700;

    BaseStone(size_t which, Vec3 where) : Creature(MONSTER, new_number(), where), index(which) { be_whole(); }

    // By its kind in data/crows.json.
    static std::optional<size_t> index_of(const Value& type);
    Value type() const { return {MAIN, FIRST + int64_t(index)}; }

    const size_t index;
    std::array<int64_t, SCHOOLS> left{};
    size_t owner = NO_SCHOOL;

    // Nobody's, for the next war.
    void rise() {
        owner = NO_SCHOOL;
        be_whole();
        _stands = _open = true;
    }
    // It is decided: nobody can take it any more.
    void close() { _open = false; }
    void sink() { _stands = false; }
    bool is_there() const override { return _stands; }

    Event<Hero&, int64_t> hit;  // by whom, and how much
    Event<Hero&> taken;

    std::vector<Value> look() const override;
    Strength strength() const override { return {0, 0, 0, 1}; }
    float radius() const override { return 9; }

private:
    // So much that no blow ends it.
    static constexpr int64_t NEVER_ENDS = 1'000'000'000;
    static constexpr int64_t MAIN = 51, FIRST = 29;

    void be_whole() {
        left.fill(WHOLE);
        hp = full_hp = NEVER_ENDS;
    }
    double speed() const override { return 0; }
    void tell_way() override {}
    void tell_hp() override {}
    void tell_blow(const Creature&, const Blow&) override {}
    void was_hit_by(Creature& by) override;
    void die(Creature&) override { hp = full_hp; }

    // What the school that is nearest to taking it still has to break.
    int64_t least() const;

    bool _stands = false, _open = false;
};

}  // namespace gateway
