#include "world/combat_rates.h"

#include "engine/base/random.h"
#include "engine/base/time.h"
#include "items/item_db.h"

namespace velkor {
namespace {

const Value& at_level(const Value& values, int64_t level) {
    auto last = int64_t(as_list(values).size()) - 1;
    return at(values, size_t(std::clamp<int64_t>(level, 0, std::max<int64_t>(last, 0))));
}

// Whether what is worn there counts: the second pair of weapons and the vehicle don't.
bool counts(Slot slot) {
    return slot != Slot::NONE && slot != Slot::SECOND_RIGHT_HAND && slot != Slot::SECOND_LEFT_HAND &&
           slot != Slot::VEHICLE;
}

Worn worn_by(const Record& character) { return Worn::from(at(character, "puton")); }

template <class Visit>
void for_running(const List& buffs, Visit visit) {
    for (const Value& buff : buffs) {
        if (real(buff, "until") > now()) {
            visit(text(buff, "key"), integer(buff, "lv"));
        }
    }
}

void add_hold(CombatRates::MoveLimits& limits, std::string_view skill, int64_t level) {
    constexpr int64_t FASTER = 14, FASTER_TOO = 91, BETWEEN = 101;
    for (const Value& change : list(tables().record("data/skillmove.json"), skill)) {
        const List &first = as_list(at(change, 1)), &second = as_list(at(change, 2));
        if (first.empty() || as_list(change).size() < 3) {
            continue;
        }
        size_t place = std::min(size_t(std::max<int64_t>(level, 0)), first.size() - 1);
        double a = as_real(first[place]), b = as_real(at(second, place), -1);
        int64_t type = as_integer(at(change, size_t(0)));
        if (type == FASTER || type == FASTER_TOO) {
            limits.sum += a;
        } else if (type == BETWEEN) {
            limits.floor = a >= 0 ? std::max(limits.floor, a) : limits.floor;
            limits.ceiling = b >= 0 ? std::min(limits.ceiling, b) : limits.ceiling;
        }
    }
}

// What a skill adds to the waits, as chance will have it.
double delay_by(const Value& rules, int64_t level) {
    constexpr int64_t OF_SKILLS = 2;
    double sum = 0;
    for (const Value& by_level : list(rules, "s")) {
        const Value& entry = at_level(by_level, level);
        double chance = as_real(at(entry, 1));
        if ((as_integer(at(entry, 2)) & OF_SKILLS) && (chance >= 100 || random_real(0, 100) < chance)) {
            sum += as_real(at(entry, size_t(0)));
        }
    }
    return sum;
}

}  // namespace

// ---- speed

double CombatRates::atk_spd() const {
    constexpr int RATE = 23, PERCENT = 32;
    const bool riding = _actors.riding();
    double rate = _base.host.conditions().state_rate() + _base.bonus.strike_rate(riding), percent = 0;
    Worn worn = worn_by(_base.me);
    for (int i = 0; i < SLOT_COUNT; ++i) {
        if (!counts(Slot(i))) {
            continue;
        }
        for (const ItemOptions::Added& added : item_db().options(worn[Slot(i)]).added) {
            rate += added.type == RATE ? added.value : 0;
            percent += added.type == PERCENT ? added.value : 0;
        }
    }
    for_running(_base.host.buffs(), [&](std::string_view skill, int64_t level) {
        rate -= as_real(at_level(at(tables().record("data/skillspd.json"), skill), level));
    });
    return std::clamp((rate < 0.01 ? 0 : rate) + percent / 100, 0.2, 4.0);
}

CombatRates::MoveLimits CombatRates::own_move() const {
    MoveLimits limits;
    for_running(_base.host.buffs(), [&](std::string_view skill, int64_t level) { add_hold(limits, skill, level); });
    return limits;
}

double CombatRates::actor_rate(Actor& actor) {
    const MoveHolds* holds = actor.find_attached<MoveHolds>();
    if (!holds) {
        return 1;
    }
    MoveLimits limits;
    for_running(holds->skh, [&](std::string_view skill, int64_t level) { add_hold(limits, skill, level); });
    double rate = (holds->sr_until > now() ? holds->sr : 1) + limits.sum;
    return std::min(std::max(rate < 0.01 ? 0 : rate, limits.floor), limits.ceiling);
}

// ---- skills

double CombatRates::state_delay() const {
    const Record& rules = tables().record("data/skilldl.json");
    auto lasting = [&](std::string_view skill) { return integer(at(rules, skill), "r") == 1; };
    double delay = 1 + _base.host.conditions().more_delay();
    for_running(_base.host.buffs(), [&](std::string_view skill, int64_t level) {
        delay += lasting(skill) ? 0 : delay_by(at(rules, skill), level);
    });
    for (const auto& [skill, level] : _base.host.learned()) {
        delay += lasting(skill) ? delay_by(at(rules, skill), as_integer(level)) : 0;
    }
    return std::max(0.0, delay);
}

double CombatRates::delay_dec(int64_t group) const {
    constexpr int64_t GROUPS = 25, BEFORE_FIRST = 83;
    constexpr double MOST = 3;
    if (group < 1 || group > GROUPS) {
        return 0;
    }
    Worn worn = worn_by(_base.me);
    double percent = 0;
    for (int i = 0; i < SLOT_COUNT; ++i) {
        if (!counts(Slot(i)) || !worn[Slot(i)]) {
            continue;
        }
        for (const Value& option : list(at(_base.me, "ro"), std::to_string(i))) {
            percent += as_integer(at(option, size_t(0))) == BEFORE_FIRST + group ? as_real(at(option, 1)) : 0;
        }
    }
    return std::min(MOST, percent / 100);
}

std::string_view CombatRates::ammo_msg(std::string_view skill, int64_t level) const {
    static constexpr struct {
        std::string_view table;
        int type;
        std::string_view refusal;
    } NEEDS[] = {{"a", Item::ARROWS, "ต้องมีลูกธนู ถึงจะใช้ Skill ได้"},
                 {"c", Item::CHARMS, "ต้องมีเครื่องราง ถึงจะใช้ Skill ได้"},
                 {"b", Item::PELLETS, "ก่อนจะออกสกิลจำเป็นจะต้องใส่(กระสุน)"}};
    Id held = worn_by(_base.me)[Slot::LEFT_HAND];
    int type = held ? item_db().get_def(held).type : -1;
    for (const auto& need : NEEDS) {
        const Value& counts_by_level = at(at(tables().record("data/skillammo.json"), need.table), skill);
        if (as_real(at_level(counts_by_level, level)) > 0 && type != need.type) {
            return need.refusal;
        }
    }
    return {};
}

int64_t CombatRates::fan_angle(std::string_view skill, int64_t level) {
    return as_integer(at_level(at(at(tables().record("data/skillang.json"), "s"), skill), level));
}

float CombatRates::body() { return float(real(tables().record("data/skillang.json"), "body", 4)); }

}  // namespace velkor
