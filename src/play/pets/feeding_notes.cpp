#include "play/pets/feeding_notes.h"

#include "engine/base/calendar.h"
#include "engine/base/text.h"
#include "engine/files/json_files.h"

#include <algorithm>

namespace velkor {
namespace {

constexpr std::string_view FILE_NAME = "petfeed.json";

struct Switch {
    std::string_view key;
    bool FeedingNotes::* member;
};
constexpr Switch SWITCHES[] = {{"on", &FeedingNotes::on},           {"waste", &FeedingNotes::waste},
                               {"limited", &FeedingNotes::limited}, {"card_feed", &FeedingNotes::card_feed},
                               {"recall", &FeedingNotes::recall},   {"notify", &FeedingNotes::notify}};

struct Number {
    std::string_view key;
    int FeedingNotes::* member;
    int least, most;
};
constexpr Number NUMBERS[] = {
    {"pct", &FeedingNotes::pct, 10, 90}, {"target", &FeedingNotes::target, 0, 3}, {"warn", &FeedingNotes::warn, 0, 20}};

}  // namespace

void FeedingNotes::load() {
    Value file = with_integers(read_json_file(user_files(), FILE_NAME));
    const Value& s = at(file, "s");
    for (const Switch& one : SWITCHES) {
        this->*one.member = truth(s, one.key, this->*one.member);
    }
    for (const Number& one : NUMBERS) {
        this->*one.member = int(std::clamp<int64_t>(integer(s, one.key, this->*one.member), one.least, one.most));
    }
    food = Id::from_key(text(s, "food"));
    const List& place = list(s, "card");
    if (std::optional<BagCell> cell = BagCell::from({{"x", at(place, 0)}, {"y", at(place, 1)}});
        cell && place.size() > 1) {
        card = Card{*cell, Id::from_key(text(s, "card_kind"))};
    }
    learned = record(file, "learned");
    for (const Value& meal : list(file, "log")) {
        if (log.size() < MOST_MEALS) {
            log.push_back({real(meal, "t"), std::string(text(meal, "food")), real(meal, "a", -1), real(meal, "b"),
                           std::string(text(meal, "how"))});
        }
    }
    const Value& last = at(file, "day");
    _day = {std::string(text(last, "d")), integer(last, "n"), record(last, "used")};
}

void FeedingNotes::save() const {
    Record s{{"food", food ? food.key() : ""}, {"card", List()}};
    for (const Switch& one : SWITCHES) {
        set(s, one.key, this->*one.member);
    }
    for (const Number& one : NUMBERS) {
        set(s, one.key, this->*one.member);
    }
    if (card) {
        set(s, "card", List{card->cell.x, card->cell.y});
        set(s, "card_kind", Value(card->kind.key()));
    }
    List meals;
    for (const Meal& meal : log) {
        meals.push_back(
            {{"t", meal.time}, {"food", meal.food}, {"a", meal.before}, {"b", meal.after}, {"how", meal.how}});
    }
    Record today{{"d", _day.date}, {"n", _day.meals}, {"used", _day.used}};
    write_json_file(user_files(), FILE_NAME,
                    Record{{"s", std::move(s)}, {"learned", learned}, {"log", std::move(meals)}, {"day", today}});
}

FeedingNotes::Day& FeedingNotes::day() {
    std::string today = device_day();
    if (_day.date != today) {
        _day = {.date = today};
    }
    return _day;
}

}  // namespace velkor
