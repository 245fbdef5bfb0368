// Background work: a job reads and decodes on a worker thread, and its result comes back on the main thread.
//
//     run_in_background([path] { return decode(path); },             // on a worker: no nodes, no GL, no events
//                       [this](Image image) { show(image); });       // on the main thread, in a later frame
//
// Jobs start in the order in which they were asked for. `deliver_background_results` is called by the main loop.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <utility>

namespace engine {

// `work` runs on a worker and gives back what is to run on the main thread.
void run_job(std::function<std::function<void()>()> work);

template <class Work, class Done>
void run_in_background(Work work, Done done) {
    run_job([work = std::move(work), done = std::move(done)]() mutable -> std::function<void()> {
        auto result = std::make_shared<decltype(work())>(work());
        return [result, done = std::move(done)]() mutable { done(std::move(*result)); };
    });
}

// Runs what came back until so many seconds of real time have passed; true when nothing is left.
bool deliver_background_results(double budget = 0.002);
// For tests and for leaving: waits until all jobs are done and delivered.
void finish_background_work();

}  // namespace engine
