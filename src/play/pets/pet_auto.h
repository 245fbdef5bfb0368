// Feeds the player's pet from the bag before it gets too hungry, whoever plays: the player or the bot. One that was too
// hungry to come out is fed in its card and called.
//
//     auto& feeder = game.part<PetAuto>();
//     feeder.toggle(true);
//     header.set_text(feeder.status());                        // "อิ่ม 62% · จะให้อาหารเมื่อต่ำกว่า 30%"
//
// What a portion does is read from the food's texts, and measured at every meal.
#pragma once

#include "core/bag_spot.h"
#include "core/game_host.h"
#include "engine/base/event.h"
#include "engine/base/flow.h"
#include "play/pets/feeding_notes.h"

#include <deque>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace velkor {

class PetCare;

class PetAuto {
public:
    // Where a series of meals ends, in percent; 0 is after each one.
    static constexpr int TARGETS[] = {0, 60, 80, 100};
    static constexpr int MOST_IN_A_ROW = 6;

    explicit PetAuto(GameHost& game);
    PetAuto(const PetAuto&) = delete;
    PetAuto& operator=(const PetAuto&) = delete;

    // Whoever changes them saves them.
    FeedingNotes notes;

    void toggle(bool on);
    void feed_now();
    // What it does at the moment, or why it doesn't.
    const std::string& status() const { return _status; }

    // ---- what there is to eat
    std::vector<BagSpot> foods() const;
    int64_t food_count() const;
    // Percent of a portion; -1 when nobody knows yet.
    int amount(Id food) const;
    // Expires after some days.
    static bool limited(Id food);
    // Percent that the pet loses in an hour; -1 until that was measured.
    double rate_h() const;
    // Tells again when little is left.
    void warn_again() { _warned_of_few = false; }

private:
    struct Request {
        double until;
        Id food;
        std::string name;
        double before;
        std::string how;
    };
    struct InCard {
        BagSpot card;
        double full = 0;
        int portions = 0;
    };

    Task<> keep_watch();
    void look_after();
    void look_after_card();
    void leave_card();
    void call_out(const BagSpot& card);

    void feed(double full, bool hungry, const std::optional<BagSpot>& card, const std::string& how);
    std::optional<BagSpot> pick(double full, bool hungry) const;
    std::optional<BagSpot> find_card() const;
    void find_no_food(double full);
    void count_foods();

    void take_answer(const Value& m);
    void take_meal(const Request& meal, double full);
    void give_up_waiting();
    void take_refusal(const Value& m);
    void come_out();
    void measure(const Value& m);

    void set_quiet(bool quiet);
    void say_status(std::string status);
    void rest(double seconds);
    void end_series();
    int target() const { return TARGETS[notes.target]; }
    bool is_full_enough(double full) const;

    GameHost& _game;
    PetCare& _care;
    std::string _status;
    std::optional<Request> _request;
    std::optional<InCard> _in_card;
    double _rest_until = 0;
    int _in_a_row = 0;
    bool _goes_on = false;
    std::map<Id, double> _refused;  // until when
    bool _warned_of_none = false, _warned_of_few = false;
    struct Sample {
        double time, full;
    };
    std::deque<Sample> _samples;
    Life _life;
};

}  // namespace velkor
