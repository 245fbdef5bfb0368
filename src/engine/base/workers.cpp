/*
 * Runs jobs on a few threads and hands their results to whichever thread calls deliver or finish.
 * A job passes from `_jobs` through a worker into `_results`, and `_open` counts it from add until
 * its result is taken. One mutex guards both queues and the counters, but jobs and results run
 * without it, so either may add further jobs.
 */
#include "engine/base/workers.h"

#include "engine/base/time.h"

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <vector>

namespace engine {
namespace {

class Workers {
public:
    Workers() {
        // Gives two or three threads: 8 cores clamp to 4 and leave 3, while an unknown count of 0
        // clamps to 3 and leaves 2.
        unsigned count = std::clamp(std::thread::hardware_concurrency(), 3u, 4u) - 1;
        for (unsigned i = 0; i < count; ++i) {
            _threads.emplace_back([this] { work(); });
        }
    }
    ~Workers() {
        {
            std::lock_guard lock(_mutex);
            _leaving = true;
            // Jobs not yet started are dropped; join waits for those already running, whose
            // results are no longer delivered.
            _jobs.clear();
        }
        _wanted.notify_all();
        for (std::thread& thread : _threads) {
            thread.join();
        }
    }

    void add(std::function<std::function<void()>()> job) {
        {
            std::lock_guard lock(_mutex);
            _jobs.push_back(std::move(job));
            ++_open;
        }
        _wanted.notify_one();
    }

    bool deliver(double budget) {
        double end = real_now() + budget;
        while (auto result = take_result()) {
            result();
            // Checked after each result, so even a budget of 0 delivers one and a long result can
            // overrun the budget.
            if (real_now() >= end) {
                break;
            }
        }
        std::lock_guard lock(_mutex);
        return _open == 0;
    }

    void finish() {
        while (!deliver(1e9)) {
            std::unique_lock lock(_mutex);
            // Results may add jobs, so finish delivers and waits in turn until nothing is open.
            _finished.wait(lock, [this] { return !_results.empty() || _open == 0; });
        }
    }

private:
    std::function<void()> take_result() {
        std::lock_guard lock(_mutex);
        if (_results.empty()) {
            return {};
        }
        auto result = std::move(_results.front());
        _results.pop_front();
        --_open;
        return result;
    }

    void work() {
        std::unique_lock lock(_mutex);
        while (true) {
            _wanted.wait(lock, [this] { return _leaving || !_jobs.empty(); });
            if (_leaving) {
                return;
            }
            auto job = std::move(_jobs.front());
            _jobs.pop_front();
            lock.unlock();
            auto result = job();
            // Destroys what the job still holds while the lock is free and before its result can
            // be seen.
            job = {};
            lock.lock();
            _results.push_back(std::move(result));
            _finished.notify_all();
        }
    }

    std::mutex _mutex;
    std::condition_variable _wanted, _finished;
    std::deque<std::function<std::function<void()>()>> _jobs;
    std::deque<std::function<void()>> _results;
    std::vector<std::thread> _threads;
    int _open = 0;
    bool _leaving = false;
};

Workers& workers() {
    static Workers workers;
    return workers;
}

}  // namespace

void run_job(std::function<std::function<void()>()> work) { workers().add(std::move(work)); }
bool deliver_background_results(double budget) { return workers().deliver(budget); }
void finish_background_work() { workers().finish(); }

}  // namespace engine
