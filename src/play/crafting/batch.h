// Things that are being made, one after the other. The server makes them and tells each step; a small panel over
// everything shows how far it is, also while the player does something else.
//
//     auto& batch = game.part<Batch>();
//     if (batch.run()) batch.cancel();
//     else batch.start(recipe, 5);
#pragma once

#include "core/game_host.h"
#include "engine/base/event.h"
#include "engine/base/ref.h"
#include "engine/base/value.h"
#include "play/crafting/recipes.h"

#include <optional>
#include <string>

namespace velkor {

class BatchPanel;

class Batch {
public:
    explicit Batch(GameHost& game);
    ~Batch();

    struct Run {
        int64_t key = 0;
        int64_t n = 1;
        double delay = 0;  // seconds for each
        double t0 = 0;     // when the present one was begun; 0 between two
        std::string name;
        int64_t ok = 0, fail = 0;
        bool asked = false;  // the server knows of it

        int64_t done() const { return ok + fail; }
        // Of the present one, from 0 to 1.
        double part() const;
    };
    // None while nothing is being made.
    const std::optional<Run>& run() const { return _run; }
    bool panel_shown() const { return bool(_panel); }

    void start(const Recipe& recipe, int64_t n);
    void cancel();

    // It began, or has ended.
    Event<> changed;

private:
    enum Status : int;

    void take(const Value& m);
    void take_result(bool made);
    void take_end(bool stopped);
    Task<> ask_about_options(int64_t key);
    Task<> study_for(int64_t key);
    void get_ready() const;
    void send_request(int64_t key);
    Task<> request_later(double seconds_later);
    void wait_for_answer();
    Task<> lose_patience(double seconds_later);
    Task<> end_soon();
    void end(const std::string& message);
    std::string summary() const;
    void show_panel();

    GameHost& _game;
    std::optional<Run> _run;
    Ref<BatchPanel> _panel;
    Life _life;
    Life _running;   // what belongs to the present run
    Life _patience;  // what waits for the server's next word
};

}  // namespace velkor
