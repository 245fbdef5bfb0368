// How the clubs did in their arena.
#pragma once

#include "play/events/event_window.h"

namespace velkor {

class ArenaRankWindow final : public EventResults {
public:
    explicit ArenaRankWindow(GameHost& g) : EventResults(g) {}

    std::string_view name() const override { return "evrank"; }
    Heading heading() const override;

private:
    void build_event(Column& body) override;
};

}  // namespace velkor
