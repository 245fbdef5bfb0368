#include "windows/requests.h"

#include "engine/base/time.h"
#include "engine/ui/ui.h"
#include "windows/hud_below.h"

#include <algorithm>

namespace velkor {

void Requests::add(Prompts::Request request) {
    const Question& question = request.question;
    bool is_heard = hears(question.asker);
    for (RequestCard* card : _layer->all<RequestCard>()) {
        const Question& known = card->request().question;
        if (known.kind != question.kind || (known.asker != question.asker && !request.is_to_the_last)) {
            continue;
        }
        if (is_heard && card->request().title == request.title) {
            return card->fill(std::move(request));
        }
        card->free();  // also when no answer would reach him any more
    }
    if (is_heard) {
        auto& card = _layer->add<RequestCard>(request);
        card.answered.connect([this, &card](RequestCard::Answer answer) { end(card, answer); });
    } else {
        request.refuse.act();
    }
    show();
}

bool Requests::hears(const Asker& asker) const {
    constexpr double A_WHILE = 60;
    return !is_blocked(asker) && std::ranges::count_if(_refused, [&](const auto& refusal) {
                                     return refusal.first == asker && now() < refusal.second + A_WHILE;
                                 }) < 2;
}

void Requests::take_back(std::string_view kind, const Asker* asker) {
    for (RequestCard* card : _layer->all<RequestCard>()) {
        const Question& question = card->request().question;
        if (question.kind == kind && (!asker || question.asker == *asker)) {
            card->free();
        }
    }
    show();
}

void Requests::leave_map() {
    for (RequestCard* card : _layer->all<RequestCard>()) {
        if (card->request().is_here) {
            end(*card, RequestCard::TOO_LATE);
        }
    }
}

void Requests::leave_world() {
    for (RequestCard* card : _layer->all<RequestCard>()) {
        if (!card->request().hurries()) {
            card->free();
        }
    }
}

void Requests::clear() {
    for (RequestCard* card : _layer->all<RequestCard>()) {
        card->free();
    }
}

void Requests::place(const HudBelow& hud, Rect room, std::optional<float> title_end) {
    if (_card) {
        _card->find_place(hud, room, title_end);
    }
}

bool Requests::leave() {
    bool can_be_left = card() && !_card->request().hurries();
    if (can_be_left) {
        end(*_card, RequestCard::NONE);
    }
    return can_be_left;
}

// The newest question, but others wait for what the game asks. Nobody waits for what is only to be read, in its order.
void Requests::show() {
    auto rank = [](const RequestCard& card) { return card.request().hurries() + card.request().is_question(); };
    std::vector<RequestCard*> all = _layer->all<RequestCard>();
    _card = nullptr;
    for (RequestCard* card : all) {
        if (!_card || rank(*card) > rank(*_card) || (card->request().is_question() && rank(*card) == rank(*_card))) {
            _card = card;
        }
    }
    for (RequestCard* card : all) {
        card->set_visible(card == _card.get());
    }
}

// Whoever asked hears of it after the question is gone.
void Requests::end(RequestCard& card, RequestCard::Answer answer) {
    Prompts::Request request = card.request();
    card.free();
    show();
    if (answer == RequestCard::YES) {
        Ui::main().set_focus(nullptr);  // he turns to it, and may type on later
    }
    const std::function<void()>* act = answer == RequestCard::YES ? &request.accept.act : &request.refuse.act;
    if (answer == RequestCard::TOO_LATE && request.too_late) {
        act = &request.too_late;
    }
    if (*act && answer != RequestCard::NONE) {
        (*act)();
    }
    const Asker& asker = request.question.asker;
    if (answer != RequestCard::NO || asker.kind == Asker::GAME) {
        return;
    }
    _refused.emplace_back(asker, now());
    for (RequestCard* other : _layer->all<RequestCard>()) {
        if (other->request().question.asker == asker && !hears(asker)) {
            end(*other, RequestCard::TOO_LATE);
        }
    }
}

}  // namespace velkor
