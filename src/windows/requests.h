// What others want to know of the player: each question lies on a card of its own (request_card.h).
//
// - Kind and asker together are one question, and the kind alone where the answer names nobody. The newest counts.
// - It comes at once, above those that are there already; only what the game itself asks lies above it.
// - When its time is up it is refused, if the player has seen it. It outlives a change of the map, unless it needs both
//   there, and the line only where the game itself asks: its time runs on at the server.
// - Whoever is blocked, or was refused twice within a minute, is refused without a question.
#pragma once

#include "engine/base/ref.h"
#include "engine/ui/control.h"
#include "windows/request_card.h"

#include <functional>
#include <optional>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor {

using namespace engine;

class Requests {
public:
    // The cards hang in `layer`.
    void build(Control& layer) { _layer = &layer; }

    void add(Prompts::Request request);
    // Nobody wants an answer any more.
    void take_back(std::string_view kind, const Asker* asker = nullptr);
    void leave_map();
    void leave_world();
    void clear();

    // The one that shows.
    RequestCard* card() const { return _card && _card->visible() ? _card.get() : nullptr; }
    // Once a frame, see RequestCard.
    void place(const HudBelow& hud, Rect room, std::optional<float> title_end);
    // As by its own way out. False when there is none that can be left.
    bool leave();

    // Set by whoever knows.
    std::function<bool(const Asker&)> is_blocked = [](const Asker&) { return false; };

private:
    bool hears(const Asker& asker) const;
    void show();
    void end(RequestCard& card, RequestCard::Answer answer);

    Control* _layer = nullptr;
    Ref<RequestCard> _card;
    std::vector<std::pair<Asker, double>> _refused;  // by the player, and when
};

}  // namespace velkor
