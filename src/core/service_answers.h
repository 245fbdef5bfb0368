// What the server answers to what the player wants from pets, buses, villagers, books and the litter bin, in words, and
// what comes of picking things up. Where the answer is a window, it asks for that.
#pragma once

#include "engine/base/event.h"
#include "engine/base/value.h"
#include "engine/net/dispatcher.h"
#include "items/id.h"

namespace velkor {

using namespace engine;

class Notices;

class ServiceAnswers {
public:
    ServiceAnswers(Dispatcher& dispatcher, Notices& notices);
    ServiceAnswers(const ServiceAnswers&) = delete;
    ServiceAnswers& operator=(const ServiceAnswers&) = delete;

    Event<Id> talk_open;         // the sort of villager who is ready to talk
    Event<int64_t> locker_open;  // the keeper's number in the world; -1 when a card opens it from afar

    // Why something couldn't be picked up, by its code. Who picks up for the player keeps to himself what nobody needs
    // to hear, and sets the second.
    Event<int64_t, bool&> pick_refused;

private:
    void go_on(const Value& m);
    // Answers that name something.
    void tell_finds_and_skills(Dispatcher& dispatcher, Notices& notices);

    Life _life;
};

}  // namespace velkor
