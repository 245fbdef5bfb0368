#include "windows/requests.h"

#include "engine/base/time.h"
#include "engine/ui/ui.h"
#include "items/shield.h"
#include "windows/hud_below.h"
#include "windows/hurry.h"

#include <tuple>
#include <utility>

namespace velkor {
namespace {

constexpr double SULKING = 60;  // for so long one who was refused asks in vain
constexpr char ANYTHING[] = "";

bool is_about(const Question& question, std::string_view kind, const Asker* asker) {
    return question.kind == kind && (!asker || question.asker == *asker);
}

bool is_of_game(const Prompts::Request& request) { return request.question.asker.kind == Asker::GAME; }

bool is_same(const Prompts::Request& one, const Prompts::Request& other) {
    return one.question.kind == other.question.kind &&
           (one.is_to_the_last || one.question.asker == other.question.asker);
}

}  // namespace

Requests::Requests() {
    Ui::main().hook_pointer(_sees_taps, [this](const PointerEvent& event) {
        return event.kind == PointerKind::PRESS && is_step(event.screen_position);
    });
}

// Who walks by tapping on the ground, here and there, walks on where a card has come. Whoever means it presses there
// again, or has stopped.
bool Requests::is_step(Vec2 place) {
    constexpr double A_STEP = 1.6, ON_HIS_WAY = 4;
    constexpr float SAME_PLACE = 30;
    bool is_on_card = card() && card()->screen_rect().contains(place);
    bool is_elsewhere = _hud && distance(place, _tapped) > SAME_PLACE * _hud->unit();
    double since = now() - _tapped_at;
    if (is_on_card && !(_walks && is_elsewhere && since < A_STEP)) {
        return false;
    }
    _tapped = place;
    _tapped_at = now();
    bool begins = is_elsewhere && !Ui::main().at(place);
    _walks = (_walks || begins) && since < ON_HIS_WAY && !strikes_at(place);
    return is_on_card;
}

bool Requests::strikes_at(Vec2 place) const {
    if (!_hud) {
        return false;
    }
    Vec2 finger = in_units({place.x, place.y, 0, 0}, *_hud).position();
    return std::ranges::any_of(_hud->pressed_in_fight(),
                               [finger](const Rect& button) { return button.contains(finger); });
}

void Requests::add(Prompts::Request request) {
    request.question.asker = known(std::move(request.question.asker));
    auto known = std::ranges::find_if(_pending, [&](const Pending& p) { return is_same(p.request, request); });
    Hearing heard = hearing(request.question);
    bool in_vain = heard != HEARD;
    if (in_vain && request.is_to_the_last) {
        _asked_in_vain.insert_or_assign(request.question.kind, InVain{request.question.asker, now()});
    }
    bool is_another = known != _pending.end() && known->request.title != request.title;
    bool still_reaches_him = in_vain && known != _pending.end() && known->request.ask_back &&
                             known->request.question.asker != request.question.asker;
    if (known != _pending.end() && !still_reaches_him && (in_vain || (is_another && is_of_game(request)))) {
        Asker before = known->request.question.asker;
        end(known->id, RequestCard::NONE);
        known = _pending.end();
        if (in_vain && before != request.question.asker) {
            crowded_out(before, request.question.asker);
        }
    }
    if (heard == REFUSED) {
        request.refuse.act();
    }
    if (in_vain) {
        return;
    }
    Asker asker = request.question.asker;
    if (known == _pending.end()) {
        line_up(std::move(request));
    } else {
        repeat(*known, std::move(request));
    }
    if (known == _pending.end() || is_another) {
        asked(asker);
    }
}

// He asks on, so the server may take any answer for his, and his refusal for the other's.
bool Requests::may_reach_another(const Prompts::Request& request) const {
    constexpr double LONGER_THAN_A_CARD = 30;
    auto last = _asked_in_vain.find(request.question.kind);
    return request.ask_back && last != _asked_in_vain.end() && last->second.asker != request.question.asker &&
           now() < last->second.at + LONGER_THAN_A_CARD;
}

Asker Requests::known(Asker asker) const {
    if (asker.kind == Asker::PLAYER && asker.character == 0 && asker.has_name()) {
        asker.character = character_of(asker.name);
    }
    return asker;
}

void Requests::line_up(Prompts::Request request) {
    double ends = now() + request.question.seconds;
    // Who gives the player more time lets others go first.
    int turn = 0;
    for (Pending& one : _pending) {
        if (one.request.question.asker == request.question.asker) {
            ++(one.ends > ends ? one.turn : turn);
        }
    }
    auto later = std::ranges::find_if(_pending, [ends](const Pending& pending) { return pending.ends > ends; });
    _pending.insert(later, {++_last_id, std::move(request), ends, turn});
    _life.start(wait_for_answer(_last_id));
    show();
}

void Requests::repeat(Pending& known, Prompts::Request request) {
    known.request = std::move(request);
    bool others_wait = std::ranges::any_of(
        _pending, [&known](const Pending& one) { return one.id != known.id && !is_of_game(one.request); });
    if (is_of_game(known.request) || !others_wait) {
        known.ends = now() + known.request.question.seconds;
    }
    if (_card && _card->number == known.id) {
        _card->fill(known.request, known.ends);
    }
}

// How many seconds are left for the answer.
double Requests::patience(const Pending& pending) const {
    bool shows = _card && _card->number == pending.id && !is_of_game(pending.request);
    return std::max(pending.ends, shows ? _card->stays_until() : 0) - now();
}

void Requests::place(HudBelow& hud, Rect room, std::optional<float> title_end) {
    _hud = &hud;
    if (!_card) {
        return hud.keep_clear({});
    }
    constexpr double STILL_TAPPING = 2;
    bool taps = now() - _tapped_at < STILL_TAPPING;
    _card->find_place(hud, room, title_end, taps ? std::optional(_tapped) : std::nullopt);
    hud.keep_clear(_card->visible() ? std::vector{_card->rect().moved(-hud.room().position())} : std::vector<Rect>());
}

bool Requests::is_asked_by(const Asker& asker) const {
    return std::ranges::any_of(_pending, [&](const Pending& p) { return p.request.question.asker == asker; });
}

Requests::Hearing Requests::hearing(const Question& question) const {
    bool is_told = is_blocked(question.asker), is_closed = false;
    for (const Refusal& refusal : _refused) {
        if (refusal.is_about(question.kind, question.asker) && now() < refusal.holds_until) {
            (refusal.is_told ? is_told : is_closed) = true;
        }
    }
    return is_told ? REFUSED : is_closed ? IGNORED : HEARD;
}

void Requests::take_back(std::string_view kind, const Asker* asker) {
    std::erase_if(_agreed, [&](const Agreement& one) { return is_about(one.question, kind, asker); });
    end_all(RequestCard::NONE, [&](const Prompts::Request& r) { return is_about(r.question, kind, asker); });
}

void Requests::take_back(const Asker& asker) {
    end_all(RequestCard::NONE, [&](const Prompts::Request& request) { return request.question.asker == asker; });
}

void Requests::player_asks(Question question) {
    question.asker = known(std::move(question.asker));
    forgive(question.kind, question.asker);  // he may have the same wish
    double patience = question.seconds;
    _life.start(
        wait_for_outcome({.id = ++_last_id, .question = std::move(question), .with = {}, .is_own = true}, patience));
}

std::string Requests::begun(std::string_view kind, const std::string& with) {
    Asker partner = known({Asker::PLAYER, with});
    std::string meant;
    for (const Agreement& one : _agreed) {
        if (one.question.kind != kind) {
            continue;
        }
        if (one.with.empty() ? one.question.asker == partner : one.with == with) {
            meant.clear();
            break;
        }
        if (!one.is_own) {
            meant = one.with.empty() ? one.question.asker.name : one.with;
        }
    }
    forgive(kind, partner);
    take_back(kind);
    return with.empty() ? "" : meant;
}

bool Requests::Refusal::is_about(std::string_view wish, const Asker& whose) const {
    return (kind == wish || kind == ANYTHING) && asker == whose;
}

void Requests::forgive(std::string_view kind, const Asker& asker) {
    std::erase_if(_refused, [&](const Refusal& one) { return one.is_about(kind, asker); });
}

// Who was refused before means to disturb, whatever he asks for.
void Requests::refuse_for_a_while(const Question& question) {
    std::erase_if(_refused, [](const Refusal& refusal) { return now() >= refusal.holds_until; });
    bool is_second =
        std::ranges::any_of(_refused, [&](const Refusal& one) { return one.is_told && one.asker == question.asker; });
    double until = now() + SULKING;
    _refused.push_back({question.kind, question.asker, until});
    if (is_second) {
        _refused.push_back({ANYTHING, question.asker, until});
        end_all(RequestCard::NO, [&](const Prompts::Request& one) { return one.question.asker == question.asker; });
    }
}

void Requests::forget_agreement(std::string_view kind) {
    std::erase_if(_agreed, [kind](const Agreement& one) { return one.question.kind == kind; });
}

void Requests::leave_map() { end_all(RequestCard::TOO_LATE, &Prompts::Request::is_here); }

// One by one: what they do may end others.
void Requests::end_all(RequestCard::Answer answer, const std::function<bool(const Prompts::Request&)>& is_meant) {
    for (;;) {
        auto found = std::ranges::find_if(_pending, is_meant, &Pending::request);
        if (found == _pending.end()) {
            return;
        }
        end(found->id, answer);
    }
}

void Requests::clear() {
    _life.cut();
    _pending.clear();
    _refused.clear();
    _asked_in_vain.clear();
    _agreed.clear();
    show();
}

bool Requests::leave() {
    auto shown = _card && _card->is_awake() ? find(_card->number) : _pending.end();
    if (shown == _pending.end() || hurries(shown->request)) {
        return false;
    }
    _card->answered(RequestCard::NONE);
    return true;
}

// What the game asks comes first, and of that whatever ends first. Players take turns.
void Requests::show() {
    auto next = std::ranges::min_element(_pending, {}, [](const Pending& pending) {
        bool is_first = hurries(pending.request);
        return std::tuple(!is_first, !pending.request.is_question(), is_first ? pending.ends : pending.turn);
    });
    bool shows = _card && next != _pending.end() && _card->number == next->id;
    if (_card && !shows) {
        add_shield(*_layer, ON_ITS_WAY).set_rect(_card->rect());
        _card->free();
    }
    if (!shows && next != _pending.end()) {
        auto& card = _layer->add<RequestCard>(next->id, next->request, next->ends);
        card.answered.connect([this, id = next->id](RequestCard::Answer answer) {
            auto shown = find(id);
            if (answer == RequestCard::NONE && shown != _pending.end() && !is_of_game(shown->request)) {
                // Until its time would be up it is the same question, also when he asks once more.
                const Question& question = shown->request.question;
                _refused.push_back({question.kind, question.asker, now() + question.seconds, false});
            }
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
    if (answer == RequestCard::NO && !is_of_game(request)) {
        refuse_for_a_while(request.question);
    }
    show();
    if (answer == RequestCard::YES) {
        if (request.question.asker.kind == Asker::PLAYER) {
            constexpr double PATIENCE = 5;
            _life.start(wait_for_outcome(
                {.id = id, .question = request.question, .with = request.with, .shows = request.is_here}, PATIENCE));
        }
        const auto& act = may_reach_another(request) ? request.ask_back : request.accept.act;
        if (act) {
            act();
        }
    } else if (answer == RequestCard::TOO_LATE && request.too_late) {
        request.too_late();
    } else if (answer != RequestCard::NONE && request.refuse.act) {
        request.refuse.act();
    }
}

// Who can't do any more what he asked for hears of it alone.
Task<> Requests::wait_for_outcome(Agreement agreement, double patience) {
    const Question& question = agreement.question;
    std::erase_if(_agreed,
                  [&](const Agreement& one) { return is_about(one.question, question.kind, &question.asker); });
    _agreed.push_back(agreement);
    co_await seconds(patience);
    if (std::erase_if(_agreed, [&](const Agreement& one) { return one.id == agreement.id; }) > 0 && agreement.shows) {
        came_to_nothing(question.asker);
    }
}

// Who asks again in the meantime has as much time again, and who is blocked in the meantime has none.
Task<> Requests::wait_for_answer(uint64_t id) {
    constexpr double PAUSE = 0.5;
    for (;;) {
        auto pending = find(id);
        if (pending == _pending.end()) {
            co_return;
        }
        double left = patience(*pending);
        bool is_late = left <= 0;
        if (is_late || is_blocked(pending->request.question.asker)) {
            end(id, is_late ? RequestCard::TOO_LATE : RequestCard::NO);
            co_return;
        }
        co_await seconds(std::min(left, PAUSE));
    }
}

}  // namespace velkor
