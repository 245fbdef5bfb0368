// Where the club's grades get their names and rights.
//
// Others may change the grades meanwhile: an edit is no copy of them but only what the player did, so saving it undoes
// nothing of theirs.
#pragma once

#include "core/game_host.h"
#include "engine/base/event.h"
#include "engine/base/value.h"
#include "engine/ui/containers.h"

#include <deque>
#include <map>
#include <optional>
#include <string>
#include <utility>

namespace velkor {

class GradeEditor {
public:
    explicit GradeEditor(GameHost& game);

    void build(Column& card);
    // Where it stays in view while one edits grade after grade.
    void build_foot(Column& foot);

    Event<> changed;  // another state of the card

private:
    struct Change {
        std::optional<std::string> name;
        uint32_t touched = 0, wanted = 0;  // rights
    };
    struct Command {
        std::string op;
        Record fields;
    };

    int members_of(int i) const;
    void add_summary(Column& to, int i);
    void add_grade(Column& to, int i);
    void add_rights(Column& to, int i);
    uint32_t flags(int i) const;
    void toggle(int i, uint32_t right);
    void grade_save();
    Task<> pump();
    void take_answer(const Value& m);

    GameHost& _game;
    std::optional<std::map<int, Change>> _edit;  // by grade
    std::deque<Command> _queue;
    std::deque<std::pair<int, std::string>> _unanswered;  // names
    bool _sending = false;
    Life _life;
};

}  // namespace velkor
