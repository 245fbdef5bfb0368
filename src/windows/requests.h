// What others want to know of the player: one question after the other, each on a card (request_card.h).
//
// - Kind and asker together are one question, and the kind alone where the answer names nobody. Whoever asks again asks
//   the same, and the latest one counts. On the card it takes the place of the last: to refuse is possible all the
//   time, to agree only when nobody has taken that place for a moment.
// - Its time runs from when it comes, also while it waits for its turn or for room: who asks sees none of that. Whoever
//   sees the card only in the last moment can still answer. Who asks again has as much time again, unless others wait.
// - What nobody answers in time is refused, and be it unseen. It outlives a change of the map, but for what needs both
//   on the same one, and not the connection.
// - Whoever agrees to what would begin at once hears of it when nothing comes of it, or when it is somebody else.
// - Who was refused asks in vain for a minute, or until the player wants the same of him, and who is blocked always.
//   The refusal goes out without a question; where the player has only closed one, nothing does. Who was refused twice
//   within a minute is refused whatever he asks for.
// - Where an answer names nobody, he may have asked in vain after somebody else. Whoever agrees then to the other one
//   asks him in turn, and where that can't be done, that question is gone and the player is told whose it was.
// - What the game itself asks can't wait, so it comes before the others, and what is only to be read after them. Of
//   players each has his first question answered before anybody has his second.
#pragma once

#include "engine/base/event.h"
#include "engine/base/flow.h"
#include "engine/base/ref.h"
#include "engine/ui/control.h"
#include "windows/request_card.h"

#include <algorithm>
#include <functional>
#include <list>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor {

using namespace engine;

class Requests {
public:
    Requests();
    // The cards hang in `layer`, and their owner gives them their places.
    void build(Control& layer) { _layer = &layer; }

    void add(Prompts::Request request);
    // Also by whoever sees that it has come true.
    void take_back(std::string_view kind, const Asker* asker = nullptr);
    // He has left the game, and all that he wanted with him.
    void take_back(const Asker& asker);
    // See Prompts.
    void player_asks(Question question);
    std::string begun(std::string_view kind, const std::string& with);
    void forget_agreement(std::string_view kind);
    void leave_map();
    // All are forgotten without an answer.
    void clear();

    bool is_asked_by(const Asker& asker) const;
    // What shows at present.
    RequestCard* card() const { return _card && _card->visible() ? _card.get() : nullptr; }
    // Once a frame, see RequestCard.
    void place(HudBelow& hud, Rect room, std::optional<float> title_end);
    // As by its own way out. False when there is none that can be left.
    bool leave();

    // By a finger, under which lies something else now.
    Event<> answered;
    Event<const Asker&> asked;
    Event<const Asker&> came_to_nothing;  // what the player has agreed to
    // Whose question can't be answered any more, and who has asked in vain after him.
    Event<const Asker&, const Asker&> crowded_out;

    // Set by whoever knows.
    std::function<bool(const Asker&)> is_blocked = [](const Asker&) { return false; };
    // Of a player, by his name. 0 when that isn't known.
    std::function<int64_t(const std::string& name)> character_of = [](const std::string&) { return 0; };

private:
    struct Pending {
        uint64_t id;
        Prompts::Request request;
        double ends;  // at this moment of `now()`
        int turn;     // how many of the same asker come first, and did when they were there
    };
    // With whom the player wants something to begin.
    struct Agreement {
        uint64_t id;
        Question question;
        std::string with;     // see Prompts::Request
        bool is_own = false;  // he has asked himself
        bool shows = false;   // at once, when something comes of it
    };
    struct Refusal {
        std::string kind;
        Asker asker;
        double holds_until;
        bool is_told = true;  // who only closed the question refuses nothing

        bool is_about(std::string_view wish, const Asker& whose) const;
    };
    struct InVain {
        Asker asker;
        double at;
    };

    std::list<Pending>::iterator find(uint64_t id) { return std::ranges::find(_pending, id, &Pending::id); }
    void end_all(RequestCard::Answer answer, const std::function<bool(const Prompts::Request&)>& is_meant);
    // Whether the player doesn't want to hear it, and if so whether the asker is told.
    enum Hearing { HEARD, REFUSED, IGNORED };
    Hearing hearing(const Question& question) const;
    void refuse_for_a_while(const Question& question);
    void forgive(std::string_view kind, const Asker& asker);
    bool may_reach_another(const Prompts::Request& request) const;
    // With his character, when that can be seen: he may change his name.
    Asker known(Asker asker) const;
    bool is_step(Vec2 place);
    bool strikes_at(Vec2 place) const;  // by a button of the HUD
    void line_up(Prompts::Request request);
    void repeat(Pending& known, Prompts::Request request);
    double patience(const Pending& pending) const;
    void show();
    void end(uint64_t id, RequestCard::Answer answer);
    Task<> wait_for_answer(uint64_t id);
    Task<> wait_for_outcome(Agreement agreement, double patience);

    Control* _layer = nullptr;
    std::list<Pending> _pending;
    std::vector<Refusal> _refused;
    std::map<std::string, InVain> _asked_in_vain;  // the last one, by the kind of an answer that names nobody
    std::vector<Agreement> _agreed;                // and nothing has come of it yet
    Ref<RequestCard> _card;
    Vec2 _tapped;  // in pixels, not on a card
    double _tapped_at = -1000;
    bool _walks = false;  // by that tap
    const HudBelow* _hud = nullptr;
    uint64_t _last_id = 0;
    Life _sees_taps;
    Life _life;
};

}  // namespace velkor
