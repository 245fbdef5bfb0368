// Who did how much in the schools' war. On its field it also leads out.
#pragma once

#include "play/events/event_window.h"

#include <string>

namespace velkor {

class BaseWarResultWindow final : public EventResults {
public:
    explicit BaseWarResultWindow(GameHost& game) : EventResults(game, TICKS) {}

    std::string_view name() const override { return "base war result"; }
    Heading heading() const override;
    void opened() override;

private:
    void build_event(Column& body) override;
    void add_lines(Column& to) const;
    void leave();

    std::string _tab = "all";
    bool _from_field = false;  // opened there
};

}  // namespace velkor
