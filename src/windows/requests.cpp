#include "windows/requests.h"

#include "engine/base/time.h"

#include <utility>

namespace velkor {
namespace {

constexpr double SULKING = 60;  // for so long one who was refused asks in vain

bool is_same(const Prompts::Request& one, const Prompts::Request& other) {
    return one.question.kind == other.question.kind &&
           (one.is_to_the_last || one.question.asker == other.question.asker);
}

}  // namespace

void Requests::add(Prompts::Request request) {
    auto known = std::ranges::find_if(_pending, [&](const Pending& p) { return is_same(p.request, request); });
    bool in_vain = is_in_vain(request.question);
    if (known != _pending.end() && (in_vain || known->request.title != request.title)) {
        end(known->id, RequestCard::NONE);  // its asker, or what he wants, has changed
        known = _pending.end();
    }
    if (in_vain) {
        return request.refuse.act();
    }
    double ends = now() + request.question.seconds;
    if (known != _pending.end()) {
        known->request = std::move(request);
        known->ends = ends;
        if (_card && _card->number == known->id) {
            _card->fill(known->request, ends);
        }
        return;
    }
    _pending.push_back({++_last_id, std::move(request), ends});
    _life.start(wait_for_answer(_last_id));
    show();
}

bool Requests::is_in_vain(const Question& question) const {
    return is_blocked(question.asker) || std::ranges::any_of(_refused, [&](const Refusal& refusal) {
               return refusal.kind == question.kind && refusal.asker == question.asker && now() < refusal.holds_until;
           });
}

void Requests::take_back(std::string_view kind, const Asker* asker) {
    for (;;) {
        auto found = std::ranges::find_if(_pending, [&](const Pending& pending) {
            const Question& question = pending.request.question;
            return question.kind == kind && (!asker || question.asker == *asker);
        });
        if (found == _pending.end()) {
            return;
        }
        end(found->id, RequestCard::NONE);
    }
}

void Requests::clear() {
    _life.cut();
    _pending.clear();
    _refused.clear();
    show();
}

bool Requests::leave() {
    auto shown = _card && _card->is_awake() ? find(_card->number) : _pending.end();
    if (shown == _pending.end() || shown->request.question.asker.kind == Asker::GAME) {
        return false;
    }
    end(shown->id, RequestCard::NONE);
    return true;
}

// What the game asks comes first, and of that whatever ends first.
void Requests::show() {
    auto next = std::ranges::min_element(_pending, {}, [](const Pending& pending) {
        bool hurries = pending.request.question.asker.kind == Asker::GAME;
        return std::pair(!hurries, hurries ? pending.ends : double(pending.id));
    });
    bool shows = _card && next != _pending.end() && _card->number == next->id;
    if (_card && !shows) {
        _card->free();
    }
    if (!shows && next != _pending.end()) {
        auto& card = _layer->add<RequestCard>(next->id);
        card.fill(next->request, next->ends);
        card.answered.connect([this, id = next->id](RequestCard::Answer answer) {
            end(id, answer);
            answered();
        });
        _card = &card;
    }
}

// Once: whoever asked hears of it after the question is gone.
void Requests::end(uint64_t id, RequestCard::Answer answer) {
    auto found = find(id);
    if (found == _pending.end()) {
        return;
    }
    Prompts::Request request = std::move(found->request);
    _pending.erase(found);
    show();
    if (answer == RequestCard::NO && request.question.asker.kind != Asker::GAME) {
        std::erase_if(_refused, [](const Refusal& refusal) { return now() >= refusal.holds_until; });
        _refused.push_back({request.question.kind, request.question.asker, now() + SULKING});
    }
    if (answer == RequestCard::YES) {
        request.accept.act();
    } else if (answer == RequestCard::TOO_LATE && request.too_late) {
        request.too_late();
    } else if (answer != RequestCard::NONE) {
        request.refuse.act();
    }
}

// Who asks again in the meantime has as much time again, and who is blocked in the meantime has none.
Task<> Requests::wait_for_answer(uint64_t id) {
    constexpr double PAUSE = 0.5;
    for (;;) {
        auto asked = find(id);
        if (asked == _pending.end()) {
            co_return;
        }
        double left = asked->ends - now();
        bool is_late = left <= 0;
        if (is_late || is_blocked(asked->request.question.asker)) {
            end(id, is_late ? RequestCard::TOO_LATE : RequestCard::NO);
            co_return;
        }
        co_await seconds(std::min(left, PAUSE));
    }
}

}  // namespace velkor
