// What others want to know of the player: one question after the other, each on a card (request_card.h).
//
// - Kind and asker together are one question, and the kind alone where the answer names nobody. Whoever asks again asks
//   the same: the latest one counts, and has its whole time.
// - What nobody answers in time is refused. It outlives a change of the map, but not the connection.
// - Who was refused asks in vain for a minute, and who is blocked always: the refusal goes out without a question.
// - What the game itself asks can't wait, so it comes before the others.
#pragma once

#include "engine/base/event.h"
#include "engine/base/flow.h"
#include "engine/base/ref.h"
#include "engine/ui/control.h"
#include "windows/request_card.h"

#include <algorithm>
#include <functional>
#include <list>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor {

using namespace engine;

class Requests {
public:
    // The cards hang in `layer`, and their owner gives them their places.
    void build(Control& layer) { _layer = &layer; }

    void add(Prompts::Request request);
    void take_back(std::string_view kind, const Asker* asker = nullptr);
    // All are forgotten without an answer.
    void clear();

    // What shows at present.
    RequestCard* card() const { return _card.get(); }
    // As by its own way out. False when there is none that can be left.
    bool leave();

    // By a finger, under which lies something else now.
    Event<> answered;

    // Set by whoever knows.
    std::function<bool(const Asker&)> is_blocked = [](const Asker&) { return false; };

private:
    struct Pending {
        uint64_t id;
        Prompts::Request request;
        double ends;  // at this moment of `now()`
    };
    struct Refusal {
        std::string kind;
        Asker asker;
        double holds_until;
    };

    std::list<Pending>::iterator find(uint64_t id) { return std::ranges::find(_pending, id, &Pending::id); }
    bool is_in_vain(const Question& question) const;
    void show();
    void end(uint64_t id, RequestCard::Answer answer);
    Task<> wait_for_answer(uint64_t id);

    Control* _layer = nullptr;
    std::list<Pending> _pending;
    std::vector<Refusal> _refused;
    Ref<RequestCard> _card;
    uint64_t _last_id = 0;
    Life _life;
};

}  // namespace velkor
