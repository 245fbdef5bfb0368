// What some blows leave behind for a while: who is frozen, stunned, poisoned or on fire. One sees it on him at once, by
// a colour and an effect, until it is over; and he can't walk and strike as he likes. What it is rises from others as a
// word, and stays over the own head.
//
// The first five of these end each other and all the rest. Of the others there can be one in each place.
#pragma once

#include "models/tint.h"
#include "world/movement.h"
#include "world/paces.h"
#include "world/targeting.h"

#include <array>
#include <optional>

namespace velkor {

class Blows {
public:
    // The rooms that it calls.
    struct Rooms {
        Paces& paces;
        Movement& movement;
        Targeting& targeting;
        const Actors& actors;
        Looks& looks;
    };
    Blows(WorldBase& base, const Rooms& rooms);

    // So that the first one looks like all others.
    void prepare() const;

private:
    // On each actor that ever suffered one.
    struct Signs {
        struct Sign {
            int64_t blow = 0;
            int number = 0;
            Ref<FxInst> effect;
        };
        std::array<Sign, 4> places;
        int64_t color_of = 0;  // the blow that coloured it last
        std::optional<Tint> tint;
        int last_number = 0;
    };

    void suffer(const Value& m);
    void cure(const Value& m);
    void suffer_myself(int64_t blow, const Value& m, double seconds);
    void slow_down(Actor& other, int64_t blow, double slower, double seconds);

    void show(Actor& actor, int64_t blow, double seconds);
    Task<> end_later(Ref<Actor> actor, size_t place, int number, double length);
    void end(Signs::Sign& sign) const;
    // After something ended or began, and on a new model.
    void refresh(Actor& actor) const;
    void renew(Actor& actor);

    WorldBase& _base;
    Paces& _paces;
    Movement& _movement;
    Targeting& _targeting;
    const Actors& _actors;
};

}  // namespace velkor
