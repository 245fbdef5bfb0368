// Loads files in the background: a worker reads and decodes, the main thread goes on and asks once a frame.
//
//     Loader<Image> images(decode_image);                  // std::optional<Image> decode_image(std::string bytes)
//     Loading<Image> sheet = images.load("ui/sheet.webp");
//     if (sheet.state() == LoadState::LOADED) show(*sheet.result());
//     std::shared_ptr<const Image> icon = co_await images.load("ui/icon.webp");      // null when it failed
//
// Many may run at once; who needs several files asks for all of them before waiting for the first. However many ask for
// a path, it is read once, and they share the result for as long as one of them holds it. What nobody waits for any
// more is not read. After a failure the next one who asks tries again.
//
// Main thread only, but `decode` runs on workers: no nodes, no GL, no events.
#pragma once

#include "engine/base/event.h"
#include "engine/base/log.h"
#include "engine/base/workers.h"
#include "engine/files/resources.h"

#include <atomic>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>

namespace engine {

enum class LoadState { INVALID, IN_PROGRESS, LOADED, FAILED };

// One load that somebody asked for. Without having asked it is invalid.
template <class T>
class Loading {
public:
    Loading() = default;

    LoadState state() const { return _job ? _job->state : LoadState::INVALID; }
    bool in_progress() const { return state() == LoadState::IN_PROGRESS; }
    // From 0 to 1, for a bar.
    double fraction() const { return _job ? double(_job->fraction) : 0; }
    // Null unless it is loaded.
    std::shared_ptr<const T> result() const {
        return state() == LoadState::LOADED ? std::shared_ptr<const T>(_job, &*_job->value) : nullptr;
    }

    class Waiting;
    Waiting operator co_await() const { return Waiting(*this); }

private:
    template <class U>
    friend class Loader;

    struct Job {
        LoadState state = LoadState::IN_PROGRESS;
        std::atomic<float> fraction = 0;
        std::optional<T> value;
        Event<> finished;

        void finish(std::optional<T> result, std::string_view path) {
            if (!result) {
                log_warn("can't load " + std::string(path));
            }
            value = std::move(result);
            state = value ? LoadState::LOADED : LoadState::FAILED;
            fraction = 1;
            finished();
        }
    };

    explicit Loading(std::shared_ptr<Job> job) : _job(std::move(job)) {}

    std::shared_ptr<Job> _job;
};

template <class T>
class Loading<T>::Waiting {
public:
    explicit Waiting(Loading loading) : _loading(std::move(loading)) {}
    bool await_ready() const noexcept { return !_loading.in_progress(); }
    void await_suspend(std::coroutine_handle<> at) {
        _finished.emplace(_loading._job->finished);
        _finished->await_suspend(at);
    }
    std::shared_ptr<const T> await_resume() const { return _loading.result(); }

private:
    Loading _loading;
    std::optional<Event<>::Waiting> _finished;
};

template <class T>
class Loader {
public:
    using Decode = std::function<std::optional<T>(std::string bytes)>;

    explicit Loader(Decode decode, const Resources& from = resources())
        : _decode(std::move(decode)), _resources(from) {}
    Loader(const Loader&) = delete;
    Loader& operator=(const Loader&) = delete;

    Loading<T> load(std::string_view path) {
        std::weak_ptr<Job>& known = _jobs[std::string(path)];
        std::shared_ptr<Job> job = known.lock();
        if (!job || job->state == LoadState::FAILED) {
            job = std::make_shared<Job>();
            known = job;
            run_job([path = std::string(path), decode = _decode, &from = _resources, wanted = known] {
                return work(path, decode, from, wanted.lock());
            });
        }
        return Loading<T>(std::move(job));
    }

private:
    using Job = typename Loading<T>::Job;

    // On a worker. The job goes back to the main thread with the result, so that it never dies here.
    static std::function<void()> work(const std::string& path, const Decode& decode, const Resources& from,
                                      std::shared_ptr<Job> job) {
        if (!job) {
            return [] {};  // nobody waits any more
        }
        job->fraction = 0.2f;
        std::optional<std::string> bytes = from.read_bytes(path);
        job->fraction = 0.5f;
        auto value = std::make_shared<std::optional<T>>(bytes ? decode(std::move(*bytes)) : std::nullopt);
        return [path, value, job = std::move(job)] { job->finish(std::move(*value), path); };
    }

    Decode _decode;
    const Resources& _resources;
    std::unordered_map<std::string, std::weak_ptr<Job>> _jobs;
};

}  // namespace engine
