// How the last match ended, and the way out of its field.
#pragma once

#include "play/events/event_window.h"
#include "play/events/match/match_results.h"

namespace velkor {

class ResultWindow final : public EventResults {
public:
    explicit ResultWindow(GameHost& g) : EventResults(g, TICKS) {}

    std::string_view name() const override { return "evres"; }
    Heading heading() const override;
    void opened() override;

private:
    void build_event(Column& body) override;
    void add_rows(Column& to, const MatchResults::Table& table) const;
    int64_t own_key(const MatchResults::Table& table) const;
    void leave();

    size_t _tab = 0;
};

}  // namespace velkor
