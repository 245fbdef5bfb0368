// What others want to know of the player, one after the other: see prompts.h.
#pragma once

#include "engine/base/flow.h"
#include "engine/base/ref.h"
#include "windows/prompts.h"

#include <cstdint>
#include <list>
#include <string_view>

namespace velkor {

using namespace engine;

class Dialog;
struct DialogForm;

class Requests {
public:
    // `show` puts a dialog above everything.
    using Show = std::function<Dialog&(DialogForm)>;
    explicit Requests(Show show) : _show(std::move(show)) {}

    void add(Prompts::Request request);
    void take_back(std::string_view name);
    // All are forgotten without an answer.
    void clear();
    bool shown() const;
    // The uppermost, if it can be left; false when nothing is asked.
    bool leave();

private:
    struct Pending {
        uint64_t id;
        Prompts::Request request;
        double ends;  // at this moment of `now()`
        Ref<Dialog> dialog;
    };

    void show_next();
    void show(Pending& pending);
    // Once: whoever asked hears of it after the question is gone.
    void end(uint64_t id, const std::function<void()>& answer);
    Task<> refuse_later(uint64_t id);

    Show _show;
    std::list<Pending> _pending;
    uint64_t _last_id = 0;
    Life _life;
};

}  // namespace velkor
